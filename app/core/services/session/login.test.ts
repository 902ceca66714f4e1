/*
 * Runs logins and password checks inside a simulated phone, against a backoffice whose answers a
 * test can replace by service name. A test opens a page, sets an answer with `phone.answer`, calls
 * `core.VekApi` in the page, and compares the result with the stored user, the requests sent or
 * the dialog shown. A replaced answer stays in force until the next one for the same name, so the
 * steps within a test build on each other and depend on their order.
 */
import { Refusal } from '../../../../backoffice';
import { day } from '../../../../backoffice/server/days';
import { expect, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

/**
 * The locator looks up the last iframe again at each use, so one `dialog` constant can serve for
 * several dialogs in succession.
 */
const newestDialog = (phone: TestPhone) => phone.top.locator('iframe').last().contentFrame().getByRole('dialog');

test('a refused login leaves everybody as they were', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { user: 'manager' });
  // Returns the outcome together with the user as the page knows her and as the phone has stored
  // her, because a refusal must leave both untouched.
  const logIn = (code: string, password: string) =>
    page.evaluate(
      async (given) => {
        const { success, msg } = await core.VekApi.login(...given);
        return {
          success,
          msg,
          now: core.VekApi.getLoginUser().USERCODE,
          stored: core.VekApi.getJson(device.store.get('userinfo')).USERCODE,
        };
      },
      [code, password] as [string, string],
    );
  const stays = { success: false, now: 'manager', stored: 'manager' };
  const ownRecord = 'keloBrelService.service.user.QueryDepotClerksubService';

  expect(await logIn('clerk', 'wrong')).toMatchObject(stays);
  // The server has already given a session here, so `findRefusal` must put the former user back.
  // The record comes as a plain object, further down in an array: `askOwnRecord` takes both.
  phone.answer(ownRecord, () => ({ user_leave: '1' }));
  expect(await logIn('clerk', '123456')).toEqual({ ...stays, msg: '当前用户已离职不允许登录' });
  phone.answer(ownRecord, () => {
    // With no reason from the server, the message must come from `checkEmployment` itself.
    throw new Refusal('');
  });
  expect(await logIn('clerk', '123456')).toEqual({ ...stays, msg: '获取用户信息失败' });

  phone.answer(ownRecord, () => new Response(''));
  expect(await logIn('clerk', '123456')).toEqual({ ...stays, msg: '获取用户信息失败' });

  // The login log looks up its place from this position, so it must be set before the login that
  // succeeds.
  await phone.top.evaluate(() => window.phone!.simulated.position({ longitude: 121.4806, latitude: 31.2363 }));
  phone.answer(ownRecord, () => [{ user_leave: '0', user_sex: '2' }]);
  expect(await logIn('clerk', '123456')).toEqual({ success: true, msg: '', now: 'clerk', stored: 'clerk' });
  // Without an argument the password is looked up under the `_usercode` of the user just stored,
  // so this also shows that `keep` stored both under the same code.
  expect(await page.evaluate(() => core.VekApi.getPassword())).toBe('123456');
  expect(await page.evaluate(() => device.store.get('userinfo'))).not.toContain('123456');
  const { USERID, DEPARTID, USER_SEX } = await page.evaluate(() => core.userInfo!);
  // The record spells the field `user_sex` while `checkEmployment` reads `USER_SEX`; the value
  // must arrive all the same.
  expect(USER_SEX).toBe('2');
  // `keep` sends the log a second after the login, so the request has to be waited for.
  await expect
    .poll(() => phone.requests('com.kelo.web.service.mobilePhone.test.MobileUsersInsertService'))
    .toMatchObject([{ user_id: USERID, depot_id: DEPARTID, app_type: '0', device_model: '门店手机-浏览器模拟', city: '上海市' }]);

  // A reply without SESSIONKEY is a refusal even if it names no error; the clerk from the step
  // before stays logged in.
  phone.answer('login', () => ({}));
  expect(await logIn('manager', '123456')).toMatchObject({ success: false, now: 'clerk' });
});

test('the login log names no place when the phone finds none', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(async () => {
    device.location.position = async () => ({ ok: false, error: '定位已关闭' });
    await core.VekApi.loginLog();
  });
  const [log] = phone.requests('com.kelo.web.service.mobilePhone.test.MobileUsersInsertService');
  // Shows that the log itself was still sent, and that just the place was left out.
  expect(log).toHaveProperty('device_id');
  expect(log).not.toHaveProperty('city');
});

test('where accounts are bound, the first phone keeps the account', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { edition: 'vuq', user: null });
  const logIn = () => page.evaluate(async () => (await core.VekApi.login('clerk', '123456')).msg);
  const binding = 'keloBrelService.service.user.UpdateUserDeviceService';
  expect(await logIn()).toBe('');
  // `checkBinding` doesn't wait for the request that binds the phone, so the login may return
  // before it arrives.
  await expect.poll(() => phone.requests(binding)).toHaveLength(1);
  expect(await logIn()).toBe('');
  // The second login finds this phone's own id on the server and returns before it would bind
  // again.
  expect(phone.requests(binding)).toHaveLength(1);
  phone.answer('keloBrelService.service.user.QueryUserDeviceService', () => ({ deviceId: 'another', isBind: '1' }));
  expect(await logIn()).toBe('账号已绑定其他设备，不允许在当前设备登录');

  // If the server can't tell to which phone the account is bound, the login fails, even when the server gives no reason.
  phone.answer('keloBrelService.service.user.QueryUserDeviceService', () => {
    throw new Refusal('');
  });
  // The message may be empty here, so the test relies on `success` and on the clerk still being
  // the user.
  expect(await page.evaluate(() => core.VekApi.login('manager', '123456'))).toMatchObject({ success: false });
  expect(await page.evaluate(() => core.VekApi.getLoginUser().USERCODE)).toBe('clerk');
});

test('another store is chosen only for a day, also by whoever signs in without a restart', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // Her own store is 101 and she has chosen 102. Chosen today, 102 is kept if the server lists it
  // among her stores; chosen yesterday, `inTodaysStore` falls back to 101.
  for (const [_chosenOn, expected] of [
    [day(), '102'],
    [day(-1), '101'],
  ]) {
    const store = await page.evaluate(
      async (choice) => {
        const { VekApi } = core;
        // Stores the choice as a page would, without starting the app anew, so the next login has
        // to judge its date itself.
        VekApi.getLoginUser({ ...VekApi.getLoginUser(), _ownStore: '101', DEPARTID: '102', ...choice });
        return (await VekApi.login('clerk', '123456')).data.DEPARTID;
      },
      { _chosenOn },
    );
    expect(store).toBe(expected);
  }
});

test('only a verdict on the password keeps anybody from work, not a busy server', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // A question would keep `checkPass` waiting, so this resolves with 'let in' when none is asked.
  const check = () => page.evaluate(() => core.VekApi.checkPass('123456', () => 'let in').then(() => 'let in'));
  // None of these judges the password. The last one has a status too, but it speaks of the
  // session.
  for (const reply of [
    '',
    '{"success":false,"msg":"系统繁忙"}',
    '{"msg":"系统繁忙"}',
    '未找到业务配置文件！[BCG2]',
    '{"status":0,"msg":"mira Invalid Token"}',
  ]) {
    phone.answer('BCG2', () => new Response(reply));
    expect(await check(), reply).toBe('let in');
  }
  phone.answer('BCG2', () => new Response('{"status":0,"msg":"密码太弱"}'));
  // Not awaited, because the dialog stays open unanswered. The catch takes the rejection when the
  // page closes at the end.
  void check().catch(() => {});
  await expect(newestDialog(phone)).toContainText('密码太弱');
});

test('each verdict on a password has its own question', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const expiry = 'miraBillsArchivesService.archives.CheckPwdEffeAndFailReminDayService';
  // With `v1` 1 or 2 the text between the first two colons is shown, otherwise the whole message,
  // as with 'DB:忙'. The BCG2 row must come last: its answer stays in force, and a weak password
  // ends the check before the expiry is asked for.
  for (const [service, msg, v1, text, buttons] of [
    [expiry, '提示:已过期，请点击"立即修改"进行修改:x', '1', '已过期，请点击"立即修改"进行修改', ['切换账号', '立即修改']],
    [expiry, '即将过期', '2', '即将过期', ['知道了', '去修改']],
    [expiry, 'DB:忙', '', 'DB:忙', ['取消', '重试']],
    ['BCG2', '太弱', '', '太弱', ['切换账号', '确定']],
  ] as const) {
    phone.answer(service, () => {
      throw new Refusal(msg, { v1 });
    });
    const run = page.evaluate(() => core.VekApi.checkPass('123456'));
    const dialog = newestDialog(phone);
    await expect(dialog.getByText(text, { exact: true })).toBeVisible();
    await expect(dialog.getByRole('button')).toHaveText([...buttons]);
    // Closes the dialog without pressing a button. The check must end then too, or `run` would
    // never resolve.
    await page.evaluate(() => device.windows.frameNames().forEach((name) => device.windows.closeFrame(name)));
    await run;
  }
});

test('an expired password leads to the window that changes it, or to another account', async ({ phone }) => {
  phone.answer('miraBillsArchivesService.archives.CheckPwdEffeAndFailReminDayService', () => {
    // The text after the colon doesn't mention "立即修改", so the button reads 修改密码 instead.
    throw new Refusal('PWD:密码已过期', { v1: '1' });
  });
  const page = await phone.open('html/trial/hello');
  const dialog = newestDialog(phone);
  void page.evaluate(() => core.VekApi.checkPass('123456')).catch(() => {});
  await dialog.getByRole('button', { name: '切换账号' }).click();
  await expect.poll(() => phone.windows()).toContain('login');
  await page.evaluate(() => device.windows.close('login'));

  const changed = page.evaluate(() => core.VekApi.checkPass('123456'));
  await expect(dialog).toContainText('密码已过期');
  // This question must be answered, so the back key may not close it; otherwise the next click
  // would find no button.
  await phone.back();
  await dialog.getByRole('button', { name: '修改密码' }).click();
  await expect.poll(() => phone.windows()).toContain('edit_pass');
  // Plays the part of the password window: `changePassword` waits for this event, and its value
  // becomes the result of `checkPass`.
  await page.evaluate(() => core.VekApiUI.sendEvent('edit_pass_event', 1));
  expect(await changed).toBe(1);
});
