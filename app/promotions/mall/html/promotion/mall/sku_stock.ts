/*
 * Shows the stock of one style colour by size in a pop-up. The activity, group, plan, style and
 * colour come from the window's parameters and go into one fixed query for the first 100 rows.
 */
import { definePage } from 'core';
import { list, PopUp, request, text } from 'kit';

const { plan_id, group_id, p0320_id, style_id, color_id } = device.page.params;

/** The store's stock of a style colour in each size. */
export const page = definePage({
  ready() {
    PopUp.open();
    list({
      // A function stands in for the service's name, so that a failure's message gets a prefix.
      // Successful results pass unchanged.
      async service(params) {
        const result = await request('mira-service-bills/api/bills/mall/promotion/mall-promotion/sku/getData', params);
        return result.success ? result : { ...result, msg: `获取商品库存数据数据失败：${result.msg}` };
      },
      query: {
        method_type: 'GET',
        p0320Id: p0320_id,
        groupId: group_id,
        planId: plan_id,
        pageIndex: 1,
        pageSize: 100,
        stockType: '1',
        styleId: style_id,
        colorId: color_id,
        total: '',
        sortby: '',
      },
      fields: (sku) => ({ version: text(sku, 'stylever_name', 'stylever_id') }),
    });
  },

  leave: PopUp.leave,
  close: PopUp.close,
});
