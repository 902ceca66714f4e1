/*
 * Registers the services with which the phone creates a stock-take, edits its head and its counts,
 * and reads them back. Creation comes first, as the other calls name the stock-take by its id.
 * Edits go through `openStocktake`, which refuses them once the differences are confirmed, while
 * reading works in every state. A change to the counts marks the stock-take as outdated, so it has
 * to be compared again before it can be confirmed.
 */
import { findGoods } from '../../../goods/shelves';
import { skuRow } from '../../../goods/rows';
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { skuAsked, skusOfVersion } from '../../shared/matrix';
import { countOf, openStocktake, setCount, stocktakeOf } from '../counting';
import { piecesOf, stateCodes, stocktakeRow, styleRows } from '../rows';
import { newStocktake } from '../tables/stocktakes';

service(
  'B559',
  {
    form: 'invokeOld',
    keys: [
      'DEPOT_ID P0670_ID=0 BILL_SETDATE BILL_TYPE',
      'DEPOT_ID P0670_ID BILL_ID BILL_SETDATE BILL_STYLE_SORT BILL_REMARK BILL_TYPE',
    ],
  },
  (ask) => {
    const { db, user, store, text } = ask;
    const date = text('BILL_SETDATE');
    // Dates of this fixed form sort correctly as text, so the form is tested before the
    // comparison. Today is still accepted.
    if (!/^\d{4}-\d\d-\d\d$/.test(date) || date > day()) throw new Refusal('盘点日期不正确');
    if (!['0', '1'].includes(text('BILL_TYPE'))) throw new Refusal('请选择盘点类型');
    // `stocktakeRow` turns this back the same way: 0 for a full count, 1 for a partial one.
    const isFull = text('BILL_TYPE') === '0';
    // An id of 0 asks for a new stock-take. Category and remark aren't read then; they come with a
    // later call that has the real id.
    if (text('P0670_ID') === '0') {
      if (!store) throw new Refusal('店铺不存在');
      const created = { ...newStocktake(db.newId(), store.id, date, user.id, now()), isFull };
      db.stocktakes.push(created);
      // Despite the field's name this is the id, which later calls send as `P0670_ID`. The bill's
      // code is returned by `stocktakeRow` as `BILL_ID`.
      return { V_BILL_NO: created.id };
    }
    const stocktake = openStocktake(ask);
    const category = text('BILL_STYLE_SORT');
    if (!db.goodsCategories.some(({ code }) => code === category)) throw new Refusal('请选择货品分类');
    // A full count leads to other differences than a partial one, so the differences have to be worked out again.
    const isOutdated = stocktake.isOutdated || stocktake.isFull !== isFull;
    // Nothing is assigned before all checks have passed, so a refused call leaves the head as it
    // was.
    Object.assign(stocktake, { date, isFull, isOutdated, category, remark: text('BILL_REMARK') });
  },
);

service('B560', { form: 'invokeOld', keys: 'DEPOT_ID P0670_ID' }, (ask) => stocktakeRow(ask.db, stocktakeOf(ask)));

service('keloBrelService.clothing.QueryStockCheckBillStateService', { form: 'invoke', keys: 'p0670_id' }, (ask) =>
  String(stateCodes[stocktakeOf(ask).state]),
);

const lines = 'pageindex pagesize=10 depot_id p0670_id query_search';

service('keloBrelService.clothing.QueryClothingCheckStockListService', { form: 'invoke', keys: lines }, (ask) => {
  const stocktake = stocktakeOf(ask);
  // The total is taken from all counts, before `styleRows` filters by the search, so each row
  // carries the total of the whole stock-take.
  const total_bill_nums = piecesOf(stocktake);
  return ask.page(styleRows(ask, stocktake).map((row) => ({ ...row, total_bill_nums })));
});

// The phone has separate services for open bills and for past ones, but the lines are the same.
for (const name of ['QueryStockCheckService', 'QueryStockCheckHistoryService']) {
  service(`keloBrelService.service.${name}`, { form: 'invoke', keys: lines }, (ask) =>
    ask.page(styleRows(ask, stocktakeOf(ask))),
  );
}

service('B6JM', { form: 'invokeOld', keys: 'DEPOT_ID P0670_ID' }, (ask) => stocktakeRow(ask.db, stocktakeOf(ask)));

const ofVersion = 'style_id P0670_ID STYLEVER_ID';

service('B576', { form: 'invokeOld', keys: ofVersion }, (ask) => {
  const stocktake = stocktakeOf(ask);
  const skus = skusOfVersion(ask.db, ask.text('style_id'), ask.text('STYLEVER_ID'));
  // Colours come from the version's SKUs, not from the counts, so a colour that wasn't counted
  // appears with 0.
  return [...new Set(skus.map(({ colorId }) => colorId))].map((colorId) => ({
    COLOR_ID: colorId,
    COLOR_NAME: `[${colorId}]${byId(ask.db.colors, colorId)!.name}`,
    NUMS: skus.filter((sku) => sku.colorId === colorId).reduce((sum, { id }) => sum + countOf(stocktake, id), 0),
  }));
});

service('keloBrelService.service.clothing.QueryStockCheckStyleDetailService', { form: 'invoke', keys: ofVersion }, (ask) => {
  const stocktake = stocktakeOf(ask);
  const skus = skusOfVersion(ask.db, ask.text('style_id'), ask.text('STYLEVER_ID'));
  // There is a row for each SKU, and the colour's total is repeated on each of its sizes. Counts
  // of 2 and 3 in one colour give two rows with `nums` 5, and `size_nums` 2 and 3.
  return skus.map(({ id, colorId, sizeId }) => ({
    color_id: colorId,
    nums: skus.filter((sku) => sku.colorId === colorId).reduce((sum, sku) => sum + countOf(stocktake, sku.id), 0),
    size_id: sizeId,
    size_name: byId(ask.db.sizes, sizeId)!.name,
    size_nums: countOf(stocktake, id),
  }));
});

// The number replaces the earlier count instead of being added to it. An unknown SKU, or a number
// that isn't a whole one, is left to `setCount` to refuse.
service('B585', { form: 'invokeOld', keys: 'COLOR_ID DEPOT_ID NUMS P0670_ID SIZE_ID STYLEVER_ID STYLE_ID' }, (ask) =>
  setCount(ask.db, openStocktake(ask), skuAsked(ask)?.id ?? '', Number(ask.text('NUMS'))),
);

service('B584', { form: 'invokeOld', keys: 'p0670_id op_type=0 depot_id clothing_id num iscom=0' }, (ask) => {
  const { db, user, text } = ask;
  const stocktake = openStocktake(ask);
  const sku = findGoods(db, text('clothing_id'))?.sku;
  if (!sku) throw new Refusal(`没有找到条码【${text('clothing_id')}】`);
  const pieces = Number(text('num'));
  // Here the number is added to the count, and a negative one takes pieces out. With 5 counted, -2
  // leaves 3, while -6 would leave -1 and is refused. Text that isn't a number gives NaN, which
  // passes the next test but is refused by `setCount`.
  const left = countOf(stocktake, sku.id) + pieces;
  if (left < 0) throw new Refusal('取出数量不能大于已盘数量');
  setCount(db, stocktake, sku.id, left);
  const { clothing_id, style_name, color_name, size_name } = skuRow(db, sku, user);
  // `NUM` repeats the pieces of this call, not the new count.
  return [{ NUM: pieces, CLOTHING_ID: clothing_id, STYLE_NAME: style_name, COLOR_NAME: color_name, SIZE_NAME: size_name }];
});

service('B610', { form: 'invokeOld', keys: 'p0670_id clothing_id style_id stylever_id depot_id' }, (ask) => {
  const stocktake = openStocktake(ask);
  const skus = new Set(skusOfVersion(ask.db, ask.text('style_id'), ask.text('stylever_id')).map(({ id }) => id));
  const left = stocktake.counts.filter(({ skuId }) => !skus.has(skuId));
  // Equal lengths mean that nothing was removed. An entry with quantity 0 still counts as being on
  // the bill.
  if (left.length === stocktake.counts.length) throw new Refusal('盘点单中没有该款式');
  // This bypasses `setCount`, so the mark that the differences are outdated has to be set here.
  Object.assign(stocktake, { counts: left, isOutdated: true });
});
