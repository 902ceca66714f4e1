// What the pages for writing a highlight and a review have in common.
import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { failureBlock, recordOf, request, rowsOf, save } from 'kit';
import { drawHead, enlargePicture } from '../shared/productHead';

const family = 'com.kelo.app.service_style.';

/** Shows the style colour, and hands the reply's list `listName` to `show`. Until the reply comes there is nothing to fill in. */
export async function startEntry(service: string, listName: string, show: (rows: ServerRecord[]) => unknown): Promise<void> {
  const { stycolver_id = '', styleInfo } = device.page.params;
  definePage({ showHeadPicture: () => enlargePicture(styleInfo) });
  const head = $('.product-head').empty();
  VekApiUI.loader.show();
  const { success, data, msg } = await request(family + service, { stycolver_id });
  const goods = success && recordOf(data);
  if (!goods) {
    failureBlock('nodata failed', { msg: msg || '获取商品信息失败' }, () => startEntry(service, listName, show)).appendTo(head);
    return;
  }
  drawHead(head, goods);
  show(rowsOf(Vek.getVal(goods, listName, '1')));
  $('form, .foot-bar').removeClass('dn');
}

/** Saves what was written, and goes back to the detail, which then shows it. */
export async function submitEntry(service: string, written: Record<string, unknown>): Promise<void> {
  const { style_id = '', color_id = '', preWin } = device.page.params;
  const params = { user_id: VekApi.getLoginUser().USERID, style_id, color_id, ...written };
  if (await save({ service: family + service, params, done: '提交成功', failed: '提交失败', close: true }))
    void VekApiUI.callFunction(preWin, 'content', 'getPageDatas', []);
}
