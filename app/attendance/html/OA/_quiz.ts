import { $, html, type RequestResult, type ServerRecord } from 'core';
import { text, worded } from 'kit';
import { appService, rowsIn } from '../../_services';
import { userId } from '../../_user';

export type QuizQuestion = ServerRecord;

export const checkService = `${appService}.VQQueryQuestionIsTrueService`;
export const questionService = worded(`${appService}.VQQueryQuestionsService`, '获取试题列表失败');

/** The questions that are asked before a clock, "上班" or "下班". */
export const getQuestions = (clock_type: string): Promise<RequestResult> =>
  questionService({ user_id: userId, type: clock_type === '上班' ? '0' : '1' });

export const optionsOf = (question: QuizQuestion): ServerRecord[] => rowsIn(question, 'optionList');

/** "0" for wrong, "1" for answered. Only `STATE` in capitals says this; `state` in small letters is another field. */
export const stateOf = (question: QuizQuestion): string => String(question.STATE);

/** The fields `kind` and `options` of a question's template. The options keep to the rules of their kind by themselves. */
export function questionFields(question: QuizQuestion): ServerRecord {
  const kind = text(question, 'multi');
  const isMulti = ['multi', 'MULTI', '多选'].includes(kind);
  const options = optionsOf(question).map(
    (option) =>
      html`<div class="vek-op ${isMulti ? 'tick' : 'radio'}" tap="onOptionClick" repeat val="${text(option, 'id')}">${text(option, 'content')}</div>`,
  );
  return {
    kind: kind && `【${kind}】`,
    options: html`<div class="vek-ops options" multi="${isMulti ? '1' : '0'}">${options}</div>`,
  };
}

/** The ids of the options that are checked in a question's element. */
export const checkedIn = (question: Element | JQuery): string[] =>
  $(question as HTMLElement)
    .find('.vek-op.checked')
    .toArray()
    .map((option) => option.getAttribute('val')!);
