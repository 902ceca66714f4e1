import { visibleStores } from '../server/ask';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import { managerRole, type User } from './tables/people';

/** Everybody has the own account in charge, a manager the store's, a branch its stores', head office all. */
export function userInCharge({ db, user: caller }: Ask, id: string): User {
  const user = byId(db.users, id);
  if (!user) throw new Refusal('用户不存在');
  const leads = caller.type === '1' || (caller.type === '2' && caller.roleIds.includes(managerRole));
  const isOfStore = user.type === '2' && visibleStores(db, caller).some((store) => store.id === user.storeId);
  if (user !== caller && caller.type !== '0' && !(leads && isOfStore)) throw new Refusal('没有权限');
  return user;
}
