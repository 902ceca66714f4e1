// Questions and answers as the pages show them, and the pages behind them.
import { type ServerRecord, Vek, VekApiUI } from 'core';
import { mediaGrid, text } from 'kit';
import { mediaIn } from '../shared/attachments';
import { editorWindow } from '../shared/editor';
import type { Person } from '../shared/person';

/** `role` begins the names of the person's fields: "question_user" or "answer_user". */
export const personIn = (record: ServerRecord, role: string): Person => ({
  id: text(record, `${role}_id`),
  name: text(record, `${role}_name`),
  photo: text(record, `${role}_img`),
  sex: text(record, `${role}_sex`),
});

/** What every row shows of an entry beside its texts. */
export const describe = (record: ServerRecord, media = 'attachEntities'): ServerRecord => ({
  when: Vek.getFormatDateString(text(record, 'create_date'), '0'),
  media: mediaGrid(mediaIn(Vek.getVal(record, media, '1'))),
});

/** Opens a question with its answers. Who is known to have asked it can accept them there. */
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

/** An answer was accepted or deleted: the board shows it below its question. */
export const tellBoard = (): void => VekApiUI.sendEvent(changed);
export const onAnswerChanged = (act: () => unknown) => VekApiUI.addEventCallback(changed, act);

/** Shows why the server refused something, until it has been read. */
export function tellRefusal(reason: string): string {
  void device.dialogs.alert({ text: reason || '操作失败' });
  return '';
}
