// Competing brands, whose sales the managers hear of and tell in their daily reports.
import type { Database } from '../../server/database';

export const rivalBrands = (db: Database) => db.dictionary.filter(({ list }) => list === '1004 P0980 BRAND_ID');

/** What a brand has sold on this day, and in its month up to then, by the reports of one store. */
export function rivalSales(db: Database, storeId: string, brandId: string, date: string) {
  const told = db.storeReports
    .filter((report) => report.storeId === storeId && report.date.slice(0, 7) === date.slice(0, 7) && report.date <= date)
    .flatMap((report) =>
      report.rivals.filter((rival) => rival.brandId === brandId).map(({ amount }) => ({ amount, on: report.date })),
    );
  const sum = (rows: typeof told) => rows.reduce((all, { amount }) => all + amount, 0);
  return { day_sums: sum(told.filter(({ on }) => on === date)), mon_sums: sum(told) };
}
