import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { bill_id, depot_id, readHeader, readLines } from '../_sale';
import { changeWords, findDifference, goodsOf } from '../_seenBill';
import { bound, named } from './_member';
import { seenGoods } from './_sum';

const { Pos } = VekApi;

/** Says what a colleague has changed since the clerk saw the bill, or why that can't be read. Undefined without a change. */
function findObjection(unread: string, lines: ServerRecord[] | string): string | undefined {
  if (unread || typeof lines === 'string') return unread || String(lines);
  const changed = findDifference({ member: bound.id, goods: seenGoods }, { member: named().id, goods: goodsOf(lines) });
  return changed && `${changeWords[changed]}，请核对后再继续`;
}

/**
 * Locks the bill, so that nobody else can change it. False when that fails, or when a colleague has changed the bill before: the
 * clerk is then told, and sees the bill as it is now.
 */
export async function lockBill(): Promise<boolean> {
  const [isLocked, ...found] = await Promise.all([Pos.openPos(bill_id, null, depot_id), readHeader(), readLines()]);
  const objection = isLocked && findObjection(...found);
  if (!objection) return isLocked;
  await Pos.cancelPos(bill_id, null, depot_id);
  void VekApiUI.alertPop(objection);
  VekApi.fire('billChanged');
  return false;
}
