/*
 * Notifies a user of her present roles when their ids differ from the list that the caller kept
 * from before the change.
 */
import { notify } from '../messages/tables/notifications';
import type { Database } from '../server/database';
import { now } from '../server/days';
import { byId } from '../server/lookup';
import type { User } from './tables/people';

export const roleChange = '职位变更';

/** Tells a user that her roles have changed, if they have. */
export function notifyOfRoles(db: Database, user: User, before: string[]): void {
  // Order doesn't count: ['a', 'b'] and ['b', 'a'] are the same.
  const isSame = user.roleIds.length === before.length && before.every((id) => user.roleIds.includes(id));
  if (isSame) return;
  const names = user.roleIds.map((id) => byId(db.roles, id)?.name).join('、');
  // A user left with no roles reads 无.
  notify(db, user.id, { kind: '10009', kindName: roleChange, title: `您的职位已变更为：${names || '无'}`, at: now() });
}
