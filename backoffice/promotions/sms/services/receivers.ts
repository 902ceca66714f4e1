/*
 * Collects the receivers of a group SMS before it is sent. The user first gets the id of a waiting
 * message, then lists members with the chosen ones marked, adds some and asks for their number.
 * The choice is kept in the message's memberIds, so it lasts from call to call.
 */
import { audience, isFound, memberWithNotices } from '../../../members/list/listing';
import { conditionOf } from '../../../members/services/lists';
import { byId } from '../../../server/lookup';
import { service } from '../../../server/service';
import { addReceivers, waitingMessage } from '../waiting';

const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';

service(`${mobileApi}/Mobile_Output_SendMsgId`, { form: 'invoke', keys: 'user_id user_name' }, ({ db, user }) => {
  // An unsent message is used again, so an earlier choice of receivers comes back and no second
  // waiting message is created.
  let message = db.groupMessages.find(({ userId, sentAt }) => userId === user.id && !sentAt);
  if (!message) db.groupMessages.push((message = { id: db.newId(), userId: user.id, memberIds: [], text: '', sentAt: '' }));
  return [{ MSG_ID: message.id }];
});

service(
  `${mobileApi}/Mobile_Output_SendMsgVipList`,
  {
    form: 'invoke',
    keys: 'pageindex pagesize msg_id cond key_word clerk_id',
    whose: { msg_id: 'groupMessages' },
    search: 'key_word',
  },
  (ask) => {
    // An unknown message marks nobody as selected.
    const receivers = byId(ask.db.groupMessages, ask.text('msg_id'))?.memberIds ?? [];
    const isMeant = conditionOf(ask, 'cond');
    // Members without a mobile number can't receive an SMS. Filtering before paging keeps them out
    // of the total too.
    const found = audience(ask).filter((member) => member.mobile && isFound(ask, member) && isMeant(member));
    const { data, total } = ask.page(found, 0);
    const rows = data.map((member) => ({
      ...memberWithNotices(ask, member),
      ISSELECTED: receivers.includes(member.id) ? '1' : '0',
    }));
    return { data: rows, total };
  },
);

// Adding a member twice has no effect, as addReceivers removes duplicates.
service(
  `${mobileApi}/Mobile_Input_SendMsgVipList`,
  { form: 'invoke', keys: 'msg_id vip_id_list', whose: { msg_id: 'groupMessages' } },
  (ask) => addReceivers(waitingMessage(ask), ask.list('vip_id_list')),
);

service(`${mobileApi}/Mobile_Output_MsgVipNum`, { form: 'invoke', keys: 'msg_id', whose: { msg_id: 'groupMessages' } }, (ask) => [
  { NUM: waitingMessage(ask).memberIds.length },
]);
