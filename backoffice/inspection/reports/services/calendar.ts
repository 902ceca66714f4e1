// The visits of one inspector to one store, by month.
import { hourOf } from '../../../attendance/rows';
import { byDay } from '../../../attendance/work';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { storeRow } from '../../../stores/rows';
import { questionRow } from '../../questions/rows';
import { askedInspector, askedStores, countMended, evaluatedVisits, plannedVisits, questionsIn, type Visit } from '../coverage';
import { keysOf } from '../../whose';

const checks = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';
const older = 'keloBrelService.serviceCkdepot';

const olderMonth = 'query_date department_id checkuser_id';
const month = 'query_date beg_date end_date department_id';

/**
 * `find` is `plannedVisits` or `evaluatedVisits`. Passing the one asked store replaces their
 * default, `storesIn(ask)`, so the report's store filters play no part here, while the period and,
 * for planned visits, `plan_id` still count.
 */
function visits(ask: Ask, find: typeof plannedVisits): Visit[] {
  const { id } = askedInspector(ask);
  return find(ask, askedStores(ask)).filter(({ userId }) => userId === id);
}

/**
 * Unlike a visit, a question has no `date`. It is added here, cut to the day, so that `byDay` can
 * group the rows.
 */
function questions(ask: Ask) {
  const { id } = askedInspector(ask);
  return questionsIn(ask, askedStores(ask))
    .filter(({ createdBy }) => createdBy === id)
    .map((question) => ({ ...question, date: question.createdAt.slice(0, 10) }));
}

function head(ask: Ask) {
  const [{ name, mobile, photo }, [store]] = [askedInspector(ask), askedStores(ask)];
  return inCapitals({ ...storeRow(ask.db, store!), user_name: name, user_mobile: mobile, user_img: photo });
}

/**
 * The time has to go before grouping: visits at "2024-03-05 09:10:00" and "2024-03-05 16:30:00"
 * both become "2024-03-05" and share one entry.
 */
const days = (made: Visit[]) => byDay(made.map((visit) => ({ ...visit, date: visit.date.slice(0, 10) })));
const idsOf = (rows: { id: string }[]) => rows.map(({ id }) => id).join();

service(
  `${checks}.QueryManagerUserAndDepotDataTitleService`,
  { form: 'invoke', ...keysOf(`${month} check_user plan_id`) },
  (ask) => ({
    ...head(ask),
    CHECK_DEPOT_NUMS: visits(ask, plannedVisits).length,
  }),
);

service(`${checks}.QueryManagerUserAndDepotDayService`, { form: 'invoke', ...keysOf(`${month} check_user plan_id`) }, (ask) =>
  days(visits(ask, plannedVisits)).map(([date, made]) => ({ DATE_TIME: date, REPORT_IDS: idsOf(made) })),
);

// `RECTIFY_ITEM` includes the mended problems: five raised, two of them mended, gives 5 and 2, not
// 3 and 2.
service(
  `${patrol}.QueryPatrolByUserAndDepotAndMonTotalService`,
  { form: 'invoke', ...keysOf(`${month} check_user_id`) },
  (ask) => {
    const raised = questions(ask);
    return { ...head(ask), RECTIFY_ITEM: raised.length, IS_RECTIFY_ITEM: countMended(raised) };
  },
);

service(
  `${patrol}.QueryPatrolByUserAndDepotAndMonDayListService`,
  { form: 'invoke', ...keysOf(`${month} check_user_id`) },
  (ask) => byDay(questions(ask)).map(([date, raised]) => ({ DATE_TIME: date, QUESTION_IDS: idsOf(raised) })),
);

service(`${patrol}.QueryPatrolQuestionListByUserAndDepotAndDateService`, { form: 'invoke', ...keysOf('question_ids') }, (ask) =>
  ask.list('question_ids').flatMap((id) => {
    const question = byId(ask.db.patrolQuestions, id);
    // An id that matches no question is left out, because `flatMap` drops the empty array. The
    // answer may therefore be shorter than the list of ids, but it keeps their order.
    if (!question) return [];
    const row = questionRow(ask.db, question);
    // The inspector's name goes out under two keys, since `questionRow` already supplies it as
    // `create_user_name`.
    return { ...row, user_name: row.create_user_name };
  }),
);

service(`${older}.QueryUserAndDepotMonService`, { form: 'invoke', ...keysOf(olderMonth) }, (ask) => {
  // These visits come from evaluation logs, so each carries its number of evaluations. Two visits
  // with 3 and 5 evaluations give `check_depot_nums` 2 and `content_nums` 8.
  const made = visits(ask, evaluatedVisits);
  const { name, mobile, photo } = askedInspector(ask);
  return {
    user_name: name,
    user_mobile: mobile,
    user_img: photo,
    check_depot_nums: made.length,
    content_nums: made.reduce((sum, { evaluations }) => sum + evaluations, 0),
  };
});

service(`${older}.QueryUserAndDepotDayDetailService`, { form: 'invoke', ...keysOf(olderMonth) }, (ask) =>
  days(visits(ask, evaluatedVisits)).map(([date, made]) => {
    // `visits` has already narrowed the rows to one inspector and one store, so the first visit of
    // the day can speak for all of them.
    const [{ userId, storeId }] = made;
    // The hours come from the visit record of that day, not from the evaluation log. There may be
    // none, in which case `hourOf` receives undefined for both.
    const clocked = ask.db.storeVisits.find((one) => one.userId === userId && one.storeId === storeId && one.date === date);
    // Evaluations from all visits of the day go into one list. `rowindex` therefore runs on from 1
    // across visits, and `log_id` tells them apart.
    const seen = ask.db.evaluations.filter(({ logId }) => made.some(({ id }) => id === logId));
    return {
      date_time: date,
      in_date: hourOf(clocked?.arrivedAt),
      out_date: hourOf(clocked?.leftAt),
      itemList: seen.map(({ itemId, logId, text, score, photos, videos }, at) => ({
        rowindex: at + 1,
        item_id: itemId,
        log_id: logId,
        name: byId(ask.db.evaluationItems, itemId)!.name,
        content: text,
        score,
        picturePath: photos,
        videoPath: videos,
      })),
    };
  }),
);

/**
 * Splitting an empty text gives one empty path, so the filter is needed to turn "" into an empty
 * list. "a.jpg,b.jpg" gives two paths.
 */
const paths = (joined: string) => joined.split(',').filter(Boolean);

service(
  'keloBrelService.service.VqCheckDepotHistoryDetailQueryService',
  { form: 'invoke', ...keysOf('item_id log_id') },
  (ask) => {
    const { db, text } = ask;
    const log = byId(db.evaluationLogs, text('log_id'));
    // One log holds evaluations of several items, so both ids are needed to find one. With an
    // unknown log, `log?.id` is undefined and the call ends in the same refusal as an unknown
    // item.
    const found = db.evaluations.find(({ logId, itemId }) => logId === log?.id && itemId === text('item_id'));
    if (!log || !found) throw new Refusal('评价不存在');
    return { score: found.score, content: found.text, picturePath: paths(found.photos), videoPath: paths(found.videos) };
  },
);
