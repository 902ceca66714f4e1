/*
 * Signs in through the real login page on a test phone and checks what the user sees as well as
 * what remains in the store, the secrets and the server's data. The helpers read those places
 * through the top window, because window.phone lives there and not in the login frame. The tests
 * cover failed attempts before a good one, a change of user on the same phone, and the differences
 * between editions.
 */
import type { Frame } from '@playwright/test';
import { expect, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

/**
 * A key without a value reads as null, because the text "null" is parsed in its place.
 */
const stored = (phone: TestPhone, key: string) =>
  phone.top.evaluate((name) => JSON.parse(window.phone!.store.get(name) || 'null'), key);
const secret = (phone: TestPhone, usercode: string) =>
  phone.top.evaluate((code) => window.phone!.secrets.get(`password:${code}`), usercode);

/**
 * Presses no login button itself; the callers expect the result right after the password is typed
 * in.
 */
async function signIn(login: Frame, usercode: string, password: string): Promise<void> {
  await login.getByLabel('账号', { exact: true }).fill(usercode);
  await typeIn(login.getByLabel('密码', { exact: true }), password);
}

/** Records the events with this name that pages send from now on. */
async function listen(phone: TestPhone, name: string): Promise<() => Promise<any[]>> {
  // The list hangs on the top window under the event's name, so that the returned function can
  // fetch it in a later evaluate. Call this before the action that sends the event, or the event
  // is missed.
  await phone.top.evaluate((event) => {
    const heard: unknown[] = ((window as any)[event] = []);
    window.phone!.events.on(event, (extra) => heard.push(extra.data));
  }, name);
  return () => phone.top.evaluate((event) => (window as any)[event], name);
}

test('a clerk signs in after a slip of the finger and a lost network', async ({ phone }) => {
  const login = await phone.open('html/login/index', { user: null });
  const events = await listen(phone, 'onLogin');
  // The spaces must be dropped on the way: below, the stored user and the secret are both looked
  // up as plain "clerk".
  await signIn(login, ' clerk ', '12345');
  await expect(phone.top.getByText('用户名或密码错误')).toBeVisible();
  expect(await stored(phone, 'userinfo')).toBeNull();
  // A rejected password stays in the field, so the user can correct it.
  await expect(login.getByLabel('密码', { exact: true })).toHaveValue('12345');

  await phone.network('lost');
  await signIn(login, ' clerk ', '123456');
  await expect(phone.top.getByText('网络异常')).toBeVisible();
  await phone.network('good');

  await signIn(login, ' clerk ', '123456');
  await expect(phone.top.getByText('登录成功')).toBeVisible();
  await expect.poll(() => phone.windows()).toEqual([]);
  const user = await stored(phone, 'userinfo');
  expect(user).toMatchObject({ USERNAME: '林静怡', _usercode: 'clerk', USER_SEX: '2' });
  // Of three attempts only the successful one may send the event, and its data must equal the
  // stored user.
  expect(await events()).toEqual([user]);
  expect(await secret(phone, 'clerk')).toBe('123456');
  expect(await stored(phone, 'codeList')).toEqual([{ usercode: 'clerk', sex: '2', photo: user.USERPHOTO }]);
  // The login is recorded at the server, although the page has closed.
  expect(phone.backoffice.db.logins).toHaveLength(1);
});

test('a colleague takes over the phone', async ({ phone }) => {
  await phone.open('html/login/index', { user: null });
  await phone.top.evaluate(async () => {
    const accounts = [
      { usercode: 'clerk', sex: '2', photo: '' },
      { usercode: 'HZ0101', sex: '2', photo: '' },
    ];
    window.phone!.store.set('codeList', JSON.stringify(accounts));
    await window.phone!.secrets.set('password:manager', '123456');
  });
  const login = await phone.open('html/login/index', { user: 'manager', params: { relog: true } });
  await login.getByLabel('登录过的账号').click();
  // The stored list has two accounts. The manager comes third because the user who logs in again
  // is added to it.
  await expect(login.locator('#accounts .row')).toHaveText(['clerk', 'HZ0101', 'manager']);
  await login.locator('.row', { hasText: 'HZ0101' }).getByLabel('删除').click();
  await login.getByText('clerk').click();
  await expect(login.getByLabel('账号', { exact: true })).toHaveValue('clerk');
  await expect(login.locator('#accounts')).toBeHidden();

  // Plays a page that starts while the phone is still removing the former password.
  await login.evaluate(() => {
    // Delays the removal by one turn and notes which user is stored at that moment. The check of
    // "seen" below fails if the new user is stored only after the former password is gone.
    const { secrets, store } = device;
    const { remove } = secrets;
    secrets.remove = async (name) => {
      await Promise.resolve();
      store.set('seen', store.get('userinfo') || 'null');
      return remove(name);
    };
  });
  await typeIn(login.getByLabel('密码', { exact: true }), '123456');
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(await stored(phone, 'seen')).toMatchObject({ _usercode: 'clerk', DEPARTID: '101' });
  // The deletion of HZ0101 must reach the stored list, not only the rows on the screen.
  expect((await stored(phone, 'codeList')).map((account: { usercode: string }) => account.usercode)).toEqual([
    'clerk',
    'manager',
  ]);
  // The new user's password is kept and the former user's is gone.
  expect([await secret(phone, 'clerk'), await secret(phone, 'manager')]).toEqual(['123456', null]);
});

test('editions welcome their people in their own way', async ({ phone }) => {
  const tkw = await phone.open('html/login/index', { user: null, edition: 'tkw' });
  await expect(tkw.getByLabel('账号', { exact: true })).toHaveAttribute('placeholder', '请输入工号');
  // The first password of new accounts must not show here, where anybody could read it.
  await expect(tkw.getByLabel('密码', { exact: true })).toHaveAttribute('placeholder', '请输入密码');
  await tkw.getByText('隐私政策').click();
  await expect.poll(() => phone.top.frames().some((frame) => frame.url().endsWith('/shop/privacy'))).toBe(true);
  await phone.top.evaluate(() => window.phone!.windows.close('privacy_policy'));
  await tkw.getByText('注册新账号').click();
  await phone.page('html/login/enter_code');

  await phone.open('html/login/index', { user: null, edition: 'kqf' });
  await phone.top.evaluate(() => window.phone!.secrets.set('password:clerk', '123456'));
  const kqf = await phone.open('html/login/index', { user: 'clerk', edition: 'kqf', params: { relog: true } });
  // On a new login this edition fills in the password from the secrets, so the button alone is
  // enough.
  await expect(kqf.getByLabel('密码', { exact: true })).toHaveValue('123456');
  await kqf.getByRole('button', { name: '登录', exact: true }).click();
  await expect.poll(() => phone.windows()).toEqual([]);
  // This edition keeps no list of accounts, even after a successful login.
  expect(await stored(phone, 'codeList')).toBeNull();
});
