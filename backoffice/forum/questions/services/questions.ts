/*
 * Runs the question boards: asking, answering, listing, moderating, and the messages about answers
 * and replies. Handlers first fetch their rows with `find`, which refuses the call if one is
 * missing, then check the user's rights, and only then change the database. Questions and answers
 * are appended, so the tables run from oldest to newest and the lists reverse them. The message
 * services share `messagesOf`, and the moderators' services share `waitingFor`, so their counts
 * match their lists.
 */
import { ownId } from '../../../engagement/gold';
import { notify } from '../../../messages/tables/notifications';
import type { Database } from '../../../server/database';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { typedAsHtml } from '../../typed';
import { entryOf, messagesOf, waitingFor } from '../messages';
import type { QaAnswer, QaFile, QaQuestion } from '../tables/questions';
import { keysOf } from '../../whose';

const services = 'MiraBrelService.question';

/**
 * An unknown board has no moderators, so the result is false and not an error.
 */
const isModerator = (db: Database, userId: string, boardId: string): boolean =>
  Boolean(byId(db.qaBoards, boardId)?.moderatorIds.includes(userId));

/**
 * Callers may pass rows that are already filtered; a row outside them then counts as missing.
 * `name` only fills the message for the user.
 */
function find<T extends { id: string }>(rows: T[], id: string, name: string): T {
  const row = byId(rows, id);
  if (!row) throw new Refusal(`${name}不存在或已删除`);
  return row;
}

/**
 * The field's name is a parameter because the services call it `question_id`, `questionId` or
 * `id`.
 */
const questionOf = ({ db, text }: Ask, ...names: string[]) => find(db.qaQuestions, text(...names), '问题');
const answerOf = ({ db, text }: Ask) => find(db.qaAnswers, text('answer_id'), '回答');

/** The question that a call moves or pins. Only moderators of its board may do so. */
function moderated(ask: Ask, ...names: string[]): QaQuestion {
  const question = questionOf(ask, ...names);
  if (!isModerator(ask.db, ask.user.id, question.boardId)) throw new Refusal('没有权限');
  return question;
}

/** Only its author and the board's moderators may delete a question, an answer or a reply. */
function checkOwner({ db, user }: Ask, userId: string, { boardId }: QaQuestion): void {
  if (userId !== user.id && !isModerator(db, user.id, boardId)) throw new Refusal('没有权限');
}

/** A user's id, name, photo and sex, in fields that begin with `role`. */
function personAs(role: string, db: Database, userId: string) {
  // For a user who no longer exists, the id stays, name and photo are empty and the sex is "0".
  const user = byId(db.users, userId);
  return {
    [`${role}_id`]: userId,
    [`${role}_name`]: user?.name ?? '',
    [`${role}_img`]: user?.photo ?? '',
    [`${role}_sex`]: user?.sex ?? '0',
  };
}

/**
 * `filter` makes a new array, so a caller may reverse or sort the result without disturbing the
 * table.
 */
const answersTo = (db: Database, { id }: QaQuestion) => db.qaAnswers.filter(({ questionId }) => questionId === id);
/**
 * Praises and replies both point to the answer with target kind "6"; only `kind` tells them apart.
 */
const praisesOf = (db: Database, { id }: QaAnswer) =>
  db.comments.filter(({ targetKind, targetId, kind }) => targetKind === '6' && targetId === id && kind === '1');

function questionRow({ db }: Ask, question: QaQuestion) {
  // `answer_num` counts all answers, while the row itself carries just the three oldest.
  const answers = answersTo(db, question);
  return {
    question_id: question.id,
    ...personAs('question_user', db, question.userId),
    question_type: question.boardId,
    question_type_name: byId(db.qaBoards, question.boardId)?.name ?? '',
    question_content: question.text,
    create_date: question.createdAt,
    attachEntities: question.files,
    is_set_top: question.pinned ? 1 : 0,
    answer_num: answers.length,
    answerList: answers.slice(0, 3).map(({ id, userId, text, accepted }) => ({
      answer_id: id,
      ...personAs('answer_user', db, userId),
      answer_content: text,
      accepted: accepted ? 1 : 0,
      is_moderator: isModerator(db, userId, question.boardId) ? 1 : 0,
    })),
  };
}

service(`${services}.QueryIsModeratorService`, { form: 'invoke', keys: 'user_id' }, (ask) => {
  const userId = ownId(ask, 'user_id');
  // Returns the ids of the boards that the user moderates; an empty list means that she moderates
  // none.
  return ask.db.qaBoards.flatMap(({ id, moderatorIds }) => (moderatorIds.includes(userId) ? id : []));
});

service(`${services}.QueryQuestionTypeService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.qaBoards.map(({ id, name }) => ({ QUESTION_TYPE_ID: id, QUESTION_TYPE_NAME: name })),
);

service(
  `${services}.PageQueryQuestionService`,
  { form: 'invoke', keys: 'question_type query_type query_search pageindex pageSize' },
  (ask) => {
    const { db, user, text } = ask;
    const board = text('question_type');
    // "1" keeps the user's own questions and "2" those she has answered. Any other value finds no
    // entry here and keeps all.
    const isOf: Record<string, (question: QaQuestion) => boolean> = {
      '1': ({ userId }) => userId === user.id,
      '2': (question) => answersTo(db, question).some(({ userId }) => userId === user.id),
    };
    const isWanted = isOf[text('query_type')] ?? (() => true);
    // "-2" stands for all boards; other values must equal a board's id.
    const found = db.qaQuestions
      .filter((one) => ['-2', one.boardId].includes(board) && ask.matches(one.text) && isWanted(one))
      .reverse();
    // Splitting keeps the newest first within both groups: d, c, b, a with b pinned becomes b, d,
    // c, a. It must happen before paging, or a pinned question could land on a later page.
    const { data, total } = ask.page([...found.filter(({ pinned }) => pinned), ...found.filter(({ pinned }) => !pinned)]);
    return { data: data.map((question) => questionRow(ask, question)), total };
  },
);

service(
  `${services}.QueryModeratorToAnswerNumsService`,
  { form: 'invoke', keys: 'user_id' },
  (ask) => waitingFor(ask.db, ownId(ask, 'user_id')).length,
);

service(`${services}.PageQueryModeratorToAnswerService`, { form: 'invoke', keys: 'user_id pageindex pageSize' }, (ask) => {
  const { data, total } = ask.page(waitingFor(ask.db, ownId(ask, 'user_id')));
  return { data: data.map((question) => questionRow(ask, question)), total };
});

service(
  `${services}.QueryQaUnReadNumsService`,
  { form: 'invoke', keys: 'user_id' },
  (ask) => messagesOf(ask.db, ownId(ask, 'user_id')).filter((message) => !entryOf(message).read).length,
);

service(`${services}.AddAnswerReadLogService`, { form: 'invoke', keys: 'user_id' }, (ask) => {
  // Marks all of the user's messages, not just a page. `entryOf` returns the stored answer or
  // reply, so the flag lasts.
  for (const message of messagesOf(ask.db, ownId(ask, 'user_id'))) entryOf(message).read = true;
});

service(`${services}.PageQueryQaMessageListService`, { form: 'invoke', keys: 'user_id pageIndex pageSize' }, (ask) => {
  const { db } = ask;
  const { data, total } = ask.page(messagesOf(db, ownId(ask, 'user_id')));
  const rows = data.map((message) => {
    const { question, answer, reply, answered } = message;
    const { id, userId, text, createdAt } = entryOf(message);
    const asker = byId(db.users, question.userId);
    // The comment that the user's own reply had answered. If A comments, she replies and A replies
    // again, this is A's first comment, and `REPLY_USER_NAME` is A.
    const before = byId(db.comments, answered?.replyToId ?? '');
    // `RESULT_TYPE` tells what `DATA_ID` refers to: 0 an answer, 1 a reply. For a reply,
    // `REPLY_CONTENT` is the user's own text that it answers, which is her answer when no earlier
    // reply is named.
    return {
      DATA_ID: id,
      RESULT_TYPE: reply ? 1 : 0,
      CREATE_DATE: createdAt,
      DATA_CONTENT: text,
      REPLY_CONTENT: reply ? (answered ?? answer).text : '',
      REPLY_USER_NAME: byId(db.users, before?.userId ?? '')?.name ?? '',
      QUESTION_CONTENT: question.text,
      ACCEPTED: answer.accepted ? 1 : 0,
      USER_ID: userId,
      USER_NAME: byId(db.users, userId)?.name ?? '',
      USER_IMG: byId(db.users, userId)?.photo ?? '',
      USER_SEX: byId(db.users, userId)?.sex ?? '0',
      ANSWER_ID: answer.id,
      QUESTION_ID: question.id,
      QUESTION_USER_ID: question.userId,
      QUESTION_USER_NAME: asker?.name ?? '',
    };
  });
  return { data: rows, total };
});

service(`${services}.UpdateQuestionQaTypeService`, { form: 'invoke', ...keysOf('question_type question_id') }, (ask) => {
  const question = moderated(ask, 'question_id');
  // The right is checked on the board that the question leaves; the new board only has to exist.
  // `find` throws before the assignment, so a bad id leaves the question where it was.
  question.boardId = find(ask.db.qaBoards, ask.text('question_type'), '板块').id;
});

service(`${services}.UpdateQaQuestionSetTopService`, { form: 'invoke', ...keysOf('id is_set_top') }, (ask) => {
  // Any value but "1" removes the pin.
  moderated(ask, 'id').pinned = ask.text('is_set_top') === '1';
});

service('mira-service-mobile/api/mobile/question/state', { form: 'microservice', ...keysOf('questionId state=-1') }, (ask) => {
  const question = questionOf(ask, 'questionId');
  checkOwner(ask, question.userId, question);
  ask.db.qaQuestions = ask.db.qaQuestions.filter((one) => one !== question);
  // The answers go with the question. Replies to them stay in `db.comments`, but the messages
  // start from the answers and so no longer show them.
  ask.db.qaAnswers = ask.db.qaAnswers.filter(({ questionId }) => questionId !== question.id);
  // This service returns the number of changed records in `msg`.
  return Response.json({ success: true, msg: '1' });
});

service(`${services}.QueryQuestionDetailService`, { form: 'invoke', ...keysOf('question_id') }, (ask) => {
  const question = questionOf(ask, 'question_id');
  const user = byId(ask.db.users, question.userId);
  // With a body, the question's text becomes a heading above that HTML; otherwise the text is the
  // whole content.
  return {
    QUESTION_ID: question.id,
    QUESTION_TYPE_ID: question.boardId,
    QUESTION_TYPE_NAME: byId(ask.db.qaBoards, question.boardId)?.name ?? '',
    QUESTION_USER_ID: question.userId,
    QUESTION_USER_NAME: user?.name ?? '',
    QUESTION_USER_IMG: user?.photo ?? '',
    QUESTION_USER_SEX: user?.sex ?? '0',
    QUESTION_CONTENT: question.body ? `<h3>${typedAsHtml(question.text)}</h3>${question.body}` : typedAsHtml(question.text),
    CREATE_DATE: question.createdAt,
    ATTACHLIST: question.files,
  };
});

function answerRow({ db, user }: Ask, answer: QaAnswer, { boardId }: QaQuestion) {
  // `praise_state` and `my_answer` describe the user who asks, whereas `is_moderator` describes
  // the answer's author. A reply to the answer itself names no earlier author.
  const praises = praisesOf(db, answer);
  const replies = db.comments.filter(
    ({ targetKind, targetId, kind }) => targetKind === '6' && targetId === answer.id && kind === '0',
  );
  return {
    answer_id: answer.id,
    ...personAs('answer_user', db, answer.userId),
    answer_content: answer.text,
    create_date: answer.createdAt,
    accepted: answer.accepted ? 1 : 0,
    attachEntities: answer.files,
    commentEntities: replies.map(({ id, userId, text, replyToId }) => ({
      answer_id: answer.id,
      comment_id: id,
      comment_user_id: userId,
      comment_user_name: byId(db.users, userId)?.name ?? '',
      reply_comment_user_name: byId(db.users, byId(db.comments, replyToId)?.userId ?? '')?.name ?? '',
      content: text,
    })),
    praise_num: praises.length,
    praise_state: praises.some(({ userId }) => userId === user.id) ? 1 : 0,
    my_answer: answer.userId === user.id ? 1 : 0,
    is_moderator: isModerator(db, answer.userId, boardId) ? 1 : 0,
  };
}

service(
  `${services}.PageQueryAnswerService`,
  { form: 'invoke', ...keysOf('question_id order_index order_type pageindex pageSize') },
  (ask) => {
    const { db, text } = ask;
    const question = questionOf(ask, 'question_id');
    // The newest answer comes first, also among answers with equally many praises.
    const answers = answersTo(db, question).reverse();
    // The sort is stable, so equal counts keep the newest first. Answers c, b, a with 2, 0 and 2
    // praises become c, a, b.
    if (text('order_index') === '1') answers.sort((a, b) => praisesOf(db, b).length - praisesOf(db, a).length);
    // Reverses ties as well: c, a, b turns into b, a, c, so the older of two equal answers now
    // comes first.
    if (text('order_type') === '1') answers.reverse();
    const { data, total } = ask.page(answers);
    return { data: data.map((answer) => answerRow(ask, answer, question)), total };
  },
);

service(`${services}.AcceptedAnswerService`, { form: 'invoke', ...keysOf('answer_id accepted') }, (ask) => {
  const answer = answerOf(ask);
  if (find(ask.db.qaQuestions, answer.questionId, '问题').userId !== ask.user.id) throw new Refusal('只有提问人可以采纳回答');
  // Other answers keep their mark, so a question can have several accepted answers. Any value but
  // "1" takes the acceptance back.
  answer.accepted = ask.text('accepted') === '1';
});

service(`${services}.UpdateAnswerStateService`, { form: 'invoke', ...keysOf('answer_id state=-1') }, (ask) => {
  const answer = answerOf(ask);
  // The question is needed for its board, whose moderators may delete the answer too.
  checkOwner(ask, answer.userId, find(ask.db.qaQuestions, answer.questionId, '问题'));
  ask.db.qaAnswers = ask.db.qaAnswers.filter((one) => one !== answer);
});

/** Questions similar to the typed one, the most similar first: they contain at least half of its pairs of characters. */
service(`${services}.QueryQuestionRemindService`, { form: 'invoke', keys: 'query_search' }, (ask) => {
  const typed = ask.text('query_search').trim();
  // "abcd" gives "ab", "bc" and "cd". One character gives none, and neither does empty text,
  // because `Array.from` treats the length -1 as 0.
  const pairs = Array.from({ length: typed.length - 1 }, (_, at) => typed.slice(at, at + 2));
  // Without this, zero shared pairs would satisfy the test below and unrelated questions would be
  // returned.
  if (!pairs.length) return [];
  // With three pairs, two shared ones pass (4 >= 3) and one does not (2 < 3). Questions with
  // equally many keep the table's order, the oldest first.
  return ask.db.qaQuestions
    .map((question) => ({ question, shared: pairs.filter((pair) => question.text.includes(pair)).length }))
    .filter(({ shared }) => shared * 2 >= pairs.length)
    .sort((a, b) => b.shared - a.shared)
    .slice(0, 5)
    .map(({ question }) => questionRow(ask, question));
});

/**
 * The fields of one attached file, shared by the key lists of both create services.
 */
const file = 'url attach_type order_index data_type';

/** The text and the files for a new question or answer. */
function newEntry({ db, user, text, json }: Ask) {
  // Unlike a forum post, a question or answer needs text even when it has files.
  if (!text('content')) throw new Refusal('内容不能为空');
  const files: QaFile[] = json('attachList') ?? [];
  if (files.length > 9) throw new Refusal('图片和视频总数不能超过9');
  return { id: db.newId(), userId: user.id, text: text('content'), files, createdAt: now() };
}

service(
  `${services}.CreateQuestionService`,
  { form: 'invoke', keys: `content attachList{ ${file} } question_type department_id` },
  (ask) => {
    const boardId = find(ask.db.qaBoards, ask.text('question_type'), '板块').id;
    // Must go to the end, since the lists get the newest first by reversing the table.
    ask.db.qaQuestions.push({ ...newEntry(ask), boardId, pinned: false });
  },
);

service(`${services}.CreateAnswerService`, { form: 'invoke', ...keysOf(`content attachList{ ${file} } question_id`) }, (ask) => {
  const { db, user } = ask;
  const question = questionOf(ask, 'question_id');
  // `read: false` puts the answer among the asker's unread messages.
  const answer = { ...newEntry(ask), questionId: question.id, accepted: false, read: false };
  db.qaAnswers.push(answer);
  // Answering one's own question sends no notification.
  if (question.userId === user.id) return;
  const title = `${user.name}回答了您的提问`;
  // The reference is the question, not the new answer.
  notify(db, question.userId, { kind: '10001', kindName: '问答消息', refId: question.id, title, at: answer.createdAt });
});

/** Deletes a reply to an answer. Other comments can't be deleted. */
service(
  'MiraBrelService.common.comment.DeleteCommentService',
  { form: 'invoke', ...keysOf('comment_id ref_id excellent=0 comment_type=0 user_id user_name source=0 type=6') },
  (ask) => {
    const { db, text } = ask;
    // The reply is looked up only below the answer in `ref_id`, so an id from another answer is
    // refused as missing.
    const reply = find(
      db.comments.filter(({ targetKind, targetId }) => targetKind === '6' && targetId === text('ref_id')),
      text('comment_id'),
      '回复',
    );
    const answer = find(db.qaAnswers, reply.targetId, '回答');
    checkOwner(ask, reply.userId, find(db.qaQuestions, answer.questionId, '问题'));
    // Replies to the deleted one stay in the table. `messagesOf` no longer finds whom they address
    // and gives them to nobody.
    db.comments = db.comments.filter((one) => one !== reply);
  },
);
