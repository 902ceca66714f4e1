import { byId } from '../../server/lookup';
import { Refusal, type Ask } from '../../server/service';
import type { GroupMessage } from '../tables/groupMessages';

/** The caller's message that a call names. It can't be changed any more once it was sent. */
export function waitingMessage({ db, user, text }: Ask): GroupMessage {
  const message = byId(db.groupMessages, text('msg_id'));
  if (!message || message.sentAt || message.userId !== user.id) throw new Refusal('待发短信不存在');
  return message;
}

export function addReceivers(message: GroupMessage, memberIds: string[]): void {
  message.memberIds = [...new Set([...message.memberIds, ...memberIds])];
}
