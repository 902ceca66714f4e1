/*
 * Lists the approved mall activities of the caller's store as notices and records who has read
 * them. Both services work on readBy: the list filters by it, and the second adds the user's id to
 * it, so a notice becomes read for that user alone.
 */
import { Refusal, service } from '../../../server/service';
import { byId } from '../../../server/lookup';
import { noticeRow } from '../rows';

const promotion = 'mira-service-bills/api/bills/mall/promotion';

// The message centre only needs the number of unread notices, so it sends no search and no order.
service(
  `${promotion}/mall-promotion/used/page/getData`,
  {
    form: 'microservice GET',
    keys: ['depotId readState pageIndex pageSize searchKey total sortby', 'depotId readState pageIndex pageSize'],
  },
  ({ db, user, store, text, page }) => {
    // '-2' keeps read and unread notices, '1' only the read ones, and any other value only the
    // unread ones.
    const wanted = text('readState');
    const notices = db.mallActivities
      .filter(({ storeId, approvedAt }) => approvedAt && storeId === store?.id)
      .filter(({ readBy }) => wanted === '-2' || (wanted === '1') === readBy.includes(user.id))
      .sort((a, b) => b.submittedAt.localeCompare(a.submittedAt));
    const { data, total } = page(notices);
    return { data: data.map((activity) => noticeRow(activity, user)), total };
  },
);

service(
  `${promotion}/mall-promotion/insert/read-record/`,
  { form: 'microservice GET', keys: 'p0320_id', whose: { path: 'mallActivities' } },
  ({ db, user, text }) => {
    const activity = byId(db.mallActivities, text('p0320_id'));
    if (!activity?.approvedAt) throw new Refusal('商场活动不存在');
    // A repeated call leaves readBy as it is, so each id is added once.
    if (!activity.readBy.includes(user.id)) activity.readBy.push(user.id);
  },
);
