/*
 * Turns a mall activity into a notice row, with read_state 1 once the user's id is in readBy.
 */
import type { MallActivity } from '../../cashier/tables/mall';
import type { User } from '../../clerks/tables/people';

export const noticeRow = ({ id, name, begin, end, submittedAt, readBy }: MallActivity, user: User) => ({
  p0320_id: id,
  action_name: name,
  beg_date: begin,
  end_date: end,
  submit_date: submittedAt,
  read_state: readBy.includes(user.id) ? 1 : 0,
});
