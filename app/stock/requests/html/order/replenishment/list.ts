/*
 * Lists a store's replenishment requests in two tabs, where unsubmitted ones open in the editor
 * and submitted ones in a detail view. The editor's reload event keeps the list current.
 */
import { definePage, VekApiUI } from 'core';
import { billList, view } from '../../../_billList';

/**
 * Without a `p0670_id` in `params`, the window opens for a new request.
 */
const editor = (title: string, params = {}) =>
  VekApiUI.openWindow('base', 'replenishment_detail', { title, content: 'html/order/replenishment/detail', ...params });

/** What the store has asked its warehouses for. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    billList({
      tabs: {
        未提交: { service: 'B7QW', open: page.toDetail },
        已提交: { service: 'B7VD', open: page.toXSOrderCommonDetail },
      },
      event: 'ReloadReplenishOrders',
      partner: 'SET_DEPARTMENT_NAME',
    });
  },

  onRightBtnClick: () => editor('新增补货申请单'),
  toDetail: (p0670_id: string) => editor('补货申请单明细', { p0670_id }),
  toXSOrderCommonDetail: (...bill: [string, string]) => view('replenishment_order_detail', 'replenishment_order', bill),
});
