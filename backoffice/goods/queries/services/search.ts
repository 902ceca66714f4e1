/*
 * Finds goods by text and criteria and answers with suggestions, prices or a store's stock. Apart
 * from the suggestions, all services start from findSkus, so they judge single SKUs even where the
 * answer shows style colours. The two stock services go through carriedSkus, which narrows the
 * hits to one store. Hits are then folded into style colours where needed, sorted and shaped.
 */
import { pageOf } from '../../../server/paging';
import { byId, groupBy } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { skuRow, styleColorRow } from '../../rows';
import { stockOf } from '../../shelves';
import type { Sku } from '../../tables/goods';
import { traitFilter } from '../../traits';
import { storeOf, styleOf, sum } from '../book';

/**
 * Maps the request's keys to traits. The list of optional keys below is built from the same
 * object, so a new entry here extends both the filter and what the services accept.
 */
const traitKeys = {
  brand_id: 'brand',
  style_year: 'year',
  style_month_code: 'season',
  sex: 'sex',
  category: 'category',
  sort: 'sort',
  style_kind_code: 'kind',
  style_class_code: 'styleClass',
  style_subclass_code: 'subClass',
} as const;

/** When a page couldn't load its criteria, it sends none of these keys. */
const criteria = [...Object.keys(traitKeys), 'color_id', 'size_id'].map((key) => `${key}?`).join(' ');

/** The SKUs that fit the search text and the criteria. */
function findSkus(ask: Ask): Sku[] {
  // An SKU has to pass everything: colour, size, text and traits. An empty colour or size list
  // doesn't restrict. Traits belong to the style, which is why each SKU's style is fetched first.
  const fits = traitFilter(ask, traitKeys);
  const [colorIds, sizeIds] = [ask.list('color_id'), ask.list('size_id')];
  return ask.db.skus.filter((sku) => {
    const style = styleOf(ask.db, sku);
    return (
      (!colorIds.length || colorIds.includes(sku.colorId)) &&
      (!sizeIds.length || sizeIds.includes(sku.sizeId)) &&
      ask.matches(sku.id, sku.styleColorId, sku.barcode, style.name) &&
      fits(style)
    );
  });
}

/** The found SKUs that the store carries. */
function carriedSkus(ask: Ask): Sku[] {
  const { id: storeId } = storeOf(ask);
  // Having a stock record in the store is what counts, not its quantity. A sold-out SKU with a
  // record is still found and shows up with 0 pieces.
  const carried = new Set(ask.db.stock.flatMap((stock) => (stock.storeId === storeId ? stock.skuId : [])));
  return findSkus(ask).filter(({ id }) => carried.has(id));
}

service(
  'mira-service-mobile/api/mobile/goodsearch/query',
  { form: 'microservice', keys: 'brandId? keyword number type' },
  (ask) => {
    const fits = traitFilter(ask, { brandId: 'brand' });
    const found = ask.db.styleColors
      .filter((styleColor) => fits(styleOf(ask.db, styleColor)))
      .map((styleColor) => ({ STYCOLVER_ID: styleColor.id, STYLE_NAME: styleOf(ask.db, styleColor).name }));
    const field = ask.text('type') === 'name' ? 'STYLE_NAME' : 'STYCOLVER_ID';
    // The map keeps one row per value of the field. If three colours share a style name, a search
    // by name suggests it once, at the place of the first and with the code of the last.
    const once = new Map(found.filter((row) => ask.matches(row[field])).map((row) => [row[field], row]));
    // Cut after the duplicates are gone, so the number counts different suggestions.
    return [...once.values()].slice(0, ask.number('number'));
  },
);

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StyleColorPrice',
  { form: 'invoke', keys: `pageindex pagesize depot_code filter_str order_by ${criteria}`, search: 'filter_str' },
  (ask) => {
    // One fitting SKU is enough to bring in its style colour, and the set keeps several fitting
    // sizes from listing it repeatedly.
    const ids = new Set(findSkus(ask).map(({ styleColorId }) => styleColorId));
    // 1 sorts from dear to cheap, 2 from cheap to dear. Otherwise the factor 0 makes all prices
    // equal, and the stable sort keeps the table's order.
    const direction = { 1: -1, 2: 1 }[ask.number('order_by')] ?? 0;
    const found = ask.db.styleColors.filter(({ id }) => ids.has(id)).sort((a, b) => (a.tagPrice - b.tagPrice) * direction);
    return pageOf(ask, found, (styleColor) => inCapitals(styleColorRow(ask.db, styleColor, ask.user)), 0);
  },
);

service(
  'com.kelo.app.service.stock.QueryDepotStocksService',
  { form: 'invoke', keys: `${criteria} pageindex pagesize department_id order_by cherkName query_type`, search: 'cherkName' },
  (ask) => {
    const { db, user } = ask;
    const isBySku = ask.text('query_type') === '1';
    const direction = ask.text('order_by') === '0' ? 1 : -1;
    // Query type 1 puts each SKU in a group of its own, others gather the SKUs of a style colour.
    // Just the found SKUs are summed: with one size asked for, the style colour shows the stock of
    // that size alone.
    const found = [...groupBy(carriedSkus(ask), (sku) => (isBySku ? sku.id : sku.styleColorId)).values()]
      .map((skus) => {
        const stocks = skus.map(({ id }) => stockOf(db, storeOf(ask).id, id));
        // A group exists only if an SKU fell into it, so skus[0] is there. It stands for the whole
        // group when the row is built.
        return { sku: skus[0], held: sum(stocks, ({ onHand }) => onHand), quota: sum(stocks, ({ quota }) => quota) };
      })
      .sort((a, b) => (a.held - b.held) * direction);
    return pageOf(ask, found, ({ sku, held, quota }) =>
      inCapitals({
        ...(isBySku ? skuRow(db, sku, user) : styleColorRow(db, byId(db.styleColors, sku.styleColorId)!, user)),
        stock_num: held,
        stock_quota_num: quota,
        add_pos: held > 0 ? 0 : 1,
      }),
    );
  },
);

service(
  'com.kelo.app.service.stock.QueryDepotStocksNumsService',
  { form: 'invoke', keys: `${criteria} cherkName department_id`, search: 'cherkName' },
  (ask) => {
    // SKU_NUM counts the carried SKUs, including those with nothing on hand, while STOCK_NUM adds
    // up their pieces.
    const skus = carriedSkus(ask);
    return { STOCK_NUM: sum(skus, ({ id }) => stockOf(ask.db, storeOf(ask).id, id).onHand), SKU_NUM: skus.length };
  },
);
