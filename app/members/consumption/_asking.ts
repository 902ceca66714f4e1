import { byRole, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { request } from 'kit';

const { USERID, DEPARTID } = VekApi.getLoginUser();

export const periodOf = ({ start, end }: { start: string; end: string }) => ({
  beg_date: `${start} 00:00:00`,
  end_date: `${end} 23:59:59`,
});

/**
 * Asks a service of the analysis, by the last part of its name. A store's manager sees all members of the store, a clerk only
 * those whom he looks after. All others may choose stores.
 */
export async function ask(name: string, params: ServerRecord): Promise<RequestResult> {
  const inScope = (scope: ServerRecord) => request(`MiraBrelService.vip_analysis.${name}`, { ...params, ...scope });
  if (!isStoreUser()) return inScope({ ...VekApiUI._d_depot_filter, user_id: USERID });
  return byRole((isManager) => inScope({ depot_ids: DEPARTID, ...(!isManager && { clerk_ids: USERID }) }));
}

/** Asks several services at once. If one fails, `failed` has its answer, and `data` is incomplete. */
export async function askAll(names: string[], params: ServerRecord): Promise<{ failed?: RequestResult; data: unknown[] }> {
  const results = await Promise.all(names.map((name) => ask(name, params)));
  return { failed: results.find(({ success }) => !success), data: results.map(({ data }) => data) };
}
