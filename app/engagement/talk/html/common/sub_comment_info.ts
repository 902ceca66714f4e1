/*
 * Shows one comment with its replies, and lets the user reply, answer a reply or praise either.
 * `ready` checks the parameters before it builds the bar and the list that the handlers use. After
 * a change the counts are read from the server again, and the opener hears of it through the event
 * it named.
 */
import { Brel, definePage, type ServerRecord, showGoldAward, VekApiUI } from 'core';
import { because, draw, list, type List, onPull, save, text } from 'kit';
import { openProfile } from '../../../shared/profile';
import { type Reply, replyBar, type ReplyBar } from '../../../shared/replyBar';
import { aboutComment, changesOf, commenting, describeComment, getSummary, praising, told } from '../../../shared/talk';

const { ref_id = '', eventName } = device.page.params;
/**
 * Replaced by a new object when newer counts arrive, and drawn again by `showHead`. A missing
 * record becomes `{}`, which `ready` turns away.
 */
let head: ServerRecord = device.page.params.info ?? {};
const target = { type: '1', ref_id };

let replies: List<ServerRecord>;
let bar: ReplyBar;

/**
 * Sends nothing if the opener named no event. A praise passes its summary along, a reply passes no
 * data.
 */
const tell = (data?: unknown) => eventName && VekApiUI.sendEvent(eventName, data);

async function leave(reason: string): Promise<void> {
  await VekApiUI.showToast(reason);
  device.windows.close();
}

/** A comment with its replies. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!ref_id) return leave('评论ID不能为空');
    // Compared as strings, so a numeric `ref_id` of 12 still matches the record's "12".
    if (text(head, 'comment_id') !== String(ref_id)) return leave('评论信息不能为空');
    page.showHead();
    bar = replyBar(text(head, 'comment_user_name'), page.onFooterCommitClick);
    replies = list({
      at: '.replies',
      row: 'reply',
      service: told(Brel.common.getComments),
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ ...target, comment_type: '0', pageIndex, pageSize }),
      fields: describeComment,
    });
    onPull(page.refresh);
    void page.count();
  },

  showHead() {
    draw('.head', 'reply', head, (comment) => ({
      ...describeComment(comment),
      post: text(comment, 'type') === '3' && text(comment, 'ref_id'),
    }));
  },

  async count() {
    const summary = await getSummary(target);
    if (!summary) return;
    head = { ...head, ...changesOf(summary) };
    page.showHead();
  },

  refresh() {
    void page.count();
    replies.reload();
  },

  /** Sends the typed reply, and answers whether the server has taken it. */
  async onFooterCommitClick({ content, reply_comment_id = '' }: Reply): Promise<boolean> {
    const saved = await save({
      ...commenting({ ...target, content, reply_comment_id }),
      failed: because('回复失败'),
    });
    // `false` makes the bar keep the typed text and the addressee for another try.
    if (!saved) return false;
    tell();
    const remind = text(saved.data, 'remind');
    if (remind) void showGoldAward(remind);
    page.refresh();
    return true;
  },

  /** Lets the user answer a reply. The comment itself needs no tap: the bar answers it anyway. */
  answer(comment: ServerRecord) {
    if (text(comment, 'comment_id') !== String(ref_id))
      bar.answer(text(comment, 'comment_user_name'), text(comment, 'comment_id'));
  },

  async toPraise(comment: ServerRecord) {
    const about = aboutComment(comment);
    if (!about.ref_id) return;
    // The outcome is ignored on purpose: the counts read next show whether the praise stands, even
    // if it was given before.
    await save(praising(about));
    const summary = await getSummary(about);
    if (!summary) return;
    tell(summary);
    // A reply has its row updated in the list; the comment itself stands in the head, so that is
    // redrawn instead.
    if (about.ref_id !== String(ref_id)) return replies.update(comment, changesOf(summary));
    head = { ...head, ...changesOf(summary) };
    page.showHead();
  },

  toCommonUserInfo: (comment: ServerRecord) => openProfile(text(comment, 'comment_user_id')),

  toPost(comment: ServerRecord) {
    const post_id = text(comment, 'ref_id');
    VekApiUI.openWindow('base', `forum_post_info_${post_id}`, { title: '帖子详情', content: 'html/forum/info', post_id });
  },
});
