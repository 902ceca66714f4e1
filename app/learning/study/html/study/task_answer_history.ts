/*
 * Shows one answered question of a record and lets the user step through the others. ready() loads
 * the question list and picks the question to start with. getQuestionDetails then fetches the
 * options of one question, and show() draws them. The steps share record_id, which must be known
 * before options are asked for, and current, from which the arrows count.
 */
import { $, definePage, html, type RequestResult, rowsOf, type ServerRecord, VekApiUI } from 'core';
import { covered, failureBlock, flag, latest, request, text, worded } from 'kit';
import { findRecord, loadQuestions, queryQuestions } from '../../_answers';
import { drawQuestions, kindNames, letterToN } from '../../_questions';

const { questions_id = '', questions_type = '' } = device.page.params;
let record_id = '';
let questions: ServerRecord[] = [];
let current = 0;
const askOptions = latest(request);

/** Shows the user's answers, one question at a time. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // questions_type is needed to get past this check but is not used afterwards.
    if (questions_id === '' || questions_type === '') return;
    void loadQuestions('.questions', page.loadQuestions, (found) => {
      questions = found;
      const at = found.findIndex((question) => text(question, 'QUESTIONS_ID') === String(questions_id));
      // findIndex gives -1 for an unknown id, which Math.max turns into 0, the first question.
      void page.getQuestionDetails(Math.max(0, at));
    });
  },

  async loadQuestions(): Promise<RequestResult> {
    const found = await findRecord();
    if (!found.success) return found;
    record_id = found.data;
    return queryQuestions(record_id);
  },

  async getQuestionDetails(at: number): Promise<void> {
    const question = questions[at];
    const question_id = text(question, 'QUESTIONS_ID');
    // A question without an id ends here, before the position and the buttons change.
    if (!question_id) return;
    // Set before the request, so an arrow tapped meanwhile counts from the question being loaded,
    // not from the one still on display.
    current = at;
    $('.position').text(`${at + 1}/${questions.length}`);
    // The arrow handlers do not check the range themselves; these two lines keep them inside the
    // list. With 5 questions and at = 4, the position reads 5/5 and the right arrow is disabled.
    $('[tap="onLeftIconClick"]').prop('disabled', at === 0);
    $('[tap="onRightIconClick"]').prop('disabled', at === questions.length - 1);
    $('.foot-bar').removeClass('dn');
    const service = 'MiraBrelService.background.learning.queryLearningQuestionOptionsService';
    const result = await covered(askOptions(worded(service, '获取题目列表失败'), { question_id, record_id }));
    // Without a result nothing is drawn, neither options nor a failure block.
    if (!result) return;
    if (result.success) return page.show(question!, rowsOf(result.data));
    $('.questions')
      .empty()
      .append(failureBlock('nodata failed', result, () => page.getQuestionDetails(at)));
  },

  show(question: ServerRecord, options: ServerRecord[]) {
    const kind = text(question, 'QUESTIONS_TYPE');
    // The server tells the right answers only after the submission.
    const isRight = (option: ServerRecord) => flag(option, 'OPTIONS_IS_TRUE');
    // If no option is marked right, isRight stays undefined for all of them, so that "not told
    // yet" differs from "wrong".
    const isTold = options.some(isRight);
    // The question's text is read from the first option record, not from the question. An option
    // counts as chosen if its QUESTIONS_SUB_ID is filled. Of several pictures the first is taken:
    // 'a.png,b.png' gives 'a.png'.
    const shown = {
      id: text(question, 'QUESTIONS_ID'),
      kind,
      text: text(options[0], 'QUESTIONS_CONTENT'),
      pictures: [],
      options: options.map((option) => ({
        id: text(option, 'QUESTION_OPTIONS_ID'),
        text: text(option, 'QUESTION_OPTIONS_CONTENT'),
        picture: text(option, 'OPTIONS_IMG_URL').split(',')[0]!,
        isChosen: text(option, 'QUESTIONS_SUB_ID') !== '',
        isRight: isTold ? isRight(option) : undefined,
      })),
      wasRight: flag(question, 'IS_RIGHT'),
    };
    $('.kind-name').text(kindNames[kind] ?? '');
    // The question is still drawn after this message, with an empty kind name.
    if (!kindNames[kind]) void VekApiUI.showToast('无效的题目类型');
    drawQuestions($('.questions'), [shown], { title: () => html`${current + 1}、${shown.text}`, letter: letterToN });
  },

  onLeftIconClick: () => page.getQuestionDetails(current - 1),
  onRightIconClick: () => page.getQuestionDetails(current + 1),
  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshTaskList'),
});
