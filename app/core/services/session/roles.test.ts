import { expect, test } from '../../../../tools/testing';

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

test('a store manager doesn’t count as a clerk while her roles can’t be read', async ({ phone }) => {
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
