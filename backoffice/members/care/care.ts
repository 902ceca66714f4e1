import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { type CareTask, reassignment } from '../../tasks/tables/careTasks';
import type { Member } from '../tables/members';
import type { CareRecord } from './tables/careRecords';

/** All contacts with members, including those of the 365 care. */
export const allCare = (db: Database): CareRecord[] => [...db.careRecords, ...db.yearCareRecords];

/** The contacts that clerks have made with a member, the latest first. */
export const madeWith = ({ id }: Member, records: CareRecord[]): CareRecord[] =>
  records.filter(({ memberId, doneAt }) => memberId === id && doneAt).sort((a, b) => b.doneAt.localeCompare(a.doneAt));

export const taskNameOf = (db: Database, { taskId }: CareRecord): string =>
  byId(db.yearCareTasks, taskId)?.name ?? byId(db.careTasks, taskId)?.title ?? '';

/** The care tasks that have begun, and in which the member still has to be contacted. */
export const openTasksOf = (db: Database, { id }: Member): CareTask[] =>
  db.taskMembers
    .filter(({ memberId, state }) => memberId === id && state !== '2')
    .map(({ taskId }) => byId(db.careTasks, taskId)!)
    .filter(({ kind, begin }) => kind !== reassignment && begin <= day());
