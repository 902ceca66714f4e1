/*
 * Shows the report of one answer record and, below it, a cell for each question. The report
 * request goes first; when it succeeds, loadDatas starts loading the questions and returns the
 * report without waiting for them. From here a cell opens task_answer_history, and alignStudy
 * leads back to the material.
 */
import { $, definePage, recordOf, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { record, request, rowsOf, text, worded } from 'kit';
import { loadQuestions, queryQuestions } from '../../_answers';
import { openDetails } from '../../_materials';
import { drawCells } from '../../_review';

const { answerId = '', task_id, info_id, learn_type } = device.page.params;

/** The result of an answer record, question by question. */
export const page = definePage({
  ready() {
    // task_info_details closes this page in the same way, so the two windows do not pile up while
    // the user goes back and forth.
    device.windows.close('task_info_details');
    VekApiUI.initLayout();
    record({
      service: page.loadDatas,
      // An empty rate stays empty instead of showing a bare "%"; '85' becomes '85%'.
      fields: (report) => ({ countryRate: text(report, 'COUNTRY_RIGHT_RATE') && `${text(report, 'COUNTRY_RIGHT_RATE')}%` }),
    });
  },

  async loadDatas(): Promise<RequestResult> {
    const service = 'MiraBrelService.service.background.learning.QueryLearningReportService';
    const asked = { userId: VekApi.getLoginUser().USERID, record_id: answerId };
    const result = await request(worded(service, '获取数据失败'), asked);
    // A failed report ends here, so the questions are not asked for and the foot bar is not
    // revealed.
    if (!result.success) return result;
    $('.foot-bar').removeClass('dn');
    void loadQuestions('.groups', () => queryQuestions(answerId), page.drawQuestions);
    // The questions are shown even if there is no report.
    return { ...result, data: rowsOf(result.data)[0] ?? recordOf(result.data) ?? {} };
  },

  drawQuestions: (questions: ServerRecord[]) =>
    drawCells('.groups', questions, (question) => text(question, 'IS_RIGHT') === '1', ['答对', '答错或未答']),

  onListItemClick: (question: ServerRecord) =>
    VekApiUI.openWindow('base', 'task_answer_history', {
      title: '明细',
      content: 'html/study/task_answer_history',
      questions_id: text(question, 'QUESTIONS_ID'),
      questions_type: text(question, 'QUESTIONS_TYPE'),
      answerId,
      learn_type,
    }),

  async alignStudy() {
    const question = { title: '', text: '您确定要再次学习吗？', buttons: ['取消', '确定'] };
    // The buttons count from 1, so 2 is 确定. The empty answerId keeps this finished record from
    // being handed on.
    if ((await device.dialogs.confirm(question)) === 2) openDetails({ task_id, info_id, learn_type, answerId: '' });
  },

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshTaskList'),
});
