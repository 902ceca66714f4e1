import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';

/** Gold that a user earned, or below 0 spent. */
export interface GoldEntry {
  id: string;
  userId: string;
  /** 1001 sign-in, 1003 learning, 1006 notices, 1009 member tags, 1010 care, 1011 member contact, … */
  reason: string;
  subReason: string;
  /** The article or member it was earned with, or "". */
  refId: string;
  change: number;
  at: string;
}

declare module '../../server/database' {
  interface Database {
    gold: GoldEntry[];
  }
}

tables({
  gold(db) {
    const chance = random('gold');
    const clerks = db.users.filter(({ type }) => type === '2');
    return Array.from({ length: 2000 }, (_, at) => ({
      id: String(840001 + at),
      userId: chance.pick(clerks).id,
      reason: chance.pick(['1001', '1001', '1003', '1006', '1010']),
      subReason: '',
      refId: String(at),
      change: chance.chance(0.05) ? -50 : chance.between(1, 10),
      at: `${day(-chance.between(1, 150))} ${chance.between(10, 20)}:20:00`,
    }));
  },
});
