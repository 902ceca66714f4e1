import { $, definePage, VekApiUI } from 'core';
import { list, save, text } from 'kit';
import { checkStock, stockCheck } from '../../../_operations';

const p0670_id = text(device.page.params, 'V_BILL_NO');

/** Shows why the stock doesn't allow a stock-take to be submitted. The clerk can accept that, and submit it again. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: checkStock,
      query: { p0670_id, check_type: '0' },
      fields: (problem) => ({ name: text(problem, 'style_name', 'clothing_id') }),
      empty: '库存检查已通过，请返回提交',
      loaded({ rows }) {
        $('.problem').toggleClass('dn', !rows.length);
        $('.bill-id').text(text(rows[0], 'bill_id'));
      },
    });
  },

  async onSure() {
    const sent = { v1: { p0670_id, check_type: '1' } };
    if (!(await save({ service: stockCheck, params: sent, failed: '确认失败', repeatable: true, close: true }))) return;
    VekApiUI.sendEvent('onRefreshInventory');
    VekApiUI.sendEvent('onRefreshMainInventoryList');
  },

  onCancel: (): void => device.windows.close(),
});
