/*
 * Registers the services that list a store's promotions, tell which kinds of goods an item sets,
 * and list those goods. Rows come from two sources: the brand's own promotion items and the mall's
 * activities. The goods service tells the two apart by `mode_type`, and looks up `item_id` in the
 * matching table before it filters, sorts and pages.
 */
import { piecesSold } from '../../../goods/catalog/sales';
import { styleColorRow } from '../../../goods/rows';
import type { StyleColor } from '../../../goods/tables/goods';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { goodsOf, storeStock } from '../../mall/goods';
import type { PromotionItem } from '../tables/promotions';

const topic = 'keloBrelService.salespromotionservice';

service(
  `${topic}.SalesPromotionQueryService`,
  { form: 'invoke', keys: 'promotions_name depot_id pageindex pagesize query_type', search: 'promotions_name' },
  (ask) => {
    const { db, store, text } = ask;
    const onlyRunning = text('query_type') === '1';
    // One row for each item, not for each promotion: a promotion with two items appears twice, and
    // one without items doesn't appear. An empty `storeIds` lets every store see it.
    const own = db.promotions
      .filter(({ storeIds }) => !storeIds.length || storeIds.includes(store?.id ?? ''))
      .flatMap((promotion) =>
        db.promotionItems
          .filter(({ promotionId }) => promotionId === promotion.id)
          .map((item) => ({
            ...promotion,
            itemId: item.id,
            modeName: item.modeName,
            promotionId: promotion.id,
            type: 0,
          })),
      );
    // Mall activities count only once approved, and only in their own store. They have no items,
    // so the activity's own id serves as `itemId`; `askedGoods` looks it up among the activities
    // when `mode_type` is 1.
    const ofMall = db.mallActivities
      .filter(({ storeId, approvedAt }) => approvedAt && storeId === store?.id)
      .map(({ id, name, begin, end }) => ({
        name,
        begin,
        end,
        remark: '',
        itemId: id,
        modeName: name,
        promotionId: '',
        type: 1,
      }));
    // Ended promotions are always dropped, while an empty `end` never ends. One that begins in
    // five days stays in the list unless `query_type` is 1. The dates compare correctly as text
    // because year, month and day stand in this order.
    const found = [...own, ...ofMall]
      .filter(({ name, modeName }) => ask.matches(name, modeName))
      .filter(({ begin, end }) => (!end || day() <= end) && (!onlyRunning || begin <= day()))
      .sort((a, b) => b.begin.localeCompare(a.begin));
    const { data, total } = ask.page(found);
    return {
      data: data.map((one) => ({
        P0742_ID: one.itemId,
        PROMOTIONS_ID: one.promotionId,
        PROMOTIONS_NAME: one.name,
        PROMOTIONS_BEGDATE: one.begin,
        PROMOTIONS_ENDDATE: one.end,
        MODE_NAME: one.modeName,
        REMARK: one.remark,
        TYPE: one.type,
      })),
      total,
    };
  },
);

function askedItem({ db, text }: Ask): PromotionItem {
  const item = byId(db.promotionItems, text('item_id'));
  if (!item) throw new Refusal('促销活动不存在');
  return item;
}

service(
  `${topic}.QueryModeInfoService`,
  { form: 'invoke', keys: 'item_id', whose: { item_id: 'anybody: promotions are the brand’s' } },
  (ask) => {
    const { modeId, mainClasses, secondClasses, giftIds } = askedItem(ask);
    return {
      mode_id: modeId,
      set_mainsty: mainClasses ? 1 : 0,
      set_auxsty: secondClasses ? 1 : 0,
      set_gift: giftIds ? 1 : 0,
    };
  },
);

/** Tests whether a style colour is among the goods of an item: its main goods, second goods or gifts, by the tab that asks. */
function named(ask: Ask): (goods: StyleColor) => boolean {
  // The item is looked up once, before any goods are tested, so an unknown id is refused even if
  // there are no goods.
  const { mainClasses, secondClasses, giftIds } = askedItem(ask);
  const classOf = ({ styleId }: StyleColor) => byId(ask.db.styles, styleId)!.classCode;
  // Gifts are listed by style id, whereas main and second goods are listed by class code.
  if (ask.text('query_type') === '3') return ({ styleId }) => giftIds?.includes(styleId) ?? false;
  const classes = ask.text('query_type') === '2' ? secondClasses : mainClasses;
  // A null list matches no goods here, in line with the 0 that `QueryModeInfoService` reports for
  // it.
  return (goods) => classes?.includes(classOf(goods)) ?? false;
}

/**
 * Brand items cover style colours whether or not the store has them; mall activities cover only
 * those in the store's stock.
 */
function askedGoods(ask: Ask): StyleColor[] {
  const { db, text } = ask;
  if (text('mode_type') !== '1') return db.styleColors.filter(named(ask));
  const activity = byId(db.mallActivities, text('item_id'));
  if (!activity) throw new Refusal('商场活动不存在');
  return goodsOf(db, activity);
}

service(
  `${topic}.QuerySalesPromotionProductsService`,
  {
    form: 'invoke',
    keys: 'item_id mode_type query_type order_col order_type depot_id search_query pageindex pagesize',
    whose: { item_id: 'anybody: promotions are the brand’s' },
  },
  (ask) => {
    const { db, user, store } = ask;
    const stock = storeStock(db, store?.id ?? '');
    const sold = piecesSold(db, store ? [store] : [], 'styleColorId', ask.during);
    const found = askedGoods(ask).filter((goods) => ask.matches(goods.id, byId(db.styles, goods.styleId)!.name));
    // Sorting comes before paging, so that the order holds across pages. Key 1 is the stock and
    // key 3 the pieces sold.
    const { data, total } = ask.page(ask.sorted(found, { 1: ({ id }) => stock.get(id) ?? 0, 3: ({ id }) => sold(id) }));
    return {
      data: data.map((goods) => {
        const { salePrice, tagPrice, isGift } = byId(db.styles, goods.styleId)!;
        return {
          ...inCapitals(styleColorRow(db, goods, user)),
          STYCOLVER_IMG: goods.picture,
          KP_STOCK: stock.get(goods.id) ?? 0,
          SALE_NUM: sold(goods.id),
          STYLE_NOTICES: [...(salePrice < tagPrice ? ['折扣'] : []), ...(isGift ? ['赠品'] : [])],
        };
      }),
      total,
    };
  },
);
