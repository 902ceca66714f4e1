// An input for replies to comments, which shows only while the user writes. Pages import `reply.css`.
import { $, showGoldAward } from 'core';
import { because, save, text } from 'kit';
import { replyBar } from '../../engagement/shared/replyBar';
import { commenting, type Target } from '../../engagement/shared/talk';

/** The content under which the reply appears. `reply_comment_id` is the comment that it answers within a conversation. */
interface Subject extends Target {
  reply_comment_id?: string;
}

/**
 * Adds the input to the end of the page, and returns the function that opens it: `answer('李婷', { type: '6', ref_id })`.
 * `replied` runs when the server has saved a reply. `encode` turns the typed text into the form that is sent.
 */
export function replyLine(
  replied: () => unknown = () => {},
  encode: (typed: string) => string = String,
): (name: string, subject: Subject) => void {
  let subject: Subject;
  const bar = replyBar('', async ({ content }) => {
    const saved = await save({
      ...commenting({ ...subject, content: encode(content) }),
      done: '回复成功',
      failed: because('回复失败'),
    });
    if (!saved) return false;
    const remind = text(saved.data, 'remind');
    if (remind) void showGoldAward(remind);
    replied();
    return true;
  });
  return (name, about) => {
    subject = about;
    // A hidden input can't get the cursor.
    $('.reply-bar').addClass('open');
    bar.answer(name);
  };
}
