import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { service } from '../../../server/service';
import { allCare } from '../../care/care';

const sms = '1';

/** The messages that clerks have sent to members, the latest first. */
service(
  'mira-service-bills/api/bills/vip/report/sms/records',
  { form: 'microservice JSON', keys: 'startDate endDate phone pageIndex pageSize' },
  (ask) => {
    const { db, text } = ask;
    const found = allCare(db)
      .filter(({ way, doneAt }) => way === sms && doneAt && ask.during(doneAt))
      .map((record) => ({ record, member: byId(db.members, record.memberId)! }))
      .filter(({ member }) => member.mobile.includes(text('phone')))
      .sort((a, b) => b.record.doneAt.localeCompare(a.record.doneAt));
    return pageOf(ask, found, ({ record, member }) => ({
      phone: member.mobile,
      vipName: member.name,
      content: record.content,
      createDate: record.doneAt,
      clerkName: byId(db.users, record.clerkId)?.name ?? '',
    }));
  },
);
