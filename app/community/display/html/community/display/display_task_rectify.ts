/*
 * Lists the store's reports that are to be mended or have been mended, narrowed to the task passed
 * to the page, and opens the tapped one for changes. The list is refreshed whenever the window is
 * shown again.
 */
import { definePage, VekApi, VekApiUI } from 'core';
import { dayOf, list, shortTime, text } from 'kit';
import { type DisplayReport, displayService, resultTag } from '../../../_report';

const { DEPARTID: departmentId = '' } = VekApi.getLoginUser();
const taskId = text(device.page.params, 'taskid');

/** The store's rejected reports. Only from here can they be changed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const reports = list({
      service: displayService('transformTask'),
      tabs: { 待整改: 1, 已整改: 2 },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search: searchKey, tab: type }) => ({
        pageIndex,
        pageSize,
        searchKey,
        taskId,
        type,
        departmentId,
      }),
      fields: (report) => ({
        day: shortTime(dayOf(text(report, 'COMMIT_DATE'))),
        state: resultTag(text(report, 'RESULT_STATE')),
      }),
    });
    VekApiUI.onWindowShow(reports.refresh);
  },

  onClickDetail(report: DisplayReport) {
    // `recheck_task` tells the detail page that it was opened for mending. Without it, a rejected
    // report opens there with a hint and cannot be changed.
    VekApiUI.openWindow('base', 'display_task_detail', {
      title: '任务详情',
      content: 'html/community/display/display_task_detail',
      task_id: text(report, 'TASK_ID'),
      recheck_task: 1,
    });
  },
});
