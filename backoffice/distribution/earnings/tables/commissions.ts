import type { Bill } from '../../../cashier/tables/selling';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import type { Role } from '../../identity/tables/identities';
import { firstSale } from '../../../cashier/bills/open';
import { type Share, sharedOut, valueOf } from '../booking';
import { rates } from '../rates';

/** What one user earns on one sale in one role. A return takes the commission back by another record, with an amount below 0. */
export interface Commission {
  id: string;
  /** The id of the bill; for a stored-value card, the card's number. */
  billId: string;
  ofCard: boolean;
  role: Role;
  kind: 'service' | 'flow';
  ownerId: string;
  /** `base` and `amount` in yuan, `rate` in percent. */
  base: number;
  rate: number;
  amount: number;
  /** The day from which the user can withdraw the commission. For a return it is the same day as for the sale. */
  dueOn: string;
  /** Empty until the commission was withdrawn. */
  withdrawalId: string;
}

/** A withdrawal of a role's whole balance to a bank account. Its amount is the sum of its commissions. */
export interface Withdrawal {
  id: string;
  userId: string;
  role: Role;
  bank: string;
  accountNumber: string;
  at: string;
  /** The day on which the bank credits the money. */
  creditedOn: string;
}

declare module '../../../server/database' {
  interface Database {
    commissions: Commission[];
    /** The oldest withdrawal comes first. */
    withdrawals: Withdrawal[];
  }
}

const share = (ownerId: string, role: Role, kind: Share['kind'], rate: number): Share => ({ ownerId, role, kind, rate });

/** The users who have earned on the sales of the demo users' store in the last weeks, each with a rate. */
function pastShares(db: Database) {
  const [clerk, manager, , , partner] = db.users.map(({ id }) => id) as [string, string, string, string, string];
  const partnersOf = (id: string) => [share(id, 'FCP', 'service', rates.partner), share(id, 'FCP', 'flow', rates.partner)];
  const byManager = [
    share(manager, 'FC', 'service', rates.service),
    share(manager, 'FC', 'flow', rates.flow),
    ...partnersOf(partner),
    share(partner, 'SMB', 'service', rates.smb),
  ];
  // Until three weeks ago the manager was an FD, since then the clerk is one.
  const byPartner = (soldAt: string) => [
    share(partner, 'FC', 'service', rates.service),
    share(soldAt < day(-21) ? manager : clerk, 'FD', 'flow', rates.flow),
    ...partnersOf(manager),
  ];
  const ofCard = [
    share(manager, 'FC', 'flow', rates.card),
    share(partner, 'FCP', 'flow', rates.partner),
    share(partner, 'SMB', 'service', rates.smb),
  ];
  return { byManager, byPartner, ofCard };
}

/** The day on which a commission is due, from the day of the sale. */
const dueAfter = (soldOn: string) => {
  const ago = Math.round((Date.parse(day()) - Date.parse(soldOn)) / 86_400_000);
  return day(7 - ago);
};

function pastCommissions(db: Database): Commission[] {
  const { byManager, byPartner, ofCard } = pastShares(db);
  const commissions: Commission[] = [];

  function add(sale: { billId: string; amount: number; ofCard: boolean; on: string; dueOn: string }, shares: Share[]) {
    for (const earned of sharedOut(shares, sale.amount)) {
      // A withdrawal takes all commissions that are due, so the first one after `dueOn` has taken this commission.
      const takenBy = db.withdrawals.find(
        ({ userId, role, at }) => userId === earned.ownerId && role === earned.role && at > sale.on && at > sale.dueOn,
      );
      const { billId, ofCard: isCard, dueOn } = sale;
      const id = String(870001 + commissions.length);
      commissions.push({ id, billId, ofCard: isCard, dueOn, withdrawalId: takenBy?.id ?? '', ...earned });
    }
  }
  const addBill = (bill: Bill, shares: Share[], soldOn = bill.soldAt.slice(0, 10)) =>
    add({ billId: bill.id, amount: valueOf(bill), ofCard: false, on: bill.soldAt, dueOn: dueAfter(soldOn) }, shares);

  // Only past sales: new ones are booked when they are settled.
  const past = db.bills.filter(
    ({ state, mode, soldAt }) => state === 'settled' && mode === 0 && soldAt >= day(-45) && soldAt < day(),
  );
  past
    .filter(({ storeId, type }) => storeId === '101' && type === 18)
    .forEach((bill, at) => {
      if (at % 3 < 2) addBill(bill, at % 3 ? byPartner(bill.soldAt) : byManager);
    });

  // A distributor also earns on sales of other stores, here on sales with returns.
  const comeBack = past.filter(({ soldBillId }) => soldBillId);
  for (const sold of new Set(comeBack.map((back) => firstSale(db, back)))) {
    addBill(sold, byManager);
    for (const back of comeBack) if (firstSale(db, back) === sold) addBill(back, byManager, sold.soldAt.slice(0, 10));
  }

  for (const { id, price, soldOn, buyerId } of db.valueCards) {
    if (buyerId !== db.users[1]!.id || soldOn < day(-45)) continue;
    add({ billId: id, amount: price, ofCard: true, on: soldOn, dueOn: dueAfter(soldOn) }, ofCard);
  }
  return commissions;
}

tables({
  commissions: pastCommissions,

  withdrawals(db) {
    const [clerk, manager] = [db.users[0]!.id, db.users[1]!.id];
    const made: [userId: string, role: Role, ago: number][] = [
      [manager, 'FC', 32],
      [manager, 'FCP', 30],
      [manager, 'FC', 18],
      [clerk, 'FD', 6],
      [manager, 'FC', 4],
      [manager, 'FCP', 3],
    ];
    return made.map(([userId, role, ago], at) => {
      const [bank, accountNumber] = userId === clerk ? ['招商银行', '6214835710923408'] : ['中国建设银行', '6217001540012736945'];
      const times = { at: `${day(-ago)} 1${at}:24:00`, creditedOn: day(5 - ago) };
      return { id: String(860001 + at), userId, role, bank, accountNumber, ...times };
    });
  },
});
