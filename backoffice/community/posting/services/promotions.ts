/*
 * Answers which promotions run today in the user's store, each with its modes. The photo show is
 * only checked for existence and doesn't narrow the result.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { keysOf } from '../../whose';

/** The store's promotions of today, which a photo show can mention. */
service(
  'keloBrelService.salespromotionservice.QueryDepotSalesPromotionsService',
  { form: 'invoke', ...keysOf('depot_id photoshow_id') },
  ({ db, store, text }) => {
    if (!byId(db.photoShows, text('photoshow_id'))) throw new Refusal('该美照已被删除');
    const today = day();
    // Dates are compared as text and both ends count, so a promotion that ends today is still
    // listed; an empty end means it stays open. An empty storeIds means all stores, but a user
    // without a store gets an empty list.
    return db.promotions
      .filter(({ begin, end }) => begin <= today && (!end || end >= today))
      .filter(({ storeIds }) => store && (!storeIds.length || storeIds.includes(store.id)))
      .map((promotion) => ({
        promotions_id: promotion.id,
        promotions_name: promotion.name,
        promotions_begdate: promotion.begin,
        promotions_enddate: promotion.end,
        modeList: db.promotionItems
          .filter(({ promotionId }) => promotionId === promotion.id)
          .map((item) => ({
            p0742_id: item.id,
            promotions_id: promotion.id,
            mode_id: item.modeId,
            mode_name: item.modeName,
          })),
      }));
  },
);
