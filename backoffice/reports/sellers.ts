import { clerkRole, managerRole, type User } from '../clerks/tables/people';
import type { Bill } from '../cashier/tables/selling';
import type { Database } from '../server/database';

/** The users who sell in a store: its clerks and its managers. */
export const sellersIn = (db: Database, storeId: string): User[] =>
  db.users.filter(
    (user) =>
      user.storeId === storeId &&
      (user.roleIds.includes(clerkRole) || user.roleIds.includes(managerRole)) &&
      user.enabled &&
      !user.hasLeft,
  );

/** The users who sell in these stores, or are credited with one of the bills. All lists of clerks show the same users by this. */
export function sellersOf(db: Database, storeIds: string[], bills: Bill[]): User[] {
  const credited = new Set(bills.flatMap(({ clerkShares }) => clerkShares.map(({ clerkId }) => clerkId)));
  const own = new Set(storeIds.flatMap((storeId) => sellersIn(db, storeId)));
  return db.users.filter((user) => credited.has(user.id) || own.has(user));
}
