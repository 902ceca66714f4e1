/*
 * Shows where a SKU can be found near a store, for three callers that want the answer in different
 * shapes. `stockNearby` does the shared work: it picks the places, reads their stock and sorts by
 * free pieces. The services differ in how they name the SKU and in how they add totals.
 */
import { pageOf } from '../../../server/paging';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { skuRow } from '../../rows';
import { inCitiesOf, stockOf, storesAsked, warehousesOf } from '../../shelves';
import { skusOf, sum } from '../book';

/**
 * Where a SKU is in stock near the store, the most first: in the city's stores or, with `type` 10, in its region's warehouses.
 */
function stockNearby(ask: Ask, skuId: string) {
  // These stores decide which cities or regions count as near, so without one there is nothing to
  // search from.
  const own = storesAsked(ask);
  if (!own.length) throw new Refusal('店铺不存在');
  const places = ask.text('type') === '10' ? warehousesOf(ask.db, ...own) : inCitiesOf(ask.db, ...own);
  return places
    .filter(({ name, code }) => ask.matches(name, code))
    .map((store) => {
      // Places with no pieces keep their row; a caller that doesn't want them has to filter.
      const { free, onHand, inTransit } = stockOf(ask.db, store.id, skuId);
      return { ...storeRow(ask.db, store), ava_nums: free, nums: onHand, getway_nums: inTransit };
    })
    .sort((a, b) => b.ava_nums - a.ava_nums);
}

service('keloBrelService.clothing.QueryClothingAreaStockTitleDataService', { form: 'invoke', keys: 'clothing_id' }, (ask) => {
  const sku = byId(ask.db.skus, ask.text('clothing_id'));
  if (!sku) throw new Refusal('没有找到该商品');
  return skuRow(ask.db, sku, ask.user);
});

service(
  'keloBrelService.clothing.QueryClothingAreaStockService',
  { form: 'invoke', keys: 'pageindex pagesize depot_id clothing_id query_search type' },
  (ask) => {
    const rows = stockNearby(ask, ask.text('clothing_id'));
    // Summed before paging and repeated on every row, so each page shows the totals of the whole
    // result.
    const totals = {
      DEPOT_AVA_STOCK_TOTAL: sum(rows, (row) => row.ava_nums),
      DEPOT_NOW_STOCK_TOTAL: sum(rows, (row) => row.nums),
    };
    return pageOf(ask, rows, (row) => ({ ...row, ...totals }));
  },
);

service(
  'mira-service-mobile/api/mobile/stock/query/bing/nums',
  { form: 'microservice GET', keys: 'pageIndex? pagesize depot_id stycolver_id size_id query_str type' },
  (ask) => {
    // This caller names a style colour and a size instead of a SKU. If no SKU has both, the answer
    // is an empty list and not a refusal.
    const sku = skusOf(ask.db, ask.text('stycolver_id')).find(({ sizeId }) => sizeId === ask.text('size_id'));
    const rows = sku ? stockNearby(ask, sku.id) : [];
    const total = {
      department_name: '合计',
      ava_nums: sum(rows, (row) => row.ava_nums),
      getway_nums: sum(rows, (row) => row.getway_nums),
    };
    // The total goes first, and is left out when there is nothing to add up.
    return { depot_details: rows.length ? [total, ...rows] : [] };
  },
);

// `type` is not among the keys here, so the search covers the city's stores. The filter looks at
// pieces on hand, though the order follows the free ones.
service('com.kelo.utils.stock.QueryAreaClothingStockDepotService', { form: 'invoke', keys: 'depot_id clothing_id' }, (ask) =>
  stockNearby(ask, ask.text('clothing_id')).filter(({ nums }) => nums > 0),
);
