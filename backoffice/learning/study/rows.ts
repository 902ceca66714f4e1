import type { Database } from '../../server/database';
import { type Place, recordsOf } from './progress';
import { type Answers, isRight, type Question, scoreOf } from './questions';
import type { Material } from './tables/materials';
import type { StudyRecord } from './tables/records';

/** A material as the lists show it, with the user's progress. */
export function materialRow(db: Database, userId: string, material: Material, place: Place & { groupName: string }) {
  const records = recordsOf(db, userId, material.id, place);
  const last = records.at(-1);
  const isRead = db.contentLogs.some(
    ({ targetKind, targetId, kind, userId: reader }) =>
      targetKind === '6' && targetId === material.id && kind === '0' && reader === userId,
  );
  return {
    info_id: material.id,
    INFO_TITLE: material.title,
    SUBHEAD_TITLE: material.subtitle,
    GROUP_ID: place.groupId,
    GROUP_NAME: place.groupName,
    IS_SET_TOP: Number(material.pinned),
    READ_STATE: Number(!isRead && !last),
    STORE_STATE: records.some(({ isDone }) => isDone) ? 1 : last ? 2 : 0,
    LAST_RECORD_ID: last?.id ?? '',
    SUBMIT_STATE: last?.isSubmitted ? '1' : '',
    achieve_accuracy: last ? Math.max(...records.map(({ accuracy }) => accuracy)) : '',
  };
}

/**
 * How much of a material's questions a user has mastered, in percent; "" before the user has begun. The best record counts, so
 * opening the material again lowers nothing.
 */
function fulfilment({ questions }: Material, records: StudyRecord[]): number | '' {
  if (!records.length) return '';
  if (records.some(({ isDone }) => isDone)) return 100;
  return Math.round(Math.max(...records.map(({ answers }) => scoreOf(questions, answers).accuracy)));
}

/** A material in a list of lessons, with the share of its questions that the user has mastered. */
export function lessonRow(db: Database, userId: string, material: Material, place: Place) {
  const records = recordsOf(db, userId, material.id, place);
  return {
    INFO_ID: material.id,
    INFO_TITLE: material.title,
    SUBHEAD_TITLE: material.subtitle,
    FULFFILLMENT_RATE: fulfilment(material, records),
    LAST_RECORD_ID: records.filter(({ isSubmitted }) => isSubmitted).at(-1)?.id ?? '',
  };
}

/** A question with the chosen options. Whether the answer was right is only sent after the user has submitted the answers. */
export function questionRow(question: Question, answers: Answers, isSubmitted: boolean) {
  const { id: QUESTIONS_ID, type, text: QUESTIONS_CONTENT } = question;
  const chosen = answers[QUESTIONS_ID] ?? [];
  return {
    QUESTIONS_ID,
    MULTI: type,
    QUESTIONS_TYPE: type,
    QUESTIONS_CONTENT,
    QUESTIONS_IMG: question.pictures.join(','),
    QUESTION_OPTIONS_ID_ARR: chosen.length ? chosen.join(',') : null,
    IS_RIGHT: isSubmitted && isRight(question, answers) ? '1' : '0',
    QUESTIONS_LISTS: question.options.map(({ id, text, picture }) => ({
      QUESTION_OPTIONS_ID: id,
      QUESTIONS_ID,
      MULTI: type,
      QUESTIONS_CONTENT,
      QUESTION_OPTIONS_CONTENT: text,
      OPTIONS_IMG_URL: picture,
      RECORD_QUESTIONS_SUB_ID: chosen.includes(id) ? `${QUESTIONS_ID}-${id}` : '',
    })),
  };
}
