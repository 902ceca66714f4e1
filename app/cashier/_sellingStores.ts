import { Brel, type ServerRecord } from 'core';
import { depot_id } from './_sale';

export const sellersUnknown = '获取销售店铺列表失败';

/** The stores that may sell for this one: none if the server refuses to name any, undefined if no answer came. */
export async function findSellers(): Promise<ServerRecord[] | undefined> {
  let isUnanswered = false;
  const found = await Brel.getSaleDepots(depot_id, (_, result) => (isUnanswered = Boolean(result?.unanswered)));
  return found || (isUnanswered ? undefined : []);
}
