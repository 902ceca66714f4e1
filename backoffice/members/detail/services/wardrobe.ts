/*
 * Serves the member's wardrobe and the goods suggested to her, for several callers with their own
 * paths and paging. Both lists follow the same path: collect the goods, apply the class and season
 * filter, take a page, then build the rows. The side panel gets its options from the same goods
 * before that filter, so choosing one option doesn't make the others vanish.
 */
import type { Bill } from '../../../cashier/tables/selling';
import { skuRow } from '../../../goods/rows';
import type { Sku } from '../../../goods/tables/goods';
import { kept, round } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { ofTab } from '../keys';
import { billsOf, billsOfYears, memberOf } from '../member';
import { billsIn, styleOf } from '../spending';

const path = 'mira-service-mobile/api/mobile/vip/sub';
const filter = 'classCode? seasonCode?';
/**
 * The order matters: filterGroups sends the position plus one as the value, so 秋 is "3", and
 * fitsFilter compares that value with the seasonCode of the style.
 */
const seasons = ['春', '夏', '秋', '冬'];

type Goods = { skuId: string };

/**
 * A key that the call leaves empty sets no condition. Values within one key are alternatives, but
 * both keys have to fit.
 */
const fitsFilter = (ask: Ask) => (goods: Goods) =>
  (['classCode', 'seasonCode'] as const).every((key) => !ask.text(key) || ask.list(key).includes(styleOf(ask.db, goods)[key]));

/** The filters that the side panel offers for these goods. */
function filterGroups({ db }: Ask, goods: Goods[]) {
  // Only classes that occur among the goods are offered, in the order of db.styleClasses. The four
  // seasons are offered regardless.
  const codes = new Set(goods.map((one) => styleOf(db, one).classCode));
  const classes = db.styleClasses.filter(({ code }) => codes.has(code));
  return [
    { code: 'classCode', name: '品类', multi: '1', items: classes.map(({ code, name }) => ({ NAME: name, VALUE: code })) },
    { code: 'seasonCode', name: '季节', multi: '1', items: seasons.map((name, at) => ({ NAME: name, VALUE: `${at + 1}` })) },
  ];
}

/** The member's purchases, the latest first, with only the goods that she has kept, whenever the others were returned. */
const keptBills = (ask: Ask): Bill[] => kept(billsOf(ask));

/**
 * Each line is copied before soldAt is added, so the stored bill lines stay unchanged.
 */
const goodsOf = (bills: Bill[]) => bills.flatMap(({ soldAt, lines }) => lines.map((line) => ({ ...line, soldAt })));

function wardrobe(ask: Ask, bills: Bill[], firstPage?: 0) {
  // The filter has to run before paging; otherwise pages would come out short and total would
  // count goods that don't fit.
  const { data, total } = ask.page(goodsOf(bills).filter(fitsFilter(ask)), firstPage);
  return {
    data: data.map(({ skuId, soldAt, price, quantity }) => ({
      ...skuRow(ask.db, byId(ask.db.skus, skuId)!, ask.user),
      bill_create_date: soldAt.slice(0, 10),
      billsub_sprice: round(price),
      billsub_nums: quantity,
    })),
    total,
  };
}

service('keloBrelService.service.vip.VipWardrobeService', { form: 'invoke', keys: `${ofTab} vip_code vipId` }, (ask) =>
  wardrobe(ask, keptBills(ask)),
);

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipWardrobe', { form: 'invoke', keys: `${ofTab} vip_code` }, (ask) =>
  wardrobe(ask, keptBills(ask), 0),
);

// The bills are narrowed by billsOfYears and then by the year sent, as a prefix of soldAt. "-2"
// begins no date, so it has to be replaced before that match.
service(`${path}/wardrobe`, { form: 'microservice JSON', keys: `${ofTab} vipId year date? ${filter}` }, (ask) =>
  wardrobe(ask, billsIn(billsOfYears(ask, keptBills(ask)), ask.text('year') === '-2' ? '' : ask.text('year'))),
);

service(`${path}/wardrobe/filter`, { form: 'microservice', keys: 'vipId date' }, (ask) =>
  filterGroups(ask, goodsOf(billsOfYears(ask, keptBills(ask)))),
);

/** Goods from the member's store that fit her sex and aren't in the wardrobe yet, one size of each colour. */
function recommended(ask: Ask): Goods[] {
  const { db } = ask;
  const member = memberOf(ask);
  // Built from kept goods, so a style that she returned entirely can be suggested again. One kept
  // piece rules out all colours and sizes of its style.
  const owned = new Set(goodsOf(keptBills(ask)).map((line) => styleOf(db, line).id));
  const found = new Map<string, Sku>();
  for (const { storeId, free, skuId } of db.stock) {
    // These two checks need only the stock row, so most lookups of sku and style are spared for
    // other stores.
    if (storeId !== member.storeId || free <= 0) continue;
    const sku = byId(db.skus, skuId)!;
    const isForHer = !owned.has(sku.styleId) && styleOf(db, { skuId }).sexCode === member.sex;
    // The first size found in stock represents its colour. The map keeps insertion order, so
    // suggestions follow db.stock and pages stay consistent between calls while the stock is
    // unchanged.
    if (isForHer && !found.has(sku.styleColorId)) found.set(sku.styleColorId, sku);
  }
  return [...found.values()].map(({ id }) => ({ skuId: id }));
}

function recommendations(ask: Ask) {
  const { data, total } = ask.page(recommended(ask).filter(fitsFilter(ask)));
  return { data: data.map(({ skuId }) => skuRow(ask.db, byId(ask.db.skus, skuId)!, ask.user)), total };
}

service('com.kelo.app.service.vip.ChooseForVipDaoService', { form: 'invoke', keys: ofTab }, recommendations);
service(`${path}/choosed`, { form: 'microservice JSON', keys: `${ofTab} vipId ${filter}` }, recommendations);
service(`${path}/choosed/filter`, { form: 'microservice', keys: 'vipId' }, (ask) => filterGroups(ask, recommended(ask)));
