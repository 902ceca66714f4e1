/*
 * Answers the key figures of the asked stores for a period: sales against targets and earlier
 * periods, averages, members and repeat purchases, and weekly sums. Each service builds the sales
 * of the stores with `salesOfStores` and reads its figures from there, so they all count the same
 * settled bills. The services for members can narrow this to one clerk.
 */
import { service } from '../../../server/service';
import { figures, percentOf } from '../../figures';
import { periodBefore, yearBefore } from '../periods';
import { rebuys, salesOfStores, weekRows } from '../scope';

const path = 'MiraBrelService.indicator_analysis';
const scope = 'beg_date end_date user_id depot_ids? depot_check_name? manage_typeId? dealer_ids?';

/** Sales of the asked stores, compared with their targets and with earlier days. */
service(`${path}.QueryIndicatorSaleGeneralService`, { form: 'invoke', keys: `${scope} date_type?` }, (ask) => {
  const { db, period } = ask;
  const stores = ask.stores();
  const sales = salesOfStores(db, stores);
  const { amount, memberShare } = sales.figures(period);
  const target = sales.target(period);
  // While the period is running, both earlier periods are cut as well, so that like is compared
  // with like. For 1 to 31 May, asked on 10 May, they are 1 to 10 May of the last year and 1 to 10
  // April.
  const [lastYear, before] = [yearBefore, periodBefore].map((former) => sales.figures(former(period)).amount) as [number, number];
  // The `tb_` fields compare with the year before, the `hb_` fields with the period before. Both
  // rates are the change, not the ratio: 120 after 100 is 20 percent.
  return {
    depot_count: stores.length,
    sale_sum: amount,
    plan_sum: target,
    finish_rate: percentOf(amount, target),
    vip_sale_rate: memberShare,
    rebuy_rate: percentOf(figures(rebuys(db, sales.sold(period))).amount, amount),
    tb_sale_sum: lastYear,
    tb_rate: percentOf(amount - lastYear, lastYear),
    hb_sale_sum: before,
    hb_rate: percentOf(amount - before, before),
  };
});

service(`${path}.QueryIndicatorSaleStatisticalService`, { form: 'invoke', keys: scope }, (ask) => {
  const sold = salesOfStores(ask.db, ask.stores()).figures(ask.period);
  return {
    sale_bill: sold.bills,
    sale_num: sold.items,
    j_price_sum: sold.tagAmount,
    sale_sum: sold.amount,
    discount: sold.avgRate,
    ldl: sold.itemsPerBill,
    jdj: sold.avgItem,
    kdj: sold.avgBill,
  };
});

const ofMembers = { form: 'invoke', keys: `${scope} date_type clerk_id?` } as const;

/** The number of new members and the purchases of members, for the stores or for one clerk. */
service(`${path}.QueryVipSaleStatisticalService`, ofMembers, (ask) => {
  // An empty clerk id means all clerks; `salesOfStores` reads it the same way.
  const [stores, clerkId] = [ask.stores(), ask.text('clerk_id')];
  const ids = new Set(stores.map(({ id }) => id));
  const { memberAmount, memberShare } = salesOfStores(ask.db, stores, clerkId).figures(ask.period);
  // New members count for the store and the clerk they belong to, wherever they bought.
  const joined = ask.db.members.filter(
    (member) => ids.has(member.storeId) && (!clerkId || member.clerkId === clerkId) && ask.during(member.joinedOn),
  );
  return { new_vip: joined.length, vip_sale_sum: memberAmount, vip_sale_rate: memberShare };
});

service(`${path}.QueryVipSaleStatisticalRebuyService`, ofMembers, (ask) => {
  const clerkId = ask.text('clerk_id');
  // The first purchases are searched in all settled bills, not just in these. A member who first
  // bought in another store or before the period therefore counts as buying again here.
  const bills = salesOfStores(ask.db, ask.stores(), clerkId).sold(ask.period);
  // The clerk id is needed a second time: it first picks the bills she has a share in, and here
  // limits the amount to her part.
  return { rebuy_sum: figures(rebuys(ask.db, bills), clerkId).amount };
});

service(`${path}.QueryMonthSaleService`, { form: 'invoke', keys: scope }, (ask) =>
  weekRows(ask, salesOfStores(ask.db, ask.stores())),
);
