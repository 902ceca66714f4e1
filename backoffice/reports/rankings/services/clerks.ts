import { clerkRole, type User } from '../../../clerks/tables/people';
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { credited } from '../../../tasks/tables/targets';
import { round } from '../../figures';

/** The stores among whose clerks a user is ranked: her own, those of its region, or all. */
function storesOf({ db, store, text }: Ask) {
  const isMeant = (other: typeof store) =>
    text('depotType') === '2' || (text('depotType') === '1' ? other?.regionCode === store?.regionCode : other?.id === store?.id);
  return new Set(db.stores.filter((other) => other.kind === 'store' && isMeant(other)).map(({ id }) => id));
}

/** A bill of several clerks counts for each with her share. */
function salesOf({ db, during }: Ask, storeIds: Set<string>) {
  const sales = new Map<string, { amount: number; pieces: number; bills: number }>();
  for (const bill of db.bills) {
    if (bill.state !== 'settled' || !storeIds.has(bill.storeId) || !during(bill.soldAt)) continue;
    const pieces = bill.lines.reduce((sum, { quantity }) => sum + quantity, 0);
    for (const { clerkId, percent } of bill.clerkShares) {
      const { amount, pieces: before, bills } = sales.get(clerkId) ?? { amount: 0, pieces: 0, bills: 0 };
      const share = percent / 100;
      sales.set(clerkId, { amount: amount + credited(bill, clerkId), pieces: before + pieces * share, bills: bills + share });
    }
  }
  return (id: string) => sales.get(id) ?? { amount: 0, pieces: 0, bills: 0 };
}

const isRanked = (user: User) => user.roleIds.includes(clerkRole) && user.enabled && !user.hasLeft;

function rowOf(db: Database, user: User, { amount, pieces, bills }: { amount: number; pieces: number; bills: number }) {
  return {
    USER_ID: user.id,
    USER_IMG: user.photo,
    USER_NAME: user.name,
    DEPARTMENT_NAME: byId(db.stores, user.storeId)!.name,
    BILL_FSUMS: round(amount),
    BILL_NUM: round(pieces),
    KDNUM: bills ? round(pieces / bills) : 0,
    KDJ: bills ? round(amount / bills) : 0,
  };
}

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
    const sales = salesOf(ask, storeIds);
    const columns = { bill_fsums: 'BILL_FSUMS', bill_num: 'BILL_NUM', kdnum: 'KDNUM', kdj: 'KDJ' } as const;
    const column = columns[text('orderColumn') as keyof typeof columns] ?? 'BILL_FSUMS';
    const direction = text('orderType') === '1' ? 1 : -1;
    const rows = db.users
      .filter((one) => isRanked(one) && storeIds.has(one.storeId))
      .map((one) => rowOf(db, one, sales(one.id)))
      .sort((a, b) => (a[column] - b[column]) * direction)
      .map((row, at) => ({ RANKID: at + 1, ...row }));
    const found = ask.page(rows.filter(({ USER_NAME }) => ask.matches(USER_NAME)));
    return { ...found, myself: rows.find(({ USER_ID }) => USER_ID === user.id) ?? '' };
  },
);
