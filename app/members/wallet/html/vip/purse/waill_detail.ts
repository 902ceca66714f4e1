/*
 * Lists the changes of a wallet under two tabs, purchases and top-ups, and opens the page that
 * fits the tapped row. The tab decides which type is queried, how a row is titled and which method
 * its tap calls.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, shortTime, text } from 'kit';
import { changeOf } from '../../../_rows';

const { vip_id } = device.page.params;
/**
 * These values are sent as the type of the query and compared with the active tab, so both uses
 * must stay the same.
 */
const [topUps, purchases] = ['0', '1'];

/** What went into a member's wallet, and what she paid from it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.ThevipList();
  },

  ThevipList() {
    list({
      service: 'MiraBrelService.vip_purse.QueryVipPurseRecordService',
      tabs: { 消费记录: purchases, 充值记录: topUps },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: type }) => ({ vip_id, type, pageIndex, pageSize }),
      fields(record) {
        const change = { ...changeOf(record), purse_date: shortTime(text(record, 'purse_date')) };
        // Top-ups take their title from the record, with a general one if it has neither remark.
        return $('.vektab.active').attr('val') === purchases
          ? { ...change, tap: 'onBuy', title: change.PURSE_TEXT }
          : { ...change, tap: 'onTopUp', title: text(record, 'charge_remark', 'remark') || '钱包充值' };
      },
    });
  },

  onBuy: (record: ServerRecord) =>
    VekApiUI.openWindow('base', 'vipye_detail', {
      title: '订单详情',
      content: 'html/vip/purse/vipye_detail',
      p0670_id: text(record, 'p0670_id'),
      p1060_id: text(record, 'p1060_id'),
    }),

  onTopUp: (record: ServerRecord) =>
    VekApiUI.openWindow('base', 'top_up', {
      title: '订单详情',
      content: 'html/vip/purse/top_up',
      p1060_id: text(record, 'p1060_id'),
    }),
});
