/*
 * Follows the shipment of a shared deal from the list through the detail to the entry form, also
 * when uploads fail or an answer is lost. openEntry and fillIn bring a test to a completed form,
 * and the deal is the backoffice's live record, so its shipment shows what the server has stored.
 * The last test replaces the answers of both services and checks the display alone.
 */
import type { Frame } from '@playwright/test';
import { addPhoto, choose, expect, reply, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { after, dealsOf } from '../fixture';

const shop = 'keloBrelService.service.wechatshop';

/**
 * Waits until the chosen courier stands in the form before the rest is filled in. The number is
 * typed with blanks around it, and the tests expect SF1001 without them.
 */
async function fillIn(phone: TestPhone, page: Frame, courier: string) {
  await page.getByText('物流公司').click();
  await choose(phone, courier);
  await expect(page.locator('output')).toHaveText(courier);
  await page.getByLabel('物流单号').fill(' SF1001 ');
  await page.getByLabel('备注').fill('放在门卫');
}

async function openEntry(phone: TestPhone) {
  const [deal] = dealsOf(phone.backoffice.db);
  const page = await phone.open('html/order/share/logistics', { title: '处理', params: { bill_id: deal.id } });
  return { deal, page, save: () => page.getByRole('button', { name: '保存' }).click({ delay: 300 }) };
}

test("a deal's shipment is recorded: the count falls, the line is done and shows what was entered", async ({ phone }) => {
  const list = await phone.open('html/order/share/list', { title: '分享成交跟踪' });
  await expect(list.locator('.vektab.active')).toHaveText('待我处理(2)');
  const detail = await after(phone, () => list.locator('.card').first().click(), 'order/share/detail');
  await expect(detail.locator('.show')).toContainText('关联商品');
  const line = detail.locator('.goods .row').first();
  const entry = await after(phone, () => line.getByRole('button', { name: '处理' }).click(), 'order/share/logistics');
  await fillIn(phone, entry, '顺丰速运');
  // With a courier chosen a photo is needed, so this first try has to stop at the form.
  await entry.getByRole('button', { name: '保存' }).click();
  await phone.expectToast('请选择图片');
  await addPhoto(phone, entry);
  await expect(entry.locator('.photo')).toHaveCount(1);
  await entry.getByRole('button', { name: '保存' }).click();

  // Neither the detail nor the list is opened again, so both have to take over the new state while
  // they stay open behind the form.
  await expect(line).toContainText('已完成');
  await expect(list.locator('.vektab.active')).toHaveText('待我处理(1)');
  const shown = await after(phone, () => line.getByText('处理信息').click(), 'order/share/logistics_info');
  await expect(shown.locator('.fact > b')).toHaveText(['顺丰速运', 'SF1001', '放在门卫']);
  await expect(shown.locator('.photo')).toHaveCount(1);
});

test('who has taken a photo that failed is not told to choose one', async ({ phone }) => {
  const { deal, page, save } = await openEntry(phone);
  phone.refuse('UploadFile', '', 1);
  await fillIn(phone, page, '中通快递');
  await addPhoto(phone, page);
  await save();
  await reply(phone, '图片没有上传成功，请重新上传。');
  // The first upload was refused, so a stored photo proves that it was sent again after the
  // message.
  await expect.poll(() => deal.shipment?.photos.length).toBe(1);
  expect(await phone.toasts()).not.toContain('请选择图片');
});

test('a photo that failed is sent again when the clerk says so, and none goes up twice', async ({ phone }) => {
  const { deal, page, save } = await openEntry(phone);
  phone.refuse('UploadFile', '', 1);
  phone.refuse(`${shop}.UpdateWechatDretailInfoLogisticService`, '', 1);
  await fillIn(phone, page, '中通快递');
  for (const count of [1, 2]) {
    await addPhoto(phone, page, `照片 ${count}`);
    await expect(page.locator('.photo')).toHaveCount(count);
  }
  await save();
  await reply(phone, '有图片上传失败，是否继续提交？', '重新上传');
  await phone.expectToast('保存物流信息失败');
  await save();
  await expect.poll(() => deal.shipment?.photos.length).toBe(2);
  // Two photos, one of which fails, and the repeated one make three uploads. The second save has
  // to use what is already on the server.
  expect(phone.requests('UploadFile')).toHaveLength(3);
});

test('a shipment goes on without a photo that failed, and its deal shows it though the answer is lost', async ({ phone }) => {
  const [deal] = dealsOf(phone.backoffice.db);
  phone.refuse('UploadFile', '', 1);
  // The server records the shipment although the page gets no answer. The form stays open then, so
  // the test goes back by hand and finds the line done.
  phone.lose(`${shop}.UpdateWechatDretailInfoLogisticService`, 'answer');
  const detail = await phone.open('html/order/share/detail', { title: '零售单详情', params: { bill_id: deal.id } });
  const line = detail.locator('.goods .row').first();
  const entry = await after(phone, () => line.click(), 'order/share/logistics');
  await fillIn(phone, entry, '中通快递');
  for (const count of [1, 2]) {
    await addPhoto(phone, entry, `照片 ${count}`);
    await expect(entry.locator('.photo')).toHaveCount(count);
  }
  await entry.getByRole('button', { name: '保存' }).click();
  await reply(phone, '有图片上传失败，是否继续提交？', '继续提交');
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.back();
  await expect(line).toContainText('已完成');
  // Two photos were taken, and the one whose upload failed has been left out.
  expect(deal.shipment?.photos).toHaveLength(1);
});

test('without a courier no photo is needed', async ({ phone }) => {
  const { deal, page, save } = await openEntry(phone);
  // 无 is stored as the courierId like a courier's name, but the form then accepts an empty list of
  // photos.
  await fillIn(phone, page, '无');
  await save();
  await expect.poll(() => deal.shipment).toMatchObject({ courierId: '无', courierNo: 'SF1001', photos: [] });
});

test('a line says who ships it, its state and its one action', async ({ phone }) => {
  const parcel = { channelSubNum: 1, channelStateNote: '已发货', ordersub_logistics_no: 'SF1' };
  // Gives a line, then its text in the list and in the detail. With a channelSubNum of 1 the
  // channel wins over the store's 2 pieces, so storeState is empty and 处理 is not offered. Without
  // either number, style_send_type names the shipper. In the detail 发货 is added to 仓, but not to
  // 总仓发货, which already ends in it.
  const cases: [line: object, inList: string, inDetail: string][] = [
    [{ localSubNum: 1, localState: '1', sendPlace: '仓' }, '本店待处理', '仓发货本店待处理处理'],
    [{ localSubNum: 1, localState: '2', sendPlace: '总仓发货' }, '本店已完成', '总仓发货本店已完成处理信息'],
    [{ localState: '1', style_send_type: '门店' }, '门店', '门店待处理处理'],
    [{ ...parcel, localSubNum: 2, localState: '2' }, '全渠道已发货', '全渠道已发货查看物流'],
    [{ ...parcel, localState: '1' }, '全渠道已发货', '全渠道已发货'],
    [{ channelSubNum: 1 }, '全渠道', '全渠道'],
  ];
  const lines = cases.map(([line]) => line);
  phone.answer(`${shop}.QueryClerkShareDealService`, () => ({
    total: 1,
    data: [{ bill_id: dealsOf(phone.backoffice.db)[0].id, decailist: lines }],
  }));
  phone.answer(`${shop}.QueryClerkShareSaleDetailService`, () => ({ endanju: { order_no: 'A1' }, clothinglist: lines }));
  // Returns a function that poll can call until the rows have come. Blanks are taken out, so the
  // tags and the button of a line join into one comparable text.
  const texts = (page: Frame, rows: string) => async () =>
    (await page.locator(`${rows} .row-main`).allTextContents()).map((one) => one.replace(/\s/g, ''));
  const list = await phone.open('html/order/share/list', { title: '分享成交跟踪' });
  await expect.poll(texts(list, '.card')).toEqual(cases.map(([, inList]) => inList));
  const detail = await after(phone, () => list.locator('.card-head').click(), 'order/share/detail');
  await expect.poll(texts(detail, '.goods')).toEqual(cases.map(([, , inDetail]) => inDetail));
  await expect(detail.locator('.photo-show')).toBeHidden();
});
