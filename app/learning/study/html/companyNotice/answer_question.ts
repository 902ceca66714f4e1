/*
 * Runs the quiz on a notice: it starts an attempt on the server, loads the questions, and saves
 * the answers under that attempt's id. `startQuiz` draws the questions and calls back into
 * `getQuestionList` and `server`. The module's `record_id` links the two, so loading has to come
 * before saving.
 */
import { definePage, type RequestResult, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { because, number, recordOf, request, save, text } from 'kit';
import type { Question } from '../../_questions';
import { type Quiz, startQuiz } from '../../_quiz';
import { showResult } from '../../_showResult';

const { new_id = '', learn_type, group_id, path_id } = device.page.params;
const services = 'mira-service-mobile/api/mobile/info';
const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
let record_id = '';

/**
 * Turns a server record into the form that the quiz draws. Nothing is marked as chosen, since an
 * attempt starts without answers.
 */
function readQuestion(record: ServerRecord): Question {
  const pictures = Vek.getVal(record, 'imageList', '1');
  return {
    id: text(record, 'questionId'),
    kind: text(record, 'multi'),
    text: text(record, 'content'),
    pictures: Array.isArray(pictures) ? pictures.filter(Boolean).map(String) : [],
    options: rowsOf(Vek.getVal(record, 'optionList', '1')).map((option) => ({
      id: text(option, 'option_id'),
      text: text(option, 'content'),
      picture: text(option, 'imgUrl').split(',')[0],
      isChosen: false,
    })),
  };
}

/** The quiz on a notice. Each time the page is opened, a new attempt begins. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    startQuiz({ ask: page.getQuestionList, read: readQuestion, submit: page.server });
  },

  async getQuestionList(): Promise<RequestResult> {
    // The id is kept, so loading the questions again after a failure continues the same attempt.
    // If the start itself fails, the id stays empty and the next call tries to start again.
    if (!record_id) {
      const started = await request(`${services}/app/start/answer`, { new_id });
      if (!started.success) return started;
      record_id = String(started.data ?? '');
    }
    return request(`${services}/back/query/question`, { new_id, pageIndex: 1, pageSize: 100, question_multi: '' });
  },

  async server(quiz: Quiz): Promise<false | void> {
    if (!quiz.isComplete()) return void VekApiUI.showToast('请完成所有题目后再进行提交');
    // Parameters that the opener hasn't given are left out.
    const place = Object.entries({ learn_type, group_id, path_id }).filter(([, value]) => value !== undefined);
    const saved = await save({
      service: `${services}/app/save/answerresult`,
      params: {
        user_id,
        record_id,
        new_id,
        depot_id,
        ...Object.fromEntries(place),
        question_options_json: JSON.stringify(quiz.answers()),
      },
      failed: because('保存答案记录失败'),
      repeatable: true,
    });
    // False tells the quiz that the server hasn't taken the answers.
    if (!saved) return false;
    const result = recordOf(saved.data);
    const [total_score, score, right, wrong] = ['total_score', 'score', 'right_num', 'wrong_num'].map((name) =>
      number(result, name),
    );
    // The server sends no total of answered questions, so it is added up: 7 right and 3 wrong make
    // 10.
    const figures = { total_score, score, sum: right! + wrong!, right, wrong };
    // Passing takes the full score: 90 of 100 leads to the failure page.
    const shown = { hasPassed: score! >= total_score!, page: 'html/companyNotice/warning_pop', figures };
    if (await showResult(shown)) device.windows.close();
  },
});
