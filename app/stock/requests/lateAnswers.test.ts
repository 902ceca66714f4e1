/*
 * Checks what the pages do when an answer comes late, is a refusal or gets lost although the
 * server has done the work. `phone.answer` replaces a service's answer, `phone.hold` keeps it back
 * until the returned function is called, and `phone.lose` drops it. In that gap the tests type,
 * tap or delete, and then compare the page, the requests sent and the `db`.
 */
import { Refusal } from '../../../backoffice';
import { findService } from '../../../backoffice/server/service';
import { expect, reply, test, typeIn } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';

import { enter, requestOf } from './fixture';

const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';

test('a piece whose answer is lost is not offered again, and whoever types a quantity may finish before the lines come anew', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const request = requestOf(db, 'replenishment');
  const [line, scanned] = [request.lines[0]!, request.lines.at(-1)!];
  // With a second page the first line would fold.
  request.lines = [line, scanned];
  const before = scanned.quantity;
  const page = await phone.open('html/order/replenishment/detail', { title: '补货申请单明细', params: { p0670_id: request.id } });
  const field = page.locator('.quantity').first();
  await expect(field).toBeVisible();

  let lose = () => {};
  // The promise runs its function at once, so `lose` already ends the wait when the test calls it.
  const isTyping = new Promise<void>((resolve) => (lose = resolve));
  // The piece is counted first and the answer fails afterwards, so the server holds one more than
  // the page has been told.
  phone.answer('B826', async () => {
    scanned.quantity++;
    await isTyping;
    return new Response('', { status: 502 });
  });
  await enter(page, '#sku', scanned.skuId);
  // Typed but not entered: the clerk is still in the field when the answer is lost.
  await field.fill('1');
  await expect.poll(() => scanned.quantity).toBe(before + 1);
  lose();
  await phone.expectToast('没有收到答复，请核对数量');
  // The 2 is added to the 1 that stands there. Had the lines been drawn anew in between, the 1
  // would be gone and the field could not reach 12.
  await field.pressSequentially('2');
  await field.press('Enter');
  await expect.poll(() => phone.requests('B7R2').length).toBeGreaterThan(1);
  await expect(field).toHaveValue('12');
  // A code that comes back into the box could be booked a second time, so the box must stay empty.
  await expect(page.locator('#sku')).toHaveValue('');
  expect(line.quantity).toBe(12);
  // One save only, with the finished number. The half-typed 1 never went out.
  expect(phone.requests('B7KN').map(({ nums }) => nums)).toEqual(['12']);
});

test('a request does not go out with another quantity than the one that was typed', async ({ phone }) => {
  const request = requestOf(phone.backoffice.db, 'return');
  const page = await phone.open('html/order/return/detail', { title: '退货申请单明细', params: { p0670_id: request.id } });
  const field = page.locator('.quantity').first();
  await expect(field).toBeVisible();
  // The first save is held and then refused, while the submit has already been tapped and waits
  // for it.
  let release = phone.hold('B7O5', undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await enter(page, '.quantity', '31');
  await page.getByText('提交').click();
  release();
  await phone.expectToast('系统繁忙');

  // This time the save goes through after the wait, so the submit may follow.
  release = phone.hold('B7O5');
  await enter(page, '.quantity', '32');
  await tapAgain(page.getByText('提交'));
  // The overlay covers the page until the quantity is saved.
  await tapAgain(page.locator('[data-type="zy_toast_loading"]'));
  release();
  await reply(phone, '单据提交后不能撤回，确认要提交？');
  await phone.expectToast('提交成功');
  // Counts both attempts: the submit that followed the refused save must not have gone out.
  expect(phone.requests('B7NV')).toHaveLength(1);
  expect(request).toMatchObject({ state: 'submitted' });
  expect(request.lines.map(({ quantity }) => quantity)).toContain(32);
});

test('who corrects a quantity whose answer is then lost gets the corrected one, also when it is the former one', async ({
  phone,
}) => {
  const [line] = requestOf(phone.backoffice.db, 'return').lines;
  const { id } = requestOf(phone.backoffice.db, 'return');
  const page = await phone.open('html/order/return/detail', { title: '退货申请单明细', params: { p0670_id: id } });
  const field = page.locator('.quantity').first();
  const former = await field.inputValue();
  let times = 0;
  // The service really saves each time, but the first answer is replaced by a 502, as `times++` is
  // 0 only then.
  const release = phone.hold('B7O5', undefined, async (ask) => {
    await findService('B7O5')!.handler(ask);
    return times++ ? undefined : new Response('', { status: 502 });
  });
  await typeIn(field, '31');
  // The former number is back in the field before the first save has failed, but it isn't entered
  // yet.
  await field.fill(former);
  release();
  await phone.expectToast('没有收到答复，可能已经成功');
  // The server now holds 31 while the field shows its first value. Whoever compares with that
  // value would see no change, yet Enter must send it.
  expect(line!.quantity).toBe(31);
  await field.press('Enter');
  await expect.poll(() => line!.quantity).toBe(Number(former));
});

test('a marked quantity that is changed back counts, and one on its way does not bring removed goods back', async ({ phone }) => {
  const { db } = phone.backoffice;
  const marked = () => db.pendingSkus.filter(({ kind }) => kind === '1');
  const [{ skuId, quantity }] = marked();
  const page = await phone.open('html/sku/apply_add', { title: '批量补货' });
  const group = page.locator('.group').first();
  await group.getByText('尺码明细').click();
  const field = page.locator(`[clothing_id="${skuId}"] .quantity`);
  const sent = () => phone.requests(`${api}/Mobile_Input_DemandReturn`).map(({ op_data }) => JSON.parse(op_data)[0].num);
  // With 2 marked, this sends 10 and then 2. The second number equals the one the page began with,
  // and must go out all the same.
  for (const typed of [quantity + 8, quantity]) {
    await typeIn(field, String(typed));
  }
  await expect.poll(sent).toEqual([quantity + 8, quantity]);

  // Holds the save of the 9, so the group is deleted while that quantity is still on its way.
  const release = phone.hold(`${api}/Mobile_Input_DemandReturn`);
  await field.fill('9');
  await group.getByLabel('删除').click();
  await expect.poll(sent).toHaveLength(3);
  release();
  await expect(page.locator('.group')).toHaveCount(2);
  // Had the 9 been booked after the removal, the SKU would be marked again.
  expect(marked().map((one) => one.skuId)).not.toContain(skuId);
});

test('who gets no answer to her marked goods sees that they are no longer marked', async ({ phone }) => {
  const { db } = phone.backoffice;
  const before = db.stockRequests.length;
  const page = await phone.open('html/sku/apply_add', { title: '批量补货' });
  await expect(page.locator('.group').first()).toBeVisible();
  phone.lose(`${api}/Mobile_Input_SaveDemandReturn`, 'answer');
  await page.getByText('提交').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.getByText('暂无数据')).toBeVisible();
  // The request was made although its answer was lost, and only once.
  expect(db.stockRequests).toHaveLength(before + 1);
});

test('a promotion that was submitted shows so, though no answer came and a suggestion stands there', async ({ phone }) => {
  const open = phone.backoffice.db.promotionRequests.find(({ state, storeId }) => state === '未提交' && storeId === '101')!;
  const page = await phone.open('html/application/detail', { title: '申请单详情', params: { BILL_ID: open.id } });
  await page.getByPlaceholder('请输入促销建议').fill('八折两周');
  phone.lose('com.kelo.app.service.billdata.UpdateCuxiaoBillService', 'answer');
  await page.getByText('提交', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.getByText('已提交')).toBeVisible();
  // `exact` matters here, because the state 已提交 contains the button's text.
  await expect(page.getByText('提交', { exact: true })).toBeHidden();
});
