import { definePage, VekApiUI } from 'core';
import { oneAtATime, request, rowsOf, text } from 'kit';
import { mode } from '../_mode';
import { ofBill } from '../_sale';
import { coupons, listedCodes, verifyBySms } from './_coupons';
import { entry } from './_entry';
import { bound, member } from './_member';
import { couponTerm } from './_worth';

/** The member is bound first, because binding her removes all coupons from the bill. */
export const couponEntry = entry('#couponNo', async (code) => (await member.doInputSearch()) && coupons.searchCoupon(code));

/** The coupons that the bill's member holds. Those that are chosen here replace all coupons on the bill. */
const memberCoupons = definePage({
  enterCoupon: couponEntry.enter,

  toSelectVipCoupon: oneAtATime(async () => {
    if (!(await member.doInputSearch()) || !(await couponEntry.isDone())) return;
    if (!bound.card) return void VekApiUI.showToast('请先选择VIP');
    const coupon_codes = await listedCodes();
    if (!coupon_codes) return;
    const chosen = await VekApiUI.ask({
      url: 'base',
      name: 'choose_vip_coupon',
      inWindow: true,
      eventName: 'onChooseVipCoupon',
      params: {
        title: `选择${couponTerm()}`,
        content: `${mode.folder}/choose_vip_coupon`,
        footer_name: 'choose_vip_coupon_footer',
        ...ofBill(),
        coupon_codes,
      },
    });
    const usable = Array.isArray(chosen) && chosen.length ? await memberCoupons.verifyChosen(chosen) : [];
    if (!usable.length) return;
    VekApiUI.loader.show();
    await coupons.applyCoupons(usable);
  }),

  /**
   * Answers the coupons that may be used: those that need no code by SMS, and those whose code was confirmed. None after a
   * failure, or when the clerk gives up.
   */
  async verifyChosen(codes: string[]): Promise<string[]> {
    VekApiUI.loader.show();
    const v1 = { ...ofBill(), coupon_codes: codes.join() };
    const { success, msg, data } = await request('miraBillsVipService.conversion.QueryCouponListService', { v1 });
    if (!success) {
      void VekApiUI.showToast(msg || `查询${couponTerm()}失败`);
      return [];
    }
    const [free, guarded] = ['0', '1'].map((needsCode) =>
      rowsOf(data).filter((row) => text(row, 'use_verify_code') === needsCode),
    );
    const verified = guarded.length ? await verifyBySms(`shop_coupon_sms${Date.now()}`, 'shop_coupon_sms_event', guarded) : [];
    return verified ? [...free.map((row) => text(row, 'coupon_code')), ...verified] : [];
  },
});
