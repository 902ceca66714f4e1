/*
 * Answers two queries about a store's goods: a sortable list of the current quarter's new style
 * colours, and the row of one single article. Both send a style colour through figuresIn, which
 * attaches the store's sold, held and free pieces, and then through arrivalRow, which shapes the
 * answer. The list filters and sorts on the plain figures and turns them into rows last.
 */
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { styleColorRow } from '../../rows';
import { findGoods } from '../../shelves';
import type { Style, StyleColor } from '../../tables/goods';
import { traitFilter } from '../../traits';
import { billsOf, heldIn, isSought, soldBy, storeOf, styleOf } from '../book';

/**
 * The season code has to equal the calendar quarter. getMonth counts from 0, so March gives
 * floor(2 / 3) + 1 = 1 and April gives floor(3 / 3) + 1 = 2. The comparison is numeric, so a code
 * with a leading zero fits too.
 */
function isNew({ yearCode, seasonCode }: Style): boolean {
  const today = new Date();
  return Number(yearCode) === today.getFullYear() && Number(seasonCode) === Math.floor(today.getMonth() / 3) + 1;
}

/** The store's figures for each style colour. */
function figuresIn(ask: Ask) {
  // Bills and stock are summed here, once per call. The returned function just looks the sums up,
  // so create it once and map with it, as the list does.
  const [db, stores] = [ask.db, [storeOf(ask)]];
  const [sold, held, free] = [soldBy(db, billsOf(db, stores)), heldIn(db, stores), heldIn(db, stores, 'free')];
  return (styleColor: StyleColor) => ({
    styleColor,
    sold: sold(styleColor.id).pieces,
    held: held.get(styleColor.id) ?? 0,
    free: free.get(styleColor.id) ?? 0,
  });
}

type Arrival = ReturnType<ReturnType<typeof figuresIn>>;

/**
 * Both notices can apply together: 12 sold and 0 held gives the two of them, 9 sold and 3 held
 * gives none.
 */
const arrivalRow = ({ db, user }: Ask, { styleColor, sold, held, free }: Arrival) =>
  inCapitals({
    ...styleColorRow(db, styleColor, user),
    sale_num: sold,
    stock_num: held,
    kp_stock: free,
    style_notices: [...(sold >= 10 ? ['热销'] : []), ...(held > 0 ? [] : ['本店无货'])],
  });

service(
  'keloBrelService.service.clothing.NewClothingDecaliQueryService',
  {
    form: 'invoke',
    keys: [
      'pageindex pagesize order_col order_type depot_id brand_id query_type user_id queryName',
      'pageindex pagesize depot_id queryName query_type',
    ],
    search: 'queryName',
  },
  (ask) => {
    const { db, user } = ask;
    const { brandIds } = storeOf(ask);
    const isOfGroup = traitFilter(ask, { brand_id: 'brandGroup' });
    const isListed = (style: Style) => isNew(style) && brandIds.includes(style.brandId) && isOfGroup(style);
    // Type 1 keeps what the store holds, type 2 what the user follows. The ?? lets other types
    // pass everything, while a false from 1 or 2 stays false.
    const isWanted = ({ styleColor, held }: Arrival) =>
      ({ 1: held > 0, 2: styleColor.followerIds.includes(user.id) })[ask.number('query_type')] ?? true;
    const found = db.styleColors
      .filter((styleColor) => isListed(styleOf(db, styleColor)) && isSought(ask, styleColor))
      .map(figuresIn(ask))
      .filter(isWanted);
    const sorted = ask.sorted(found, {
      // The first style colours in the table are the latest arrivals.
      0: ({ styleColor }) => -db.styleColors.indexOf(styleColor),
      1: ({ free }) => free,
      2: ({ styleColor }) => styleColor.tagPrice,
      3: ({ sold }) => sold,
    });
    return pageOf(ask, sorted, (one) => arrivalRow(ask, one));
  },
);

service(
  'keloBrelService.service.clothing.ClothingIdIstureQueryService',
  { form: 'invoke', keys: 'depot_id clothing_id pageindex pagesize' },
  (ask) => {
    const found = findGoods(ask.db, ask.text('clothing_id'));
    // The text may lead to a style without a certain colour. Then the first style colour of that
    // style stands for it. If nothing was found, the id is undefined, no style colour fits and
    // data becomes null.
    const styleColor = found?.styleColor ?? ask.db.styleColors.find(({ styleId }) => styleId === found?.style.id);
    return { data: styleColor ? arrivalRow(ask, figuresIn(ask)(styleColor)) : null };
  },
);
