import { answer } from '../../runtime/callbacks';
import { registry } from '../../runtime/page';
import { nopicture } from '../../runtime/start';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { getWXShopUrl } from '../settings/parameters';
import { getClerkID } from '../session/session';
import { recordOf } from '../../runtime/reading';

type Fields = Record<string, any>;
type OnFigures = ((figures: ServerRecord | false, result: RequestResult) => unknown) | null;

/** Makes a function that reads figures of one SKU or of a whole style. */
const figuresBy =
  (service: string) =>
  async (fields: Fields, callback?: OnFigures): Promise<ServerRecord | false> => {
    const request: Fields = VekApi.extend({ department_id: '', style_id: '', clothing_id: '' }, fields);
    if (request.clothing_id) request.style_id = '';
    const result = await VekApi.invoke(`MiraBrelService.clothing.${service}`, request);
    const figures = result.success && VekApi.getJson(result.data);
    answer(callback, figures, result);
    return figures;
  };

const storeOf = () => VekApi.getLoginUser().DEPARTID;

export const style = {
  /** Does nothing: every goods list defines its own filters. */
  getFilters(): void {},

  /** Sets which styles a clerk should recommend: `status` "0" adds the styles, "-1" removes them. */
  setStyleMain(fields: Fields, callback?: Complete): Promise<RequestResult> {
    VekApiUI.loader.show();
    const read = (name: string) => VekApi.getVal(fields, name, true);
    return VekApi.invoke(
      'MiraBrelService.clothing.UpdateMainStyleService',
      {
        user_ids: read('clerk_id'),
        style_ids: read('style_id'),
        type: read('type'),
        status: read('status'),
        depot_ids: storeOf(),
      },
      callback,
    );
  },

  setNotStyleMain(fields: Fields, callback?: Complete): Promise<RequestResult> {
    VekApiUI.loader.show();
    const request = VekApi.extend({ user_id: VekApi.getLoginUser().USERID }, fields);
    return VekApi.invoke('MiraBrelService.clothing.DeleteMainStyleService', request, callback);
  },

  /** Reads `DEPOT_STOCK`, `DEALER_STOCK` and `NATION_STOCK`: the stock of the store, its company and the whole country. */
  getStock: figuresBy('QueryClothingStockByStyleOrClothingService'),
  /** Reads the number of pieces sold: `all_sale_num`, `month_sale_num` and `day_sale_num`. */
  getSales: figuresBy('QueryClothingSaleByStyleAndClothingService'),

  /** Shows stock and sales of a style, by colour and size. */
  showPopInfos(options: Fields): void {
    const params = VekApi.extend(
      { style: {}, style_id: '', color_id: '', size_id: '', department_user_id: '', depot_id: '' },
      options,
    );
    void ask({ url: 'html/popover/choose_sku', name: 'styleSize', eventName: 'onstyleSizeChoosed', params });
  },

  /** Shows which stores of the retail company have a SKU or style. */
  toDealerDepotStock(options: Fields): void {
    if (!options.department_id) return void VekApiUI.showToast('店铺编号不能为空');
    if (!options.style_id && !options.clothing_id) return void VekApiUI.showToast('商品款号、SKU编号不能同时为空');
    VekApiUI.openWindow('base', 'dealerDepotStock', {
      ...options,
      title: '零售公司库存详情',
      content: 'html/popover/dealer_depot_stock',
    });
  },
};

/** Opens the page of a style colour. Missing ids are read from the element's attributes. */
export function toStyleDetail(
  element: Element | JQuery | null,
  stycolver_id?: string,
  style_id?: string,
  stylever_id?: string,
  color_id?: string,
  depot_id?: string,
): void {
  const node = element && 'jquery' in element ? element[0] : element;
  const ids: Fields = { stycolver_id, style_id, color_id, stylever_id };
  for (const name of Object.keys(ids)) ids[name] ||= node?.getAttribute(name) ?? '';
  if (!ids.stycolver_id) return;
  VekApiUI.openWindow('base', `style_detail_${ids.stycolver_id}`, {
    title: '商品详情',
    content: 'html/style/style',
    ...ids,
    depot_id: depot_id || storeOf(),
  });
}

/** Finds the goods with a barcode. The reason of a failure goes to `fail`, or is shown to the user. */
export async function getClothingByCode(
  clothing_barcode: string,
  callback?: ((goods: ServerRecord) => unknown) | null,
  fail?: ((msg: string) => unknown) | null,
): Promise<ServerRecord | undefined> {
  VekApiUI.loader.show();
  const method = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_ClothingByBarcode';
  const { success, data, error, msg } = await VekApi.invoke(method, { clothing_barcode });
  if (success) {
    const goods = recordOf(data);
    answer(callback, goods);
    return goods;
  }
  const text = error || msg || '根据条码获取商品信息失败';
  if (fail) answer(fail, text);
  else void VekApiUI.showToast(text);
  return undefined;
}

/** The text of some markup. It is read twice, because the server may have escaped the markup. */
function plainText(markup: string): string {
  const read = (text: string) => new DOMParser().parseFromString(text, 'text/html').body.textContent ?? '';
  return read(read(markup)).trim();
}

/** Shares a style colour as a page of the members' shop. The page must have a function `getStyleInfo` that finds the goods. */
export async function doShareStyle(stycolver_id: string): Promise<void> {
  const clerk_id = getClerkID();
  if (!clerk_id) return;
  const goods = await new Promise((resolve) => {
    if (registry.getStyleInfo) registry.getStyleInfo(stycolver_id, resolve);
    else resolve(undefined);
  });
  const read = (field: string): string => VekApi.getVal(goods, field, '1') ?? '';
  if (!read('STYCOLVER_ID')) return void VekApiUI.showToast('获取商品详细信息失败');

  VekApiUI.loader.show();
  const shop = await getWXShopUrl('/Items/Index');
  VekApiUI.loader.hide(0);
  if (shop === undefined) return;
  if (!/^https?:\/\//.test(shop)) return void VekApiUI.showToast('请先配置分享地址');
  const query = new URLSearchParams({
    stycolver_id: read('STYCOLVER_ID'),
    style_id: read('STYLE_ID'),
    stylever_id: read('STYLEVER_ID'),
    depot_id: storeOf() ?? '',
    clerk_id,
  });
  const shared = await VekApiUI.doWxShare({
    title: read('STYLE_NAME'),
    description: plainText(read('FAB_SUMMARY')),
    contentUrl: `${shop}${shop.includes('?') ? '&' : '?'}${query}`,
    thumb: VekApi.getImageUrl(read('STYCOLVER_IMG')) || new URL(nopicture, location.href).href,
    shareType: 'webpage',
  });
  if (!shared) return;
  await VekApiUI.showToast('分享成功');
  VekApi.callFunction(registry.shareNum);
}
