/*
 * Lists the user's questions, judges each one in the page and leads on to the clock page once all
 * are judged. The outcome is kept only in the `state` of each row: "-1" is open, "0" wrong and "1"
 * right. The counts and the check before submitting read it from there, so `judge` must set it
 * before it calls `count`.
 */
import { $, definePage, onSlideIcoClick, onVekOpClick, VekApiUI } from 'core';
import { flag, list, request, text } from 'kit';
import { userId } from '../../_user';
import { checkedIn, checkService, optionsOf, questionFields, questionService, type QuizQuestion, stateOf } from './_quiz';

const judged = () => $('.question:is([state="0"], [state="1"])').length;

function fold(question: JQuery, isOpen: boolean): void {
  // Acts only when the row isn't yet as wanted. After the last question there is no next row, and
  // nothing happens.
  if (question.length && question.find('.slide-ico').hasClass('dw') !== isOpen) void onSlideIcoClick(question);
}

/** The earlier quiz: the phone judges each question by itself, and wrong answers don't keep anybody from clocking. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: questionService,
      query: { user_id: userId },
      // Only a wrong answer is taken over from the server. Any other state, "1" included, starts
      // as open.
      fields: (question) => ({ ...questionFields(question), state: stateOf(question) === '0' ? '0' : '-1' }),
      loaded({ total }) {
        $('.total').text(`${total}题`);
        page.count();
      },
    });
  },

  count(): void {
    $('.answered').text(judged());
    $('.wrong').text($('.question[state="0"]').length);
  },

  onOptionClick: (_question: QuizQuestion, option: HTMLElement) => onVekOpClick(option),

  judge(question: QuizQuestion, button: HTMLElement) {
    const row = $(button).closest('.question');
    // An option that isn't right gives an empty array, which `flatMap` drops.
    const right = optionsOf(question).flatMap((option) => (flag(option, 'is_true') ? text(option, 'id') : []));
    const chosen = checkedIn(row);
    if (!right.length) return;
    if (!chosen.length) return void VekApiUI.showToast('请先答题');
    // Both lists are sorted, so the order of the ticks doesn't matter: 3,1 matches 1,3. A choice
    // of only some right options counts as wrong. `chosen` is copied first, because it is sent
    // below in its own order.
    row.attr('state', [...chosen].sort().join() === right.sort().join() ? '1' : '0');
    page.count();
    fold(row, false);
    fold(row.next('.question'), true);
    // This is only for the server's record. Nothing on this page depends on the answer.
    void request(checkService, { user_id: userId, qid: text(question, 'id'), optionsArray: chosen.join() });
  },

  submit() {
    // The first test catches an empty list, where 0 judged would equal 0 questions.
    if (!judged() || judged() !== $('.question').length) return void VekApiUI.showToast('请全部作答后再提交');
    VekApiUI.openWindow('base', 'attendance', { title: '签到打卡', content: 'html/OA/attendance', rightBtnText: '记录' });
  },
});
