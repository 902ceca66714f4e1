import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import { channelStock, stockOf } from '../shelves';

/** The distance in a straight line, which is exact enough within one country; 0 for a store without a position. */
function metresTo({ lng, lat }: Store, fromLng: number, fromLat: number): number {
  if (lng === null || lat === null) return 0;
  const across = (lng - fromLng) * Math.cos((((lat + fromLat) / 2) * Math.PI) / 180);
  return Math.round(Math.hypot(across, lat - fromLat) * 111_195);
}

/** What the outside goods platform of one edition answers, by the action that a call names. */
export const goodsActions: Record<string, (ask: Ask) => unknown> = {
  /** A printed code is the SKU's id, followed by eight digits that number the single piece. */
  getSKUByBarcodes({ db, text }) {
    const sku = byId(db.skus, text('barcodes').slice(0, -8));
    return sku ? [{ productNo: sku.styleId, colorNo: sku.colorId, sizeNo: sku.sizeId }] : [];
  },

  getO2OStock: ({ db, json }) => ({
    skuNos: json('skuNos').map((sku: Record<string, string>) => ({
      ...sku,
      Nums: channelStock(db, `${sku.GoodsNO}${sku.ColorNO}${sku.SizeNO}0`),
    })),
  }),

  getQarnCropStoreStock({ db, text, number, page }) {
    const own = db.stores.find(({ code }) => code === text('storeNo'));
    const is = (name: string, value: string) => !text(name) || text(name) === value;
    const skus = db.skus.filter(
      ({ styleId, colorId, sizeId }) => styleId === text('productNo') && is('colorNo', colorId) && is('sizeNo', sizeId),
    );
    const rows = db.stores
      .filter((store) => store !== own && store.companyId === own?.companyId)
      .map((store) => ({
        storeId: store.id,
        storeNo: store.code,
        storeName: store.name,
        manageTypeName: byId(db.manageTypes, store.manageTypeId)?.name,
        availableNum: skus.reduce((sum, { id }) => sum + stockOf(db, store.id, id).free, 0),
        distance: metresTo(store, number('loc_x'), number('loc_y')),
      }))
      .filter(({ availableNum }) => availableNum > 0);
    return page(rows.sort((a, b) => (a.distance || Number.MAX_VALUE) - (b.distance || Number.MAX_VALUE)));
  },
};

export const goodsActionKeys = [
  'action=getSKUByBarcodes barcodes',
  'action=getO2OStock storeNo skuNos{ storeNo GoodsNO ColorNO SizeNO }',
  'action=getQarnCropStoreStock storeNo productNo colorNo sizeNo pageIndex pageSize department_id? style_id? clothing_id? loc_x loc_y',
];
