import { tables } from '../../../server/database';
import { day, now } from '../../../server/days';
import { random } from '../../../server/random';

/** A clerk's invitation of a member to come into the store. */
export interface Invitation {
  id: string;
  memberId: string;
  clerkId: string;
  storeId: string;
  /** "1" the member will come, "2" is thinking about it, "3" won't come, "4" nobody answered. */
  result: string;
  /** The end of the day for which the member was invited. */
  appointmentAt: string;
  createdAt: string;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest invitation comes first. */
    invitations: Invitation[];
  }
}

tables({
  invitations(db) {
    const chance = random('invitations');
    const members = db.members.filter(({ clerkId, f, active }) => clerkId && active && f >= 2);
    // Half of the invitations are from the demo store.
    const near = members.filter(({ storeId }) => storeId === '101');
    return Array.from({ length: 120 }, (_, at) => {
      const { id: memberId, clerkId, storeId } = chance.pick(at % 2 ? near : members);
      const ago = Math.floor(chance.next() ** 2 * 60);
      const createdAt = [`${day(-ago)} ${chance.between(10, 20)}:${chance.between(10, 59)}:00`, now()].sort()[0]!;
      const result = chance.chance(0.65) ? '1' : String(chance.between(2, 4));
      return {
        id: '',
        memberId,
        clerkId,
        storeId,
        result,
        appointmentAt: `${day(chance.between(1, 12) - ago)} 23:59:59`,
        createdAt,
      };
    })
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))
      .map((one, at) => ({ ...one, id: String(770001 + at) }));
  },
});
