import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';

/** One change of what a member holds on stored-value cards. Hers add up to the balances of her cards. */
interface CardRecord {
  id: string;
  cardId: string;
  memberId: string;
  /** Yuan; below 0: a card has paid. */
  amount: number;
  at: string;
  /** The sale or its return; empty: the card was bound to her. */
  billId: string;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest first. */
    cardRecords: CardRecord[];
  }
}

/** A bound card was full at first. What is gone of it was spent half-way between then and now. */
function pastRecords(db: Database): CardRecord[] {
  const records = db.valueCards
    .filter(({ memberId }) => memberId)
    .flatMap(({ id: cardId, memberId, amount, balance, soldOn }) => {
      const soldAgo = Math.round((Date.parse(day()) - Date.parse(soldOn)) / 86_400_000);
      const bound = { cardId, memberId, amount, at: `${soldOn} 10:12:00`, billId: '' };
      const spent = { ...bound, amount: balance - amount, at: `${day(-Math.floor(soldAgo / 2))} 15:40:00` };
      return spent.amount ? [bound, spent] : [bound];
    });
  return records.sort((a, b) => a.at.localeCompare(b.at)).map((record, at) => ({ id: String(880001 + at), ...record }));
}

tables({ cardRecords: pastRecords });
