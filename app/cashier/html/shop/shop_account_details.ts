/*
 * Fills a list with the bill's lines, which the list helper gets through setSkuInfo.
 */
import { definePage, VekApiUI } from 'core';
import { list, request } from 'kit';
import { ofBill } from '../../_sale';
import { lineFields } from '../../settlement/_lineFields';

/** Every line of the bill that is being settled. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({ service: page.setSkuInfo, fields: lineFields });
  },

  async setSkuInfo() {
    const result = await request('B475', ofBill());
    // A failed result keeps its other fields and its own message; only an empty message is
    // replaced.
    return result.success ? result : { ...result, msg: result.msg || '获取收银货品列表失败' };
  },
});
