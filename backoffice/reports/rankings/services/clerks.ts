/*
 * Ranks the sellers of one or more stores by a chosen figure and answers a page of them together
 * with the asking user's own row. The asked scope gives the stores, these give the settled bills,
 * and both give the list of sellers. Ranks are set before the list is turned round, searched or
 * cut into pages, so none of these steps changes them.
 */
import type { User } from '../../../clerks/tables/people';
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { type Figures, figures } from '../../figures';
import { sellersOf } from '../../sellers';

/** The stores whose clerks are ranked together: the user's own store, all stores of its region, or all stores. */
function storesOf({ db, store, text }: Ask): string[] {
  // "2" means all stores and "1" those with the user's region code; any other value leaves the
  // user's own store.
  const isMeant = (other: typeof store) =>
    text('depotType') === '2' || (text('depotType') === '1' ? other?.regionCode === store?.regionCode : other?.id === store?.id);
  return db.stores.filter((other) => other.kind === 'store' && isMeant(other)).map(({ id }) => id);
}

const rowOf = (db: Database, user: User, sold: Figures) => ({
  USER_ID: user.id,
  USER_IMG: user.photo,
  USER_NAME: user.name,
  DEPARTMENT_NAME: byId(db.stores, user.storeId)?.name ?? '',
  BILL_FSUMS: sold.amount,
  BILL_NUM: sold.items,
  KDNUM: sold.itemsPerBill,
  KDJ: sold.avgBill,
});

service(
  'mira-service-mobile/api/mobile/clerksale/page/query/rank',
  {
    form: 'microservice',
    keys: 'pageIndex pageSize orderColumn orderType keyword depotType begDate endDate depotId',
    search: 'keyword',
  },
  (ask) => {
    const { db, user, text } = ask;
    const storeIds = storesOf(ask);
    const bills = db.bills.filter(
      ({ storeId, state, soldAt }) => state === 'settled' && ask.during(soldAt) && storeIds.includes(storeId),
    );
    const columns = { bill_fsums: 'BILL_FSUMS', bill_num: 'BILL_NUM', kdnum: 'KDNUM', kdj: 'KDJ' } as const;
    // An unknown or empty column falls back to the amount sold.
    const column = columns[text('orderColumn') as keyof typeof columns] ?? 'BILL_FSUMS';
    const rows = sellersOf(db, storeIds, bills)
      .map((one) => rowOf(db, one, figures(bills, one.id)))
      .sort((a, b) => b[column] - a[column])
      .map((row, at) => ({ RANKID: row[column] > 0 ? at + 1 : '-', ...row }));
    // The best clerk has rank 1 even if the list begins with the last one. Clerks without sales have no rank.
    if (text('orderType') === '1') rows.reverse();
    // The search comes after the ranking: a clerk found alone still shows rank 7 if she is
    // seventh.
    const found = ask.page(rows.filter(({ USER_NAME }) => ask.matches(USER_NAME)));
    // Looked up in the full list, so neither search nor page hides the user; it is empty text if
    // the user isn't among the sellers.
    return { ...found, myself: rows.find(({ USER_ID }) => USER_ID === user.id) ?? '' };
  },
);
