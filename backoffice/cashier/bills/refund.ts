import { changeCard } from '../../distribution/cards/ledger';
import { costOf, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import type { Bill, BillPayment } from '../tables/selling';
import { isReturn } from './open';
import { inCoins } from './rounding';
import { isOffered, mainType, paidWith, received, setPayment, taken, totals, uncovered } from './split';

/** How the customer paid for the goods that a bill gave out. */
interface Means {
  /** What these goods cost. */
  worth: number;
  payments: BillPayment[];
  cashedPoints: number;
  cards: { id: string; amount: number }[];
}

const sumOf = <T extends { amount: number }>(rows: T[]) => rows.reduce((sum, { amount }) => sum + amount, 0);
const partOf = <T extends { amount: number }>(rows: T[], share: number): T[] =>
  rows.map((row) => ({ ...row, amount: row.amount * share }));

/** One amount for each pay type. If one pay type has refunded what others had paid, the refund is taken off those others. */
function merged(payments: BillPayment[]): BillPayment[] {
  const sums = [...groupBy(payments, ({ payType }) => payType)].map(([payType, rows]) => ({ payType, amount: sumOf(rows) }));
  const paid = sums.filter(({ amount }) => amount > 0);
  return paid.length === sums.length ? sums : partOf(paid, sumOf(sums) / sumOf(paid));
}

/**
 * How the goods of a bill were paid for. The payments of an exchange cover only the difference: the rest was paid with the
 * returned goods, so the payments of their sale count in proportion. Undefined where no record of that sale exists.
 */
function meansOf(db: Database, bill: Bill): Means | undefined {
  const { payments, cashedPoints = 0, cards = [] } = bill;
  const back = worthOfReturned(bill);
  const worth = round(totals(bill).due + back);
  if (!back) return { worth, payments, cashedPoints, cards };
  const sold = byId(db.bills, bill.soldBillId ?? '');
  const former = sold && meansOf(db, sold);
  if (!former?.worth) return undefined;
  const share = back / former.worth;
  return {
    worth,
    payments: merged([...partOf(former.payments, share), ...payments]),
    cashedPoints: former.cashedPoints * share + cashedPoints,
    cards: [...partOf(former.cards, share), ...cards],
  };
}

/** The cost of the goods that come back with a bill. */
const worthOfReturned = ({ lines }: Bill) => lines.reduce((sum, line) => sum + Math.max(0, -costOf(line)), 0);

/** How the sale was paid for whose goods come back, and a function for the part to refund. Undefined when nothing is refunded. */
function meansToReturn(db: Database, bill: Bill) {
  const sold = isReturn(bill) || totals(bill).due < 0 ? byId(db.bills, bill.soldBillId ?? '') : undefined;
  const means = sold && meansOf(db, sold);
  if (!means || means.worth <= 0) return undefined;
  const earlier = db.bills.filter((one) => one.soldBillId === sold.id && one.state === 'settled' && one !== bill);
  const before = round(earlier.reduce((sum, one) => sum + worthOfReturned(one), 0));
  const after = round(before - totals(bill).due);
  /** Goods that come back one by one refund as much in all as goods that come back together: the last one gets the remainder. */
  const partOf = (paid: number, whole = round) =>
    round(whole((paid * after) / means.worth) - whole((paid * before) / means.worth));
  return { ...means, partOf };
}

/**
 * Refunds a return by the pay types of its sale, so that points, coupons and balances don't turn into money. False for a bill
 * that undoes no sale.
 */
export function splitRefund(db: Database, bill: Bill): boolean {
  const means = meansToReturn(db, bill);
  if (!means) return false;
  const paid = means.payments.filter(({ payType }) => isOffered(db, bill, payType));
  const isWhole = paid.length === means.payments.length;
  // If no money was paid, none is refunded, not even a cent from rounding.
  const last = paid.find(({ payType }) => !taken.includes(payType)) ?? (isWhole ? paid.at(-1) : undefined);
  const rest = last?.payType ?? mainType(db, bill);
  bill.payments = [];
  for (const { payType, amount } of paid) {
    if (payType === rest) continue;
    const whole = taken.includes(payType) ? round : (value: number) => inCoins(db, bill.storeId, value);
    setPayment(bill, payType, -means.partOf(amount, whole));
  }
  setPayment(bill, rest, taken.includes(rest) ? totals(bill).due - received(bill) : uncovered(db, bill));

  bill.cashedPoints = paidWith(bill, 'SCORE') ? -means.partOf(means.cashedPoints) : 0;
  return true;
}

/** When the return is made, the stored-value cards that paid the sale get their part back. */
export function refillCards(db: Database, bill: Bill): void {
  let left = -paidWith(bill, 'CASHCARD');
  const means = left ? meansToReturn(db, bill) : undefined;
  if (!means) return;
  const [last, ...others] = means.cards.filter(({ amount }) => amount > 0).reverse();
  const share = paidWith(means, 'CASHCARD') / sumOf(means.cards);
  for (const { id, amount } of others) {
    const part = means.partOf(amount * share);
    changeCard(db, byId(db.valueCards, id)!, part, bill.id);
    left -= part;
  }
  // The last card gets what is left. With each card rounded by itself, they could get a cent more than the bill refunds.
  if (last) changeCard(db, byId(db.valueCards, last.id)!, left, bill.id);
}
