import { Brel, type ServerRecord } from 'core';
import { depot_id } from './_sale';

export const sellersUnknown = '获取销售店铺列表失败';

/** The stores that may sell for this one. A server that refuses to name any has none; undefined when no answer came. */
export async function findSellers(): Promise<ServerRecord[] | undefined> {
  let isUnanswered: boolean | undefined;
  const found = await Brel.getSaleDepots(depot_id, (_, result) => (isUnanswered = result?.unanswered));
  return found || (isUnanswered ? undefined : []);
}
