/*
 * Drives the profile page and the short editor on the test phone, through the same taps and
 * dialogs that a user meets. A test opens a page, changes rows or the photo, waits for a toast,
 * and then compares the screen with the requests sent and with the user's record in the back
 * office. Failures are staged beforehand by replacing a service's answer, losing it, or cutting
 * the network. The kqf tests cover the region and the bank accounts of that edition.
 */
import { isPassword } from '../../../backoffice/server/passwords';
import { expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import { answerDialog, fillRow, showNewPhoto, refusal, rowOf, userOf } from '../fixture';

const saveRecord = 'keloBrelService.service.user.UpdatebyWfUserService';
const distribution = 'MiraBrelService.drp.user';
/**
 * The group is optional so that a small picture and a full one both match: User/48x48/u12 and
 * User/u12.
 */
const uploaded = /User\/(48x48\/)?u\d+/;

test('a clerk changes her photo and record, and the home card shows the photo', async ({ phone }) => {
  const home = await phone.open('html/index_my');
  const page = await phone.opened('html/user/index', () => home.locator('[part="user"] .row-title').click());
  await fillRow(phone, page, '姓名', '林静宜');
  // The typed mh9 becomes MH9, and the jobNo check at the end shows that the server gets it in
  // that form.
  await fillRow(phone, page, '工号', 'mh9', 'MH9');
  const dialog = await phone.opened('html/UI/modal_dialog_input', () => rowOf(page, '身份证').click());
  // The weighted sum of the first 17 digits is 167, and 167 mod 11 is 2, which calls for the check
  // character X. The number ending in 1 is therefore refused and the dialog opens again.
  const again = await phone.opened('html/UI/modal_dialog_input', () => answerDialog(dialog, '110105194912310021'));
  await answerDialog(again, '11010519491231002X');
  await expect(rowOf(page, '身份证')).toContainText('002X');
  await showNewPhoto(phone, page);
  await page.getByText('保存').click();
  await expect(home.locator('[part="user"] img')).toHaveAttribute('src', uploaded);
  await expect(home.locator('[part="user"]')).toContainText('林静宜');

  // The second save sends the record again with nothing changed. The photo must still be in it, or
  // saving twice would wipe the picture that the first save stored.
  await tapAgain(page.getByText('保存', { exact: true }));
  await expect.poll(() => phone.requests(saveRecord)).toHaveLength(2);
  expect(userOf(phone, 'clerk')).toMatchObject({
    jobNo: 'MH9',
    idCardNo: '11010519491231002X',
    photo: expect.stringMatching(/u\d+/),
  });
});

test('who signs in by her mobile number and changes it is signed in by the new one next time', async ({ phone }) => {
  const { mobile } = userOf(phone, 'clerk');
  const home = await phone.open('html/trial/hello');
  // Puts the mobile number in place of the user code in the session, as if she had signed in by
  // it. The void keeps the changed user from being passed back to the test.
  await home.evaluate((_usercode) => void core.VekApi.getLoginUser({ ...core.VekApi.getLoginUser(), _usercode }), mobile);
  // The phone keeps a password under the code used for signing in, so the entry for the mobile
  // number has to exist before the page can move it.
  await phone.top.evaluate((code) => window.phone!.secrets.set(`password:${code}`, '123456'), mobile);
  // This function runs inside the page, where variables of the test don't exist, so it uses
  // nothing but literals and core.
  const open = () => core.VekApiUI.openWindow('base', 'userInfo', { title: '个人资料', content: 'html/user/index' });
  const page = await phone.opened('html/user/index', () => home.evaluate(open));
  await fillRow(phone, page, '手机', '13300009999');
  await page.getByText('保存', { exact: true }).click();
  await phone.expectToast('修改成功');
  const kept = (code: string) => phone.top.evaluate((name) => window.phone!.secrets.get(`password:${name}`), code);
  await expect.poll(() => kept('13300009999')).toBe('123456');
  // The entry for the old number has to go as well, whether it is then missing or empty.
  await expect.poll(() => kept(mobile)).toBeFalsy();
  expect(await page.evaluate(() => core.VekApi.getLoginUser()._usercode)).toBe('13300009999');
});

test("a branch user's photo is saved at once, and the former one returns when that fails", async ({ phone }) => {
  const page = await phone.open('html/user/index', { user: 'supervisor', title: '个人资料' });
  // Without a save button the photo can't wait for a later save, so picking it has to send it.
  await expect(page.getByText('保存')).toBeHidden();
  await page.getByLabel('更换头像').click();
  await pickPhoto(phone);
  await phone.expectToast('修改头像成功');
  // Keeps the path of the photo that was saved, as the one to return to after the refusal below.
  const { photo } = userOf(phone, 'supervisor');
  expect(photo).toMatch(/u\d+/);

  phone.answer('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserImg', refusal('繁忙'));
  await tapAgain(page.getByLabel('更换头像'));
  await pickPhoto(phone, '照片 3');
  await phone.expectToast('修改头像失败');
  // The picture just picked must not stay on the screen, because the server still has the former
  // one.
  await expect(page.locator('.user-img')).toHaveAttribute('src', new RegExp(photo));

  // The service does its work here and only the answer is lost. The new photo is therefore in the
  // record, and the page has to show that one instead of returning to the former.
  phone.lose('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_UserImg', 'answer');
  await tapAgain(page.getByLabel('更换头像'));
  await pickPhoto(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  const latest = userOf(phone, 'supervisor').photo;
  expect(latest).not.toBe(photo);
  await expect(page.locator('.user-img')).toHaveAttribute('src', new RegExp(latest));
});

test('a record that cannot be read closes its window', async ({ phone }) => {
  // An empty list means that no record was found, which is different from a failed request: the
  // page has nothing to show and closes itself.
  phone.answer('keloBrelService.service.user.QueryDepotClerksubService', () => []);
  await phone.launch('html/user/index', { title: '个人资料' });
  await phone.expectToast('获取导购信息失败');
  // The window that the test phone opens for a page is named test.
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('without a network the profile stays open, and its record is asked for again', async ({ phone }) => {
  const home = await phone.open('html/index_my');
  // The home tab is loaded before the network goes, so that just the profile's own requests fail.
  await phone.network('lost');
  const page = await phone.opened('html/user/index', () => home.locator('[part="user"] .row-title').click());
  await expect(page.getByText('重试')).toBeVisible();
  // Signing out has to stay possible even when the record can't be read.
  await expect(page.getByText('注销登录')).toBeVisible();
  await phone.network('good');
  await page.getByText('重试').click();
  await expect(rowOf(page, '姓名')).toContainText('林静怡');
  // The offer to try again has to disappear once the record is there.
  await expect(page.getByText('重试')).toHaveCount(0);
});

test('kqf: the region is sent as the picker names it', async ({ phone }) => {
  const page = await phone.open('html/user/index', { edition: 'kqf', title: '个人资料' });
  const regions = await phone.opened('html/UI/region_pop', () => rowOf(page, '所在地区').click());
  // The order matters: province, city and district are chosen one after the other, and the last
  // tap confirms them.
  for (const words of ['广西壮族自治区', '北海市', '合浦县', '确定']) await regions.getByText(words).click();
  await expect(rowOf(page, '所在地区')).toContainText('合浦县');
  await page.getByText('保存').click();
  await phone.expectToast('修改成功');
  // The three names are sent separately and also joined without a separator in user_ssq. The array
  // has one element, so a second request would fail the check too.
  expect(phone.requests(`${distribution}.UpdateDrpUserService`)).toMatchObject([
    { user_ssq: '广西壮族自治区北海市合浦县', user_province: '广西壮族自治区', user_city: '北海市', user_district: '合浦县' },
  ]);
});

test('kqf: the bank accounts show what the server has taken, and nothing that it refused', async ({ phone }) => {
  const page = await phone.open('html/user/index', { edition: 'kqf', title: '个人资料' });
  const banks = page.locator('.list .row-title');
  // Sends an account in the same way as the page for bank cards.
  const hand = (event: string, id: string, trade_channel: string, account_number: string) =>
    page.evaluate(([name, card]) => core.VekApiUI.sendEvent(name, card, 'test', 'content'), [
      event,
      { id, trade_channel, account_number, trade_type: '0' },
    ] as const);
  await expect(banks).toHaveText(['中国工商银行', '招商银行']);

  // An empty id stands for a new account. This one is refused as already added, so the list must
  // not gain a row.
  await hand('onInputBank', '', '宁波银行', '6214835710923408');
  await phone.expectToast('该银行卡已添加');
  // The form is open again with the typed data.
  await expect((await phone.page('html/kqf/insert_bank_card')).getByLabel('卡号')).toHaveValue('6214835710923408');
  // Leaves the form that the refusal has opened again, before the next account is handed over.
  await phone.back();
  await hand('onInputBank', '', '杭州银行', '6230');
  await expect(banks).toHaveText(['中国工商银行', '招商银行', '杭州银行']);
  // The id 8602 belongs to the second account, so its bank changes in place and the order of the
  // list stays the same.
  await hand('onUpdateBank', '8602', '交通银行', '6222');
  await expect(banks).toHaveText(['中国工商银行', '交通银行', '杭州银行']);

  await page.getByLabel('删除').last().click();
  await reply(phone, '确定删除?');
  await expect(banks).toHaveText(['中国工商银行', '交通银行']);
  // From here the server refuses to delete. The row may go only after a success, so two accounts
  // have to remain.
  phone.answer(`${distribution}.DeleteTradeInfoItemService`, refusal('有提现正在处理'));
  await tapAgain(page.getByLabel('删除').last());
  await reply(phone, '确定删除?');
  await phone.expectToast('有提现正在处理');
  await expect(banks).toHaveCount(2);
});

test('the short editor saves photo and password', async ({ phone }) => {
  const page = await phone.open('html/userinfo_edit', { title: '个人资料' });
  await showNewPhoto(phone, page);
  await page.getByLabel('新密码').fill('other');
  await page.getByText('保存').click();
  await phone.expectToast('修改成功');
  expect(userOf(phone, 'clerk').photo).toMatch(/u\d+/);
  // The new password has to reach the phone's own store as well as the server, or the phone would
  // go on using the old one.
  expect(await phone.top.evaluate(() => window.phone!.secrets.get('password:clerk'))).toBe('other');
  // The back office keeps a hash, so the typed password is checked against it instead of being
  // compared as text.
  expect(isPassword('other', userOf(phone, 'clerk').passwordHash)).toBe(true);
});
