import type { Bill } from '../cashier/tables/selling';
import type { Member } from '../members/tables/members';
import { groupBills, salesAmong } from '../reports/figures';
import type { Database } from '../server/database';
import { day } from '../server/days';
import { byId, groupBy } from '../server/lookup';
import type { Ask } from '../server/service';
import { type CareTask, reassignment, type TaskMember } from './tables/careTasks';

/** The keys by which pages say whose members, and which days, they mean. */
export const scopeKeys = 'wh_beg_date wh_end_date rebuy_beg_date rebuy_end_date task_id clerk_ids depot_ids dealer_ids user_id';

/** For the declarations of services. */
export const ofTask = { task_id: 'anybody: of its members only those of the caller’s stores count' } as const;

/** A member as a task has her. */
export interface InTask {
  row: TaskMember;
  member: Member;
}

/** The tasks' members that a call is about, by its task, stores and clerks. */
export function membersInScope(ask: Ask, clerkKeys = ['clerk_ids']): InTask[] {
  const { db, text, list } = ask;
  const stores = new Set(ask.stores().map(({ id }) => id));
  const clerks = list(...clerkKeys);
  const taskId = text('task_id');
  return db.taskMembers.flatMap((row) => {
    if (taskId && row.taskId !== taskId) return [];
    const member = byId(db.members, row.memberId)!;
    return stores.has(member.storeId) && (!clerks.length || clerks.includes(member.clerkId)) ? { row, member } : [];
  });
}

/** The tasks of a kind that have members in the call's scope, with these. Without a kind all but the changes of clerks. */
export function tasksInScope(ask: Ask, kind = '', clerkKeys?: string[]): { task: CareTask; members: InTask[] }[] {
  const byTask = groupBy(membersInScope(ask, clerkKeys), ({ row }) => row.taskId);
  return ask.db.careTasks.flatMap((task) => {
    const members = byTask.get(task.id);
    return members && (kind ? task.kind === kind : task.kind !== reassignment) ? { task, members } : [];
  });
}

/** "1" still to do, "2" done, "3" over before it was done. */
export function progressOf({ end }: CareTask, members: InTask[]): '1' | '2' | '3' {
  if (members.every(({ row }) => row.state === '2')) return '2';
  return end < day() ? '3' : '1';
}

/** Whether a task is about any of the days that the call asks for. One that was not done in time still waits today. */
export function overlaps({ period }: Ask, task: CareTask, members: InTask[]): boolean {
  const end = progressOf(task, members) === '3' ? day() : task.end;
  return (!period.end || task.begin <= period.end) && (!period.begin || end >= period.begin);
}

/** Looked after, on one of the days that the call asks for. */
export function isDone({ text }: Ask, { state, doneOn = day() }: TaskMember): boolean {
  const [begin, end] = [text('wh_beg', 'wh_beg_date'), text('wh_end', 'wh_end_date')].map((time) => time.slice(0, 10));
  return state === '2' && doneOn >= begin! && (!end || doneOn <= end);
}

/** The bills with which members bought again after the task began, by member. */
export function boughtAgain({ db, text }: Ask, members: InTask[]): Map<string, Bill[]> {
  const settled = db.bills.filter(({ state }) => state === 'settled');
  const bills = groupBills(settled, ({ memberId }) => memberId);
  const found = new Map<string, Bill[]>();
  for (const { row } of members) {
    const task = byId(db.careTasks, row.taskId)!;
    const begin = text('rebuy_beg_date').slice(0, 10) || task.rebuyBegin;
    const end = text('rebuy_end_date').slice(0, 10) || task.rebuyEnd;
    const own = (bills.get(row.memberId) ?? []).filter(
      ({ soldAt }) => soldAt.slice(0, 10) >= begin && soldAt.slice(0, 10) <= end,
    );
    // Who has brought all of it back, or only changed what she bought before, has bought nothing again.
    if (salesAmong(own).length) found.set(row.memberId, own);
  }
  return found;
}

/** Those who may be given members. */
export const clerksOf = (db: Database, storeId: string) =>
  db.users.filter((user) => user.storeId === storeId && user.enabled && !user.hasLeft);
