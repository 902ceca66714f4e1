import type { Bill, BillLine } from '../cashier/tables/selling';
import { groupBy } from '../server/lookup';

/** The sales figures of a set of bills. Amounts are in yuan. */
export interface Figures {
  amount: number;
  /** The value of the same goods at their tag prices. */
  tagAmount: number;
  /** The number of sales, as `salesAmong` counts them. */
  bills: number;
  /** The number of pieces. */
  items: number;
  avgRate: number;
  avgItem: number;
  avgBill: number;
  itemsPerBill: number;
  /** The amount that members have paid, and its share in percent. */
  memberAmount: number;
  memberShare: number;
}

/** Two decimals, as in all amounts and percentages. */
export const round = (value: number) => Math.round(value * 100) / 100;

const part = (value: number, of: number) => (of === 0 ? 0 : round(value / of));

/** `value` in percent of `whole`; 0 when `whole` isn't above 0. */
export const percentOf = (value: number, whole: number): number => (whole > 0 ? round((value * 100) / whole) : 0);

/** What the customer pays for the goods of a line; below 0 she gets money back. */
export const costOf = ({ quantity, price, isGift }: Pick<BillLine, 'quantity' | 'price' | 'isGift'>) =>
  isGift ? 0 : quantity * price;

/** The part of a bill that is credited to a clerk; without a clerk 1, for the whole bill. */
export const shareOf = (bill: Bill, clerkId: string): number =>
  clerkId ? (bill.clerkShares.find((share) => share.clerkId === clerkId)?.percent ?? 0) / 100 : 1;

/** The amount of a bill or, with `clerkId`, the part that is credited to this clerk. Only settled bills count. */
export const credited = (bill: Bill, clerkId = ''): number =>
  bill.state === 'settled' ? bill.lines.reduce((sum, line) => sum + costOf(line), 0) * shareOf(bill, clerkId) : 0;

/** These bills without the goods that came back on another of these bills. Bills of which nothing is left are missing. */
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
 * The sales among these bills of which the customer has kept something. Returns and exchanges belong to their first sale, and
 * don't count as sales of their own.
 */
export function salesAmong(bills: Bill[]): Bill[] {
  const former = new Map(bills.flatMap(({ id, soldBillId }) => (soldBillId ? [[id, soldBillId]] : [])));
  const first = (id: string): string => (former.has(id) ? first(former.get(id)!) : id);
  const sales = new Set(kept(bills).map(({ id }) => first(id)));
  return bills.filter(({ id, soldBillId }) => !soldBillId && sales.has(id));
}

/** The figures of these bills or, with `clerkId`, of the clerk's part in them. Only settled bills count. */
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

/** Groups bills by a key, such as the id of a store or a member. Bills without a key are left out. */
export function groupBills(bills: Bill[], key: (bill: Bill) => string): Map<string, Bill[]> {
  const groups = groupBy(bills, key);
  groups.delete('');
  return groups;
}

export interface Purchases {
  count: number;
  /** The amount without returned goods. */
  amount: number;
  /** The day of the last purchase; "" when there was none. */
  last: string;
}

export const noPurchases: Purchases = { count: 0, amount: 0, last: '' };

/** All purchases of each member, by the member's id. */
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
