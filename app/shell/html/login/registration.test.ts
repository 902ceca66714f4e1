/*
 * Walks through both ways to get an account, from the link or the invitation code to the server's
 * records. The first test registers a distributor, loses a request on the way and signs in with
 * the new account. The second enters by an invitation and ends with an application that waits for
 * approval. Both compare the screen with the data in phone.backoffice.
 */
import { expect, reply, tapAgain, test, typeIn } from '../../../../tools/testing';

test('a distributor registers and signs in', async ({ phone }) => {
  const login = await phone.open('html/login/index', { user: null, edition: 'kqf' });
  const page = await phone.opened('html/login/register', () => login.getByText('注册新账号').click());
  // Waits until the shift has arrived, since the form can't be submitted without one.
  await expect(page.locator('#shift_id')).toHaveText('早班');
  // The password contains %20, a plus sign and a Chinese character, which careless encoding would
  // change. The login at the end proves that it arrived intact.
  const fields = { 昵称: '韦小宝', 手机号: '13300001111', 密码: 'Nan%20宁+1', 确认密码: 'Nan%20宁+1' };
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(text);
  await page.getByText('注册', { exact: true }).click();
  await expect(phone.top.getByText('所在地区不能为空')).toBeVisible();

  // The failed submission opens this page by itself, so there is no tap on the region first.
  const regions = await phone.page('html/UI/region_pop');
  for (const name of ['广西壮族自治区', '北海市', '合浦县']) await regions.getByText(name).click();
  await regions.getByText('确定').click();
  await expect(page.locator('#region')).toHaveText('广西壮族自治区北海市合浦县');

  // A city may have no districts.
  const list = [{ name: '广东省', sub: [{ name: '东莞市', sub: [] }] }];
  // Replaces the file of regions, so that the next choice offers a city with an empty list of
  // districts.
  await phone.top.route('**/site_data_address.js*', (route) =>
    route.fulfill({
      contentType: 'text/javascript; charset=utf-8',
      body: `window.arrCity = ${JSON.stringify(list)}`,
    }),
  );
  await page.locator('#region').click();
  const again = await phone.page('html/UI/region_pop', [regions]);
  await expect(again.getByText('东莞市')).toBeVisible();
  await again.getByText('确定').click();
  await expect(page.locator('#region')).toHaveText('广东省东莞市');

  // Bank cards, as the page for bank cards sends them.
  const cards = ['6222', '6225', '6222'].map((account_number) => ({
    id: '',
    trade_channel: '工商银行',
    account_number,
    trade_type: '0',
  }));
  await page.evaluate(
    (all) => all.forEach((card) => core.VekApiUI.sendEvent('onInputBank', card, 'index_register', 'content')),
    cards,
  );
  // Deletes the third card, 6222. The first has the same number and goes too, which leaves
  // cards[1], 6225.
  await page.getByText('删除').nth(2).click();
  // The request never arrives, but the page can't tell this from a lost answer. It therefore asks
  // before it sends the same data again.
  phone.lose('MiraBrelService.drp.user.RegisterDrpUserService', 'request');
  await page.getByText('注册', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(page.getByText('注册', { exact: true }));
  await reply(phone, '仍要再提交一次吗', '再次提交');
  await expect(phone.top.getByText('注册成功')).toBeVisible();
  // Nobody touched the sex, so "2" is the form's default. The empty district must be accepted and
  // must not keep the value of the first choice.
  expect(phone.backoffice.db.users.at(-1)).toMatchObject({
    name: '韦小宝',
    province: '广东省',
    city: '东莞市',
    district: '',
    sex: '2',
    shiftId: '1',
  });
  expect(JSON.parse(phone.requests('MiraBrelService.drp.user.RegisterDrpUserService')[0].tradeInfo)).toEqual([cards[1]]);

  // The mobile number serves as the account here.
  await login.getByLabel('账号', { exact: true }).fill(fields.手机号);
  await login.getByLabel('密码', { exact: true }).fill(fields.密码);
  await login.getByRole('button', { name: '登录', exact: true }).click();
  await expect(phone.top.getByText('登录成功')).toBeVisible();
});

test('a new colleague applies with an invitation code', async ({ phone }) => {
  const { db } = phone.backoffice;
  const host = db.users.find(({ code }) => code === 'manager')!;
  // The application must end up in the store of the code's owner, who also gets the notification.
  const inviteCode = db.inviteCodes.find(({ userId }) => userId === host.id)!.code;
  // Counted beforehand, so that the slice below holds only what this test adds.
  const earlier = db.applications.length;
  const enter = await phone.open('html/login/enter_code', { user: null, edition: 'tkw' });
  await typeIn(enter.getByLabel('邀请码'), '0');
  await expect(phone.top.getByText('不存在该邀请码')).toBeVisible();
  // The code must be in view before the tap that starts the scan.
  await phone.showCode(inviteCode);
  await enter.getByText('扫一扫').click();

  const page = await phone.page('html/login/register');
  await expect(page.locator('#userType')).toHaveText('店铺用户');
  await page.getByLabel('姓名').fill('欧阳晓晓');
  await page.getByLabel('手机号码').fill('13300001111');
  await page.getByText('女', { exact: true }).click();
  await page.getByText('提交申请').click();
  const check = await phone.page('html/UI/sms_validation');
  // The wait appears without a tap on this page, because the code is requested when it opens.
  // After this line smsCodes holds the code.
  await expect(check.getByText(/等待/)).toBeVisible();
  await check.getByPlaceholder('输入验证码').fill(db.smsCodes.get('13300001111')!);
  await check.getByText('确定').click();
  await reply(phone, '注册申请成功，请耐心等待审核结果');
  expect(db.applications.slice(earlier)).toMatchObject([
    { name: '欧阳晓晓', mobile: '13300001111', sex: '2', storeId: host.storeId },
  ]);
  expect(db.notifications.at(-1)).toMatchObject({ userId: host.id, kind: '10011', refId: db.applications.at(-1)!.id });
});
