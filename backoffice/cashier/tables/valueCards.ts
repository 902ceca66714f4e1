import { demoPassword } from '../../clerks/tables/people';
import { tables } from '../../server/database';
import { day } from '../../server/days';
import { hashPassword } from '../../server/passwords';

/** A prepaid card that a store has sold. Its id is the card number. */
export interface ValueCard {
  id: string;
  name: string;
  /** In yuan: `amount` is what the card held at first, `price` what the customer paid for it, `balance` what it holds now. */
  amount: number;
  price: number;
  balance: number;
  rate: number;
  /** Empty: the card is bound to no member. */
  memberId: string;
  /** The user who bought the card to hand it on; empty: a customer bought it. */
  buyerId: string;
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

const amounts = [500, 1000, 200, 2000, 5000];
const priceOf = (amount: number) => (amount >= 2000 ? amount * 0.95 : amount);

tables({
  valueCards(db) {
    const passwordHash = hashPassword(demoPassword, 'demo');
    const sold = db.members.slice(0, 80).map(({ id: memberId, storeId }, at) => {
      const amount = amounts[at % 5]!;
      // Some cards are untouched, some partly spent, some empty; one in sixteen has expired.
      const left = [1, 1, 0.6, 0.25, 1, 0.8, 0][at % 7]!;
      const soldAgo = at % 16 === 15 ? 760 : 5 + at * 7;
      return {
        id: String(8800100001 + at),
        name: `${amount}元`,
        amount,
        price: priceOf(amount),
        balance: amount * left,
        rate: 1,
        memberId: at % 4 === 3 ? '' : memberId,
        buyerId: '',
        storeId,
        soldOn: day(-soldAgo),
        validTo: day(730 - soldAgo),
        passwordHash,
      };
    });

    // The demo clerk and her manager have bought cards to hand them on, and every third is handed on: the clerk's to members, the
    // manager's to the member that she is herself.
    const members = db.members.filter(({ storeId, cardNo }) => storeId === '101' && cardNo);
    const ownMember = db.ownCards.find(({ userId }) => userId === db.users[1]!.id)!.memberId;
    const held = db.users.slice(0, 2).flatMap(({ id: buyerId }, nth) =>
      Array.from({ length: nth ? 9 : 19 }, (_, at) => {
        const amount = amounts[at % 5]!;
        const soldAgo = 2 + at * 5;
        return {
          id: String(8800200001 + nth * 100 + at),
          name: `${amount}元`,
          amount,
          price: priceOf(amount),
          balance: nth && at === 4 ? amount * 0.6 : amount,
          rate: 1,
          memberId: at % 3 !== 1 ? '' : nth ? ownMember : members[at + 4]!.id,
          buyerId,
          storeId: '101',
          soldOn: day(-soldAgo),
          validTo: day(730 - soldAgo),
          passwordHash,
        };
      }),
    );
    return [...sold, ...held];
  },
});
