/*
 * Lists a member's contacts, counts them and saves new ones. The three list calls differ in the
 * records they pass to `careRows`, which keeps those of the member and gives each the name and
 * photo of its clerk. Saving adds a row to `careRecords` and, if the contact was done for a task,
 * also closes the member's row in `taskMembers`, so both tables have to change in the same call.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { day, now } from '../../../server/days';
import { type Ask, Refusal, service } from '../../../server/service';
import { reassignment } from '../../../tasks/tables/careTasks';
import type { CareRecord } from '../tables/careRecords';
import { ofTab } from '../../detail/keys';
import { memberOf } from '../../detail/member';
import { allCare, madeWith, openTasksOf, taskNameOf } from '../care';

/** When a clerk writes a record by hand, the phone also sends all fields of the member's row, hence the `*`. */
const careKeys = `depot_id clerk_id wh_name vip_id ywh_time wh_content wh_time timely wh_type valid_status task_id ref_id wh_status
  call_time wh_remark *`;

/**
 * Callers pass records of all members, because the choice of the member is made here with
 * `madeWith`.
 */
function careRows(ask: Ask, records: CareRecord[]) {
  const { db } = ask;
  return pageOf(ask, madeWith(memberOf(ask), records), (record) => {
    // A clerk id without a user gives an empty name and photo, and the record still appears.
    const { name = '', photo = '' } = byId(db.users, record.clerkId) ?? {};
    return {
      wh_id: record.id,
      user_id: record.clerkId,
      user_name: name,
      user_img: photo,
      clerk_name: name,
      clerk_img: photo,
      wh_type: record.way,
      wh_content: record.content,
      wh_remark: record.remark,
      wh_time: record.doneAt,
      call_time: record.callSeconds,
      task_name: taskNameOf(db, record),
      subList: record.laterRemarks.map((WH_REMARK) => ({ WH_REMARK })),
    };
  });
}

service(
  'keloBrelService.vipMaintain.QueryVipMaintainRecordListService',
  { form: 'invoke', keys: `${ofTab} maintain_type` },
  (ask) => careRows(ask, ask.db.careRecords),
);

service('keloBrelService.service.vip.QueryVipRemarksService', { form: 'invoke', keys: `${ofTab} maintain_type?` }, (ask) =>
  careRows(ask, ask.db.yearCareRecords),
);

// Both sets of keys lead to the same answer. The period is tested against `doneAt`, so the day on
// which a contact was due plays no part.
service(
  'mira-service-mobile/api/mobile/vip/sub/task',
  {
    form: 'microservice',
    keys: [
      `${ofTab} vipId type=-2 begDate? endDate?`,
      'depot_id clerk_id? vip_id vipId pageIndex pageSize begDate? endDate? type=-2',
    ],
  },
  (ask) =>
    careRows(
      ask,
      allCare(ask.db).filter(({ doneAt }) => ask.during(doneAt)),
    ),
);

service('MiraBrelService.Vip.QueryVipCareTaskAndRecordCountService', { form: 'invoke', keys: 'vip_id' }, (ask) => {
  // The counts use the same helpers as the lists of tasks and records, so number and list agree.
  // Steps of the 365 care are not in `careRecords` and don't count.
  const member = memberOf(ask);
  return {
    task_count: openTasksOf(ask.db, member).length,
    record_count: madeWith(member, ask.db.careRecords).length,
  };
});

service(
  'MiraBrelService.Vip.SaveVipCareRecordService',
  {
    form: 'invoke',
    keys: careKeys,
    whose: { task_id: 'anybody: only what the member has in the task is done', ref_id: 'anybody: it is the task too' },
  },
  ({ db, user, text, number }) => {
    // `ref_id` goes before `task_id`: with an empty `ref_id` and a `task_id` of "12" the task is
    // "12". If both are empty, the record belongs to no task.
    const [memberId, taskId] = [text('vip_id'), text('ref_id') || text('task_id')];
    const member = byId(db.members, memberId);
    if (!member) throw new Refusal('没有找到该会员');
    const id = db.newId();
    // Empty fields fall back to the caller, the member's store and the present time. A status
    // other than "0" counts as done, an empty one included.
    db.careRecords.push({
      id,
      memberId,
      taskId,
      clerkId: text('clerk_id') || user.id,
      storeId: text('depot_id') || member.storeId,
      way: text('wh_type'),
      content: text('wh_content'),
      remark: text('wh_remark'),
      laterRemarks: [],
      dueAt: text('ywh_time') || now(),
      doneAt: text('wh_time') || now(),
      callSeconds: number('call_time'),
      done: text('wh_status') !== '0',
      late: text('timely') === '1',
      expired: text('valid_status') === '1',
    });
    // A contact doesn't finish a task of the kind `reassignment`, even when the record itself is
    // done.
    const isDone = text('wh_status') !== '0' && byId(db.careTasks, taskId)?.kind !== reassignment;
    const inTask = db.taskMembers.find((row) => row.taskId === taskId && row.memberId === memberId);
    // A row already in state "2" is left alone, so `doneOn` keeps the day of the contact that
    // finished it when more contacts follow.
    if (isDone && inTask && inTask.state !== '2') Object.assign(inTask, { state: '2', doneOn: day() });
    return { wh_id: id };
  },
);
