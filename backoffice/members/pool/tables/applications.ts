/*
 * Declares the tables for pool applications and for changes of home store, and fills both with
 * demo rows. The rows are derived from the stores, users and members in `db`, so those must be
 * available when the fill functions run.
 */
import { clerkRole } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** A clerk's application to look after a member from the store's pool. */
interface PoolApplication {
  id: string;
  memberId: string;
  clerkId: string;
  /** "0" waiting, "1" approved, "-1" refused. */
  state: string;
}

/** A change of a member's home store. Since then the member belongs to `toStoreId`. */
interface HomeStoreChange {
  id: string;
  memberId: string;
  fromStoreId: string;
  toStoreId: string;
  on: string;
}

declare module '../../../server/database' {
  interface Database {
    poolApplications: PoolApplication[];
    homeStoreChanges: HomeStoreChange[];
  }
}

tables({
  poolApplications(db) {
    const chance = random('poolApplications');
    return db.stores.flatMap((store) => {
      const pool = db.members.filter((member) => member.storeId === store.id && !member.clerkId);
      const clerks = db.users.filter((user) => user.storeId === store.id && !user.hasLeft && user.roleIds.includes(clerkRole));
      // Each clerk starts three places after the one before: the first at 0, the second at 3. A
      // draw of 4 therefore reaches the next clerk's first member, and both apply for the same
      // one. Clerks beyond the end of the pool get none.
      return clerks.flatMap((clerk, nth) =>
        pool.slice(nth * 3, nth * 3 + chance.between(1, 4)).map((member) => ({
          id: `8${clerk.id}${member.id}`,
          memberId: member.id,
          clerkId: clerk.id,
          state: '0',
        })),
      );
    });
  },

  homeStoreChanges(db) {
    const chance = random('homeStoreChanges');
    const stores = db.stores.filter(({ kind }) => kind === 'store');
    // Takes the members at 5, 16, 27 and so on, 300 at most. The old store must differ from the
    // present one, so at least two stores are needed.
    return db.members
      .filter((_, at) => at % 11 === 5)
      .slice(0, 300)
      .map((member, at) => ({
        id: String(86001 + at),
        memberId: member.id,
        fromStoreId: chance.pick(stores.filter(({ id }) => id !== member.storeId)).id,
        toStoreId: member.storeId,
        on: day(-chance.between(0, 10)),
      }));
  },
});
