/*
 * Checks the member's page as a whole: figures, following, the tabs below them, the photo, and
 * what happens when a service fails. The page draws on two services, `member` for the card and
 * `details` for the figures, and tests answer them apart to see how the page copes with one of
 * them late, failing or empty. Others change the stored member directly and look for the change on
 * the page or in the list that opened it.
 */
import '../../core/ui/fixture';
import { Refusal } from '../../../backoffice/server/service';
import { expect, pickPhoto, reply, test } from '../../../tools/testing';

const member = 'keloBrelService.service_collection.CollectionQueryTwoService';
const details = 'keloBrelService.service.vip.QueryVipDetailMessageService';
const params = { vip_id: '70001' };

test('figures are told in their units, and the card does not wait for them', async ({ phone }) => {
  // This record alone has the number of purchases and the last one's date. Its sum of 1 must give
  // way to that of the details.
  phone.answer(member, () => [
    { VIP_NAME: '苏晚晴', VIP_RETAIL_SUMS: 1, history_sale_num: '8', vip_lastbuy_date: '2024/3/5 10:00:00' },
  ]);
  let tell: ((record: object) => void) | undefined;
  phone.answer(details, () => new Promise((resolve) => (tell = resolve)));
  const page = await phone.open('html/vip/index', { params: { ...params, concern: 0 }, edition: 'nolva' });
  // The details are still held back here, so name and button can only come from the first record
  // and the parameters.
  await expect(page.getByText('苏晚晴')).toBeVisible();
  await expect(page.getByText('取消关注')).toBeVisible();
  await expect.poll(() => tell).toBeDefined();
  tell!([
    {
      vip_retail_sums: 9999.996,
      kdj: 9999.96,
      vip_score: 25000,
      average_rate: 12.5,
      year_average_rate: 0,
      vip_data_wzd: 87.6,
      sex: '女',
    },
  ]);
  // 9999.996 is rounded to 10000 before `toCM` compares it, and so becomes 1万. 9999.96 is still
  // below the limit then, and only the rounding to one decimal makes it 10000. The coupons' total
  // is in neither record and shows as 0, and a rhythm of 0 has no unit.
  await expect(page.locator('.figures > *')).toHaveText([
    '累计消费1万元',
    '客单价10000元',
    '购买次数8',
    '最近消费2024-03-05',
    '积分2.5万分',
    '优惠券0',
    '均购买频次12.5天/次',
    '年购买频次0',
  ]);
  await expect(page.getByText('资料 88分')).toBeVisible();

  // The second event is about someone else. It comes last, so if the page took it, her sex would
  // not stay 未知.
  await page.evaluate(() => {
    core.VekApiUI.sendEvent('onModifyVipSex', { vip_id: '70001', sex: 0 });
    core.VekApiUI.sendEvent('onModifyVipSex', { vip_id: '70002', sex: 1 });
  });
  await expect(page.getByText('未知')).toBeVisible();
});

test('a pull brings new figures and keeps that the user has just followed her', async ({ phone }) => {
  // With -1 she is not followed yet.
  const page = await phone.open('html/vip/index', { params: { ...params, concern: '-1' } });
  await page.getByText('关注', { exact: true }).click();
  await expect(page.getByText('取消关注')).toBeVisible();
  phone.backoffice.db.members.find(({ id }) => id === params.vip_id)!.name = '苏晚晴';
  await phone.pull();
  await expect(page.locator('.name')).toContainText('苏晚晴');
  // The parameters still say that she isn't followed, so the page must not go back to them after a
  // pull.
  await expect(page.getByText('取消关注')).toBeVisible();
});

test('each tap loads a tab anew, and care records come in two kinds', async ({ phone }) => {
  // A function, so that it sees the requests made up to the moment of the call.
  const wardrobe = () => phone.requests('keloBrelService.service.vip.VipWardrobeService');
  // 5 is not among the known ways and falls back to 到店. In the second record the description wins
  // over way 1, which would read 短信沟通.
  phone.answer('keloBrelService.vipMaintain.QueryVipMaintainRecordListService', (ask) =>
    ask.page([
      { CLERK_NAME: '林静怡', wh_type: 5, MAINTAIN_CONTENT: '试了大衣' },
      { TYPE_DISCRIBE: '生日问候', wh_type: 1 },
    ]),
  );
  phone.answer('com.kelo.app.service.vip.QeryVipLableListService', (ask) =>
    ask.page([{ mList: [{ type_name: '风格', option_datavalue: '通勤' }] }]),
  );
  const page = await phone.open('html/vip/index', { params, edition: 'ruvo' });
  // Looked up anew at each use, so it follows the taps from tab to tab.
  const pane = page.locator('.vektabcontent.active');
  await expect(page.locator('.vektab')).toHaveText(['茶柜', '为TA推荐', '标签', '维护纪录']);
  await page.getByText('标签', { exact: true }).click();
  await expect(pane).toHaveText('风格通勤');
  await page.getByText('维护纪录').click();
  await expect(pane.locator('.checked')).toHaveText('日常维护');
  await expect(pane.locator('.row')).toHaveText([/林静怡\s*到店: 试了大衣/, /生日问候:/]);
  // The second chip asks another service, which has no records of her.
  await page.getByText('365维护').click();
  await expect(pane.getByText('无数据')).toBeVisible();
  await page.getByText('茶柜').click();
  // Only first pages count, as scrolling may load more. The first request has no group, since no
  // chip was chosen yet. The second has -1002, because the chip chosen last is sent by tabs
  // without chips too.
  await expect
    .poll(() => wardrobe().filter(({ pageIndex }) => pageIndex === '1'))
    .toMatchObject([{ vip_code: '70001', vipId: '70001', pageSize: '10', dict_group_id: '' }, { dict_group_id: '-1002' }]);
});

test('a message that was just sent stands among the care records', async ({ phone }) => {
  const page = await phone.open('html/vip/index', { params });
  const records = page.locator('.vektabcontent.active .row');
  await page.getByText('维护纪录').click();
  // The chips must be there before the message is sent, so that the tab has loaded once without
  // it.
  await expect(page.locator('.vektabcontent.active .checked')).toHaveText('日常维护');
  const message = await phone.opened('html/vip/choose_sms_template', () => page.getByText('发短信').click());
  await message.getByLabel('内容').fill('大衣到了');
  await message.getByText('发送', { exact: true }).click();
  await reply(phone, '是否确认发送？', '发送');
  // The new record shows without another tap on the tab.
  await expect(records.first()).toContainText('短信沟通: 大衣到了');
});

test('a new photo is saved and then shown in the list, except where the member is only looked at', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '会员' });
  const id = await list.locator('.row').first().getAttribute('vip_id');
  // `Object.assign` returns the stored member itself, so `her.photo` later shows what the server
  // saved.
  const her = Object.assign(
    phone.backoffice.db.members.find((one) => one.id === id)!,
    { photo: '' },
  );
  await list.locator('.row-title b').first().click();
  await (await phone.page('html/vip/index')).getByAltText('头像').click();
  await pickPhoto(phone);
  await expect(phone.top.getByText('头像更改成功')).toBeVisible();
  expect(her.photo).not.toBe('');
  await phone.back();
  // The list gets the new photo without being pulled or opened again.
  await expect(list.locator('.row img').first()).toHaveAttribute('loadsrc', her.photo);

  const page = await phone.open('html/vip/index', { params: { ...params, editable: '0' } });
  // Taken before the taps, to show that photo and name open no window and only the coupons do.
  const windows = await phone.windows();
  await page.getByAltText('头像').click();
  await page.locator('.name').click();
  await page.getByText('优惠券', { exact: true }).click();
  await expect.poll(() => phone.windows()).toEqual([...windows, 'vip_coupons']);
  await expect(page.locator('.options')).toBeHidden();
});

test('a photo that the server refuses gives way to the former one', async ({ phone }) => {
  const page = await phone.open('html/vip/index', { params });
  const picture = page.getByAltText('头像');
  // Read before the upload, as the picture to return to.
  const former = await picture.getAttribute('loadsrc');
  phone.refuse('keloBrelService.service.vip.VipPhotoUpdateService', '会员库维护中');
  await picture.click();
  await pickPhoto(phone);
  await phone.expectToast('会员库维护中');
  await expect(picture).toHaveAttribute('loadsrc', former!);
});

test('failed figures leave the card, and a member who is gone closes the window', async ({ phone }) => {
  phone.answer(details, () => {
    throw new Refusal('统计繁忙');
  });
  const page = await phone.open('html/vip/index', { title: '会员详情', params });
  await phone.expectToast('统计繁忙');
  // An unknown average is told as "-", since 0 would look like a real value.
  await expect(page.locator('.figure.kdj')).toHaveText('-');
  await expect(page.getByText('打电话')).toBeVisible();

  // No record from either service means that the member is gone, unlike the failure above, which
  // leaves the card usable.
  phone.answer(member, () => []);
  phone.answer(details, () => []);
  await phone.launch('html/vip/index', { title: '会员详情', params });
  await phone.expectToast('获取会员信息失败');
  await expect.poll(() => phone.windows()).toEqual([]);
});
