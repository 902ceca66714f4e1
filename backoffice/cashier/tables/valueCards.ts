import { demoPassword } from '../../clerks/tables/people';
import { tables } from '../../server/database';
import { day } from '../../server/days';
import { hashPassword } from '../../server/passwords';

/** A prepaid card that a store has sold. Its id is the number on it. */
export interface ValueCard {
  id: string;
  name: string;
  /** What it held at first, what it was sold for, and what it holds now, in yuan. */
  amount: number;
  price: number;
  balance: number;
  rate: number;
  /** Empty: bound to nobody. */
  memberId: string;
  storeId: string;
  soldOn: string;
  validTo: string;
  passwordHash: string;
}

declare module '../../server/database' {
  interface Database {
    valueCards: ValueCard[];
  }
}

tables({
  valueCards(db) {
    const passwordHash = hashPassword(demoPassword, 'demo');
    return db.members.slice(0, 80).map(({ id: memberId, storeId }, at) => {
      const amount = [500, 1000, 200, 2000, 5000][at % 5]!;
      // Some are untouched, some partly spent, some empty; one in sixteen has lapsed.
      const left = [1, 1, 0.6, 0.25, 1, 0.8, 0][at % 7]!;
      const soldAgo = at % 16 === 15 ? 760 : 5 + at * 7;
      return {
        id: String(8800100001 + at),
        name: `${amount}元`,
        amount,
        price: amount >= 2000 ? amount * 0.95 : amount,
        balance: amount * left,
        rate: 1,
        memberId: at % 4 === 3 ? '' : memberId,
        storeId,
        soldOn: day(-soldAgo),
        validTo: day(730 - soldAgo),
        passwordHash,
      };
    });
  },
});
