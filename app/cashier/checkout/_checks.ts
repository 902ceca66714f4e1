import type { RequestResult } from 'core';
import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { isPresale, mode } from '../_mode';
import { bill_id, callByCode, callCheckout, depot_id } from '../_sale';

/** Who reads a message to the help desk begins with the service that it comes from. */
export const named = (service: string, msg: string) => `【${service}】${msg}`;

/** What speaks against the sale, if anything does. */
type Check = () => Promise<string | undefined>;

const byCode = (code: string, failure: string): Check => async () => {
  const { success, msg } = await callByCode(code);
  return success ? undefined : named(code, msg || failure);
};

const messageOf = ({ errMessage, msg }: RequestResult) => errMessage || msg;

const checks: Check[] = [
  async () => {
    const result = await VekApi.Pos.CheckOutCheckInfo({ bill_id, depot_id, checktype: mode.lastChecktype });
    return result.success ? undefined : messageOf(result) || '检查单据失败';
  },
  byCode('BBBP', '验证折扣券是否超过优惠件数失败'),
];

if (isPresale) {
  checks.push(
    async () => {
      const result = await callCheckout('PresaleCheckBookInfo');
      if (!result.success) return messageOf(result) || '检查预订检查量体信息失败';
      // 0: refused, 2: the customer's measurements are missing.
      return ['0', '2'].includes(String(Vek.getVal(result.data, 'status', '1'))) ? result.data.msg : undefined;
    },
    byCode('B9UJ', '验证收银是否有搭配款失败'),
  );
}

export const checking = definePage({
  /** The server is asked all of it at once. */
  async isSellable(): Promise<boolean> {
    const [exists, ...objections] = await Promise.all([VekApi.Pos.isOrderExit(bill_id, null, depot_id), ...checks.map((check) => check())]);
    if (!exists.success) {
      // Without an answer nothing is known of the bill, which stays open.
      const isGone = !exists.unanswered && true;
      await VekApiUI.showToast(isGone ? '单据已不存在' : exists.msg);
      return false;
    }
    const objection = objections.find((one) => one);
    if (objection) void VekApiUI.showToast(objection);
    return !objection;
  },
});
