// Sales figures of the styles that a store's clerks have to recommend.
import { pageOf } from '../../../server/paging';
import { shareOf } from '../../../reports/figures';
import { dayText } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { storeScope } from '../../../stores/keys';
import { storeRow } from '../../../stores/rows';
import type { Store } from '../../../stores/tables/places';
import type { Style } from '../../tables/goods';
import { isRecommended } from '../../tables/wishes';
import { billsOf, heldIn, ratio, soldBy, sum } from '../book';

const keys = `pageindex pagesize check_name ${storeScope} type clerk_id?`;

/** Sales by style. If the call names a clerk, only the part that is credited to this clerk. */
function salesOf({ db }: Ask, stores: Store[], during: (time: string) => boolean, clerkId: string) {
  // The result is a function from a style id to its sums. shareOf weighs each bill for the clerk,
  // so the same bills can be split among several clerks.
  return soldBy(db, billsOf(db, stores, during), 'styleId', (bill) => shareOf(bill, clerkId));
}

/** The equally long period right before the call's period. */
function periodBefore({ period }: Ask): (time: string) => boolean {
  // Both days are taken at noon, so a clock change of an hour can't push the computed day into its
  // neighbour.
  const [begin, end] = [period.begin, period.end].map((date) => new Date(`${date}T12:00:00`).getTime());
  // For a period from the 11th to the 20th this gives 2 * 11 - 20 - 1 = 1: the period before runs
  // from the 1st to the 10th, ten days like the period itself.
  const first = dayText(new Date(2 * begin - end - 86_400_000));
  // Times are compared as text. A time on the first day is longer than the bare date and so counts
  // as later, which includes that day. For the same reason the period's own first day is left out.
  return (time) => time >= first && time < period.begin;
}

/**
 * Sums sales and stock for these stores once and returns the function that builds a style's row. A
 * clerk_id narrows the sales of both periods, but the stock remains that of the whole stores.
 */
function figuresIn(ask: Ask, stores: Store[]) {
  const { db } = ask;
  const [sold, before] = [ask.during, periodBefore(ask)].map((during) => salesOf(ask, stores, during, ask.text('clerk_id')));
  const held = heldIn(db, stores);
  // hb_rate is the change in amount against the period before, in percent. 150 after 100 passes
  // 5000 and 100 to ratio, so 50 percent. After a period without sales the new amount is its own
  // base: 80 after 0 passes 8000 and 80, so 100 percent.
  return ({ id, name, tagPrice }: Style) => {
    // The first colour supplies the style's picture, so a style needs at least one style colour to
    // get a row.
    const colors = db.styleColors.filter(({ styleId }) => styleId === id);
    return {
      style_id: id,
      style_name: name,
      style_jprice: tagPrice,
      stycolver_img: colors[0].picture,
      imgList: colors.map(({ picture }) => picture).join(),
      sale_num: sold(id).pieces,
      sale_sum: sold(id).amount,
      hb_rate: ratio((sold(id).amount - before(id).amount) * 100, Math.abs(before(id).amount || sold(id).amount)),
      stock_num: sum(colors, (color) => held.get(color.id) ?? 0),
    };
  };
}

service(
  'MiraBrelService.clothing.QueryClothingMainStyleAnalysisService',
  { form: 'invoke', keys: `${keys} order_by order_type beg_date end_date` },
  (ask) => {
    const stores = ask.stores();
    // A recommendation counts if it has the asked kind and belongs to one of the call's stores. A
    // style recommended in several stores still gives one row, because the styles are filtered
    // below, not the recommendations.
    const featured = ask.db.featured
      .filter(isRecommended(ask.db))
      .filter(({ kind, storeId }) => kind === ask.text('type') && stores.some(({ id }) => id === storeId));
    const rows = ask.db.styles
      .filter(({ id, name }) => featured.some(({ styleId }) => styleId === id) && ask.matches(id, name))
      .map(figuresIn(ask, stores));
    return ask.page(ask.sorted(rows, { 0: (row) => row.sale_num, 1: (row) => row.sale_sum, 2: (row) => row.style_jprice }));
  },
);

service(
  'MiraBrelService.clothing.QueryClothingMainStyleAnalysisDetailService',
  { form: 'invoke', keys: `${keys} style_id beg_date end_date` },
  (ask) => {
    const style = byId(ask.db.styles, ask.text('style_id'));
    // An unknown style leaves no stores to build rows for, which is what allows style! in the
    // callback. Each store gets its own figuresIn with just itself in the list, so the sums aren't
    // mixed.
    return pageOf(ask, style ? ask.stores() : [], (store) => ({
      ...storeRow(ask.db, store),
      ...figuresIn(ask, [store])(style!),
    }));
  },
);

/** Styles are featured for a whole month, so this counts the sales of the day's month. */
service(
  'MiraBrelService.clothing.QueryClothingMainStyleClerkAnalysisService',
  { form: 'invoke', keys: `${keys} date_str style_id depot_id order_type` },
  (ask) => {
    const { db, text } = ask;
    const stores = ask.stores();
    // The first seven characters of the date are year and month, and a time that begins with them
    // lies in that month.
    const isInMonth = (time: string) => time.startsWith(text('date_str').slice(0, 7));
    const rows = db.users
      .filter(({ storeId, hasLeft }) => !hasLeft && stores.some(({ id }) => id === storeId))
      .filter(({ id }) => !text('clerk_id') || id === text('clerk_id'))
      .map(({ id, name, photo, sex }) => {
        // The clerk's own id is passed here, not the call's clerk_id. Sales credited to the clerk
        // count in all of the asked stores, not just in the clerk's own.
        const { pieces, amount } = salesOf(ask, stores, isInMonth, id)(text('style_id'));
        return { user_id: id, user_name: name, user_photo: photo, user_sex: sex, sale_num: pieces, sale_sum: amount };
      });
    return ask.page(ask.sorted(rows, { 0: (row) => row.sale_num }));
  },
);
