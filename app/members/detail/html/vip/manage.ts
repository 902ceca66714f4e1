/*
 * Puts its own markup into the body and lays a simpler set of methods over the member page,
 * starting with what `plainer` makes of `base`. The spread comes first, so the methods written out
 * below it win. Figures still come from `base` and are then narrowed down, while the month chart
 * is filled from its own service.
 */
import { $, basePage, Brel, changePage, toChineseNum } from 'core';
import { number, request, rowsOf } from 'kit';
import { thisYear } from '../../_chartKinds';
import { type memberCharts, monthsFailed } from '../../_charts';
import { vip_id } from '../../_member';
import { plainer, withoutTap } from '../../_plainer';
import { fillSection } from '../../_section';
import { care, type memberTabs, recommended, remarks, tagsByBrand, wardrobe } from '../../_tabs';
import markup from './index.html';
import './index';
import type { page } from './index';

$(document.body).html(markup);

const base = basePage<typeof page & typeof memberTabs & typeof memberCharts>();
const ofMember = ['vip_retail_sums', 'history_sale_num', 'vip_lastbuy_date', 'vip_score', 'total'];
const inFull = ['vip_retail_sums', 'vip_score'];
/**
 * Stands in when the server sends no months. The field `year` holds the number of the month, 1 to
 * 12, as it does in the server's rows.
 */
const noMonths = Array.from({ length: 12 }, (_, at) => ({ year: at + 1 }));

/** The earlier form of the member's page. Everything that it shows comes from the member's own record. */
changePage<typeof base>({
  ...plainer(base),
  getVipBaseInfos: async () => {},
  describe: (member) => ({ ...base.describe(member), isEditable: false }),
  onVipMsg: () => false,
  getOptions: async () => Brel.VipOpts.getVipOptions2().filter((option) => option !== undefined),

  // The figures keep the order of `base`. Those in `inFull` get the plain number from the record
  // and lose their unit, so a shortened amount isn't shown with the wrong one.
  getFigures: (member) =>
    base
      .getFigures(member)
      .filter(({ field }) => ofMember.includes(field))
      .map((figure) => (inFull.includes(figure.field) ? { ...figure, value: number(member, figure.field), unit: '' } : figure))
      .map(withoutTap),

  getTabs: () => [
    {
      ...wardrobe,
      // This service counts pages from 0, so page 1 is asked for as 0. The changed index stands
      // after the spread, or the query's own would win.
      ask: (query) =>
        request('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipWardrobe', {
          ...query,
          vip_code: vip_id,
          pageIndex: query.pageIndex - 1,
        }),
    },
    recommended,
    tagsByBrand,
    { name: '备注', row: care.row, fields: care.fields, ask: (query) => request(remarks, query) },
  ],

  getVipMonthSale() {
    $('.months-title').text(`月消费（${thisYear()}）`);
    return fillSection({
      at: '.months',
      service: 'keloBrelService.contribution.MamberContributionService',
      params: { vip_id, year: thisYear() },
      failed: monthsFailed,
      show(data, place) {
        // Empty rows have no sum, so the chart still gets twelve labelled months.
        const months = (rowsOf(data).length ? rowsOf(data) : noMonths).map((row) => ({
          label: `${toChineseNum(number(row, 'year'), true)}月`,
          value: number(row, 'history_sale_sum'),
        }));
        base.initMonthSaleChart(place, months);
      },
    });
  },

  queryVipConsumptionBrand: async () => void $('.by-brand').remove(),
});
