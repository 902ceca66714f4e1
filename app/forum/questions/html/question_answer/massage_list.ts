/*
 * Lists two kinds of messages, told apart by `isReply`: answers to the user's questions, which she
 * can accept, and replies to her own answers, which quote what she wrote. Both can be answered in
 * the reply line, and a sent reply reloads the list. Accepting changes the row first and the
 * server second, and the board is told only once the server has agreed.
 */
import { definePage, html, rowsOf, type ServerRecord, VekApi, VekApiUI } from 'core';
import { flag, type List, save, text } from 'kit';
import { messageList } from '../../../shared/messages';
import { replyLine } from '../../../shared/reply';
import { openQuestion, tellBoard } from '../../_entries';

const { USERID: user_id } = VekApi.getLoginUser();

/** Whether the message is a reply to the user's answer. All others are answers to the user's question. */
const isReply = (message: ServerRecord) => text(message, 'RESULT_TYPE') === '1';

/**
 * Without a name the quote is just the user's own words; with one, it also says whom she was
 * replying to.
 */
function quoteOf(message: ServerRecord) {
  const name = text(message, 'REPLY_USER_NAME');
  return html`我${name && html`回复<b>${name}</b>`}：${text(message, 'REPLY_CONTENT')}`;
}

function acceptButton(message: ServerRecord) {
  const isAccepted = flag(message, 'ACCEPTED');
  const look = isAccepted ? 'icon-success active' : 'icon-check';
  return html`<button type="button" class="act ${look}" tap="accept">${isAccepted ? '已采纳' : '采纳'}</button>`;
}

let messages: List<ServerRecord>;
let reply: ReturnType<typeof replyLine>;

/** The answers to the user's questions, and the replies to the user's answers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The callback reads `messages` only when it runs, so the reply line can be created before the
    // list is assigned.
    reply = replyLine(() => messages.reload());
    messages = messageList({
      service: 'MiraBrelService.question.PageQueryQaMessageListService',
      query: ({ page: pageIndex, size: pageSize }) => ({ user_id, pageIndex, pageSize }),
      // Rows without a `DATA_ID` are dropped, as a reply needs that id to be answered.
      rows: ({ data }) => rowsOf(data).filter((message) => text(message, 'DATA_ID')),
      read: (message) => ({
        author: {
          id: text(message, 'USER_ID'),
          name: text(message, 'USER_NAME'),
          photo: text(message, 'USER_IMG'),
          sex: text(message, 'USER_SEX'),
        },
        at: text(message, 'CREATE_DATE'),
        text: text(message, 'DATA_CONTENT'),
        quote: isReply(message) ? quoteOf(message) : undefined,
        heading: isReply(message) ? '问:' : '我的提问:',
        about: text(message, 'QUESTION_CONTENT'),
        acts: isReply(message) ? undefined : acceptButton(message),
      }),
      open: (message) => openQuestion(message, text(message, 'question_user_id')),
      // Either way the conversation belongs to the answer, so `ref_id` is the same. Only for a
      // reply is there a comment to name; for an answer the field stays empty.
      reply: (message) =>
        reply(text(message, 'USER_NAME'), {
          type: '6',
          ref_id: text(message, 'ANSWER_ID'),
          reply_comment_id: isReply(message) ? text(message, 'DATA_ID') : '',
        }),
    });
  },

  /** Shows the change at once, and takes it back when it fails. */
  async accept(message: ServerRecord) {
    // The new state is the opposite of the present one: an accepted answer gives 0, and a failure
    // then restores 1 - 0 = 1.
    const accepted = flag(message, 'ACCEPTED') ? 0 : 1;
    messages.update(message, { ACCEPTED: accepted });
    const saved = await save({
      service: 'MiraBrelService.question.AcceptedAnswerService',
      params: { answer_id: text(message, 'ANSWER_ID'), accepted },
      failed: accepted ? '采纳失败' : '取消采纳失败',
      repeatable: true,
    });
    // The board hears of the change only after it is saved, so it doesn't reload for one that is
    // taken back.
    if (saved) tellBoard();
    else messages.update(message, { ACCEPTED: 1 - accepted });
  },
});
