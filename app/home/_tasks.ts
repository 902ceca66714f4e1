import { checkStoreManager, definePage, Menu, VekApi, VekApiUI } from 'core';
import { drawPart } from './_parts';
import { viewer } from './_viewer';

/** How far the year's tasks are: those of the clerk, or of the manager's store. */
export const tasks = definePage({
  async loadTasks() {
    if (!Menu._allmenus_.C1CC0079) return drawPart('tasks', []);
    const asker = viewer();
    const { USERID: clerk_ids, DEPARTID: depot_ids } = VekApi.getLoginUser();
    const isManager = await checkStoreManager();
    const year = new Date().getFullYear();
    const { success, data } = await VekApi.invoke('MiraBrelService.Task.QueryTaskCountService', {
      beg_date: `${year}-01-01 00:00:00`, end_date: `${year}-12-31 23:59:59`, depot_ids, ...(!isManager && { clerk_ids }),
    });
    // Somebody else may have logged in meanwhile.
    if (asker === viewer()) drawPart('tasks', success ? [data || []].flat() : []);
  },

  openTasks(_: unknown, figure: HTMLElement) {
    const select_type = figure.getAttribute('val') ?? '';
    VekApiUI.openWindow('base', 'taskList', { title: select_type ? '任务列表' : '会员维护任务', content: 'html/task/list', select_type });
  },
});
