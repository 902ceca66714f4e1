/*
 * Shows one questionnaire, either to fill in or locked with the saved answers, depending on the
 * two states it was opened with. `load` fills `questions`, `show` draws them and `lock` closes
 * them. A tap changes `isChosen` in these objects and `mark` copies that to the page, whereas
 * typed text stays in the fields until `onSave` reads it. Elements are found by position, so what
 * is drawn must keep the order of `questions` and of their options.
 */
import { $, definePage, getTemplateHtml, rowsOf, VekApi, VekApiUI } from 'core';
import { covered, draw, failureBlock, keepOpen, oneAtATime, request, save } from 'kit';
import { letterOf, type Question, readQuestion } from '../../_questions';

const { question_id, state, item_state } = device.page.params;
const { USERID: user_id } = VekApi.getLoginUser();
const services = 'mira-service-mobile/api/mobile/questionnaire';

/**
 * The states may come as numbers or as text, so both are compared as text. State 2 with item state
 * 1 can be filled in; state 1, or item state 2, is read-only.
 */
const hasAnswered = String(state) === '1';
const isReadOnly = hasAnswered || String(item_state) === '2';
let questions: Question[] = [];

/**
 * Tells a stored answer only right after loading, because later taps set `isChosen` too.
 */
const isStored = ({ options }: Question) => options.some(({ isChosen }) => isChosen);

const element = (question: Question) => $('.question').eq(questions.indexOf(question));
const optionAt = (question: Question, at: number) => element(question).find('.option').eq(at);

function optionsOf({ options, takesSeveral }: Question) {
  const rows = options.map((option, at) => ({
    ...option,
    letter: letterOf(at),
    role: takesSeveral ? 'checkbox' : 'radio',
  }));
  return getTemplateHtml(VekApiUI.getTemplateByID('option'), rows);
}

/** The user's answers to a question, with the present texts of the text fields. */
const answersTo = (question: Question) =>
  question.options.flatMap(({ id: option_id, itemId: item_id, isChosen }, at) => {
    // A free text has one field for the whole question. An option without a field yields
    // undefined, which becomes "".
    const box = question.isText ? element(question).find('.answer-text') : optionAt(question, at).find('.option-input');
    const option_value = String(box.val() ?? '');
    // The text goes with the first option only, so further options can't send it twice. An empty
    // text gives no row, and `onSave` takes a question without rows as unanswered.
    const isAnswered = question.isText ? at === 0 && option_value : isChosen;
    return isAnswered ? { questionnaire_id: question_id, item_id, option_id, option_value, user_id } : [];
  });

/** A questionnaire to fill in, or with the user's earlier answers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    return page.load();
  },

  async load(): Promise<void> {
    // Emptying first also removes the failure block when `load` runs again from it.
    const place = $('.questions').empty().addClass('loading');
    const service = `${services}/${isReadOnly ? 'app/queryanswers' : 'queryitem'}`;
    const result = await covered(request(service, { questionnaire_id: question_id }));
    place.removeClass('loading');
    if (!result.success) return void place.append(failureBlock('nodata failed', result, page.load));
    questions = rowsOf(result.data).map(readQuestion);
    page.show();
  },

  show() {
    $('.foot-bar').toggleClass('dn', isReadOnly);
    if (!questions.length) return void $('.questions').html('<div class="nodata">暂无数据</div>');
    draw('.questions', 'question', questions, (question, at) => ({
      number: at + 1,
      isChoice: !question.isText,
      look: question.options.some(({ picture }) => picture) ? 'pictures' : '',
      options: optionsOf(question),
      typed: question.options.find(({ isChosen }) => isChosen)?.typed,
    }));
    for (const question of questions) {
      page.mark(question);
      // A free text that the server has can't be changed.
      element(question).find('.answer-text').prop('disabled', isStored(question));
    }
    // Locking comes last, since it works on the elements just drawn and must override their
    // enabled fields.
    if (isReadOnly) page.lock();
  },

  /** Makes the questionnaire read-only. */
  lock() {
    // The hint remains for a questionnaire that ended without an answer from the user.
    $('.hint').toggleClass('dn', hasAnswered);
    $('.foot-bar').addClass('dn');
    $('.questions').addClass('locked');
    const boxes = $<HTMLInputElement>('.option-input, .answer-text').prop('disabled', true);
    // Empty fields of options disappear, while an empty free text stays visible.
    boxes.filter((_, box) => !box.value && box.matches('.option-input')).addClass('dn');
    $('.option').removeAttr('tap');
  },

  mark(question: Question) {
    question.options.forEach(({ isChosen }, at) =>
      optionAt(question, at).toggleClass('active', isChosen).attr('aria-checked', String(isChosen)),
    );
  },

  onQuestionClick(question: Question, tapped: HTMLElement, { target }: Event) {
    // A tap into the text field is for typing; without this line it would untick a ticked
    // checkbox.
    if ((target as HTMLElement).matches('.option-input')) return;
    const chosen = question.options[$(tapped).index()]!;
    for (const option of question.options) {
      // With several choices only the tapped option flips: [true, false] becomes [true, true]
      // after a tap on the second. With a single choice the tapped one becomes true and the others
      // false, so a second tap doesn't clear it.
      if (option === chosen) option.isChosen = !question.takesSeveral || !option.isChosen;
      else if (!question.takesSeveral) option.isChosen = false;
    }
    page.mark(question);
    // From the first choice on, only the chosen options accept a text.
    $('.option-input').prop('disabled', true);
    // Both selectors cover the whole page, so this must follow the general disabling. A disabled
    // field keeps its text, which is sent if its option is chosen later.
    $('.option.active .option-input').prop('disabled', false);
  },

  onSave: oneAtATime(async () => {
    // One array per question, in the same order, so that `at` below finds the answers of the right
    // question.
    const answers = questions.map(answersTo);
    const missing = questions.find((_, at) => !answers[at]!.length);
    if (!questions.length || missing) {
      void VekApiUI.showToast('请先填写完问卷！');
      if (missing) element(missing)[0]!.scrollIntoView({ block: 'center', behavior: 'smooth' });
      return;
    }
    const change = {
      service: `${services}/app/saveanswers`,
      params: { dataList: JSON.stringify(answers.flat()) },
      failed: '提交失败',
    };
    // Whoever left before a refusal would lose all answers.
    const saved = await keepOpen(() => save(change), { mustEnd: true });
    // After a failed save the page stays open with the choices and texts as they are.
    if (!saved) return;
    // The list is updated before the toast, because the user may leave the page during the toast.
    VekApiUI.sendEvent('backRefresh');
    await VekApiUI.showToast('提交成功', 3000);
    device.windows.close();
  }),
});
