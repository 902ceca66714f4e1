// Answers what somebody wrote, in a line that shows only meanwhile. It brings its look with reply.css.
import { $, showGoldAward } from 'core';
import { because, save, text } from 'kit';
import { replyBar } from '../../engagement/shared/replyBar';
import { commenting, type Target } from '../../engagement/shared/talk';

/** What the reply stands below, and within its conversation the comment that it answers. */
interface Subject extends Target {
  reply_comment_id?: string;
}

/**
 * Adds the line to the end of the page, and gives the function that opens it: `answer('李婷', { type: '6', ref_id })`.
 * `replied` runs when there is a new reply on the server. `encode` makes of the typed text what is sent.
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
    // What isn't shown can't have the keyboard.
    $('.reply-bar').addClass('open');
    bar.answer(name);
  };
}
