/*
 * Answers two queries about the styles of a single store: a searchable list that can be narrowed
 * to recommended styles, and the styles that sold this month, best first. Both take their rows
 * from `styleRows`, which refuses the call unless `depot_ids` names one of the stores in
 * `ask.stores()`. The rows already carry stock and sales, so the services only filter, sort and
 * page them.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeScope } from '../../../stores/keys';
import { findGoods } from '../../shelves';
import type { Style } from '../../tables/goods';
import { isRecommended } from '../../tables/wishes';
import { piecesSold } from '../sales';

const filterKeys = 'isGift brandId? styleYear? styleSeason? price_beg? price_end?';
const keys = `pageindex pagesize order_column order_type check_name ${storeScope} depot_user_id? ${filterKeys} type clerk_id?`;

/**
 * A text key that is empty lets every style pass. Both price bounds are inclusive, and a
 * `price_end` of 0 means no upper limit, because `||` turns it into Infinity.
 */
function passesFilter({ text, number }: Ask, style: Style): boolean {
  const is = (name: string, value: string) => !text(name) || text(name) === value;
  return (
    is('isGift', style.isGift ? '1' : '0') &&
    is('brandId', style.brandId) &&
    is('styleYear', style.yearCode) &&
    is('styleSeason', style.seasonCode) &&
    style.tagPrice >= number('price_beg') &&
    style.tagPrice <= (number('price_end') || Infinity)
  );
}

/** The styles that fit the search and the filter, with their figures in the one store that the call names. */
function styleRows(ask: Ask) {
  const { db, text } = ask;
  const store = ask.stores().find(({ id }) => id === text('depot_ids'));
  if (!store) throw new Refusal('请选择店铺');
  // Times are matched by their beginning: on 2024-05-17 the prefixes are '', '2024-05' and
  // '2024-05-17'. The empty one matches any time, so `all` counts every sale.
  const [all, month, today] = ['', day().slice(0, 7), day()].map((start) =>
    piecesSold(db, [store], 'styleId', (time) => time.startsWith(start)),
  );
  const held = new Map<string, number>();
  for (const { storeId, skuId, onHand } of db.stock) {
    // This is false for another store and undefined for an unknown SKU; both are skipped below.
    const styleId = storeId === store.id && byId(db.skus, skuId)?.styleId;
    if (styleId) held.set(styleId, (held.get(styleId) ?? 0) + onHand);
  }
  // A Map keeps the last value for a repeated key, so reversing makes the first colour's picture
  // win. The spread copies the table first, since `reverse` works in place.
  const pictures = new Map([...db.styleColors].reverse().map(({ styleId, picture }) => [styleId, picture]));
  const scanned = findGoods(db, text('check_name'))?.style;
  return db.styles
    .filter((style) => (style === scanned || ask.matches(style.id, style.name)) && passesFilter(ask, style))
    .map(({ id, name, tagPrice, yearCode }) => ({
      style_id: id,
      style_name: name,
      style_img: pictures.get(id),
      style_jprice: tagPrice,
      style_year: yearCode,
      depot_stock: held.get(id) ?? 0,
      all_sale_num: all(id),
      month_sale_num: month(id),
      day_sale_num: today(id),
    }));
}

service('MiraBrelService.clothing.QueryClothingListService', { form: 'invoke', keys }, (ask) => {
  const { db, text } = ask;
  const featured = db.featured
    .filter(isRecommended(db))
    .filter(({ storeId, kind }) => storeId === text('depot_ids') && kind === text('type'));
  const clerksOf = (id: string) => featured.filter(({ styleId }) => styleId === id).map(({ clerkId }) => clerkId);
  // Without `clerk_id`, one recommendation by anyone is enough.
  const isListed = (clerks: string[]) => (text('clerk_id') ? clerks.includes(text('clerk_id')) : clerks.length > 0);
  const rows = styleRows(ask)
    .filter(({ style_id }) => !text('type') || isListed(clerksOf(style_id)))
    .map((row) => ({
      ...row,
      clerk_names: clerksOf(row.style_id)
        .map((id) => byId(db.users, id)?.name)
        .join(),
    }));
  return ask.page(ask.sorted(rows, { 1: (row) => row.depot_stock, 2: (row) => row.all_sale_num, 3: (row) => row.style_year }));
});

service('MiraBrelService.clothing.QueryHotStyleService', { form: 'invoke', keys }, (ask) =>
  ask.page(
    styleRows(ask)
      .filter(({ month_sale_num }) => month_sale_num > 0)
      .sort((a, b) => b.month_sale_num - a.month_sale_num),
  ),
);
