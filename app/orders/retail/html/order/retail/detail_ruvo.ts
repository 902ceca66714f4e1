// The customer can ask for an electronic invoice, by a code that the payment channel makes for the bill.
import { definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { Header, request, text } from 'kit';

const services = 'Dorv_Payment.dll/Dorv_Payment';
const title = '开电子发票';
let code_url = '';

/** A field stands in the channel's data or beside them. */
const fieldOf = ({ data, _s_ }: RequestResult, name: string) => text(data, name) || text(_s_, name);

async function offerInvoice(head: ServerRecord): Promise<void> {
  if (code_url) return;
  const bill = { bill_id: text(head, 'order_no') };
  const registered = await request(`${services}/Q71_Wosai__ReceiptOder`, bill);
  if (!registered.success) return VekApiUI.showToast(`同步电子发票订单信息失败【${registered.msg}】`);
  if (fieldOf(registered, 'enable') === '0') return;
  const code = await request(`${services}/Q71_Wosai__ReceiptQrUrl`, bill);
  code_url = fieldOf(code, 'QrUrl');
  if (!code_url) return VekApiUI.showToast(`生成电子发票开票二维码失败【${code.msg}】`);
  Header.setButton({ rightBtnText: title });
}

VekApi.on('getOrderDetail', offerInvoice);

definePage({
  onRightBtnClick({ val }: { val: string }) {
    if (val !== title) return;
    VekApiUI.openWindow('base', 'receiptOrderCode', { title, content: 'html/UI/qr_code', code_url, qr_hint: '扫码开电子发票' });
  },
});
