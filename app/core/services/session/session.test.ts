import { expect, test } from '../../../../tools/testing';

test('whoever has to log in gets the login window, and pages follow a login elsewhere', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const login = async (call: () => boolean) => {
    expect(await page.evaluate(call)).toBe(false);
    const { title, relog } = await (await phone.page('html/login/index')).evaluate(() => device.page.params);
    await page.evaluate(() => device.windows.close('login'));
    return [title, relog];
  };
  expect(await page.evaluate(() => core.checkLogin())).toBe(true);
  expect(await login(() => core.checkLogin(true))).toEqual(['切换账号', true]);
  expect(await login(() => core.checkLogin(true, null, true))).toEqual(['登录', false]);

  const manager = phone.backoffice.signIn('manager');
  const told = await page.evaluate(async (user) => {
    const names: string[] = [];
    core.definePage({ onUserlog: ({ USERNAME }: any) => names.push(USERNAME, core.userInfo!.USERNAME!) });
    core.onLoginListener();
    core.onLoginListener();
    device.store.set('userinfo', JSON.stringify(user));
    core.VekApiUI.sendEvent('onLogin', user);
    await new Promise((resolve) => setTimeout(resolve, 50));
    return names;
  }, manager);
  expect(told).toEqual([manager.USERNAME, manager.USERNAME]);
});

test('a new password is told what it misses', async ({ phone }) => {
  const rules = { 1088: '2', 1098: '' } as Record<string, string>;
  phone.answer('miraBillsService.archives.QuerySysParameterService', ({ text }) => rules[text('param_code')]);
  const strengths = async (strength: string, length: string, texts: string[]) => {
    Object.assign(rules, { 1088: strength, 1098: length });
    const page = await phone.open('html/trial/hello');
    return page.evaluate(
      (all) => Promise.all(all.map((text) => core.Brel.password.checkInputPass(text).then(({ success, msg }) => success || msg))),
      texts,
    );
  };
  const kinds = '必须包含数字、大写字母、小写字母及特殊字符';
  expect(await strengths('2', '', ['', 'abcdef', 'abcDEF1234'])).toEqual([
    true,
    `密码为纯小写字母，不满足长度10位或强度（${kinds}中的至少三种）`,
    true,
  ]);
  expect(await strengths('1', '8', ['abcd1234', '12345a'])).toEqual([
    true,
    `密码由数字和小写字母组成，不满足长度8位或强度（${kinds}中的至少两种）`,
  ]);
  expect(await strengths('3', '4', ['aB1', 'aB1-'])).toEqual([
    `密码由数字、大写字母和小写字母组成，不满足长度4位或强度（${kinds}）`,
    true,
  ]);
  expect(await strengths('0', '4', ['a'])).toEqual([true]);
});
