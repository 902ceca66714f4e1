/*
 * Builds sample talk below feedback, choosing each thread's length from the entry's position in
 * `db.feedback`. The first user that `answersFeedback` accepts speaks for the office and must
 * exist once an entry gets an answer. Entry 3 gets an answer alone, entry 2 also a thank-you,
 * entry 6 all three comments.
 */
import type { Comment } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { answersFeedback } from './tables/feedback';

const answers = ['已经转给相关同事，明天给您答复。', '感谢反馈，下个版本会改进。', '仓库已经核实，预计后天到店。'];

/** The answers of head office to feedback, and the authors' replies. Some feedback has no answer yet. */
export function feedbackTalk(db: Database): Comment[] {
  const [office] = db.users.filter(answersFeedback);
  let serial = 890000;
  // The spread lets a caller replace the defaults, while `text` stands after it so that the
  // escaped form wins.
  const add = (
    comment: Pick<Comment, 'targetKind' | 'targetId' | 'userId' | 'createdAt' | 'text'> & Partial<Comment>,
  ): Comment => ({
    id: String(++serial),
    kind: '0',
    files: [],
    replyToId: '',
    read: comment.createdAt < day(-15),
    ...comment,
    text: escape(comment.text),
  });
  return db.feedback.flatMap(({ id: targetId, userId, createdAt }, at) => {
    if (at % 4 === 1 || at === 0) return [];
    const date = createdAt.slice(0, 10);
    const files =
      at % 5 ? [] : [{ url: `DepotDisplay/Original/answer-${targetId}.svg`, attach_type: 0, media_type: 0, order_index: 0 }];
    const first = add({
      targetKind: '8',
      targetId,
      userId: office!.id,
      createdAt: `${date} 18:10:00`,
      text: answers[at % answers.length]!,
      files,
    });
    if (at % 2) return [first];
    const about = { targetKind: '1', targetId: first.id };
    const thanks = add({ ...about, userId, createdAt: `${date} 19:05:00`, text: '好的，谢谢！', replyToId: first.id });
    const last = add({ ...about, userId: office!.id, createdAt: `${date} 19:30:00`, text: '不客气。', replyToId: thanks.id });
    // `last` has used up a number even when it is dropped: entry 2 takes 890001 to 890003, so
    // entry 3 starts at 890004.
    return at % 3 ? [first, thanks] : [first, thanks, last];
  });
}
