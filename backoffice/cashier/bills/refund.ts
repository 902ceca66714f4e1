import { changeCard } from '../../distribution/cards/ledger';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Bill } from '../tables/selling';
import { isReturn } from './open';
import { inCoins } from './rounding';
import { isOffered, mainType, paidWith, setPayment, taken, totals, uncovered } from './split';

/**
 * The sale that a return undoes, or an exchange for something cheaper. The payments of an exchange itself tell only the
 * difference, not what its goods were paid with.
 */
function undoneSale(db: Database, bill: Bill): Bill | undefined {
  let sold = isReturn(bill) || totals(bill).due < 0 ? byId(db.bills, bill.soldBillId ?? '') : undefined;
  // What was swapped at no difference was paid for with the sale before.
  while (sold?.soldBillId && !totals(sold).due) sold = byId(db.bills, sold.soldBillId);
  return sold?.lines.every(({ quantity }) => quantity > 0) && totals(sold).due > 0 ? sold : undefined;
}

/**
 * Splits a return as its sale was split, so that points, coupons and balances don't turn into money. False for a bill
 * that undoes no sale.
 */
export function splitRefund(db: Database, bill: Bill): boolean {
  const sold = undoneSale(db, bill);
  if (!sold) return false;
  const share = -totals(bill).due / totals(sold).due;
  const paid = sold.payments.filter(({ payType }) => isOffered(db, bill, payType));
  const rest = paid.find(({ payType }) => !taken.includes(payType))?.payType ?? mainType(db, bill);
  bill.payments = [];
  for (const { payType, amount } of paid) {
    const part = taken.includes(payType) ? round(amount * share) : inCoins(db, bill.storeId, amount * share);
    if (payType !== rest) setPayment(bill, payType, -part);
  }
  setPayment(bill, rest, uncovered(db, bill));

  bill.cashedPoints = paidWith(bill, 'SCORE') ? -round((sold.cashedPoints ?? 0) * share) : 0;
  return true;
}

/** The return is made: the sale's stored-value cards get their part of it back. */
export function refillCards(db: Database, bill: Bill): void {
  const sold = undoneSale(db, bill);
  let left = -paidWith(bill, 'CASHCARD');
  if (!sold || !left) return;
  const share = left / paidWith(sold, 'CASHCARD');
  const [last, ...others] = (sold.cards ?? []).filter(({ amount }) => amount > 0).reverse();
  for (const { id, amount } of others) {
    const part = round(amount * share);
    changeCard(db, byId(db.valueCards, id)!, part, bill.id);
    left -= part;
  }
  // Rounded one by one they could get a cent more than the bill gives back.
  if (last) changeCard(db, byId(db.valueCards, last.id)!, left, bill.id);
}
