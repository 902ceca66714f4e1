/*
 * Lists addresses for a bill and saves the one the clerk picks, either for the whole bill or for a
 * single line. Adding and editing happen in a separate form window, whose event brings the list up
 * to date. A saved choice names another event, on which the page of lines reloads.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, request, text } from 'kit';
import { mode } from '../../_mode';
import { addressText, saveAndLeave } from '../../checkout/_assignment';

const { bill_id, sub_id, vip_id } = device.page.params;

const openForm = (name: string, title: string, params?: object) =>
  VekApiUI.openWindow('base', name, { title, content: `${mode.folder}/address`, sub_id, vip_id, ...params });

const setGetAddress = (params: object) =>
  saveAndLeave('BC1G', params, { done: '设置收货地址成功', failed: '设置收货地址失败', repeatable: true }, 'onRefreshAssignSkus');

/** Lets the clerk choose one of the member's addresses, for a line or for the whole bill. */
definePage({
  ready() {
    VekApiUI.initLayout();
    const addresses = list({
      at: '.addresses',
      async service(params) {
        const result = await request('BC1C', params);
        // The server's own message wins; the fixed text only fills in when there is none.
        return { ...result, msg: result.msg || '查询订单收货地址失败' };
      },
      query: { bill_id, ...(vip_id && { vip_id }) },
      fields: (address) => ({ address: addressText(address) }),
    });
    // Only an explicit false skips the reload, so an event that carries no value still refreshes
    // the list.
    VekApiUI.addEventCallback('onRefreshAssignAddress', (isChanged) => isChanged !== false && addresses.refresh());
  },

  addAddress: () => openForm('addShopAddress', '新增收货地址'),
  editAddress: (address: ServerRecord) =>
    openForm('editShopAddress', '编辑收货地址', { address, address_id: text(address, 'address_id') }),
  // The id that goes along sets the scope: bill_id here for the bill, sub_id below for one line.
  billUsed: (address: ServerRecord) => setGetAddress({ ...address, bill_id }),
  curSkuUsed: (address: ServerRecord) => setGetAddress({ ...address, sub_id }),
});
