import type { Bill, BillLine } from '../cashier/tables/selling';
import { groupBy } from '../server/lookup';

/** What a set of bills comes to. Money in yuan. */
export interface Figures {
  amount: number;
  /** The same goods at the price on their tags. */
  tagAmount: number;
  /** As `salesAmong` tells them. */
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

/** What the customer pays for the goods of a line; below 0: gets back. */
export const costOf = ({ quantity, price, isGift }: Pick<BillLine, 'quantity' | 'price' | 'isGift'>) =>
  isGift ? 0 : quantity * price;

/** The part of a bill that a clerk is credited with: 1 for all of it. */
export const shareOf = (bill: Bill, clerkId: string): number =>
  clerkId ? (bill.clerkShares.find((share) => share.clerkId === clerkId)?.percent ?? 0) / 100 : 1;

/** What a bill brought its store, or the part that this clerk is credited with. Open and parked ones bring nothing. */
export const credited = (bill: Bill, clerkId = ''): number =>
  bill.state === 'settled' ? bill.lines.reduce((sum, line) => sum + costOf(line), 0) * shareOf(bill, clerkId) : 0;

/** These bills with the goods that didn't come back with another of them, and without those of which nothing is left. */
export function kept(bills: Bill[]): Bill[] {
  const settled = bills.filter(({ state }) => state === 'settled');
  const back = new Map<string, number>();
  for (const { lines } of settled)
    for (const { soldLineId: id, quantity } of lines) if (id) back.set(id, (back.get(id) ?? 0) - quantity);
  return settled.flatMap((bill) => {
    const lines = bill.lines
      .map((line) => (back.has(line.id) ? { ...line, quantity: round(line.quantity - back.get(line.id)!) } : line))
      .filter(({ quantity }) => quantity > 0);
    return lines.length ? { ...bill, lines } : [];
  });
}

/**
 * The sales among these bills of which the customer has kept something. What comes back or is exchanged belongs to its sale
 * and makes no further one.
 */
export function salesAmong(bills: Bill[]): Bill[] {
  const former = new Map(bills.flatMap(({ id, soldBillId }) => (soldBillId ? [[id, soldBillId]] : [])));
  const first = (id: string): string => (former.has(id) ? first(former.get(id)!) : id);
  const sales = new Set(kept(bills).map(({ id }) => first(id)));
  return bills.filter(({ id, soldBillId }) => !soldBillId && sales.has(id));
}

/** The figures of these bills, or of one clerk's part in them; open and parked ones don't count. */
export function figures(bills: Bill[], clerkId = ''): Figures {
  const own = bills.filter((bill) => bill.state === 'settled' && shareOf(bill, clerkId));
  const count = salesAmong(own).reduce((sum, bill) => sum + shareOf(bill, clerkId), 0);
  let [amount, tagAmount, items, memberAmount] = [0, 0, 0, 0];
  for (const bill of own) {
    const [share, sum] = [shareOf(bill, clerkId), credited(bill, clerkId)];
    amount += sum;
    if (bill.memberId) memberAmount += sum;
    for (const { quantity, tagPrice } of bill.lines) {
      tagAmount += quantity * tagPrice * share;
      items += quantity * share;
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
    memberShare: percentOf(memberAmount, amount),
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
  /** Less what came back. */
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
    own.amount += credited(bill);
    found.set(bill.memberId, own);
  }
  for (const { memberId, soldAt } of salesAmong(bills)) {
    const own = found.get(memberId);
    if (!own) continue;
    own.count++;
    if (soldAt.slice(0, 10) > own.last) own.last = soldAt.slice(0, 10);
  }
  return found;
}
