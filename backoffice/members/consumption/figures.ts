import { managerRole } from '../../clerks/tables/people';
import { figures } from '../../reports/figures';
import { Refusal, type Ask } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import { membersBehind, share, sumOf } from '../analysis/behind';
import type { Member } from '../tables/members';

/** What the analysis tells of members, as `membersBehind` knows it. */
export const kinds = { sale: '4', rebuy: '1', loss: '3' } as const;
export type Kind = keyof typeof kinds;

/** Of a store its own people ask, and its clerks for their own members; all others narrow the stores down. */
export const keysOf = (period: string) => [
  `${period} depot_ids clerk_ids?`,
  `${period} user_id depot_ids? depot_check_name? manage_typeId? dealer_ids?`,
];

/** Whose members a figure is about. No clerks stand for everybody's. */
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

/** What the own figures are compared with. */
export const nation = ({ db }: Ask): Scope => ({ stores: db.stores.filter(({ kind }) => kind === 'store'), clerks: [] });

const isOf =
  ({ clerks }: Scope) =>
  ({ clerkId }: Member) =>
    !clerks.length || clerks.includes(clerkId);

export const behind = (ask: Ask, kind: Kind, scope: Scope): [Member, number][] =>
  [...membersBehind(ask, kinds[kind], scope.stores)].filter(([member]) => isOf(scope)(member));

/** All members whom there were at the end of the period. */
export function membersIn({ db, period }: Ask, scope: Scope): Member[] {
  const stores = new Set(scope.stores.map(({ id }) => id));
  return db.members.filter(
    (member) => stores.has(member.storeId) && (!period.end || member.joinedOn <= period.end) && isOf(scope)(member),
  );
}

/** In percent: what members bought of all that the stores have sold, or the lost ones of all members. */
export function shareOf(ask: Ask, kind: Kind, scope: Scope, found = behind(ask, kind, scope)): number {
  if (kind === 'loss') return share(found.length, membersIn(ask, scope).length);
  const stores = new Set(scope.stores.map(({ id }) => id));
  const bills = ask.db.bills.filter(({ storeId, soldAt }) => stores.has(storeId) && ask.during(soldAt));
  return share(sumOf(found), figures(bills).amount);
}

/** In percent of the members whom there were before. */
export function growthOf(ask: Ask, scope: Scope): number {
  const members = membersIn(ask, scope);
  const joined = members.filter(({ joinedOn }) => ask.during(joinedOn)).length;
  return share(joined, members.length - joined);
}
