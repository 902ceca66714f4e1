/*
 * Signs users in and changes their passwords. A sign-in ends in `loginRecord`, which joins the
 * session keys with the user's data. The ways to change a password differ in how the caller proves
 * the right to do so, but all of them end in `setPassword`.
 */
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import type { User } from '../../clerks/tables/people';
import { userInCharge } from '../../clerks/charge';
import { hashPassword, isPassword } from '../../server/passwords';
import { Refusal, service } from '../../server/service';
import { isGuest, sessionOf } from '../../server/sessions';

/** The record that a phone stores about the user who has signed in. */
export function loginRecord(db: Database, user: User) {
  const store = byId(db.stores, user.storeId);
  // The store's company comes first, then the first of the user's own companies, then the first
  // company in the database. A user without a store thus still gets a company name.
  const company = byId(db.companies, store?.companyId ?? user.companyIds[0] ?? '') ?? db.companies[0]!;
  return {
    ...sessionOf(db, user),
    USERID: user.id,
    USERCODE: user.code,
    USERNAME: user.name,
    USERTYPE: user.type,
    USERPHOTO: user.photo,
    USERKEY: user.key,
    DEPARTID: user.storeId,
    COMPANYNAME: '沐禾',
    COMPANYFULLNAME: company.name,
  };
}

/** Passwords and codes are sent in an old percent encoding, in which "%u6C90" is one character. */
const unescapeText = (text: string) =>
  text.replace(/%u([0-9a-f]{4})|%([0-9a-f]{2})/gi, (_, long, short) => String.fromCharCode(parseInt(long ?? short, 16)));

/**
 * Renews the date together with the hash, because the check for expired passwords counts its days
 * from `passwordSetOn`. An empty password is refused here for all callers.
 */
function setPassword(user: User | undefined, password: string): void {
  if (!user) throw new Refusal('用户不存在');
  if (!password) throw new Refusal('用户密码不能为空');
  user.passwordHash = hashPassword(password);
  user.passwordSetOn = day();
}

service('login', { form: 'invoke', keys: 'usercode password', open: true }, (ask) => {
  const code = unescapeText(ask.text('usercode'));
  const user = ask.db.users.find(
    (found) => found.code.toLowerCase() === code.toLowerCase() || (found.mobile && found.mobile === code),
  );
  // An unknown user and a wrong password get the same answer. Only someone with the right password
  // learns that the account is disabled.
  if (!user || !isPassword(unescapeText(ask.text('password')), user.passwordHash)) throw new Refusal('用户名或密码错误');
  if (!user.enabled) throw new Refusal('账号已停用，请联系管理员');
  return loginRecord(ask.db, user);
});

// Gives out the registration account's record without a password. The `!` relies on that account
// being in `db.users`.
service('GetRootUser', { form: 'invoke', keys: '', open: true }, ({ db }) => loginRecord(db, db.users.find(isGuest)!));

service('SavePassword', { form: 'invoke', keys: 'user_id password newpassword' }, (ask) => {
  // An empty `user_id` means the caller's own account.
  const user = userInCharge(ask, ask.text('user_id') || ask.user.id);
  if (!isPassword(unescapeText(ask.text('password')), user.passwordHash)) throw new Refusal('原密码不正确');
  setPassword(user, unescapeText(ask.text('newpassword')));
});

/** The user proves with a code by SMS that the account's phone number is hers. Each code works only once. */
service(
  'ResetPassword',
  { form: 'invoke', keys: 'user_id password mobile_number mobile_chkcode', forGuests: true },
  ({ db, text }) => {
    const user = byId(db.users, text('user_id'));
    const mobile = text('mobile_number');
    // An empty number never counts as proof, and an unknown user fails here too, with the same
    // message as a wrong code.
    const isProven = mobile !== '' && user?.mobile === mobile && db.smsCodes.get(mobile) === text('mobile_chkcode');
    if (!isProven) throw new Refusal('验证码不正确或已失效，请重新获取');
    setPassword(user, text('password'));
    // The code is deleted only after the password is set, so a refused empty password doesn't use
    // it up.
    db.smsCodes.delete(mobile);
    return { status: 1 };
  },
);

service('keloBrelService.service.user.UpdatebyUserPwdService', { form: 'invoke', keys: 'user_id user_password' }, (ask) =>
  setPassword(userInCharge(ask, ask.text('user_id')), ask.text('user_password')),
);
