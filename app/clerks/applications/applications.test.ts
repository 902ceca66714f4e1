/*
 * Runs the application pages end to end on a test phone with a simulated back office: moving a
 * clerk by application or by invitation code, and registering a newcomer. Each test taps through
 * the pages as different users, then checks what was shown, which requests were sent and which
 * windows stayed open. The order inside a test matters, because later steps use what earlier ones
 * stored in the back office. Refused and lost answers are set up just before the tap that meets
 * them.
 */
import { expect, reply, tapAgain, test } from '../../../tools/testing';
import { chooseIn, openClerks, refusal, logIn, rowOf, tapOperation, userOf } from '../fixture';

const storeChange = 'mira-service-mobile/api/mobile/storechange/app';
const register = 'mira-service-mobile/api/mobile/register';

test('a manager applies to move a clerk, and the other store agrees', async ({ phone }) => {
  const apply = await phone.opened('html/user/store_apply', async () =>
    tapOperation(await openClerks(phone), '林静怡', '调店申请'),
  );
  // The first tap comes before a store is chosen and must end in the toast; the second, after the
  // choice, submits.
  await apply.getByText('提交申请').click();
  await phone.expectToast('请选择该用户调入的店铺');
  await chooseIn(phone, apply, '调入店铺', '杭州城西店');
  await apply.getByText('提交申请').click();
  await phone.expectToast('提交成功');

  // The clerk's own store can only read the application.
  const made = await phone.open('html/user/store_confirm', { user: 'manager', title: '调店申请记录', params: { type: 0 } });
  const detail = await phone.opened('html/user/store_apply_detail', () => made.getByText('林静怡').click());
  // `[^]*` also matches line breaks, so the two facts may stand apart. No remark was entered,
  // hence 无.
  await expect(detail.locator('.card')).toContainText(/杭州城西店 \(HZ02\)[^]*申请备注无/);
  // `outcomeOf` gives 拒绝 for every state but '1', so an undecided application must be shown
  // without its tag.
  await expect(detail.locator('.card')).not.toContainText('拒绝');
  await phone.back();

  // The receiving store opens the same list with `type` 1, which leads to a page with a decision
  // instead of the read-only detail.
  const asked = await phone.open('html/user/store_confirm', { user: 'HZ0200', title: '调店申请确认', params: { type: 1 } });
  const decision = await phone.opened('html/user/store_apply_confirm', () => asked.getByText('林静怡').click());
  await decision.getByText('同意').click();
  await reply(phone, '您将同意该用户的调店申请，确定吗？');
  await expect(asked.getByText('林静怡')).toHaveCount(0);
  // No remark was typed, so the property has to be absent from the request, not merely empty.
  expect(phone.requests(`${storeChange}/save/log`)[0]).not.toHaveProperty('autRemark');
  await asked.getByText('已确认').click();
  const decided = await phone.opened('html/user/store_apply_detail', () => asked.getByText('林静怡').click());
  await expect(decided.locator('.tag')).toHaveText('同意');
  await phone.back();

  await expect((await openClerks(phone, { user: 'HZ0200' })).getByText('林静怡')).toBeVisible();
  const former = await openClerks(phone);
  // A clerk who stayed is awaited first. Without her, the count of 0 below would already pass
  // while the list is still loading.
  await expect(former.getByText('沈佳慧')).toBeVisible();
  await expect(former.getByText('林静怡')).toHaveCount(0);
});

test('what is decided, or could not be read, offers no decision', async ({ phone }) => {
  // Two ids that find no application and one that finds a decided one.
  const cases = [
    ['store_apply_confirm', '0', '调店申请不存在'],
    ['user_register_check', '8402', '该申请已审核'],
    ['user_register_check', '0', '注册申请不存在'],
  ];
  for (const [address, applyId, shown] of cases) {
    const page = await phone.open(`html/user/${address}`, { user: 'manager', params: { applyId } });
    // The message must come before the check below, since `toBeHidden` also passes for an element
    // that isn't there yet.
    await expect(page.getByText(shown)).toBeVisible();
    await expect(page.locator('.decision')).toBeHidden();
  }
});

test('an invitation code moves a clerk, as it was scanned', async ({ phone }) => {
  const host = userOf(phone, 'HZ0200');
  const { code } = phone.backoffice.db.inviteCodes.find(({ userId }) => userId === host.id)!;
  const page = await phone.open('html/clerk/changeStore', { title: '导购换店' });
  // The colleague's user id is not her invitation code, so it must be refused even though it
  // belongs to a real user.
  await page.getByPlaceholder('邀请码').fill(` ${host.id} `);
  await page.getByText('确定').click();
  await phone.expectToast('不存在该邀请码');

  // Counted before the scan, so that the equal length afterwards proves that scanning only fills
  // the field and sends nothing.
  const asked = phone.backoffice.requests.length;
  await phone.showCode(code);
  await page.getByLabel('扫一扫').click();
  await expect(page.getByPlaceholder('邀请码')).toHaveValue(code);
  expect(phone.backoffice.requests).toHaveLength(asked);
  await tapAgain(page.getByText('确定'));
  await expect.poll(() => phone.windows()).toContain('login');
  expect(userOf(phone, 'clerk').storeId).toBe('102');
  expect(await phone.top.evaluate(() => window.phone!.store.get('userinfo'))).toBe('');
});

test('who is moved while she works is told, and goes on in the other store from the home page', async ({ phone }) => {
  await phone.start();
  const main = await phone.page('index');
  await expect(main.locator('#content .loading')).toHaveCount(0, { timeout: 15_000 });
  const open = () => core.VekApiUI.openWindow('base', 'change', { title: '导购换店', content: 'html/clerk/changeStore' });
  // Opened from within the home page, so that `index` lies beneath this window and is there to
  // return to at the end.
  const page = await phone.opened('html/clerk/changeStore', () => main.evaluate(open));
  const { code } = phone.backoffice.db.inviteCodes.find(({ userId }) => userId === userOf(phone, 'HZ0200').id)!;
  await page.getByPlaceholder('邀请码').fill(code);
  // A refused session in the first minute after the login would look like a login on another phone. So the clock is put
  // forward.
  await (
    await phone.page('start')
  ).evaluate(() => {
    // The real function is kept first. A replacement that called `Date.now` by name would call
    // itself without end.
    const { now } = Date;
    Date.now = () => now() + 60_000;
  });
  // Only the answer gets lost: the back office carries out the move, so the phone still holds a
  // login for the former store when the clerk submits again.
  phone.lose('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_ChangeClerkDepot', 'answer');
  await page.getByText('确定').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(page.getByText('确定'));
  await reply(phone, '上一次没有收到答复', '再次提交');
  await expect(phone.top.getByText('您的工作店铺已变更，请从首页重新开始')).toBeVisible();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  // The stored login must carry the new store, the same '102' that the clerk gets in the test
  // before.
  expect(await phone.top.evaluate(() => JSON.parse(window.phone!.store.get('userinfo')!).DEPARTID)).toBe('102');
});

test('tkw: a newcomer registers with an invitation code, is passed and logs in', async ({ phone }) => {
  const manager = { user: 'manager', edition: 'tkw' };
  const mine = await phone.open('html/user/settings', { ...manager, title: '我的' });
  const invitation = await phone.opened('html/user/invitation_code', () => mine.getByText('我的邀请码').click());
  await expect(invitation.getByAltText('二维码')).toBeVisible();
  // The code is read from the text beside the QR code, because the newcomer types it instead of
  // scanning.
  const code = await invitation.locator('.qr-text').innerText();
  await phone.back();

  // `user: null` opens the page without a login, as a newcomer has none.
  const entry = await phone.open('html/login/enter_code', { user: null, edition: 'tkw' });
  await entry.getByLabel('邀请码').fill(code);
  const form = await phone.opened('html/login/register', () => entry.getByText('下一步').click());
  await form.getByLabel('姓名').fill('欧阳晓东');
  await form.getByLabel('手机号码').fill('13300001111');
  const sms = await phone.opened('html/UI/sms_validation', () => form.getByText('提交申请').click());
  await expect(sms.getByText(/等待/)).toBeVisible();
  await sms.getByPlaceholder('输入验证码').fill('1234');
  await sms.getByText('确定').click();
  await reply(phone, '注册申请成功');

  const list = await phone.open('html/user/depot_user_check', { ...manager, title: '店铺用户审核' });
  const review = await phone.opened('html/user/user_register_check', () => list.getByText('欧阳晓东').click());
  await review.getByText('通过', { exact: true }).click();
  await phone.expectToast('请选择该用户的职位');
  // Passing needs at least one position, and the chooser itself refuses an empty choice. Both
  // refusals are met before the valid choice is made.
  await rowOf(review, '职位').click();
  await review.getByText('确定').click();
  await phone.expectToast('请至少选择一个职业');
  for (const words of ['店员', '收银员', '确定']) await review.getByText(words).click();
  await review.getByText('通过', { exact: true }).click();
  await reply(phone, '确定通过该用户的注册审核吗？');
  await expect(list.getByText('欧阳晓东')).toHaveCount(0);
  // `toMatchObject` compares the array's length too, so this also proves that the earlier tap
  // without a position sent no request. The two chosen positions arrive as one string joined by a
  // comma.
  expect(phone.requests(`${register}/depot/approve`)).toMatchObject([{ state: '1', rolesStr: '2002,2006', departmentId: '101' }]);

  await list.getByText('已审核').click();
  const detail = await phone.opened('html/user/user_apply_detail', () => list.getByText('欧阳晓东').click());
  await expect(detail.locator('.record')).toContainText(/性别男[^]*职位店员，收银员/);
  await phone.back();

  // Logging in before the reset shows that passing the registration created a working account,
  // apart from what the reset does.
  await logIn(phone, 'HZ0109', '123');
  const users = await phone.open('html/user/depot_user_list', { ...manager, title: '店铺用户' });
  const reset = await phone.opened('html/user/reset_pass', () => users.getByText('欧阳晓东（HZ0109）').click());
  // The outer spaces must be dropped and the inner one kept, which the login at the end confirms
  // by using the trimmed password.
  await reset.getByLabel('新密码').fill(' a-b 1 ');
  await reset.getByRole('button', { name: '重置密码' }).click();
  await phone.expectToast('重置成功');
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await logIn(phone, 'HZ0109', 'a-b 1');
});

test('a review that the server refuses keeps its remark; failing needs no position', async ({ phone }) => {
  // The refusal is thrown in place of the usual result, so the application stays undecided and can
  // be decided again below.
  phone.answer(`${register}/depot/approve`, refusal('稍后再试'));
  const review = await phone.open('html/user/user_register_check', {
    user: 'manager',
    title: '审核',
    params: { applyId: '8403' },
  });
  await review.getByPlaceholder('选填').fill('不认识');
  await tapAgain(review.getByText('不通过', { exact: true }));
  await reply(phone, '确定不通过该用户的注册审核吗？');
  await phone.expectToast('稍后再试');
  await expect(review.getByPlaceholder('选填')).toHaveValue('不认识');
  // No position was chosen, so `rolesStr` is empty. Unlike passing, failing must go through
  // without one.
  expect(phone.requests(`${register}/depot/approve`)).toMatchObject([{ state: '0', rolesStr: '', remark: '不认识' }]);

  phone.lose(`${register}/depot/approve`, 'answer');
  await tapAgain(review.getByText('不通过', { exact: true }));
  await reply(phone, '确定不通过该用户的注册审核吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  // The decision was stored although its answer got lost. The page therefore has to show the
  // application as decided and withdraw the buttons, so that it isn't decided twice.
  await expect(review.getByText('该申请已审核')).toBeVisible();
  await expect(review.locator('.decision')).toBeHidden();
});
