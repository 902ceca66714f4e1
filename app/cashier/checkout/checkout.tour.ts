/*
 * Describes how pages around the checkout are opened for the tour: their titles, parameters and
 * the taps that follow. An entry's params function first builds the bill it needs in the sample
 * records and then returns the parameters that point to it. Most entries start from memberBill;
 * those about delivery start from shippedBill, which adds a piece to send. Entries that take the
 * mode build their bill for that kind of sale.
 */
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { cashierCoupon } from '../../../backoffice/cashier/services/coupons';
import type { Opening, Records } from '../../../tools/tour';
import { inBothFolders, linesOf } from '../cart/cart.tour';

import { filledBill, lackingSku } from '../tour';

/**
 * The member is written onto the bill itself. `ofBill` holds the two parameters that many pages
 * share; pages that want the store as department_id spell theirs out.
 */
function memberBill(db: Records, mode: number) {
  const bill = Object.assign(filledBill(db, mode), { memberId: db.members[0].id });
  return { bill, ofBill: { bill_id: bill.id, depot_id: '101' } };
}

/** A sale with a piece that other stores have to send. */
function shippedBill(db: Records) {
  const { bill, ofBill } = memberBill(db, 0);
  // Placed at the front, so that a search from the start meets this value before another one with
  // the same code.
  db.parameters.unshift({ code: '5115', scopeId: '101', value: '1' });
  return { bill, ofBill, line: addLine(db, bill, { skuId: lackingSku(db).id, quantity: 1 }) };
}

/**
 * One page in two states. The bill is built when params is called, not when the opening is listed.
 */
const logistics = (name: string, taps: string[]): Opening => ({
  name,
  title: '物流信息',
  params: (db) => ({ ...shippedBill(db).ofBill, isorgan_send: 1, bill_vip_id: db.members[0].id }),
  taps,
  keep: ['miraBillsCheckoutService.CheckOutStock'],
});

/**
 * Turns positions in the sample coupons into records as the cashier's services return them, so the
 * positions depend on the order of the samples.
 */
const coupons = (db: Records, ...positions: number[]) => positions.map((at) => cashierCoupon(db, db.coupons[at]));

export const openings = inBothFolders({
  choose_vip_coupon: (mode) => ({
    title: '选择优惠券',
    params: (db) => ({
      ...memberBill(db, mode).ofBill,
      footer_name: 'choose_vip_coupon_footer',
      coupon_codes: [db.coupons[0].code],
    }),
  }),
  coupons_sms: (mode) => ({ params: (db) => ({ ...memberBill(db, mode).ofBill, couponList: coupons(db, 2, 4) }) }),
  errorcoupon_validation: (mode) => ({
    // The coupon gets a MSG as from a refused calculation, which gives the page a reason to show.
    params: (db) => ({
      ...memberBill(db, mode).ofBill,
      errorCouponList: coupons(db, 6).map((one) => ({ ...one, MSG: '每单限用一张折扣券' })),
    }),
  }),
  coupon_validation: (mode) => ({
    params: (db) => ({ ...memberBill(db, mode).ofBill, coupon_code: db.coupons[2].code, atype: 1 }),
  }),
  get_czk_sms_cod: (mode) => ({ params: (db) => ({ ...memberBill(db, mode).ofBill, iccard_id: db.valueCards[0].id }) }),
  sms_validation: (mode) => ({
    params: (db) => ({ ...memberBill(db, mode).ofBill, op_type: '1', mobile: db.members[0].mobile }),
  }),
  addShopGift: (mode) => ({
    params(db) {
      // A gift of the same article as the first line, so that the page opens on a bill that
      // already has one.
      const { bill } = memberBill(db, mode);
      addLine(db, bill, { skuId: bill.lines[0].skuId, quantity: 1, isGift: true });
      return { bill_id: bill.id, department_id: '101', giftdata: { V_GIFTNUMS: 2, V_GIFTSUMS: 1200 } };
    },
  }),

  // Gives two openings: the notice as it first appears, and the form behind a tap on it.
  shop_account_logistics: () => [logistics('notice', []), logistics('form', ['填写收货信息'])],
  choose_delivery_depot: () => ({ title: '选择提货店铺', params: { depot_id: '101' } }),
  choose_organ_depot: () => ({
    title: '选择全渠道发货地',
    params(db) {
      const { ofBill, line } = shippedBill(db);
      // The piece to send is named by line and by article; the 1 matches its quantity.
      return { ...ofBill, billsub_id: line.id, clothing_id: line.skuId, organ_send_nums: 1 };
    },
  }),

  assign_skus: () => ({
    title: '指派发货',
    params: (db) => ({ bill_id: shippedBill(db).bill.id, department_id: '101', vip_id: db.members[0].id }),
  }),
  assign_sent: () => ({
    title: '指派发货地址',
    params(db) {
      const { bill, line } = shippedBill(db);
      // The page gets the whole line. It is the last one, because shippedBill adds it after the
      // others.
      return { bill_id: bill.id, sub_id: line.id, sku: linesOf(db, bill).at(-1) };
    },
  }),
  assign_address: () => ({
    title: '指定收货地址',
    params(db) {
      const { bill, line } = shippedBill(db);
      return { bill_id: bill.id, sub_id: line.id, vip_id: bill.memberId };
    },
  }),
  address: () => ({ title: '新增收货地址' }),
});
