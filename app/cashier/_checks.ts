import { type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { mode } from './_mode';
import { bill_id, callByCode, callCheckout, depot_id, goodsOf, ofBill, read, readHeader, readLines } from './_sale';

/** The server's reason for refusing the sale; undefined if it has none. */
export type Objection = Promise<string | undefined>;

/** False when there is an objection; the first one is shown. */
export function passes(...objections: (string | undefined)[]): boolean {
  const first = objections.find(Boolean);
  if (first) void VekApiUI.showToast(first);
  return !first;
}

/** The message about a refusal. It begins with the service's name, because the clerk reads it out to the help desk. */
export function refusalOf(
  service: string,
  { success, errMessage, msg, unanswered }: RequestResult,
  failure: string,
): string | undefined {
  if (success) return undefined;
  return (unanswered && msg) || `【${service}】${errMessage || msg || failure}`;
}

/** What a service says of the bill; undefined after a refusal, which is shown. */
export async function ask(code: string, failure: string, fields?: object): Promise<any> {
  const result = await callByCode(code, { ...ofBill(), ...fields });
  return passes(refusalOf(code, result, failure)) ? (result.data ?? {}) : undefined;
}

export const byCode = async (code: string, failure: string): Objection =>
  refusalOf(code, await callByCode(code, ofBill()), failure);

/** Has the server run its own list of checks. `checktype` names the step of the sale. */
export async function byList(checktype: string | number, failure: string): Objection {
  const { success, errMessage, msg } = await VekApi.Pos.CheckOutCheckInfo({ bill_id, depot_id, checktype });
  return success ? undefined : errMessage || msg || failure;
}

/** Finds sets of goods, which this cashier doesn't sell. */
export const noSets = (): Objection => byCode('B9UJ', '验证收银是否有搭配款失败');

/**
 * Whether the bill's amount differs from this record's, because a colleague has changed the bill or a discount was agreed.
 * Otherwise the customer would pay a wrong amount, or one that the server refuses afterwards.
 */
export async function hasNewAmount({ SSUMS }: ServerRecord): Promise<boolean> {
  const { success, data } = await callCheckout(mode.services.amounts, ofBill());
  return success && Vek.isNumber(SSUMS) && Vek.isNumber(data?.ssums) && Number(data.ssums) !== Number(SSUMS);
}

/** Whether the bill holds other goods than the clerk has seen. The amount doesn't tell: a colleague's goods may cost the same. */
export async function hasOtherGoods({ goods }: ServerRecord): Promise<boolean> {
  const lines = await readLines();
  return goods !== undefined && typeof lines !== 'string' && goodsOf(lines) !== goods;
}

/** The header's fields for the member, who gets the points, and for the store that is credited with the sale. */
const parties = { VIP_ID: '会员', S_DEPARTMENT_ID: '销售店铺' };

/** Says whether the bill's member or selling store has changed since this header was read. */
export async function findNewParty(seen?: ServerRecord): Promise<string | undefined> {
  if (!seen || (await readHeader())) return undefined;
  const changed = Object.entries(parties).find(([field]) => (text(seen, field) || '0') !== (read(field) || '0'));
  return changed && `单据的${changed[1]}有变化`;
}

/** Says what has changed on the bill since the customer was told its amount. */
export async function findChange(payinfo: ServerRecord): Promise<string | undefined> {
  const [isNew, isOther, party] = await Promise.all([
    hasNewAmount(payinfo),
    hasOtherGoods(payinfo),
    findNewParty(payinfo.bill_info),
  ]);
  return isNew ? '单据金额已变化' : isOther ? '单据的商品有变化' : party;
}
