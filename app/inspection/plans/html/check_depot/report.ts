import { $, Dates, definePage, html, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, flag, number, record, recordOf, request, rowsOf, text } from 'kit';
import { drawFindings, type PlanItem, Result } from '../../../shared/planItems';
import { scoresOf } from '../../../shared/records';
import { storeName } from '../../../shared/stores';

const { report_id } = device.page.params;

const timeOf = (report: ServerRecord, name: string, label: string): string => {
  const date = Dates.getDate(text(report, name));
  return date ? `${Dates.format(date, 'HH:mm')}${label}` : '';
};

function pointsOf(report: ServerRecord) {
  const rate = text(report, 'SCORE_RATE');
  return html`${scoresOf(report)}${rate && `，得分率${rate}%`}`;
}

/** What an inspector found in a store, to be read. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: page.loadReport,
      fields: (report) => {
        const count = number(report, 'rechCount');
        const hasTask = flag(report, 'IS_RECH');
        const clocks = [timeOf(report, 'IN_DATE', '到店'), timeOf(report, 'OUT_DATE', '离店')];
        return {
          store: storeName(report),
          phone: text(report, 'DEPARTMENT_TEL', 'DEPARTMENT_MOBILE'),
          times: [dayOf(text(report, 'REPORT_DATE')), ...clocks].filter(Boolean).join(' '),
          toMend: (count > 0 ? String(count) : '无') + (hasTask ? '（已生成整改任务）' : ''),
          deadline: hasTask && dayOf(text(report, 'RECH_FINISH_DATE')),
        };
      },
      loaded: (report) => $('.score').removeClass('dn').find('.points').html(pointsOf(report)),
    });
  },

  /** The head is the record; the items that come along are drawn below it. */
  async loadReport(): Promise<RequestResult> {
    const result = await request('MiraBrelService.checkDepot.QueryCheckDepotReportDetailService', { report_id });
    if (!result.success) return { ...result, msg: result.msg || '暂无数据，点击重新获取' };
    const reply = recordOf(result.data);
    const groups = rowsOf(Vek.getVal(reply, 'reportItemsData', '1'));
    drawFindings('.items', groups, {
      figures: (group) => html`<b>${text(group, 'checked_num')}</b>/${text(group, 'plan_num')}`,
      link: (item) => (['', Result.passed].includes(text(item, 'RESULT')) ? '' : '整改记录'),
      open: page.openRecords,
    });
    if (!groups.length) $('.items').html('<div class="nodata">暂无数据</div>');
    return { ...result, data: Vek.getVal(reply, 'reportData', '1') };
  },

  openRecords(item: PlanItem) {
    VekApiUI.openWindow('base', 'check_depot_recheck_record', {
      title: '整改记录',
      content: 'html/check_depot/recheck_record',
      report_id,
      plan_detail_id: text(item, 'PLAN_DETAIL_ID'),
      result: text(item, 'RESULT'),
      check_type: '3',
      item_info: item,
    });
  },
});
