import { definePage, type RequestResult, Vek, VekApi, VekApiUI } from 'core';
import { isPresale, mode } from '../_mode';
import { bill_id, callByCode, callCheckout, depot_id } from '../_sale';

const messageOf = ({ errMessage, msg }: RequestResult, failure: string): string => errMessage || msg || failure;

/** A message that the clerk reads out to the help desk begins with the service that it comes from. */
export const refusalOf = (service: string, result: RequestResult, failure: string): string =>
  `【${service}】${messageOf(result, failure)}`;

/** What speaks against the sale, if anything does. */
type Check = () => Promise<string | undefined>;

const byCode = (code: string, failure: string): Check => async () => {
  const result = await callByCode(code);
  return result.success ? undefined : refusalOf(code, result, failure);
};

const checks: Check[] = [
  async () => {
    const result = await VekApi.Pos.CheckOutCheckInfo({ bill_id, depot_id, checktype: mode.lastChecktype });
    return result.success ? undefined : messageOf(result, '检查单据失败');
  },
  byCode('BBBP', '验证折扣券是否超过优惠件数失败'),
];

const presaleChecks: Check[] = [
  async () => {
    const result = await callCheckout('PresaleCheckBookInfo');
    if (!result.success) return messageOf(result, '检查预订检查量体信息失败');
    const [status, msg] = ['status', 'msg'].map((field) => Vek.getVal(result.data, field, '1'));
    // 2: the customer's measurements are missing.
    return ['0', '2'].includes(String(status)) ? msg || '预订信息不完整' : undefined;
  },
  byCode('B9UJ', '验证收银是否有搭配款失败'),
];

export const checking = definePage({
  /** The server is asked all of it at once. */
  async isSellable(): Promise<boolean> {
    const all = isPresale ? [...checks, ...presaleChecks] : checks;
    const [found, ...objections] = await Promise.all([callByCode('BBJ7'), ...all.map((check) => check())]);
    // Without an answer nobody knows whether the bill is still there.
    const isGone = !found.success && !found.unanswered;
    const objection = isGone ? '单据已不存在' : found.success ? objections.find((one) => one) : found.msg;
    if (objection) void VekApiUI.showToast(objection);
    if (isGone) device.windows.close();
    return !objection;
  },
});
