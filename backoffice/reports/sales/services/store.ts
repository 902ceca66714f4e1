/*
 * Builds the sales report of a single store: its figures with those of a year ago, changes,
 * members and returns, then the table of its clerks, and the summary of a month. The first service
 * merges the objects of several small helpers into one flat answer, so their field names must not
 * clash by accident. The helpers get the bills already limited to the store and the period.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { monthFigures } from '../../../store_ops/reports/storeFigures';
import { storeOfSales } from '../../access';
import { type Figures, figures, percentOf, round } from '../../figures';
import { periodBefore, yearBefore } from '../periods';
import { sellersOf } from '../../sellers';
import { salesOfStores } from '../scope';

const path = 'keloBrelService.service.sale';
const ofPeriod = { form: 'invoke', keys: 'depot_id date beg_date end_date date_type=4' } as const;

/**
 * Gives a dash where nothing can be compared, as with a target of 0, so the answer is text in
 * either case.
 */
const rate = (part: number, of: number) => (of > 0 ? `${percentOf(part, of)}%` : '-');

/**
 * Used twice in one answer: with these names for the period, and with `tb_` before each name for
 * the year before.
 */
const basics = (sold: Figures) => ({
  fsums: sold.amount,
  xprice: sold.tagAmount,
  cntp70: sold.bills,
  nums: sold.items,
  avg_rate: sold.avgRate,
  avg_price: sold.avgItem,
  ldv: sold.itemsPerBill,
  kdj: sold.avgBill,
});

/** A change in words, as "增长" and "12.5%". */
function change(kind: 'tb' | 'hb', now: number, former: number) {
  // A former sum of zero, or below zero when returns outweighed sales, is no base for a
  // percentage.
  const isComparable = former > 0;
  const word = now > former ? '增长' : now < former ? '下降' : '持平';
  // The word carries the direction and the rate has no sign: 80 after 100 gives "下降" and "20%".
  // The former sum is answered even if it can't be compared.
  return {
    [`${kind}_fsums`]: former,
    [`${kind}_state_describe`]: isComparable ? word : '无可比销售',
    [`${kind}_rate`]: isComparable && now !== former ? `${Math.abs(percentOf(now - former, former))}%` : '',
  };
}

/** The purchases of members, split into those of members who joined in the period and those of all others. */
function ofMembers({ db, period }: Ask, bills: ReturnType<typeof salesOfStores>['bills'], total: number) {
  // Dates compare as text. A member who isn't found has an empty date, which sorts before the
  // period, and so falls to the old ones.
  const isNew = (id: string) => (byId(db.members, id)?.joinedOn ?? '') >= period.begin;
  const amount = (isMeant: (id: string) => boolean) =>
    figures(bills.filter(({ memberId }) => memberId && isMeant(memberId))).amount;
  const [all, fresh] = [amount(() => true), amount(isNew)];
  // Taken as the difference, so that old and new members together make up the whole.
  const old = round(all - fresh);
  return {
    vip_fsums: all,
    vip_zb: rate(all, total),
    old_vip_fsums: old,
    old_vip_zb: rate(old, total),
    new_vip_fsums: fresh,
    new_vip_zb: rate(fresh, total),
  };
}

function returns(bills: ReturnType<typeof salesOfStores>['bills']) {
  const lines = bills.flatMap((bill) => bill.lines);
  const back = lines.filter(({ quantity }) => quantity < 0);
  // Counts pieces without their sign, so sold and returned ones can't cancel each other out.
  const pieces = (some: typeof lines) => some.reduce((sum, { quantity }) => sum + Math.abs(quantity), 0);
  // Returned lines have negative quantities, so subtracting makes the amount positive: -2 pieces
  // at 50 give 100. The rate refers to the pieces sold: with 10 sold and 2 returned it is 2 of 12
  // - 2, or 20 percent.
  return {
    th_nums: pieces(back),
    th_fsums: round(back.reduce((sum, { quantity, price }) => sum - quantity * price, 0)),
    thl: rate(pieces(back), pieces(lines) - pieces(back)),
  };
}

service(`${path}.QueryDepotSalesAnalysisService`, ofPeriod, (ask) => {
  const { period } = ask;
  const sales = salesOfStores(ask.db, [storeOfSales(ask)]);
  const [bills, sold, lastYear] = [sales.sold(period), sales.figures(period), sales.figures(yearBefore(period))];
  const target = sales.target(period);
  // Later parts overwrite earlier ones of the same name. `tb_fsums` comes from both `basics` and
  // `change`, with the same value.
  return {
    ...basics(sold),
    ...Object.fromEntries(Object.entries(basics(lastYear)).map(([name, value]) => [`tb_${name}`, value])),
    plan_sums: target,
    receive_rate: rate(sold.amount, target),
    ...change('tb', sold.amount, lastYear.amount),
    ...change('hb', sold.amount, sales.figures(periodBefore(period)).amount),
    ...ofMembers(ask, bills, sold.amount),
    ...returns(bills),
  };
});

/** The store's clerks with their sales in the period and in the whole month. */
service(`${path}.QuerySaleAnalyClerkSaleService`, ofPeriod, (ask) => {
  const { db, period, text } = ask;
  const store = storeOfSales(ask);
  // The 31st suits short months too, as days are only compared as text: "2024-02-29" sorts before
  // "2024-02-31".
  const month = { begin: `${text('date').slice(0, 7)}-01`, end: `${text('date').slice(0, 7)}-31` };
  // The period's bills decide who is listed, not the month's: a user from another store who helped
  // out only earlier in the month has no row.
  return sellersOf(db, [store.id], salesOfStores(db, [store]).sold(period))
    .map((user) => {
      // Narrowed to the clerk, this gives her part of shared bills and her own targets.
      const sales = salesOfStores(db, [store], user.id);
      const [now, inMonth] = [sales.figures(period).amount, sales.figures(month).amount];
      return {
        user_id: user.id,
        user_name: user.name,
        day_bill_fsums: now,
        day_percents: rate(now, sales.target(period)),
        mon_bill_fsums: inMonth,
        mon_percents: rate(inMonth, sales.target(month)),
      };
    })
    .sort((one, other) => other.day_bill_fsums - one.day_bill_fsums || other.mon_bill_fsums - one.mon_bill_fsums);
});

service(`${path}.QuerySaleAnalyReportMonthService`, { form: 'invoke', keys: 'depot_id date' }, (ask) => {
  const month = monthFigures(ask.db, storeOfSales(ask).id, ask.text('date').slice(0, 10));
  // The average per bill is 0 in a month without bills, which avoids a division by zero.
  return {
    ...month,
    m_sales: month.bill_num ? round(month.m_all_money / month.bill_num) : 0,
    vip_sell_rate: rate(month.m_vip_money, month.m_all_money),
  };
});
