import { byId } from '../../../server/lookup';
import { now } from '../../../server/days';
import { type Ask, Refusal, service } from '../../../server/service';
import type { CareRecord } from '../tables/careRecords';
import { ofTab } from '../../detail/keys';
import { memberOf } from '../../detail/member';

/** A record that is written by hand brings the member's whole row along. */
const careKeys = `depot_id clerk_id wh_name vip_id ywh_time wh_content wh_time timely wh_type valid_status task_id ref_id wh_status
  call_time wh_remark *`;

type Care = CareRecord & { taskName?: string };

/** The contacts that were made with her, the latest first. */
function made(ask: Ask, records: Care[]): Care[] {
  const { id } = memberOf(ask);
  return records.filter(({ memberId, doneAt }) => memberId === id && doneAt).sort((a, b) => b.doneAt.localeCompare(a.doneAt));
}

const allCare = ({ db }: Ask): Care[] => [...db.careRecords, ...db.yearCareRecords];

function careRows(ask: Ask, records: Care[]) {
  const { db } = ask;
  const { data, total } = ask.page(made(ask, records));
  return {
    data: data.map((record) => ({
      wh_id: record.id,
      user_id: record.clerkId,
      clerk_name: byId(db.users, record.clerkId)?.name ?? '',
      clerk_img: byId(db.users, record.clerkId)?.photo ?? '',
      wh_type: record.way,
      wh_content: record.content,
      wh_time: record.doneAt,
      call_time: record.callSeconds,
      task_name: record.taskName ?? byId(db.careTasks, record.taskId)?.title ?? '',
      subList: record.laterRemarks.map((WH_REMARK) => ({ WH_REMARK })),
    })),
    total,
  };
}

service(
  'keloBrelService.vipMaintain.QueryVipMaintainRecordListService',
  { form: 'invoke', keys: `${ofTab} maintain_type` },
  (ask) => careRows(ask, ask.db.careRecords),
);

service('keloBrelService.service.vip.QueryVipRemarksService', { form: 'invoke', keys: `${ofTab} maintain_type?` }, (ask) =>
  careRows(ask, ask.db.yearCareRecords),
);

service(
  'mira-service-mobile/api/mobile/vip/sub/task',
  { form: 'microservice', keys: `${ofTab} vipId type=-2 begDate? endDate?` },
  (ask) =>
    careRows(
      ask,
      allCare(ask).filter(({ doneAt }) => ask.during(doneAt)),
    ),
);

service('MiraBrelService.Vip.QueryVipCareTaskAndRecordCountService', { form: 'invoke', keys: 'vip_id' }, (ask) => {
  const { id } = memberOf(ask);
  return {
    task_count: ask.db.taskMembers.filter(({ memberId }) => memberId === id).length,
    record_count: made(ask, ask.db.careRecords).length,
  };
});

service(
  'mira-service-mobile/api/mobile/vip365/index/vip/count',
  { form: 'microservice POST JSON', keys: 'depotId vipId userId' },
  ({ db, text }) => db.yearCareRecords.filter(({ memberId, done }) => memberId === text('vipId') && !done).length,
);

service('MiraBrelService.Vip.SaveVipCareRecordService', { form: 'invoke', keys: careKeys }, ({ db, user, text, number }) => {
  const [memberId, taskId] = [text('vip_id'), text('ref_id') || text('task_id')];
  const member = byId(db.members, memberId);
  if (!member) throw new Refusal('没有找到该会员');
  const id = db.newId();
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
  const inTask = db.taskMembers.find((row) => row.taskId === taskId && row.memberId === memberId);
  if (inTask) inTask.state = '2';
  return { wh_id: id };
});
