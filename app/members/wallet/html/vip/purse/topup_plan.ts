/*
 * Lists the store's schemes page by page and starts a top-up when an amount is tapped. The tiles
 * are drawn from the same rows that a tap reads again, so the position of a tile is enough to find
 * its amount.
 */
import { $, definePage, getTemplateHtml, type ServerRecord, VekApi, VekApiUI } from 'core';
import { figure, list, money, number, rowsOf, text } from 'kit';
import { finishTopUps, onKeyBackCall, schemeQuery, topUp } from '../../../_topUp';

const amountsOf = (scheme: ServerRecord) =>
  rowsOf(VekApi.getVal(scheme, 'subList', '1')).map((one) => ({
    detail_id: text(one, 'detail_id'),
    amount: number(one, 'amount'),
    price: number(one, 'price'),
  }));

/** The store's top-up schemes, each with its fixed amounts. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.planList();
    void finishTopUps();
  },

  planList() {
    list({
      service: 'MiraBrelService.vip_purse.QueryVipChargeSchemeListService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ ...schemeQuery(), pageIndex, pageSize }),
      fields: (scheme) => {
        const amounts = amountsOf(scheme).map((one) => ({ ...one, credited: money(one.amount), paid: money(one.price) }));
        return { amounts: getTemplateHtml($('#amount').html(), amounts) };
      },
    });
  },

  onalert: (scheme: ServerRecord) =>
    VekApiUI.ask({
      url: 'html/vip/purse/vip_alert',
      name: 'vip_alert',
      eventName: 'onvip_alertshow',
      params: { scheme_id: text(scheme, 'scheme_id') },
    }),

  onclickMe(scheme: ServerRecord, tile: HTMLElement) {
    // Relies on the tiles being siblings in the order of `amountsOf`, with no other element before
    // them.
    const { detail_id, amount, price } = amountsOf(scheme)[$(tile).index()]!;
    const title = text(scheme, 'title');
    // The price is what she pays and the amount is what she gets: 500 and 550 lead to a reward of
    // 50.
    void topUp(
      { scheme: title, detail_id, paid: price, credited: amount, reason: title },
      { title, msg: `会员钱包充值${figure(amount)}` },
    );
  },

  onKeyBackCall,
});
