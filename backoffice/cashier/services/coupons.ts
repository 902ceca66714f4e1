/*
 * Finds coupons, checks them against the open bill and keeps the chosen codes in the bill's
 * `couponCodes`. A coupon whose type needs a code by SMS takes three steps: a code is stored for
 * the owner's mobile, B6WG compares it and notes the coupon in `verifiedCoupons`, and only then
 * does `setCoupons` accept it. After a change of the list `deduct` works out the coupons again.
 */
import type { Coupon } from '../../promotions/tables/coupons';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { Refusal, service, type Ask } from '../../server/service';
import { couponsOn, deduct, faultOfCoupon, findCoupon, typeOf } from '../bills/deductions';
import { billToChange, openBill } from '../bills/open';
import type { Bill } from '../tables/selling';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';
const kinds = { cash: '现金券', voucher: '抵值券', discount: '折扣券', gift: '礼品券' };

/**
 * Name, value and kind belong to the coupon's type, while the code and the period of validity
 * belong to the single coupon.
 */
export function cashierCoupon(db: Database, coupon: Coupon) {
  const { id, name, value, kind, remark } = typeOf(db, coupon);
  return {
    COUPON_CODE: coupon.code,
    COUPON_ID: id,
    COUPON_NAME: name,
    COUPON_VALUE: value,
    COUPON_SORT: kinds[kind],
    COUPON_BEGINDATE: coupon.validFrom,
    COUPON_ENDDATE: coupon.validTo,
    COUPON_REMARK: remark,
  };
}

function known(db: Database, code: string): Coupon {
  const coupon = findCoupon(db, code);
  if (!coupon) throw new Refusal('没有找到该券');
  return coupon;
}

/**
 * The bill remembers which coupons were verified, not the coupon. On another bill the same coupon
 * needs a code again.
 */
const awaitsCode = (db: Database, bill: Bill, coupon: Coupon) =>
  typeOf(db, coupon).needsCode && !bill.verifiedCoupons?.includes(coupon.code);

const mobileOf = (db: Database, { memberId }: Coupon) => byId(db.members, memberId)?.mobile ?? '';

service('B6WG', { form: 'invokeOld', ...keysOf('depot_id bill_id coupon_code atype verify_code?') }, (ask) => {
  const { db, text } = ask;
  const bill = openBill(ask);
  const coupon = known(db, text('coupon_code'));
  // The fault comes first, so nobody is asked for a code for a coupon that the bill can't use.
  const fault = faultOfCoupon(db, bill, coupon);
  if (fault) throw new Refusal(fault);
  if (awaitsCode(db, bill, coupon)) {
    // "-2" in the text tells the phone to ask for the code.
    if (!text('verify_code')) throw new Refusal('该券需要会员的短信验证码(-2)');
    // The code is looked up by the mobile of the coupon's owner, who need not be the member on the
    // bill.
    if (db.smsCodes.get(mobileOf(db, coupon)) !== text('verify_code')) throw new Refusal('验证码不正确');
    // This only notes that the code was right. The coupon gets on the bill through `setCoupons`.
    bill.verifiedCoupons = [...(bill.verifiedCoupons ?? []), coupon.code];
  }
  return cashierCoupon(db, coupon);
});

service(
  'miraBillsVipService.vip.archives.AddCouponVerifySmsService',
  { form: 'invokeV3Java', ...keysOf('v1{ coupon_code }') },
  ({ db, text }) => {
    // The code is stored under the owner's mobile, the same key that B6WG reads. A later call
    // replaces the earlier code.
    const mobile = mobileOf(db, known(db, text('coupon_code')));
    if (!mobile) throw new Refusal('该会员没有手机号');
    db.smsCodes.set(mobile, '1234');
  },
);

/** Whether the coupons fit the bill is checked only when the bill is calculated. */
function setCoupons(ask: Ask): void {
  // The checkout sends the same list each time, even when the customer has paid already. That must not be refused.
  if (ask.list('coupon_code_list').join() === (openBill(ask).couponCodes ?? []).join()) return;
  const bill = billToChange(ask);
  // A code that is listed twice counts once: A, A, B becomes A, B. One unknown code refuses the
  // whole list.
  const coupons = [...new Set(ask.list('coupon_code_list'))].map((code) => known(ask.db, code));
  const unverified = coupons.find((coupon) => awaitsCode(ask.db, bill, coupon));
  if (unverified) throw new Refusal(`券${unverified.code}还没有通过短信验证`);
  // The new list replaces the old one, and only after all checks, so a refusal leaves the former
  // coupons on the bill.
  bill.couponCodes = coupons.map(({ code }) => code);
  // The faults that `deduct` returns aren't passed on here. `CaclRetailTmp` reports them.
  deduct(ask.db, bill);
}

service('B6WI', { form: 'invokeOld', ...keysOf('depot_id bill_id coupon_code_list') }, setCoupons);
service(
  `${checkout}.CheckOutUpdateCoupon`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id coupon_code_list }') },
  setCoupons,
);

service(
  `${checkout}.CheckOutDeleteCoupon`,
  { form: 'invokeV3Java', ...keysOf('v1{ depot_id bill_id bill_type=18 coupon_code }') },
  (ask) => {
    const bill = billToChange(ask);
    // A code that isn't on the bill changes nothing. The coupon stays in `verifiedCoupons`, so it
    // can be added again without a new code.
    bill.couponCodes = bill.couponCodes?.filter((code) => code !== ask.text('coupon_code'));
    deduct(ask.db, bill);
  },
);

service('B6ZH', { form: 'invokeOld', ...keysOf('depot_id bill_id start end') }, (ask) =>
  couponsOn(ask.db, openBill(ask)).map((coupon) => cashierCoupon(ask.db, coupon)),
);

service('BA1Q', { form: 'invokeOld', ...keysOf('depot_id bill_id coupon_codes start end') }, (ask) => {
  const { db } = ask;
  const bill = openBill(ask);
  // Only coupons of the bill's own member are offered, and only those without a fault for this
  // bill.
  const usable = db.coupons.filter((coupon) => coupon.memberId === bill.memberId && !faultOfCoupon(db, bill, coupon));
  // Coupons that expire first come first. The sort works on the filtered copy, so `db.coupons`
  // keeps its order.
  return ask.page(usable.sort((a, b) => a.validTo.localeCompare(b.validTo)).map((coupon) => cashierCoupon(db, coupon)));
});

service(
  'miraBillsVipService.conversion.QueryCouponListService',
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id coupon_codes }') },
  (ask) =>
    ask.list('coupon_codes').map((code) => {
      // One unknown code refuses the whole query. `use_verify_code` below is 1 only until the
      // coupon has been verified for the open bill.
      const coupon = known(ask.db, code);
      const { id, name, value, kind } = typeOf(ask.db, coupon);
      return {
        coupon_code: code,
        coupon_id: id,
        coupon_name: name,
        coupon_value: value,
        coupon_sort_name: kinds[kind],
        use_verify_code: Number(awaitsCode(ask.db, openBill(ask), coupon)),
      };
    }),
);
