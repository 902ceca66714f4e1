/*
 * Lists deals in pages of 15 under tabs with counts. Choosing a tab stores its queryType and
 * reloads the list, whose query adds that type to the ids of user and store and to the search
 * text. The event `shipped` refreshes the list, and openDeal hands a deal's ids to the detail
 * window.
 */
import { definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, rowsOf, text } from 'kit';
import { goodsOf, yuan } from '../../../../_goods';
import { countedTabs } from '../../../../_tabs';
import { ownId, ownStore } from '../../../../_user';
import { shipped, shippingOf, shippingTags, shop } from '../../../_deal';

/**
 * Undefined until ready has built the list. The callbacks are registered earlier, so they use `?.`
 * and do nothing before that.
 */
let deals: List<ServerRecord> | undefined;
let queryType = '';

function lineOf(line: ServerRecord) {
  const { byChannel, byStore, shipper, state, storeState, sums } = shippingOf(line);
  // A line shipped by neither channel nor store gets an empty state.
  const tags = shippingTags(shipper, byChannel || byStore ? state : '');
  return html`<div class="row top" add_logistics="${storeState === '1' ? '1' : ''}">${goodsOf(line, tags)}${sums}</div>`;
}

/** What customers have bought in the store's WeChat shop through goods that the user has shared. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback(shipped, () => deals?.refresh());
    const loadCounts = countedTabs(
      `${shop}.QueryClerkShareDealNumsService`,
      { 待我处理: 'pendingNum', 待全渠道发货: 'channelPendingNum', 全部成交: 'totalNum' },
      (type) => {
        queryType = type;
        deals?.reload();
      },
    );
    deals = list({
      service: `${shop}.QueryClerkShareDealService`,
      pageSize: 15,
      query({ page: pageIndex, size: pageSize, search: invoiceId }) {
        const wanted = { clerkId: ownId(), depotId: ownStore(), invoiceId };
        // Only a request for the first page renews the counts. They get the same filters but no
        // queryType, as they cover all tabs at once.
        if (pageIndex === 1) void loadCounts(wanted);
        return { pageIndex, pageSize, ...wanted, queryType };
      },
      fields: (deal) => ({
        lines: html`${rowsOf(Vek.getVal(deal, 'decailist', '1')).map(lineOf)}`,
        due: yuan(deal, 'order_ssums'),
        paid: yuan(deal, 'order_fsums'),
      }),
    });
  },

  openDeal(deal: ServerRecord) {
    const params = { bill_id: text(deal, 'bill_id'), photoshow_id: text(deal, 'photoshow_id') };
    if (params.bill_id)
      VekApiUI.openWindow('base', 'order_share_detail', { title: '零售单详情', content: 'html/order/share/detail', ...params });
  },
});
