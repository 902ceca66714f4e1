import type { Comment } from '../engagement/tables/talk';
import { byId } from '../server/lookup';
import type { Caller } from '../server/rights';
import { type Ask, Refusal } from '../server/service';
import { answersFeedback } from './feedback/tables/feedback';
import { contentOf } from './posts/messages';

/**
 * Refuses comments on a post, answer or feedback that was deleted. On feedback only head office may comment, and its author may
 * reply to that.
 */
export function expectMayTalk({ db, user }: Ask, comment: Comment): void {
  const { targetKind, targetId } = contentOf(db, comment) ?? comment;
  if (targetKind === '6' && !byId(db.qaAnswers, targetId)) throw new Refusal('回答不存在或已删除');
  if (targetKind === '3' && !byId(db.posts, targetId)) throw new Refusal('帖子不存在或已删除');
  if (targetKind !== '8') return;
  const feedback = byId(db.feedback, targetId);
  if (!feedback) throw new Refusal('反馈不存在或已删除');
  const isInTalk = comment.targetKind === '1' && feedback.userId === user.id;
  if (!isInTalk && !answersFeedback(user)) throw new Refusal('没有权限');
}

/** Only the author and head office may read feedback, with all comments below it. */
export function isFeedbackFor({ db, user }: Caller, id: string): boolean {
  const comment = byId(db.comments, id);
  const feedback = byId(db.feedback, (comment && contentOf(db, comment)?.targetId) ?? id);
  return !feedback || feedback.userId === user.id || answersFeedback(user);
}
