/*
 * Shows one deal in parts that load separately: the bill with its lines, the consignee, and the
 * customer's post if the page was opened with a photoshow_id. actionOf gives a line at most one
 * action; lineFields uses it for the button and onLine asks it again, so label and effect agree.
 * The consignee's record is also kept in `delivery`, since tracking a parcel needs the receiver.
 * When the event `shipped` arrives, every part reloads.
 */
import { $, Dates, definePage, html, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { mediaGrid, record, recordOf, request, rowsOf, text } from 'kit';
import { hasLinkedGoods, isOfficial } from '../../../../../community/shared/show';
import { showBill } from '../../../../_bill';
import { type Receiver, trackParcel } from '../../../../_couriers';
import { goodsOf } from '../../../../_goods';
import { deliveries, shipped, shippingOf, shippingTags, shop } from '../../../_deal';

const { params } = device.page;
const [bill_id, photoshow_id] = [text(params, 'bill_id'), text(params, 'photoshow_id')];

/**
 * The first two are compared directly with a line's storeState. '3' is set only by actionOf
 * itself, for lines that can be tracked.
 */
const [toRecord, toView, toTrack] = ['1', '2', '3'];
const actionNames = { [toRecord]: '处理', [toView]: '处理信息', [toTrack]: '查看物流' };

/**
 * Stays an empty record until the consignee part has loaded; each reload replaces it.
 */
let delivery: ServerRecord = {};

const receiver = (info: ServerRecord): Receiver => ({
  link_name: text(info, 'billCnee'),
  link_tel: text(info, 'billCneeTel'),
  link_addr: ['Province', 'City', 'Area', 'Addr'].map((part) => text(info, `billCnee${part}`)).join(''),
});

/** The one thing that can be done with a line; empty when there is none. */
function actionOf(line: ServerRecord): string {
  // The store's own state wins, even if the line has a parcel number. Otherwise tracking needs all
  // three conditions: with byChannel true, localState '0' and a number the result is '3'; without
  // the number it is empty.
  const { byChannel, storeState } = shippingOf(line);
  if (storeState === toRecord || storeState === toView) return storeState;
  return byChannel && text(line, 'localState') !== '1' && text(line, 'ordersub_logistics_no') ? toTrack : '';
}

function lineFields(line: ServerRecord): ServerRecord {
  const { byStore, shipper, state, sums } = shippingOf(line);
  const action = actionOf(line);
  // The user's own department stands in only for lines that the store ships. For others an empty
  // place leaves the row out.
  const place = text(line, 'sendPlace') || (byStore ? text(VekApi.getLoginUser().DEPOTINF, 'DEPARTMENT_NAME') : '');
  // The pattern also matches an ending that is already there, so the suffix appears once: "本店" and
  // "本店发货" both give "本店发货".
  const more = html`
    ${place && html`<div class="row-line">${place.replace(/(发货)?$/, '发货')}</div>`}
    ${shippingTags(shipper, state)}
    ${action && html`<button type="button" class="btn small ${action === toRecord ? 'primary' : 'soft'}">${actionNames[action]}</button>`}`;
  return { goods: goodsOf(line, more), sums, logistics_val: action };
}

function showFields(show: ServerRecord): ServerRecord {
  const day = text(show, 'saleDate');
  // The time keeps hours and minutes only: "14:05:33" becomes "14:05". An empty day skips the
  // formatter.
  return {
    saleDate: day && Dates.getFormatDateString(day, false),
    saleTime: text(show, 'saleTime').split(':').slice(0, 2).join(':'),
    photos: mediaGrid(rowsOf(Vek.getVal(show, 'PHOTOES', '1')).map((photo) => ({ path: text(photo, 'imgUrl') }))),
    publishType: isOfficial(show) ? '官方' : '',
    isReleClo: hasLinkedGoods(show) ? '关联商品' : '',
  };
}

/** The post through which the customer has bought. */
function showPhotoShow() {
  $('.photo-show').removeClass('dn');
  return record({
    async service(query) {
      const result = await request('keloBrelService.service.photoshow.QueryPhotoShowForDretailService', query);
      // An answer without a photoshowId counts as having no data, while its success flag and
      // message are kept.
      return text(recordOf(result.data), 'photoshowId') ? result : { ...result, data: null };
    },
    query: { photoshowId: photoshow_id },
    at: '.show',
    row: 'show',
    fields: showFields,
  });
}

async function openShipment(): Promise<void> {
  VekApiUI.loader.show();
  const { success, msg, data } = await request(deliveries, { billId: bill_id });
  const infos = recordOf(data);
  if (!success) void VekApiUI.showToast(msg || '查询数据失败');
  else if (text(infos, 'billId')) {
    // The whole record travels in `infos`. The window logistics_info reads it from there and makes
    // no request of its own.
    VekApiUI.openWindow('base', 'order_share_logistics_info', {
      title: '处理',
      content: 'html/order/share/logistics_info',
      infos,
    });
  }
}

/** One deal: its bill, to whom it goes, and who ships each of its lines. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const parts = [
      showBill({
        service: `${shop}.QueryClerkShareSaleDetailService`,
        query: { orderId: text(params, 'order_id', 'p0670_id', 'bill_id'), invoiceId: '' },
        lineFields,
      }),
      record({
        service: deliveries,
        query: { billId: bill_id },
        at: '.consignee',
        row: 'consignee',
        fields: receiver,
        loaded: (info) => void (delivery = info),
      }),
      ...(photoshow_id ? [showPhotoShow()] : []),
    ];
    // The logistics window sends this event after a successful save, which can change both the
    // lines' actions and the delivery.
    VekApiUI.addEventCallback(shipped, () => parts.forEach((part) => void part.reload()));
  },

  async onLine(line: ServerRecord) {
    const action = actionOf(line);
    if (action === toRecord) {
      VekApiUI.openWindow('base', 'order_share_logistics', { title: '处理', content: 'html/order/share/logistics', bill_id });
    }
    if (action === toTrack)
      trackParcel(text(line, 'ordersub_logistics'), text(line, 'ordersub_logistics_no'), receiver(delivery));
    if (action === toView) await openShipment();
  },

  openPhotoShow() {
    VekApiUI.openWindow('base', 'photoshowInfo', { title: '美照详情', content: 'html/user/photoshow', photoshow_id });
  },
});
