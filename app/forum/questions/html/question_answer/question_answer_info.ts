/*
 * Shows one question with its answers, which the user can sort, praise, accept, delete and reply
 * to. The question, the answers and the user's moderated boards load independently, so `board` and
 * `boards` may be filled in either order, and each arrival calls `redraw` to offer a moderator the
 * deletions. An action sends its change first and then refreshes `answers`, so that the rows
 * follow the server; accepting and deleting also tell the board. `ready` has to come before any
 * tap, because it creates `answers` and `reply`.
 */
import { $, definePage, html, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { flag, list, type List, number, record, richText, save, text, worded } from 'kit';
import { openProfile } from '../../../../engagement/shared/profile';
import { getSummary, praising } from '../../../../engagement/shared/talk';
import { replyLine } from '../../../shared/reply';
import { answerQuestion, describe, tellBoard, tellRefusal } from '../../_entries';
import { onHold } from '../../_hold';
import { moderatedBoards } from '../../_moderation';

const services = 'MiraBrelService.question';
const { question_id, question_user_id } = device.page.params;
const { USERID: user_id, USERNAME: user_name } = VekApi.getLoginUser();
/**
 * The first condition matters when the page is opened without `question_user_id`: two missing ids
 * would both become 'undefined' and match.
 */
const isAsker = Boolean(question_user_id) && String(question_user_id) === String(user_id);
/** The code for replies to an answer, and for praises of it. */
const type = '6';
/**
 * The first entry is the order in force: its label is shown and its `order_index` is sent with the
 * query.
 */
const orders = [
  { order_index: 1, label: '按点赞数量' },
  { order_index: 0, label: '按发布时间' },
];

let answers: List<ServerRecord>;
let reply: ReturnType<typeof replyLine>;
let boards: string[] = [];
let board = '';

const repliesTo = (answer: ServerRecord) => rowsOf(Vek.getVal(answer, 'commentEntities', '1'));

/**
 * The `comment_id` attribute is what `replyAt` later uses to find the reply again. The part with
 * 回复 appears just for a reply to another reply.
 */
function replyMarkup(one: ServerRecord) {
  const name = text(one, 'reply_comment_user_name');
  return html`<div class="reply" tap="replyToReply" comment_id="${text(one, 'comment_id')}"><b>${text(one, 'comment_user_name')}</b>${name && html`回复<b>${name}</b>`}：${text(one, 'content')}</div>`;
}

/** The reply that an element shows, with the answer to which it belongs. */
function replyAt(element: HTMLElement) {
  // Replies are not rows of their own. The surrounding row holds the answer's record, and the
  // reply is looked up among that record's comments.
  const answer: ServerRecord = $(element).closest('.row').data('record');
  const comment_id = element.getAttribute('comment_id')!;
  return { answer, comment_id, one: repliesTo(answer).find((each) => text(each, 'comment_id') === comment_id)! };
}

/** A question with its answers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // `answers` is still undefined here, so the callback reads it when a reply has been sent.
    reply = replyLine(() => answers.refresh());
    record({
      service: worded(`${services}.QueryQuestionDetailService`, '查询详细内容失败'),
      query: { question_id },
      empty: '暂无无详细内容',
      fields: (question) => ({ ...describe(question, 'ATTACHLIST'), body: richText(text(question, 'question_content')) }),
      loaded(question) {
        board = text(question, 'QUESTION_TYPE_ID');
        page.redraw();
      },
    });
    answers = list({
      service: `${services}.PageQueryAnswerService`,
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize }) => ({
        question_id,
        order_index: orders[0]!.order_index,
        order_type: '0',
        pageindex,
        pageSize,
      }),
      fields: page.fieldsOf,
      loaded({ total }) {
        $('.answers-head').removeClass('dn');
        $('.answer-count').text(`${total}个回答`);
      },
    });
    $('.order').text(orders[0]!.label);
    VekApiUI.addEventCallback('onAddAnswer', () => answers.refresh());
    onHold('.reply', page.removeReply);
    return page.loadBoards();
  },

  /** Finds out whether the user moderates the question's board. A moderator may delete any answer. */
  async loadBoards() {
    ({ boards } = await moderatedBoards());
    page.redraw();
  },

  // The empty change alters no data; it has `isRemovable` worked out again once both the
  // question's board and the moderator's boards are known.
  redraw() {
    if (boards.includes(board)) for (const answer of answers.records()) answers.update(answer, {});
  },

  // For an accepted answer the asker gets the active button 已采纳, which can also take the
  // acceptance back; others get `isMarked` instead.
  fieldsOf(answer: ServerRecord): ServerRecord {
    const isAccepted = flag(answer, 'accepted');
    const replies = repliesTo(answer);
    return {
      ...describe(answer),
      like: flag(answer, 'praise_state') ? 'icon-like-on active' : 'icon-like',
      praise_num: number(answer, 'praise_num', 0),
      isAsker,
      isMarked: isAccepted && !isAsker,
      acceptLook: isAccepted ? 'icon-success active' : 'icon-check',
      acceptText: isAccepted ? '已采纳' : '采纳',
      isRemovable: text(answer, 'answer_user_id') === String(user_id) || boards.includes(board),
      hasReplies: replies.length > 0,
      replies: html`${replies.map(replyMarkup)}`,
    };
  },

  // The swap must come before the reload, since the query reads `orders[0]`. A second tap restores
  // the first order.
  changeOrder() {
    orders.reverse();
    $('.order').text(orders[0]!.label);
    answers.reload();
  },

  answer: () => answerQuestion(String(question_id)),
  openAsker: (question: ServerRecord) => openProfile(text(question, 'question_user_id')),
  openAnswerer: (answer: ServerRecord) => openProfile(text(answer, 'answer_user_id')),

  // The summary calls the user's own state `is_praised`, but `fieldsOf` reads `praise_state`,
  // hence the renaming. Without a summary, the refresh alone brings the new number.
  async praise(answer: ServerRecord) {
    const target = { type, ref_id: text(answer, 'answer_id') };
    if (!(await save(praising({ ...target, comment_type: '1', source: '0' })))) return;
    const summary = await getSummary(target);
    if (summary) answers.update(answer, { praise_num: summary.praise_num, praise_state: summary.is_praised });
    answers.refresh();
  },

  // Works as a switch: an accepted answer sends '0', another one '1'.
  async accept(answer: ServerRecord) {
    const params = { answer_id: text(answer, 'answer_id'), accepted: flag(answer, 'accepted') ? '0' : '1' };
    await save({ service: `${services}.AcceptedAnswerService`, params, failed: '采纳失败', repeatable: true });
    // Shows what the server has now, even after a failure.
    answers.refresh();
    tellBoard();
  },

  async removeAnswer(answer: ServerRecord) {
    const params = { answer_id: text(answer, 'answer_id'), state: '-1' };
    const service = `${services}.UpdateAnswerStateService`;
    if (!(await save({ service, params, failed: tellRefusal, repeatable: true }))) return;
    answers.refresh();
    tellBoard();
  },

  replyToAnswer: (answer: ServerRecord) => reply(text(answer, 'answer_user_name'), { type, ref_id: text(answer, 'answer_id') }),

  replyToReply(_answer: ServerRecord, element: HTMLElement) {
    const { answer, comment_id, one } = replyAt(element);
    reply(text(one, 'comment_user_name'), { type, ref_id: text(answer, 'answer_id'), reply_comment_id: comment_id });
  },

  // `onHold` passes the pressed element and no record, so the answer comes from `replyAt`. Unless
  // the deletion succeeds, the list is left alone.
  async removeReply(element: HTMLElement) {
    const { answer, comment_id } = replyAt(element);
    const params = { comment_id, ref_id: text(answer, 'answer_id'), excellent: '0', comment_type: '0' };
    const removed = await save({
      service: 'MiraBrelService.common.comment.DeleteCommentService',
      params: { ...params, user_id, user_name, source: '0', type },
      confirm: { msg: '是否删除?', cancelText: '取消', sureText: '确定' },
      failed: tellRefusal,
      repeatable: true,
    });
    if (removed) answers.refresh();
  },
});
