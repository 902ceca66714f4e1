/*
 * Runs the quiz and submits it in steps that build on each other: save the answers, have them
 * scored, mark the material as learned if the score suffices, then show the result. The steps
 * share record_id, which the first save may deliver. A new best score goes back to the window that
 * opened the quiz.
 */
import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { because, number, recordOf, save, text } from 'kit';
import { queryQuestions } from '../../_answers';
import { readQuestion } from '../../_questions';
import { type Quiz, startQuiz } from '../../_quiz';
import { showResult } from '../../_showResult';

const { info_id = '', learn_type = '', group_id = '', path_id = '', max_rate } = device.page.params;
/**
 * Can be empty at the start; doSubmit then fills it from the first save.
 */
let { record_id = '' } = device.page.params;
const services = 'MiraBrelService.clerk.material';
const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
const incomplete = () => void VekApiUI.showToast('请完成所有题目后再进行提交');

/** The quiz on a learning material. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    startQuiz({ ask: () => queryQuestions(record_id), read: readQuestion, submit: page.doSubmit });
  },

  async doSubmit(quiz: Quiz): Promise<false | void> {
    const place = { learn_type, info_id, group_id, depot_id, path_id };
    const saved = await save({
      service: `${services}.SaveClerkMaterialQuestionService`,
      params: { user_id, record_id, ...place, question_options_json: JSON.stringify(quiz.answers()) },
      failed: because('保存答案记录失败'),
      // The first request creates the answer record, so the user is asked before it is sent again.
      repeatable: Boolean(record_id),
    });
    // false is returned when saving or scoring fails. The other early exits return undefined.
    if (!saved) return false;
    // An answer without data keeps the id already known.
    record_id = saved.data ?? record_id;
    // The answers given so far are saved by now; an incomplete quiz just isn't scored.
    if (!quiz.isComplete()) return incomplete();

    const scored = await save({
      service: `${services}.UpdateClerkMaterialRecordOptionsService`,
      params: { record_id, user_id },
      failed: because('计算答案正确率失败'),
      repeatable: true,
    });
    if (!scored) return false;
    // The answers are scored, so they were in time, even if the server finds that some are missing.
    quiz.stopClock();
    const score = recordOf(scored.data);
    const sum = text(score, 'NUM');
    // Both counts are compared as text. With SUBMIT_NUM 8 and NUM 10 the user is told to finish,
    // and no result is shown.
    if (text(score, 'SUBMIT_NUM') !== sum) return incomplete();

    const point = number(score, 'ACCURACY');
    // Reaching the limit exactly is a pass: 80 against 80.
    const hasPassed = point >= number(score, 'CONFIG_ACCURACY');
    const figures = { point, sum, wrong: text(score, 'WRONG_NUM') };
    // Equalling the best is not a new best: with max_rate 80, a point of 80 gives false and 85
    // gives true.
    const isBest = point > Number(max_rate);
    const remind = hasPassed ? await page.markLearned(isBest) : '';
    // The check is for undefined, not for any empty value: '' is also what a failed quiz yields,
    // and its result must still be shown.
    if (remind === undefined) return;
    // task_info_details keeps this answer as max_rate for the next attempt.
    if (hasPassed && isBest) VekApiUI.answer(point);
    const shown = { hasPassed, page: 'html/study/warning_pop', figures: { ...figures, ...(hasPassed && { remind }) } };
    // Unless showResult gives a true value, the quiz window stays open and no refresh is sent.
    if (!(await showResult(shown))) return;
    VekApiUI.sendEvent('onRefreshActiveTaskList', {});
    device.windows.close();
  },

  /** Marks the material as learned. Answers the server's message for the user; undefined after a failure. */
  async markLearned(isBest: boolean): Promise<string | undefined> {
    const place = { info_id, learn_type, group_id, path_id, depot_id };
    const done = await save({
      service: `${services}.UpdateClerkMaterialStateService`,
      params: { record_id, state: 1, user_id, ...place, is_achieve: isBest ? '1' : '' },
      repeatable: true,
    });
    return done && text(Vek.getJson(done.data), 'remind');
  },
});
