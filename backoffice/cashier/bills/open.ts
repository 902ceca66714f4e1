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

/** A bill at whose checkout nothing happens for so long is free again: its clerk's phone may be dead. */
const patience = 3 * 60_000;

/** A customer can pay through a link for so long, whatever has become of the phone that made it. */
export const linkLasts = 10 * 60_000;

function holderOf(db: Database, { id, locked, lockedBy, lockedAt = 0 }: Bill): string | undefined {
  const hasLink = () => db.payments.some(({ billId, link }) => billId === id && link && Date.now() - link.openedAt < linkLasts);
  return locked && (Date.now() - lockedAt < patience || hasLink()) ? lockedBy : undefined;
}

/** She has a bill at the checkout: a customer stands before her. */
export const isAtTill = (db: Database, userId: string): boolean => db.bills.some((bill) => holderOf(db, bill) === userId);

/** The colleague who has the bill at the checkout, if one has. */
function colleagueAt({ db, user }: Ask, bill: Bill): string | undefined {
  const holder = holderOf(db, bill);
  return holder === user.id ? undefined : holder;
}

/** What a colleague collects is not the caller's to end: she has no payment there any more, and can leave it. */
export const isColleagues = (ask: Ask, bill?: Bill): boolean => bill?.state === 'open' && Boolean(colleagueAt(ask, bill));

/** All clerks of a store share its bill: while one of them has it at the checkout, nobody else does anything with it. */
export function checkHolder(ask: Ask, bill: Bill): void {
  const holder = colleagueAt(ask, bill);
  if (holder) throw new Refusal(`${byId(ask.db.users, holder)?.name ?? '同事'}正在收银，请稍后再试`);
}

/** The caller has the bill at the checkout from now on. */
export function holdBill(ask: Ask, bill: Bill): void {
  checkHolder(ask, bill);
  Object.assign(bill, { locked: true, lockedBy: ask.user.id, lockedAt: Date.now() });
}

export const freeBill = (bill: Bill): Bill => Object.assign(bill, { locked: false, lockedBy: undefined, lockedAt: undefined });

/** Whoever still asks about the bill that she holds goes on holding it. */
export function noteInterest({ user }: Ask, bill?: Bill): void {
  if (bill?.locked && bill.lockedBy === user.id) bill.lockedAt = Date.now();
}

/** The open bill that a call names. */
export function openBill(ask: Ask): Bill {
  const bill = byId(ask.db.bills, ask.text('bill_id', 'p0670_id'));
  if (bill?.state !== 'open') throw new Refusal('单据已不存在');
  noteInterest(ask, bill);
  return bill;
}

/** The same for a call that works on it. */
export function ownBill(ask: Ask): Bill {
  const bill = openBill(ask);
  checkHolder(ask, bill);
  return bill;
}

/** The customer pays at this moment, or has paid. */
export const isBeingPaid = (db: Database, bill: Bill): boolean =>
  db.payments.some(({ billId, state }) => billId === bill.id && state !== 'waiting');

/** The same for a call that changes what is owed: once the customer pays, nobody can. */
export function billToChange(ask: Ask): Bill {
  const bill = ownBill(ask);
  if (isBeingPaid(ask.db, bill)) throw new Refusal('顾客正在付款或已付款，单据不允许修改');
  return bill;
}

/** Goods come back on these bills: nothing is sold, and their quantities are those of the earlier sale. */
export const isReturn = ({ type }: Bill) => type === 1 || type === 3;

/** The sale with which it began, however often goods went to and fro. */
export const firstSale = (db: Database, bill: Bill): Bill =>
  bill.soldBillId ? firstSale(db, byId(db.bills, bill.soldBillId)!) : bill;
