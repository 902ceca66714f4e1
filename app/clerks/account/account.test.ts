/*
 * Tests the pages of a user's own account: password, mobile number, settings, photo, gold, QR code
 * and message types. A test prepares the back office or makes a service fail, works through the
 * page, and then checks what the user sees against what the server and the phone have stored. Many
 * cases deal with failed or lost answers, where the page must not claim more than it knows.
 * Several tests loop over users or editions, since these decide what is offered.
 */
import { day } from '../../../backoffice/server/days';
import { expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import { refusal, logIn, userOf } from '../fixture';
import type { Frame } from '@playwright/test';

const dateUpdate = 'miraBillsArchivesService.archives.UpdatePasswordEffectDateService';
const switchType = 'MiraBrelService.Common.InsertOrDeleteUserTaskMenuService';
/**
 * Handed to `evaluate`, which runs it inside the page. Variables of this file do not exist there,
 * so the key has to be written out in full.
 */
const kept = () => window.phone!.secrets.get('password:clerk');

/**
 * Fills the inputs by position: old password, new password, repetition. With fewer values the
 * remaining inputs stay as they are.
 */
async function savePassword(page: Frame, ...typed: string[]): Promise<void> {
  for (const [at, password] of typed.entries()) await page.locator('input').nth(at).fill(password);
  await tapAgain(page.getByText('保存', { exact: true }));
}

test('a user with an expired password is held until she changes it', async ({ phone }) => {
  userOf(phone, 'clerk').passwordSetOn = day(-200);
  await phone.start();
  await reply(phone, '您的密码已过期，请修改密码', '修改密码');
  const page = await phone.page('html/user/edit_pass');
  await expect(page.getByText('切换账号')).toBeVisible();
  await phone.back();
  await phone.expectToast('请修改密码');

  // The order matters, because the attempts share one page: the failures leave it open, and the
  // success closes it and so has to come last. The last password holds a space, `%20` and `+`,
  // which would change if it were encoded or decoded once too often.
  const attempts = [
    ['', '', '', '请先输入原密码'],
    ['123456', '123456', '', '新密码不能与原密码相同'],
    ['123456', 'a', 'b', '两次密码不一致，请重新输入'],
    ['654321', 'a', 'a', '原密码不正确'],
    ['123456', '新 p%20+1', '新 p%20+1', '修改密码成功'],
  ];
  for (const [old, fresh, repeated, answer] of attempts) {
    // Shows that the failed attempt before this one has not let the user out.
    expect(await phone.windows()).toContain('edit_pass');
    await savePassword(page, old, fresh, repeated);
    await phone.expectToast(answer);
  }
  await expect.poll(() => phone.windows()).not.toContain('edit_pass');
  expect(await phone.top.evaluate(kept)).toBe('新 p%20+1');
  // Proves that the server took the same characters that the phone has kept.
  await logIn(phone, 'clerk', '新 p%20+1');
});

test('a changed password counts although its date was not updated, and only that is tried again', async ({ phone }) => {
  phone.backoffice.db.parameters.find(({ code }) => code === '1088')!.value = '1';
  // Refuses only the first update of the date, so the retry below gets through.
  phone.refuse(dateUpdate, '系统繁忙', 1);
  const page = await phone.open('html/user/edit_pass', { title: '修改密码' });
  await savePassword(page, '123456', '7654321', '7654321');
  await expect(page.locator('.pass-hint').first()).toContainText('密码为纯数字，不满足长度6位');
  await expect(page.getByText('密码已修改，但更新密码生效日期失败：系统繁忙')).toBeVisible();
  // Checked before the retry: the password itself is already valid, so the phone must keep it even
  // though the date is still missing.
  expect(await phone.top.evaluate(kept)).toBe('7654321');
  await tapAgain(page.getByText('重试', { exact: true }));
  await phone.expectToast('修改密码成功');
  // One request for the password and two for the date show that the retry repeats only the step
  // that failed.
  expect(phone.requests('SavePassword')).toHaveLength(1);
  expect(phone.requests(dateUpdate)).toHaveLength(2);
});

test('a password whose answer got lost is not told as changed, and goes out again only after a question', async ({ phone }) => {
  // The server carries out the change and only its answer is lost, so the page cannot know the
  // outcome.
  phone.lose('SavePassword', 'answer');
  const page = await phone.open('html/user/edit_pass', { title: '修改密码' });
  await savePassword(page, '123456', 'abc_123', 'abc_123');
  await expect(page.getByText('密码可能已经修改，请先用新密码登录试试')).toBeVisible();
  await page.getByText('确定', { exact: true }).click();
  await tapAgain(page.getByText('保存', { exact: true }));
  await reply(phone, '上一次没有收到答复', '再次提交');
  // The repeat still sends the old password 123456. Its refusal shows that the first request had
  // worked, as does the login with the new one.
  await phone.expectToast('原密码不正确');
  await logIn(phone, 'clerk', 'abc_123');
});

test('a manager who resets her own password starts with it next time, and keeps nobody else’s', async ({ phone }) => {
  const users = await phone.open('html/user/depot_user_list', { user: 'manager', title: '店铺用户' });
  // The manager comes first, so the clerk's reset that follows would show up if it overwrote or
  // added a kept password.
  for (const code of ['manager', 'clerk']) {
    const page = await phone.opened('html/user/reset_pass', () => users.getByText(`（${code}）`).click());
    await page.getByLabel('新密码').fill(`new_${code}`);
    await page.getByRole('button', { name: '重置密码' }).click();
    // Waits until the reset window has closed, since the next round opens it again from the list.
    await expect.poll(() => phone.windows()).toEqual(['test']);
  }
  expect(await phone.top.evaluate(() => window.phone!.secrets.get('password:manager'))).toBe('new_manager');
  // `rememberPassword` compares the user who was reset with the one logged in, so the clerk's new
  // password never reaches the manager's phone.
  expect(await phone.top.evaluate(kept)).toBeFalsy();
});

test('a new mobile number gets its code, and saving says that nothing changes', async ({ phone }) => {
  const page = await phone.open('html/user/change_mobile');
  await page.getByText('获取验证码').click();
  await phone.expectToast('请先输入正确的手机号码');
  // The spaces around the number must be gone when it is sent: the code is looked up below under
  // the bare digits.
  await page.getByLabel('新手机号').fill(' 13300001111 ');
  await page.getByText('获取验证码').click();
  // Accepts 60 down to 50, so a slow run may lose some seconds of the countdown without failing.
  await expect(page.getByText(/等待\((60|5\d)\)/)).toBeVisible();
  expect(phone.backoffice.db.smsCodes.has('13300001111')).toBe(true);
  await page.getByText('保存').click();
  // The page has to say plainly that the number stays the same, although a code was sent.
  await phone.expectToast('暂不支持在此更换手机号，号码未更改，请联系管理员');
});

test('the settings offer each user her own options', async ({ phone }) => {
  const all = ['消息设置', '导购换店'];
  const cases = [
    ['clerk', 'base', all],
    ['manager', 'base', [...all, '重置店铺用户密码', '上传店铺坐标']],
    ['supervisor', 'base', [...all, '上传办事处坐标']],
    ['manager', 'ruvo', [...all, '重置店铺用户密码']],
  ] as const;
  for (const [user, edition, options] of cases) {
    const page = await phone.open('html/settings', { user, edition });
    // A list in `toHaveText` demands the same number and order of rows, so an option too many
    // fails as well. Rows that `offerOption` hides are left out by `:visible`.
    await expect(page.locator('[option]:visible')).toHaveText(options);
  }
});

test('the update check tells "newest" only when it was answered; logging out forgets the user', async ({ phone }) => {
  const page = await phone.open('html/settings', { edition: 'vuq', title: '设置' });
  await expect(page.locator('.new-version')).toHaveText('已最新（6.2.0）');
  await page.getByText('检查更新').click();
  await phone.expectToast('当前已是最新版本');
  // Without a network the check has no answer, and must then report a failure instead of repeating
  // that the version is the newest.
  await phone.network('lost');
  await tapAgain(page.getByText('检查更新', { exact: true }));
  await phone.expectToast('检查更新失败，请稍后重试');

  await phone.network('good');
  await page.getByText('注销登录').click();
  await reply(phone, '确定注销登录并退出程序?');
  await phone.expectToast('注销成功');
  // Between the logout and the end of the app, a tap opens no page.
  await page.getByText('消息设置').click({ force: true });
  // Allows for no window at all, because the app may already have closed.
  expect((await phone.windows()).length).toBeLessThan(2);
  expect(await phone.top.evaluate(() => window.phone!.store.get('userinfo'))).toBe('');
});

test('tkw: my page shows the card, changes the photo and opens the code', async ({ phone }) => {
  const { grades } = userOf(phone, 'clerk');
  const page = await phone.open('html/user/settings', { edition: 'tkw', title: '个人信息' });
  // The store's code appears twice, since `showStore` writes it behind the name and also into a
  // field of its own. The level is that of the last grade reached, so a clerk with three grades is
  // expected to show LV3.
  await expect(page.locator('.me')).toContainText(
    new RegExp(`林静怡店员\\s*杭州湖滨路店\\(HZ01\\)\\s*${grades.at(-1)!.name}LV${grades.length}HZ01`),
  );
  await expect(page.getByText('我的邀请码')).toBeHidden();

  await page.getByLabel('更换头像').click();
  await phone.opened('html/UI/imageClip', () => pickPhoto(phone));
  await phone.top.getByText('完成').click();
  await phone.expectToast('头像更改成功');
  // The address must be that of the uploaded file, not of the picture on the phone.
  await expect(page.locator('.user-img')).toHaveAttribute('src', /User\/u\d+/);

  const code = await phone.opened('html/user/user_vip_code', () => page.getByLabel('我的二维码').click());
  await expect(code.getByAltText('二维码')).toBeVisible();
  expect(phone.requests('MiraBrelService.PlatformService')).toMatchObject([{ code: 'dg@clerk' }]);
});

test('gold that could not be read is not shown as 0', async ({ phone }) => {
  // A refused request leaves the dash and the retry link. The department is still shown, because
  // it comes from the user's role and not from this service.
  phone.answer('MiraBrelService.user_extend.QueryUserExtendService', refusal('繁忙'));
  const page = await phone.open('html/user/settings', { user: 'office' });
  await expect(page.locator('.user-reward-val')).toHaveText('-');
  await expect(page.locator('.depot-name')).toHaveText('零售运营部');
  // Replaces the refusal for the same service. The amount 12.345 is then shown with two decimals
  // as 12.35.
  phone.answer('MiraBrelService.user_extend.QueryUserExtendService', () => ({ userExtend: { REWARD_SUM: 12.345 } }));
  await page.getByText('点击重试').click();
  await expect(page.locator('.user-reward-val')).toHaveText('12.35');
});

// The editions get their picture in different ways: one shows a local picture, the other an
// address on the server that carries the link to encode.
for (const [edition, source] of [
  ['base', /^blob:|picture/],
  ['ruvo', /BarCodes\/Qrcode\?code=https/],
] as const) {
  test(`${edition}: the own code is shown and saved to the album`, async ({ phone }) => {
    const profile = await phone.open('html/user/index', { edition, title: '个人资料' });
    const page = await phone.opened('html/user/user_vip_code', () => profile.getByText('我的二维码').click());
    await expect(page.getByAltText('二维码')).toHaveAttribute('src', source);
    // The save button belongs to the window's header, and is therefore looked up in `base` instead
    // of in the page with the code.
    await (await phone.page('base')).locator('[val="save"]').click();
    await phone.expectToast('二维码图片已经保存到系统相册');
  });
}

test('without a link and a shop there is no code', async ({ phone }) => {
  phone.backoffice.db.parameters.find(({ code }) => code === '1070')!.value = '';
  const page = await phone.open('html/user/user_vip_code');
  await expect(page.getByText('请先配置分享地址(系统参数1070)')).toBeVisible();
  await expect(page.locator('.invitation')).not.toContainText('专属客服');

  // Changes the settings inside the running page and waits for `ready`, so the invitation is
  // checked only after the new channel has taken effect.
  await page.evaluate(() => {
    Object.assign(core.VekApi, { customSettings: { channel: 'belvo' } });
    return core.registry.ready();
  });
  await expect(page.locator('.invitation')).toHaveText('扫一扫，请让我成为您的专属客服');
});

// A value that yields no readable password, such as "0", is shown as twenty asterisks, so the card
// never prints the stored value itself.
test('the card for a new clerk tells only the first password', async ({ phone }) => {
  for (const [USER_PASSWORD, shown] of [
    ['202CB962AC59075B964B07152D234B70', '密码:123'],
    ['0', `密码:${'*'.repeat(20)}`],
    ['', '密码:'],
  ]) {
    const page = await phone.open('html/clerk/share', { params: { clerk: { USER_PASSWORD } } });
    await expect(page.locator('.fact').last()).toHaveText(shown);
  }
});

test('a message type is switched off, and stays as it was when that fails', async ({ phone }) => {
  const page = await phone.open('html/user/msg_menu_setting', { title: '消息设置' });
  await expect(page.locator('.list-title')).toHaveText(['会员', '成长', '巡店', '其他']);
  // The handler only sets the page's title, which gives the test something to watch from outside.
  // It has to be registered before the click that raises the event.
  await page.evaluate(() => void core.VekApiUI.oneEvent('onMsgMenuStateChange', () => (document.title = 'told')));
  const learning = page.getByRole('switch', { name: '学习任务' });
  await learning.click();
  await expect(learning).not.toBeChecked();
  await expect.poll(() => page.title()).toBe('told');
  // `offFor` holds the ids of users who have switched the type off, here just the clerk's.
  expect(phone.backoffice.db.todoTypes.find(({ id }) => id === '1012')!.offFor).toEqual(['3001']);

  // The switch is off by now, so this tap tries to turn it on. After the refusal it must still be
  // off, as the server has it.
  phone.answer(switchType, refusal('繁忙'));
  await tapAgain(learning);
  await phone.expectToast('更新失败：繁忙');
  await expect(learning).not.toBeChecked();
});

test('the message types depend on the user and the edition', async ({ phone }) => {
  const cases = [
    ['clerk', 'base', '365服务会员', '返单计划会员'],
    ['manager', 'base', '返单计划会员', '计划巡店整改审核'],
    ['office', 'base', '计划巡店整改审核', '本月生日会员'],
    ['manager', 'tkw', '会员归属修改', '新品'],
    ['clerk', 'tkw', '线上测试', '会员归属修改'],
    ['clerk', 'jov', '学习答题', '线上测试'],
    ['manager', 'vuq', '本月生日会员', '感动计划会员'],
  ];
  for (const [user, edition, offered, hidden] of cases) {
    const page = await phone.open('html/user/msg_menu_setting', { user, edition });
    // Has to come before the check for absence: it waits until the list is drawn, while a count of
    // 0 would also pass on an empty page.
    await expect(page.getByRole('switch', { name: offered })).toBeVisible();
    await expect(page.getByRole('switch', { name: hidden })).toHaveCount(0);
  }
});
