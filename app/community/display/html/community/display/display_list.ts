import { $, definePage, html, listIn, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, number, recordOf, text } from 'kit';
import { type DisplayReport, displayService } from '../../../_report';

const { params } = device.page;
const reviewType = text(params, 'reviewType');

/** The tabs in their order, with the names of their counters in the server's reply. */
const tabs = { 待整改: 'WAITCHANGE', 待审核: 'WAITCHECK', 待审批: 'WAITPASS', 已通过: 'PASS', 待反馈: 'UNCOMMIT' };

/** The states by the row's `STATE`. Only reports that have reached the reviewers have a colour; the others wait for the store. */
const states: Record<string, [name: string, look?: string]> = {
  1: ['待整改'],
  2: ['待审核', 'danger'],
  3: ['待审批', 'waiting'],
  4: ['审批通过', 'success'],
  5: ['待反馈'],
  6: ['审核不通过'],
  7: ['审批不通过'],
};
const unsubmitted = '5';

/** The window title for a report, by the row's `STATE`. */
const titles: Record<string, string> = { 1: '任务整改', 3: '任务审批', 4: '任务审批', 7: '任务审批' };

/** Finds the counts: they stand in `head`, either in the data or in the reply around it. */
function countsIn({ data, _s_ }: RequestResult): ServerRecord | undefined {
  const head = Vek.getJson(Vek.getVal(data, 'head', '1') ?? Vek.getVal(_s_, 'head', '1'));
  return recordOf(listIn(Vek.getVal(head, 'head', '1'))?.[0]);
}

/** The stores' reports on one display task, for the reviewer. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const count = text(params, 'depot_num');
    $('.depot-num').text(Vek.isNumber(count) ? count : '');
    let reports: List | undefined;
    $('.tabs').createVekTab({
      borderBottom: true,
      onTabClick: () => reports?.refresh(),
      tabs: Object.keys(tabs).map((name, at) => ({
        name,
        isActive: text(params, 'state') === String(at + 1),
        attr: { val: at + 1 },
      })),
    });
    page.showCounts();
    reports = list({
      service: displayService(reviewType === '0' ? 'waittingForCheckTask' : 'waittingForPassTask'),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search: searchKey, tab: type }) => ({
        pageIndex,
        pageSize,
        searchKey,
        taskId: text(params, 'taskid'),
        type,
        reviewType,
      }),
      fields: (report) => {
        const code = text(report, 'STATE');
        const [name, look = ''] = states[code] ?? [code];
        return { state: html`<i class="tag ${look}">${name}</i>`, isSubmitted: code !== unsubmitted };
      },
      loaded: ({ result }) => page.showCounts(countsIn(result)),
    });
    VekApiUI.onWindowShow(reports.refresh);
  },

  showCounts(counts?: ServerRecord) {
    Object.entries(tabs).forEach(([name, counter], at) => {
      $('.vektabname')
        .eq(at)
        // Without an answer the tabs show "-": a 0 would claim that there are no reports.
        .html(html`${name}<small>${counts ? `(${number(counts, counter)})` : '-'}</small>`);
    });
  },

  openReport(report: DisplayReport) {
    const state = text(report, 'STATE');
    if (state === unsubmitted) return;
    VekApiUI.openWindow('base', 'display_list_detail', {
      content: 'html/community/display/display_list_detail',
      title: titles[state] ?? '任务审核',
      task_id: text(report, 'TASK_ID'),
      report_id: text(report, 'REPORT_ID'),
      state,
      department_id: text(report, 'department_id'),
      reviewType,
    });
  },
});
