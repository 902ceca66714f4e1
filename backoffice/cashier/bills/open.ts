import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Bill } from '../tables/selling';
import { Refusal, type Ask } from '../../server/service';

/** The store's open bill in a cashier mode. There is always one: an empty one is opened when need be. */
export function currentBill(db: Database, storeId: string, mode: number): Bill {
  const found = db.bills.find((bill) => bill.state === 'open' && bill.storeId === storeId && bill.mode === mode);
  if (found) return found;
  const id = db.newId();
  const bill: Bill = {
    id,
    code: id,
    state: 'open',
    type: 18,
    mode,
    soldAt: now(),
    storeId,
    sellingStoreId: '',
    memberId: '',
    lines: [],
    payments: [],
    clerkShares: [],
    locked: false,
    remark: '',
  };
  db.bills.push(bill);
  return bill;
}

/** The open bill that a call names. */
export function openBill({ db, text }: Ask): Bill {
  const bill = byId(db.bills, text('bill_id', 'p0670_id'));
  if (bill?.state !== 'open') throw new Refusal('单据已不存在');
  return bill;
}

/**
 * The open bill of a call that changes what is owed. All clerks of a store share its bill, so while one of them has it
 * at the checkout the others can't change it; once the customer pays, nobody can.
 */
export function billToChange(ask: Ask): Bill {
  const bill = openBill(ask);
  if (bill.locked && bill.lockedBy !== ask.user.id) {
    throw new Refusal(`${byId(ask.db.users, bill.lockedBy ?? '')?.name ?? '同事'}正在收银，请稍后再试`);
  }
  if (ask.db.payments.some(({ billId, state }) => billId === bill.id && state !== 'waiting')) {
    throw new Refusal('顾客正在付款或已付款，单据不允许修改');
  }
  return bill;
}

/** Goods come back on these bills: nothing is sold, and their quantities are those of the earlier sale. */
export const isReturn = ({ type }: Bill) => type === 1 || type === 3;

/** The sale with which it began, however often goods went to and fro. */
export const firstSale = (db: Database, bill: Bill): Bill =>
  bill.soldBillId ? firstSale(db, byId(db.bills, bill.soldBillId)!) : bill;
