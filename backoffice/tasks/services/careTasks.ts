import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { visibleStores } from '../../server/ask';
import { type InTask, membersInScope, ofTask, overlaps, progressOf, tasksInScope } from '../scope';
import { type CareTask, reassignment } from '../tables/careTasks';

const isWaiting = ({ user }: Ask, members: InTask[]) =>
  members.some(({ row, member }) => member.clerkId === user.id && row.state === '0');

function taskRow(ask: Ask, task: CareTask, members: InTask[]) {
  return {
    task_id: task.id,
    title: task.title,
    describe: task.text,
    task_type: task.kind,
    beg_date: `${task.begin} 00:00:00`,
    end_date: `${task.end} 23:59:59`,
    state: isWaiting(ask, members) ? '0' : '1',
    wh_num: members.length,
    iswh_num: members.filter(({ row }) => row.state === '2').length,
  };
}

service(
  'MiraBrelService.Task.QueryTaskListService',
  {
    form: 'invoke',
    keys: [
      'pageIndex pageSize select_type beg_date end_date user_id depot_ids? clerk_ids?',
      'pageIndex pageSize select_type depot_ids task_type',
    ],
  },
  (ask) => {
    const wanted = ask.text('select_type');
    const found = tasksInScope(ask, ask.text('task_type')).filter(
      ({ task, members }) => overlaps(ask, task, members) && (!wanted || progressOf(task, members) === wanted),
    );
    const { data, total } = ask.page(found.sort((a, b) => b.task.begin.localeCompare(a.task.begin)));
    return { data: data.map(({ task, members }) => taskRow(ask, task, members)), total };
  },
);

service('MiraBrelService.Task.QueryTaskDetailService', { form: 'invoke', keys: 'task_id clerk_id?', whose: ofTask }, (ask) => {
  const task = byId(ask.db.careTasks, ask.text('task_id'));
  if (!task) throw new Refusal('任务不存在');
  return taskRow(ask, task, membersInScope(ask, ['clerk_id']));
});

service('MiraBrelService.Vip.QueryVipTaskListService', { form: 'invoke', keys: 'vip_id' }, ({ db, text }) =>
  db.taskMembers
    .filter(({ memberId }) => memberId === text('vip_id'))
    .map(({ taskId, state }) => {
      const task = byId(db.careTasks, taskId)!;
      return { task_id: task.id, title: task.title, describe: task.text, beg_date: task.begin, end_date: task.end, state };
    }),
);

/** The number of running care tasks in which the user still has to confirm members. */
const countWaiting = (ask: Ask): number =>
  tasksInScope(ask).filter(({ task, members }) => task.begin <= day() && task.end >= day() && isWaiting(ask, members)).length;

service('MiraBrelService.Task.QueryUnConfirmTaskCountService', { form: 'invoke', keys: 'user_id task_type depot_id?' }, (ask) => {
  const kind = ask.text('task_type');
  if (kind === reassignment) {
    return tasksInScope(ask, kind).filter(({ task, members }) => progressOf(task, members) === '1').length;
  }
  return countWaiting(ask);
});

/** The same number for the message centre of one edition. */
service('mira-service-mobile/api/mobile/vipwh/count', { form: 'microservice', keys: 'depotId clerkId' }, countWaiting);

/**
 * Sets the state of members in a task. The call names the members by their ids, or means all members of a clerk, or all members
 * whom the user may see.
 */
service(
  'MiraBrelService.Task.UpdateTaskStateService',
  { form: 'invoke', keys: 'task_id clerk_id state vip_id task_type?', whose: ofTask },
  ({ db, user, text, list }) => {
    const [taskId, clerkId, state, ids] = [text('task_id'), text('clerk_id'), text('state'), list('vip_id')];
    const task = byId(db.careTasks, taskId);
    if (!task) throw new Refusal('任务不存在');
    if (!['0', '1', '2'].includes(state)) throw new Refusal('任务状态不正确');
    const stores = new Set(visibleStores(db, user).map(({ id }) => id));
    const meant = db.taskMembers.filter((row) => {
      const member = byId(db.members, row.memberId)!;
      const isNamed = ids.length ? ids.includes(member.id) : clerkId ? member.clerkId === clerkId : stores.has(member.storeId);
      return row.taskId === taskId && isNamed;
    });
    if (meant.length < ids.length) throw new Refusal('会员不在该任务中');
    for (const row of meant) {
      // The task is to find new clerks, so a member without a clerk can't be done.
      if (task.kind === reassignment && !byId(db.members, row.memberId)!.clerkId) continue;
      // Confirming a task must not set members back who are already done.
      if (row.state < state) Object.assign(row, { state, doneOn: state === '2' ? day() : undefined });
    }
  },
);
