import { byRole, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

/**
 * The parameters that pages hand on: whose members a page is about, and the days in which these were looked after or bought
 * again.
 */
const scope = ['task_id', 'clerk_ids', 'depot_ids', 'dealer_ids', 'user_id'] as const;
const period = ['wh_beg_date', 'wh_end_date', 'rebuy_beg_date', 'rebuy_end_date'] as const;

export type TaskExecutionQuery = Record<(typeof scope | typeof period)[number], string>;

/** The `query_type` for those members of a task whom nobody looks after. */
export const withoutClerk = '-2';

/** The parameters that the page was opened with. A parameter that it wasn't given is empty. */
export const queryOfPage = (): TaskExecutionQuery =>
  Object.fromEntries([...scope, ...period].map((name) => [name, text(device.page.params, name)])) as TaskExecutionQuery;

/** Pages know only the days of a period. The server wants its first and its last second. */
export function withTimes<T extends Partial<TaskExecutionQuery>>(query: T): T {
  const times = period.map((name) => {
    const day = query[name];
    return [name, day ? `${day} ${name.includes('beg') ? '00:00:00' : '23:59:59'}` : ''];
  });
  return { ...query, ...Object.fromEntries(times) };
}

/**
 * Asks about the part of the tasks that the user answers for: a store's manager for the store, a clerk for his own members,
 * everybody else for all.
 */
export async function inOwnScope(ask: (scope: ServerRecord) => Promise<RequestResult>): Promise<RequestResult> {
  const { DEPARTID: depot_ids, USERID: clerk_ids } = VekApi.getLoginUser();
  if (!isStoreUser()) return ask({});
  return byRole((isManager) => ask(isManager ? { depot_ids } : { depot_ids, clerk_ids }));
}

const heard = new Set<string>();

/** Listens to an event as long as the page lives. Further calls for the same event change nothing. */
export function hear(event: string, act: () => unknown): void {
  if (heard.has(event)) return;
  heard.add(event);
  VekApiUI.addEventCallback(event, () => void act());
}

/** Calls `act` when members of a task were looked after, confirmed or given to another clerk. */
export const hearOfTask = (task_id: string, act: () => unknown): void => hear(`onTaskVipStateChange_${task_id}`, act);
