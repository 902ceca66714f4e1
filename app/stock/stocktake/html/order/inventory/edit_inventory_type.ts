import { $, definePage, VekApi, VekApiUI } from 'core';
import { form, save, text, today } from 'kit';
import { open } from '../../../_operations';

/** Begins a stock-take: for which day, and of all goods or some. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    form.fill('date', today());
    // This event comes when the new bill's editor is open. This page then closes, so that the editor leads back to the list.
    VekApiUI.addEventCallback('onCloseEditType', page.onCancel);
  },

  onDateChoose: () => form.chooseDate('date', { enddate: today() }),

  async onSure(): Promise<void> {
    const { date, type } = form.values();
    if (!date) return void VekApiUI.showToast('请选择盘点日期');
    const sent = { DEPOT_ID: VekApi.getLoginUser().DEPARTID, P0670_ID: 0, BILL_SETDATE: date, BILL_TYPE: type };
    const created = await save({ service: 'B559', params: sent, failed: '新增盘点单失败' });
    if (!created) return;
    const V_BILL_NO = text(created.data, 'V_BILL_NO');
    if (!V_BILL_NO) return void VekApiUI.showToast('新增盘点单失败');
    // Until the editor is open, a second tap would begin another bill.
    $('.primary').prop('disabled', true);
    open('inventory_add', '新增盘点', 'inventory_add', { V_BILL_NO, right: device.page.params.right });
  },

  onCancel: (): void => device.windows.close(),
});
