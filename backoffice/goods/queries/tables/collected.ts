import { tables } from '../../../server/database';

/** A style colour that a clerk has collected for a member. */
interface Collected {
  styleColorId: string;
  memberId: string;
  userId: string;
}

declare module '../../../server/database' {
  interface Database {
    collected: Collected[];
  }
}

tables({
  collected: (db) =>
    db.members
      .filter(({ clerkId }, at) => clerkId && at % 7 === 0)
      .map(({ id: memberId, clerkId: userId }, at) => ({ styleColorId: db.styleColors[at % 11].id, memberId, userId })),
});
