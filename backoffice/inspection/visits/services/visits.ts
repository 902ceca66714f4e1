/*
 * Registers the services by which a user starts a visit to a store, adds scored evaluations during
 * it, ends it and reads it back later. The state they share is the open visit, which is no
 * separate flag but a row in `markedVisits` whose `endedAt` is still empty. Start refuses while
 * one exists, adding an evaluation needs one, and stop closes it by filling in the time.
 * Evaluations point to their visit by id, and `evaluationRow` gives them the same shape in the
 * visit log and in the single lookup.
 */
import { askedStore } from '../../../stores/staff';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';
import { checkCaller } from '../../evaluation/logs';
import type { VisitEvaluation } from '../tables/visits';
import { keysOf } from '../../whose';

const visits = 'com.kelo.app.brelservice';

/** The caller's visits to a store, the latest first. */
const visitsTo = ({ db, user }: Ask, storeId: string) =>
  db.markedVisits
    .filter((visit) => visit.userId === user.id && visit.storeId === storeId)
    .sort((one, other) => other.startedAt.localeCompare(one.startedAt));

/**
 * The search covers only the caller's own visits, so two users can have open visits to the same
 * store at the same time.
 */
const underWay = (ask: Ask, storeId: string) => visitsTo(ask, storeId).find(({ endedAt }) => !endedAt);

/** An evaluation, with photos and videos as lists. */
function evaluationRow({ db }: Ask, found: VisitEvaluation) {
  // Stored evaluations must keep pointing to an existing item, and the item to an existing group;
  // neither lookup has a fallback.
  const item = byId(db.visitItems, found.itemId)!;
  return {
    evaluate_id: found.id,
    group_name: byId(db.visitGroups, item.groupId)!.name,
    name: item.name,
    address: found.address,
    content: found.text,
    score: found.score,
    picPath: found.photos ? found.photos.split(',') : [],
    videoPath: found.videos ? found.videos.split(',') : [],
  };
}

service(`${visits}.VqQueryUserDepotService`, { form: 'invoke', keys: 'user_id pageindex pagesize' }, (ask) => {
  checkCaller(ask);
  // State "0" means that a visit is open, "1" that none is. The date is the end of the latest
  // ended visit, so an open one is skipped: with a visit open since 08:30 today and the one before
  // ended 11 days ago at 15:25, the row has "0" and that earlier 15:25.
  return ask.page(
    ask.stores().map((store) => ({
      ...storeRow(ask.db, store),
      state: underWay(ask, store.id) ? '0' : '1',
      lastCkDepotDate: visitsTo(ask, store.id).find(({ endedAt }) => endedAt)?.endedAt ?? '',
    })),
  );
});

service(`${visits}.VqStartCkDepotService`, { form: 'invoke', keys: 'user_id depot_id' }, (ask) => {
  checkCaller(ask);
  const { id: storeId } = askedStore(ask);
  if (underWay(ask, storeId)) throw new Refusal('该店铺正在巡店中');
  const visit = { id: ask.db.newId(), storeId, userId: ask.user.id, startedAt: now(), endedAt: '' };
  ask.db.markedVisits.push(visit);
});

/** After a lost answer the inspector may end the visit again, so this isn't refused. */
service(`${visits}.VqStopCkDepotService`, { form: 'invoke', keys: 'depot_id' }, (ask) => {
  // Without an open visit nothing changes, so a repeated call keeps the end time that the first
  // one wrote.
  const visit = underWay(ask, askedStore(ask).id);
  if (visit) visit.endedAt = now();
});

service(`${visits}.VqQueryCkDepotLogService`, { form: 'invoke', keys: 'depot_id user_id pageindex pagesize' }, (ask) => {
  checkCaller(ask);
  const ended = visitsTo(ask, askedStore(ask).id).filter(({ endedAt }) => endedAt);
  return ask.page(
    ended.map((visit) => ({
      user_id: visit.userId,
      end_date: visit.endedAt,
      evaluateList: ask.db.visitEvaluations
        .filter(({ visitId }) => visitId === visit.id)
        .map((found) => evaluationRow(ask, found)),
    })),
  );
});

service(`${visits}.VqQueryCkDepotGroupService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.visitGroups.map(({ id, name }) => ({
    id,
    name,
    remark: db.visitItems
      .filter(({ groupId }) => groupId === id)
      .map((item) => item.name)
      .join('、'),
  })),
);

service(`${visits}.VqQueryCkDepotDetailService`, { form: 'invoke', ...keysOf('depot_id group_id') }, (ask) => {
  askedStore(ask);
  return ask.db.visitItems
    .filter(({ groupId }) => groupId === ask.text('group_id'))
    .map(({ id, name, takesPhoto, takesVideo }) => ({
      id,
      name,
      isPicture: Number(takesPhoto),
      isVideo: Number(takesVideo),
    }));
});

/**
 * Gives `picPath_1` to `picPath_6`. The service below declares each of them as optional and
 * collects them in this order.
 */
const photoKeys = [1, 2, 3, 4, 5, 6].map((place) => `picPath_${place}`);

service(
  `${visits}.VqAddCkDepotEvaluateService`,
  {
    form: 'invoke',
    ...keysOf(`address content score ${photoKeys.map((key) => `${key}?`).join(' ')} videoPath? depot_id group_id groupInfo_id`),
  },
  (ask) => {
    const { db, text, number } = ask;
    const visit = underWay(ask, askedStore(ask).id);
    if (!visit) throw new Refusal('该店铺没有进行中的巡店');
    const item = byId(db.visitItems, text('groupInfo_id'));
    // The item must also belong to the group that the call names, so a mismatched pair is refused
    // like an unknown item.
    if (!item || item.groupId !== text('group_id')) throw new Refusal('巡店明细不存在');
    const score = number('score');
    // The negated form also refuses NaN, for which both comparisons are false. 1 and 10 pass, 0
    // and 11 don't.
    if (!(score >= 1 && score <= 10)) throw new Refusal('评分超出范围');
    // Photos are kept as one string without the empty places: "a.svg" in place 1 and "c.svg" in
    // place 3 become "a.svg,c.svg", which `evaluationRow` splits into two paths. A path must
    // therefore contain no comma.
    db.visitEvaluations.push({
      id: db.newId(),
      visitId: visit.id,
      itemId: item.id,
      address: text('address'),
      score,
      text: text('content'),
      photos: photoKeys
        .map((key) => text(key))
        .filter(Boolean)
        .join(),
      videos: text('videoPath'),
    });
  },
);

service(`${visits}.VqQueryCkDepotEvaluateInfoService`, { form: 'invoke', ...keysOf('evaluate_id depot_id') }, (ask) => {
  const { db, text } = ask;
  const store = askedStore(ask);
  const found = byId(db.visitEvaluations, text('evaluate_id'));
  const visit = found && byId(db.markedVisits, found.visitId);
  // One check covers an unknown evaluation, a missing visit and a visit to another store, since
  // `visit` is undefined in the first two cases. `isOwnEvaluation` lets unknown ids through, so
  // they are refused here. After it, `found` is certain to be set.
  if (visit?.storeId !== store.id) throw new Refusal('巡店记录不存在');
  return {
    evaluateInfo: evaluationRow(ask, found!),
    depotInfo: storeRow(db, store),
    ckDePotDate: visit.endedAt || visit.startedAt,
  };
});
