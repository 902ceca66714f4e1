// The user's answers to a learning material are kept in an answer record. This file finds the record and loads its questions.
import { $, type RequestResult, rowsOf, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, failureBlock, recordOf, request, worded } from 'kit';

const { params } = device.page;

/** The id of the answer record: the one that the page was opened with, or the one that the server has for this material. */
export async function findRecord(): Promise<RequestResult<string>> {
  if (params.answerId) return { success: true, msg: '', data: String(params.answerId) };
  const { learn_type = '', task_id, info_id = '' } = params;
  const ask = worded('MiraBrelService.background.learning.queryLearningStartAnswerService', '获取纪录编号失败');
  const result = await request(ask, { learn_type, learn_id: task_id || info_id });
  return { ...result, data: recordOf(result.data) ? '' : String(result.data ?? '') };
}

export const queryQuestions = (record_id: string): Promise<RequestResult> => {
  const { learn_type = '', info_id = '' } = params;
  const { USERID: userId } = VekApi.getLoginUser();
  return request('MiraBrelService.clerk.material.QueryClerkMaterialQuestionsService', { userId, learn_type, record_id, info_id });
};

/** Loads and shows questions. After a failure there is a message. If the material has no questions, the window closes. */
export async function loadQuestions(
  place: string,
  ask: () => Promise<RequestResult>,
  show: (questions: ServerRecord[]) => unknown,
): Promise<void> {
  const element = $(place).empty().addClass('loading');
  const result = await covered(ask());
  element.removeClass('loading');
  const questions = rowsOf(result.success && result.data);
  if (!result.success) {
    const retry = () => loadQuestions(place, ask, show);
    failureBlock('nodata failed', { msg: result.msg || '获取数据失败' }, retry).appendTo(element);
  } else if (questions.length) {
    show(questions);
  } else {
    void VekApiUI.showToast('当前知识下面没有试题');
    setTimeout(() => device.windows.close(), 1000);
  }
}
