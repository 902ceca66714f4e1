/*
 * Follows notices through their possible ends: shipped, refused, or not opened at all because the
 * answer is unusable. The first test counts pieces by scanning, corrects the quantity by hand,
 * adds a parcel number and a category, and ships. It then compares the stock and the new transfer
 * with what was entered. The second test checks that calling and refusing stay apart from opening,
 * and reads the notice's state directly from the simulated back office.
 */
import { stockOf } from '../../../backoffice/goods/shelves';
import { choose, expect, reply, test, typeIn } from '../../../tools/testing';
import { enter } from './fixture';

test('a store ships what a notice asks for, and the notice is done', async ({ phone }) => {
  const { db } = phone.backoffice;
  const notice = db.transferNotices.find(({ storeId }) => storeId === '101')!;
  const [wanted] = notice.lines;
  wanted!.quantity = 5;
  const sku = db.skus.find(({ id }) => id === wanted!.skuId)!;
  // Noted before anything is shipped, for the comparison at the end.
  const before = stockOf(db, '101', sku.id).onHand;

  const list = await phone.open('html/order/allocation/notify_list', { title: '调货通知' });
  await expect(list.locator('.row').first()).toBeVisible();
  const page = await phone.opened('html/order/allocation/action', () => list.locator('.row-title').first().click());
  const quantity = page.getByLabel('发货数量').first();
  // Scanning the same code again counts another piece. Merely leaving the box counts none.
  for (const count of ['1', '2']) {
    await enter(page, '条码', sku.barcode);
    await expect(quantity).toHaveValue(count);
  }
  // Leaves the box without a new code. The count of BAAV requests below would show a third piece.
  await page.getByLabel('条码').focus();
  await page.getByLabel('条码').blur();
  // An emptied box is no entry: leaving it brings back the 2 that were scanned.
  await quantity.fill('');
  await expect(quantity).toHaveValue('');
  await quantity.blur();
  await expect(quantity).toHaveValue('2');
  await quantity.pressSequentially('x');
  await typeIn(quantity, '3');
  // One request in all shows that neither the emptied box nor the letter was saved.
  await expect.poll(() => phone.requests('BAAK').map(({ nums }) => nums)).toEqual(['3']);
  expect(phone.requests('BAAV')).toHaveLength(2);

  await typeIn(page.getByLabel('物流单号', { exact: true }).first(), 'SF1001');
  await page.getByText('提交发货').click();
  await phone.expectToast('货品分类不能为空！');
  // The list of categories opens by itself after the message, but not a second time.
  await page.getByText('货品分类', { exact: true }).click();
  // Waits until the message is gone, which is when the page would open the list of categories by
  // itself.
  await expect.poll(() => phone.top.locator('#toasts').textContent()).toBe('');
  await choose(phone, '常规货品');
  await expect(page.locator('form').getByText('常规货品')).toBeVisible();
  await page.getByText('提交发货').click({ delay: 300 });
  await reply(phone, '确定提交发货？');
  // Shipping closes the page, so just the list's window is left.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // The typed 3 replaced the 2 scanned pieces. Neither their sum nor the 5 that were wanted leaves
  // the stock.
  expect(stockOf(db, '101', sku.id).onHand).toBe(before - 3);
  expect(db.transfers.at(-1)).toMatchObject({ state: 'shipped', toStoreId: notice.toStoreId, category: '常规货品' });
  expect(db.transfers.at(-1)!.lines[0]!.courierNo).toBe('SF1001');
  // The list was open all along, so the notice can vanish only if the list has loaded again.
  await expect(list.getByText(notice.code)).toHaveCount(0);
});

test('a notice can be refused, and its phone number calls without opening it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const notice = db.transferNotices.find(({ storeId }) => storeId === '101')!;
  const list = await phone.open('html/order/allocation/notify_list', { title: '调货通知' });
  await list.locator('[tap="doPhoneCall"]').first().click();
  await phone.top.getByRole('button', { name: '挂断' }).click();
  // Opening a notice asks BAAC first, so no such request means that the tap on the phone number
  // did not reach the row.
  expect(phone.requests('BAAC')).toEqual([]);
  const page = await phone.opened('html/order/allocation/action', () => list.getByText(notice.code).click());
  await page.getByText('全部拒绝').click();
  await reply(phone, '确定全部拒绝发货？');
  await expect(list.getByText(notice.code)).toHaveCount(0);
  await expect(list.locator('.row').first()).toBeVisible();
  expect(notice.state).toBe('refused');

  // An answer without data must lead to a message and leave the list as the only window.
  phone.answer('BAAC', () => ({}));
  await list.locator('.row-title').first().click({ delay: 300 });
  await phone.expectToast('单据数据异常');
  expect(await phone.windows()).toEqual(['test']);
});
