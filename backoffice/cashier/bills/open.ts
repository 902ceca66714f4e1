import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Bill } from '../tables/selling';
import { Refusal, type Ask } from '../../server/service';

/** The store's open bill in a cashier mode. If there is none, an empty one is opened. */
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

/** How long a bill stays locked without a sign of life from its checkout: the clerk's phone may be dead. */
const silenceMilliseconds = 3 * 60_000;

/** How long a customer can pay through a link, whatever has become of the clerk's phone. */
export const linkMilliseconds = 10 * 60_000;

function holderOf(db: Database, { id, locked, lockedBy, lockedAt = 0 }: Bill): string | undefined {
  const hasLink = () =>
    db.payments.some(({ billId, link }) => billId === id && link && Date.now() - link.openedAt < linkMilliseconds);
  return locked && (Date.now() - lockedAt < silenceMilliseconds || hasLink()) ? lockedBy : undefined;
}

/** The user has a bill at the checkout, so a customer is probably waiting. */
export const isAtTill = (db: Database, userId: string): boolean => db.bills.some((bill) => holderOf(db, bill) === userId);

/** The colleague who has the bill at the checkout, if there is one. */
function colleagueAt({ db, user }: Ask, bill: Bill): string | undefined {
  const holder = holderOf(db, bill);
  return holder === user.id ? undefined : holder;
}

/** A colleague has the bill at the checkout. The caller then has no payment there to cancel, and can simply leave. */
export const isColleagues = (ask: Ask, bill?: Bill): boolean => bill?.state === 'open' && Boolean(colleagueAt(ask, bill));

/** All clerks of a store share its open bill. While one of them has it at the checkout, the others can't work on it. */
function checkHolder(ask: Ask, bill: Bill): void {
  const holder = colleagueAt(ask, bill);
  if (holder) throw new Refusal(`${byId(ask.db.users, holder)?.name ?? '同事'}正在收银，请稍后再试`);
}

/** From now on the caller has the bill at the checkout. */
export function holdBill(ask: Ask, bill: Bill): void {
  checkHolder(ask, bill);
  Object.assign(bill, { locked: true, lockedBy: ask.user.id, lockedAt: Date.now() });
}

export const freeBill = (bill: Bill): Bill => Object.assign(bill, { locked: false, lockedBy: undefined, lockedAt: undefined });

/** The clerk who has a bill at the checkout keeps it for as long as her phone sends calls about it. */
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

/** The open bill that a call names, for a call that works on the bill. */
export function ownBill(ask: Ask): Bill {
  const bill = openBill(ask);
  checkHolder(ask, bill);
  return bill;
}

/** The customer is paying at this moment, or has paid. */
export const isBeingPaid = (db: Database, bill: Bill): boolean =>
  db.payments.some(({ billId, state }) => billId === bill.id && state !== 'waiting');

/** The open bill that a call names, for a call that changes the amount to pay. That is refused once the customer is paying. */
export function billToChange(ask: Ask): Bill {
  const bill = ownBill(ask);
  if (isBeingPaid(ask.db, bill)) throw new Refusal('顾客正在付款或已付款，单据不允许修改');
  return bill;
}

/** Bills on which goods only come back: nothing is sold, and the quantities come from the earlier sale. */
export const isReturn = ({ type }: Bill) => type === 1 || type === 3;

/** The sale from which all later returns and exchanges follow. */
export const firstSale = (db: Database, bill: Bill): Bill =>
  bill.soldBillId ? firstSale(db, byId(db.bills, bill.soldBillId)!) : bill;
