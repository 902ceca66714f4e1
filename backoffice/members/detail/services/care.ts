/*
 * Registers the services that show the contacts made with a member and count them. Contacts come
 * from two tables, `careRecords` and `yearCareRecords`, and the services differ mainly in which of
 * them they pass on. `careRows` is the shared path: `made` narrows the records to the member and
 * sorts them, then a page is cut and turned into rows.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import type { CareRecord } from '../../../tasks/tables/care';
import { ofTab } from '../keys';
import { memberOf } from '../member';

type Care = CareRecord & { taskName?: string };

/** The contacts that were made with her, the latest first. */
function made(ask: Ask, records: Care[]): Care[] {
  const { id } = memberOf(ask);
  // Records without `doneAt` are still open and are left out. The filter makes a copy, so sorting
  // does not disturb the table.
  return records.filter(({ memberId, doneAt }) => memberId === id && doneAt).sort((a, b) => b.doneAt.localeCompare(a.doneAt));
}

const allCare = ({ db }: Ask): Care[] => [...db.careRecords, ...db.yearCareRecords];

function careRows(ask: Ask, records: Care[]) {
  const { db } = ask;
  const { data, total } = ask.page(made(ask, records));
  // The task name comes from the record itself if it has one, then from the care task it points
  // to, and is otherwise empty.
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

// The two counts have different sources: tasks count whether or not they are done, while records
// count only finished contacts from `careRecords`, without those of `yearCareRecords`.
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
