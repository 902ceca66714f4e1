import { tables } from '../../server/database';

/** How a store lets members pay with points. */
interface CashOutRule {
  storeId: string;
  /** The largest part of a bill, in percent, that points may pay at the ratio; 0: points pay only by a scheme. */
  percent: number;
  leastPoints: number;
  /** Points for one yuan. */
  ratio: number;
  /** The number of points must be a multiple of `leastPoints` times this; 0: any number is allowed. */
  multiple: number;
  /** The member has to confirm with a code by SMS. */
  needsCode: boolean;
}

/** A fixed offer: this many points pay this many yuan. */
interface CashOutScheme {
  id: string;
  name: string;
  points: number;
  amount: number;
}

declare module '../../server/database' {
  interface Database {
    cashOutRules: CashOutRule[];
    cashOutSchemes: CashOutScheme[];
  }
}

tables({
  cashOutRules: (db) =>
    db.stores.map(({ id: storeId }) => ({ storeId, percent: 20, leastPoints: 100, ratio: 100, multiple: 0, needsCode: true })),

  cashOutSchemes: () => [
    { id: '8101', name: '入门兑换', points: 500, amount: 5 },
    { id: '8102', name: '常客兑换', points: 2000, amount: 25 },
    { id: '8103', name: '贵宾兑换', points: 5000, amount: 70 },
  ],
});
