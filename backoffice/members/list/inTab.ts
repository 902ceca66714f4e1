import { day } from '../../server/days';
import type { Ask } from '../../server/service';
import { withPlan } from '../plans/plans';
import { allOf, filtersOf, not } from './filters';
import { audience, boughtWithin, isBornThisMonth, isBornWithin, isFound, type Listed, type Test } from './listing';

/** The test for the kind of members that `query_type` and `query_type_sub` ask for. */
export function testOf({ db, user, text, number }: Ask, type = text('query_type')): Test {
  const follows: Test = ({ followerIds }) => followerIds.includes(user.id);
  const kinds: Record<string, Test[]> = {
    0: [() => true],
    1: [follows, not(follows)],
    2: [isBornThisMonth, isBornWithin(30), isBornWithin(1)],
    3: [30, 90, 180].map(boughtWithin),
    4: [180, 90, 30].map(boughtWithin).map(not),
    5: [isBornThisMonth],
    // Members with a plan that waits for approval, and members with a plan that has to be summed up.
    6: [withPlan(() => db.returnPlans, '待审批')],
    7: [withPlan(() => db.returnPlans, '已审批', '已销售', '已到店')],
    8: [withPlan(() => db.touchPlans, '待审批')],
    9: [withPlan(() => db.touchPlans, '已审批')],
  };
  return kinds[type || '0']?.[number('query_type_sub')] ?? (() => false);
}

/** The test for the conditions of the filter panel. */
function filterOf(ask: Ask): Test {
  const by = filtersOf(ask);
  const [thisYear, yearAgo] = [new Date().getFullYear(), day(-365)];
  return allOf(
    by.oneOf('vip_type_ids', ({ cardTypeId }) => cardTypeId),
    by.amount('age', ({ birthday }) => thisYear - Number(birthday.slice(0, 4))),
    by.birthday('birthday'),
    by.buying('lastconsume', ask.text('isNotBuy') !== '0'),
    by.amount('score', ({ points }) => points),
    by.amount('sellsum', ({ bought }) => bought.amount),
    by.whether('have_coupon', ({ coupons }) => coupons > 0),
    by.oneOf('sex', ({ sex }) => sex),
    by.whether('vip_state', ({ active }) => active),
    by.day('activation_date', ({ cardIssuedOn }) => cardIssuedOn),
    // Cards never expire.
    by.day('vip_lose_date', () => '9999-12-31'),
    by.spending('buy_sums', ({ soldAt }) => soldAt >= yearAgo),
    by.whether('binding_wechart', ({ openId }) => openId !== ''),
  );
}

/** All members of the member tab's list that the call describes. */
export const inTab = (ask: Ask): Listed[] =>
  audience(ask).filter(allOf((member) => isFound(ask, member), testOf(ask), filterOf(ask)));
