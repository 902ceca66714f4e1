/*
 * Handles problems that are reported in stores without an inspection plan, from the report through
 * the mending to the messages about both. A report stores a question in state "0" with one handler
 * and any number of copied users, and that handler later moves it to "1" by filling in the fix
 * fields of the same object. The lists for reporters, handlers and message readers are all
 * filtered from db.patrolQuestions, so they follow such a change at once. Read marks are kept on
 * the question too, separately for the problem and for its mending.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { notify } from '../../../messages/tables/notifications';
import { mendingNotices, problemNotices } from '../../notices';
import { nameOf, questionDetail, questionRow, stateNames } from '../rows';
import type { PatrolQuestion } from '../tables/questions';
import { keysOf } from '../../whose';

const patrol = 'MiraBrelService.patrol';

service(
  `${patrol}.QueryPatrolItemListService`,
  { form: 'invoke', keys: 'department_id search pageIndex? pageSize? if_filter?' },
  (ask) => {
    const items = ask.db.patrolItems
      .filter(({ name, remark }) => ask.matches(name, remark))
      .map(({ id, name, remark }) => ({ ch_item_id: id, name, remark }));
    // A page size of 0 counts as none, and the whole list is returned.
    return ask.number('pageSize') ? ask.page(items) : items;
  },
);

/**
 * Sorts a copy, because some callers pass db.patrolQuestions itself, which would otherwise be
 * reordered in place.
 */
const latestFirst = (questions: PatrolQuestion[]) => [...questions].sort((a, b) => b.createdAt.localeCompare(a.createdAt));

/** The problems that the caller reported in the period. */
const reported = (ask: Ask) =>
  latestFirst(ask.db.patrolQuestions.filter((one) => one.createdBy === ask.user.id && ask.during(one.createdAt)));

// The days on which the caller reported something. The first ten characters of createdAt are the
// day, and a Set keeps the order of insertion, so three problems on two days give two entries, the
// later day first.
service(`${patrol}.QueryPatrolRecordService`, { form: 'invoke', keys: 'user_id beg_date end_date' }, (ask) => [
  ...new Set(reported(ask).map(({ createdAt }) => createdAt.slice(0, 10))),
]);

service(`${patrol}.QueryPatrolQuestionByDateService`, { form: 'invoke', keys: 'user_id beg_date end_date' }, (ask) =>
  reported(ask).map((question) => questionRow(ask.db, question)),
);

service(
  `${patrol}.QueryPatrolQuestionListByItemService`,
  { form: 'invoke', ...keysOf('pageIndex pageSize ch_item_id department_id') },
  (ask) => {
    const [itemId, storeId] = [ask.text('ch_item_id'), ask.text('department_id')];
    // Both ids have to match exactly. An empty item or store is not treated as a wildcard here,
    // unlike the item in the list of messages.
    const found = ask.db.patrolQuestions.filter((one) => one.itemId === itemId && one.storeId === storeId);
    return pageOf(ask, latestFirst(found), (question) => questionRow(ask.db, question));
  },
);

/**
 * The handler is the calling user, not the user_id in the call. The list and the count below share
 * this function, so the count equals the length of the list for state "0".
 */
const toMend = ({ db, user }: Ask, state: string) =>
  latestFirst(db.patrolQuestions.filter((one) => one.handlerId === user.id && one.state === state));

service(
  `${patrol}.PageQueryPatrolQuestionListByProcUserService`,
  { form: 'invoke', keys: 'pageIndex pageSize user_id state' },
  (ask) => pageOf(ask, toMend(ask, ask.text('state')), (question) => questionRow(ask.db, question)),
);

service(`${patrol}.QueryQuestionCountByProcUserService`, { form: 'invoke', keys: 'user_id' }, (ask) => toMend(ask, '0').length);

/** The messages to the caller about problems ("0"), and about how problems were mended ("1"). */
const messagesTo = ({ db, user }: Ask) =>
  latestFirst(db.patrolQuestions).flatMap((question) => [
    ...(question.fixSentToIds.includes(user.id) ? [{ question, kind: '1', readBy: question.fixReadBy }] : []),
    ...(question.copyIds.includes(user.id) ? [{ question, kind: '0', readBy: question.readBy }] : []),
  ]);

service(
  `${patrol}.PageQueryPatrolQuestionListBySendUserService`,
  { form: 'invoke', ...keysOf('pageIndex pageSize user_id search ch_item_id') },
  (ask) => {
    const itemId = ask.text('ch_item_id');
    // A user who was copied on a problem and also told of its mending gets two entries for the
    // same question, the mending first. Both pass or fail this filter together, since it looks
    // only at the question.
    const found = messagesTo(ask).filter(
      ({ question }) =>
        (!itemId || question.itemId === itemId) && ask.matches(question.text, byId(ask.db.patrolItems, question.itemId)?.name),
    );
    return pageOf(ask, found, ({ question, kind }) => questionRow(ask.db, question, kind));
  },
);

service(
  `${patrol}.QueryQuestionCountBySendUserService`,
  { form: 'invoke', keys: 'user_id' },
  (ask) => messagesTo(ask).filter(({ readBy }) => !readBy.includes(ask.user.id)).length,
);

function askedQuestion(ask: Ask): PatrolQuestion {
  const question = byId(ask.db.patrolQuestions, ask.text('question_id'));
  if (!question) throw new Refusal('问题不存在');
  return question;
}

/** Opening a message marks it as read. */
service(`${patrol}.QueryPatrolQuestionDetailService`, { form: 'invoke', ...keysOf('question_id question_type') }, (ask) => {
  const question = askedQuestion(ask);
  const kind = ask.text('question_type');
  // This is the question's own array, not a copy, so the push below is what stores the read mark.
  // Reading about the mending leaves the message about the problem unread, and the reverse.
  const readBy = kind === '1' ? question.fixReadBy : question.readBy;
  // The check keeps a user from being listed twice when the message is opened again.
  if (!readBy.includes(ask.user.id)) readBy.push(ask.user.id);
  return questionDetail(ask.db, question, kind);
});

/** The users whom the call names. Each of them has to exist. */
function namedUsers({ db, list }: Ask, name: string): string[] {
  const userIds = list(name);
  // An empty list passes, so a caller that needs at least one user has to check that itself.
  if (userIds.some((userId) => !byId(db.users, userId))) throw new Refusal('人员不存在');
  return userIds;
}

service(
  `${patrol}.SavePatrolQuestionFeedbackService`,
  {
    form: 'invoke',
    ...keysOf('user_id ch_item_id department_id remark proc_user_id send_user_id img_urls video_urls'),
  },
  (ask) => {
    const { db, text, user } = ask;
    const [itemId, storeId] = [text('ch_item_id'), text('department_id')];
    if (!byId(db.patrolItems, itemId)) throw new Refusal('巡店项目不存在');
    const handlers = namedUsers(ask, 'proc_user_id');
    // The handler arrives as a list, but a problem has exactly one. Two names are refused just
    // like none.
    if (handlers.length !== 1) throw new Refusal('请选择一位处理人');
    if (!text('remark') || !text('img_urls')) throw new Refusal('请填写问题描述并上传图片');
    const question: PatrolQuestion = {
      id: db.newId(),
      itemId,
      storeId,
      state: '0',
      text: text('remark'),
      photos: text('img_urls'),
      videos: text('video_urls'),
      createdBy: user.id,
      createdAt: now(),
      handlerId: handlers[0],
      copyIds: namedUsers(ask, 'send_user_id'),
      readBy: [],
      fixText: '',
      fixPhotos: '',
      fixVideos: '',
      fixedAt: '',
      fixSentToIds: [],
      fixReadBy: [],
    };
    // All refusals come before this push, including the one for unknown copied users inside the
    // literal above. A refused call therefore stores no problem and sends no notices.
    db.patrolQuestions.push(question);
    for (const [userId, told] of problemNotices(db, question)) notify(db, userId, told);
  },
);

service(
  `${patrol}.SavePatrolQuestionRectifyService`,
  {
    form: 'invoke',
    ...keysOf(`user_id question_id ch_item_id department_id create_user_id create_date proc_user_id proc_remark rect_user_id
      proc_img_urls proc_video_url`),
  },
  (ask) => {
    const { db, text, user } = ask;
    const question = askedQuestion(ask);
    // Together these two checks let a problem be mended once, by its handler. A second call would
    // overwrite the first account of the mending and send its notices again.
    if (question.handlerId !== user.id) throw new Refusal('只有处理人可以整改');
    if (question.state !== '0') throw new Refusal('问题已整改');
    const fixSentToIds = namedUsers(ask, 'rect_user_id');
    // Besides text and pictures, at least one user has to be told of the mending. The video is
    // optional.
    if (!text('proc_remark') || !text('proc_img_urls') || !fixSentToIds.length) throw new Refusal('整改内容不完整');
    // This has to happen before the notices are built, because mendingNotices takes the
    // recipients, the text and the time from the question. fixReadBy stays as it is, empty since
    // the report, so the message starts out unread.
    Object.assign(question, {
      state: '1',
      fixText: text('proc_remark'),
      fixPhotos: text('proc_img_urls'),
      fixVideos: text('proc_video_url'),
      fixedAt: now(),
      fixSentToIds,
    });
    for (const [userId, told] of mendingNotices(db, question)) notify(db, userId, told);
  },
);

const namesOf = ({ db }: Ask, userIds: string[]) => userIds.map((userId) => nameOf(db, userId)).join('、');

service(
  'mira-service-mobile/api/mobile/checkdepot/page/query/question',
  { form: 'microservice', keys: 'pageIndex pageSize depotId keyword' },
  (ask) => {
    const { db, text } = ask;
    const storeId = text('depotId');
    const titleOf = ({ itemId }: PatrolQuestion) => byId(db.patrolItems, itemId)?.name ?? '';
    // Filtering keeps the order, so the page is still sorted by the latest report. The keyword is
    // compared with the item's name as well as with the problem's text.
    const found = latestFirst(db.patrolQuestions).filter((one) => one.storeId === storeId && ask.matches(titleOf(one), one.text));
    return pageOf(ask, found, (question) => ({
      TITLE: titleOf(question),
      STATE: question.state,
      STATE_VALUE: stateNames[question.state],
      REMARK: question.text,
      IMG_URLS: question.photos,
      VIDEO_URLS: question.videos,
      PROC_USER_NAME: nameOf(db, question.handlerId),
      COPY_USER_NAME: namesOf(ask, question.copyIds),
      USER_NAME: nameOf(db, question.createdBy),
      CHECK_DATE: question.createdAt,
      CHANGE_REMARK: question.fixText,
      CHANGE_IMGS: question.fixPhotos,
      CHANGE_VIDEOS: question.fixVideos,
      CHANGE_PROC_NAME: namesOf(ask, question.fixSentToIds),
      CHANGE_USER_NAME: question.fixedAt && nameOf(db, question.handlerId),
      CHANGE_CHECK_DATE: question.fixedAt,
    }));
  },
);

/** Messages by SMS are sent by the network operator, so nothing is stored here. */
service(
  'MiraBrelService.service.sms.CreateOutgoingSmsService',
  { form: 'invoke', keys: 'phone sms create_name department_id' },
  ({ db, text }) => {
    // The number has to belong to a user, so this service doesn't accept arbitrary phone numbers.
    if (!db.users.some(({ mobile }) => mobile === text('phone'))) throw new Refusal('手机号码不存在');
    if (!text('sms')) throw new Refusal('短信内容不能为空');
  },
);
