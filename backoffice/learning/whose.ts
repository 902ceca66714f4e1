// Says whose the records are that the keys of articles, lessons and tests name.
import { type Caller, keysWith } from '../server/rights';

const toAll = 'anybody: all staff read the same articles and study the same lessons';

/** Only the user who gave them may see the answers of a record. */
function isOwnRecord({ db, user }: Caller, id: string): boolean {
  const sending = db.examSendings.find((one) => one.recordId === id || one.id === id);
  const record = sending ?? [...db.studyRecords, ...db.noticeAttempts].find((one) => one.id === id);
  return !record || record.userId === user.id;
}

export const keysOf = keysWith({
  type_id: toAll,
  section_id: toAll,
  group_id: toAll,
  path_id: toAll,
  new_id: toAll,
  info_id: toAll,
  ref_id: toAll,
  learn_id: toAll,
  schemeId: toAll,
  question_id: toAll,
  questions_id: toAll,
  question_options_id: toAll,
  questionId: toAll,
  optionId: toAll,
  record_id: isOwnRecord,
  recordId: isOwnRecord,
  sendId: isOwnRecord,
  feedback_id: 'anybody: all read it, and only who has written it deletes it',
  feedbackId: 'anybody: all read it, and only who has written it deletes it',
});
