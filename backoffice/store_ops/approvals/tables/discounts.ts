/*
 * Fills the table of extra discount requests from the bills of the last 25 days. Parked bills
 * become requests that have no outcome yet, and settled bills sold before today become agreed or
 * refused ones. Each request takes its clerk and time from its bill and refers to that bill by id.
 */
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { groupBy } from '../../../server/lookup';

/** A cashier's request for a discount on a whole bill that is larger than the store may give. */
export interface ExtraDiscount {
  billId: string;
  /** The factor for the bill's present prices. */
  rate: number;
  reason: string;
  askedBy: string;
  askedAt: string;
  /** Missing until the outcome was written to the bill. */
  outcome?: 'agreed' | 'refused';
  opinion: string;
}

declare module '../../../server/database' {
  interface Database {
    extraDiscounts: ExtraDiscount[];
  }
}

const reasons = ['老顾客一次购买多件', '橱窗样衣，有轻微痕迹', '顾客生日当天到店'];

tables({
  extraDiscounts(db) {
    const recent = db.bills.filter(({ soldAt, type, mode }) => soldAt >= day(-25) && type === 18 && mode === 0);
    // The position in the list sets the rate: the first parked bill asks for 0.8, the second for
    // 0.9, and so on.
    const waiting = recent
      .filter(({ state }) => state === 'parked')
      .map((bill, at) => ({ bill, rate: at % 2 ? 0.9 : 0.8, outcome: undefined }));
    const past = [...groupBy(recent, ({ storeId }) => storeId).values()].flatMap((bills) => {
      const sold = (rate: number) =>
        bills.filter(({ state, lines, soldAt }) => {
          // A bill sold at 80 with a tag price of 100 is at rate 0.8. The tolerance lets rounded
          // prices through, but one line at another rate rules the bill out.
          const isAtRate = lines.every(({ price, tagPrice }) => Math.abs(price / tagPrice - rate) < 0.01);
          return state === 'settled' && soldAt < day() && isAtRate;
        });
      // For each store at most two agreed requests, whose bills were sold at the asked rate, and
      // one refused, whose bill kept its full price.
      return [
        ...sold(0.8)
          .slice(0, 2)
          .map((bill) => ({ bill, rate: 0.8, outcome: 'agreed' as const })),
        ...sold(1)
          .slice(0, 1)
          .map((bill) => ({ bill, rate: 0.9, outcome: 'refused' as const })),
      ];
    });
    return [...waiting, ...past].map(({ bill, rate, outcome }, at) => ({
      billId: bill.id,
      rate,
      reason: reasons[at % reasons.length]!,
      askedBy: bill.clerkShares[0]!.clerkId,
      askedAt: bill.soldAt,
      outcome,
      opinion: outcome === 'refused' ? '本季新品不打折' : '',
    }));
  },
});
