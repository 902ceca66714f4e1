/*
 * Shows the user's tasks in a paged list with state tabs and a date range, and opens a tapped task
 * in its own window. Tab and dates go into the list's query, inOwnScope supplies whose tasks are
 * meant, and describeTask shapes the rows. Events about a task's state reload the list.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, request, text } from 'kit';
import { hear, hearOfTask, inOwnScope } from '../../_scope';
import { describeTask } from '../../_taskRow';

const tabs = { 待完成: '1', 已完成: '2', 过期未完成: '3', 全部: '' };

let tasks: List<ServerRecord> | undefined;

/** The tasks in which the user or his clerks look after members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const wanted = text(device.page.params, 'select_type');
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: Object.entries(tabs).map(([name, val]) => ({ name, attr: { val }, isActive: Boolean(val) && val === wanted })),
      // The tabs are built before the list, so a click in between finds no list and does nothing.
      onTabClick: () => tasks?.refresh(),
    });
    // The home tab opens the page with the dates of its own figures, but here today's tasks matter.
    $('.common-date-types [val="1"]').trigger('click');
    const user_id = VekApi.getLoginUser().USERID;
    tasks = list({
      service: (query) => inOwnScope((scope) => request('MiraBrelService.Task.QueryTaskListService', { ...query, ...scope })),
      pageSize: 15,
      // Both days count whole: 2024-05-01 as start and end asks for 2024-05-01 00:00:00 to
      // 2024-05-01 23:59:59.
      query: ({ page: pageIndex, size: pageSize, tab: select_type, dates }) => ({
        pageIndex,
        pageSize,
        select_type,
        beg_date: `${dates.start} 00:00:00`,
        end_date: `${dates.end} 23:59:59`,
        user_id,
      }),
      fields: describeTask,
    });
    hear('onTaskStateChange', tasks.reload);
  },

  openTask(task: ServerRecord) {
    const [task_id, state] = [text(task, 'task_id'), text(task, 'state')];
    hearOfTask(task_id, tasks!.reload);
    VekApiUI.openWindow('base', 'taskInfo', {
      title: '任务详情',
      content: 'html/task/info',
      task_id,
      state,
      hideCommitBtn: '1',
      footerBtnText: state === '0' ? '确认任务' : '执行情况',
      footer_file: 'html/templates/foot_commit_btn',
    });
  },
});
