// Sales of competing brands, as the managers hear of them and enter them in their daily reports.
import type { Database } from '../../server/database';

export const rivalBrands = (db: Database) => db.dictionary.filter(({ list }) => list === '1004 P0980 BRAND_ID');

/** A competing brand's sales on a day, and in the month up to that day, by one store's reports. */
export function rivalSales(db: Database, storeId: string, brandId: string, date: string) {
  const told = db.storeReports
    .filter((report) => report.storeId === storeId && report.date.slice(0, 7) === date.slice(0, 7) && report.date <= date)
    .flatMap((report) =>
      report.rivals.filter((rival) => rival.brandId === brandId).map(({ amount }) => ({ amount, on: report.date })),
    );
  const sum = (rows: typeof told) => rows.reduce((all, { amount }) => all + amount, 0);
  return { day_sums: sum(told.filter(({ on }) => on === date)), mon_sums: sum(told) };
}
