import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { PostComment, PostTarget } from './tables/talk';

/** An id can belong to a photo show or to a store report. Undefined for a post that was deleted. */
export function targetOf(db: Database, id: string): PostTarget | undefined {
  if (byId(db.photoShows, id)) return { targetKind: 'photoShow', targetId: id };
  return byId(db.storeReports, id) && { targetKind: 'storeReport', targetId: id };
}

/** The praises and the comments of a post, the oldest first. */
export function talkAbout(db: Database, { targetKind, targetId }: PostTarget) {
  const talk = db.postComments.filter((one) => one.targetKind === targetKind && one.targetId === targetId);
  return { praises: talk.filter(({ kind }) => kind === '1'), comments: talk.filter(({ kind }) => kind === '0') };
}

const nameOf = (db: Database, userId = '') => byId(db.users, userId)?.name ?? '';

const praiseRow = (db: Database, { userId }: PostComment) => ({ USER_ID: userId, USER_NAME: nameOf(db, userId) });

export const commentRow = (db: Database, { id, userId, createdAt, text, replyToId }: PostComment) => ({
  COMMENT_ID: id,
  USER_ID: userId,
  USER_NAME: nameOf(db, userId),
  COMMENT_CONTENT: text,
  COMMENT_DATE: createdAt,
  TYPE: replyToId ? '2' : '0',
  REUSER_NAME: replyToId ? nameOf(db, byId(db.postComments, replyToId)?.userId) : '',
});

/** A post's praises and comments, as all services about them return them. */
export function talkRow(db: Database, target: PostTarget) {
  const { praises, comments } = talkAbout(db, target);
  return {
    PRAISE_QTY: praises.length,
    COMMENT_QTY: comments.length,
    PRAISES: praises.map((praise) => praiseRow(db, praise)),
    COMMENTS: comments.map((comment) => commentRow(db, comment)),
  };
}
