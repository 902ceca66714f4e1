import { type Markup, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { stateTag } from '../shared/records';

/** A problem that an inspector found in a store without a plan, or the result of mending it. */
export type PatrolQuestion = ServerRecord;

/** Something that is looked at in every store. */
export type PatrolItem = ServerRecord;

export const patrolService = 'MiraBrelService.patrol';

const states: Record<string, string> = { 0: '待整改', 1: '整改完成' };

export const stateOf = (question: PatrolQuestion): Markup => stateTag(states[text(question, 'state')] ?? '');

/** "湖滨路店（HZ01）"; some names hold the code already. */
export function storeName(store: ServerRecord): string {
  const [name, code] = [text(store, 'department_name'), text(store, 'department_user_id')];
  return name && code && !name.includes(code) ? `${name}（${code}）` : name;
}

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
