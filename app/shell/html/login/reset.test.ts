/*
 * Follows a forgotten password through both steps of the page: first the mobile number and its
 * code, then the new password. Requests and answers are lost or delayed on purpose, to check what
 * the page says when it can't know the outcome. Codes are read from, or put into, the server's
 * data, as no real message is sent. Where a reset succeeds, a login proves it.
 */
import { expect, tapAgain, test } from '../../../../tools/testing';

test('a forgotten password is replaced by whoever holds the phone of the account', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id, mobile } = db.users.find(({ code }) => code === 'clerk')!;
  db.parameters.find(({ code }) => code === '1088')!.value = '1';
  const page = await phone.open('html/login/forget_pass', { user: null });
  const goOn = () => tapAgain(page.getByText('下一步'));

  // Has eleven digits, but no mobile number starts with 12.
  await page.getByLabel('手机号码').fill('12000000000');
  await goOn();
  await expect(phone.top.getByText('无效的手机号码')).toBeVisible();

  await page.getByLabel('手机号码').fill(mobile);
  // Here the answer is lost, not the request, so the server may already have made a code. A second
  // tap must still work.
  phone.lose('BCHZ', 'answer');
  await page.getByText('获取验证码').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(page.getByText('获取验证码'));
  // The button counts down and can't be tapped meanwhile.
  await expect(page.getByText(/等待\(\d+\)/)).toBeDisabled();
  await page.getByLabel('验证码').fill('0000');
  await goOn();
  await expect(phone.top.getByText('验证短信验证码失败：验证码不正确')).toBeVisible();
  // Read only now, because two requests were made and the code of the last one counts.
  await page.getByLabel('验证码').fill(db.smsCodes.get(mobile)!);
  await goOn();

  // The warning is only a hint about lower-case letters and disappears as soon as other characters
  // join them.
  await page.getByLabel('新密码').fill('abcdef');
  await expect(page.getByText('密码为纯小写字母')).toBeVisible();
  // Holds %20, a plus sign, a Chinese character and a space, all of which must survive the
  // transport.
  const password = 'Ab%20+密 1';
  await page.getByLabel('新密码').fill(password);
  await expect(page.getByText('密码为纯小写字母')).toBeHidden();
  await page.getByLabel('确认密码').fill(password);
  await page.getByText('确定').click();
  await expect(phone.top.getByText('重置密码成功')).toBeVisible();

  // With the guest account nobody can reset a password without a code, or with a used one.
  const reset = (proof: object) =>
    page.evaluate((params) => (window as any).core.VekApi.invoke('ResetPassword', params), {
      user_id: id,
      password: 'x',
      mobile_number: '',
      mobile_chkcode: '',
      ...proof,
    });
  expect(await reset({})).toMatchObject({ success: false });
  // This code has already served for the reset above, so it must not work a second time.
  expect(await reset({ mobile_number: mobile, mobile_chkcode: '1234' })).toMatchObject({ success: false });

  // Signing in proves that the new password was saved and that the two refused resets to "x"
  // changed nothing.
  const login = await phone.open('html/login/index', { user: null });
  await login.getByLabel('账号', { exact: true }).fill('clerk');
  await login.getByLabel('密码', { exact: true }).fill(password);
  await login.getByRole('button', { name: '登录', exact: true }).click();
  await expect(phone.top.getByText('登录成功')).toBeVisible();
});

test('a reset without an answer sends the person to try the new password', async ({ phone }) => {
  const { mobile } = phone.backoffice.db.users[0];
  // The code is put straight into the server's data, so the test needn't ask for one.
  phone.backoffice.db.smsCodes.set(mobile, '1234');
  // Holds the answer back until lose() is called, then replaces it with an empty 502.
  const lose = phone.hold('ResetPassword', undefined, () => new Response('', { status: 502 }));
  const page = await phone.open('html/login/forget_pass', { user: null, title: '忘记密码' });
  await page.getByLabel('手机号码').fill(mobile);
  await page.getByLabel('验证码').fill('1234');
  await page.getByText('下一步').click();
  for (const field of ['新密码', '确认密码']) await page.getByLabel(field).fill('Ab20+1');
  await page.getByText('确定').click();
  // Waits until the request is under way; going back earlier would only lead to the first step.
  await expect.poll(() => phone.requests('ResetPassword')).toHaveLength(1);
  // While the answer is pending, back must show a message and leave the page open.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  lose();
  await expect(page.getByText('没有收到答复，密码可能已经修改，请先用新密码登录试试')).toBeVisible();
  // The form has a button with the same name, so the last one is taken, which belongs to the
  // message.
  await page.getByRole('button', { name: '确定' }).last().click();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('back leads from the new password to the code, and from there to the login', async ({ phone }) => {
  const { mobile } = phone.backoffice.db.users[0];
  phone.backoffice.db.smsCodes.set(mobile, '1234');
  const page = await phone.open('html/login/forget_pass', { user: null, title: '忘记密码' });
  await page.getByLabel('手机号码').fill(mobile);
  await page.getByLabel('验证码').fill('1234');
  await page.getByText('下一步').click();
  await expect(page.getByLabel('新密码')).toBeVisible();
  await phone.back();
  // The first back returns to the first step with its input intact, and only the second closes the
  // window.
  await expect(page.getByLabel('手机号码')).toHaveValue(mobile);
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a stranger’s number gets no code, and without a network the page says so and closes', async ({ phone }) => {
  const page = await phone.open('html/login/forget_pass', { user: null });
  await page.getByLabel('手机号码').fill('13000000000');
  await page.getByText('获取验证码').click();
  await expect(phone.top.getByText('该手机号码不存在或禁用了网络!')).toBeVisible();
  // The refusal must come before a code is made, not just before it is shown.
  expect(phone.backoffice.db.smsCodes.size).toBe(0);

  // The network goes before the page opens, so its very first request fails.
  await phone.network('lost');
  const offline = await phone.open('html/login/forget_pass', { user: null });
  await expect(offline.getByText('获取系统配置的重置密码操作账号信息失败或禁用了网络!')).toBeVisible();
  await offline.getByRole('button', { name: '确定' }).last().click();
  await expect.poll(() => phone.windows()).toEqual([]);
});
