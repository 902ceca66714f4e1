/*
 * Exchanges a member's points for coupons. A member is found by search, the schemes are listed
 * with their price in points, and an exchange issues the coupons, records their codes and takes
 * the points. The id it returns is what the SMS service later expects as exchanhe_id. Members of
 * another company's stores are treated as not found throughout.
 */
import { findMember } from '../../members/find';
import { memberRow } from '../../members/rows';
import { purchases } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { inCapitals } from '../../server/spelling';
import { changePoints, pointsLastSeason } from '../points';
import { validityRow } from '../rows';
import { isServedHere, served } from '../served';
import { issueCoupon } from '../tables/coupons';

const askedMember = (ask: Ask) => served(ask, byId(ask.db.members, ask.text('vip_id')));

service(
  'miraBillsVipService.vip.archives.QueryVipInformation',
  { form: 'invokeV3Java', keys: 'v1{ search department_id }' },
  (ask) => {
    const { db, user, text } = ask;
    const member = findMember(db, text('search'));
    // A search without a result is a normal answer here, so it returns undefined where the other
    // services refuse.
    if (!member || !isServedHere(ask, member)) return undefined;
    const bought = purchases(db.bills).get(member.id);
    return inCapitals({ ...memberRow(db, member, user, bought), vip_score_past: pointsLastSeason(db, member.id) });
  },
);

service(
  'miraBillsVipService.conversion.QueryIntegralVoucherPlan',
  { form: 'invokeV3Java', keys: 'v1{ vip_id depot_id }' },
  (ask) => {
    // Members without a card can't get coupons.
    if (!askedMember(ask).cardNo) return [];
    // The price in points comes from the scheme, the value and the validity from its coupon type,
    // which must exist for every scheme.
    return ask.db.pointsSchemes.map(({ id, name, points, couponTypeId }) => {
      const type = byId(ask.db.couponTypes, couponTypeId)!;
      return inCapitals({
        p0900_id: id,
        scheme_name: name,
        scheme_score: points,
        scheme_sums: type.value,
        coupontype_name: type.name,
        ...validityRow(type),
      });
    });
  },
);

service(
  'miraBillsVipService.conversion.AddIntegralVoucher',
  {
    form: 'invokeV3Java',
    keys: 'v1{ vip_id vip_score department_id multiple p0900_id }',
    whose: { p0900_id: 'anybody: all stores have the same schemes' },
  },
  (ask) => {
    const { db, store, number } = ask;
    const member = askedMember(ask);
    const scheme = byId(db.pointsSchemes, ask.text('p0900_id'));
    const count = number('multiple');
    if (!scheme) throw new Refusal('兑换方案不存在');
    // A count below 0 would turn the price negative, pass the balance check below and add points.
    if (!Number.isInteger(count) || count < 1) throw new Refusal('兑换张数不正确');
    // The price covers all coupons together: 3 coupons at 200 points need 600, so a member with
    // 500 is refused.
    if (scheme.points * count > member.points) throw new Refusal('会员积分不足');
    const type = byId(db.couponTypes, scheme.couponTypeId)!;
    // issueCoupon stores each coupon at once and nothing here takes it back, so all refusals have
    // to come before this step.
    const coupons = Array.from({ length: count }, () => issueCoupon(db, type, member.id, store!.id));
    const exchange = {
      id: db.newId(),
      memberId: member.id,
      schemeId: scheme.id,
      couponCodes: coupons.map(({ code }) => code),
    };
    db.pointsExchanges.push(exchange);
    // The amount is negative because points are taken: 3 coupons at 200 points book -600.
    changePoints(db, member, store!.id, -scheme.points * count, `积分换券：${type.name}${count}张`);
    return { exchange_id: exchange.id };
  },
);

/**
 * The op_type of the news; any other value is handled as the code.
 */
const notice = '1';

/** Sends a member an SMS: with `op_type` 0 the code that confirms an exchange, with 1 the news that the exchange was made. */
service(
  'BC4Y',
  {
    form: 'invokeOld',
    keys: ['depot_id vip_id exchanhe_id op_type=0', 'depot_id vip_id exchanhe_id op_type=1 multiple'],
    whose: { exchanhe_id: 'pointsExchanges' },
  },
  (ask) => {
    const { db, text } = ask;
    const member = askedMember(ask);
    // The news needs an exchange that belongs to this member. The code needs an entry in smsCodes
    // under the member's mobile number, so it has to be generated before this call.
    if (text('op_type') === notice) {
      if (byId(db.pointsExchanges, text('exchanhe_id'))?.memberId !== member.id) throw new Refusal('没有找到该兑换记录');
    } else if (!db.smsCodes.has(member.mobile)) throw new Refusal('请先生成验证码');
  },
);
