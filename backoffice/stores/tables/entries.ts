/*
 * Fills the table of customer entries with random counts for each store, for today and the 39 days
 * before. It reads the stores and users tables, and spreads each day's entries over the store's
 * active clerks.
 */
import { clerkRole } from '../../clerks/tables/people';
import { tables } from '../../server/database';
import { timeText } from '../../server/days';
import { random } from '../../server/random';

/** Customers who came into a store together, as counted by a clerk. */
export interface Entry {
  id: string;
  storeId: string;
  clerkId: string;
  at: string;
  count: number;
}

declare module '../../server/database' {
  interface Database {
    entries: Entry[];
  }
}

tables({
  entries(db) {
    const chance = random('entries');
    const today = new Date();
    const minutesToday = today.getHours() * 60 + today.getMinutes();
    const entries: Entry[] = [];
    for (const { id: storeId } of db.stores) {
      const clerks = db.users.filter(
        (user) => user.storeId === storeId && user.roleIds.includes(clerkRole) && user.enabled && !user.hasLeft,
      );
      // A store without clerks gets no entries; the modulo below would otherwise find no clerk.
      for (let ago = 0; ago < 40 && clerks.length; ago++) {
        // Today's entries lie between the opening hour and now; before opening, between midnight and now.
        const [first, last] = ago ? [600, 1319] : [minutesToday > 600 ? 600 : 0, minutesToday];
        for (let nth = chance.between(18, 30); nth > 0; nth--) {
          // The hour is 0 and `Date` carries surplus minutes over, so 600 becomes 10:00 and 1319
          // becomes 21:59.
          const at = new Date(today.getFullYear(), today.getMonth(), today.getDate() - ago, 0, chance.between(first, last));
          // Clerks take turns: with three, entry 18 goes to index 0 and entry 17 to index 2.
          const clerkId = clerks[nth % clerks.length].id;
          entries.push({ id: String(450001 + entries.length), storeId, clerkId, at: timeText(at), count: chance.between(1, 3) });
        }
      }
    }
    return entries;
  },
});
