/*
 * Shows one line's goods with the stores that could ship them, and saves the clerk's choice. The
 * three ways to send all end in one request, which differs only in its type and store: '0' with
 * this store, '1' with the chosen store's id, '2' with 0 because no store is fixed. The store list
 * is created when the page is ready and is consulted again before the goods are offered to all
 * channels.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, type List, list, number, request, text } from 'kit';
import { getCanSaleStock, ownStore, saveAndLeave, supplyOf } from '../../checkout/_assignment';

const { sku, sub_id } = device.page.params;
const phoneOf = (store: ServerRecord) => text(store, 'department_tel', 'department_mobile');
let stores: List<ServerRecord>;

/** Asks who ships a line: this store, another one nearby, or whichever of all channels has the goods. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Without a line there is nothing to draw and no stock to ask for, but the stores are still
    // listed.
    if (sku) {
      draw('.goods', 'line', sku, supplyOf);
      void getCanSaleStock([sku]);
    }
    stores = list({
      async service(params) {
        const result = await request('BC1A', params);
        return { ...result, msg: result.msg || '获取本地店铺列表失败' };
      },
      query: { depot_id: ownStore(), clothing_id: text(sku, 'CLOTHING_ID'), start: 0, end: 999 },
      fields: (store) => ({ quota: number(store, 'STOCK_QUOTA_NUM'), phone: phoneOf(store) }),
    });
  },

  sendFromHere: (): Promise<void> => page.onSentType('0', ownStore()),
  sendFrom: (store: ServerRecord): Promise<void> => page.onSentType('1', text(store, 'department_id')),

  async sendFromAnywhere() {
    // The clerk is asked only if the list holds stores she could have assigned; otherwise the
    // choice is saved at once.
    if (stores.records().length && !(await VekApiUI.confirmPop('当前商品有可指派发货店铺，是否确定要全渠道发货？'))) return;
    await page.onSentType('2', 0);
  },

  onSentType: (sent_type: '0' | '1' | '2', depot_id: string | 0) =>
    saveAndLeave(
      'BC1E',
      { sent_type, depot_id, sub_id },
      { done: '设置发货地成功', failed: '设置发货地失败', repeatable: true },
      'onRefreshAssignSkus',
    ),

  callDepot: (store: ServerRecord) => void VekApiUI.openPhone(phoneOf(store)),
});
