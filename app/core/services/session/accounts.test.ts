import { expect, test } from '../../../../tools/testing';

test('a user is found by his number and proves it with a code, under the account for registration', async ({ phone }) => {
  const { id, mobile } = phone.backoffice.db.users.find(({ code }) => code === 'clerk')!;
  const page = await phone.open('html/trial/hello', { user: null });
  const seen = await page.evaluate(async (number) => {
    const { VekApi } = core;
    const { user, smscode } = VekApi;
    const seen: unknown[] = [];
    VekApi._loginUser_ = (await VekApi.getRootUser()) || undefined;
    for (const asked of ['19900000000', number]) await user.checkMobile(asked, (isFound) => seen.push(isFound));
    await smscode.get(number, () => seen.push('sent'));
    for (const code of ['0000', '1234']) await smscode.check(number, code, () => seen.push(code));
    return [...seen, String(await user.getUserIdByMobile(number))];
  }, mobile);
  expect(seen).toEqual([false, true, 'sent', '1234', id]);
  await expect(phone.top.getByText('验证短信验证码失败：验证码不正确')).toBeVisible();

  // The first account isn't allowed to read this user's record.
  const own = await phone.open('html/trial/hello');
  expect(await own.evaluate((userId) => core.VekApi.user.getInfoByUserId(userId), id)).toMatchObject({ user_id: id });
});

test('only pages of the writable copy are reported, without their query', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { params: { menu_id: 'C1', title: '导购' } });
  await page.evaluate(() =>
    Promise.all(
      ['widget://html/a.html', 'https://shop/b', 'fs://widget/html/clerk/list.html?id=1'].map((address) =>
        core.VekApi.appMonitor(address),
      ),
    ),
  );
  expect(phone.requests('com.kelo.web.service.appControl.AppControlInsertService')).toMatchObject([
    { html_name: 'clerk/list.html', menu_id: 'C1', function_name: '导购', user_name: '林静怡', app_type: '0' },
  ]);
});

test('the link to follow a clerk comes from the store’s member shop, which never sees the session', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const { USERID, DEPARTID } = await page.evaluate(() => core.userInfo!);
  const [request, link] = await Promise.all([
    phone.top.waitForRequest(/qr\.php/),
    page.evaluate(() => core.VekApi.getUserQrcode()),
  ]);
  expect(request.url()).toMatch(new RegExp(`/shop/api/qr.php\\?appid=gh_\\w+&depot_id=${DEPARTID}&clerk_id=${USERID}$`));
  expect(request.headers()).not.toHaveProperty('sessionkey');
  expect(link?.Url).toMatch(/^http/);

  phone.answer('keloBrelService.service.wechatshop.QueryDepotVipUrlService', () => []);
  expect(await page.evaluate(() => core.VekApi.getUserQrcode())).toBeUndefined();
  await expect(phone.top.getByText('当前店铺尚未配置店铺分组')).toBeVisible();
});

test('a scanned code gives its style, or comes back as it is', async ({ phone }) => {
  const replies: Record<string, object> = { a: { STYLE_ID: 'style', STYCOLVER_ID: 'colour' }, b: { STYCOLVER_ID: 'colour' } };
  phone.answer('keloBrelService.service.clothing.ClothingIdQueryProductInfoService', ({ text }) => replies[text('clothing_id')]);
  const page = await phone.open('html/trial/hello');
  expect(
    await page.evaluate(() => Promise.all(['a', 'b', 'c'].map((code) => core.VekApi.style.getInfoByClothingID(code)))),
  ).toEqual(['style', 'colour', 'c']);
});
