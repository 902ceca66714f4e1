import { tables, type Database } from '../../server/database';
import { dayText } from '../../server/days';
import { credited, round } from '../../reports/figures';
import { sellersIn } from '../../reports/sellers';
import { random } from '../../server/random';

/** The sales target of a store or of one of its clerks for a day, in yuan. */
export interface Target {
  storeId: string;
  /** Empty: the store as a whole. */
  clerkId: string;
  day: string;
  amount: number;
}

declare module '../../server/database' {
  interface Database {
    targets: Target[];
  }
}

/** The target and the sales of a store, or of one of its clerks, from the first to the last of these days. */
export function completion(db: Database, storeId: string, clerkId: string, begin: string, end: string) {
  const isMeant = (day: string) => day >= begin && day <= end;
  let [target, sold] = [0, 0];
  for (const row of db.targets) if (row.storeId === storeId && row.clerkId === clerkId && isMeant(row.day)) target += row.amount;
  for (const bill of db.bills) if (bill.storeId === storeId && isMeant(bill.soldAt.slice(0, 10))) sold += credited(bill, clerkId);
  return { target: round(target), sold: round(sold), percent: target ? round((sold * 100) / target) : 0 };
}

tables({
  /** Targets from January of last year to the end of next month. They lie a little above the real sales of each month. */
  targets(db) {
    const chance = random('targets');
    const sold = new Map<string, number>();
    for (const bill of db.bills) {
      const key = `${bill.storeId} ${bill.soldAt.slice(0, 7)}`;
      sold.set(key, (sold.get(key) ?? 0) + credited(bill));
    }

    const rows: Target[] = [];
    const today = new Date();
    for (const store of db.stores.filter(({ kind }) => kind === 'store')) {
      const clerks = sellersIn(db, store.id);
      let usual = 0;
      for (let month = 0; month < Math.max(24, today.getMonth() + 14); month++) {
        const first = new Date(today.getFullYear() - 1, month, 1);
        const days = new Date(first.getFullYear(), first.getMonth() + 1, 0).getDate();
        const elapsed = Math.min(days, Math.floor((today.getTime() - first.getTime()) / 86400000));
        // For a month that has just begun, or is still to come, the sales of the month before decide.
        if (elapsed > 9) usual = (sold.get(`${store.id} ${dayText(first).slice(0, 7)}`) ?? 0) / elapsed;
        const planned = usual * (0.95 + chance.next() * 0.25);
        for (let day = 1; day <= days; day++) {
          const date = new Date(first.getFullYear(), first.getMonth(), day);
          const each = Math.round((planned * (date.getDay() % 6 ? 0.85 : 1.375)) / clerks.length / 50) * 50;
          const text = dayText(date);
          rows.push({ storeId: store.id, clerkId: '', day: text, amount: each * clerks.length });
          for (const clerk of clerks) rows.push({ storeId: store.id, clerkId: clerk.id, day: text, amount: each });
        }
      }
    }
    return rows;
  },
});
