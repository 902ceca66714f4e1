/*
 * Serves the feedback that users send to head office: reading it with its conversations, writing
 * it and deleting it. Comments live in the shared db.comments, where targetKind '8' points at a
 * feedback and '1' at another comment. Users whom answersFeedback accepts see all feedback and the
 * waiting list, while others see their own. A new feedback notifies those users, and the unread
 * calls cover the comments that come back.
 */
import { ownId } from '../../../engagement/gold';
import type { Comment } from '../../../engagement/tables/talk';
import { notify } from '../../../messages/tables/notifications';
import type { Database } from '../../../server/database';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { messageRow, messagesTo } from '../../posts/messages';
import { answersFeedback, type Feedback } from '../tables/feedback';
import { keysOf } from '../../whose';

const path = 'mira-service-mobile/api/mobile/feedback/app';
const mostFiles = 9;

const nameOf = (db: Database, userId = '') => byId(db.users, userId)?.name ?? '';

const filesOf = ({ files }: Comment) =>
  files.map((file) => {
    // The type arrives as a number or a string and leaves as a string.
    const { url, attach_type } = file as { url: string; attach_type: number | string };
    return { url, type: String(attach_type) };
  });

/** The comments directly below a feedback, each with all replies to it. */
function conversations(db: Database, feedbackId: string) {
  const below = (kind: string, id: string) =>
    db.comments.filter((one) => one.kind === '0' && one.targetKind === kind && one.targetId === id);
  // The conversation has two levels and below does not recurse, so an answer to a reply must also
  // carry the id of the first comment as its targetId to be found.
  return below('8', feedbackId).map((first) => ({
    commentId: first.id,
    commentUserId: first.userId,
    commentUserName: nameOf(db, first.userId),
    content: first.text,
    attachList: filesOf(first),
    replayList: below('1', first.id).map((reply) => {
      // When the comment named by replyToId is not found, the reply counts as addressed to the
      // author of the first comment.
      const toUserId = byId(db.comments, reply.replyToId)?.userId ?? first.userId;
      return {
        replayId: reply.id,
        refId: first.id,
        fromUserId: reply.userId,
        fromUserName: nameOf(db, reply.userId),
        toUserId,
        toUserName: nameOf(db, toUserId),
        content: reply.text,
        attachList: filesOf(reply),
      };
    }),
  }));
}

const feedbackRow = (db: Database, { id, userId, createdAt, text, labelId, files }: Feedback) => {
  const author = byId(db.users, userId);
  return {
    FEEDBACK_ID: id,
    FEEDBACK_USER_ID: userId,
    USER_NAME: author?.name ?? '',
    USER_IMG: author?.photo ?? '',
    USER_SEX: author?.sex ?? '0',
    FEEDBACK_DATE: createdAt,
    FEEDBACK_CONTENT: text,
    LABEL_ID: labelId,
    ATTACHLIST: files,
  };
};

function waiting(ask: Ask): Feedback[] {
  const { db, user } = ask;
  ownId(ask, 'user_id');
  if (!answersFeedback(user)) throw new Refusal('没有权限');
  // An empty array makes flatMap drop the comments on other targets, which leaves a set of
  // feedback ids for quick lookup.
  const answered = new Set(db.comments.flatMap(({ targetKind, targetId }) => (targetKind === '8' ? targetId : [])));
  return db.feedback.filter(({ id }) => !answered.has(id));
}

service(`${path}/query/admin`, { form: 'microservice GET', keys: '' }, ({ user }) => answersFeedback(user));

service(`${path}/query/label`, { form: 'microservice', keys: '' }, ({ db }) =>
  db.feedbackLabels.map(({ id, name }) => ({ LABEL_ID: id, LABEL_NAME: name })),
);

service(`${path}/page`, { form: 'microservice', ...keysOf('labelId isAdmin keyword pageIndex pageSize userId') }, (ask) => {
  const { db, user, text } = ask;
  const userId = ownId(ask, 'userId');
  // The isAdmin key is accepted but not read here; the user's own type decides who sees
  // everything. Label '-2' stands for all labels. The text is stored percent-encoded, so it is
  // decoded before the keyword is sought in it.
  const found = db.feedback.filter(
    (one) =>
      (answersFeedback(user) || one.userId === userId) &&
      (text('labelId') === '-2' || one.labelId === text('labelId')) &&
      unescape(one.text).includes(text('keyword')),
  );
  const { data, total } = ask.page(found);
  return { data: data.map((one) => ({ ...feedbackRow(db, one), COMMENT_LIST: conversations(db, one.id) })), total };
});

service(`${path}/query/admin/feedback`, { form: 'microservice', keys: 'user_id pageIndex pageSize' }, (ask) => {
  const { data, total } = ask.page(waiting(ask));
  return { data: data.map((one) => feedbackRow(ask.db, one)), total };
});

/**
 * Both unread calls start from this list, so the count and the rows agree on what is a message.
 */
const messages = ({ db, user }: Ask) => messagesTo(db, user.id, '8', db.feedback).filter(({ comment }) => comment.kind === '0');

service(`${path}/unread/count`, { form: 'microservice', keys: '' }, (ask) => ({
  commentCount: messages(ask).filter(({ comment }) => !comment.read).length,
}));

// No other call marks a message as read, so this marks the messages that it returns.
service(`${path}/unread/comment`, { form: 'microservice', keys: 'user_id pageIndex pageSize' }, (ask) => {
  const { db } = ask;
  ownId(ask, 'user_id');
  const { data, total } = ask.page(messages(ask));
  // Messages on other pages keep their state and still count as unread.
  for (const { comment } of data) comment.read = true;
  return {
    data: data.map((message) => {
      const { comment, content: feedback } = message;
      const row = Object.entries(messageRow(db, message)).map(([name, value]) => [name.toUpperCase(), value]);
      return {
        ...Object.fromEntries(row),
        // The first comment of the conversation, below which all replies stand.
        REF_ID: comment.targetKind === '1' ? comment.targetId : comment.id,
        FEEDBACK_CONTENT: feedback.text,
        FEEDBACK_USER_NAME: nameOf(db, feedback.userId),
      };
    }),
    total,
  };
});

service(
  `${path}/insert`,
  { form: 'microservice', ...keysOf('feedbackContent labelId feedbackUserId imgs{ attachUrl attachType }') },
  (ask) => {
    const { db, text } = ask;
    const userId = ownId(ask, 'feedbackUserId');
    const files: Feedback['files'] = ask.json('imgs') ?? [];
    // The refusals come before an id is taken and the list changes, so a refused call stores no
    // feedback. Nine files pass and a tenth is refused.
    if (!text('feedbackContent')) throw new Refusal('反馈内容不能为空');
    if (!byId(db.feedbackLabels, text('labelId'))) throw new Refusal('反馈分类不存在');
    if (files.length > mostFiles) throw new Refusal(`图片和视频总数不能超过${mostFiles}`);
    const feedback = {
      id: db.newId(),
      userId,
      createdAt: now(),
      text: text('feedbackContent'),
      labelId: text('labelId'),
      files: files.map(({ attachUrl, attachType }) => ({ attachUrl, attachType: String(attachType) })),
    };
    // Goes to the front because the list runs from newest to oldest.
    db.feedback.unshift(feedback);
    const told = { kind: '10013', subKind: '2', kindName: '绿色通道', title: '有新的反馈等待回复', at: feedback.createdAt };
    // Skips users who have left, and the author, who may belong to head office too.
    for (const user of db.users)
      if (answersFeedback(user) && !user.hasLeft && user.id !== userId) notify(db, user.id, { ...told, refId: feedback.id });
  },
);

service(`${path}/delete`, { form: 'microservice', ...keysOf('feedbackId') }, ({ db, user, text }) => {
  const feedback = byId(db.feedback, text('feedbackId'));
  if (!feedback) throw new Refusal('反馈不存在或已删除');
  // Head office gets this refusal as well for feedback by someone else.
  if (feedback.userId !== user.id) throw new Refusal('没有权限');
  // Puts a new array in place, so a reference kept from before still holds the deleted entry.
  db.feedback = db.feedback.filter((one) => one !== feedback);
});
