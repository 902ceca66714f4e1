import { type RequestResult, VekApi, VekApiUI } from 'core';
import { bill_id, callByCode, depot_id } from './_sale';

/** Asks the server what speaks against the sale, if anything does. */
export type Check = () => Promise<string | undefined>;

/** A message that the clerk reads out to the help desk begins with the service that it comes from. */
export const refusalOf = (service: string, { errMessage, msg, unanswered }: RequestResult, failure: string): string =>
  unanswered ? msg : `【${service}】${errMessage || msg || failure}`;

/** What a service says of the bill; undefined after a refusal, which is shown. */
export async function ask(code: string, failure: string, fields?: object): Promise<any> {
  const result = await callByCode(code, fields);
  if (result.success) return result.data ?? {};
  void VekApiUI.showToast(refusalOf(code, result, failure));
  return undefined;
}

export const byCode = (code: string, failure: string): Check => async () => {
  const result = await callByCode(code);
  return result.success ? undefined : refusalOf(code, result, failure);
};

/** The server's own list of checks. `checktype` names the point of the sale. */
export const byList = (checktype: string, failure: string): Check => async () => {
  const { success, errMessage, msg } = await VekApi.Pos.CheckOutCheckInfo({ bill_id, depot_id, checktype });
  return success ? undefined : errMessage || msg || failure;
};

/** Sets are not sold through this cashier. */
export const noSets = byCode('B9UJ', '验证收银是否有搭配款失败');
