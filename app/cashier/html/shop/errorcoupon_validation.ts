import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, PopUp, rowsOf, save, text } from 'kit';
import { isPresale } from '../../_mode';
import { bill_id, depot_id, ofBill } from '../../_sale';
import { couponTerm, worthOf } from '../../checkout/_worth';

let refused = rowsOf(device.page.params.errorCouponList);

/** Has the clerk remove the coupons that the bill's calculation has refused. Answers whether all are gone. */
const page = definePage({
  ready() {
    PopUp.open(page.close);
    if (isPresale) void page.release();
    else page.show();
  },

  /** Releases the bill, because no coupon can be removed from a locked one. A sale's checkout has done that already. */
  async release() {
    VekApiUI.loader.show();
    if (await VekApi.Pos.cancelPos(bill_id, null, depot_id)) page.show();
    else draw('.list', 'failed');
  },

  show() {
    if (!refused.length) return void draw('.list', 'empty');
    draw('.list', 'coupon', refused, (coupon) => ({ name: text(coupon, 'COUPON_NAME') || couponTerm(), worth: worthOf(coupon) }));
  },

  async remove(coupon: ServerRecord) {
    const v1 = { ...ofBill(), bill_type: 18, coupon_code: text(coupon, 'COUPON_CODE') };
    const service = 'miraBillsCheckoutService.CheckOutDeleteCoupon';
    if (!(await save({ service, params: { v1 }, done: '移除成功', failed: '移除失败', repeatable: true }))) return;
    refused = refused.filter((other) => other !== coupon);
    page.show();
  },

  async close() {
    if (!refused.length || (await VekApiUI.confirm('当前有尚未移除的劵,移除后才能继续收银,是否要关闭本窗口?')))
      PopUp.answer(!refused.length);
  },
});
