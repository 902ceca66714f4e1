/*
 * Lets the user go on to the clock only when the server finds no wrong answer. The questions come
 * from the page's parameters or, without those, from a request. Each submission sends the
 * questions now shown, and the wrong ones replace them for the next round. `shown` and the drawn
 * rows must keep the same order, because `submit` joins them by position.
 */
import { $, definePage, onVekOpClick, VekApiUI } from 'core';
import { draw, failureBlock, oneAtATime, readFirst, recordOf, request, rowsOf } from 'kit';
import { rowsIn } from '../../_services';
import { userId } from '../../_user';
import { checkedIn, checkService, getQuestions, questionFields, type QuizQuestion, stateOf } from './_quiz';

const { questions, clock_type } = device.page.params;
let shown: QuizQuestion[] = [];
/**
 * Set before the call to the clock page, so another submission during that wait does nothing.
 */
let isPassed = false;

/** The quiz before a clock. Questions with a wrong answer come again until all answers are right. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (questions) page.show(rowsOf(questions));
    else void page.load();
  },

  async load(): Promise<void> {
    const result = await getQuestions(clock_type);
    if (result.success) page.show(rowsOf(result.data));
    else
      $('.questions')
        .empty()
        .append(failureBlock('nodata failed', result, page.load));
  },

  show(list: QuizQuestion[], areWrong = false): void {
    shown = list;
    draw('.questions', 'question', list, (question, at) => {
      // In a repeated round every question starts as wrong, whatever state it brings along.
      // Otherwise a state other than "0" or "1" becomes "-1".
      const state = areWrong ? '0' : stateOf(question);
      return { ...questionFields(question), number: at + 1, state: ['0', '1'].includes(state) ? state : '-1' };
    });
    if (!list.length) $('.questions').html('<div class="nodata">暂无数据</div>');
    $('.hint').toggleClass('dn', !areWrong);
    page.count();
  },

  count(): void {
    $('.total').text(shown.length);
    $('.answered').text($('.question[state="1"]').length);
  },

  onOptionClick(_question: QuizQuestion, option: HTMLElement) {
    onVekOpClick(option);
    // The last checked option of a question can't be taken back, so the question is answered from now on.
    $(option).closest('.question').attr('state', '1');
    page.count();
  },

  submit: oneAtATime(async (): Promise<void> => {
    if (isPassed) return;
    // Question 12 with the options 3 and 5 checked becomes [12, "3,5"]. An empty second part means
    // that nothing is checked, and this is refused below even if the row's state is "1".
    const answers = shown.map((question, at) => [question.id, checkedIn($('.question').eq(at)).join()]);
    if (!answers.length || answers.some(([, chosen]) => !chosen)) return void VekApiUI.showToast('请全部作答后再提交');
    const params = { user_id: userId, questionArray: JSON.stringify(answers) };
    const checked = await readFirst(() => request(checkService, params), '验证答案失败');
    // Without a result the questions stay as they are and can be submitted again.
    if (!checked) return;
    const wrong = rowsIn(recordOf(checked.data), 'error_list');
    if (wrong.length) {
      page.show(wrong, true);
      return window.scrollTo(0, 0);
    }
    isPassed = true;
    $('.hint').addClass('dn');
    // The window closes only after this call has settled.
    await VekApiUI.callFunction('attendance', 'content', 'onQuestionSign', clock_type);
    device.windows.close();
  }),
});
