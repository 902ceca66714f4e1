import { managersOf } from '../../../stores/staff';
import { tables } from '../../../server/database';
import { day, now } from '../../../server/days';
import { groupBy } from '../../../server/lookup';
import { random } from '../../../server/random';
import { enteredIn } from '../../../store_ops/entries/counting';
import { rivalBrands } from '../rivals';

/** A store's report of one day. The sales figures aren't stored, they follow from the bills. */
export interface StoreReport {
  id: string;
  storeId: string;
  date: string;
  summary: string;
  createdBy: string;
  createdAt: string;
  /** How many customers came in, and how many tried something on. */
  entered: string;
  fittings: string;
  /** The store's rank among the stores of its floor. */
  ranking: string;
  /** What competing brands have sold that day, as far as the manager has heard. */
  rivals: { brandId: string; amount: number }[];
  /** Other stores see the report only when it is shared. */
  shared: boolean;
}

declare module '../../../server/database' {
  interface Database {
    storeReports: StoreReport[];
  }
}

const summaries = [
  '降温后大衣和羽绒服走得快，M码需要补货。明天重点邀约上周试穿过的会员。',
  '下午商场有活动，进店多但成交慢，晚班加强了连带推荐。',
  '老会员回店三位，搭配成套销售效果好。橱窗明天换新款。',
  '客流比昨天少，整理了陈列，给二十位会员发了新品图片。',
  '',
];

tables({
  storeReports(db) {
    const chance = random('store reports');
    const brands = rivalBrands(db);
    const keyOf = ({ storeId, at }: { storeId: string; at: string }) => `${storeId} ${at.slice(0, 10)}`;
    const [entries, fittings] = [groupBy(db.entries, keyOf), groupBy(db.fittings, keyOf)];
    const stores = db.stores.flatMap(({ id, kind }) => {
      const [manager] = kind === 'store' ? managersOf(db, id) : [];
      return manager ? [{ id, managerId: manager.id }] : [];
    });
    const reports: StoreReport[] = [];
    for (let ago = 0; ago <= 30; ago++) {
      for (const [at, { id: storeId, managerId }] of stores.entries()) {
        // Only a few stores have written today's report already, and the first store hasn't. Now and then a manager forgets a
        // day.
        if (ago ? ago > 1 && chance.chance(0.08) : at % 4 !== 1) continue;
        const date = day(-ago);
        const key = `${storeId} ${date}`;
        const first = chance.between(0, brands.length - 1);
        reports.push({
          id: String(470001 + reports.length),
          storeId,
          date,
          summary: chance.pick(summaries),
          createdBy: managerId,
          createdAt: ago ? `${date} 21:${chance.between(10, 59)}:00` : now(),
          entered: String(enteredIn(entries.get(key) ?? [])),
          fittings: String(fittings.get(key)?.length ?? 0),
          ranking: String(chance.between(1, 9)),
          rivals: Array.from({ length: chance.between(0, 3) }, (_, nth) => ({
            brandId: brands[(first + nth) % brands.length]!.code,
            amount: chance.between(30, 260) * 100,
          })),
          // The first store's manager forgot to share yesterday's report. Others forget now and then.
          shared: ago === 1 ? at > 0 : !ago || chance.chance(0.9),
        });
      }
    }
    return reports;
  },
});
