/*
 * Compares sales with targets for companies, stores or the clerks of one store. Each service turns
 * its records into units that carry their own sales, and `answer` does the same work for all of
 * them: figures first, then the total, the search, the sorting and the page. That order matters,
 * because the contribution must refer to the total of all units.
 */
import { byId, groupBy } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { storeOfSales } from '../../access';
import { percentOf } from '../../figures';
import { sellersOf } from '../../sellers';
import { salesOfStores } from '../scope';

const path = 'MiraBrelService.indicator_analysis';
const keys = `beg_date end_date pageIndex pageSize select_type order_column order_type user_id
  depot_check_name manage_typeId dealer_ids depot_ids clerk_ids? check_name`;

/**
 * One row to be: a company, a store or a clerk. The code serves the search and isn't part of the
 * answered row.
 */
interface Unit {
  id: string;
  name: string;
  code: string;
  sales: ReturnType<typeof salesOfStores>;
}

/** `contribution_rate` is a unit's part of all units' sales, including those that the search hides. */
function answer(ask: Ask, units: Unit[]) {
  const rows = units.map(({ id, name, code, sales }) => {
    const [sold, target] = [sales.figures(ask.period).amount, sales.target(ask.period)];
    return { code, row: { id, name, plan_sums: target, sale_sums: sold, finish_rate: percentOf(sold, target) } };
  });
  // Taken before the search. With sales of 300 and 100, a search that finds just the second unit
  // still gives it 25 percent.
  const total = rows.reduce((sum, { row }) => sum + row.sale_sums, 0);
  const found = rows
    .filter(({ row, code }) => ask.matches(row.name, code))
    .map(({ row }) => ({ ...row, contribution_rate: percentOf(row.sale_sums, total) }));
  return ask.page(
    ask.sorted(found, {
      1: ({ sale_sums }) => sale_sums,
      2: ({ finish_rate }) => finish_rate,
      3: ({ contribution_rate }) => contribution_rate,
    }),
  );
}

/** How far companies, or their stores, have reached their targets. Users of a store only see the store's own row. */
service(`${path}.QueryArchiveAnalysisService`, { form: 'invoke', keys, search: 'check_name' }, (ask) => {
  const { db, text, user } = ask;
  const stores = ask.stores();
  // Users of type "2" get store rows even if they ask for companies.
  if (text('select_type') === '2' || user.type === '2')
    return answer(
      ask,
      stores.map((store) => ({ ...store, sales: salesOfStores(db, [store]) })),
    );
  // A company's sales and targets are those of its stores that the user may ask for, not
  // necessarily of all its stores.
  const companies = [...groupBy(stores, ({ companyId }) => companyId)];
  return answer(
    ask,
    companies.map(([id, own]) => ({ ...byId(db.companies, id)!, sales: salesOfStores(db, own) })),
  );
});

service(
  `${path}.QueryClerkArchieveAnalysisService`,
  { form: 'invoke', keys: `${keys} department_id`, search: 'check_name' },
  (ask) => {
    const store = storeOfSales(ask);
    // Sellers without a sale in the period are listed too, as are users from elsewhere who are
    // credited with one of the store's bills.
    const sellers = sellersOf(ask.db, [store.id], salesOfStores(ask.db, [store]).sold(ask.period));
    // The user id also picks the targets: here those set for the clerk, while the rows of stores
    // use the targets without a clerk.
    return answer(
      ask,
      sellers.map((user) => ({ ...user, sales: salesOfStores(ask.db, [store], user.id) })),
    );
  },
);
