/*
 * Lists and stores the chat messages between a clerk and a member. Both services first pass
 * through `conversationOf`, which checks the caller and finds the member. New messages go to the
 * end of `chatMessages`, and the list service relies on this order instead of sorting. Listing
 * also changes data, as it marks messages as read.
 */
import { now } from '../../../server/days';
import { type Ask, Refusal, service } from '../../../server/service';
import { findMember } from '../../find';
import type { ChatMessage } from '../tables/conversations';

/** The messages between the caller and the member whom the call names. A clerk can't read the messages of other clerks. */
function conversationOf({ db, user, text }: Ask) {
  if (text('from_user') !== user.id) throw new Refusal('没有权限');
  const member = findMember(db, text('to_user'));
  if (!member) throw new Refusal('没有找到该会员');
  return { member, messages: db.chatMessages.filter((one) => one.clerkId === user.id && one.memberId === member.id) };
}

/** The period includes `begDate` and `endDate`. */
service(
  'MiraBrelService.clerk_assistant.QueryChatMessageService',
  { form: 'invoke', keys: 'from_user to_user begDate? endDate? query_size order_type', whose: { to_user: 'member' } },
  (ask) => {
    const { user, text, number } = ask;
    const { member, messages } = conversationOf(ask);
    // An empty `begDate` admits everything, as no text sorts before an empty one. An empty
    // `endDate` would admit nothing, hence the extra test.
    const isIn = ({ createdAt }: ChatMessage) =>
      createdAt >= text('begDate') && (!text('endDate') || createdAt <= text('endDate'));
    const found = messages.filter(isIn);
    // Reversing before the cut decides which messages remain. Of 50 messages with a `query_size`
    // of 20, "1" gives the 20 newest, newest first, and other values give the 20 oldest. `filter`
    // made a new array, so `reverse` leaves the table alone.
    const asked = (text('order_type') === '1' ? found.reverse() : found).slice(0, number('query_size'));
    return asked.map((one) => {
      // Only messages that are returned count as read; those cut off by `query_size` stay unread.
      if (one.fromMember) one.read = true;
      const sender = one.fromMember ? member : user;
      return {
        msg_id: one.id,
        send_id: sender.id,
        send_name: sender.name,
        send_img: sender.photo,
        create_date: one.createdAt,
        msg_type: one.fromMember ? 1 : 0,
        type: Number(one.kind),
        msg_content: one.content,
      };
    });
  },
);

service(
  'MiraBrelService.clerk_assistant.SaveMessageService',
  { form: 'invoke', keys: 'from_user to_user msg_content msg_type=0 type', whose: { to_user: 'member' } },
  (ask) => {
    const { db, user, text } = ask;
    // Called mainly for its checks, which must pass before anything is stored.
    const { member } = conversationOf(ask);
    if (!text('msg_content').trim()) throw new Refusal('消息内容不能为空');
    db.chatMessages.push({
      id: db.newId(),
      clerkId: user.id,
      memberId: member.id,
      fromMember: false,
      kind: text('type'),
      content: text('msg_content'),
      createdAt: now(),
      read: false,
    });
  },
);
