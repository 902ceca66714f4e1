import { type RequestResult, VekApi, VekApiUI } from 'core';
import { bill_id, callByCode, depot_id, ofBill } from './_sale';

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
