/*
 * Supplies the titles and parameters with which the tour opens the group SMS pages. The list and
 * the editor each get a waiting message of their own, added to the records when the parameters are
 * computed.
 */
import type { Openings, Records } from '../../../tools/tour';

/** A message that the clerk hasn't sent yet, with three members. */
function waitingMessage(db: Records): { msg_id: string } {
  const own = db.members.filter(({ clerkId }) => clerkId === '3001');
  const memberIds = own.slice(0, 3).map(({ id }) => id);
  const message = { id: db.newId(), userId: '3001', memberIds, text: '', sentAt: '' };
  db.groupMessages.push(message);
  return { msg_id: message.id };
}

export const openings: Openings = {
  'html/sms/group_send': { title: '短信群发', params: (db) => ({ ...waitingMessage(db), rightBtnIcon: 'icon-f012' }) },
  'html/sms/templates': { title: '发送短信', params: (db) => ({ ...waitingMessage(db), rightBtnIcon: 'icon-f311' }) },
  'html/sms/send_record': { title: '短信群发记录' },
  'html/sms/send_record_vips': {
    title: '短信群发会员',
    // Needs at least one message of this clerk in the records.
    params: ({ groupMessages }) => ({ msg_id: groupMessages.find(({ userId }) => userId === '3001')!.id }),
  },
};
