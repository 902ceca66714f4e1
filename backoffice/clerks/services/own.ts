// What users do with their own account.
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { hashPassword } from '../../server/passwords';
import { Refusal, service } from '../../server/service';
import { moveUser } from '../accounts';
import { leadsStaff, userInCharge } from '../charge';

const register = 'mira-service-mobile/api/mobile/register';
const mobile = 'Vek.Mobile.API.dll/Vek.Mobile.API';

service(
  `${register}/check/permission`,
  { form: 'microservice GET', keys: '' },
  ({ user }) => user.type === '2' && leadsStaff(user),
);

/** A user's invitation code is the user's id, and leads to the user's store. */
service(`${register}/get/code`, { form: 'microservice GET', keys: '' }, ({ db, user }) => {
  if (!byId(db.stores, user.storeId)) throw new Refusal('只有店铺用户才有邀请码');
  return { codeId: Number(user.id) };
});

service(`${mobile}/Mobile_Input_ChangeClerkDepot`, { form: 'invoke', keys: 'user_id invite_code' }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id'));
  const host = byId(ask.db.users, ask.text('invite_code'));
  const store = host?.enabled && !host.hasLeft && byId(ask.db.stores, host.storeId);
  if (user.type !== '2') throw new Refusal('只有店铺用户可以换店');
  if (!store) throw new Refusal('不存在该邀请码');
  if (store.id === user.storeId) throw new Refusal('您已在该店铺');
  moveUser(user, store.id);
});

service(`${mobile}/Mobile_Input_UserPassword`, { form: 'invoke', keys: 'user_id user_password' }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id'));
  if (!ask.text('user_password')) throw new Refusal('用户密码不能为空');
  Object.assign(user, { passwordHash: hashPassword(ask.text('user_password')), passwordSetOn: day() });
});
