import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { request, rowsOf, text } from 'kit';
import { drawDelivery, prefill, sendByCourier, showCourier } from '../../../_delivery';
import { linesOfPickOrder, pickOrders } from '../../../_pickOrders';

const { params } = device.page;
const billsub_id = text(params, 'billsub_id');
let picksub_id = '';

async function rowsFrom(service: string, query: ServerRecord): Promise<ServerRecord[]> {
  const { success, msg, data } = await request(service, query);
  if (!success) throw new Error(msg || '查询数据失败');
  return rowsOf(data);
}

/** Whether a pick order holds the sub-order. If the list doesn't name the sub-order with the lines, the lines are asked for. */
async function holdsSubOrder(order: ServerRecord): Promise<boolean> {
  const listed = rowsOf(Vek.getVal(order, 'SUBLIST', '1'));
  const { service, query } = linesOfPickOrder(text(order, 'PICKSUB_ID'));
  const lines = text(listed[0], 'BILLSUB_ID') ? listed : await rowsFrom(service, query);
  return lines.some((line) => text(line, 'BILLSUB_ID') === billsub_id);
}

/** The pick order of the sub-order. If the opener doesn't name it, it is searched for among those of the store. */
async function findPickOrder(): Promise<ServerRecord> {
  if (text(params, 'picksub_id')) return { ...params.order, PICKSUB_ID: text(params, 'picksub_id') };
  for (let wanted = 1; billsub_id; wanted++) {
    const orders = await rowsFrom(pickOrders.service, pickOrders.query(wanted));
    const holds = await Promise.all(orders.map(holdsSubOrder));
    if (holds.includes(true)) return orders[holds.indexOf(true)];
    if (orders.length < pickOrders.pageSize) break;
  }
  throw new Error('没有找到该订单的配货单');
}

async function load(): Promise<void> {
  VekApiUI.loader.show();
  try {
    const order = await findPickOrder();
    picksub_id = text(order, 'PICKSUB_ID');
    showCourier(order);
    await prefill(picksub_id);
  } catch (error) {
    $('.hint').text(`${(error as Error).message}，点击重试`);
  }
  $('.hint').toggleClass('dn', Boolean(picksub_id));
  VekApiUI.loader.hide(0);
}

/** Sends a sub-order with the courier that it has been given. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    drawDelivery();
    void load();
  },

  load,

  async confirm() {
    if (picksub_id) await sendByCourier(picksub_id);
    else void VekApiUI.showToast('发货失败');
  },
});
