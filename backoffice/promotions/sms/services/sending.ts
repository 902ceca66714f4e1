/*
 * Keeps the user's SMS templates, sends the waiting group message and shows the messages already
 * sent. Sending copies the template's text into the message and sets sentAt. From then on
 * waitingMessage refuses the message, and the two record services show it. Receivers have to be
 * added before that.
 */
import { listed, memberWithNotices } from '../../../members/list/listing';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { waitingMessage } from '../waiting';

const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const sms = '0';

/** The caller's own SMS templates. They are the same as for messages to a single member. */
const ownTemplates = ({ db, user }: Ask) => db.messageTemplates.filter(({ kind, userId }) => kind === sms && userId === user.id);

/**
 * Searches only the user's own templates, so the id of another user's template is refused like an
 * unknown one.
 */
function askedTemplate(ask: Ask) {
  const template = ownTemplates(ask).find(({ id }) => id === ask.text('temp_id'));
  if (!template) throw new Refusal('短信模板不存在');
  return template;
}

// The filter returns a new array, so reversing it puts the latest template first without changing
// the table.
service(`${mobileApi}/Mobile_Output_MsgTemp`, { form: 'invoke', keys: 'user_id' }, (ask) =>
  ownTemplates(ask)
    .reverse()
    .map(({ id, title, text }) => ({ TEMP_ID: id, TEMP_TITLE: title, TEMP_CONTENT: text })),
);

service(
  `${mobileApi}/Mobile_Update_MsgTemp`,
  { form: 'invoke', keys: 'temp_id temp_content user_id user_name', whose: { temp_id: 'messageTemplates' } },
  (ask) => {
    const { db, user } = ask;
    // Trimming comes first, so a text of blanks only is refused as empty.
    const text = ask.text('temp_content').trim();
    if (!text) throw new Refusal('短信内容不能为空');
    // With a temp_id the stored template gets the new text; without one a new template is added.
    // Messages already sent keep their wording, as they hold a copy.
    if (ask.text('temp_id')) {
      const template = askedTemplate(ask);
      template.text = text;
      return [{ TEMP_ID: template.id }];
    }
    const id = db.newId();
    db.messageTemplates.push({ id, kind: sms, userId: user.id, title: '群发短信', text });
    return [{ TEMP_ID: id }];
  },
);

service(
  `${mobileApi}/Mobile_Delete_MsgTemp`,
  { form: 'invoke', keys: 'temp_id', whose: { temp_id: 'messageTemplates' } },
  (ask) => {
    // askedTemplate throws for an unknown id before splice runs. Otherwise indexOf could give -1,
    // and splice would remove the last template.
    ask.db.messageTemplates.splice(ask.db.messageTemplates.indexOf(askedTemplate(ask)), 1);
  },
);

service(
  `${mobileApi}/Mobile_Input_SendMsg`,
  { form: 'invoke', keys: 'msg_id temp_id user_name', whose: { msg_id: 'groupMessages', temp_id: 'messageTemplates' } },
  (ask) => {
    const message = waitingMessage(ask);
    if (!message.memberIds.length) throw new Refusal('请先选择接收短信的会员');
    // The template is looked up before anything is assigned, so a refusal leaves the message
    // unsent and its receivers in place.
    Object.assign(message, { text: askedTemplate(ask).text, sentAt: now() });
  },
);

service(`${mobileApi}/Mobile_Output_MsgRecord`, { form: 'invoke', keys: 'pageindex pagesize user_id' }, ({ db, user, page }) => {
  // An empty sentAt marks a message that still waits, which doesn't belong in the record.
  const sent = db.groupMessages
    .filter(({ userId, sentAt }) => userId === user.id && sentAt)
    .sort((a, b) => b.sentAt.localeCompare(a.sentAt));
  const { data, total } = page(sent, 0);
  return {
    data: data.map(({ id, text, sentAt, memberIds }) => ({
      MSG_ID: id,
      MSG_CONTENT: text,
      SEND_DATE: sentAt,
      USER_NAME: user.name,
      SubList: memberIds.flatMap((memberId) => {
        // A receiver who is no longer in the members table is dropped, so SubList can be shorter
        // than memberIds.
        const member = byId(db.members, memberId);
        return member ? { VIP_ID: member.id, VIP_NAME: member.name, VIP_SEX: member.sex, VIP_PHOTO: member.photo } : [];
      }),
    })),
    total,
  };
});

service(
  `${mobileApi}/Mobile_Output_MsgRecordVipList`,
  { form: 'invoke', keys: 'pageindex pagesize msg_id', whose: { msg_id: 'groupMessages' } },
  (ask) => {
    const { db, user, text } = ask;
    const message = byId(db.groupMessages, text('msg_id'));
    if (!message?.sentAt || message.userId !== user.id) throw new Refusal('没有找到该短信');
    // Pages are cut from the stored ids. The total therefore counts every receiver, even one whose
    // member can't be found, and a page may hold fewer rows than ids.
    const { data, total } = ask.page(message.memberIds, 0);
    const members = data.flatMap((id) => byId(db.members, id) ?? []);
    return { data: listed(db, members).map((member) => memberWithNotices(ask, member)), total };
  },
);
