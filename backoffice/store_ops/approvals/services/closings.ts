/*
 * Closes the tills of a store per cashier and day, and lets the one in charge look through the
 * closings and approve them. Saving works out the amounts from the caller's settled bills and
 * leaves an unapproved closing; the queries sum the closings by day, payment type or cashier.
 * Approval fixes the amounts, and later saves subtract them from what the day's bills add up to.
 * All of this meets in `db.cashClosings`, where a difference is the closed amount less the
 * received one.
 */
import { storeInCharge } from '../../../clerks/charge';
import { round } from '../../../reports/figures';
import type { Database } from '../../../server/database';
import { byId, groupBy } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { type CashClosing, cashierOf, type ClosingLine, receivedWith } from '../tables/closings';

const records = 'keloBrelService.cashierRecord';
const form = 'invoke';

const sum = (lines: ClosingLine[], field: 'received' | 'closed') => round(lines.reduce((all, line) => all + line[field], 0));

/** The lines of a closing. Each line also has the sums of all lines. */
function lineRows(db: Database, lines: ClosingLine[]) {
  // The totals travel on the rows, so an empty closing gives an empty list and no totals.
  const [received, closed] = [sum(lines, 'received'), sum(lines, 'closed')];
  const totals = { sell_total_sums: received, cashier_total_sums: closed, diff_total_sums: round(closed - received) };
  return lines.map((line) => ({
    pay_type_name: db.payTypes.find(({ code }) => code === line.payType)?.name ?? line.payType,
    sell_sums: line.received,
    cashier_sums: line.closed,
    diff_sums: round(line.closed - line.received),
    ...totals,
  }));
}

function closingsOf(ask: Ask): CashClosing[] {
  const { id } = storeInCharge(ask, ask.text('depot_id'));
  return ask.db.cashClosings.filter(({ storeId }) => storeId === id);
}

const onAskedDay = (ask: Ask) => closingsOf(ask).filter(({ date }) => date === ask.text('query_date'));

service(
  `${records}.QueryDepotCashierListService`,
  { form, keys: 'depot_id beg_date end_date state_query pageindex pagesize=10' },
  (ask) => {
    const days = groupBy(
      closingsOf(ask).filter(({ date }) => ask.during(date)),
      ({ date }) => date,
    );
    const rows = [...days].map(([query_date, closings]) => ({
      query_date,
      submit_cashier_num: closings.length,
      un_check_nums: closings.filter(({ isApproved }) => !isApproved).length,
    }));
    // A day has the state "0" when all its closings are approved and "1" when at least one is not.
    // Three closings with one unapproved give "1". The filter therefore has to come after the
    // grouping by day.
    const states = ask.list('state_query');
    return ask.page(
      rows
        .filter(({ un_check_nums }) => states.includes(un_check_nums ? '0' : '1'))
        .sort((one, other) => other.query_date.localeCompare(one.query_date)),
    );
  },
);

service(`${records}.QueryCashierDetailService`, { form, keys: 'depot_id query_date' }, (ask) => {
  // Joins the cashiers of the day: 100 in cash from one and 50 from another become a single cash
  // line of 150.
  const byType = groupBy(
    onAskedDay(ask).flatMap(({ lines }) => lines),
    ({ payType }) => payType,
  );
  const lines = [...byType].map(([payType, all]) => ({ payType, received: sum(all, 'received'), closed: sum(all, 'closed') }));
  return lineRows(ask.db, lines);
});

service(`${records}.QueryCashierUserInfoService`, { form, keys: 'depot_id query_date' }, (ask) =>
  onAskedDay(ask).map(({ id, userId, lines, isApproved, remark }) => {
    const { name = '', photo = '' } = byId(ask.db.users, userId) ?? {};
    const check = { check_state: isApproved ? 1 : 0, dzcheck_remark: remark };
    return { record_id: id, user_name: name, user_img: photo, ...check, list: lineRows(ask.db, lines) };
  }),
);

service(
  `${records}.UpdateCashierRecordStateService`,
  { form, keys: 'check_state=1 record_id dzcheck_remark', whose: { record_id: 'cashClosings' } },
  (ask) => {
    const closing = byId(ask.db.cashClosings, ask.text('record_id'));
    if (!closing) throw new Refusal('扎帐记录不存在');
    // The result is dropped; the call is here to stop callers who aren't in charge of the
    // closing's store, since the record's id alone doesn't show that.
    storeInCharge(ask, closing.storeId);
    // A second approval would overwrite the remark of the first.
    if (closing.isApproved) throw new Refusal('该扎帐已审批');
    const remark = ask.text('dzcheck_remark').trim();
    // The lines are compared one by one, so differences that cancel out in the total, such as 5
    // too much in cash and 5 too little by card, still need a remark. A remark of spaces counts as
    // empty.
    if (!remark && closing.lines.some(({ received, closed }) => received !== closed)) throw new Refusal('存在差异，备注不能为空');
    Object.assign(closing, { isApproved: true, remark });
  },
);

/** Some tills are closed after each sale, even a distributor's, so everybody who may sell in the store may close them. */
const closing = { form, keys: 'department_id date is_check_state', whose: { department_id: 'sellingStore' } } as const;
/**
 * Closes the caller's till with all that the caller has received on a day. Amounts in approved closings stay as they are; the
 * rest goes into a new closing, which waits for approval.
 */
service(`${records}.SaveCashierRecordService`, closing, (ask) => {
  const { db, user, store, text } = ask;
  const [storeId, date] = [store!.id, text('date')];
  const own = db.cashClosings.filter((one) => one.storeId === storeId && one.userId === user.id && one.date === date);
  const approved = own.filter(({ isApproved }) => isApproved).flatMap(({ lines }) => lines);
  // `soldAt` begins with the day, so the prefix picks the bills of that day whatever the time.
  const bills = db.bills.filter(
    (bill) => bill.state === 'settled' && bill.storeId === storeId && bill.soldAt.startsWith(date) && cashierOf(bill) === user.id,
  );
  const lines = [...receivedWith(bills)].flatMap(([payType, all]) => {
    const before = approved.filter((line) => line.payType === payType);
    // With 300 taken in all and 200 in approved closings, 100 is left for the new one. The
    // rounding removes fractions left by the subtraction, which would otherwise pass as an amount
    // below. A negative rest is kept; only zero drops the line.
    const received = round(all - sum(before, 'received'));
    return received ? { payType, received, closed: received } : [];
  });
  // Saving again replaces the lines of the waiting closing instead of adding another, so nothing
  // is counted twice. The new lines replace the old ones even when they are empty, whereas a new
  // closing is made only if there is something to put in it.
  const waiting = own.find(({ isApproved }) => !isApproved);
  if (waiting) waiting.lines = lines;
  else if (lines.length)
    db.cashClosings.push({ id: db.newId(), storeId, userId: user.id, date, lines, isApproved: false, remark: '' });
});
