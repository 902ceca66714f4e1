import { type ServerRecord, Vek } from 'core';
import { flag, number, text } from 'kit';
import { mode } from './_mode';
import { callCheckout, header, ofBill, readHeader, readLines } from './_sale';

/**
 * What a clerk sees of the bill. All clerks of a store share its open bill, so a colleague may change it while a customer waits. A
 * part that is undefined hasn't been seen, or can't be read, and counts as unchanged.
 */
interface BillParts {
  amount?: number;
  goods?: string;
  /** The member, who gets the points. */
  member?: string;
  /** The store that is credited with the sale. */
  store?: string;
}

/** What the clerk is told about a part that has changed. */
export const changeWords: Record<keyof BillParts, string> = {
  amount: '单据金额已变化',
  goods: '单据的商品有变化',
  member: '单据的会员有变化',
  store: '单据的销售店铺有变化',
};

/** How many of each SKU are sold, as a text to compare. Gifts don't count, because the checkout itself adds them. */
export function goodsOf(lines: ServerRecord[]): string {
  const pieces = new Map<string, number>();
  for (const line of lines) {
    if (flag(line, 'BILLSUB_FREE')) continue;
    const sku = text(line, 'CLOTHING_ID');
    pieces.set(sku, (pieces.get(sku) ?? 0) + number(line, 'BILLSUB_NUMS'));
  }
  return JSON.stringify([...pieces].sort());
}

const amountOf = (sum: unknown) => (Vek.isNumber(sum) ? Number(sum) : undefined);
const partiesOf = (record?: ServerRecord): BillParts =>
  record ? { member: text(record, 'VIP_ID') || '0', store: text(record, 'S_DEPARTMENT_ID') || '0' } : {};

/** The first part of `now` that differs from what the clerk has seen. */
export function findDifference(seen: BillParts, now: BillParts): keyof BillParts | undefined {
  const parts = Object.keys(now) as (keyof BillParts)[];
  return parts.find((part) => seen[part] !== undefined && now[part] !== undefined && seen[part] !== now[part]);
}

/**
 * Reads the bill anew, and answers which part has changed since the settlement showed it: the customer would pay a wrong amount, or
 * for other goods. `payinfo` remembers what was shown, also at the payment and after a restart.
 */
export async function findChange({ SSUMS, goods, bill_info }: ServerRecord): Promise<keyof BillParts | undefined> {
  const [amounts, lines, unread] = await Promise.all([callCheckout(mode.services.amounts, ofBill()), readLines(), readHeader()]);
  return findDifference(
    { amount: amountOf(SSUMS), goods, ...partiesOf(bill_info) },
    {
      amount: amounts.success ? amountOf(amounts.data?.ssums) : undefined,
      goods: typeof lines === 'string' ? undefined : goodsOf(lines),
      ...partiesOf(unread ? undefined : header),
    },
  );
}
