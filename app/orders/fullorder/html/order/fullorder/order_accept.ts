import { $, definePage, getSystemParameter, html, openScanner, queryParameter, type ServerRecord, VekApiUI } from 'core';
import { list, type List, onDoubt, record, save, text, worded } from 'kit';
import { finish } from '../../../../../stock/shared/changes';
import { callConsignee, consigneeOf } from '../../../_consignee';
import { scannedRow, sendScan } from '../../../_scanning';
import { ofSubOrder } from '../../../_services';

const billsub_id = () => text(device.page.params, 'billsub_id') || text(queryParameter, 'billsub_id');
let lines: List<ServerRecord>;
let isAccepted = false;

const stockOf = (line: ServerRecord) =>
  html`<div class="tags">${text(line, 'STOCKSTART') === '0' ? html`<i class="tag danger">无库存</i>` : html`<i class="tag">可发货</i>`}</div>`;

/** In some companies codes may be typed. The footer then makes room for the keyboard. */
async function offerTyping(): Promise<void> {
  if ((await getSystemParameter('5068')) !== '1') return;
  const box = $<HTMLInputElement>('#code').prop('readonly', false);
  $('.hint').addClass('dn');
  VekApiUI.bindInput(box, {
    onfocus: () => void $('.foot-bar').addClass('dn'),
    onblur() {
      setTimeout(() => $('.foot-bar').toggleClass('dn', box.is(':focus')), 500);
      void page.getScanner(this.value);
    },
    onkeyup({ key }) {
      if (key === 'Enter') this.blur();
    },
  });
}

/** Accepts a sub-order, after the clerk has had each of its pieces in her hand. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    void offerTyping();
    record({
      service: worded(`${ofSubOrder}/Q71_Output_OrderUserInfo`, '获取收货人信息失败'),
      query: { billsub_id: billsub_id() },
      at: '.consignee',
      row: 'consignee',
      fields: (consignee) => ({ facts: consigneeOf(consignee) }),
    });
    lines = list({
      service: worded(`${ofSubOrder}/Q71_Output_FCScanAcceptOrders`, '获取商品列表失败'),
      pageSize: 100,
      query: ({ page: wanted, size: pageSize }) => ({ billsub_id: billsub_id(), pageIndex: wanted - 1, pageSize }),
      fields: (line) => ({ row: scannedRow(line, stockOf(line)) }),
    });
    // The counts have to be right: a clerk who sees an old one scans the piece again, and the parcel leaves one piece short.
    onDoubt(lines.reload);
  },

  callConsignee,
  onKeyBackCall: finish,

  scan: () => void openScanner((code) => page.getScanner(code)),

  async getScanner(code: unknown) {
    // The box is emptied, because leaving it would scan its text again.
    $('#code').val('');
    const clothing_id = typeof code === 'string' && code.trim();
    if (!clothing_id) return;
    const params = { billsub_id: billsub_id(), clothing_id };
    if (await sendScan(`${ofSubOrder}/Q71_Updtae_FCScanOrder`, params, '扫描接单：添加商品失败')) lines.refresh();
  },

  async onAccept() {
    const order = { billsub_id: billsub_id() };
    const service = `${ofSubOrder}/Q71_Input_FCScanAcceptOrders`;
    if (isAccepted || !(await save({ service, params: order, done: '接单成功', failed: '扫描接单失败' }))) return;
    isAccepted = true;
    VekApiUI.answer(order);
    setTimeout(() => device.windows.close(), 500);
    const content = 'html/order/fullorder/order_deliver';
    const { picksub_id, order: pickOrder } = device.page.params;
    const params = { title: '扫描-发货', content, ...order, picksub_id, order: pickOrder };
    VekApiUI.openWindow('base', `full_order_deliver_${order.billsub_id}`, params);
  },
});
