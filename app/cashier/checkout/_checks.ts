import { definePage, Vek, VekApiUI } from 'core';
import { byCode, byList, type Check, noSets } from '../_checks';
import { isPresale, mode } from '../_mode';
import { callByCode, callCheckout } from '../_sale';

const checks: Check[] = [
  byList(mode.checktypes[1]!, '检查单据失败'),
  byCode('BBBP', '验证折扣券是否超过优惠件数失败'),
];

/** What was ordered has to be known well enough to be made. */
const isBookingComplete: Check = async () => {
  const { success, errMessage, msg, data } = await callCheckout('PresaleCheckBookInfo');
  if (!success) return errMessage || msg || '检查预订检查量体信息失败';
  const [status, reason] = ['status', 'msg'].map((field) => Vek.getVal(data, field, '1'));
  // 2: the customer's measurements are missing.
  return ['0', '2'].includes(String(status)) ? reason || '预订信息不完整' : undefined;
};

if (isPresale) checks.push(isBookingComplete, noSets);

export const checking = definePage({
  /** The server is asked all of it at once. */
  async isSellable(): Promise<boolean> {
    const [found, ...objections] = await Promise.all([callByCode('BBJ7'), ...checks.map((check) => check())]);
    // Without an answer nobody knows whether the bill is still there.
    const isGone = !found.success && !found.unanswered;
    const objection = isGone ? '单据已不存在' : found.success ? objections.find((one) => one) : found.msg;
    if (objection) void VekApiUI.showToast(objection);
    if (isGone) device.windows.close();
    return !objection;
  },
});
