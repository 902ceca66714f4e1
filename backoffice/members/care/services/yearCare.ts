/*
 * Runs the 365 care: the numbers and lists of a clerk's members, the steps of one member, and the
 * finishing of a step. Calls about a clerk start from `stepsOf`, and `membersOf` splits the
 * members into waiting and done; the open steps of one member come from `openSteps`. No number is
 * stored: finishing a step sets `done` on its row, and the next call counts anew. Who may see or
 * do a step depends on the member's present clerk or store, not on the ids in the step.
 */
import { maySee } from '../../../stores/staff';
import type { Bill } from '../../../cashier/tables/selling';
import { salesAmong } from '../../../reports/figures';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { billsOf, memberOf } from '../../detail/member';
import { boughtWithin, isBornWithin, isFound, type Listed, listed, listRow } from '../../list/listing';
import { madeWith, taskNameOf } from '../care';
import type { YearCareRecord } from '../tables/yearCare';

/** The steps of all members whom a clerk looks after. */
function stepsOf({ db }: Ask, userId: string): YearCareRecord[] {
  // The member's own `clerkId` decides, not the one in the step, so the steps go along when a
  // member gets another clerk.
  const own = new Set(db.members.filter(({ clerkId }) => clerkId === userId).map(({ id }) => id));
  return db.yearCareRecords.filter(({ memberId }) => own.has(memberId));
}

/** `waiting` are the members with an open step, `done` the members without one. */
function membersOf(steps: YearCareRecord[]) {
  const all = new Set(steps.map(({ memberId }) => memberId));
  // One open step is enough: a member with three finished steps and one open step is waiting and
  // not done. The two sets never overlap, and members without steps are in neither.
  const waiting = new Set(steps.filter(({ done }) => !done).map(({ memberId }) => memberId));
  return { waiting, done: new Set([...all].filter((id) => !waiting.has(id))) };
}

/**
 * Members are counted here, not steps, so a member with two open steps adds one.
 */
const countWaiting = (ask: Ask): number => membersOf(stepsOf(ask, ask.text('user_id'))).waiting.size;

// ------------------------------------------------------------------------------------------------------- The list

/** The tasks of the 365 care, each with the number of members who still wait for it. */
function taskRows(ask: Ask) {
  // These are steps, so a count equals the number of members as long as nobody has the same task
  // twice. A member with two open steps adds one to each of two tasks, hence the sum over the
  // tasks can exceed `countWaiting`.
  const steps = stepsOf(ask, ask.text('user_id')).filter(({ done }) => !done);
  // Tasks for which nobody waits are left out; the others keep the order of `yearCareTasks`.
  return ask.db.yearCareTasks.flatMap(({ id: task_id, name: task_name }) => {
    const task_id_count = steps.filter(({ taskId }) => taskId === task_id).length;
    return task_id_count ? { task_id, task_name, task_id_count } : [];
  });
}

/**
 * Works from steps to members: the steps that fit give a set of member ids, and the members with
 * these ids are then filtered, extended by `listed` and paged.
 */
function memberList(ask: Ask) {
  const { db, text } = ask;
  const [begin, end] = [text('begWhTime'), text('endWhTime')];
  const taskId = text('task_id');
  const steps = stepsOf(ask, text('user_id'));
  // The split has to come before the filter by task. Otherwise a member with one finished task
  // would pass as done although other steps are open.
  const { waiting, done } = membersOf(steps);
  const isDone = text('wh_status') === '1';
  // Times are compared as texts. An empty `begin` sorts before every time and sets no limit, but
  // an empty `end` would shut out all times and needs its own test.
  const isIn = (time: string) => time >= begin && (!end || time <= end);
  // Take a member with task 7301 done and 7302 open. The waiting list has the member under 7302 or
  // without a task, but not under 7301; the done list doesn't have the member at all.
  const wanted = new Set(
    steps
      .filter((step) => (isDone ? done.has(step.memberId) && isIn(step.doneAt) : waiting.has(step.memberId) && !step.done))
      .filter((step) => !taskId || step.taskId === taskId)
      .map(({ memberId }) => memberId),
  );
  // "1" asks for active members, another text for inactive ones, and an empty text for both.
  const state = text('vip_state');
  const members = db.members.filter(
    (member) => wanted.has(member.id) && (!state || member.active === (state === '1')) && isFound(ask, member),
  );
  return pageOf(ask, listed(db, members), (member) => ({ ...listRow(ask, member), ...noticesOf(member) }));
}

/**
 * A member who has never bought has no `bought.last` and gets no notice of a long absence. The
 * birthday appears in both fields, so they have to use the same limit.
 */
const noticesOf = (member: Listed) => ({
  VIP_BIRTHDAY: isBornWithin(8)(member) ? '即将生日' : '',
  VIP_NOTICES: [
    ...(isBornWithin(8)(member) ? ['即将生日'] : []),
    ...(member.bought.last && !boughtWithin(180)(member) ? ['久未到店'] : []),
  ],
});

const service365 = 'com.kelo.app.service.service365';
const path365 = 'mira-service-mobile/api/mobile/vip365';

service(`${service365}.Check365VipListService`, { form: 'invoke', keys: 'depot_id index=0 user_id' }, taskRows);
service(`${path365}/filter/count`, { form: 'microservice JSON', keys: 'depotId userId date' }, taskRows);

service(
  `${service365}.Query365VipListByUserService`,
  {
    form: 'invoke',
    keys: 'depot_id index=0 user_id pageindex pagesize conditions task_id vip_state wh_status',
    whose: { task_id: 'anybody: all stores go through the same steps' },
    search: 'conditions',
  },
  memberList,
);

const listKeys = 'depotId index=0 userId pageIndex pageSize conditions date';
// The first set of keys asks for waiting members by state and task, the second for done members by
// time. `memberList` reads names such as `task_id`, so it relies on the service layer to match
// them with `taskId`.
service(
  `${path365}/list`,
  {
    form: 'microservice JSON',
    keys: [`${listKeys} whStatus=0 vipState taskId`, `${listKeys} whStatus=1 begWhTime? endWhTime?`],
    whose: { taskId: 'anybody: all stores go through the same steps' },
    search: 'conditions',
  },
  memberList,
);

service(
  'keloBrelService.service.service365.Check365VipNumsService',
  { form: 'invoke', keys: 'depot_id user_id index=0' },
  countWaiting,
);

/** The same number for the message centre of one edition. */
service(`${path365}/index/count`, { form: 'microservice JSON', keys: 'date depotId userId whStatus=0' }, countWaiting);

service(`${path365}/count`, { form: 'microservice JSON', keys: 'depotId userId date' }, (ask) => {
  // Both numbers come from one split, so together they are the members who have steps.
  const { waiting, done } = membersOf(stepsOf(ask, ask.text('user_id')));
  return { UNFINISHEDCOUNT: waiting.size, FINISHEDCOUNT: done.size };
});

// ------------------------------------------------------------------------------------------------------ One member

/** The member's open steps. Any clerk of the member's store may do them, but clerks of other stores couldn't finish one. */
const openSteps = (ask: Ask): YearCareRecord[] => {
  const { id, storeId } = memberOf(ask);
  // A caller who may not see the member's store gets an empty list, not a refusal, so the count is
  // 0 and the page of steps has no rows.
  if (!maySee(ask, storeId)) return [];
  return ask.db.yearCareRecords.filter(({ memberId, done }) => memberId === id && !done);
};

service(
  `${path365}/index/vip/count`,
  { form: 'microservice POST JSON', keys: 'depotId vipId userId' },
  (ask) => openSteps(ask).length,
);

/** The code of the purchase to which a step belongs: the last one before the step was due. */
const billCodeOf = (bills: Bill[], { dueAt }: YearCareRecord): string => bills.find(({ soldAt }) => soldAt < dueAt)?.code ?? '';

const ofMember = 'depot_id clerk_id vip_id';

service(
  'keloBrelService.service.vip.VipMaintenanceQueryService',
  { form: 'invoke', keys: [`${ofMember} pageindex pagesize`, `${ofMember} pageIndex pageSize`] },
  (ask) => {
    // `billCodeOf` takes the first bill sold before the step was due, so the bills must come
    // newest first: from sales in May and March, a step due in April gets the one in March.
    const bills = salesAmong(billsOf(ask));
    return pageOf(ask, openSteps(ask), (step) => ({
      task_id: step.taskId,
      task_name: taskNameOf(ask.db, step),
      bill_id: billCodeOf(bills, step),
      wh_id: step.id,
      vip_mobile: memberOf(ask).mobile,
    }));
  },
);

service(
  'keloBrelService.service.vip.VipMaintenanceQuery2Service',
  { form: 'invoke', keys: `${ofMember} pageindex pagesize` },
  (ask) => {
    const bills = salesAmong(billsOf(ask));
    return pageOf(ask, madeWith(memberOf(ask), ask.db.yearCareRecords), (step) => {
      // The clerk may be missing among the users; the row then stays, with an empty photo and
      // name.
      const clerk = byId(ask.db.users, step.clerkId);
      return {
        TASK_NAME: taskNameOf(ask.db, step),
        BILL_ID: billCodeOf(bills, step),
        WH_TIME: step.doneAt,
        USER_IMG: clerk?.photo ?? '',
        USER_NAME: clerk?.name ?? '',
        WH_CONTENT: step.content,
      };
    });
  },
);

// A task id that isn't found gives an empty list of texts.
service(
  'keloBrelService.service.vip.SolicitudeMaintenanceQueryService',
  { form: 'invoke', keys: 'task_id', whose: { task_id: 'anybody: all stores go through the same steps' } },
  ({ db, text }) => (byId(db.yearCareTasks, text('task_id'))?.texts ?? []).map((msg_value) => ({ msg_value })),
);

/** A step is for the clerks of the member's present store. */
function isStepFor(caller: Pick<Ask, 'db' | 'user'>, id: string): boolean {
  // An unknown step leads to no member and passes here, so that the handler can refuse it with its
  // own message.
  const member = byId(caller.db.members, byId(caller.db.yearCareRecords, id)?.memberId ?? '');
  return !member || maySee(caller, member.storeId);
}

service(
  'keloBrelService.service.vip.VipMaintenanceUpdateService',
  { form: 'invoke', keys: 'wh_id wh_type wh_content call_time?', whose: { wh_id: isStepFor } },
  (ask) => {
    const { db, user, text, number } = ask;
    const step = byId(db.yearCareRecords, text('wh_id'));
    if (!step) throw new Refusal('维护任务不存在');
    // After a lost answer the clerk may send the step again.
    if (step.done && step.clerkId !== user.id) throw new Refusal('该任务已由其他导购完成');
    // The stored row is changed in place, which takes the step out of `openSteps` and the counts.
    // `clerkId` becomes the clerk who did the step, even if the member is in the care of another.
    // Sending it again replaces the content and sets a new time.
    Object.assign(step, {
      clerkId: user.id,
      way: text('wh_type'),
      content: text('wh_content'),
      callSeconds: number('call_time'),
      doneAt: now(),
      done: true,
    });
  },
);
