/*
 * Shows a purchase from the wallet, in two steps: the record fills the page, and once loaded it is
 * passed on to draw the goods, which come within the same reply. No second request is made for
 * them.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, money, record, rowsOf, text, timeOf } from 'kit';
import { changeOf } from '../../../_rows';

const { p0670_id, p1060_id } = device.page.params;

/** A purchase that was paid from the wallet, with its goods. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: 'MiraBrelService.vip_purse.QueryVipPurseBillDetailService',
      query: { p0670_id, p1060_id },
      fields: (bill) => ({
        ...changeOf(bill),
        purse_date: timeOf(text(bill, 'purse_date')),
        sale_sum: money(text(bill, 'sale_sum')),
        vip_purse: money(text(bill, 'vip_purse')),
      }),
      loaded: page.xsdetail,
    });
  },

  // Runs after the record has loaded, because the goods are read from the bill itself.
  xsdetail(bill: ServerRecord) {
    draw('.goods', 'goods', rowsOf(VekApi.getVal(bill, 'chlist', '1')), (line) => ({
      billsub_sprice: money(text(line, 'billsub_sprice')),
    }));
  },
});
