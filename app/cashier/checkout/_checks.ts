import { definePage } from 'core';
import { text } from 'kit';
import { byCode, byList, noSets, type Objection, passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, callByCode, callCheckout, ofBill } from '../_sale';

export const checking = definePage({
  /** Whether the bill is still open. If the counter has settled or voided it meanwhile, the checkout closes. */
  async isOpen(): Promise<boolean> {
    const { success, msg, unanswered } = await callByCode('BBJ7', ofBill());
    if (success) return true;
    // Without an answer nobody knows whether the bill is still there.
    passes((unanswered && msg) || '单据已不存在');
    if (!unanswered) device.windows.close();
    return false;
  },

  /** Ordered goods can only be made if their details are complete. */
  async checkBookInfo(): Objection {
    const { success, errMessage, msg, data } = await callCheckout('PresaleCheckBookInfo', { bill_id });
    if (!success) return errMessage || msg || '检查预订检查量体信息失败';
    // 2: the customer's measurements are missing.
    return ['0', '2'].includes(text(data, 'status')) ? text(data, 'msg') || '预订信息不完整' : undefined;
  },

  /** None of the checks changes the bill, so the server is asked all of them at once. */
  async isSellable(): Promise<boolean> {
    return passes(
      ...(await Promise.all([
        byList(mode.checktypes.checkout, '检查单据失败'),
        isPresale ? checking.checkBookInfo() : undefined,
        byCode('BBBP', '验证折扣券是否超过优惠件数失败'),
        isPresale ? noSets() : undefined,
      ])),
    );
  },
});
