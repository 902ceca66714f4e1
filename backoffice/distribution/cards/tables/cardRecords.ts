import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';

/** One change of the balance of a member's stored-value card. A member's records add up to the balances of the member's cards. */
interface CardRecord {
  id: string;
  cardId: string;
  memberId: string;
  /** In yuan; below 0: the card has paid. */
  amount: number;
  at: string;
  /** The sale or the return; empty: the card was bound to the member. */
  billId: string;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest record comes first. */
    cardRecords: CardRecord[];
  }
}

/** The past of the bound cards: each was full at first, and its spent amount was spent at once, half-way between then and now. */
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
