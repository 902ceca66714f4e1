import type { Comment, Target } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';

/** The comment that this one replies to or praises; undefined when this one is about the content itself. */
export function answeredBy(db: Database, { replyToId, targetKind, targetId }: Comment): Comment | undefined {
  const id = replyToId || (targetKind === '1' && targetId);
  return id ? byId(db.comments, id) : undefined;
}

/** The content to which a comment belongs, however many replies lie between. */
export function contentOf(db: Database, comment: Comment): Target | undefined {
  let at: Comment | undefined = comment;
  while (at?.targetKind === '1') at = byId(db.comments, at.targetId);
  return at;
}

export interface Message<T> {
  comment: Comment;
  answered?: Comment;
  /** The post, answer or feedback below which the comment stands. */
  content: T;
}

/** Comments and praises that a user got from others on contents of one kind, the newest first. */
export function messagesTo<T extends { id: string; userId: string }>(
  db: Database,
  userId: string,
  kind: string,
  contents: T[],
): Message<T>[] {
  const messages = db.comments.flatMap((comment): Message<T>[] => {
    if (comment.userId === userId || comment.kind === '2') return [];
    const target = contentOf(db, comment);
    const content = target?.targetKind === kind ? byId(contents, target.targetId) : undefined;
    if (!content) return [];
    const answered = answeredBy(db, comment);
    return (answered ?? content).userId === userId ? [{ comment, answered, content }] : [];
  });
  return messages.sort((a, b) => b.comment.createdAt.localeCompare(a.comment.createdAt));
}

/** A message's author and the text that it answers, as the message lists of forum and feedback show them. */
export function messageRow(db: Database, { comment, answered }: Message<unknown>) {
  const nameOf = (id = '') => byId(db.users, id)?.name ?? '';
  const author = byId(db.users, comment.userId);
  const before = answered && answeredBy(db, answered);
  return {
    comment_id: comment.id,
    comment_type: comment.kind,
    comment_date: comment.createdAt,
    content: comment.text,
    comment_user_id: comment.userId,
    comment_user_name: author?.name ?? '',
    comment_user_img: author?.photo ?? '',
    comment_user_sex: author?.sex ?? '0',
    reply_comment_user_id: answered?.userId ?? '',
    reply_comment_user_name: nameOf(answered?.userId),
    reply_comment_content: answered?.text ?? '',
    pre_reply_comment_user_id: before?.userId ?? '',
    pre_reply_comment_user_name: nameOf(before?.userId),
  };
}
