import { definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { showBill } from '../../../../_bill';
import { trackParcel } from '../../../../_couriers';
import { goodsOf, sumsOf } from '../../../../_goods';

const { params } = device.page;
let head: ServerRecord = {};

const courierOf = (line: ServerRecord) => text(line, 'ordersub_logistics', 'logistics_name');
const parcelOf = (line: ServerRecord) => text(line, 'ordersub_logistics_no', 'logistics_no');

function senderOf(line: ServerRecord): string {
  const isByChannel = ['2', '全渠道'].includes(text(line, 'sent_type'));
  return isByChannel ? text(line, 'sent_name', 'department_name') || '全渠道发货' : text(line, 'department_name');
}

function lineFields(line: ServerRecord): ServerRecord {
  const more = html`
    <div class="row-line sender">${senderOf(line)}</div>
    <div class="row-line order_code">${text(params, 'order_code')}</div>
    ${parcelOf(line) && html`<div class="row-line">${courierOf(line)} ${parcelOf(line)}</div><button type="button" class="btn small soft" tap="trackParcel">查看物流</button>`}`;
  return { goods: goodsOf(line, more), sums: sumsOf(line) };
}

/** One sale, to be read. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Who comes from taking the money has nothing more to do there.
    setTimeout(() => device.windows.close('paycode'), 500);
    showBill({
      service: 'keloBrelService.service.sale.SalesInvoiceDecailQueryService',
      query: { order_id: text(params, 'order_id') },
      lineFields,
      loaded(loaded) {
        head = loaded;
        VekApi.fire('getOrderDetail', [head]);
      },
    });
  },

  trackParcel(line: ServerRecord) {
    trackParcel(courierOf(line), parcelOf(line), {
      link_name: text(head, 'link_name', 'bill_cnee'),
      link_tel: text(head, 'link_tel', 'bill_cnee_tel'),
      link_addr: text(head, 'link_addr', 'bill_cnee_addr'),
    });
  },
});
