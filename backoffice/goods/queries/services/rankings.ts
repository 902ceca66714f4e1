/*
 * Ranks the style colours that a group of stores has sold in a period. Each ranking first picks
 * the stores, from the own one up to a wider area, and then lets ranking sum and sort their sales.
 * Search, discount and speed filters work on that sorted list, and rankedRow shapes what is left.
 * The order of ranking therefore has to survive until the page is cut.
 */
import { pageOf } from '../../../server/paging';
import { type Ask, service, type Takes } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import type { Store } from '../../../stores/tables/places';
import { styleColorRow } from '../../rows';
import { billsOf, heldIn, isSought, ratio, soldBy, storeOf, storesAround } from '../book';

service('keloBrelService.depotsale.QueryCityDownService', { form: 'invoke', keys: 'depot_id' }, ({ db, store }) => ({
  area_name: db.cities.find(({ code }) => code === store?.cityCode)?.name ?? '',
  belong_name: db.regions.find(({ code }) => code === store?.regionCode)?.name ?? '',
}));

/** What these stores have sold in the period, the best-selling first. */
function ranking(ask: Ask, stores: Store[]) {
  // Style colours without sales in the period drop out. With equal pieces the higher amount goes
  // first.
  const sold = soldBy(ask.db, billsOf(ask.db, stores, ask.during));
  return ask.db.styleColors
    .map((styleColor) => ({ styleColor, ...sold(styleColor.id) }))
    .filter(({ pieces }) => pieces > 0)
    .sort((a, b) => b.pieces - a.pieces || b.amount - a.amount);
}

type Ranked = ReturnType<typeof ranking>[number];

/**
 * The caller supplies rid, a position counted from 0, because just the caller knows which list it
 * refers to.
 */
const rankedRow = ({ db, user }: Ask, { styleColor, pieces, amount, tagAmount }: Ranked, rid: number) =>
  inCapitals({
    ...styleColorRow(db, styleColor, user),
    rid,
    bill_nums: pieces,
    bill_fsums: amount,
    avg_rate: ratio(amount, tagAmount),
    avg_sums: ratio(amount, pieces),
  });

/**
 * The third entry is the store field that type 3 stands for. The first service has none, so type 3
 * gives undefined there, like an unlisted type.
 */
const rankings: [name: string, takes: Takes, widest?: 'regionCode'][] = [
  [
    'com.kelo.app.service.depotsale.QuerySaleService',
    { form: 'invoke', keys: 'pageindex pagesize depot_id order type date1 date2 search_key' },
  ],
  [
    'mira-service-mobile/api/mobile/goods/power/sale',
    { form: 'microservice', keys: 'pageIndex pageSize depotId order type begDate endDate searchKey' },
    'regionCode',
  ],
];

for (const [name, takes, widest] of rankings) {
  service(name, takes, (ask) => {
    const shared = ({ 1: 'id', 2: 'cityCode', 3: widest } as const)[ask.number('type')];
    const all = ranking(ask, storesAround(ask.db, storeOf(ask), shared));
    // The filter creates a new array, so the reverse below leaves the order of all intact. rid is
    // looked up in all: the third best keeps rid 2 even if it is the only hit or the order is
    // turned round.
    const found = all.filter(({ styleColor }) => isSought(ask, styleColor));
    return pageOf(ask, ask.text('order') === '0' ? found.reverse() : found, (one) => rankedRow(ask, one, all.indexOf(one)));
  });
}

/** The best-selling fifth of the goods within the asked discounts sells fast, the rest sells normally. */
service(
  'com.kelo.app.service.market.QueryGoodMarketService',
  {
    form: 'invoke',
    keys: 'pageindex pagesize depot_id depot_type sale_type hideDateCustom discount_beg discount_end date_beg date_end discount_text? date_text?',
  },
  (ask) => {
    const shared = ({ 0: 'id', 1: 'cityCode', 3: 'regionCode' } as const)[ask.number('depot_type')];
    const stores = storesAround(ask.db, storeOf(ask), shared);
    // Without discount_end the upper limit is 1, the full tag price. The text is tested, not the
    // number, so that a sent 0 counts as a limit. Both limits are inclusive.
    const [lowest, highest] = [ask.number('discount_beg'), ask.text('discount_end') ? ask.number('discount_end') : 1];
    const all = ranking(ask, stores).filter(({ amount, tagAmount }) => {
      const rate = ratio(amount, tagAmount);
      return rate >= lowest && rate <= highest;
    });
    // Rounded up, so 11 goods split into 3 fast and 8 normal ones, and a single one counts as
    // fast.
    const fast = Math.ceil(all.length / 5);
    const found = ask.text('sale_type') === '1' ? all.slice(fast) : all.slice(0, fast);
    const held = heldIn(ask.db, stores);
    // Here rid is the position within the chosen part, so the normal sellers start at 0 again.
    return pageOf(ask, found, (one) => ({
      ...rankedRow(ask, one, found.indexOf(one)),
      STOCK_NUM: held.get(one.styleColor.id) ?? 0,
    }));
  },
);
