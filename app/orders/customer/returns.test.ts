import type { Frame } from '@playwright/test';
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { stockOf } from '../../../backoffice/goods/shelves';
import { expect, reply, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { after, saleOfTwo, scan, settleInCashier } from '../fixture';

const checkout = 'miraBillsCheckoutService';

async function findBill(phone: TestPhone, code: string) {
  const page = await phone.open('html/order/customer/order_list', { title: '退换货' });
  const card = page.locator('.card', { hasText: code });
  await card.locator('[tap="toggleLines"]').click();
  return card;
}

async function openEditor(phone: TestPhone, code: string, name: string): Promise<Frame> {
  const button = (await findBill(phone, code)).getByRole('button', { name, exact: true });
  return after(phone, () => button.click(), `order/customer/${name === '部分退货' ? 'return' : 'exchange'}`);
}

async function count(editor: Frame, quantity: string, nth = 0) {
  await editor.getByLabel('数量').nth(nth).click();
  await typeIn(editor.getByLabel('数量').nth(nth), quantity);
}

async function toCashier(phone: TestPhone, editor: Frame, lines: number) {
  const cart = await after(phone, () => editor.getByRole('button', { name: '去收银' }).click(), 'shop/shop_cart_frame');
  await expect(cart.locator('.line')).toHaveCount(lines);
  await expect.poll(() => phone.windows()).toEqual(['test', 'shop_cart']);
}

test('one of two pieces comes back: the stock is higher, and only one more can follow', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const [{ skuId, price }] = sold.lines;
  phone.setParameter('5075', '1');
  const { onHand } = stockOf(db, '101', skuId);
  let editor = await openEditor(phone, sold.code, '部分退货');
  await editor.getByLabel('减一').first().click();
  await expect(editor.locator('.foot-bar')).toContainText(`应退 ¥${price}`);
  await toCashier(phone, editor, 1);
  await settleInCashier(phone, { supervisorCode: '1234' });
  expect(stockOf(db, '101', skuId).onHand).toBe(onHand + 1);
  expect(db.bills.filter(({ soldBillId }) => soldBillId === sold.id)).toMatchObject([
    { payments: [{ payType: 'CASH', amount: -price }] },
  ]);

  const bill = await findBill(phone, sold.code);
  await expect(bill.locator('.style').first()).toContainText('已退1件');
  editor = await openEditor(phone, sold.code, '部分退货');
  await count(editor, '-2');
  await phone.expectToast('退货数量不能小于-1');
  await expect(editor.getByLabel('数量').first()).toHaveValue('0');
});

test('an exchange gives out another size, which was not on the bill', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const bought = db.skus.find(({ id }) => id === sold.lines[0].skuId)!;
  const other = db.skus.find(
    (sku) => sku.styleColorId === bought.styleColorId && sku !== bought && stockOf(db, '101', sku.id).free,
  )!;
  const stocks = () => [bought, other].map(({ id }) => stockOf(db, '101', id).onHand);
  const before = stocks();
  const editor = await openEditor(phone, sold.code, '同款换货');
  await count(editor, '1');
  await phone.expectToast('退换货数量不能大于0');
  await count(editor, '-1');
  await expect(editor.locator('.style-sums.color-red')).toHaveCount(1);
  await editor.locator('#sku').fill(other.barcode);
  await editor.getByRole('button', { name: '添加' }).click();
  await expect(editor.locator('.line')).toHaveCount(3);
  await count(editor, '1', 2);
  await expect(editor.locator('.foot-bar')).toContainText('差额 ¥0');
  expect(phone.requests('B69T')).toEqual([
    expect.objectContaining({ op_type: '0', code: other.id, nums: '0', type: '3', old_id: sold.id }),
  ]);
  await toCashier(phone, editor, 2);
  await settleInCashier(phone);
  expect(stocks()).toEqual([before[0] + 1, before[1] - 1]);
});

test('a quantity that is refused, by the page or the server, gives way to the saved one', async ({ phone }) => {
  const sold = saleOfTwo(phone.backoffice.db);
  phone.refuse(`${checkout}.UpdateReturnsubTmp`, '', 1);
  const editor = await openEditor(phone, sold.code, '部分退货');
  for (const typed of ['1.5', 'a', '', '1', '-3', '-1']) {
    await count(editor, typed);
    await expect(editor.getByLabel('数量').first()).toHaveValue('0');
  }
  await phone.expectToast('更新明细数据失败');
  expect(phone.requests(`${checkout}.UpdateReturnsubTmp`)).toEqual([expect.objectContaining({ op_type: '1', value: -1 })]);

  await editor.getByLabel('删除').first().click();
  await reply(phone, '确定删除该商品？');
  await expect(editor.locator('.line')).toHaveCount(1);
  await scan(phone, editor, sold.lines[0].skuId.slice(0, 8));
  await phone.expectToast('请扫描正确的商品条码');
  await typeIn(editor.locator('#sku'), sold.lines[0].skuId);
  await expect(editor.locator('.line')).toHaveCount(2);
});

test("a whole return is asked about, and doesn't take a cart that holds a sale", async ({ phone }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const open = currentBill(db, '101', 0);
  addLine(db, open, { skuId: sold.lines[0].skuId, quantity: 1 });
  const card = await findBill(phone, sold.code);
  const button = card.getByText('整单退货');
  // Two taps in quick succession count as one.
  const tap = () => button.click({ delay: 300 });
  await tap();
  await reply(phone, '确定要整单退货？', '取消');
  await tap();
  await reply(phone, '确定要整单退货？');
  await phone.expectToast('收银台还有未结账的商品，请先结账或清空');
  expect(phone.requests(`${checkout}.CheckOutInsertReturn`)).toEqual([
    expect.objectContaining({ op_type: '2', all: 1, bill_id: open.id }),
  ]);
  open.lines = [];
  // After a refusal the list was read anew, and its bills are folded.
  await card.locator('[tap="toggleLines"]').click();
  await tap();
  await reply(phone, '确定要整单退货？');
  await expect.poll(() => phone.windows()).toContain('shop_cart');
  expect(open.lines.map(({ quantity }) => quantity)).toEqual([-2, -1]);
});

for (const [loss, shown] of [
  ['request', '0'],
  ['answer', '-1'],
] as const) {
  test(`after a lost ${loss} the editor shows the quantity that the bill would be made of`, async ({ phone }) => {
    const sold = saleOfTwo(phone.backoffice.db);
    const editor = await openEditor(phone, sold.code, '部分退货');
    phone.lose(`${checkout}.UpdateReturnsubTmp`, loss);
    await count(editor, '-1');
    await expect.poll(() => phone.requests('B69Q')).toHaveLength(2);
    await expect(editor.locator('.list')).not.toHaveAttribute('inert');
    await expect(editor.getByLabel('数量').first()).toHaveValue(shown);

    phone.lose(`${checkout}.UpdateReturnsubTmp`, loss);
    await typeIn(editor.getByLabel('备注').first(), '起球');
    await expect.poll(() => phone.requests('B69Q')).toHaveLength(3);
    await expect(editor.locator('.list')).not.toHaveAttribute('inert');
    await expect(editor.getByLabel('备注').first()).toHaveValue('起球');
  });
}

test('a return whose answer is lost is found in the cashier, and paid back once', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const [{ skuId }] = sold.lines;
  const { onHand } = stockOf(db, '101', skuId);
  phone.lose(`${checkout}.CheckOutInsertReturn`, 'answer');
  const editor = await openEditor(phone, sold.code, '部分退货');
  await editor.getByLabel('减一').first().click();
  await expect(editor.locator('.foot-bar')).toContainText('应退');
  await editor.getByRole('button', { name: '去收银' }).dblclick();
  await reply(phone, '没有收到答复，商品可能已加入收银台', '去核对');
  await expect((await phone.page('html/shop/shop_cart_frame')).locator('.line')).toHaveCount(1);
  await settleInCashier(phone);
  expect(phone.requests(`${checkout}.CheckOutInsertReturn`)).toHaveLength(1);
  expect(stockOf(db, '101', skuId).onHand).toBe(onHand + 1);
});

test("who is no store's user is left without an overlay", async ({ phone }) => {
  phone.answer('B571', () => ({ total: 1, data: [{ P0670_ID: '1', BILL_ID: '1' }] }));
  const page = await phone.open('html/order/customer/order_list', { title: '退换货', user: 'office' });
  await page.locator('[tap="toggleLines"]').click();
  await page.getByText('部分退货').click();
  await expect(page.getByRole('status')).toBeHidden();
  // An overlay would stand in this tap's way.
  await page.locator('[tap="toggleLines"]').click({ trial: true });
  expect(phone.requests('B474')).toEqual([]);
});
