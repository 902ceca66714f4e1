/*
 * Answers the shop app's questions about goods: the options of a style, the card of a scanned
 * code, and figures for stock and sales. The handlers first narrow the call to a set of SKUs, then
 * add up stock rows through the helpers of `shelves` and sold quantities through `pieces`. The
 * wider figures repeat the same sum over more places, from one store to its city, region, company
 * or all stores. Stock is looked up per pair of store and SKU, and a pair without a row counts as
 * zero.
 */
import { day } from '../../server/days';
import type { Sku } from '../tables/goods';
import { byId } from '../../server/lookup';
import type { Bill } from '../../cashier/tables/selling';
import type { Store } from '../../stores/tables/places';
import { billsOf, skusOf, sum } from '../queries/book';
import { channelStock, findGoods, inCitiesOf, stockOf, storesAsked, warehousesOf } from '../shelves';
import { skuRow, styleColorRow } from '../rows';
import { type Ask, Refusal, service, type Takes } from '../../server/service';

for (const [name, takes] of Object.entries<Takes>({
  'keloBrelService.service_style.QueryStyleColorAndSizeByStyleIdService': { form: 'invoke', keys: 'style_id depot_id' },
  'com.kelo.app.service_style.QueryStyleColorAndSizeService': { form: 'invoke', keys: 'style_id stylever_id department_id?' },
})) {
  service(name, takes, ({ db, text }) => {
    // The style alone decides the answer. An unknown style leaves no SKUs, so all three lists come
    // back empty.
    const skus = db.skus.filter((sku) => sku.styleId === text('style_id'));
    // Filters the table by the ids that occur in the SKUs, so each row appears once and in table
    // order. Ten SKUs in two colours and five sizes give two colours and five sizes.
    const among = <Row extends { id: string }>(rows: Row[], id: (sku: Sku) => string) => {
      const ids = new Set(skus.map(id));
      return rows.filter((row) => ids.has(row.id));
    };
    return {
      stylever_List: among(db.versions, (sku) => sku.versionId).map(({ id, name }) => ({ stylever_id: id, stylever_name: name })),
      color_List: among(db.colors, (sku) => sku.colorId).map(({ id, name }) => ({ color_id: id, color_name: name })),
      size_List: among(db.sizes, (sku) => sku.sizeId).map(({ id, name }) => ({ size_id: id, size_name: name })),
    };
  });
}

for (const [name, takes] of Object.entries<Takes>({
  'keloBrelService.service.clothing.ClothingIdQueryProductInfoService': { form: 'invoke', keys: 'clothing_id' },
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_ClothingByBarcode': { form: 'invoke', keys: 'clothing_barcode' },
})) {
  service(name, takes, ({ db, user, text }) => {
    // The code may be a SKU id, a barcode, a style colour id or a style id; `findGoods` tries them
    // from the narrowest to the widest.
    const found = findGoods(db, text('clothing_id', 'clothing_barcode'));
    if (!found) throw new Refusal('没有找到该商品');
    const { sku, style } = found;
    // A bare style code leads to no style colour, so the first one of the style in table order
    // stands in. The `!` relies on every style having at least one.
    const styleColor = found.styleColor ?? db.styleColors.find(({ styleId }) => styleId === style.id)!;
    return sku ? skuRow(db, sku, user) : styleColorRow(db, styleColor, user);
  });
}

/** How many pieces of these SKUs the bills have sold. */
function pieces(bills: Bill[], skuIds: Set<string>): number {
  // This local total hides the imported `sum` inside the function.
  let sum = 0;
  for (const { state, lines } of bills) {
    // Bills in any other state don't count, so callers can pass bills without filtering them by
    // state first.
    if (state === 'settled') for (const line of lines) if (skuIds.has(line.skuId)) sum += line.quantity;
  }
  return sum;
}

for (const [name, takes] of Object.entries<Takes>({
  'com.kelo.app.service.stock.QueryStycolverStockService': { form: 'invoke', keys: 'depot_id stycolver_id begDate? endDate?' },
  'mira-service-mobile/api/mobile/goods/power/stock': { form: 'microservice', keys: 'depotId begDate endDate stycolverId' },
})) {
  service(name, takes, (ask) => {
    const { db, user } = ask;
    const stores = storesAsked(ask);
    // A user of type "2" who names no store gets an empty list from `storesAsked`, and so ends
    // here.
    if (!stores.length) throw new Refusal('店铺不存在');
    // Both helpers filter the store table once for all asked stores, so two asked stores in one
    // city don't count that city's stock twice.
    const [city, warehouses] = [inCitiesOf(db, ...stores), warehousesOf(db, ...stores)];
    const regionCodes = new Set(stores.map(({ regionCode }) => regionCode));
    // Bills are fetched once per area, before the loop over the SKUs, which then only counts lines
    // in them.
    const soldIn = (places: Store[]) => billsOf(db, places, ask.during);
    const soldHere = soldIn(stores);
    // The surrounding sales go by region code and take in places of every kind, whereas the
    // surrounding stock in `city` goes by city code and stores only.
    const soldAround = soldIn(db.stores.filter(({ regionCode }) => regionCodes.has(regionCode)));
    return skusOf(db, ask.text('stycolver_id')).map((sku) => {
      // `pieces` expects a set, so the one SKU of this row is wrapped in one.
      const only = new Set([sku.id]);
      const held = (places: Store[], field: 'free' | 'onHand' | 'inTransit') =>
        sum(places, ({ id }) => stockOf(db, id, sku.id)[field]);
      return {
        ...skuRow(db, sku, user),
        kp_stock: held(stores, 'free'),
        mq_stock: held(stores, 'onHand'),
        qqd_stock: channelStock(db, sku.id),
        sell_nums: pieces(soldHere, only),
        area_kp_stock: held(city, 'free'),
        dq_sell_nums: pieces(soldAround, only),
        bind_stock_nums: held(warehouses, 'free'),
        getway_nums: held(stores, 'inTransit'),
      };
    });
  });
}

service(
  'miraStockService.Depot.QueryStock.SKU',
  { form: 'invokeV3Java', keys: 'v1{ pageSize pageNumber filterFields{ depot_id } inFields{ clothing_idin } }' },
  ({ db, user, store, list }) => ({
    v1: list('clothing_idin').flatMap((id) => {
      // An id without a SKU yields an empty list, which `flatMap` drops, so the answer can be
      // shorter than the question.
      const sku = byId(db.skus, id);
      const stock = stockOf(db, store?.id ?? '', id);
      return sku ? [{ ...skuRow(db, sku, user), ava_nums: stock.free, nums: stock.onHand }] : [];
    }),
  }),
);

service(
  'miraStockService.Organ.QueryStock.SKU',
  {
    form: 'invokeV3Java',
    keys: 'v1{ pageSize pageNumber filterFields{ organ_id } inFields{ clothing_idin } }',
    whose: { organ_id: 'anybody: what all channels have is for all' },
  },
  ({ db, list }) => {
    // Here an unknown id keeps its row, with 0 pieces, because no store has stock of it.
    const rows = list('clothing_idin').map((id) => ({ CLOTHING_ID: id, nums: channelStock(db, id) }));
    // The summary adds up the rows: 3 and 5 pieces give 8, and an empty list gives 0.
    return { v1: rows, summary: { nums: rows.reduce((sum, row) => sum + row.nums, 0) } };
  },
);

/** The SKUs that a call asks for, by a SKU or by a style. */
const askedSkus = ({ db, text }: Ask) =>
  db.skus.filter((sku) => (text('clothing_id') ? sku.id === text('clothing_id') : sku.styleId === text('style_id')));

service(
  'MiraBrelService.clothing.QueryClothingStockByStyleOrClothingService',
  { form: 'invoke', keys: 'department_id style_id clothing_id' },
  (ask) => {
    const { db, store } = ask;
    // A `clothing_id` wins over a `style_id` and narrows the figures to one SKU; without it all
    // SKUs of the style count.
    const skus = askedSkus(ask);
    // Adds the pieces on hand for each pair of store and SKU: two stores with 4 pieces of each of
    // three SKUs give 24.
    const held = (stores: typeof db.stores) =>
      stores.reduce((sum, { id }) => sum + skus.reduce((all, sku) => all + stockOf(db, id, sku.id).onHand, 0), 0);
    // The scopes widen from the store to its company to all places. Warehouses stand in the same
    // table, so the two wider figures include theirs.
    return {
      DEPOT_STOCK: held(store ? [store] : []),
      DEALER_STOCK: held(db.stores.filter((other) => other.companyId === store?.companyId)),
      NATION_STOCK: held(db.stores),
    };
  },
);

service(
  'MiraBrelService.clothing.QueryClothingSaleByStyleAndClothingService',
  { form: 'invoke', keys: 'department_id style_id clothing_id' },
  (ask) => {
    const skuIds = new Set(askedSkus(ask).map(({ id }) => id));
    // Sales count for the one store of the call, whatever the period.
    const bills = ask.db.bills.filter((bill) => bill.storeId === ask.store?.id);
    // `soldAt` starts with the date as text, so its first 7 characters tell the month and its
    // first 10 the day. A sale of today is part of all three figures.
    return {
      all_sale_num: pieces(bills, skuIds),
      month_sale_num: pieces(
        bills.filter((bill) => bill.soldAt.slice(0, 7) === day().slice(0, 7)),
        skuIds,
      ),
      day_sale_num: pieces(
        bills.filter((bill) => bill.soldAt.slice(0, 10) === day()),
        skuIds,
      ),
    };
  },
);
