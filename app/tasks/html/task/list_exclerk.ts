/*
 * Lists the tasks of type "1" for the user's own store and opens the members of a tapped one,
 * passing the same store on. The list reloads when a task's state changes.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { hear, hearOfTask } from '../../_scope';
import { describeTask } from '../../_taskRow';

let tasks: List<ServerRecord>;

/** The tasks in which a store gives the members of a clerk who has left to other clerks. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const depot_ids = VekApi.getLoginUser().DEPARTID;
    tasks = list({
      service: 'MiraBrelService.Task.QueryTaskListService',
      tabs: { 待完成: '1', 已完成: '2', 全部: '' },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: select_type }) => ({
        pageIndex,
        pageSize,
        select_type,
        depot_ids,
        task_type: '1',
      }),
      // The spread comes first, so this doneName wins over one that describeTask may return.
      fields: (task) => ({ ...describeTask(task), doneName: '已修改' }),
    });
    hear('onTaskStateChange', tasks.reload);
  },

  openTask(task: ServerRecord) {
    const task_id = text(task, 'task_id');
    // Listening starts before the window opens, so a change made there finds the list ready to
    // reload.
    hearOfTask(task_id, tasks.reload);
    VekApiUI.openWindow('base', 'vip_list_exclerk', {
      title: '会员归属修改',
      content: 'html/task/vip_list_exclerk',
      task_id,
      depot_id: VekApi.getLoginUser().DEPARTID,
    });
  },
});
