import { $, Brel, definePage, getCommonNumber, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, number, oneOrMany, record, request, text } from 'kit';
import { askOfMembers, chosenDays, user_id } from '../../_scope';
import { weekChart } from '../../_weeks';

const path = 'MiraBrelService.clerk';
const { clerk_id, department_id } = device.page.params;

const whose = () => ({ user_id, clerk_id, department_id });
const asked = () => ({ ...chosenDays(), ...whose() });

let panels: { restart(): Promise<void> }[] = [];

/** A clerk's sales, and how she looks after her members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Brel.on('CommonTabClick', () => page.refresh());
    panels = [page.getSumSales2(), page.getVipDatas()];
    panels.push(weekChart({ service: `${path}.QueryClerkMonthSaleService`, query: whose, hasTargets: false }));
    void page.getVipInfos();
  },

  /** Loads all figures anew. The old ones are removed at once, because they belong to another period. */
  refresh() {
    for (const panel of panels) void panel.restart();
  },

  getSumSales2: () =>
    record({
      service: `${path}.QueryClerkSaleDataService`,
      at: '.ability',
      row: 'ability',
      query: asked,
      fields: (figures) => ({
        ...Object.fromEntries(
          ['sale_bill', 'sale_num', 'ldl', 'kdj', 'jdj', 'discount'].map((name) => [name, number(figures, name)]),
        ),
        sale_sum: getCommonNumber(number(figures, 'sale_sum'), '', 2, 0, 1, '1'),
      }),
    }),

  /**
   * The number of the clerk's members. The server tells a clerk only her own number, so the card is hidden on a colleague's
   * page.
   */
  getVipDatas: () =>
    record({
      service: (params) =>
        askOfMembers(params, (scope) => {
          $('.service-card').toggleClass('dn', String(scope.clerk_id) !== String(clerk_id));
          return request(`${path}.QueryClerkVipDataService`, scope);
        }),
      at: '.service',
      row: 'service',
      query: asked,
      fields: (figures) => ({ vip_count: number(figures, 'vip_count') }),
    }),

  async getVipInfos(): Promise<void> {
    VekApiUI.loader.show();
    const result = await request(`${path}.QueryClerkIntroduceService`, { clerk_id, department_id });
    const [clerk] = result.success ? oneOrMany(result.data) : [];
    if (clerk) page.setDatas(clerk);
    // Without an answer the clerk's figures are worth reading all the same.
    else if (result.unanswered)
      $('.profile')
        .empty()
        .append(failureBlock('nodata failed', result, page.getVipInfos));
    else void VekApiUI.showToast('获取导购信息失败', () => device.windows.close(), 1000);
  },

  setDatas(clerk: ServerRecord) {
    draw('.profile', 'profile', clerk, () => ({
      hired: dayOf(text(clerk, 'user_hire_date')),
      sold: Vek.getFormatNumberString(text(clerk, 'sale_sum')),
    }));
  },
});
