import { storeSeen } from '../../stores/staff';
import { managerRole } from '../../clerks/tables/people';
import { couponState } from '../../promotions/tables/coupons';
import { noPurchases, purchases, type Purchases } from '../../reports/figures';
import { visibleStores } from '../../server/ask';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import type { Ask } from '../../server/service';
import { memberRow } from '../rows';
import type { Member } from '../tables/members';

/** A member with the figures by which lists filter and sort. `coupons` is the number of coupons that the member can still use. */
export interface Listed extends Member {
  bought: Purchases;
  coupons: number;
}

export type Test = (member: Listed) => boolean;

/** How many coupons each member can still use. */
function usable({ coupons }: Database): Map<string, number> {
  const held = new Map<string, number>();
  for (const coupon of coupons) {
    if (couponState(coupon) === 'unused') held.set(coupon.memberId, (held.get(coupon.memberId) ?? 0) + 1);
  }
  return held;
}

/** Adds these figures to members. Bills and coupons are only read when first needed, since most counts do without them. */
export function listed(db: Database, members: Member[]): Listed[] {
  let bought: ReturnType<typeof purchases> | undefined;
  let coupons: Map<string, number> | undefined;
  return members.map((member) => ({
    ...member,
    get bought() {
      return (bought ??= purchases(db.bills)).get(member.id) ?? noPurchases;
    },
    get coupons() {
      return (coupons ??= usable(db)).get(member.id) ?? 0;
    },
  }));
}

/**
 * The members whom the caller may see: for a clerk her own members, for others all members of their stores. In the archive clerks
 * see all members too.
 */
export function audience(ask: Ask): Listed[] {
  const { db, user, text } = ask;
  const store = storeSeen(ask);
  const onlyOwn = user.type === '2' && !user.roleIds.includes(managerRole) && text('menu_type') !== '1';
  const stores = new Set((store ? [store] : visibleStores(db, user)).map(({ id }) => id));
  return listed(
    db,
    db.members.filter((member) => stores.has(member.storeId) && (!onlyOwn || member.clerkId === user.id)),
  );
}

export const isBornThisMonth: Test = ({ birthday }) => birthday.slice(5, 7) === day().slice(5, 7);

export function isBornWithin(days: number): Test {
  const dates = Array.from({ length: days }, (_, ahead) => day(ahead).slice(5));
  return ({ birthday }) => dates.includes(birthday.slice(5));
}

export function boughtWithin(days: number): Test {
  const first = day(-days);
  return ({ bought }) => bought.last >= first;
}

/** The names of the orders that member lists offer. Their positions are the codes in the calls. */
export const orderNames = ['累计消费', '最近消费', '优惠券', '入会时间'];
export const inOrder = (ask: Ask, members: Listed[]): Listed[] =>
  ask.sorted(members, {
    0: ({ bought }) => bought.amount,
    1: ({ bought }) => bought.last,
    2: ({ coupons }) => coupons,
    3: ({ joinedOn }) => joinedOn,
  });

export const isFound = ({ matches }: Ask, { name, mobile, cardNo }: Member): boolean => matches(name, mobile, cardNo);

export const listRow = ({ db, user }: Ask, member: Listed) => ({
  ...memberRow(db, member, user, member.bought),
  discount_coupon: member.coupons,
});

/** A member's row with notices for the clerk, such as a birthday. */
export const memberWithNotices = (ask: Ask, member: Listed) => ({
  ...listRow(ask, member),
  VIP_NOTICES: [
    ...(isBornWithin(8)(member) ? ['即将生日'] : []),
    ...(member.bought.last && !boughtWithin(180)(member) ? ['久未到店'] : []),
  ],
});

/** The page of these members that the call asks for. */
export function pageOf(ask: Ask, members: Listed[], rowOf: (ask: Ask, member: Listed) => object = memberWithNotices) {
  const { data, total } = ask.page(members);
  return { data: data.map((member) => rowOf(ask, member)), total };
}
