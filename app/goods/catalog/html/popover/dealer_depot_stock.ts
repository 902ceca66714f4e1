import { $, definePage, getLocation, type RequestResult, Vek, VekApiUI } from 'core';
import { draw, failureBlock, list, number, oneOrMany, text } from 'kit';
import { askPlatform } from '../../_platform';

const { params } = device.page;

/** Asks the platform for stores. It answers one page with the total, or everything: as a list, or as a single store. */
async function askStores(query: object): Promise<RequestResult> {
  const result = await askPlatform(query);
  const { data, PAGECOUNT, TOTAL } = Vek.getJson(result.data);
  return {
    ...result,
    data: { data: oneOrMany(data).filter((store) => text(store, 'storeName')), PAGECOUNT: PAGECOUNT || 1, TOTAL },
  };
}

/** Which stores of the retail company have a SKU, and how far away they are. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    draw('.goods', 'goods', params);
    await page.load();
  },

  async load() {
    $('.list').empty().addClass('loading');
    const here = await getLocation(null, () => {}, true);
    if (!here) {
      failureBlock('nodata failed', { msg: '获取位置信息失败' }, page.load).appendTo($('.list').removeClass('loading'));
      return;
    }
    const { department_id, style_id, clothing_id } = params;
    list({
      service: askStores,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({
        action: 'getQarnCropStoreStock',
        storeNo: text(params, 'department_user_id'),
        productNo: text(params, 'style_id'),
        colorNo: text(params, 'color_id'),
        sizeNo: text(params, 'size_id'),
        pageIndex,
        pageSize,
        ...Vek.extend({}, { department_id, style_id, clothing_id }),
        loc_x: here.lon,
        loc_y: here.lat,
      }),
      fields: (store) => ({ available: number(store, 'availableNum'), metres: Math.max(0, number(store, 'DISTANCE')) }),
    });
  },
});
