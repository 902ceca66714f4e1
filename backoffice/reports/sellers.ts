import { clerkRole, type User } from '../clerks/tables/people';
import type { Bill } from '../cashier/tables/selling';
import type { Database } from '../server/database';

/** Those who are to sell in these stores, and whoever else is credited with one of their bills. All lists of clerks show the same ones. */
export function sellersOf(db: Database, storeIds: string[], bills: Bill[]): User[] {
  const credited = new Set(bills.flatMap(({ clerkShares }) => clerkShares.map(({ clerkId }) => clerkId)));
  const isClerk = ({ storeId, roleIds, enabled, hasLeft }: User) =>
    storeIds.includes(storeId) && roleIds.includes(clerkRole) && enabled && !hasLeft;
  return db.users.filter((user) => credited.has(user.id) || isClerk(user));
}
