import { $, definePage, VekApi, VekApiUI } from 'core';
import { request, text } from 'kit';
import { pager } from './_pager';

/** The pages for bills, by the code of the bill's type. */
const bills: Record<string, (id: string) => [window: string, params: Record<string, string>]> = {
  15: (bill_id) => ['order_allocation_notify_list', { title: '调货通知', content: 'html/order/allocation/notify_list', bill_id }],
  100: (billsub_id) => ['full_order_detail', { title: '订单详情', content: 'html/order/fullorder/detail', billsub_id }],
};

/** Shows the store's messages about bills over the main window. */
export const page = definePage({
  ready() {
    pager.start((message) => void $('.words').text(text(message, 'msg_content')));
  },

  toView() {
    const message = pager.current();
    if (!message) return pager.doClose();
    const left = pager.drop();
    const [msg_id, depot_id] = [text(message, 'msg_id'), VekApi.getLoginUser().DEPARTID];
    // The user needn't wait until the server has noted that the message was read.
    if (msg_id && depot_id) void request('BC62', { depot_id, msg_id });
    const bill = String(message.msg_type) === '0' && message.bill_id && bills[String(message.bill_type)];
    if (bill) {
      const [name, params] = bill(String(message.bill_id));
      VekApiUI.openWindow('base', name, params);
    }
    if (!left) pager.doClose();
  },
});
