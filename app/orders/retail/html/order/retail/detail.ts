/*
 * Shows one retail sale through the shared `showBill`, adding the sender, the bill's code and the
 * parcel to each line. The loaded bill is kept in `head`, because a line alone doesn't tell the
 * receiver when its parcel is tracked.
 */
import { definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { showBill } from '../../../../_bill';
import { type Receiver, trackParcel } from '../../../../_couriers';
import { goodsOf, sumsOf } from '../../../../_goods';

const { params } = device.page;
let head: ServerRecord = {};

const courierOf = (line: ServerRecord) => text(line, 'ordersub_logistics', 'logistics_name');
const parcelOf = (line: ServerRecord) => text(line, 'ordersub_logistics_no', 'logistics_no');

/**
 * Type "2" without a sender or department name gives "全渠道发货". Other types show the department, or
 * nothing.
 */
function senderOf(line: ServerRecord): string {
  const isByChannel = ['2', '全渠道'].includes(text(line, 'sent_type'));
  return isByChannel ? text(line, 'sent_name', 'department_name') || '全渠道发货' : text(line, 'department_name');
}

function lineFields(line: ServerRecord): ServerRecord {
  const [sender, code] = [senderOf(line), text(params, 'order_code')];
  // An empty value drops its row. The tracking button belongs to the parcel's row, so a line
  // without a parcel number doesn't offer it.
  const more = html`
    ${sender && html`<div class="row-line">店铺 <span class="sender">${sender}</span></div>`}
    ${code && html`<div class="row-line">单号 <span class="order_code">${code}</span></div>`}
    ${parcelOf(line) && html`<div class="row-line wrap">快递 ${courierOf(line)} ${parcelOf(line)}</div><button type="button" class="btn small soft" tap="trackParcel">查看物流</button>`}`;
  return { goods: goodsOf(line, more), sums: sumsOf(line) };
}

const receiverOf = (bill: ServerRecord): Receiver => ({
  link_name: text(bill, 'link_name', 'bill_cnee'),
  link_tel: text(bill, 'link_tel', 'bill_cnee_tel'),
  link_addr: text(bill, 'link_addr', 'bill_cnee_addr'),
});

/** Shows one sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // When this page was opened from the payment page, nothing is left to do there.
    setTimeout(() => device.windows.close('paycode'), 500);
    showBill({
      service: 'keloBrelService.service.sale.SalesInvoiceDecailQueryService',
      query: { order_id: text(params, 'order_id') },
      lineFields,
      receiverOf,
      loaded(loaded) {
        head = loaded;
        // Hands the bill to listeners of this event, such as the one that offers an electronic
        // invoice. The array is the list of their arguments.
        VekApi.fire('getOrderDetail', [head]);
      },
    });
  },

  trackParcel(line: ServerRecord) {
    // Calls the imported function, not this method, whose name is only a property of the object.
    trackParcel(courierOf(line), parcelOf(line), receiverOf(head));
  },
});
