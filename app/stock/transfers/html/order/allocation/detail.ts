/*
 * Shows a notice read-only and leads on to shipping it. The foot bar appears once the head is
 * there, because its button needs the head's order number.
 */
import { $, definePage, type ServerRecord } from 'core';
import { text } from 'kit';
import { notice } from '../../../_kinds';
import { shipNotice } from '../../../_notices';
import { showBill } from '../../../_viewer';

let head: ServerRecord;

/** A transfer notice with its goods. */
export const page = definePage({
  ready() {
    showBill({ ...notice, lines: { code: 'B6JC', part: { start: 0, end: 1000 } } }, (found) => {
      head = found;
      $('.foot-bar').removeClass('dn');
    });
  },

  toDetail: () => shipNotice(text(device.page.params, 'p0670_id'), text(head, 'full_order_id')),
});
