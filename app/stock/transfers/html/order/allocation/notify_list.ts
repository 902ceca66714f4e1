/*
 * Lists the notices sent to the user's store, from which one can be opened for shipping or its
 * store phoned. The list reloads when the shipping page reports that a bill has ended.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, stateLook, text } from 'kit';
import { shipNotice } from '../../../_notices';

/** What other stores want from this one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const notices = list({
      service: 'BAAA',
      pageSize: 10,
      query: ({ start, end }) => ({ depot_id: VekApi.getLoginUser().DEPARTID, start, end }),
      fields: (notice) => ({
        phone: text(notice, 'DEPARTMENT_MOBILE', 'DEPARTMENT_TEL'),
        look: stateLook(text(notice, 'STATE_NAME')),
      }),
    });
    // The name must match the event that the shipping page sends.
    VekApiUI.addEventCallback('ReloadAllocationNotifyList', notices.refresh);
  },

  toDetail: (notice: ServerRecord) => shipNotice(text(notice, 'P0670_ID'), text(notice, 'full_order_id')),

  doPhoneCall(_notice: ServerRecord, button: HTMLElement) {
    const number = $(button).find('.phone').text().trim();
    // A row without a number does nothing when tapped here.
    if (number) void device.phone.call(number);
  },
});
