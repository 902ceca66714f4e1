import { changeCard } from '../../distribution/cards/ledger';
import { costOf, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import type { Bill, BillPayment } from '../tables/selling';
import { isReturn } from './open';
import { inCoins } from './rounding';
import { isOffered, mainType, paidWith, received, setPayment, taken, totals, uncovered } from './split';

/** What the goods that a bill gave out were paid with. */
interface Means {
  /** What those goods cost. */
  worth: number;
  payments: BillPayment[];
  cashedPoints: number;
  cards: { id: string; amount: number }[];
}

const sumOf = <T extends { amount: number }>(rows: T[]) => rows.reduce((sum, { amount }) => sum + amount, 0);
const partOf = <T extends { amount: number }>(rows: T[], share: number): T[] =>
  rows.map((row) => ({ ...row, amount: row.amount * share }));

/** One amount for each pay type. What one has paid back for another is taken off those that have paid. */
function merged(payments: BillPayment[]): BillPayment[] {
  const sums = [...groupBy(payments, ({ payType }) => payType)].map(([payType, rows]) => ({ payType, amount: sumOf(rows) }));
  const paid = sums.filter(({ amount }) => amount > 0);
  return paid.length === sums.length ? sums : partOf(paid, sumOf(sums) / sumOf(paid));
}

/**
 * The payments of an exchange tell only the difference: the rest was paid with the goods that came back, and so with what
 * those had been paid with. Undefined where no record tells that.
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

/** What the goods cost that come back with a bill. */
const worthOfReturned = ({ lines }: Bill) => lines.reduce((sum, line) => sum + Math.max(0, -costOf(line)), 0);

/** What was paid for the sale that a return undoes, or an exchange for something cheaper, and the part of it that comes back. */
function meansToReturn(db: Database, bill: Bill) {
  const sold = isReturn(bill) || totals(bill).due < 0 ? byId(db.bills, bill.soldBillId ?? '') : undefined;
  const means = sold && meansOf(db, sold);
  if (!means || means.worth <= 0) return undefined;
  const earlier = db.bills.filter((one) => one.soldBillId === sold.id && one.state === 'settled' && one !== bill);
  const before = round(earlier.reduce((sum, one) => sum + worthOfReturned(one), 0));
  const after = round(before - totals(bill).due);
  /** Goods that come back piece by piece bring back no more and no less than at once: the last piece takes the rest. */
  const partOf = (paid: number, whole = round) =>
    round(whole((paid * after) / means.worth) - whole((paid * before) / means.worth));
  return { ...means, partOf };
}

/**
 * Splits a return as its sale was split, so that points, coupons and balances don't turn into money. False for a bill
 * that undoes no sale.
 */
export function splitRefund(db: Database, bill: Bill): boolean {
  const means = meansToReturn(db, bill);
  if (!means) return false;
  const paid = means.payments.filter(({ payType }) => isOffered(db, bill, payType));
  const isWhole = paid.length === means.payments.length;
  // Where no money was paid none is given back, not even for a cent of rounding.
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

/** The return is made: the sale's stored-value cards get their part of it back. */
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
  // Rounded one by one they could get a cent more than the bill gives back.
  if (last) changeCard(db, byId(db.valueCards, last.id)!, left, bill.id);
}
