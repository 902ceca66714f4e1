/*
 * Draws a cell for each question, marked as answered or not, and submits the record once none is
 * open. query() serves both the drawing and the submission: it finds the record, notes its id in
 * answerId and reads its questions. A tapped cell sends its question in the 'onRefreshTaskAnswer'
 * event and closes this window, while a successful submission opens the result.
 */
import { $, definePage, type RequestResult, rowsOf, type ServerRecord, VekApiUI } from 'core';
import { covered, oneAtATime, save, text, worded } from 'kit';
import { findRecord, loadQuestions, queryQuestions } from '../../_answers';
import { drawCells } from '../../_review';

const { task_id, info_id, learn_type = '' } = device.page.params;
const isAnswered = (question: ServerRecord) => text(question, 'QUESTION_OPTIONS_ID_ARR') !== '';
let answerId = '';

/** Shows which questions of a material are answered, and lets the user submit the answers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void loadQuestions('.groups', page.query, (questions) => {
      drawCells('.groups', questions, isAnswered, ['已答', '未答']);
      // The foot bar appears after the questions are drawn, not before they are loaded.
      $('.foot-bar').removeClass('dn');
    });
  },

  async query(): Promise<RequestResult> {
    const found = await findRecord();
    if (!found.success) return found;
    // Noted anew at each query, so select() submits the very record whose questions it has just
    // checked.
    answerId = found.data;
    return queryQuestions(answerId);
  },

  onListItemClick(question: ServerRecord) {
    VekApiUI.sendEvent('onRefreshTaskAnswer', {
      questions_id: text(question, 'QUESTIONS_ID'),
      questions_type: text(question, 'QUESTIONS_TYPE'),
    });
    device.windows.close();
  },

  /** Submits the answers. The questions are read again first, because answers may have been added on another page. */
  select: oneAtATime(async () => {
    if (!info_id) return void VekApiUI.showToast('请传入知识编号');
    const { success, msg, data } = await covered(page.query());
    if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
    // The check uses the fresh data, not the cells on display. One question with an empty
    // QUESTION_OPTIONS_ID_ARR is enough to stop the submission.
    if (!rowsOf(data).every(isAnswered)) return void VekApiUI.showToast('请先答完所有试题');
    const submitted = await save({
      service: worded('MiraBrelService.background.learning.SaveLearningAnswerSubmitService', '提交答案失败'),
      params: { record_id: answerId, learn_type },
      done: '提交成功',
    });
    if (!submitted) return;
    // Keeps the page covered for one second between the submission and the opening of the result.
    await covered(new Promise((resolve) => setTimeout(resolve, 1000)));
    VekApiUI.openWindow('base', 'task_answer_select', {
      title: '查看结果',
      content: 'html/study/task_answer_select',
      answerId,
      task_id,
      info_id,
      learn_type,
    });
  }),
});
