import type { Bill } from '../../../cashier/tables/selling';
import { round } from '../../../reports/figures';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { groupBy } from '../../../server/lookup';
import { random } from '../../../server/random';

export interface ClosingLine {
  payType: string;
  /** In yuan: `received` is what the bills add up to, `closed` what was in the till. */
  received: number;
  closed: number;
}

/** A cashier's closing of the till at the end of a day. */
export interface CashClosing {
  id: string;
  storeId: string;
  userId: string;
  date: string;
  lines: ClosingLine[];
  isApproved: boolean;
  /** The approver's remark. */
  remark: string;
}

declare module '../../../server/database' {
  interface Database {
    cashClosings: CashClosing[];
  }
}

/** The user who took the money. Bills of the counter don't say who that was, so there it is the clerk who sold the goods. */
export const cashierOf = ({ cashierId, clerkShares }: Bill): string => cashierId ?? clerkShares[0]?.clerkId ?? '';

/** The amounts that these bills have brought, by pay type. */
export function receivedWith(bills: Bill[]): Map<string, number> {
  const sums = new Map<string, number>();
  for (const { payType, amount } of bills.flatMap(({ payments }) => payments))
    sums.set(payType, round((sums.get(payType) ?? 0) + amount));
  return sums;
}

/** Differences between the bills and the cash in the till, in yuan. */
const slips = [-10, 5, -0.5, -100];
const excuses = ['找零误差，已更正', '已与顾客核对，差额次日结清'];

tables({
  cashClosings(db) {
    const chance = random('cashClosings');
    const past = db.bills.filter(({ state, soldAt }) => state === 'settled' && soldAt >= day(-40) && soldAt < day());
    const tills = groupBy(past, (bill) => [bill.storeId, bill.soldAt.slice(0, 10), cashierOf(bill)].join());
    return [...tills].map(([till, bills], at) => {
      const [storeId, date, userId] = till.split(',') as [string, string, string];
      const slip = chance.chance(0.4) ? chance.pick(slips) : 0;
      const lines = [...receivedWith(bills)].map(([payType, received]) => ({
        payType,
        received,
        closed: payType === 'CASH' ? round(received + slip) : received,
      }));
      const hasSlip = lines.some(({ received, closed }) => received !== closed);
      // Managers approve a closing within a few days.
      const isApproved = date < day(-4) || (date < day(-1) && at % 3 === 0);
      const remark = isApproved && hasSlip ? chance.pick(excuses) : '';
      return { id: String(4600001 + at), storeId, userId, date, lines, isApproved, remark };
    });
  },
});
