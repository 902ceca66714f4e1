import { storeSeen } from '../stores/staff';
import { firstSale } from '../cashier/bills/open';
import { totals } from '../cashier/bills/split';
import type { Bill, BillLine } from '../cashier/tables/selling';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import type { Deal } from './tables/deals';

export const newestFirst = (one: Bill, other: Bill) => other.soldAt.localeCompare(one.soldAt) || other.id.localeCompare(one.id);

/** The store's sales in the call's period whose code contains the search text, the newest first. */
export function salesOf(ask: Ask): Bill[] {
  const storeId = storeSeen(ask)?.id;
  return ask.db.bills
    .filter((bill) => bill.storeId === storeId && bill.state === 'settled' && ask.during(bill.soldAt) && ask.matches(bill.code))
    .sort(newestFirst);
}

/** A sale by its id or by its code. The page that takes the money knows only the code. */
export function findSale(db: Database, key: string): Bill | undefined {
  const bill = byId(db.bills, key) ?? db.bills.find(({ code }) => code === key);
  return bill?.state === 'settled' ? bill : undefined;
}

export function saleOf({ db, text }: Ask, name: string): Bill {
  const bill = findSale(db, text(name));
  if (!bill) throw new Refusal('零售单不存在');
  return bill;
}

/** True for sales of ten thousand yuan and more, and for their returns. */
export const isLarge = (db: Database, bill: Bill): boolean => totals(firstSale(db, bill)).due >= 10_000;

export const servedBy = (userId: string) => (bill: Bill) => bill.clerkShares.some(({ clerkId }) => clerkId === userId);

export const channelLineOf = (deal: Deal | undefined, { id }: BillLine) => deal?.channelLines.find(({ lineId }) => lineId === id);

export const waitsForStore = (db: Database, deal: Deal): boolean =>
  !deal.shipment && byId(db.bills, deal.id)!.lines.some((line) => !channelLineOf(deal, line));

export const waitsForChannel = (deal: Deal): boolean => deal.channelLines.some(({ parcel }) => !parcel);

/** True when the customer has the goods, or when they are on their way. */
export function isCompleted(db: Database, bill: Bill): boolean {
  const deal = byId(db.deals, bill.id);
  return deal ? !waitsForStore(db, deal) && !waitsForChannel(deal) : bill.mode !== 2;
}
