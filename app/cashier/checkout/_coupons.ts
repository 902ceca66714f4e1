import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, recordOf, rowsOf, text } from 'kit';
import { passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { answerOf } from '../_questions';
import { bill_id, callByCode, callCheckout, depot_id, isReturn, ofBill } from '../_sale';
import { save } from '../_saving';
import { coveredSoon } from './_entry';
import { couponTerm, worthOf } from './_worth';

const codeOf = (coupon: ServerRecord) => text(coupon, 'COUPON_CODE');
/** Empties the coupon's box, unless something else was typed since. */
const emptyBox = (typed: string) => void ($('#couponNo').val() === typed && $('#couponNo').val(''));

/** The coupon codes on the bill as they were read last; undefined after a failure, or before the first reading. */
let reading: Promise<string[] | undefined> = Promise.resolve(undefined);

/**
 * The coupon codes on the bill. A list that is sent replaces them all, so they have to be known before. Undefined after a
 * failure, which is shown.
 */
export async function listedCodes(): Promise<string[] | undefined> {
  const codes = (await reading) ?? (await coupons.getBillCoupons());
  return passes(codes ? '' : `获取单据${couponTerm()}列表失败`) ? codes : undefined;
}

/**
 * Has the member confirm these coupons with the code from an SMS. Answers the codes of the confirmed coupons; undefined when the
 * pop-up was closed.
 */
export const verifyBySms = (
  name: string,
  eventName: string,
  couponList: ServerRecord[],
  msg = '',
): Promise<string[] | undefined> =>
  VekApiUI.ask({ url: `${mode.folder}/coupons_sms`, name, eventName, params: { ...ofBill(), couponList, msg } });

/** The coupons that the customer hands in. */
export const coupons = definePage({
  getBillCoupons(): Promise<string[] | undefined> {
    const own = callByCode('B6ZH', { ...ofBill(), start: 0, end: 1000 }).then(
      ({ status, data }): typeof reading | string[] | undefined => {
        if (own !== reading) return reading;
        if (!(Number(status) >= 1)) return void draw('.coupons .list', 'coupons-failed');
        coupons.addBillCoupons(rowsOf(data));
        return [...new Set(rowsOf(data).map(codeOf).filter(Boolean))];
      },
    );
    return (reading = own);
  },

  addBillCoupons(records: ServerRecord[]) {
    draw('.coupons .list', 'coupon', records, (coupon) => ({ worth: worthOf(coupon) }));
  },

  /** Adds the coupon with this code to those on the bill. False when that fails. */
  async searchCoupon(typed: string): Promise<boolean> {
    const codes = await coveredSoon(listedCodes());
    const code = codes && (await coupons.isValidateCoupon(typed, codes));
    if (!code) return false;
    // The list may have changed while the member looked for her code.
    const others = await listedCodes();
    if (!others) return false;
    await coupons.applyCoupons([...others, code]);
    const isAdded = !!(await reading)?.includes(code);
    if (isAdded) emptyBox(typed);
    return isAdded;
  },

  /** Checks a coupon. Answers its own code when it may be used; a refusal is shown. */
  async isValidateCoupon(coupon_code: string, listed: string[]): Promise<string | undefined> {
    const { status, msg, data, unanswered } = await coveredSoon(callByCode('B6WG', { ...ofBill(), coupon_code, atype: 1 }));
    const code = codeOf(recordOf(data) ?? {}) || coupon_code;
    const isListed = listed.includes(code);
    if (!isListed && Number(status) > 0) return code;
    if (!isListed && !unanswered && msg?.includes('-2')) {
      // A message with "-2" asks for an SMS code. But a date can hold "-2" too, so the pop-up shows the server's words.
      const words = msg.replace('(-2)', '');
      const name = `shop_coupon_validation_${coupon_code}`;
      return (await verifyBySms(name, answerOf(name), [{ coupon_code }], words))?.length ? coupon_code : undefined;
    }
    void VekApiUI.showToast(isListed ? '优惠劵已存在,不得重复添加' : msg ? `【B6WG】${msg}` : `验证${couponTerm()}失败`);
    // After a network failure the number stays in the box, so that the clerk needn't type it again.
    if (!unanswered) emptyBox(coupon_code);
    return undefined;
  },

  /** Replaces the bill's coupons with these. The list is then read anew, to show the result. */
  async applyCoupons(codes: string[]) {
    const list = [...new Set(codes)].join();
    await (isPresale ? coupons.useYHCard(list) : coupons.updateBillCoupons(list));
    await coupons.getBillCoupons();
  },

  async useYHCard(coupon_code_list: string) {
    const { success, msg } = await coveredSoon(callByCode('B6WI', { ...ofBill(), coupon_code_list }));
    if (!success) void VekApiUI.showToast(msg ? `【B6WI】${msg}` : `使用${couponTerm()}失败`);
  },

  /** Saves the list of coupons. True also when the clerk goes on after a failure: the server's list then stays as it is. */
  async updateBillCoupons(coupon_code_list: string): Promise<boolean> {
    const { success, msg } = await coveredSoon(callCheckout('CheckOutUpdateCoupon', { ...ofBill(), coupon_code_list }));
    if (success) return true;
    const isRetried = await VekApiUI.confirmPop({ msg: msg || '更新优惠券失败', cancelText: '继续收银', sureText: '重试' });
    return isRetried ? coupons.updateBillCoupons(coupon_code_list) : isRetried === false;
  },

  /** Removes all coupons from the bill, because they belonged to the former member. */
  async dropCoupons() {
    // A clerk whose cursor is in the coupon's box is already typing for the new member.
    $('#couponNo:not(:focus)').val('');
    await coupons.applyCoupons([]);
  },

  async removeCoupon(coupon: ServerRecord) {
    VekApiUI.loader.show();
    const fields = { ...ofBill(), bill_type: 18, coupon_code: codeOf(coupon) };
    if (!(await save('CheckOutDeleteCoupon', fields, '移除失败')).success) return;
    void VekApiUI.showToast('移除成功', 1000);
    await coupons.getBillCoupons();
  },

  /** Sends the bill's coupons to the server once more before the payment. A return has none. */
  async saveCoupons(): Promise<boolean> {
    const codes = isReturn() ? [] : await listedCodes();
    if (!codes) return false;
    if (isPresale && !codes.length) return true;
    const goesOn = await coupons.updateBillCoupons(codes.join());
    if (isReturn()) void coupons.getBillCoupons();
    return goesOn;
  },

  /** Has the clerk remove the coupons that the calculation refuses. The bill is released first, in a presale by the pop-up. */
  async validationErrorCoupons(errorCouponList: ServerRecord[]) {
    if (!isPresale && !(await VekApi.Pos.cancelPos(bill_id, null, depot_id))) return;
    await VekApiUI.ask({
      url: `${mode.folder}/errorcoupon_validation`,
      name: `shop_coupon_error${Date.now()}`,
      eventName: 'shop_coupon_error_event',
      params: { ...ofBill(), errorCouponList },
    });
    // The clerk taps on at once, and that tap must count.
    void coupons.getBillCoupons();
  },
});
