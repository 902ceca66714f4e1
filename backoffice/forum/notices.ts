/*
 * Finds out whom a new comment answers and sends that person one notification, worded for a post
 * or for feedback.
 */
import type { Comment } from '../engagement/tables/talk';
import { notify } from '../messages/tables/notifications';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { answeredBy, contentOf } from './posts/messages';

/** Tells a user that a colleague has commented on her post or feedback, or has answered her comment. */
export function notifyOfComment(db: Database, comment: Comment): void {
  // If a comment in between is gone, the fallback still has kind "1", so no content is found and
  // nobody is told.
  const { targetKind, targetId } = contentOf(db, comment) ?? comment;
  const post = targetKind === '3' ? byId(db.posts, targetId) : undefined;
  const content = post ?? (targetKind === '8' ? byId(db.feedback, targetId) : undefined);
  const receiver = content && (answeredBy(db, comment) ?? content).userId;
  // Nobody is notified of her own comment, nor of a praise.
  if (!receiver || receiver === comment.userId || comment.kind !== '0') return;
  notify(db, receiver, {
    ...(post ? { kind: '10002', kindName: '论坛消息' } : { kind: '10013', kindName: '绿色通道' }),
    refId: targetId,
    title: `${byId(db.users, comment.userId)?.name ?? ''}回复了您`,
    at: comment.createdAt,
  });
}
