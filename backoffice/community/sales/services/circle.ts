/*
 * Answers two paged lists of daily reports that differ in the test they hand to circle. The first
 * takes the reports that mayRead allows, so a manager also finds the unshared ones of the own
 * store; the second takes shared reports alone. circle filters and sorts, and pageOf gets postRow
 * as the callback that turns a report into a row.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { talkRow } from '../../photoshows/talk';
import { mayRead, stylesSold } from '../reading';
import type { StoreReport } from '../tables/storeReports';

function postRow({ db }: Ask, report: StoreReport) {
  const { PRAISES: praises, COMMENTS: comments } = talkRow(db, { targetKind: 'storeReport', targetId: report.id });
  return {
    id: report.id,
    days: report.date,
    state: report.shared ? '已分享' : '未分享',
    depot_id: report.storeId,
    depot_name: byId(db.stores, report.storeId)!.name,
    photoes: stylesSold(db, report.storeId, report.date).map(({ picture, pieces }) => ({
      clothing_img: picture,
      sale_num: pieces,
    })),
    praises,
    comments,
  };
}

/** The reports of all stores, the newest first; with `type` 1 only of stores in the caller's city. */
function circle(ask: Ask, isRead: (report: StoreReport) => boolean) {
  const { db, store, text } = ask;
  // A caller without a store has no city code to compare, so type 1 then matches no store that has
  // one.
  const isNear = ({ storeId }: StoreReport) => byId(db.stores, storeId)!.cityCode === store?.cityCode;
  // Sorting works on the copy that filter makes, so the table keeps its order. Reports of the same
  // date are ordered by when they were written.
  const found = db.storeReports
    .filter((report) => isRead(report) && (text('type') !== '1' || isNear(report)))
    .sort((one, other) => other.date.localeCompare(one.date) || other.createdAt.localeCompare(one.createdAt));
  return pageOf(ask, found, (report) => postRow(ask, report));
}

const comments = 'com.kelo.app.service.comment';

service(
  `${comments}.VQ_DepotdayCommentManagerService`,
  { form: 'invoke', keys: 'pageindex pagesize type user_id department_id' },
  (ask) => circle(ask, (report) => mayRead(ask.user, report)),
);

service(`${comments}.VQ_DepotdayCommentService`, { form: 'invoke', keys: 'pageindex pagesize type depot_id' }, (ask) =>
  circle(ask, ({ shared }) => shared),
);
