/*
 * Records what customers try on, keeps their feedback, and compares visitors, fittings and sales
 * over a day, week or month. The procedures write and read `db.fittings` directly: a fitting
 * starts without feedback, which a later call fills in. The period services share `countsOf`,
 * which selects the store's records once and lets its caller split them further by time.
 */
import { storeSeen } from '../../../stores/staff';
import { figures } from '../../../reports/figures';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { skuRow, styleColorRow } from '../../rows';
import { findGoods, storesAsked } from '../../shelves';
import { procedures } from '../rows';
import { piecesSold } from '../sales';

/**
 * The feedback update writes into the record returned here, so it has to be the one in the table
 * and not a copy.
 */
function askedFitting({ db, text }: Ask) {
  const fitting = byId(db.fittings, text('fit_id'));
  if (!fitting) throw new Refusal('没有找到这条试穿记录');
  return fitting;
}

/** A SKU has its own picture. A whole style gets the picture of its first colour. */
function goodsRow({ db, user }: Ask, goodsId: string) {
  // The `!` relies on the check in Mobile_Input_Fitting, which stores a fitting only for goods
  // that it has found.
  const { sku, style } = findGoods(db, goodsId)!;
  if (sku) return skuRow(db, sku, user);
  // A style without any colour would fail here.
  const first = db.styleColors.find(({ styleId }) => styleId === style.id)!;
  // These two come after the spread so that they replace the colour's own values: the row stands
  // for the style as a whole.
  return { ...styleColorRow(db, first, user), clothing_id: style.id, color_name: '' };
}

service(
  `${procedures}Mobile_Input_Fitting`,
  { form: 'invoke', keys: 'department_id fit_date clerk_id clothing_id opr_name' },
  ({ db, store, text }) => {
    if (!store) throw new Refusal('店铺不存在');
    const goods = findGoods(db, text('clothing_id'));
    if (!goods) throw new Refusal('没有找到该商品');
    // Goods found without a SKU are stored under their style, so a colour given alone is not kept.
    const goodsId = (goods.sku ?? goods.style).id;
    const [clerkId, at] = [text('clerk_id'), text('fit_date')];
    db.fittings.push({ id: db.newId(), storeId: store.id, clerkId, goodsId, at, tags: [], remark: '' });
  },
);

service(
  `${procedures}Mobile_Output_FitListByClerk`,
  { form: 'invoke', keys: 'pageindex pagesize department_id clerk_id fit_date' },
  (ask) => {
    const { db, store, text } = ask;
    // `fit_date` works as a prefix, so a month such as '2024-05' selects all its days. Without a
    // store nothing matches. `filter` returns a new array, so the sort leaves the table's order
    // alone.
    const rows = db.fittings
      .filter(
        ({ storeId, clerkId, at }) => storeId === store?.id && clerkId === text('clerk_id') && at.startsWith(text('fit_date')),
      )
      .sort((a, b) => b.at.localeCompare(a.at))
      .map(({ id, goodsId, at, remark }) =>
        inCapitals({ ...goodsRow(ask, goodsId), fit_id: id, fit_date: at, feed_back: remark }),
      );
    return ask.page(rows, 0);
  },
);

service(`${procedures}Mobile_Output_FitFeedbackById`, { form: 'invoke', keys: 'fit_id', whose: { fit_id: 'fittings' } }, (ask) =>
  askedFitting(ask).tags.map((tag) => ({ FIT_BACK_TAG: tag })),
);

// Tags and remark are both replaced, so an empty value clears what was there. `void` keeps the
// changed record out of the answer.
service(
  `${procedures}Mobile_Update_FitFeedback`,
  { form: 'invoke', keys: 'fit_id fit_back_tag fit_feedback fit_feedback_date', whose: { fit_id: 'fittings' } },
  (ask) => void Object.assign(askedFitting(ask), { tags: ask.list('fit_back_tag'), remark: ask.text('fit_feedback') }),
);

const dress = 'com.kelo.app.service.dress.';

/** The days of the period up to today. Here a week begins on Sunday. */
function daysOf({ text }: Ask): string[] {
  // `timetype` 0 is today, 1 the week so far and 2 the month so far; other values fall back to one
  // day. On Wednesday the 15th they give 1, 4 and 15 days.
  const count = [1, new Date().getDay() + 1, new Date().getDate()][Number(text('timetype'))] ?? 1;
  // Oldest first: a count of 4 asks for the offsets -3, -2, -1 and 0.
  return Array.from({ length: count }, (_, at) => day(at + 1 - count));
}

/** What has happened in the store during the period; `part` narrows this further. */
function countsOf(ask: Ask) {
  const { db } = ask;
  const store = storeSeen(ask);
  const days = daysOf(ask);
  const isInPeriod = (time: string) => days.includes(time.slice(0, 10));
  const entries = db.entries.filter(({ storeId, at }) => storeId === store?.id && isInPeriod(at));
  const fittings = db.fittings.filter(({ storeId, at }) => storeId === store?.id && isInPeriod(at));
  const bills = db.bills.filter(({ storeId, soldAt }) => storeId === store?.id && isInPeriod(soldAt));
  // One entry record can stand for several visitors, so its `count` is added up, while each
  // fitting counts as one.
  const count = (part: (time: string) => boolean) => ({
    enteringnum: entries.reduce((sum, one) => sum + (part(one.at) ? one.count : 0), 0),
    fittingnum: fittings.filter(({ at }) => part(at)).length,
    salesnum: figures(bills.filter(({ soldAt }) => part(soldAt))).items,
  });
  return { days, isInPeriod, fittings, count };
}

service(`${dress}IQueryDressInDateService`, { form: 'invoke', keys: 'depot_id timetype' }, (ask) => [
  countsOf(ask).count(() => true),
]);

/** A day is divided into slots of three hours. What happens before the first slot counts there too. */
const slotOf = (time: string) => Math.max(9, Math.floor(Number(time.slice(11, 13)) / 3) * 3);

service(`${dress}IQueryDressCurveService`, { form: 'invoke', keys: 'depot_id timetype' }, (ask) => {
  if (!ask.store) return [];
  const { days, count } = countsOf(ask);
  // A single day is split by hour: 13:40 gives floor(13 / 3) * 3 = 12 and falls in '12-15', while
  // 07:30 is raised to the slot of 9. Longer periods get one row per day, labelled with month and
  // day only.
  return ask.text('timetype') === '0'
    ? [9, 12, 15, 18, 21].map((hour) => ({ dates: `${hour}-${hour + 3}`, ...count((time) => slotOf(time) === hour) }))
    : days.map((date) => ({ dates: date.slice(5), ...count((time) => time.startsWith(date)) }));
});

service(`${dress}FittingTotalService`, { form: 'invoke', keys: 'depot_id timetype sorttype pageindex pagesize' }, (ask) => {
  const { db } = ask;
  const { fittings, isInPeriod } = countsOf(ask);
  // Uses the same period test as the fittings, so both columns of a row cover the same days.
  const sold = piecesSold(db, storesAsked(ask), 'styleId', isInPeriod);
  const tried = new Map<string, number>();
  // Fittings of a SKU and of a whole style are added together under the style. Styles that sold
  // but were not tried on get no row.
  for (const { goodsId } of fittings) {
    const { id } = findGoods(db, goodsId)!.style;
    tried.set(id, (tried.get(id) ?? 0) + 1);
  }
  const rows = [...tried].map(([style_id, fittingnum]) => {
    const { style_name, clothing_img, clothing_jprice } = goodsRow(ask, style_id);
    return { style_id, style_name, clothing_img, clothing_jprice, fittingnum, salesnum: sold(style_id) };
  });
  const column = ask.text('sorttype') === '1' ? 'salesnum' : 'fittingnum';
  return ask.page(rows.sort((a, b) => b[column] - a[column]));
});
