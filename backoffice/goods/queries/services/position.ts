// Figures of one style colour in one store.
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import type { Store } from '../../../stores/tables/places';
import { skuRow } from '../../rows';
import { stockOf } from '../../shelves';
import { billsOf, ratio, sellThrough, skusOf, soldBy, storeOf, sum } from '../book';

const takes = { form: 'invoke', keys: 'depot_id stycolver_id' } as const;

/**
 * Gives one entry per SKU of the style colour, with the descriptive row, the stock and the sold
 * pieces side by side, since each service names these figures differently. No period is passed to
 * billsOf here.
 */
function sizesIn({ db, user, text }: Ask, store: Store) {
  const sold = soldBy(db, billsOf(db, [store]), 'id');
  return skusOf(db, text('stycolver_id')).map((sku) => {
    const stock = stockOf(db, store.id, sku.id);
    // ADD_POS is 1 for a size with nothing on hand, otherwise 0.
    return { row: { ...skuRow(db, sku, user), ADD_POS: stock.onHand > 0 ? 0 : 1 }, ...stock, sold: sold(sku.id).pieces };
  });
}

const held = (ask: Ask) => sum(sizesIn(ask, storeOf(ask)), ({ onHand }) => onHand);

/** What the store has sold of the style colour since a day. */
const soldSince = (ask: Ask, first = '') =>
  soldBy(
    ask.db,
    billsOf(ask.db, [storeOf(ask)], (time) => time >= first),
  )(ask.text('stycolver_id'));

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StockByStyleColor',
  { form: 'invoke', keys: 'stycolver_id depot_code' },
  (ask) => {
    // Despite its name, depot_code is looked up among the store ids.
    const store = byId(ask.db.stores, ask.text('depot_code'));
    if (!store) throw new Refusal('店铺不存在');
    return sizesIn(ask, store).map(({ row, onHand, sold }) => inCapitals({ ...row, depot_stock_num: onHand, sale_num: sold }));
  },
);

service('com.kelo.app.service.sale.QueryStyCoInfoService', takes, (ask) => ({
  clothing: sizesIn(ask, storeOf(ask)).map(({ row, onHand, sold, inTransit }) => ({
    ...row,
    stock_num: onHand,
    bill_num: sold,
    transit_num: inTransit,
  })),
}));

service('com.kelo.app.service.sale.QuerySalesInfoService', takes, (ask) => {
  // The pieces received aren't read from anywhere but worked out as sold plus on hand: 30 sold and
  // 12 left give in_nums 42. The week below starts at day(-6), which makes seven days including
  // today.
  const [all, stock] = [soldSince(ask), held(ask)];
  return {
    in_nums: all.pieces + stock,
    sales_nums: all.pieces,
    stock_nums: stock,
    week_sales_nums: soldSince(ask, day(-6)).pieces,
    avg_rate: ratio(all.amount, all.tagAmount),
    digestibility: sellThrough(all.pieces, stock),
  };
});

/** Sales and stock of the last fourteen days, the earliest first. A day's stock is today's stock plus all later sales. */
service('com.kelo.app.service.sale.QuerySaleAndStockService', takes, (ask) => {
  const stock = held(ask);
  // Entry 0 counts the sales since 13 days ago, entry 13 those since today, and entry 14 starts
  // tomorrow. This fifteenth value is needed so that today has a later sum to subtract.
  const since = Array.from({ length: 15 }, (_, at) => soldSince(ask, day(at - 13)).pieces);
  // After slice(1), later is the sum from the following day on, and since[at] the one from the day
  // itself. If the last three sums are 9, 4 and 0 with 20 in stock, yesterday shows 5 sold and a
  // stock of 24, today 4 sold and a stock of 20.
  return since.slice(1).map((later, at) => ({ sales_nums: since[at] - later, stock_nums: stock + later }));
});
