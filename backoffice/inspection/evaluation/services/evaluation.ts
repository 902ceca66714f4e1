/*
 * Answers the calls an inspector makes while evaluating a store: choosing a store, looking up
 * earlier reports, filling in items and handing the log in. The state they share is the log that
 * `logAt` finds or creates, so merely opening the items of a store can start a log. Saving an item
 * needs the `log_id` that opening the item returned. Handing in sets `committedAt`, which turns
 * the log into a report and blocks further saving.
 */
import { askedStore, personRow } from '../../../stores/staff';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { distanceText, nearestStores } from '../../stores';
import { checkCaller, evaluationRow, evaluationsOf, logAt, reportRow, reportsOf } from '../logs';
import { keysOf } from '../../whose';

const inspection = 'com.kelo.app.service_ckdepot';

service(
  `${inspection}.VqQueryUserDepotService`,
  { form: 'invoke', keys: 'pageindex pagesize user_id loc_x loc_y checkName', search: 'checkName' },
  (ask) => {
    const { db, user } = ask;
    checkCaller(ask);
    const reports = reportsOf(db);
    return pageOf(ask, nearestStores(ask, ask.stores()), ({ store, distance }) => {
      const ofStore = reports.filter(({ storeId }) => storeId === store.id);
      // Reports come latest first, so `find` hits the latest one: the caller's own when a user ID
      // is passed, anybody's without one. A report handed in at "2024-05-03 09:15:00" gives
      // "2024-05-03".
      const dayOf = (userId?: string) => ofStore.find((log) => !userId || log.userId === userId)?.committedAt.slice(0, 10);
      return {
        ...storeRow(db, store),
        distance: store.lng === null ? '该店铺地址坐标不明确' : distanceText(distance),
        lastCheckDate: dayOf(user.id) ?? '无巡店记录',
        lastCkDepotDate: dayOf() ?? '',
      };
    });
  },
);

service(`${inspection}.VQQueryUserCkLogSignedService`, { form: 'invoke', keys: 'user_id queryDate' }, (ask) => {
  const { db, user, text } = ask;
  checkCaller(ask);
  // The date is matched as a prefix of the start time: "2024-05" takes a whole month, "2024-05-03"
  // a single day.
  const reports = reportsOf(db, (log) => log.userId === user.id && log.startedAt.startsWith(text('queryDate')));
  return {
    signedList: reports.map((log) => reportRow(db, log)),
    user: { ...personRow(user), ckDepot_Count: reports.length },
  };
});

service(`${inspection}.VqQueryCkDepotDetailService`, { form: 'invoke', keys: 'depot_id user_id' }, (ask) => {
  const { db } = ask;
  checkCaller(ask);
  const log = logAt(ask, askedStore(ask).id);
  const found = evaluationsOf(db, log.id);
  const datas = db.evaluationItems.map(({ id }) => {
    const { name, isWrite } = evaluationRow(
      db,
      id,
      found.find(({ itemId }) => itemId === id),
    );
    return { id, name, isWrite };
  });
  // "1" means that today's log is handed in and no other is under way, since `logAt` prefers an
  // open log.
  return { datas, log_state: log.committedAt ? '1' : '0' };
});

/** The evaluation item that the call names. */
function askedItem({ db, text }: Ask) {
  const item = byId(db.evaluationItems, text('detail_id'));
  if (!item) throw new Refusal('巡店项目不存在');
  return item;
}

service(`${inspection}.VqQueryEvaluateInfoService`, { form: 'invoke', ...keysOf('depot_id detail_id user_id') }, (ask) => {
  checkCaller(ask);
  const log = logAt(ask, askedStore(ask).id);
  const { id } = askedItem(ask);
  const found = evaluationsOf(ask.db, log.id).find(({ itemId }) => itemId === id);
  return { ...evaluationRow(ask.db, id, found), log_id: log.id };
});

service(
  `${inspection}.VqAddCkDepotEvaluateService`,
  { form: 'invoke', ...keysOf('content score picPath videoPath log_id detail_id depot_id') },
  (ask) => {
    const { db, user, text, number } = ask;
    const log = byId(db.evaluationLogs, text('log_id'));
    // An unknown log has no `userId`, so this check refuses it too, and the lines below can rely
    // on `log`.
    if (log?.userId !== user.id || log.storeId !== askedStore(ask).id) throw new Refusal('巡店记录不存在');
    if (log.committedAt) throw new Refusal('巡店报告已提交，不能修改');
    const [score, content] = [number('score'), text('content').trim()];
    // Written as a negated range so that NaN, which fails both comparisons, is refused as well.
    if (!(score >= 1 && score <= 10)) throw new Refusal('评分超出范围');
    if (!content) throw new Refusal('请先填写评论内容');
    const { id: itemId } = askedItem(ask);
    const found = evaluationsOf(db, log.id).find((one) => one.itemId === itemId);
    const evaluation = { logId: log.id, itemId, score, text: content, photos: text('picPath'), videos: text('videoPath') };
    // Overwriting in place keeps one evaluation per log and item; the photos and videos sent
    // replace the former ones.
    if (found) Object.assign(found, evaluation);
    else db.evaluations.push(evaluation);
  },
);

service(`${inspection}.VqUpdateCkDepotLogService`, { form: 'invoke', keys: 'depot_id user_id' }, (ask) => {
  checkCaller(ask);
  const log = logAt(ask, askedStore(ask).id);
  if (log.committedAt) throw new Refusal('巡店报告已提交');
  // One evaluated item is enough. A log that `logAt` has just created has none and is refused
  // here, but stays under way.
  if (!evaluationsOf(ask.db, log.id).length) throw new Refusal('请先填写巡店内容,再提交报告');
  log.committedAt = now();
  return { log_id: log.id };
});
