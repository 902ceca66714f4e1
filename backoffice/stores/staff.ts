import { managerRole, type User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { worksFor } from '../server/rights';
import { type Ask, Refusal } from '../server/service';
import type { Store } from './tables/places';

export const isManager = (user: User): boolean => user.roleIds.includes(managerRole);

/** The users who work in a store at present. */
export const staffOf = (db: Database, storeId: string): User[] =>
  db.users.filter((user) => user.type === '2' && user.storeId === storeId && user.enabled && !user.hasLeft);

export const managersOf = (db: Database, storeId: string): User[] => staffOf(db, storeId).filter(isManager);

export const personRow = (user: User) => ({ user_id: user.id, user_name: user.name, user_img: user.photo });

/** Whether the caller may see the store's records. */
export const maySee = worksFor;

/** The store that the call names. The caller has to be allowed to see it. */
export function askedStore(ask: Ask): Store {
  if (!ask.store) throw new Refusal('店铺不存在');
  if (!maySee(ask, ask.store.id)) throw new Refusal('没有该店铺的权限');
  return ask.store;
}

/** The same for lists of members, money and staff. For a user without a store they are simply empty when the call names none. */
export const storeSeen = (ask: Ask): Store | undefined => ask.store && askedStore(ask);

/** The user whose records the call asks for: the caller, or a user of a store that the caller may see. */
export function askedClerk(ask: Ask): User {
  const clerk = byId(ask.db.users, ask.text('clerk_id', 'user_id') || ask.user.id);
  if (!clerk) throw new Refusal('人员不存在');
  if (clerk.id !== ask.user.id && !maySee(ask, clerk.storeId)) throw new Refusal('没有该店铺的权限');
  return clerk;
}
