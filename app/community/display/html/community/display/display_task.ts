/*
 * Lists the display tasks of the user's department under tabs for their states, and opens the one
 * that is tapped. `ready` builds the list, and searching or returning to the window then works on
 * that same list.
 */
import { definePage, html, type Markup, VekApi, VekApiUI } from 'core';
import { list, type List, number, shortTime, text } from 'kit';
import { tidySearch } from '../../../_lists';
import { type DisplayTask, displayService, resultTag } from '../../../_report';

const { DEPARTID: depotId = '' } = VekApi.getLoginUser();

let tasks: List<DisplayTask>;

const states: Record<string, Markup> = {
  0: html`<i class="tag waiting">待完成</i>`,
  1: html`<i class="tag success">已完成</i>`,
  2: html`<i class="tag">已结束</i>`,
};

/** The display tasks that head office gives the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    tasks = list({
      service: displayService('query'),
      tabs: { 全部: -2, 待完成: 0, 已完成: 1, 已结束: 2 },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search: querySearch, tab: state }) => ({
        pageIndex,
        pageSize,
        depotId,
        querySearch,
        state,
      }),
      fields: (task) => {
        // The review result goes before the state of the task, except for reading tasks. A display
        // task with an empty RESULT_STATE and STATE "1" therefore shows 已完成, as does a reading
        // task with STATE "1" whatever its result.
        const isReading = text(task, 'TASK_TYPE') === '1';
        const result = text(task, 'RESULT_STATE');
        return {
          period: `${shortTime(text(task, 'BEG_DATE'))} 至 ${shortTime(text(task, 'END_DATE'))}`,
          content: isReading ? '阅读任务' : `${number(task, 'ITEM_NUM')}个陈列项`,
          state: result && !isReading ? resultTag(result) : states[text(task, 'STATE')],
        };
      },
    });
    // A report handed in on the detail page shows its new state once this window is shown again.
    VekApiUI.onWindowShow(tasks.refresh);
  },

  doSearch(keyword?: string) {
    tidySearch(keyword);
    tasks.reload();
  },

  onClickDetail(task: DisplayTask) {
    VekApiUI.openWindow('base', 'display_task_detail', {
      title: '任务详情',
      content: 'html/community/display/display_task_detail',
      task_id: text(task, 'TASK_ID'),
      state: text(task, 'STATE'),
      task_type: text(task, 'TASK_TYPE'),
    });
  },
});
