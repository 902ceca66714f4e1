import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { bill_id, depot_id, goodsOf, readHeader, readLines } from '../_sale';
import { bound, named } from './_member';
import { seenGoods } from './_sum';

const { Pos } = VekApi;

/** What a colleague has changed since the clerk has seen the bill, or why nobody knows. */
function findChange(unread: string, goods: ServerRecord[] | string): string | undefined {
  if (unread || typeof goods === 'string') return unread || String(goods);
  if (named().id !== bound.id) return '单据的会员有变化，请核对后再继续';
  return seenGoods !== undefined && goodsOf(goods) !== seenGoods ? '单据的商品有变化，请核对后再继续' : undefined;
}

/**
 * From here on nobody else can change the bill. Until now all clerks of the store could: false when it isn't what this one
 * has seen, which she is told and shown.
 */
export async function lockBill(): Promise<boolean> {
  const [isLocked, ...found] = await Promise.all([Pos.openPos(bill_id, null, depot_id), readHeader(), readLines()]);
  const change = isLocked && findChange(...found);
  if (!change) return isLocked;
  await Pos.cancelPos(bill_id, null, depot_id);
  void VekApiUI.alertPop(change);
  VekApi.fire('billChanged');
  return false;
}
