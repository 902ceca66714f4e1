import { visibleStores } from '../server/ask';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import type { Store } from '../stores/tables/places';
import { managerRole, type User } from './tables/people';

export const leadsStaff = (user: User): boolean => user.type === '1' || (user.type === '2' && user.roleIds.includes(managerRole));

/** Everybody has the own account in charge, a manager the store's, a branch its stores', head office all. */
export function userInCharge({ db, user: caller }: Ask, id: string): User {
  const user = byId(db.users, id);
  if (!user) throw new Refusal('用户不存在');
  const isOfStore = user.type === '2' && visibleStores(db, caller).some((store) => store.id === user.storeId);
  if (user !== caller && caller.type !== '0' && !(leadsStaff(caller) && isOfStore)) throw new Refusal('没有权限');
  return user;
}

/** For what nobody may do to the own account unless he leads others: its state, its shift, its roles. */
export function staffInCharge(ask: Ask, id: string): User {
  if (ask.user.type !== '0' && !leadsStaff(ask.user)) throw new Refusal('没有权限');
  return userInCharge(ask, id);
}

/** The store of this id, for its manager and for those above it. */
export function storeInCharge({ db, user: caller }: Ask, id: string): Store {
  const store = visibleStores(db, caller).find((one) => one.id === id);
  if (!store || (caller.type !== '0' && !leadsStaff(caller))) throw new Refusal('没有权限');
  return store;
}
