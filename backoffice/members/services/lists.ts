/*
 * Defines the named conditions for member lists and answers the calls that list a store's members,
 * name the conditions and name the card types. `conditionOf` is shared with the pool's lists, so a
 * change to a condition also changes what they show.
 */
import { storeSeen } from '../../stores/staff';
import { service, type Ask } from '../../server/service';
import { allOf, filtersOf, not } from '../list/filters';
import { boughtWithin, isBornThisMonth, isBornWithin, isFound, listed, pageOf, type Test } from '../list/listing';
import { behindCount } from '../consumption/sixRates';
import { withOpenPlan } from '../plans/plans';

/** The conditions for a list of members. A call sends a condition's position here as its number. */
const conditions: Record<string, (ask: Ask) => Test> = {
  // The numbers follow the order of the entries, from 0 here to 7 for the last, so a new condition
  // belongs at the end. Position 10 can't be reached from the pool's `testOf`, which uses that
  // number for card types.
  全部会员: () => () => true,
  我关注的: (ask) => (member) => member.followerIds.includes(ask.user.id),
  近30天生日: () => isBornWithin(30),
  近30天消费: () => boughtWithin(30),
  '90天未消费': () => not(boughtWithin(90)),
  本月生日: () => isBornThisMonth,
  返单计划: ({ db }) => withOpenPlan(() => db.returnPlans),
  感动计划: ({ db }) => withOpenPlan(() => db.touchPlans),
};

/** The condition whose number the call sends under this key. */
export const conditionOf = (ask: Ask, key: string): Test =>
  (Object.values(conditions)[ask.number(key)] ?? conditions.全部会员!)(ask);

service(
  'keloBrelService.service.vip.VipHomePageQueryService',
  {
    form: 'invoke',
    keys: 'pageindex pagesize query_type paramName vip_extend_id depot_id order_by? order_type? vip_card_id? role_id? timetype?',
    whose: { vip_card_id: 'anybody: all stores have the same cards' },
  },
  (ask) => {
    const { db } = ask;
    const store = storeSeen(ask);
    const by = filtersOf(ask);
    const counted = behindCount(ask);
    // When `behindCount` yields members, they replace the store's list as the starting point; the
    // search applies either way.
    const members = (counted ?? db.members.filter(({ storeId }) => storeId === store?.id)).filter((member) =>
      isFound(ask, member),
    );
    const found = listed(db, members).filter(
      allOf(
        by.oneOf('vip_card_id', ({ cardTypeId }) => cardTypeId),
        // The members behind a figure are already limited to the right clerk, by the caller's role.
        ...(counted ? [] : [by.oneOf('vip_extend_id', ({ clerkId }) => clerkId), conditionOf(ask, 'query_type')]),
      ),
    );
    // Key 1 sorts by the sum of the four marks, from 0 for a member without purchases up to 20.
    const sorted = ask.sorted(found, {
      0: ({ bought }) => bought.last,
      1: ({ r, f, i, m }) => r + f + i + m,
      2: ({ cardIssuedOn }) => cardIssuedOn,
    });
    return pageOf(ask, sorted);
  },
);

// The codes come from the same entry order that `conditionOf` reads, so an `ITEM_ID` sent back
// picks the condition with that name.
service('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', { form: 'invoke', keys: '' }, () =>
  Object.keys(conditions).map((name, code) => ({ ITEM_ID: code, ITEM_VALUE: name })),
);

service('keloBrelService.service.vip.VipCardSelectQueryService', { form: 'invoke', keys: 'depot_id clerk_id' }, ({ db }) =>
  db.cardTypes.map(({ id, name }) => ({ viptype_id: id, viptype_name: name })),
);
