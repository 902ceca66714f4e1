/*
 * Lists the coupon types that can still be issued and issues one of them to a member. Both
 * services leave out types whose last day has passed. issueCoupon then works out the coupon's own
 * dates and stores it.
 */
import { findMember } from '../../members/find';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import { validityRow } from '../rows';
import { served } from '../served';
import { type CouponType, issueCoupon } from '../tables/coupons';

/**
 * A coupon_sort without an entry, such as 3, gives undefined, which equals no kind, so the list
 * stays empty.
 */
const kinds: Record<string, CouponType['kind']> = { 0: 'cash', 1: 'voucher', 2: 'discount', 4: 'gift' };

/**
 * Types valid for a number of days have an empty validTo, which would sort before today and
 * wrongly count as over. The last day itself is still valid.
 */
const isOver = ({ validTo }: CouponType) => validTo !== '' && validTo < day();

service(
  'miraBillsVipService.vip.coupon.QueryCouponInfoService',
  { form: 'invokeV3Java', keys: 'v1{ depot_id query_type=0 query_value coupon_sort strsearch pageindex pagesize }' },
  (ask) => {
    const { db, text, page } = ask;
    // An empty search matches every type, as each string includes ''.
    const part = text('strsearch').trim().toLowerCase();
    const found = db.couponTypes.filter(
      (type) =>
        type.kind === kinds[text('coupon_sort')] &&
        !isOver(type) &&
        [type.name, type.code].some((known) => known.toLowerCase().includes(part)),
    );
    return {
      v1: page(found).data.map((type) => ({
        coupon_id: type.id,
        coupon_code: type.code,
        coupon_name: type.name,
        coupon_value: type.value,
        coupon_remark: type.remark,
        ...validityRow(type),
      })),
    };
  },
);

service(
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_Input_IssueCouponToVip',
  {
    form: 'invoke',
    keys: 'vipcard_id depot_id coupon_id fs_sums=0 coupon_use_range=0 coupon_code',
    whose: { vipcard_id: 'member', coupon_id: 'anybody: all stores have the same coupons' },
  },
  (ask) => {
    const { db, store, text } = ask;
    const member = served(ask, findMember(db, text('vipcard_id')));
    const type = byId(db.couponTypes, text('coupon_id'));
    // The id and the code must name the same type.
    if (!type || isOver(type) || type.code !== text('coupon_code')) throw new Refusal('该券已不能发放');
    issueCoupon(db, type, member.id, store?.id ?? '0');
  },
);
