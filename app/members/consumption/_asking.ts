import { checkStoreManager, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { request } from 'kit';

const { USERID, DEPARTID } = VekApi.getLoginUser();

/** A store sees its own members, and of those a clerk the ones whom he looks after. All others may choose stores. */
async function getScope(): Promise<ServerRecord> {
  if (!isStoreUser()) return { ...VekApiUI._d_depot_filter, user_id: USERID };
  return { depot_ids: DEPARTID, ...(!(await checkStoreManager()) && { clerk_ids: USERID }) };
}

export const periodOf = ({ start, end }: { start: string; end: string }) => ({
  beg_date: `${start} 00:00:00`,
  end_date: `${end} 23:59:59`,
});

/** Asks a service of the analysis, by the last part of its name. */
export async function ask(name: string, params: ServerRecord): Promise<RequestResult> {
  return request(`MiraBrelService.vip_analysis.${name}`, { ...params, ...(await getScope()) });
}

/** Asks several at once. When one fails, there is no result of the others. */
export async function askAll(names: string[], params: ServerRecord): Promise<{ failed?: RequestResult; data: unknown[] }> {
  const results = await Promise.all(names.map((name) => ask(name, params)));
  return { failed: results.find(({ success }) => !success), data: results.map(({ data }) => data) };
}
