import { managerRole } from '../../clerks/tables/people';
import { figures } from '../../reports/figures';
import { Refusal, type Ask } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import { membersBehind, share, sumOf } from '../analysis/behind';
import type { Member } from '../tables/members';

/** The names of the figures here, with their `data_type` in `membersBehind`. */
export const kinds = { sale: '4', rebuy: '1', loss: '3' } as const;
export type Kind = keyof typeof kinds;

/** The keys of these calls: from users of a store, and from all other users, who can filter the stores. */
export const keysOf = (period: string) => [
  `${period} depot_ids clerk_ids?`,
  `${period} user_id depot_ids? depot_check_name? manage_typeId? dealer_ids?`,
];

/** The stores and the clerks whose members a figure is about. No clerks means the members of all clerks. */
export interface Scope {
  stores: Store[];
  clerks: string[];
}

export function scopeOf(ask: Ask): Scope {
  const { user } = ask;
  const clerks = ask.list('clerk_ids');
  const seesStore = user.type !== '2' || user.roleIds.includes(managerRole);
  if (!seesStore && clerks.join() !== user.id) throw new Refusal('没有权限查看其他导购的会员');
  return { stores: ask.stores(), clerks };
}

/** All stores of the brand, with which a store's own figures are compared. */
export const nation = ({ db }: Ask): Scope => ({ stores: db.stores.filter(({ kind }) => kind === 'store'), clerks: [] });

const isOf =
  ({ clerks }: Scope) =>
  ({ clerkId }: Member) =>
    !clerks.length || clerks.includes(clerkId);

export const behind = (ask: Ask, kind: Kind, scope: Scope): [Member, number][] =>
  [...membersBehind(ask, kinds[kind], scope.stores)].filter(([member]) => isOf(scope)(member));

/** All members of the scope who had joined by the end of the period. */
export function membersIn({ db, period }: Ask, scope: Scope): Member[] {
  const stores = new Set(scope.stores.map(({ id }) => id));
  return db.members.filter(
    (member) => stores.has(member.storeId) && (!period.end || member.joinedOn <= period.end) && isOf(scope)(member),
  );
}

/** In percent: the members' purchases out of all sales of the stores; for losses, the lost members out of all members. */
export function shareOf(ask: Ask, kind: Kind, scope: Scope, found = behind(ask, kind, scope)): number {
  if (kind === 'loss') return share(found.length, membersIn(ask, scope).length);
  const stores = new Set(scope.stores.map(({ id }) => id));
  const bills = ask.db.bills.filter(({ storeId, soldAt }) => stores.has(storeId) && ask.during(soldAt));
  return share(sumOf(found), figures(bills).amount);
}

/** The new members of the period, in percent of the members before it. */
export function growthOf(ask: Ask, scope: Scope): number {
  const members = membersIn(ask, scope);
  const joined = members.filter(({ joinedOn }) => ask.during(joinedOn)).length;
  return share(joined, members.length - joined);
}
