// Says whose the records are that the keys of forum, questions, surveys, live streams and feedback name.
import { keysWith } from '../server/rights';
import { isFeedbackFor } from './rights';

const toAll = 'anybody: staff of all stores talk here, and only authors and moderators change what is said';

export const keysOf = keysWith({
  post_id: toAll,
  question_id: toAll,
  questionId: toAll,
  answer_id: toAll,
  comment_id: toAll,
  ref_id: toAll,
  id: toAll,
  questionnaire_id: toAll,
  item_id: toAll,
  option_id: toAll,
  live_id: toAll,
  setting_id: toAll,
  labelId: toAll,
  feedbackId: isFeedbackFor,
  feedbackUserId: 'person',
  post_user_id: 'person',
});
