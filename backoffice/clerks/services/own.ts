// What users do with their own account.
import { day } from '../../server/days';
import { hashPassword } from '../../server/passwords';
import { Refusal, service } from '../../server/service';
import { moveUser } from '../accounts';
import { userInCharge } from '../charge';
import { hostOf, inviteCodeOf, mayInvite } from '../invitations';

const register = 'mira-service-mobile/api/mobile/register';
const mobile = 'Vek.Mobile.API.dll/Vek.Mobile.API';

service(`${register}/check/permission`, { form: 'microservice GET', keys: '' }, ({ user }) => mayInvite(user));

service(`${register}/get/code`, { form: 'microservice GET', keys: '' }, ({ db, user }) => {
  // This comes first because inviteCodeOf stores a new code for whoever has none.
  if (!mayInvite(user)) throw new Refusal('只有店长才有邀请码');
  // Codes start at 10000000, so turning one into a number drops no leading zero.
  return { codeId: Number(inviteCodeOf(db, user)) };
});

service(`${mobile}/Mobile_Input_ChangeClerkDepot`, { form: 'invoke', keys: 'user_id invite_code' }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id'));
  const host = hostOf(ask.db, ask.text('invite_code'));
  if (user.type !== '2') throw new Refusal('只有店铺用户可以换店');
  // An unknown code and one whose manager may no longer invite get the same answer, as hostOf
  // returns undefined for both.
  if (!host) throw new Refusal('不存在该邀请码');
  if (host.storeId === user.storeId) throw new Refusal('您已在该店铺');
  // The target is the store where the manager is now, since the code is tied to her and not to a
  // store.
  moveUser(ask.db, user, host.storeId);
});

service(`${mobile}/Mobile_Input_UserPassword`, { form: 'invoke', keys: 'user_id user_password' }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id'));
  if (!ask.text('user_password')) throw new Refusal('用户密码不能为空');
  // Only the hash is kept, together with the day it was set.
  Object.assign(user, { passwordHash: hashPassword(ask.text('user_password')), passwordSetOn: day() });
});
