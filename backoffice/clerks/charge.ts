import { visibleStores } from '../server/ask';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import type { Store } from '../stores/tables/places';
import { managerRole, type User } from './tables/people';

/** Head office, branches and store managers lead staff. A user who has left may still hold a session, but leads nobody. */
export const leadsStaff = ({ type, roleIds, hasLeft }: User): boolean =>
  !hasLeft && (type === '0' || type === '1' || (type === '2' && roleIds.includes(managerRole)));

export const leadsStore = ({ db, user: caller }: Ask, id: string): boolean =>
  leadsStaff(caller) && visibleStores(db, caller).some((store) => store.id === id);

/** A manager leads the store's users, a branch those of its stores, head office all. */
function leads(ask: Ask, user: User): boolean {
  return ask.user.type === '0' ? leadsStaff(ask.user) : user.type === '2' && leadsStore(ask, user.storeId);
}

/** Users are in charge of their own account, and of the accounts of those whom they lead. */
export const hasInCharge = (ask: Ask, user: User): boolean => (user === ask.user && !user.hasLeft) || leads(ask, user);

function userFor(isAllowed: (ask: Ask, user: User) => boolean) {
  return (ask: Ask, id: string): User => {
    const user = byId(ask.db.users, id);
    if (!user) throw new Refusal('用户不存在');
    if (!isAllowed(ask, user)) throw new Refusal('没有权限');
    return user;
  };
}

export const userInCharge = userFor(hasInCharge);

/** For changes that users may not make to their own account unless they lead others: state, shift and roles. */
export const staffInCharge = userFor(leads);

/** The store with this id, if the caller leads it. */
export function storeInCharge(ask: Ask, id: string): Store {
  if (!leadsStore(ask, id)) throw new Refusal('没有权限');
  return byId(ask.db.stores, id)!;
}
