import { type ServerRecord, VekApiUI } from 'core';

/** A problem that an inspector found in a store without a plan, or the result of mending it. */
export type PatrolQuestion = ServerRecord;

/** Something that is looked at in every store. */
export type PatrolItem = ServerRecord;

export const patrolService = 'MiraBrelService.patrol';

/** Lets the inspector report a question, and answers whether he has. */
export async function reportQuestion(params: ServerRecord): Promise<boolean> {
  const answer = await VekApiUI.ask({
    url: 'base',
    name: 'inspect_question_add',
    inWindow: true,
    eventName: 'onInspectQuestionAdd',
    params: { title: '问题反馈', content: 'html/check_depot/inspect_question_add', ...params },
  });
  return answer !== undefined;
}
