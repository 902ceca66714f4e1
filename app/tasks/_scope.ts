import { byRole, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

/** Whose members a page is about, and in which days they were looked after or bought again. Pages hand these on. */
const scope = ['task_id', 'clerk_ids', 'depot_ids', 'dealer_ids', 'user_id'] as const;
const period = ['wh_beg_date', 'wh_end_date', 'rebuy_beg_date', 'rebuy_end_date'] as const;

export type TaskExecutionQuery = Record<(typeof scope | typeof period)[number], string>;

/** Of the lists of a task's members that of those whom nobody looks after, by its `query_type`. */
export const withoutClerk = '-2';

/** What the page was opened with; empty where it was not told. */
export const queryOfPage = (): TaskExecutionQuery =>
  Object.fromEntries([...scope, ...period].map((name) => [name, text(device.page.params, name)])) as TaskExecutionQuery;

/** Pages know days, the server wants to know their first and last second. */
export function withTimes<T extends Partial<TaskExecutionQuery>>(query: T): T {
  const times = period.map((name) => {
    const day = query[name];
    return [name, day ? `${day} ${name.includes('beg') ? '00:00:00' : '23:59:59'}` : ''];
  });
  return { ...query, ...Object.fromEntries(times) };
}

/** Asks about the store whose tasks the user sees, and about himself where he answers for no more than his own members. */
export async function inOwnScope(ask: (scope: ServerRecord) => Promise<RequestResult>): Promise<RequestResult> {
  const { DEPARTID: depot_ids, USERID: clerk_ids } = VekApi.getLoginUser();
  if (!isStoreUser()) return ask({});
  return byRole((isManager) => ask(isManager ? { depot_ids } : { depot_ids, clerk_ids }));
}

const heard = new Set<string>();

/** Listens for as long as the page lives, once however often it is asked to. */
export function hear(event: string, act: () => unknown): void {
  if (heard.has(event)) return;
  heard.add(event);
  VekApiUI.addEventCallback(event, () => void act());
}

/** Told when members of a task were looked after, confirmed or given to another clerk. */
export const hearOfTask = (task_id: string, act: () => unknown): void => hear(`onTaskVipStateChange_${task_id}`, act);
