import { type Database, tables } from '../../server/database';
import { byId } from '../../server/lookup';

/** A style that a clerk has to recommend: "0" today, "2" this month. */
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

/** False when the clerk has left the store for which the style was featured. */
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
