/*
 * Builds a clerk's list of conversations from the single table of chat messages, grouping them by
 * member on each call.
 */
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';

/** The members who have written to a clerk, with the last message of each conversation; the latest first. */
service('MiraBrelService.clerk_assistant.QueryMessageService', { form: 'invoke', keys: 'to_user' }, ({ db, user, text }) => {
  if (text('to_user') !== user.id) throw new Refusal('没有权限');
  const own = db.chatMessages.filter(({ clerkId }) => clerkId === user.id);
  // A member to whom only the clerk has written is left out. The set keeps each member once.
  const memberIds = new Set(own.filter(({ fromMember }) => fromMember).map(({ memberId }) => memberId));
  return [...memberIds]
    .map((memberId) => {
      const member = byId(db.members, memberId)!;
      const messages = own.filter((message) => message.memberId === memberId);
      // Never undefined, since each id came from `own`. The last message may be the clerk's, while
      // `msg_num` counts only the member's unread ones.
      const last = messages.at(-1)!;
      return {
        msg_id: last.id,
        vip_id: member.id,
        vip_name: member.name,
        vip_img: member.photo,
        last_content: last.content,
        create_date: last.createdAt,
        msg_num: messages.filter(({ fromMember, read }) => fromMember && !read).length,
      };
    })
    .sort((a, b) => b.create_date.localeCompare(a.create_date));
});
