import { definePage, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { money, number, oneOrMany, record, request, text } from 'kit';

const { id = '', op_type } = device.page.params;
const kind = { 1: '补货', 2: '退货' }[String(op_type)] ?? '';

/** Reads the bill. The server's own words about a failure mean nothing to the clerk, so they are replaced. */
async function askBill(params: ServerRecord): Promise<RequestResult> {
  const result = await request('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_SaveResult', params);
  const [bill] = oneOrMany(result.data);
  if (result.success && text(bill, 'P0670_ID')) return { ...result, data: bill };
  const msg = `获取${kind}单信息失败`;
  void VekApiUI.showToast(msg, 1000);
  return { success: false, msg, data: null };
}

/** The bill that the marked goods have become. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.getInfo();
  },

  getInfo() {
    record({
      service: askBill,
      query: { P0670_ID: id },
      fields: (bill) => ({ TYPE_NAME: kind, sum: money(number(bill, 'BILL_SSUM')) }),
    });
  },
});
