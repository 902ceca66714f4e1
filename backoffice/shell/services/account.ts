import { userInCharge } from '../../clerks/charge';
import { day } from '../../server/days';
import { type Ask, Refusal, service } from '../../server/service';
import { isGuest } from '../../server/sessions';
import { parameter } from '../../settings/services/parameters';

const byMobile = 'miraBillsArchivesService.archives';

service(
  `${byMobile}.CheckUserByMobileService`,
  { form: 'invokeV3Java', keys: 'v1{ mobile }', forGuests: true },
  ({ db, text }) => {
    if (!db.users.some((user) => user.mobile === text('mobile') && user.enabled)) throw new Refusal('该手机号码不存在');
  },
);

service(
  `${byMobile}.GetUserIdByMobileService`,
  { form: 'invokeV3Java', keys: 'v1{ mobile }', forGuests: true },
  ({ db, text }) => {
    const user = db.users.find((found) => found.mobile === text('mobile') && found.enabled);
    if (!user) throw new Refusal('该手机号码不存在');
    return user.id;
  },
);

/** The cashier asks for these codes too, so any store counts in which the user may sell. */
const atTill = { depot_id: 'sellingStore' } as const;

service(
  'miraBillsSmsService.sms.CreateChkCode',
  { form: 'invokeV3Java', keys: 'v1{ mobile_number depot_id? bill_id? }', whose: atTill, forGuests: true },
  ({ db, text }) => {
    if (!/^1\d{10}$/.test(text('mobile_number'))) throw new Refusal('手机号码不正确');
    db.smsCodes.set(text('mobile_number'), '1234');
  },
);

service(
  'miraBillsSmsService.sms.ValidateSmsChkCode',
  { form: 'invokeV3Java', keys: 'v1{ mobile_number mobile_chkcode depot_id? bill_id? }', whose: atTill, forGuests: true },
  ({ db, text }) => {
    if (db.smsCodes.get(text('mobile_number')) !== text('mobile_chkcode')) throw new Refusal('验证码不正确');
  },
);

/** The kinds of characters. A password of strength 1 to 3 needs two to four of them. */
const kinds = [/\d/, /[A-Z]/, /[a-z]/, /[^\dA-Za-z]/];

service('BCG2', { form: 'invokeOld', keys: 'password', forGuests: true }, ({ db, text }) => {
  const strength = Number(parameter(db, '1088')) || 0;
  const least = Number(parameter(db, '1098')) || 10;
  const password = text('password');
  if (strength && (password.length < least || kinds.filter((kind) => kind.test(password)).length <= strength)) {
    throw new Refusal('您的密码强度不够，请修改密码');
  }
});

/** The number of days for which a password is valid, and how many days before its end the user is warned. */
const [goodFor, toldBefore] = [180, 7];

service(`${byMobile}.CheckPwdEffeAndFailReminDayService`, { form: 'invokeV3Java', keys: '' }, ({ user }) => {
  if (user.passwordSetOn < day(-goodFor)) throw new Refusal('提示:您的密码已过期，请修改密码', { v1: '1' });
  if (user.passwordSetOn < day(toldBefore - goodFor)) throw new Refusal('提示:您的密码即将过期，请及时修改', { v1: '2' });
});

service(`${byMobile}.UpdatePasswordEffectDateService`, { form: 'invokeV3Java', keys: 'v1{ userId }', forGuests: true }, (ask) => {
  // After a reset, a guest calls this. The reset has renewed the date already.
  if (!isGuest(ask.user)) userInCharge(ask, ask.text('userId') || ask.user.id).passwordSetOn = day();
});

const askedUser = (ask: Ask) => userInCharge(ask, ask.text('user_id') || ask.user.id);

service('keloBrelService.service.user.QueryUserDeviceService', { form: 'invoke', keys: 'user_id' }, (ask) => {
  const { id, deviceId } = askedUser(ask);
  return { userId: id, deviceId, isBind: deviceId ? '1' : '0' };
});

service(
  'keloBrelService.service.user.UpdateUserDeviceService',
  {
    form: 'invoke',
    keys: 'depot_id user_id systemversion device_id device_model systemtype is_bind',
    whose: { device_id: 'anybody: it is the phone' },
  },
  (ask) => {
    askedUser(ask).deviceId = ask.text('is_bind') === '0' ? '' : ask.text('device_id');
  },
);
