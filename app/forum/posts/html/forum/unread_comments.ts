import { definePage, html, type Markup, rowsOf, type ServerRecord, userInfo, Vek, VekApiUI } from 'core';
import { list, save, text } from 'kit';
import { openProfile } from '../../../../engagement/shared/profile';
import { replyLine } from '../../../shared/reply';

const { comment_type } = device.page.params;
const services: Record<string, string> = {
  0: 'MiraBrelService.forum.QueryUnReadCommentService',
  1: 'MiraBrelService.forum.QueryUnReadPraiseService',
};
const service = services[comment_type];

let reply: ReturnType<typeof replyLine>;

const isAboutPost = (message: ServerRecord) => text(message, 'ref_id') === text(message, 'post_id');

function wordsOf(message: ServerRecord): string {
  if (text(message, 'comment_type') !== '1') return text(message, 'content');
  return isAboutPost(message) && text(message, 'type') === '3' ? '赞了我的帖' : '赞了我的评论';
}

const person = (id: string, name: string): Markup =>
  html`<b tap="openPerson" user="${id}">${id === String(userInfo!.USERID) ? '我' : name}</b>`;

/** The comment that the message answers, with its author and the colleague whom that comment answered. */
function quoteOf(message: ServerRecord): Markup {
  const [id, before] = ['reply_comment_user_id', 'pre_reply_comment_user_id'].map((name) => text(message, name));
  if (!id) return html``;
  const answered = before && html`回复${person(before, text(message, 'pre_reply_comment_user_name'))}`;
  return html`${person(id, text(message, 'reply_comment_user_name'))}${answered}：${text(message, 'reply_comment_content')}`;
}

/** The cover of an article, or the first picture of a post. They lie in different folders. */
function pictureOf(message: ServerRecord): ServerRecord {
  const cover = text(message, 'post_cover_img');
  return cover ? { picture: cover, kind: 'attachment' } : { picture: text(message, 'post_imgs').split(',')[0], kind: 'style' };
}

/** The comments and praises for the user that aren't marked as read. */
export const page = definePage({
  ready() {
    if (!service) return;
    VekApiUI.initLayout();
    reply = replyLine();
    list({
      service,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ post_user_id: userInfo!.USERID, pageIndex, pageSize }),
      rows: ({ data }) => rowsOf(data).filter((message) => text(message, 'post_id')),
      fields: (message) => ({
        when: Vek.getFormatDateString(text(message, 'comment_date'), '0'),
        words: wordsOf(message),
        quote: quoteOf(message),
        ...pictureOf(message),
        post: text(message, 'post_title', 'post_content') || '我发表了一篇图片贴，大伙来看看吧~',
      }),
    });
  },

  /** An answer to a comment on a post begins a conversation. An answer to a reply stays in its conversation. */
  answer(message: ServerRecord) {
    const [id, ref_id] = [text(message, 'comment_id'), text(message, 'ref_id')];
    const subject = isAboutPost(message) ? { ref_id: id } : { ref_id, reply_comment_id: id };
    reply(text(message, 'comment_user_name'), { type: '1', ...subject });
  },

  openPerson: (_message: unknown, name: HTMLElement) => openProfile(name.getAttribute('user') ?? ''),

  toViewPostDetail(message: ServerRecord) {
    const params = { title: '帖子详情', post_id: text(message, 'post_id') };
    VekApiUI.openWindow('base', 'forum_post_info', { ...params, content: 'html/forum/info' });
  },

  /** Marks the messages as read. They stay on the screen, and can still be answered. */
  async onRightBtnClick() {
    if (!service) return;
    const params = { commentType: comment_type };
    await save({ service: 'mira-service-mobile/api/mobile/forum/read', params, failed: '操作失败', repeatable: true });
  },
});
