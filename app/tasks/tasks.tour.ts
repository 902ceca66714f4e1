/*
 * Tells the tour how to open each task page, some of them in several named states and some after a
 * few taps. Parameters that depend on data are functions of the back office's records, so they
 * pick a task or card that fits the day of the tour and not a fixed id.
 */
import type { Openings, Records } from '../../tools/tour';

/** A task of this kind that runs now. */
function running({ careTasks }: Records, kind = '0') {
  // The end day counts until 23:59, so a task that ends today still runs. The records must hold a
  // running task of the kind asked for, or reading its id fails.
  const today = new Date();
  const isRunning = ({ begin, end }: Records['careTasks'][0]) => new Date(begin) < today && new Date(`${end} 23:59`) > today;
  return careTasks.filter((task) => task.kind === kind && isRunning(task))[0]!;
}

const inStore = (db: Records) => {
  const { id: task_id, begin: beg_date, end: end_date } = running(db);
  return { task_id, task_canwh: '1', task_info: { beg_date, end_date }, depot_ids: '101' };
};
/**
 * Called in two steps: the query type is fixed in the table below, the records come when the page
 * is opened.
 */
const members = (query_type: string) => (db: Records) => ({ ...inStore(db), query_type });
const footer = { footer_file: 'html/templates/foot_commit_btn' };
const options = '[aria-label="更多"]';
const card = (at: number, state_code: string, p_state: string) => (db: Records) => {
  // Cards that begin later are left out first. Then -1 takes the last that has begun and -2 the
  // one before it.
  const { id: task_id, begin, end } = db.taskCards.filter((one) => new Date(one.begin) < new Date()).at(at)!;
  return { task_id, state_code, p_state, date: `${begin}~${end}` };
};

export const openings: Openings = {
  'html/task/list': [
    { name: 'clerk', title: '会员维护任务' },
    { name: 'done', title: '会员维护任务', user: 'manager', params: { select_type: '2' } },
  ],
  'html/task/list_exclerk': { title: '会员归属修改', user: 'manager', edition: 'tkw' },
  'html/task/info': { title: '任务详情', params: (db) => ({ task_id: running(db).id, ...footer }) },
  'html/task/detail': [
    {
      name: 'companies',
      title: '执行情况',
      user: 'office',
      // The later keys win, so the empty depot_ids replaces the store 101 from inStore.
      params: (db) => ({ ...inStore(db), depot_ids: '', user_id: '3004' }),
    },
    { name: 'store', title: '执行情况', user: 'manager', params: inStore },
    { name: 'clerk', title: '执行情况', params: (db) => ({ ...inStore(db), clerk_ids: '3001', name: '林静怡' }) },
  ],
  'html/task/rebuy_order': { title: '回购单据', user: 'manager', params: inStore },
  'html/task/vip_list': [
    { name: 'todo', title: '待维护会员', user: 'manager', params: members('1') },
    { name: 'options', title: '待维护会员', user: 'manager', params: members('1'), taps: [options] },
    { name: 'free', title: '待维护会员（未分配专属客服）', user: 'manager', params: members('-2'), taps: ['多选', '全选'] },
  ],
  'html/task/vip_list_vuq': { title: '维护情况', user: 'manager', params: members('1'), taps: [options] },
  'html/task/vip_list_exclerk': {
    title: '会员归属修改',
    user: 'manager',
    edition: 'tkw',
    // This page needs a task of kind '1'; the others take the default '0'.
    params: (db) => ({ task_id: running(db, '1').id, depot_id: '101' }),
    taps: ['待修改', '多选'],
  },
  'html/task/vip_month_loss_list': [
    { name: 'birthdays', title: '本月生日会员', params: { task_type: '2' } },
    { name: 'dormant', title: '休眠会员', params: { task_type: '3' } },
  ],
  'html/task/task_card': { title: '1分钟任务卡' },
  'html/task/task_card_detail': [
    { name: 'open', title: '任务详情', params: card(-1, '1', '') },
    { name: 'done', title: '任务详情', params: card(-2, '2', '') },
  ],
  'html/task/task_card_add': { title: '执行任务', params: (db) => ({ rightBtnText: '提交', task_id: db.taskCards[0]!.id }) },
};
