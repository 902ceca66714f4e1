/*
 * Shows the replies a user has received and lets each be answered. `ready` settles the role before
 * it builds the list, because the quote, the heading and the reply editor depend on it. The editor
 * is opened with the event `onAddAnswer`, upon which the list refreshes.
 */
import { definePage, html, type Markup, type ServerRecord, userInfo, VekApiUI } from 'core';
import { text } from 'kit';
import { messageList } from '../../../shared/messages';
import { askIsAdmin, decode, hidden, openReply } from '../../_feedback';

/**
 * Undefined if the opener passed no role; `ready` then asks for it.
 */
let { admin } = device.page.params as { admin?: boolean };

/** The earlier comment that the message answers. */
function quoteOf(message: ServerRecord): Markup {
  // Without the id of an earlier author there is nothing to quote, and the quote stays empty.
  if (!text(message, 'REPLY_COMMENT_USER_ID')) return html``;
  const author = admin ? text(message, 'REPLY_COMMENT_USER_NAME') : hidden;
  const words = decode(text(message, 'REPLY_COMMENT_CONTENT'));
  return html`<b>${author}</b>回复<b>${text(message, 'PRE_REPLY_COMMENT_USER_NAME')}</b>: ${words}`;
}

/** The replies that the user has got in the feedback channel. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    if (admin === undefined) {
      admin = await askIsAdmin();
      // The role stays undefined after a failure and has the same effect on the list as a user's:
      // it still loads, with the quoted author masked.
      if (admin === undefined) void VekApiUI.showToast('获取身份失败');
    }
    const messages = messageList({
      service: 'mira-service-mobile/api/mobile/feedback/app/unread/comment',
      query: ({ page: pageIndex, size: pageSize }) => ({ user_id: userInfo!.USERID, pageIndex, pageSize }),
      read: (message) => ({
        author: {
          id: text(message, 'COMMENT_USER_ID'),
          name: text(message, 'COMMENT_USER_NAME'),
          photo: text(message, 'COMMENT_USER_IMG'),
          sex: text(message, 'COMMENT_USER_SEX'),
        },
        at: text(message, 'COMMENT_DATE'),
        text: decode(text(message, 'CONTENT')),
        quote: quoteOf(message),
        heading: admin ? '问题反馈' : '反馈内容',
        about: decode(text(message, 'FEEDBACK_CONTENT')),
      }),
      reply: page.reply,
    });
    VekApiUI.addEventCallback('onAddAnswer', () => messages.refresh());
  },

  /** The reply goes into the same conversation. */
  reply(message: ServerRecord) {
    // Taking over `REF_ID` keeps the root of the conversation, while `COMMENT_ID` names the
    // comment that is answered.
    const subject = { type: 1, ref_id: text(message, 'REF_ID'), reply_comment_id: text(message, 'COMMENT_ID') };
    openReply(subject, { admin, feedback_username: text(message, 'FEEDBACK_USER_NAME') });
  },
});
