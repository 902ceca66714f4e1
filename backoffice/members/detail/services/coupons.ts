/*
 * Registers the services that list and count a member's coupons. Codes from the call are positions
 * in `states`; `couponsOf` uses them to select and order the coupons, and `couponPage` cuts a page
 * and joins each coupon with its type. The services differ in the codes they choose and in how
 * they name their keys.
 */
import { type Coupon, couponState } from '../../../promotions/tables/coupons';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { memberOf } from '../member';

/** The states of coupons, in the order of the tabs' codes. */
const states = ['unused', 'used', 'expired'];
/**
 * For each kind of coupon type, the code and the label that the rows show.
 */
const kinds = { cash: [0, '现金券'], voucher: [1, '抵值券'], discount: [2, '折扣券'], gift: [3, '礼品券'] } as const;

/** The member's coupons in these states, state by state. Within a state, the coupon that expires first comes first. */
function couponsOf(ask: Ask, ...codes: number[]): Coupon[] {
  const { id } = memberOf(ask);
  const own = ask.db.coupons.filter(({ memberId }) => memberId === id).sort((a, b) => a.validTo.localeCompare(b.validTo));
  // The order of the codes is kept: for 0 and 2, unused coupons ending in May and June come before
  // an expired one that ended in January. A code outside `states` matches no coupon and gives an
  // empty list.
  return codes.flatMap((code) => own.filter((coupon) => couponState(coupon) === states[code]));
}

/**
 * `firstPage` is handed on to `ask.page`; only the service that lists all three states sets it.
 */
function couponPage(ask: Ask, codes: number[], firstPage?: 0) {
  const { data, total } = ask.page(couponsOf(ask, ...codes), firstPage);
  // `COUPON_STATE` looks only at `usedAt`, so a coupon that expired unused shows "0" just like one
  // that is still valid.
  const rows = data.map((coupon) => {
    // Each coupon must refer to an existing type, because name, value and kind are read from it
    // without a check.
    const type = byId(ask.db.couponTypes, coupon.typeId)!;
    const [sort, sortName] = kinds[type.kind];
    return {
      coupon_code: coupon.code,
      coupon_name: type.name,
      COUPON_VALUE: type.value,
      COUPON_SORT: sortName,
      coupontype_sort: sort,
      COUPON_REMARK: type.remark,
      COUPON_STATE: coupon.usedAt ? '1' : '0',
      BEG_DATE: coupon.validFrom,
      END_DATE: coupon.validTo,
      coupon_validate_type: String(type.validity),
      coupon_validity: type.days,
      coupon_issue_date: coupon.issuedOn,
      coupon_valid_begdate: coupon.validFrom,
      coupon_valid_enddate: coupon.validTo,
      deadline: coupon.validTo,
    };
  });
  return { data: rows, total };
}

service(
  'keloBrelService.service.vip.PageQueryVipCouponListService',
  { form: 'invoke', keys: 'vip_id query_type pageindex pagesize' },
  (ask) => couponPage(ask, [ask.number('query_type')]),
);

/** The names mislead: `usedNum` counts the coupons that can still be used, `unUsedNum` those that were used. */
service('keloBrelService.service.vip.QueryVipCouponNumsService', { form: 'invoke', keys: 'vip_id' }, (ask) => ({
  usedNum: couponsOf(ask, 0).length,
  unUsedNum: couponsOf(ask, 1).length,
  overNum: couponsOf(ask, 2).length,
}));

const path = 'mira-service-mobile/api/mobile/vip/sub/coupon';

service(`${path}/list`, { form: 'microservice', keys: 'vipId type pageIndex pageSize' }, (ask) =>
  couponPage(ask, [ask.number('type')]),
);

// The position in `states` is the code itself, so the result has one entry per state, even where
// the count is 0.
service(`${path}/num`, { form: 'microservice', keys: 'vipId' }, (ask) =>
  states.map((_, code) => ({ TYPE: String(code), NUMS: couponsOf(ask, code).length })),
);

service(
  'MiraBrelService.Vip.QueryVipDiscountCouponService',
  { form: 'invoke', keys: 'pageIndex pageSize vip_id coupon_used' },
  (ask) => (ask.text('coupon_used') === '1' ? couponPage(ask, [1]) : couponPage(ask, [0, 2])),
);

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipCouponList', { form: 'invoke', keys: 'pageIndex pageSize vip_code' }, (ask) =>
  couponPage(ask, [0, 1, 2], 0),
);
