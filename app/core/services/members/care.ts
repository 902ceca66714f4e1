import { answer } from '../../runtime/callbacks';
import type { Complete } from '../../runtime/transport';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { tellFailure } from '../../ui/toast';
import { VekApiUI } from '../../ui/VekApiUI';
import { rowsOf } from '../../runtime/reading';

type Fields = Record<string, any>;
type Answer = Promise<RequestResult>;
type Callback<T> = ((value: T) => unknown) | null;

const period = { wh_beg_date: '', wh_end_date: '', rebuy_beg_date: '', rebuy_end_date: '' };
const scope = { task_id: '', clerk_ids: '', depot_ids: '', dealer_ids: '', user_id: '' };

const send = (service: string, defaults: Fields, fields?: Fields, callback?: Complete): Answer =>
  VekApi.invoke(`MiraBrelService.${service}`, VekApi.extend({ ...defaults }, fields), callback);

/** Tells the pages that show a task to load it anew. */
const tellOfChange = (task_id: string) => VekApiUI.sendEvent(`onTaskVipStateChange_${task_id}`);

/**
 * Tasks in which clerks look after members. The state of a member in a task: "0" the clerk must still confirm, "1"
 * confirmed, "2" looked after.
 */
export const task = {
  async updateState(fields: Fields, callback?: Complete): Answer {
    const result = await send('Task.UpdateTaskStateService', { task_id: '', clerk_id: '', state: '', vip_id: '' }, fields);
    if (result.success) tellOfChange(fields.task_id ?? '');
    answer(callback, result);
    return result;
  },

  /** The progress of a task, or of all tasks of a clerk or a store. */
  getTaskNums: (fields: Fields, callback?: Complete): Answer =>
    send('Task.QueryTaskExecuteStatusService', { ...period, ...scope }, fields, callback),

  /**
   * The members of a task, by `query_type`: empty all, 1 to look after, 2 looked after, 3 bought again, -2 without a
   * clerk. `order_column`: 1 last purchase, 2 points, 3 spent in all.
   */
  getTaskVipList(fields: Fields, callback?: Complete): Answer {
    const { query_type = '', ...others } = fields;
    const query = {
      ...period,
      ...scope,
      wh_state: '',
      order_column: '1',
      order_type: '1',
      pageIndex: 1,
      pageSize: 15,
    };
    const kind = String(query_type);
    if (kind === '-2') return send('Task.QueryVipListWithNoClerkService', query, others, callback);
    const service = kind === '3' ? 'Task.QueryReBuyVipListService' : 'Task.QueryWhVipListService';
    return send(service, { ...query, query_type: kind === '-1' ? '' : query_type }, others, callback);
  },

  /** Counts the members of a task that are in a state; the number is `nums` in the answer. */
  getTaskVipNums: (fields: Fields, callback?: Complete): Answer =>
    send('Task.QueryTaskVipNums', { task_id: '', department_id: '', vip_extend_id: '', state: '' }, fields, callback),

  /** The tasks to which a member belongs; empty after a failure, which is shown to the user. */
  async getVipTaskList({ vip_id }: Fields, callback?: Callback<ServerRecord[]>): Promise<ServerRecord[]> {
    VekApiUI.loader.show();
    const { success, msg, data } = await send('Vip.QueryVipTaskListService', { vip_id });
    if (!success) void VekApiUI.showToast(msg || '查询数据失败');
    const tasks = rowsOf(data);
    answer(callback, tasks);
    return tasks;
  },

  /**
   * Counts what the user still has to confirm. `task_type`: "0" tasks, "1" changes of a member's clerk. The number is
   * the answer's `data`.
   */
  getUnConfirmTaskCount(fields?: Fields | Complete, callback?: Complete): Answer {
    if (VekApi.isFunction(fields)) return task.getUnConfirmTaskCount({}, fields);
    const defaults = { user_id: VekApi.getLoginUser().USERID, task_type: '0' };
    return send('Task.QueryUnConfirmTaskCountService', defaults, fields ?? {}, callback);
  },

  /**
   * Distributes the members of a task evenly over clerks or stores. After a success the callback is called; a failure
   * is shown to the user.
   */
  async averageVip(fields: Fields, callback?: (() => unknown) | null): Promise<boolean> {
    VekApiUI.loader.show();
    const { success, unanswered } = await send(
      'Task.AssignVipToClerkService',
      { task_id: '', clerk_ids: '', depot_ids: '' },
      fields,
    );
    if (!success) {
      void tellFailure({ unanswered }, '平均分配失败');
      return false;
    }
    if (fields.task_id) tellOfChange(fields.task_id);
    answer(callback);
    return true;
  },
};
