import { $, definePage, VekApiUI } from 'core';
import { list, money, record, richText, text } from 'kit';
import { doCZKPay } from '../../_payment';

const { plan_id, headtitle, date } = device.page.params;
const services = 'MiraBrelService.drp.precard';

/** The cards of a plan, to look at. No page sells them, but one that does can take the money by this page's `doCZKPay`. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.plan').text(headtitle ?? '');
    $('.date').text(date ?? '');
    page.PlanDetail();
    page.PlanMeDetail();
  },

  PlanDetail: () =>
    record({
      service: `${services}.QueryPrecardPlanService`,
      query: { plan_id },
      fields(plan) {
        const content = text(plan, 'CONTENT');
        return { hasContent: content !== '', content: richText(content, 'uri') };
      },
    }),

  PlanMeDetail: () =>
    list({
      service: `${services}.PageQueryPlanSubListService`,
      query: { plan_id, pageIndex: 1, pageSize: 100 },
      fields: (card) => ({ price: money(text(card, 'iccard_psums')) }),
    }),

  doCZKPay,
});
