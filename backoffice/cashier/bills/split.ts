import type { Database } from '../../server/database';
import { costOf, round } from '../../reports/figures';
import type { Bill } from '../tables/selling';
import type { PayType } from '../../settings/tables/settings';
import { Refusal } from '../../server/service';
import { inCoins } from './rounding';

/** The part of the tag price that is left after points. Discounts apply to this part. */
export function paidShare({ tagPoints, lines }: Bill): number {
  const tagged = lines.reduce((sum, { quantity, tagPrice }) => sum + quantity * tagPrice, 0);
  return tagPoints && tagged > 0 ? Math.max(0, 1 - tagPoints / tagged) : 1;
}

/** A bill's total at tag prices, its number of pieces, and the amount due. */
export function totals(bill: Bill) {
  let [tagged, pieces, due] = [0, 0, 0];
  for (const line of bill.lines) {
    tagged += line.quantity * line.tagPrice;
    pieces += line.quantity;
    due += costOf(line);
  }
  return { tagged: round(tagged), pieces: round(pieces), due: round(due * paidShare(bill)) };
}

const uses = ['MOBILE', 'MAKEUP', 'PRESALE'];

/** The pay types that the store offers for a bill of this mode. */
const offered = (db: Database, bill: Bill): PayType[] =>
  db.payTypes.filter(({ storeId, shownFor }) => storeId === bill.storeId && shownFor.includes(uses[bill.mode]!));

export const isOffered = (db: Database, bill: Bill, payType: string): boolean =>
  offered(db, bill).some(({ code }) => code === payType);

/** The pay type that takes whatever the others don't cover. */
export function mainType(db: Database, bill: Bill): string {
  const types = offered(db, bill);
  const main = types.filter(({ defaultFor }) => defaultFor.includes(uses[bill.mode]!)).at(-1);
  return (main ?? types.find(({ code }) => code === 'CASH') ?? types[0])?.code ?? 'CASH';
}

/** Coupons and cards were taken before the bill is split, so splitting doesn't change their amounts. */
const handedIn = ['COUPON1', 'COUPON2', 'CASHCARD'];
export const taken = [...handedIn, 'SCORE', 'VIPPURSE'];

export const received = (bill: Bill): number => round(bill.payments.reduce((sum, { amount }) => sum + amount, 0));

export const paidWith = (bill: Pick<Bill, 'payments'>, payType: string): number =>
  bill.payments.find((one) => one.payType === payType)?.amount ?? 0;

const takenSum = (bill: Bill): number => taken.reduce((sum, payType) => sum + paidWith(bill, payType), 0);

/** What is left to pay after coupons, points and balances, rounded as the store does. A refund is rounded like a payment. */
export function dueInMoney(db: Database, bill: Bill): number {
  const { due } = totals(bill);
  const sign = due < 0 ? -1 : 1;
  return sign * inCoins(db, bill.storeId, sign * (due - takenSum(bill)));
}

/** The amount that no payment covers yet; below 0 when the payments exceed the amount due. */
export const uncovered = (db: Database, bill: Bill): number => round(dueInMoney(db, bill) + takenSum(bill) - received(bill));

export const dueBeforePoints = (db: Database, bill: Bill): number => round(dueInMoney(db, bill) + paidWith(bill, 'SCORE'));

/** Sets the amount of one pay type, and leaves the others as they are. */
export function setPayment(bill: Bill, payType: string, amount: number): void {
  const others = bill.payments.filter((payment) => payment.payType !== payType);
  bill.payments = amount ? [...others, { payType, amount: round(amount) }] : others;
}

/** Puts the uncovered amount on the main pay type. False when the other payments exceed the amount due. */
function moveRest(db: Database, bill: Bill): boolean {
  const main = mainType(db, bill);
  setPayment(bill, main, 0);
  const rest = uncovered(db, bill);
  setPayment(bill, main, rest);
  return totals(bill).due < 0 ? rest <= 0 : rest >= 0;
}

/** Splits the amount due between the pay types. Amounts that the clerk has chosen stay for as long as they fit the bill. */
export function splitBill(db: Database, bill: Bill): void {
  const { due } = totals(bill);
  // What was chosen for a sale doesn't stay when the bill has become a refund, or the wallet would turn into money. Nor do
  // refunds stay when a return was given up: the next customer gets the bill.
  bill.payments = bill.payments.filter(({ payType, amount }) => amount * due > 0 || (amount > 0 && handedIn.includes(payType)));
  for (const kept of [taken, handedIn]) {
    if (moveRest(db, bill)) return;
    bill.payments = bill.payments.filter(({ payType }) => kept.includes(payType));
  }
  moveRest(db, bill);
}

/** Sets the amount of one pay type. The main pay type takes the rest, unless the clerk sets that one itself. */
export function choosePayment(db: Database, bill: Bill, payType: string, amount: number): void {
  if (!isOffered(db, bill, payType)) throw new Refusal('店铺不支持该收款方式');
  const before = bill.payments;
  setPayment(bill, payType, amount);
  const fits = payType === mainType(db, bill) ? uncovered(db, bill) >= 0 : moveRest(db, bill);
  if (fits) return;
  bill.payments = before;
  throw new Refusal('收款金额不能超过应收金额');
}

/** Every pay type that the store offers, with the amount that it takes of the bill. */
export const splitRows = (db: Database, bill: Bill) =>
  offered(db, bill).map((type) => ({ type, amount: paidWith(bill, type.code) }));
