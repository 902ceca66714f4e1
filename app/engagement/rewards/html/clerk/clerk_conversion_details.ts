/*
 * Shows one order, found by the `id` that the window was opened with, and copies its logistics_id
 * to the clipboard on request.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { record, text, timeOf, worded } from 'kit';
import { stateOf } from '../../_prizes';

/** An order for a prize, and the state of its parcel. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: worded('MiraBrelService.redeem.QueryMyRedeemGoodsDetailService', '获取订单详情失败'),
      query: { order_no: device.page.params.id },
      // What stateOf gives is spread first, so the formatted dates and the joined address set here
      // win over fields of the same name.
      fields: (order) => ({
        ...stateOf(order),
        order_date: timeOf(text(order, 'order_date')),
        logistics_date: timeOf(text(order, 'logistics_date')),
        place: ['cnee_province', 'cnee_city', 'cnee_area', 'cnee_addr'].map((part) => text(order, part)).join(''),
      }),
    });
  },

  async onShareOpClick(order: ServerRecord) {
    const outcome = await device.clipboard.write(text(order, 'logistics_id'));
    void VekApiUI.showToast(outcome.ok ? '已复制到粘贴板' : `复制失败${outcome.error && `：${outcome.error}`}`);
  },
});
