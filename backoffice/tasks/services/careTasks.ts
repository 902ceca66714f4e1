import { memberFilter } from '../../members/keys';
import type { TaskMember } from '../tables/careTasks';
import { groupBills, noPurchases, purchases, round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Member } from '../../members/tables/members';
import { memberRow } from '../../members/rows';
import { Refusal, service, type Ask } from '../../server/service';

const scopeKeys = 'wh_beg_date wh_end_date rebuy_beg_date rebuy_end_date task_id clerk_ids depot_ids dealer_ids user_id';
const memberKeys = `${scopeKeys} wh_state order_column order_type pageIndex pageSize check_name? ${memberFilter}`;
/** The tasks' members that a call is about, by its task, clerks and stores. */
function askedMembers(ask: Ask): TaskMember[] {
  const { db, text, list } = ask;
  const stores = new Set(ask.stores().map(({ id }) => id));
  const clerks = list('clerk_ids', 'vip_extend_id');
  return db.taskMembers.filter(
    ({ taskId, clerkId, memberId }) =>
      (!text('task_id') || taskId === text('task_id')) &&
      (!clerks.length || clerks.includes(clerkId)) &&
      stores.has(byId(db.members, memberId)!.storeId),
  );
}

/** Whose members bought again after the task began, with what. */
function boughtAgain({ db, text }: Ask, members: TaskMember[]): Map<string, number> {
  const bills = groupBills(
    db.bills.filter(({ state }) => state === 'settled'),
    (bill) => bill.memberId,
  );
  const found = new Map<string, number>();
  for (const { memberId, taskId } of members) {
    const task = byId(db.careTasks, taskId)!;
    const [begin, end] = [
      text('rebuy_beg_date').slice(0, 10) || task.rebuyBegin,
      text('rebuy_end_date').slice(0, 10) || task.rebuyEnd,
    ];
    const count = (bills.get(memberId) ?? []).filter(
      ({ soldAt }) => soldAt.slice(0, 10) >= begin && soldAt.slice(0, 10) <= end,
    ).length;
    if (count) found.set(memberId, count);
  }
  return found;
}

function memberPage(ask: Ask, members: TaskMember[]) {
  const { db, user } = ask;
  const bought = purchases(db.bills);
  const of = ({ memberId }: TaskMember): Member => byId(db.members, memberId)!;
  const spent = (row: TaskMember) => bought.get(row.memberId) ?? noPurchases;
  const found = members.filter((row) => ask.matches(of(row).name, of(row).mobile, of(row).cardNo));
  const { data, total } = ask.page(
    ask.sorted(found, {
      '1': (row) => spent(row).last,
      '2': (row) => of(row).points,
      '3': (row) => spent(row).amount,
    }),
  );
  return {
    data: data.map((row) => ({
      ...memberRow(db, of(row), user, spent(row)),
      task_id: row.taskId,
      clerk_id: row.clerkId,
      clerk_name: byId(db.users, row.clerkId)?.name ?? '',
      state: row.state,
      wh_state: row.state,
    })),
    total,
  };
}

service('MiraBrelService.Task.QueryWhVipListService', { form: 'invoke', keys: `${memberKeys} query_type` }, (ask) => {
  const [kind, state] = [ask.text('query_type'), ask.text('wh_state')];
  return memberPage(
    ask,
    askedMembers(ask).filter(
      (row) => (!state || row.state === state) && (kind === '1' ? row.state !== '2' : kind === '2' ? row.state === '2' : true),
    ),
  );
});

service('MiraBrelService.Task.QueryReBuyVipListService', { form: 'invoke', keys: `${memberKeys} query_type` }, (ask) => {
  const members = askedMembers(ask);
  const again = boughtAgain(ask, members);
  return memberPage(
    ask,
    members.filter(({ memberId }) => again.has(memberId)),
  );
});

service('MiraBrelService.Task.QueryVipListWithNoClerkService', { form: 'invoke', keys: memberKeys }, (ask) =>
  memberPage(
    ask,
    askedMembers(ask).filter(({ clerkId }) => !clerkId),
  ),
);

service('MiraBrelService.Task.QueryTaskVipNums', { form: 'invoke', keys: 'task_id department_id vip_extend_id state' }, (ask) => {
  const state = ask.text('state');
  return { nums: askedMembers(ask).filter((row) => !state || row.state === state).length };
});

service('MiraBrelService.Task.QueryTaskExecuteStatusService', { form: 'invoke', keys: scopeKeys }, (ask) => {
  const members = askedMembers(ask);
  const done = members.filter(({ state }) => state === '2').length;
  const again = boughtAgain(ask, members);
  const share = (count: number) => (members.length ? round((count * 100) / members.length) : 0);
  return {
    wh_num: members.length,
    iswh_num: done,
    unwh_num: members.length - done,
    rebuy_num: again.size,
    rebuy_bill: [...again.values()].reduce((sum, count) => sum + count, 0),
    finish_rate: share(done),
    rebuy_rate: share(again.size),
  };
});

service('MiraBrelService.Vip.QueryVipTaskListService', { form: 'invoke', keys: 'vip_id' }, ({ db, text }) =>
  db.taskMembers
    .filter(({ memberId }) => memberId === text('vip_id'))
    .map(({ taskId, state }) => {
      const task = byId(db.careTasks, taskId)!;
      return { task_id: task.id, title: task.title, describe: task.text, beg_date: task.begin, end_date: task.end, state };
    }),
);

/** Tasks in which the user has yet to confirm somebody. Nobody asks for another clerk in these records. */
service(
  'MiraBrelService.Task.QueryUnConfirmTaskCountService',
  { form: 'invoke', keys: 'user_id task_type depot_id?' },
  ({ db, text }) =>
    text('task_type') === '1'
      ? 0
      : new Set(
          db.taskMembers.filter(({ clerkId, state }) => clerkId === text('user_id') && state === '0').map(({ taskId }) => taskId),
        ).size,
);

service(
  'MiraBrelService.Task.UpdateTaskStateService',
  { form: 'invoke', keys: 'task_id clerk_id state vip_id task_type?' },
  ({ db, text }) => {
    const [taskId, clerkId, memberId, state] = [text('task_id'), text('clerk_id'), text('vip_id'), text('state')];
    if (!byId(db.careTasks, taskId)) throw new Refusal('任务不存在');
    if (!['0', '1', '2'].includes(state)) throw new Refusal('任务状态不正确');
    for (const row of db.taskMembers) {
      const isMeant = row.taskId === taskId && (!clerkId || row.clerkId === clerkId) && (!memberId || row.memberId === memberId);
      // Who confirms a task doesn't undo what is done.
      if (isMeant && (memberId || row.state < state)) row.state = state;
    }
  },
);

service(
  'MiraBrelService.Task.AssignVipToClerkService',
  { form: 'invoke', keys: 'task_id clerk_ids depot_ids depot_id?' },
  (ask) => {
    const { db, list } = ask;
    const stores = list('depot_ids');
    const clerks = list('clerk_ids').length
      ? list('clerk_ids')
      : db.users.filter((user) => stores.includes(user.storeId) && user.enabled && !user.hasLeft).map(({ id }) => id);
    if (!clerks.length) throw new Refusal('请选择导购');
    const members = db.taskMembers.filter(({ taskId }) => taskId === ask.text('task_id'));
    members.forEach((row, at) => Object.assign(row, { clerkId: clerks[at % clerks.length] }));
  },
);
