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

test('roles are kept until the next login, and tell who manages a store', async ({ phone }) => {
  const service = 'keloBrelService.service.menu.PeopleRoleQueryService';
  const clerk = await phone.open('html/trial/hello');
  const ask = () => core.checkStoreManager();
  expect(await clerk.evaluate(ask)).toBe(false);
  const manager = await phone.open('html/trial/hello', { user: 'manager' });
  expect([await manager.evaluate(ask), await manager.evaluate(ask)]).toEqual([true, true]);
  expect(phone.requests(service)).toHaveLength(2);
  phone.answer(service, () => []);
  expect(await manager.evaluate(() => core.getUserRoles('nobody'))).toBe(false);
  await expect(manager.locator('[data-type="zy_toast_loading"]')).toBeHidden();
  expect(await manager.evaluate(() => core.getUserRoles())).toHaveLength(1);
});

test('who manages a store is no clerk while nobody can tell', async ({ phone }) => {
  const service = 'keloBrelService.service.menu.PeopleRoleQueryService';
  const page = await phone.open('html/trial/hello', { user: 'manager' });
  const ask = () =>
    page.evaluate(async () => {
      const asked = await core.byRole(async (isManager) => ({ success: true, msg: '', data: isManager }));
      return [asked.success && asked.data, await core.mayManage()];
    });
  const allow = phone.refuse(service);
  expect(await ask()).toEqual([false, undefined]);
  await phone.expectToast('没有读到您的职位，部分操作暂时不显示');
  allow();
  expect(await ask()).toEqual([true, true]);
  // Roles are kept once they have been read. In a new session they are used until the new ones can be read.
  phone.refuse(service);
  expect(await ask()).toEqual([true, true]);
  const logIn = (code: string) => page.evaluate((name) => core.VekApi.login(name, '123456'), code);
  expect(await logIn('manager')).toMatchObject({ success: true });
  expect(await ask()).toEqual([true, true]);
  await logIn('clerk');
  expect(await ask()).toEqual([false, undefined]);
  // The page shows the reason only once.
  expect(await phone.toasts()).toEqual([]);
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
