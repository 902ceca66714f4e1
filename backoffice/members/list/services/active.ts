/*
 * Answers three calls about frequent customers who bought in the asked store this month or last:
 * the paged list, the head counts of both months, and one member's bills with their lines. A
 * period number becomes a month text, the month picks the store's settled bills, and those bills
 * decide which members appear. Nothing is kept between calls.
 */
import { storeSeen } from '../../../stores/staff';
import { lineRow } from '../../../cashier/rows';
import type { Bill } from '../../../cashier/tables/selling';
import { figures, purchases } from '../../../reports/figures';
import { dayText } from '../../../server/days';
import { service, type Ask } from '../../../server/service';
import { servicesAfter } from '../../purchases';
import { type Listed, listed, pageOf } from '../listing';

const topic = 'keloBrelService.vipPush';
/** A member who has bought this many times counts as a frequent customer. */
const often = 3;

/** The month as "2025-03": period 0 is this month, 1 last month. */
function monthOf(period: number): string {
  const today = new Date();
  // Leaving out the day gives the first of the month, so a call on the 31st can't slip into a
  // neighbouring month. A negative month rolls back a year: in January 2025, period 1 gives
  // "2024-12".
  return dayText(new Date(today.getFullYear(), today.getMonth() - period)).slice(0, 7);
}

function billsIn(ask: Ask, month: string): Bill[] {
  const store = storeSeen(ask);
  return ask.db.bills.filter(
    ({ storeId, state, soldAt }) => storeId === store?.id && state === 'settled' && soldAt.startsWith(month),
  );
}

/** Members who bought in the store in that month and were frequent customers by its end, the one who spent most first. */
function pushed(ask: Ask, month: string): Listed[] {
  const { db } = ask;
  const inMonth = purchases(billsIn(ask, month));
  // The history isn't narrowed to the store, unlike `inMonth`. Months as "2025-03" compare
  // correctly as text.
  const byThen = purchases(db.bills.filter(({ soldAt }) => soldAt.slice(0, 7) <= month));
  // The month's bills are also part of `byThen`, so whoever passes the first test has an entry
  // there.
  const members = db.members.filter(({ id }) => (inMonth.get(id)?.count ?? 0) > 0 && byThen.get(id)!.count >= often);
  return listed(db, members).sort((a, b) => inMonth.get(b.id)!.amount - inMonth.get(a.id)!.amount);
}

service(
  `${topic}.PosQueryHighFreqVipPushService`,
  { form: 'invoke', keys: 'pageindex pagesize user_id depot_id query_type' },
  (ask) => pageOf(ask, pushed(ask, monthOf(ask.number('query_type')))),
);

service(`${topic}.PosQueryVipPushNumService`, { form: 'invoke', keys: 'depot_id' }, (ask) => {
  const [now_date, last_date] = [monthOf(0), monthOf(1)];
  return { now_num: pushed(ask, now_date).length, now_date, last_num: pushed(ask, last_date).length, last_date };
});

service(
  `${topic}.PageQueryVipPushConsumeDetailListService`,
  { form: 'invoke', keys: 'pageindex pagesize vip_id depot_id query_type' },
  (ask) => {
    const { db, user, text, number } = ask;
    const bills = billsIn(ask, monthOf(number('query_type'))).filter(({ memberId }) => memberId === text('vip_id'));
    // `filter` made a new array, so sorting it leaves `db.bills` in order.
    const { data, total } = ask.page(bills.sort((a, b) => b.soldAt.localeCompare(a.soldAt)));
    return {
      data: data.map((bill) => ({
        bill_code: bill.code,
        bill_create_date_: bill.soldAt,
        bill_fsums: figures([bill]).amount,
        chlist: bill.lines.map((line) => lineRow(db, line, user)),
        vselist: servicesAfter(ask, bill),
      })),
      total,
    };
  },
);
