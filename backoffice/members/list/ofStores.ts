import { day } from '../../server/days';
import type { Ask } from '../../server/service';
import { allOf, filtersOf } from './filters';
import { boughtWithin, isBornThisMonth, isFound, type Listed, listed, type Test } from './listing';

/** The kinds of members by `select_type` and `count_type`: new, active, with a birthday this month, of high value. */
export const kinds = (): Record<string, Test> => ({
  1: ({ joinedOn }) => joinedOn >= day(-30),
  2: boughtWithin(90),
  3: isBornThisMonth,
  4: ({ bought }) => bought.amount >= 9000,
});

/** The test for the conditions of these lists' side filter. */
export function filterOf(ask: Ask): Test {
  const { user, text } = ask;
  const by = filtersOf(ask);
  return allOf(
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
  );
}

/** The members of the asked stores who pass the call's filter. */
export function filtered(ask: Ask): Listed[] {
  const { db } = ask;
  const stores = new Set(ask.stores().map(({ id }) => id));
  return listed(
    db,
    db.members.filter(({ storeId }) => stores.has(storeId)),
  ).filter(filterOf(ask));
}

/** All members of the list that the call describes. */
export function queried(ask: Ask): Listed[] {
  const isKind = kinds()[ask.text('select_type')] ?? (() => true);
  return filtered(ask).filter((member) => isFound(ask, member) && isKind(member));
}
