import { $, definePage, VekApi, VekApiUI } from 'core';
import { dayOf, form, type LookUp, number, oneAtATime, rowsOf, save, text, today } from 'kit';
import { open } from '../../../_operations';

/** Begins a stock-take: for which day, and of all goods or some. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    form.fill('date', today());
    // The editor of the new bill has come up, and going back leads from there to the list.
    VekApiUI.addEventCallback('onCloseEditType', page.onCancel);
  },

  onDateChoose: () => form.chooseDate('date', { enddate: today() }),

  /** Her own bill of this kind in which nothing is counted yet: if it isn't the new one, it serves as well. */
  lookFor: (date: string, type: string): LookUp => ({
    service: 'B551',
    params: { pageIndex: 1, pageSize: 10, depot_id: VekApi.getLoginUser().DEPARTID, start: 0, end: 10 },
    found({ data }) {
      const bills = rowsOf(data);
      const bill = bills.find(
        (one) =>
          dayOf(text(one, 'BILL_SETDATE')) === date &&
          text(one, 'BILL_TYPE') === type &&
          text(one, 'BILL_CREATE_NAME') === VekApi.getLoginUser().USERNAME &&
          !number(one, 'BILL_STATE') &&
          !number(one, 'BILL_NUM'),
      );
      if (bill) return { V_BILL_NO: text(bill, 'P0670_ID') };
      return bills.length < 10 ? false : undefined;
    },
  }),

  onSure: oneAtATime(async (): Promise<void> => {
    const { date, type } = form.values();
    if (!date) return void VekApiUI.showToast('请选择盘点日期');
    const sent = { DEPOT_ID: VekApi.getLoginUser().DEPARTID, P0670_ID: 0, BILL_SETDATE: date, BILL_TYPE: type };
    const created = await save({ service: 'B559', params: sent, failed: '新增盘点单失败', lookUp: page.lookFor(date, type) });
    if (!created) return;
    const V_BILL_NO = text(created.data, 'V_BILL_NO');
    if (!V_BILL_NO) return void VekApiUI.showToast('新增盘点单失败');
    // Until the editor has come up, a second tap would begin another bill.
    $('.primary').prop('disabled', true);
    open('inventory_add', '新增盘点', 'inventory_add', { V_BILL_NO, right: device.page.params.right });
  }),

  onCancel: (): void => device.windows.close(),
});
