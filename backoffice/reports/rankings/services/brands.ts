/*
 * Adds up the lines of a store's settled bills in the asked period by brand, then answers the
 * sorted sums with each brand's part of the total. A line reaches its brand through its SKU and
 * style.
 */
import { byId } from '../../../server/lookup';
import { service } from '../../../server/service';
import { storeOfSales } from '../../access';
import { costOf, percentOf } from '../../figures';

/** A store's sales of each brand, in units of ten thousand yuan. The last row has the sums. */
service(
  'mira-service-mobile/api/mobile/brandsale/query/brand/sale',
  { form: 'microservice', keys: 'begDate endDate orderType departmentId' },
  (ask) => {
    const { db } = ask;
    const store = storeOfSales(ask);
    const sums = new Map<string, number>();
    for (const bill of db.bills) {
      if (bill.storeId !== store.id || bill.state !== 'settled' || !ask.during(bill.soldAt)) continue;
      for (const line of bill.lines) {
        const { brandId } = byId(db.styles, byId(db.skus, line.skuId)!.styleId)!;
        // Gifts don't count, so a brand that was only given away gets no row.
        if (!line.isGift) sums.set(brandId, (sums.get(brandId) ?? 0) + costOf(line));
      }
    }
    const total = [...sums.values()].reduce((all, sum) => all + sum, 0);
    // "0" puts the smallest sum first, any other value the largest.
    const direction = ask.text('orderType') === '0' ? 1 : -1;
    const row = (BRAND_ID: string, BRAND_NAME: string, sum: number) => ({
      BRAND_ID,
      BRAND_NAME,
      SSUM: sum / 10_000,
      RATE: percentOf(sum, total),
    });
    const brands = [...sums].sort(([, a], [, b]) => (a - b) * direction);
    // The total joins after the sorting, so it stays last in both directions.
    return [...brands.map(([id, sum]) => row(id, byId(db.brands, id)!.name, sum)), row('', '合计', total)];
  },
);
