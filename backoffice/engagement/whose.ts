// Says whose the records are that the keys of comments, activities, contests and gold name.
import { isFeedbackFor } from '../forum/rights';
import { keysWith } from '../server/rights';

const toAll = 'anybody: all staff have the same activities, contests and prizes';

export const keysOf = keysWith({
  id: toAll,
  comp_act_id: toAll,
  reward_style_id: toAll,
  exch_user_id: 'person',
  comment_user_id: 'person',
  // These ids can name any content. Only feedback isn't for everybody.
  ref_id: isFeedbackFor,
  reply_comment_id: isFeedbackFor,
});
