import { Brel, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, number, record, request, save, text, today, worded } from 'kit';
import { hearOfTask, inOwnScope } from '../../_scope';
import { timeOf } from '../../_taskRow';

const task_id = text(device.page.params, 'task_id');

/** The task; undefined until it has loaded. */
let task: ServerRecord | undefined;
let isWaiting = false;
/** The store, or the clerk, whose part in the task is shown. */
let shownScope: ServerRecord = {};

/** Asks how many of the user's members are still to be confirmed. */
const countWaiting = () =>
  request((fields) => Brel.task.getTaskVipNums(fields), {
    task_id,
    vip_extend_id: VekApi.getLoginUser().USERID,
    state: '0',
  });

/** One task, which the clerk confirms before he goes through its members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.refresh();
    hearOfTask(task_id, page.refresh);
  },

  refresh(): void {
    record({
      service: worded(page.loadTask, '获取任务信息失败'),
      fields: (found) => ({ task_time: timeOf(found) }),
      loaded: page.onLoaded,
    });
  },

  /** If there is no task, the button would lead nowhere, so it is hidden. */
  async loadTask(): Promise<RequestResult> {
    const result = await page.getTask();
    if (!result.success && !task) void VekApiUI.callFunction(device.page.window, '', 'hideFootCommitBtn');
    return result;
  },

  /** The button depends on whether the user has members to confirm, so this is asked first. */
  async getTask(): Promise<RequestResult> {
    const waiting = await countWaiting();
    if (!waiting.success) return waiting;
    isWaiting = number(waiting.data, 'nums') > 0;
    return inOwnScope((scope) => {
      shownScope = scope;
      const { clerk_ids: clerk_id } = scope;
      return request('MiraBrelService.Task.QueryTaskDetailService', { task_id, ...(clerk_id && { clerk_id }) });
    });
  },

  onLoaded(found: ServerRecord) {
    const isOpen = dayOf(text(found, 'end_date')) >= today();
    task = { ...found, task_canwh: isOpen ? '1' : '0' };
    page.showButton();
  },

  showButton: (): unknown =>
    VekApiUI.callFunction(device.page.window, '', 'showFootCommitBtn', isWaiting ? '确认任务' : '执行情况'),

  /** If a notification has opened the page, its button is in sight before the task has loaded. */
  onFootCommitBtn: async (): Promise<void> => {
    if (task) await (isWaiting ? page.confirm() : page.openExecution());
  },

  async confirm() {
    const confirmed = await save({
      service: (fields) => Brel.task.updateState(fields),
      params: { task_id, clerk_id: VekApi.getLoginUser().USERID, state: '1' },
      failed: () => '确认任务失败',
      repeatable: true,
    });
    if (!confirmed) return;
    isWaiting = false;
    VekApiUI.sendEvent('onTaskStateChange');
    page.showButton();
  },

  openExecution() {
    VekApiUI.openWindow('base', 'taskDetail', {
      title: '执行情况',
      content: 'html/task/detail',
      task_id,
      task_info: task,
      task_canwh: task!.task_canwh,
      ...(shownScope.depot_ids ? shownScope : { user_id: VekApi.getLoginUser().USERID }),
    });
  },
});
