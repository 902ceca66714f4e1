/*
 * Walks through whole flows on a simulated phone: requests, transfers and promotions go from the
 * first tap to their final state. Taps and typed codes drive the pages, and the tests then compare
 * both what the pages show and what the backoffice's `db` holds. Test data is mostly looked up in
 * `db` by condition, so a test depends on such a record existing. A window that a tap opens is
 * caught by passing the tap to `phone.opened`.
 */
import type { Frame } from '@playwright/test';
import { stockOf } from '../../../backoffice/goods/shelves';
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import { clerkIn } from '../transfers/fixture';
import { fillRow, enter } from './fixture';

test('a return is asked for, packed by scanning, shipped and closed: the stock is lower', async ({ phone }) => {
  test.setTimeout(120_000);
  const { db } = phone.backoffice;
  // More than 4 free pieces leave enough for the one that is shipped below.
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  // Kept as a number, so the booking that follows can't change it.
  const before = stockOf(db, '101', skuId).onHand;

  const list = await phone.open('html/order/return/list', { title: '退货', params: { rightBtnIcon: 'icon-add' } });
  const shell = await phone.page('base');
  // The add button belongs to the surrounding `base` page and not to the list, so it is tapped
  // there.
  const editor = await phone.opened('html/order/return/detail', () => shell.locator('.rig-btn').click());
  await fillRow(phone, editor, '收货地', '华东总仓');
  await fillRow(phone, editor, '货品分类', '常规货品');
  await editor.getByText('残次').click();
  // Counted before the bill is created. The check after the submit expects exactly one more, so
  // neither the scan nor the submit may create another.
  const made = db.stockRequests.length;
  await editor.getByText('创建单据').click();
  await expect(editor.getByText('暂无数据，点击重新获取')).toBeVisible();
  await enter(editor, '#sku', skuId);
  await expect(editor.locator('.line-nums')).toHaveText('1');
  await editor.getByText('提交').click();
  await reply(phone, '单据提交后不能撤回，确认要提交？');
  await phone.expectToast('提交成功');

  expect(db.stockRequests).toHaveLength(made + 1);
  const request = db.stockRequests.at(-1)!;
  // The single line with quantity 1 shows that the code typed into the box was booked once.
  expect(request).toMatchObject({ type: '2', toStoreId: '191', state: 'submitted', lines: [{ skuId, quantity: 1 }] });
  await list.getByText('按审批退货').click();
  // A locator is looked up anew at each use, so `row` also finds the bill later, under another
  // tab.
  const row = list.locator('.row', { hasText: request.code });
  const packing = await phone.opened('html/order/return/sacn_return', () => row.getByText('扫描退货').click());
  await expect(packing.getByText('暂无数据，点击重新获取')).toBeVisible();
  // The code has to be in front of the camera before the scanner opens.
  await phone.showCode(skuId);
  await packing.getByLabel('扫码').click();
  await expect(packing.locator('.quantity')).toHaveValue('1');
  await packing.getByText('提交').click();
  await reply(phone, '单据提交后不能撤回，确认要提交？');
  await phone.expectToast('提交成功');
  // Compared only after the packing is submitted: one scanned piece must have left the store, no
  // more.
  expect(stockOf(db, '101', skuId).onHand).toBe(before - 1);

  await expect(row).toContainText('已发货');
  await row.getByText('结案').click();
  await reply(phone, '结案后不能撤回，确定要结案？');
  // A closed bill leaves this tab, and must then turn up in the history.
  await expect(row).toHaveCount(0);
  await list.getByText('申请历史').click();
  await expect(row).toContainText('已结案');
});

test('goods are marked below their sizes, and wait with all others to be asked for', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { skuId } = db.stock.find(({ storeId, onHand }) => storeId === '101' && onHand > 2)!;
  const { styleColorId, sizeId } = db.skus.find(({ id }) => id === skuId)!;
  const size = db.sizes.find(({ id }) => id === sizeId)!.name;
  // Replaces the whole list, so the check after saving can compare it completely. The 2 is what
  // the field must show at first.
  db.pendingSkus = [{ storeId: '101', kind: '1', skuId, quantity: 2 }];
  const goods = await phone.open('html/index_style', { title: '商品', params: { key: styleColorId } });
  await goods.locator('.style-list-item .row').first().click();
  const sheet = await phone.opened('html/sku/mark', () => goods.getByText('批量补货').click());
  // Without `exact`, a size name such as L would also match XL.
  const field = sheet.getByLabel(size, { exact: true });
  await expect(field).toHaveValue('2');
  await typeIn(field, '5');
  await sheet.getByText('确定').click();
  await phone.expectToast('已加入批量补货');
  // The typed 5 replaces the former 2. Adding them up would give 7.
  expect(db.pendingSkus).toEqual([{ storeId: '101', kind: '1', skuId, quantity: 5 }]);

  const back = await phone.opened('html/sku/mark', () => goods.getByText('批量退货').click());
  // 999 is more than the store holds, so the sheet's check refuses it and the field falls back to
  // 0. The toast also names the number held, so only its beginning is looked for.
  await typeIn(back.getByLabel(size, { exact: true }), '999');
  await expect.poll(async () => (await phone.toasts()).join()).toContain('本店只有');
  await expect(back.getByLabel(size, { exact: true })).toHaveValue('0');
  // All fields are 0 and only a replenishment was marked, so there is neither anything to add nor
  // anything to take off.
  await back.getByText('确定').click();
  await phone.expectToast('请输入数量');
});

test('what was marked on the goods pages is corrected and becomes a request with that quantity', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  const [{ skuId }] = db.pendingSkus.filter(({ kind }) => kind === '1');
  // The store has never had this SKU.
  db.stock = db.stock.filter((one) => one.storeId !== '101' || one.skuId !== skuId);
  const page = await phone.open('html/sku/apply_add', { title: '批量补货' });
  await page.getByText('尺码明细').first().click();
  await enter(page, `[clothing_id="${skuId}"] .quantity`, '7');
  const result = await phone.opened('html/sku/apply_info', () => page.getByText('提交').click());
  const { code, lines } = db.stockRequests.at(-1)!;
  await expect(result.getByText(code)).toBeVisible();
  // The request takes in all marked goods, so the corrected line is looked up by its SKU.
  expect(lines.find((line) => line.skuId === skuId)!.quantity).toBe(7);

  const requests = await phone.open('html/order/replenishment/list', { title: '补货申请单' });
  await requests.getByText('已提交').click();
  // The list shows the pieces of the whole request, so the expected number is the sum of all lines
  // and not just the 7.
  const total = lines.reduce((sum, { quantity }) => sum + quantity, 0);
  await expect(requests.locator('.row', { hasText: code })).toContainText(`${total}件`);
  const bill = await phone.opened('html/order/common/detail', () => requests.getByText(code).click());
  await expect(bill.getByText(code)).toBeVisible();
});

test('goods go straight to a store of the same city, where they arrive', async ({ phone }) => {
  test.setTimeout(120_000);
  const { db } = phone.backoffice;
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  // A function, so each call reads both stores anew. That lets the end of the test poll it.
  const stocks = () => ['101', '102'].map((store) => stockOf(db, store, skuId).onHand);
  const before = stocks();
  const list = await phone.open('html/order/allocation/same_area', { title: '同城直调', params: { rightBtnIcon: 'icon-add' } });
  const shell = await phone.page('base');
  const editor = await phone.opened('html/order/allocation/same_area_detail', () => shell.locator('.rig-btn').click());
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => editor.getByText('收货店铺').click());
  await stores.getByText('[HZ02]').click();
  await expect(editor.getByText('杭州城西店')).toBeVisible();
  await fillRow(phone, editor, '货品分类', '常规货品');
  await editor.getByText('创建单据').click();
  await expect(editor.getByText('暂无数据，点击重新获取')).toBeVisible();
  await enter(editor, '#sku', skuId);
  // Waits until the piece is booked. Only then is the newest transfer taken from `db`.
  await expect(editor.locator('.line-nums')).toHaveText('1');
  const { code } = db.transfers.at(-1)!;
  await expect(list.getByText(code)).toBeVisible();

  // Several quantity fields may be drawn, but the scanned size is the one with a number, so its
  // position is looked up first.
  const field = editor.locator('.quantity').nth(await filled(editor));
  // Far more than the store has: the submit is confirmed, but then answered by a message about the
  // 500 pieces. The bill stays open, so the quantity can be corrected to 2 and submitted again.
  await typeIn(field, '500');
  await expect(editor.locator('.line-nums')).toHaveText('500');
  await editor.getByText('提交').click();
  await reply(phone, '提交后不能撤回，确认要提交');
  await reply(phone, '需 500 件', '知道了');
  await typeIn(field, '2');
  await expect(editor.locator('.line-nums')).toHaveText('2');
  await tapAgain(editor.getByText('提交'));
  await reply(phone, '提交后不能撤回，确认要提交');
  await phone.expectToast('提交成功');
  await list.getByText('调货历史').click();
  await expect(list.locator('.row', { hasText: code })).toContainText('已发货');

  // The bill is received by a clerk of the other store, in a window of her own.
  const arriving = await phone.open('html/order/receive/list', { edition: 'ruvo', title: '收货', user: clerkIn(db, '102') });
  const bill = await phone.opened('html/order/receive/receive_detail', () => arriving.getByText(code).click());
  await bill.getByText('确认收货').click();
  await reply(phone, '提交收货后不能撤回，确认要提交？');
  // Polled, because the booking may end after the tap. With 10 and 3 pieces before, the stores
  // must end at 8 and 5.
  await expect.poll(stocks).toEqual([before[0]! - 2, before[1]! + 2]);
});

/** Which of the quantity fields holds a number. */
async function filled(page: Frame): Promise<number> {
  // `evaluateAll` doesn't wait for elements, and would give an empty list if the lines weren't
  // drawn yet.
  await expect(page.locator('.quantity').first()).toBeVisible();
  const values = await page.locator('.quantity').evaluateAll((fields) => fields.map((one) => (one as HTMLInputElement).value));
  // Finds the first text that isn't empty, so a "0" would count as well. The result is -1 when all
  // fields are empty.
  return values.findIndex(Boolean);
}

test('a promotion asked for on the goods page waits to be trimmed and submitted', async ({ phone }) => {
  const { db } = phone.backoffice;
  // This is the record in `db` itself, so the checks at the end see what the pages have changed in
  // it.
  const open = db.promotionRequests.find(({ state, storeId }) => state === '未提交' && storeId === '101')!;
  const [first] = open.styleColorIds;
  // A style that the request doesn't hold yet, so finding it there later proves that it was added
  // to this open request.
  const added = db.styleColors.find(({ id }) => !open.styleColorIds.includes(id))!.id;
  const goods = await phone.open('html/style/style_stock_manage', { params: { stycolver_id: added }, user: 'manager' });
  await goods.getByText('申请促销').click();
  await phone.expectToast('促销申请成功');

  const list = await phone.open('html/application/list', { title: '申请单', user: 'manager' });
  const bill = await phone.opened('html/application/detail', () => list.getByText(open.id).click());
  await expect(bill.getByText(added)).toBeVisible();
  const line = bill.locator('.sum-table-item', { hasText: first });
  await line.getByText('删除').click();
  await expect(line).toBeHidden();
  await bill.getByPlaceholder('请输入促销建议').fill('八折两周');
  // `exact` keeps other texts that merely contain this word from matching.
  await bill.getByText('提交', { exact: true }).click();
  await phone.expectToast('提交成功');
  expect(open).toMatchObject({ state: '已提交', suggestion: '八折两周' });
  expect(open.styleColorIds).toContain(added);
  expect(open.styleColorIds).not.toContain(first);
});
