import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { draw, latest, onDoubt, recordOf, request, save, text } from 'kit';
import { goodsRow, yuan } from '../../../../_goods';
import { linesLoader, offerRetry } from '../../../../_loading';
import { callConsignee, consigneeOf } from '../../../_consignee';
import { ofSubOrder } from '../../../_services';

const { params } = device.page;
const billsub_id = text(params, 'billsub_id');
const listWindow = 'full_order_center';
/** The order with its courier, for the page that sends it. */
let order: ServerRecord | undefined;
/** The reason that was typed for a rejection that failed. The dialog offers it again. */
let unsentReason = '';

function setState(state: string): void {
  $('.foot-bar').attr('state', state);
  const stages = $('.stage').toArray();
  const current = stages.findIndex((stage) => stage.getAttribute('state') === state);
  if (current < 0) return;
  stages.forEach((stage, at) => {
    $(stage)
      .toggleClass('done', at < current)
      .toggleClass('active', at === current)
      .children('i')
      .html(at < current ? html`<i class="icon-check"></i>` : html`${at + 1}`);
  });
  $('.stages').scrollLeft(stages[current].offsetLeft);
}

const orderFields = (order: ServerRecord) => ({
  order_id: billsub_id,
  sum: yuan(order, 'sumprice'),
  remark: text(order, 'BILL_ORDER_REMARK', 'bill_client_remark'),
});

const sections = {
  order: { missing: '获取单据数据失败，点击重试', draw: (order: ServerRecord) => draw('.order', 'order', order, orderFields) },
  consignee: {
    missing: '获取收货人信息失败，点击重试',
    draw: (order: ServerRecord) => draw('.consignee', 'consignee', order, () => ({ facts: consigneeOf(order) })),
  },
};
type Section = keyof typeof sections;

/** The sections that the next answer fills. */
const wanted = new Set<Section>();

const readOrder = latest(() => request(`${ofSubOrder}/Q71_Output_FCOrderDetails`, { billsub_id }));

async function loadOrder(...names: Section[]): Promise<void> {
  for (const name of names) wanted.add(name);
  VekApiUI.loader.show();
  const result = await readOrder();
  if (!result) return;
  order = result.success ? recordOf(result.data) : undefined;
  setState(text(order, 'BILLSUB_STATE'));
  for (const name of wanted) {
    if (order) sections[name].draw(order);
    else offerRetry(`.${name}`, sections[name].missing, () => loadOrder(name));
  }
  wanted.clear();
}

const loadGoods = linesLoader({
  at: '.goods',
  service: `${ofSubOrder}/Q71_Output_FCOrderStyleList`,
  params: { billsub_id },
  fields: (line) => ({ row: goodsRow(line) }),
  missing: '暂无商品数据，点击重试',
});

/** Opens the page of an action. True when the action is done. */
async function act(action: 'accept' | 'deliver', title: string, eventName: string): Promise<boolean> {
  if (!billsub_id) return false;
  // Without a courier the order isn't handed over, and that page looks for it by itself.
  const pickOrder = text(order, 'LOGISTICS_ID') ? { picksub_id: text(order, 'PICKSUB_ID'), order } : {};
  const given = { title, content: `html/order/fullorder/order_${action}`, billsub_id, ...pickOrder };
  const answer = await VekApiUI.ask({
    url: 'base',
    name: `full_order_${action}_${billsub_id}`,
    inWindow: true,
    eventName,
    params: given,
  });
  return answer !== undefined;
}

/** The part of a customer's order that one store fulfils. A message leads here. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // An acceptance leads on to the delivery page, which sends no answer. So the order is read whenever this page is shown.
    VekApiUI.onWindowShow(page.reload);
    onDoubt(page.reload);
    page.reload();
  },

  reload() {
    $('.foot-bar').attr('state', '');
    void loadOrder('order', 'consignee');
    void loadGoods();
  },

  callConsignee,

  async onAccept() {
    if (await act('accept', '扫描-接单', 'onFullOrderAccept')) page.reload();
  },

  async onDeliver() {
    if ((await act('deliver', '扫描-发货', 'onFullOrderDeliver')) && page.onKeyBackCall()) device.windows.close();
  },

  async onReject() {
    if (!billsub_id) return;
    const answer = await VekApiUI.showInputDialog({ textTitle: '驳回原因', textSize: 16, textDefault: unsentReason, rows: 3 });
    if (!answer || answer.index === -1) return;
    const reject_reason = String(answer.value ?? '').trim();
    if (!reject_reason) return void VekApiUI.showToast('驳回原因不能为空');
    const isDone = await save({
      service: `${ofSubOrder}/Q71_Update_OrderReject`,
      params: { billsub_id, reject_reason },
      failed: '订单驳回失败',
    });
    unsentReason = isDone ? '' : reject_reason;
    if (isDone) page.reload();
  },

  /** Goes back to the store's other orders. False: the window stays until their list covers it. */
  onKeyBackCall(): boolean {
    if (params.preWin === listWindow) return true;
    VekApiUI.openWindow('base', listWindow, { title: '全渠道订单中心', content: 'html/order/fullorder/list_process' });
    setTimeout(() => device.windows.close(), 1000);
    return false;
  },
});
