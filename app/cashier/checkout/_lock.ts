import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { bill_id, depot_id, goodsOf, readHeader, readLines } from '../_sale';
import { bound, named } from './_member';
import { seenGoods } from './_sum';

const { Pos } = VekApi;

/** Says what a colleague has changed since the clerk saw the bill, or why that can't be read. Undefined without a change. */
function findChange(unread: string, goods: ServerRecord[] | string): string | undefined {
  if (unread || typeof goods === 'string') return unread || String(goods);
  if (named().id !== bound.id) return '单据的会员有变化，请核对后再继续';
  return seenGoods !== undefined && goodsOf(goods) !== seenGoods ? '单据的商品有变化，请核对后再继续' : undefined;
}

/**
 * Locks the bill, so that nobody else can change it. False when that fails, or when a colleague has changed the bill before: the
 * clerk is then told, and sees the bill as it is now.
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
