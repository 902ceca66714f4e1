import { askedClerk } from '../../../stores/staff';
import { day } from '../../../server/days';
import { type Ask, service } from '../../../server/service';
import { byId } from '../../../server/lookup';
import { storeOfSales } from '../../access';
import { type Figures, figures } from '../../figures';
import { salesOfStores, weekRows } from '../scope';

const path = 'MiraBrelService.clerk';
const keys = 'beg_date end_date user_id clerk_id department_id';

/** When clerks share a sale, each gets only her part of these figures, as in the rankings. */
const sums = ({ amount, bills, items }: Figures) => ({ sale_sum: amount, sale_bill: bills, sale_num: items });

const salesOfClerk = (ask: Ask) => salesOfStores(ask.db, [storeOfSales(ask)], askedClerk(ask).id);

service(`${path}.QueryClerkSaleDataService`, { form: 'invoke', keys }, (ask) => {
  const sold = salesOfClerk(ask).figures(ask.period);
  return {
    ...sums(sold),
    ldl: sold.itemsPerBill,
    kdj: sold.avgBill,
    jdj: sold.avgItem,
    discount: sold.avgRate,
  };
});

/** The number of members whom the clerk has contacted in the period. */
service(`${path}.QueryClerkVipDataService`, { form: 'invoke', keys: `${keys} depot_ids?` }, (ask) => {
  const clerk = askedClerk(ask);
  const records = ask.db.careRecords.filter(({ clerkId, done, doneAt }) => clerkId === clerk.id && done && ask.during(doneAt));
  return { vip_count: new Set(records.map(({ memberId }) => memberId)).size };
});

service(`${path}.QueryClerkMonthSaleService`, { form: 'invoke', keys }, (ask) => weekRows(ask, salesOfClerk(ask)));

/** The clerk's own data, and all her sales in the store. */
service(`${path}.QueryClerkIntroduceService`, { form: 'invoke', keys: 'clerk_id department_id' }, (ask) => {
  const clerk = askedClerk(ask);
  const sold = figures(salesOfClerk(ask).bills, clerk.id);
  const days = (Date.parse(day()) - Date.parse(clerk.hiredOn)) / 86_400_000;
  return [
    {
      name: clerk.name,
      department_name: byId(ask.db.stores, clerk.storeId)?.name ?? '',
      user_hire_date: clerk.hiredOn && `${clerk.hiredOn} 00:00:00`,
      work_date: clerk.hiredOn ? days : '',
      ...sums(sold),
      user_mobile: clerk.mobile,
    },
  ];
});
