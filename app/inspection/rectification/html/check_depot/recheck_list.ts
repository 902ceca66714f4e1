/*
 * Shows the rectification tasks in tabs, 15 to a page, and opens a tapped one in its own window.
 * The active tab's value goes along as `query_type`, both in the list's query and to the opened
 * task. When that window reports back, the list is refreshed, since the task may have moved to
 * another tab.
 */
import { $, definePage, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { asker, check_type, isStore, ownStore, type RectifyTask, taskFields, taskService } from '../../_task';

/**
 * These numbers are sent as `query_type`; only a store also gets tab 0.
 */
const common = { 待审核: 2, 已完成: 3 };
let tasks: List<RectifyTask>;

/** The tasks that inspections have left to stores: to be mended, in review, or done. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    tasks = list({
      service: taskService,
      tabs: isStore ? { 待整改: 0, ...common } : common,
      row: 'task',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: query_type }) => ({
        pageIndex,
        pageSize,
        query_type,
        ...asker(ownStore),
      }),
      fields: taskFields,
    });
  },

  openTask(task: RectifyTask) {
    const report_id = text(task, 'REPORT_ID');
    if (!report_id) return;
    const params = {
      title: '整改任务详情',
      content: 'html/check_depot/recheck_detail',
      report_id,
      query_type: $('.vektab.active').attr('val'),
      check_type,
      depot_id: text(task, 'department_id'),
    };
    const question = { url: 'base', name: 'check_depot_recheck_detail', inWindow: true, eventName: 'onRefreshCheckList', params };
    void VekApiUI.ask(question, () => tasks.refresh());
  },
});
