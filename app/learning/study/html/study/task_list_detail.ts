/*
 * Shows one learning material with its questions, saves a choice as soon as it is tapped, and
 * hands the quiz in. Content and questions load independently, and a failure of either puts a
 * retry block into its own area. The page parameters are read once into module state; only
 * `record_id` changes, because a saved choice may return the id that later requests must carry.
 * Handing in goes from score to completeness check, saved pass, result and closing, and ends early
 * when one of these steps does not succeed.
 */
import { $, createRows, definePage, html, recordOf, rowsOf, Vek, VekApi, VekApiUI } from 'core';
import { covered, failureBlock, number, oneAtATime, request, save, text } from 'kit';
import { drawFiles } from '../../../shared/files';
import { bodyOf } from '../../_content';
import {
  byKind,
  chosenAfter,
  drawQuestions,
  kindNames,
  letterToN,
  markChosen,
  type Question,
  readQuestion,
} from '../../_questions';
import { showResult } from '../../_showResult';

const { info_id = '', state, learn_type = '', group_id = '', max_rate } = device.page.params;
let { record_id = '' } = device.page.params;
const services = 'MiraBrelService.clerk.material';
const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
const place = { user_id, learn_type, info_id, group_id, depot_id };
const incomplete = '请完成所有题目后再进行提交';

/** A learning material, with all its questions below it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.loadContent();
    void page.loadQuestions();
  },

  async loadContent(): Promise<void> {
    const result = await request(`${services}.QueryClerkMaterialContentService`, { info_id, user_id });
    if (!result.success)
      return void $('.task-content')
        .empty()
        .append(failureBlock('nodata failed', result, page.loadContent));
    const material = recordOf(result.data);
    // The CONTENT of the record is JSON text, and the body is in the CONTENT field inside it.
    $('.task-content').html(bodyOf(text(Vek.getJson(text(material, 'CONTENT')), 'CONTENT')));
    drawFiles('.files', Vek.getVal(material, 'ATTACHMENT', '1'));
  },

  async loadQuestions(): Promise<void> {
    const asked = request(`${services}.QueryClerkMaterialQuestionsService`, { info_id, record_id, user_id });
    const result = await covered(asked);
    if (!result.success)
      return void $('.groups')
        .empty()
        .append(failureBlock('nodata failed', result, page.loadQuestions));
    // Answers can be given only in the states 0 and 2, as text or as numbers. In other states the
    // options get no handler and the bar at the foot stays hidden.
    const isOpen = ['0', '2'].includes(String(state));
    const groups = byKind(rowsOf(result.data).map(readQuestion), ({ kind }) => kind);
    $('.groups').empty();
    for (const group of groups) {
      const [card] = createRows($('#group').html(), [group]);
      drawQuestions($(card!).find('.questions'), group.questions, {
        title: ({ text: name }, at) => html`${at + 1}、${name}`,
        letter: letterToN,
        choose: isOpen ? page.onQuestionClick : undefined,
      });
      $('.groups').append(card!);
    }
    $('.foot-bar').toggleClass('dn idn', !groups.length || !isOpen);
  },

  /**
   * Saves a choice, and marks it only when the server has it. Taps meanwhile are ignored, because they would be based on the
   * old marks.
   */
  async onQuestionClick(question: Question, optionId: string, element: HTMLElement): Promise<void> {
    if (!kindNames[question.kind]) {
      return void VekApiUI.showToast('无效的题目类型,请确认 0:单选题，1:多选题，2:判断题');
    }
    const chosen = chosenAfter(question, optionId);
    // Nothing is sent when a tap changes nothing: if A alone is chosen and the new choice is A
    // again, the marks of all options already agree with it.
    if (question.options.every(({ id, isChosen }) => isChosen === chosen.includes(id))) return;
    const saved = await save({
      service: `${services}.SaveClerkMaterialQuestionService`,
      params: { questions_id: question.id, question_options_id: chosen.join(','), record_id, ...place },
      // The first request creates the answer record, so the user is asked before it is sent again.
      repeatable: Boolean(record_id),
    });
    if (!saved) return;
    // A reply without data keeps the id that is already known.
    record_id = saved.data ?? record_id;
    markChosen(question, element, chosen);
  },

  select: oneAtATime(async () => {
    const scored = await save({
      service: `${services}.UpdateClerkMaterialRecordOptionsService`,
      params: { record_id, user_id },
      failed: () => incomplete,
      repeatable: true,
    });
    if (!scored) return;
    const score = recordOf(scored.data);
    const sum = text(score, 'NUM');
    // With 2 of 3 answers at the server the quiz stops here, before a pass can be saved.
    if (text(score, 'SUBMIT_NUM') !== sum) return void VekApiUI.showToast(incomplete);
    const point = number(score, 'ACCURACY');
    // Reaching the required accuracy is enough, so 60 against 60 passes. The comparison with
    // `max_rate` is stricter: 80 after an earlier 80 is no new best, while an empty `max_rate`
    // counts as 0.
    const hasPassed = point >= number(score, 'CONFIG_ACCURACY');
    // The result is shown only after the pass has been saved.
    if (hasPassed && !(await page.complete(point > Number(max_rate)))) return;
    const figures = { point, sum, wrong: text(score, 'WRONG_NUM') };
    // Unless the result is answered with a truthy value, the page stays open and the list is not
    // refreshed.
    if (!(await showResult({ hasPassed, page: 'html/study/warning_pop', figures }))) return;
    VekApiUI.sendEvent('onRefreshActiveTaskList', {});
    device.windows.close();
  }),

  complete: (isBest: boolean) =>
    save({
      service: `${services}.UpdateClerkMaterialStateService`,
      params: { record_id, state: 1, ...place, is_achieve: isBest ? '1' : '' },
      repeatable: true,
    }),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshActiveTaskList'),
});
