/*
 * Answers four calls on the care of members: two list one member's open tasks and contact records,
 * two change a single record. The lists find the member with `memberOf`, narrow the rows and hand
 * them to `pageOf` with a mapping to the answer's field names. Both changes start from `ownRecord`
 * and then alter the object it returns, so it has to give out the stored row itself and not a
 * copy.
 */
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { Refusal, service } from '../../../server/service';
import type { User } from '../../../clerks/tables/people';
import { memberOf } from '../../detail/member';
import { allCare, madeWith, openTasksOf, taskNameOf } from '../care';

/** The record with this id. Only the clerk who made the record may change it. */
function ownRecord(db: Database, user: User, id: string) {
  // The search runs over `allCare`, while the record list below reads `careRecords` alone.
  const record = allCare(db).find((one) => one.id === id);
  if (!record) throw new Refusal('维护记录不存在');
  if (record.clerkId !== user.id) throw new Refusal('只能修改自己的维护记录');
  return record;
}

service('MiraBrelService.Vip.QueryVipCareTaskService', { form: 'invoke', keys: 'pageIndex pageSize vip_id' }, (ask) =>
  pageOf(ask, openTasksOf(ask.db, memberOf(ask)), ({ id, title, text, begin, end }) => ({
    task_id: id,
    title,
    task_remark: text,
    beg_date: begin,
    end_date: end,
  })),
);

/** `select_type` is a way of contact; empty for all ways. */
service(
  'MiraBrelService.Vip.QueryVipCareRecordService',
  { form: 'invoke', keys: 'pageIndex pageSize vip_id select_type' },
  (ask) => {
    const way = ask.text('select_type');
    // An empty way keeps all records; "3" keeps those whose `way` is exactly that text.
    const found = madeWith(memberOf(ask), ask.db.careRecords).filter((record) => !way || record.way === way);
    return pageOf(ask, found, (record) => ({
      wh_id: record.id,
      wh_time: record.doneAt,
      wh_type: record.way,
      wh_content: record.content,
      wh_remark: record.remark,
      call_time: record.callSeconds,
      clerk_id: record.clerkId,
      clerk_name: byId(ask.db.users, record.clerkId)?.name ?? '',
      ref_id: record.taskId,
      task_name: taskNameOf(ask.db, record),
      remarkList: record.laterRemarks.map((wh_remark) => ({ wh_remark })),
    }));
  },
);

service(
  'MiraBrelService.Vip.SaveVipCareRemarkService',
  { form: 'invoke', keys: 'wh_id wh_remark user_id', whose: { wh_id: 'anybody: only one’s own records are changed' } },
  ({ db, user, text }) => {
    // A remark of blanks alone is refused, but an accepted one is stored untrimmed.
    if (!text('wh_remark').trim()) throw new Refusal('备注不能为空');
    // Later remarks are appended, so the first `remark` stays as it was and the order is that of
    // saving.
    ownRecord(db, user, text('wh_id')).laterRemarks.push(text('wh_remark'));
  },
);

service(
  'MiraBrelService.Vip.UpdateVipCareRecordService',
  {
    form: 'invoke',
    keys: 'wh_id task_id',
    whose: { wh_id: 'anybody: only one’s own records are changed', task_id: 'anybody: the member has to be in the task' },
  },
  ({ db, user, text }) => {
    const [record, taskId] = [ownRecord(db, user, text('wh_id')), text('task_id')];
    // The first link stays: a record with an empty `taskId` takes a task, sending the same task
    // again passes, and a different one is refused.
    if (record.taskId && record.taskId !== taskId) throw new Refusal('该记录已关联其他任务');
    // The task and the member must occur together in one row; a row of another member in the same
    // task isn't enough.
    if (!db.taskMembers.some((row) => row.taskId === taskId && row.memberId === record.memberId))
      throw new Refusal('该会员不在此任务中');
    record.taskId = taskId;
  },
);
