/*
 * Registers services that list, save and delete message templates, and one that checks an SMS
 * order. The first three share the `messageTemplates` table, where `kind` separates the sorts of
 * template. The SMS service only validates its input and stores nothing.
 */
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';

const topic = 'MiraBrelService.Message';

service(
  `${topic}.QueryMessageTemplateService`,
  { form: 'invoke', keys: 'pageIndex pageSize type create_user_id?', whose: { create_user_id: 'person' } },
  ({ db, text, page }) => {
    const writer = text('create_user_id');
    const found = db.messageTemplates.filter(({ kind, userId }) => kind === text('type') && (!writer || userId === writer));
    // New templates are appended, so reversing shows the latest first. `found` is a filtered copy,
    // which leaves the order of the table alone.
    const { data, total } = page(found.reverse());
    return {
      data: data.map((row) => ({ id: row.id, msg_title: row.title, msg_type: row.title, msg_content: row.text, type: row.kind })),
      total,
    };
  },
);

service(
  `${topic}.SaveMessageTemplateService`,
  { form: 'invoke', keys: 'msg_title msg_type msg_content create_user_id state type', whose: { create_user_id: 'person' } },
  ({ db, text }) => {
    if (!text('msg_title') || !text('msg_content')) throw new Refusal('标题和内容不能为空');
    db.messageTemplates.push({
      id: db.newId(),
      kind: text('type'),
      userId: text('create_user_id'),
      title: text('msg_title'),
      text: text('msg_content'),
    });
  },
);

service(
  `${topic}.UpdateMessageTemplateStateService`,
  { form: 'invoke', keys: 'id state', whose: { id: 'messageTemplates' } },
  ({ db, user, text }) => {
    const template = byId(db.messageTemplates, text('id'));
    // An unknown id passes this check, and the filter below then removes nothing. A template of
    // another owner is refused whatever the state.
    if (template && template.userId !== user.id) throw new Refusal('只能删除自己的模版');
    if (text('state') === '-1') db.messageTemplates = db.messageTemplates.filter((one) => one !== template);
  },
);

/** Accepts messages by SMS that are sent from the company's own number. */
service(
  'B8XP',
  { form: 'invokeOld', keys: 'DEPARTMENT_ID CREATE_NAME FAST_STATE TIMING SEND_DATE PHONE SMS' },
  ({ list, text }) => {
    if (!list('PHONE').length || !text('SMS')) throw new Refusal('号码和内容不能为空');
    // A number needs exactly 11 digits and must begin with 1, so one with a country code fails. A
    // single wrong number refuses the whole call.
    if (list('PHONE').some((number) => !/^1\d{10}$/.test(number))) throw new Refusal('手机号码不正确');
  },
);
