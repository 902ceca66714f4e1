import { type Database, tables } from '../../server/database';
import { byId } from '../../server/lookup';

/** A style that a clerk is to recommend: "0" for the day, "2" for the month. */
interface Featured {
  clerkId: string;
  styleId: string;
  storeId: string;
  kind: string;
}

declare module '../../server/database' {
  interface Database {
    featured: Featured[];
  }
}

/** Who has left a store recommends nothing there any more. */
export const isRecommended =
  (db: Database) =>
  ({ clerkId, storeId }: Featured): boolean => {
    const clerk = byId(db.users, clerkId);
    return clerk?.storeId === storeId && !clerk.hasLeft;
  };

tables({
  featured: (db) =>
    db.users
      .filter(({ type }) => type === '2')
      .flatMap(({ id: clerkId, storeId }, at) =>
        db.styles
          .slice(at % 20, (at % 20) + 3)
          .map(({ id: styleId }, nth) => ({ clerkId, styleId, storeId, kind: nth ? '0' : '2' })),
      ),
});
