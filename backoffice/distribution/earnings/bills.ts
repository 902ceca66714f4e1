import { byId, groupBy } from '../../server/lookup';
import type { Database } from '../../server/database';
import { sumOf } from './commissions';
import { valueOf } from './booking';
import type { Commission } from './tables/commissions';

/** A bill, or a sold card, with one user's commission on it. */
export interface EarnedBill {
  id: string;
  ofCard: boolean;
  commissions: Commission[];
  /** Returns of this bill's goods. An exchange among them can have returns of its own. */
  returns: EarnedBill[];
}

const soldAtOf = (db: Database, { id, ofCard }: EarnedBill) =>
  (ofCard ? byId(db.valueCards, id)?.soldOn : byId(db.bills, id)?.soldAt) ?? '';

/** The bills to which these commissions belong, the latest first. A return stands under its sale if that is among the bills. */
export function billsBehind(db: Database, commissions: Commission[]): EarnedBill[] {
  const found = new Map(
    [...groupBy(commissions, ({ billId }) => billId)].map(([id, own]) => [
      id,
      { id, ofCard: own[0]!.ofCard, commissions: own, returns: [] } as EarnedBill,
    ]),
  );
  const alone = [...found.values()].filter((bill) => {
    const sold = found.get(byId(db.bills, bill.id)?.soldBillId ?? '');
    sold?.returns.push(bill);
    return !sold;
  });
  return alone.sort((a, b) => soldAtOf(db, b).localeCompare(soldAtOf(db, a)));
}

/** "1" for a return, "2" for an exchange. */
export function returnTypeOf(db: Database, billId: string): string {
  const bill = byId(db.bills, billId);
  if (!bill?.soldBillId) return '';
  return bill.lines.some(({ quantity }) => quantity > 0) ? '2' : '1';
}

/** The fields that the lists show of a bill, whatever the state of its commission. */
export function billRow(db: Database, earned: EarnedBill) {
  const { id, ofCard, commissions } = earned;
  const [bill, card] = [byId(db.bills, id), byId(db.valueCards, id)];
  return {
    P0670_ID: id,
    TYPE: ofCard ? 1 : 0,
    BILL_CODE: ofCard ? id : bill!.code,
    BILL_SETDATE: soldAtOf(db, earned),
    DEPARTMENT_NAME: byId(db.stores, (ofCard ? card : bill)!.storeId)!.name,
    BILL_FSUMS: ofCard ? card!.price : valueOf(bill!),
    RETURN_TYPE: returnTypeOf(db, id),
    COMMISSION: sumOf(commissions),
  };
}
