/*
 * Takes a counted stock-take from comparison with the books to submission, and answers for its
 * differences and totals. The handlers find the stock-take through `counting`, which also does the
 * comparing, confirming and withdrawing. Here the stored comparisons are only turned into rows and
 * sums. The check at the end writes the user's acceptance of shortages on the stock-take itself,
 * so it outlasts the call that gave it.
 */
import { skuRow } from '../../../goods/rows';
import { stockOf } from '../../../goods/shelves';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { Refusal, service } from '../../../server/service';
import { checkStock } from '../../shared/checking';
import {
  compare,
  confirm,
  confirmedStocktake,
  difference,
  openStocktake,
  shortages,
  stocktakeOf,
  submit,
  withdraw,
} from '../counting';

const bill = 'depot_id p0670_id';

service('B626', { form: 'invokeOld', keys: bill }, (ask) => compare(ask.db, openStocktake(ask)));

service('B6YH', { form: 'invokeOld', keys: [`${bill} OP_TYPE`, `${bill} type=2 department_type=11 OP_TYPE`] }, (ask) => {
  const stocktake = stocktakeOf(ask);
  if (ask.text('OP_TYPE') === '1') confirm(ask, stocktake);
  else if (ask.text('OP_TYPE') === '2') withdraw(stocktake);
  else throw new Refusal('操作类型不正确');
});

service('B552', { form: 'invokeOld', keys: 'pageIndex pageSize=10 start end depot_id P0670_ID' }, (ask) => {
  const { comparisons, comparedAt } = stocktakeOf(ask);
  // `difference` is also the filter: a SKU whose result is 0 is falsy and gets no row.
  return pageOf(ask, comparisons.filter(difference), (one) => ({
    ...skuRow(ask.db, byId(ask.db.skus, one.skuId)!, ask.user),
    BILL_YNUMS: one.booked,
    STOCK_TRANSIT_NUM: one.inTransit,
    BILL_NUMS: one.counted,
    BILL_CNUMS: difference(one),
    BILL_CREATE_DATE: comparedAt,
  }));
});

service('keloBrelService.service.clothing.QueryTotalStockCheckDataService', { form: 'invoke', keys: 'p0670_id' }, (ask) => {
  const { comparisons } = stocktakeOf(ask);
  // Starts at 0, so a stock-take without comparisons gives zero totals. With 10 booked and 8
  // counted, the total difference below is -2.
  const sum = (field: 'booked' | 'inTransit' | 'counted') => comparisons.reduce((all, one) => all + one[field], 0);
  return {
    total_bill_ynums: sum('booked'),
    total_stock_transit_num: sum('inTransit'),
    total_bill_nums: sum('counted'),
    total_bill_cnums: sum('counted') - sum('booked'),
  };
});

checkStock({
  // Transfers register a check on the same `p0670_id` key, so the lookup goes by the stock-takes
  // table.
  concerns: ({ db, text }) => byId(db.stocktakes, text('p0670_id')),
  check(ask) {
    const stocktake = confirmedStocktake(ask);
    // `check_type` "1" says that the user has seen the shortages and accepts them. Then they don't stop the bill any more.
    if (ask.text('check_type') === '1') stocktake.acceptsShortage = true;
    if (stocktake.acceptsShortage) return;
    // `lock_num` is what the books hold beyond the free stock: 5 booked with 3 free gives 2.
    const short = shortages(ask.db, stocktake).map((one) => ({
      ...skuRow(ask.db, byId(ask.db.skus, one.skuId)!, ask.user),
      bill_id: stocktake.code,
      bill_nums: one.counted,
      stock_num: one.booked,
      lock_num: one.booked - stockOf(ask.db, stocktake.storeId, one.skuId).free,
    }));
    // The rows travel with the refusal, so the caller learns which goods are short.
    if (short.length) throw new Refusal('有商品盘点后库存不足', short);
  },
});

service('B624', { form: 'invokeOld', keys: bill }, submit);

service('B611', { form: 'invokeOld', keys: `${bill} bill_remark` }, (ask) => {
  const stocktake = openStocktake(ask);
  // Compares the objects themselves, so exactly the stock-take found above goes.
  ask.db.stocktakes = ask.db.stocktakes.filter((one) => one !== stocktake);
});
