import { type ServerRecord, VekApiUI } from 'core';

/** A problem that an inspector found in a store without a plan, or the result of mending it. */
export type PatrolQuestion = ServerRecord;

/** An item that is inspected in every store. */
export type PatrolItem = ServerRecord;

export const patrolService = 'MiraBrelService.patrol';

/** Lets the inspector report a problem. `reported` is called when there may be a new one. */
export function reportQuestion(more: ServerRecord, reported: () => unknown): void {
  const params = { title: '问题反馈', content: 'html/check_depot/inspect_question_add', ...more };
  const question = { url: 'base', name: 'inspect_question_add', inWindow: true, eventName: 'onInspectQuestionAdd', params };
  void VekApiUI.ask(question, reported);
}
