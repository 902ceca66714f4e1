/*
 * Runs the shared code dialog for a single coupon: one callback sends the code to its holder, the
 * other has the server check what was typed.
 */
import { definePage, VekApiUI } from 'core';
import { recordOf } from 'kit';
import { callByCode, ofBill } from '../../_sale';
import { sendCouponCode, showCodeDialog } from '../../checkout/_codeDialog';
import { couponTerm } from '../../checkout/_worth';

const { coupon_code, atype } = device.page.params;

/** Has the member confirm one coupon with her code, and answers the coupon. */
definePage({
  ready() {
    showCodeDialog({
      title: `${couponTerm()}短信验证`,
      hint: `验证码将发送给${couponTerm()}${coupon_code}的持有会员`,
      send: () => sendCouponCode(coupon_code),
      async check(verify_code) {
        const { status, msg, data } = await callByCode('B6WG', { ...ofBill(), coupon_code, atype, verify_code });
        // A missing status becomes NaN and so counts as a refusal. An accepted code without a
        // record answers {}, which keeps it distinct from the undefined of a failure.
        if (Number(status) > 0) return recordOf(data) ?? {};
        return void VekApiUI.showToast(msg ? `【B6WG】${msg}` : `验证${couponTerm()}失败`);
      },
    });
  },
});
