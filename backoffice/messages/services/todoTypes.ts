/*
 * Lists the kinds of message with the user's switch for each, and changes one switch. Only the
 * users who switched a kind off are stored, so it starts as on.
 */
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';

service('MiraBrelService.Common.QueryUserTaskMenuService', { form: 'invoke', keys: 'user_id' }, ({ db, user }) =>
  db.todoTypes.map(({ id, offFor }) => ({ msg_type_id: id, state: offFor.includes(user.id) ? '0' : '1' })),
);

service(
  'MiraBrelService.Common.InsertOrDeleteUserTaskMenuService',
  { form: 'invoke', keys: 'msg_type_id state', whose: { msg_type_id: 'anybody: all users have the same types' } },
  ({ db, user, text }) => {
    const type = byId(db.todoTypes, text('msg_type_id'));
    if (!type) throw new Refusal('消息类型不存在');
    // Removing the id first keeps it from being stored twice when "0" is sent again.
    type.offFor = type.offFor.filter((id) => id !== user.id);
    if (text('state') === '0') type.offFor.push(user.id);
  },
);
