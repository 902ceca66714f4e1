import { day } from '../../../server/days';
import { service, type Ask } from '../../../server/service';
import { storeScope } from '../../../stores/keys';
import { memberFilter } from '../../keys';
import { allOf, filtersOf } from '../filters';
import { boughtWithin, isBornThisMonth, isFound, type Listed, listed, listRow, pageOf, type Test } from '../listing';

/** By `select_type`, and by `count_type`: new, active, with a birthday this month, of high value. */
const kinds = (): Record<string, Test> => ({
  1: ({ joinedOn }) => joinedOn >= day(-30),
  2: boughtWithin(90),
  3: isBornThisMonth,
  4: ({ bought }) => bought.amount >= 9000,
});

/** The members of the stores that the call is about, as far as its filter leaves them. */
function filtered(ask: Ask): Listed[] {
  const { db, user, text } = ask;
  const stores = new Set(ask.stores().map(({ id }) => id));
  const by = filtersOf(ask);
  return listed(
    db,
    db.members.filter(({ storeId }) => stores.has(storeId)),
  ).filter(
    allOf(
      by.oneOf('vip_extend_id', ({ clerkId }) => clerkId),
      by.whether('isWechatVip', ({ openId }) => openId !== ''),
      by.whether('selfExtend', ({ clerkId }) => clerkId === user.id),
      by.whether('ifExtend', ({ clerkId }) => clerkId !== ''),
      by.oneOf('card_type_id', ({ cardTypeId }) => cardTypeId),
      by.buying('active', text('active_if_buy') !== '0'),
      by.birthday('birth'),
      by.amount('score', ({ points }) => points),
      by.amount('retail_sums', ({ bought }) => bought.amount),
      by.whether('ifDiscount', ({ coupons }) => coupons > 0),
    ),
  );
}

const listKeys = [
  `user_id select_type check_name vip_extend_id order_column order_type pageindex? pagesize?
  depot_check_name? manage_typeId? dealer_ids? depot_ids? ${memberFilter}`,
  'select_type viptype_id isWechatVip active_type order_column order_type',
];

service('MiraBrelService.Vip.QueryVipListService', { form: 'invoke', keys: listKeys }, (ask) => {
  const isKind = kinds()[ask.text('select_type')] ?? (() => true);
  const found = filtered(ask).filter((member) => isFound(ask, member) && isKind(member));
  const sorted = ask.sorted(found, {
    1: ({ bought }) => bought.last,
    2: ({ cardIssuedOn }) => cardIssuedOn,
    3: ({ bought }) => bought.amount,
  });
  return pageOf(ask, sorted, listRow);
});

service(
  'MiraBrelService.Vip.QueryVipCountService',
  { form: 'invoke', keys: `${storeScope} order_column order_type vip_extend_id? ${memberFilter}` },
  (ask) => {
    const members = filtered(ask);
    return Object.entries(kinds()).map(([count_type, isKind]) => ({ count_type, count: members.filter(isKind).length }));
  },
);
