/*
 * Registers the report on SMS contacts. It draws on all care records, keeps the finished ones by
 * SMS from stores the user works for, joins each with its member and returns a page.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { worksFor } from '../../../server/rights';
import { service } from '../../../server/service';
import { allCare } from '../../care/care';

const sms = '1';

/** The messages that clerks have sent to members, the latest first. */
service(
  'mira-service-bills/api/bills/vip/report/sms/records',
  { form: 'microservice JSON', keys: 'startDate endDate phone pageIndex pageSize' },
  (ask) => {
    const { db, text } = ask;
    // Built once as a set, so the rights are not worked out again for each record.
    const storeIds = new Set(db.stores.filter(({ id }) => worksFor(ask, id)).map(({ id }) => id));
    // The member is joined before the phone filter because the number is held there, not in the
    // record. Part of a number is enough, and an empty `phone` matches everyone.
    const found = allCare(db)
      .filter(({ way, doneAt, storeId }) => way === sms && doneAt && ask.during(doneAt) && storeIds.has(storeId))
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
