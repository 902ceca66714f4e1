import { leadsStaff } from '../../clerks/charge';
import { centreFilter, memberFilter } from '../../members/keys';
import { isFound, type Listed, listRow, type Test } from '../../members/list/listing';
import { filtered } from '../../members/list/ofStores';
import { centreFilterOf } from '../../members/list/services/centre';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { boughtAgain, type InTask, isDone, membersInScope, ofTask, scopeKeys } from '../scope';
import { reassignment } from '../tables/careTasks';

const listKeys = `${scopeKeys} wh_state order_column order_type pageIndex pageSize check_name? ${memberFilter}`;

/** The members of a task by `kind`: 1 to do, 2 done, 3 bought again, -2 without a clerk; any other value means all members. */
function ofKind(ask: Ask, members: InTask[], kind: string): InTask[] {
  if (kind === '3') {
    const again = boughtAgain(ask, members);
    return members.filter(({ member }) => again.has(member.id));
  }
  const tests: Record<string, (one: InTask) => boolean> = {
    '1': ({ row }) => row.state !== '2',
    '2': ({ row }) => isDone(ask, row),
    '-2': ({ member }) => !member.clerkId,
  };
  return tests[kind] ? members.filter(tests[kind]) : members;
}

/** The page of these members that the call asks for, after its search and its side filter. */
function memberPage(ask: Ask, members: InTask[], isMeant: Test = () => true) {
  const all = new Map(filtered(ask).map((member) => [member.id, member]));
  const found = members.flatMap(({ row }) => {
    const member = all.get(row.memberId);
    return member && isFound(ask, member) && isMeant(member) ? { row, member } : [];
  });
  // The first column is the last purchase. It also counts for unknown columns.
  const columns: Record<string, (one: { member: Listed }) => string | number> = {
    '1': ({ member }) => member.bought.last,
    '2': ({ member }) => member.points,
    '3': ({ member }) => member.bought.amount,
  };
  const { data, total } = ask.page(ask.sorted(found, columns));
  return {
    data: data.map(({ row, member }) => ({ ...listRow(ask, member), task_id: row.taskId, wh_state: row.state })),
    total,
  };
}

service(
  'MiraBrelService.Task.QueryWhVipListService',
  { form: 'invoke', keys: `${listKeys} query_type`, whose: ofTask },
  (ask) => {
    const state = ask.text('wh_state');
    const members = membersInScope(ask).filter(({ row }) => !state || row.state === state);
    return memberPage(ask, ofKind(ask, members, ask.text('query_type')));
  },
);

service(
  'MiraBrelService.Task.QueryReBuyVipListService',
  { form: 'invoke', keys: `${listKeys} query_type`, whose: ofTask },
  (ask) => memberPage(ask, ofKind(ask, membersInScope(ask), '3')),
);

service('MiraBrelService.Task.QueryVipListWithNoClerkService', { form: 'invoke', keys: listKeys, whose: ofTask }, (ask) =>
  memberPage(ask, ofKind(ask, membersInScope(ask), '-2')),
);

/** The list for one edition, with the filter of its member centre. */
service(
  'mira-service-mobile/api/mobile/vipwh/list',
  {
    form: 'microservice POST JSON',
    keys: `${scopeKeys} pageIndex pageSize queryType orderBy orderType check_name date ${centreFilter} wh_beg? wh_end?`,
    whose: ofTask,
  },
  (ask) => memberPage(ask, ofKind(ask, membersInScope(ask), ask.text('queryType')), centreFilterOf(ask)),
);

/** The members of this month's task of a kind: those with a birthday, or those who haven't come for long. */
service(
  'MiraBrelService.Task.QueryPeriodTaskVipListService',
  {
    form: 'invoke',
    keys: `${scopeKeys} pageIndex pageSize task_type date query_type order_column order_type check_name ${memberFilter}`,
    whose: ofTask,
  },
  (ask) => {
    const [kind, date] = [ask.text('task_type'), ask.text('date').slice(0, 10)];
    const task = ask.db.careTasks.find((one) => one.kind === kind && one.begin <= date && one.end >= date);
    if (!task) return { data: [], total: 0, task_id: '' };
    const members = membersInScope(ask).filter(({ row }) => row.taskId === task.id);
    return { ...memberPage(ask, members), task_id: task.id };
  },
);

service(
  'MiraBrelService.Task.QueryTaskVipNums',
  { form: 'invoke', keys: 'task_id department_id vip_extend_id state', whose: ofTask },
  (ask) => {
    const state = ask.text('state');
    return { nums: membersInScope(ask, ['vip_extend_id']).filter(({ row }) => !state || row.state === state).length };
  },
);

/**
 * Gives members to clerks, the same number to each: members without a clerk or, in a task that assigns new clerks, those who
 * still wait for one. In the monthly tasks, a user shares out her own members instead.
 */
service(
  'MiraBrelService.Task.AssignVipToClerkService',
  { form: 'invoke', keys: 'task_id clerk_ids depot_ids depot_id?', whose: ofTask },
  (ask) => {
    const { db, user, text, list } = ask;
    const task = byId(db.careTasks, text('task_id'));
    if (!task) throw new Refusal('任务不存在');
    const stores = new Set(ask.stores().map(({ id }) => id));
    const clerks = list('clerk_ids').map((id) => byId(db.users, id));
    if (!clerks.length) throw new Refusal('请选择导购');
    if (clerks.some((clerk) => !clerk?.enabled || clerk.hasLeft || !stores.has(clerk.storeId))) throw new Refusal('导购不可用');

    const isOfMonth = task.kind === '2' || task.kind === '3';
    if (!isOfMonth && !leadsStaff(user)) throw new Refusal('没有权限');

    const isFree = ({ row, member }: InTask) => {
      if (task.kind === reassignment) return row.state !== '2';
      return isOfMonth ? member.clerkId === user.id : !member.clerkId;
    };
    // Here `clerk_ids` names the clerks who get the members, so it must not narrow the scope.
    const free = membersInScope(ask, ['vip_extend_id']).filter(isFree);
    if (!free.length) throw new Refusal('没有可分配的会员');
    free.forEach(({ member }, at) => (member.clerkId = clerks[at % clerks.length]!.id));
  },
);
