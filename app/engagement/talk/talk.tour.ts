/*
 * Supplies the titles and parameters with which the tour opens the comment and user pages, with
 * ids taken from the records it is handed.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/common/add_comment': {
    title: '评论',
    params: ({ activities: [activity] }) => ({ rightBtnText: '发表', common_ops: { type: '0', ref_id: activity!.id } }),
  },
  'html/common/sub_comment_info': {
    title: '评论详情',
    params({ comments, users }) {
      // Picks a comment of kind '0' that another comment of kind '0' points to, so the detail page
      // has a reply to show. The data must contain one, or the destructuring throws.
      const { id, userId, createdAt, text } = comments.find(({ targetKind, kind, id: one }) => {
        const hasReplies = comments.some(({ targetId, kind: of }) => targetId === one && of === '0');
        return targetKind === '0' && kind === '0' && hasReplies;
      })!;
      const user = users.find((one) => one.id === userId)!;
      const info = {
        comment_id: id,
        type: '3',
        ref_id: '1',
        comment_user_id: userId,
        comment_user_name: user.name,
        comment_user_img: user.photo,
        comment_date: createdAt,
        content: text,
      };
      return { info, ref_id: id };
    },
  },
  'html/common/user_info': { title: '个人信息', params: ({ users }) => ({ user_id: users[1]!.id }) },
};
