import type { Bill } from '../cashier/tables/selling';
import type { Member } from '../members/tables/members';
import { groupBills, salesAmong } from '../reports/figures';
import type { Database } from '../server/database';
import { day } from '../server/days';
import { byId, groupBy } from '../server/lookup';
import type { Ask } from '../server/service';
import { type CareTask, reassignment, type TaskMember } from './tables/careTasks';

/** The keys by which pages say which members and which days a call is about. */
export const scopeKeys = 'wh_beg_date wh_end_date rebuy_beg_date rebuy_end_date task_id clerk_ids depot_ids dealer_ids user_id';

/** The reason that services give in `whose` for letting callers name any task. */
export const ofTask = { task_id: 'anybody: of its members only those of the caller’s stores count' } as const;

/** A member together with the record that puts her into a task. */
export interface InTask {
  row: TaskMember;
  member: Member;
}

/** The members of tasks that a call asks for, by its task, stores and clerks. */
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

/** The tasks with members in the call's scope, each with these. Without `kind`, all kinds except the assignment of new clerks. */
export function tasksInScope(ask: Ask, kind = '', clerkKeys?: string[]): { task: CareTask; members: InTask[] }[] {
  const byTask = groupBy(membersInScope(ask, clerkKeys), ({ row }) => row.taskId);
  return ask.db.careTasks.flatMap((task) => {
    const members = byTask.get(task.id);
    return members && (kind ? task.kind === kind : task.kind !== reassignment) ? { task, members } : [];
  });
}

/** The progress of a task: "1" still to do, "2" done, "3" ended before it was done. */
export function progressOf({ end }: CareTask, members: InTask[]): '1' | '2' | '3' {
  if (members.every(({ row }) => row.state === '2')) return '2';
  return end < day() ? '3' : '1';
}

/** Whether a task belongs to the days that the call asks for. A task that wasn't done in time still waits today. */
export function overlaps({ period }: Ask, task: CareTask, members: InTask[]): boolean {
  const end = progressOf(task, members) === '3' ? day() : task.end;
  return (!period.end || task.begin <= period.end) && (!period.begin || end >= period.begin);
}

/** Whether the member was contacted on one of the asked days. */
export function isDone({ text }: Ask, { state, doneOn = day() }: TaskMember): boolean {
  const [begin, end] = [text('wh_beg', 'wh_beg_date'), text('wh_end', 'wh_end_date')].map((time) => time.slice(0, 10));
  return state === '2' && doneOn >= begin! && (!end || doneOn <= end);
}

/** The bills with which members bought again after the beginning of the task, by member. */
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
    // A member who has returned everything, or has only exchanged earlier purchases, hasn't bought again.
    if (salesAmong(own).length) found.set(row.memberId, own);
  }
  return found;
}

/** The clerks to whom members can be given. */
export const clerksOf = (db: Database, storeId: string) =>
  db.users.filter((user) => user.storeId === storeId && user.enabled && !user.hasLeft);
