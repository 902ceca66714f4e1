/*
 * Compares what was sold with what is still held, for brands, sub classes, single style colours
 * and stores. Most services follow one path: goodsOf collects the style colours with their sales
 * and stock, the service groups or narrows them, and totalOf turns each group into the same set of
 * figures. That shared shape is what inOrder relies on for sorting. Only the fifteen-day history
 * reads the bills directly.
 */
import { pageOf } from '../../../server/paging';
import { day } from '../../../server/days';
import { byId, groupBy } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { styleColorRow } from '../../rows';
import type { StyleColor } from '../../tables/goods';
import { traitFilter, traits } from '../../traits';
import { billsOf, heldIn, ratio, sellThrough, soldBy, storeOf, storesAround, styleOf, sum } from '../book';

const scope = 'user_id brand_id checkName cityCodeArray depotIdArray filter_type depot_state beg_date? end_date?';
const filter = 'style_year_code style_month_code category sex sort';
const ofBrand = `${scope} date_type ${filter} styleClassSubList`;
const ofClass = `${scope} type style_subclass_code ${filter}`;
const ofStyleColor = `${scope} date_type stycolver_id`;

/** Whether a time lies in the period. Some calls send the kind of period as `date_type`, others as `type`. */
function periodOf(ask: Ask): (time: string) => boolean {
  // 1 starts today, 2 on this week's Monday, 3 with this month. (getDay() + 6) % 7 counts the days
  // since Monday: 0 on Monday, 2 on Wednesday, 6 on Sunday, where getDay() is 0. For the month the
  // bare year and month suffice, as every longer text that begins with them compares as greater.
  const first = { 1: day(), 2: day(-((new Date().getDay() + 6) % 7)), 3: day().slice(0, 7) }[ask.number('date_type', 'type')];
  // These kinds have a beginning but no end. Other values fall back to the period that the call
  // names itself.
  return first ? (time) => time >= first : ask.during;
}

/** The style colours that the stores carry or have sold, if they fit the call's filters. */
function goodsOf(ask: Ask, stores = ask.stores()) {
  const { db } = ask;
  const [sold, held] = [soldBy(db, billsOf(db, stores, periodOf(ask))), heldIn(db, stores)];
  // The sub class appears under two keys because the brand calls send it as styleClassSubList and
  // the class calls as style_subclass_code.
  const fits = traitFilter(ask, {
    brand_id: 'brand',
    style_year_code: 'year',
    style_month_code: 'season',
    category: 'category',
    sex: 'sex',
    sort: 'sort',
    styleClassSubList: 'subClass',
    style_subclass_code: 'subClass',
  });
  // A style colour that is held but unsold in the period stays, with 0 pieces, and so does one
  // that is sold out. Leaving out either kind would distort the sell-through of the totals.
  return db.styleColors
    .filter((styleColor) => (held.has(styleColor.id) || sold(styleColor.id).pieces) && fits(styleOf(db, styleColor)))
    .map((styleColor) => ({ styleColor, ...sold(styleColor.id), held: held.get(styleColor.id) ?? 0 }));
}

/**
 * The sell-through is worked out from the summed pieces, not as a mean of single rates, so big
 * sellers weigh more. Goods with 9 sold and 1 held, and 0 sold and 90 held, pass 9 and 91 to
 * sellThrough.
 */
function totalOf(goods: ReturnType<typeof goodsOf>) {
  const [pieces, held] = [sum(goods, (one) => one.pieces), sum(goods, (one) => one.held)];
  return {
    billsub_nums: pieces,
    billsub_ssum: sum(goods, ({ amount }) => amount),
    stock_num: held,
    digestibility: sellThrough(pieces, held),
  };
}

/**
 * The type parameter lets rows keep their additional fields, such as a class name or a style
 * colour, through the sorting.
 */
const inOrder = <T extends ReturnType<typeof totalOf>>(ask: Ask, rows: T[]) =>
  ask.sorted(rows, { 1: (row) => row.billsub_nums, 2: (row) => row.digestibility });

// Every code of the demo's goods counts as the edition's own, so `data_type` changes nothing.
service('com.kelo.service.digest.QueryStockService', { form: 'invoke', keys: `${ofBrand} data_type=1?` }, (ask) => ({
  stockList: [{ brand_img: byId(ask.db.brands, ask.text('brand_id'))?.logo, ...totalOf(goodsOf(ask)) }],
}));

service('com.kelo.service.digest.QueryStockDigestService', { form: 'invoke', keys: `${ofBrand} order_by order_type` }, (ask) => {
  // Takes any object with a style colour, so it serves both for grouping the goods and for naming
  // a group by its first member. Groups are never empty, so goods[0] exists.
  const classOf = ({ styleColor }: { styleColor: StyleColor }) => traits.subClass(ask.db, styleOf(ask.db, styleColor));
  const rows = [...groupBy(goodsOf(ask), (one) => classOf(one).code).values()].map((goods) => {
    const { code, name } = classOf(goods[0]);
    return { style_subclass_code: code, style_subclass: name, ...totalOf(goods) };
  });
  return { detailsList: inOrder(ask, rows) };
});

service('com.kelo.service.digest.QueryCategoryDigestibilityService', { form: 'invoke', keys: ofClass }, (ask) => {
  const { stock_num, billsub_nums, billsub_ssum, digestibility } = totalOf(goodsOf(ask));
  return { STOCK_NUM: stock_num, ALL_SNUMS: billsub_nums, XSUMS: billsub_ssum, DIGESTIBILITY: digestibility };
});

service(
  'com.kelo.service.digest.QueryCategoryDigestibilityBottomService',
  { form: 'invoke', keys: `pageIndex pageSize ${ofClass} order_by order_type` },
  (ask) => {
    // Wrapping each style colour in a list of one gives it the fields of a total, which inOrder
    // needs to sort it.
    const rows = goodsOf(ask).map((one) => ({ styleColor: one.styleColor, ...totalOf([one]) }));
    return pageOf(ask, inOrder(ask, rows), ({ styleColor, stock_num, billsub_nums, digestibility }) => ({
      ...styleColorRow(ask.db, styleColor, ask.user),
      STOCK_NUM: stock_num,
      ALL_SNUMS: billsub_nums,
      M_DIGESTIBILITY: digestibility,
    }));
  },
);

/**
 * Refuses an unknown id, so callers can use the result without a check of their own.
 */
function styleColorOf({ db, text }: Ask): StyleColor {
  const styleColor = byId(db.styleColors, text('stycolver_id'));
  if (!styleColor) throw new Refusal('没有找到该商品');
  return styleColor;
}

/**
 * Narrows goods that are already collected, so the filters and the period of goodsOf still apply.
 * A style colour that didn't pass them leaves an empty list to total.
 */
const totalOfOne = (ask: Ask, goods: ReturnType<typeof goodsOf>) =>
  totalOf(goods.filter(({ styleColor }) => styleColor.id === ask.text('stycolver_id')));

service('com.kelo.service.digest.QueryStycolverDigestService', { form: 'invoke', keys: ofStyleColor }, (ask) => {
  // The same goods serve for the style colour and for the whole, so sale_zb is a share of what the
  // call's filters let through. 200 out of 800 passes 20000 and 800 to ratio, so 25 percent.
  const goods = goodsOf(ask);
  const own = totalOfOne(ask, goods);
  return {
    ...styleColorRow(ask.db, styleColorOf(ask), ask.user),
    ...own,
    avg_fsums: ratio(own.billsub_ssum, own.billsub_nums),
    sale_zb: ratio(own.billsub_ssum * 100, totalOf(goods).billsub_ssum),
  };
});

service('com.kelo.service.digest.QueryStycolverSale_15DayService', { form: 'invoke', keys: ofStyleColor }, (ask) => {
  // day(-14) up to today makes fifteen days. The limit is fixed, so the period sent with the call
  // has no effect here.
  const bills = billsOf(ask.db, ask.stores(), (time) => time >= day(-14));
  return Array.from({ length: 15 }, (_, at) => day(at - 14)).map((date) => {
    // The bills are fetched once and split by the date at the start of their time. Days without
    // bills keep their place in the list. The label drops the year and its dash, leaving month and
    // day.
    const ofDay = bills.filter(({ soldAt }) => soldAt.startsWith(date));
    return { nums: date.slice(5), bill_fsums: soldBy(ask.db, ofDay)(styleColorOf(ask).id).amount };
  });
});

/** A store is compared with the others of its company. */
service('com.kelo.app.service.digest.QueryMyDepotDigestService', { form: 'invoke', keys: `${ofStyleColor} depot_id` }, (ask) => {
  // goodsOf runs once per store with just that store, so the figures stay apart. Stores with
  // neither stock nor sales of the style colour are left out.
  const rows = storesAround(ask.db, storeOf(ask), 'companyId')
    .map((store) => ({ ...storeRow(ask.db, store), ...totalOfOne(ask, goodsOf(ask, [store])) }))
    .filter((row) => row.stock_num || row.billsub_nums);
  // The shares refer to the listed stores together: amounts of 300 and 100 become 75 and 25
  // percent. The sum has to be complete before a share can be given, hence the second pass.
  const all = sum(rows, (row) => row.billsub_ssum);
  return rows.map((row) => ({ ...row, sale_zb: ratio(row.billsub_ssum * 100, all) })).sort((a, b) => b.sale_zb - a.sale_zb);
});
