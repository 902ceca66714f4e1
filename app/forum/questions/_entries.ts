// What pages show of questions and answers, and functions that open the pages about them.
import { type ServerRecord, Vek, VekApiUI } from 'core';
import { mediaGrid, text } from 'kit';
import { mediaIn } from '../shared/attachments';
import { editorWindow } from '../shared/editor';
import type { Person } from '../shared/person';

/** The author in a record. `role` is how the author's fields begin: "question_user" or "answer_user". */
export const personIn = (record: ServerRecord, role: string): Person => ({
  id: text(record, `${role}_id`),
  name: text(record, `${role}_name`),
  photo: text(record, `${role}_img`),
  sex: text(record, `${role}_sex`),
});

/** The fields of a question or answer that every row shows besides its texts. */
export const describe = (record: ServerRecord, media = 'attachEntities'): ServerRecord => ({
  when: Vek.getFormatDateString(text(record, 'create_date'), '0'),
  media: mediaGrid(mediaIn(Vek.getVal(record, media, '1'))),
});

/** Opens a question with its answers. If `question_user_id` is the user's own id, she can accept answers there. */
export function openQuestion(question: ServerRecord, question_user_id?: string): void {
  const question_id = text(question, 'question_id');
  if (!question_id) return;
  const params = {
    title: `${text(question, 'question_user_name')}的提问`,
    content: 'html/question_answer/question_answer_info',
    question_id,
    ...(question_user_id && { question_user_id }),
  };
  VekApiUI.openWindow('base', 'question_answer_info', params);
}

const editor = { content: 'html/question_answer/add', rightBtnText: '提交', common_ops: {} };

export const ask = (): void => VekApiUI.openWindow('base', 'add', { ...editor, title: '提问', eventName: 'onAddQuestion' });

export function answerQuestion(question_id: string): void {
  VekApiUI.openWindow('base', editorWindow(), { ...editor, title: '回答', question_id, eventName: 'onAddAnswer' });
}

const changed = 'onAnswerChanged';

/** Tells the board that an answer was accepted or deleted, as the board shows answers below their question. */
export const tellBoard = (): void => VekApiUI.sendEvent(changed);
export const onAnswerChanged = (act: () => unknown) => VekApiUI.addEventCallback(changed, act);

/** Shows the server's reason for a refusal until the user has closed it. */
export function tellRefusal(reason: string): string {
  void device.dialogs.alert({ text: reason || '操作失败' });
  return '';
}
