import { lineRow } from '../cashier/rows';
import type { Bill } from '../cashier/tables/selling';
import { costOf, figures, round } from '../reports/figures';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';
import { madeWith } from './care/care';
import { planOfBill } from './plans/plans';

/** The contacts with a member after a purchase and before the next one. They count as service for that purchase. */
export function servicesAfter({ db }: Ask, { memberId, soldAt }: Bill) {
  const later = db.bills.filter((bill) => bill.memberId === memberId && bill.state === 'settled' && bill.soldAt > soldAt);
  return madeWith(byId(db.members, memberId)!, db.careRecords)
    .filter(({ content, doneAt }) => content && doneAt >= soldAt)
    .filter(({ doneAt }) => later.every((bill) => bill.soldAt > doneAt))
    .map(({ doneAt, clerkId, content }) => ({
      wh_time: doneAt.slice(0, 16),
      wh_name: byId(db.users, clerkId)?.name ?? '',
      wh_content: content,
    }));
}

/** One purchase of a member, with the goods and the services for it. */
export const purchaseRow = (ask: Ask, bill: Bill) => ({
  bill_id: bill.id,
  bill_code: bill.code,
  bill_create_date: bill.soldAt,
  bill_fsums: figures([bill]).amount,
  department_name: byId(ask.db.stores, bill.storeId)?.name ?? '',
  plan_id: planOfBill(ask.db, bill)?.id ?? '',
  chlist: bill.lines.map((line) => ({
    ...lineRow(ask.db, line, ask.user),
    billsub_fsums: round(costOf(line)),
  })),
  vselist: servicesAfter(ask, bill),
});
