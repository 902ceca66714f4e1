import type { Bill } from '../cashier/tables/selling';
import { groupBy } from '../server/lookup';

/** What a set of bills comes to. Money in yuan. */
export interface Figures {
  amount: number;
  /** The same goods at the price on their tags. */
  tagAmount: number;
  bills: number;
  /** Pieces. */
  items: number;
  avgRate: number;
  avgItem: number;
  avgBill: number;
  itemsPerBill: number;
  /** What members bought, and its share in percent. */
  memberAmount: number;
  memberShare: number;
}

/** Two decimals, as all money and shares are told. */
export const round = (value: number) => Math.round(value * 100) / 100;

const part = (value: number, of: number) => (of === 0 ? 0 : round(value / of));

/** In percent; 0 where there is nothing to compare with. */
export const percentOf = (value: number, whole: number): number => (whole > 0 ? round((value * 100) / whole) : 0);

/** The part of a bill that a clerk is credited with: 1 for all of it. */
const shareOf = (bill: Bill, clerkId: string) =>
  clerkId ? (bill.clerkShares.find((share) => share.clerkId === clerkId)?.percent ?? 0) / 100 : 1;

/** The figures of these bills, or of one clerk's part in them; open and parked ones don't count. */
export function figures(bills: Iterable<Bill>, clerkId = ''): Figures {
  let [amount, tagAmount, count, items, memberAmount] = [0, 0, 0, 0, 0];
  for (const bill of bills) {
    if (bill.state !== 'settled') continue;
    const share = shareOf(bill, clerkId);
    count += share;
    for (const line of bill.lines) {
      const quantity = line.quantity * share;
      const sum = line.isGift ? 0 : quantity * line.price;
      amount += sum;
      tagAmount += quantity * line.tagPrice;
      items += quantity;
      if (bill.memberId) memberAmount += sum;
    }
  }
  return {
    amount: round(amount),
    tagAmount: round(tagAmount),
    bills: round(count),
    items: round(items),
    avgRate: part(amount, tagAmount),
    avgItem: part(amount, items),
    avgBill: part(amount, count),
    itemsPerBill: part(items, count),
    memberAmount: round(memberAmount),
    memberShare: part(memberAmount * 100, amount),
  };
}

/** The bills behind each key, such as a store or a member. Bills without a key are left out. */
export function groupBills(bills: Bill[], key: (bill: Bill) => string): Map<string, Bill[]> {
  const groups = groupBy(bills, key);
  groups.delete('');
  return groups;
}

export interface Purchases {
  count: number;
  amount: number;
  /** Day of the last one; "" when there was none. */
  last: string;
}

export const noPurchases: Purchases = { count: 0, amount: 0, last: '' };

/** What each member has bought in all, by member id. */
export function purchases(bills: Bill[]): Map<string, Purchases> {
  const found = new Map<string, Purchases>();
  for (const bill of bills) {
    if (!bill.memberId || bill.state !== 'settled') continue;
    const own = found.get(bill.memberId) ?? { ...noPurchases };
    own.count++;
    for (const line of bill.lines) if (!line.isGift) own.amount += line.quantity * line.price;
    if (bill.soldAt.slice(0, 10) > own.last) own.last = bill.soldAt.slice(0, 10);
    found.set(bill.memberId, own);
  }
  return found;
}
