/*
 * Plays returns and exchanges through the pages, against a back office whose database the tests
 * read and alter. Except in the last test, the sale comes from `saleOfTwo`: two pieces on its
 * first line and one on its second. The path leads from the list to an editor or straight to the
 * cart, and in some tests on to the payment. `refuse`, `lose`, `hold` and `answer` change how the
 * server responds, and `requests` tells what it was sent. Plain checks of the database and of
 * requests read at once, so a wait for something visible has to come before them.
 */
import type { Frame } from '@playwright/test';
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { stockOf } from '../../../backoffice/goods/shelves';
import { findService, Refusal } from '../../../backoffice/server/service';
import { asked, expect, reply, test, typeIn } from '../../../tools/testing';
import { tapAgain, type TestPhone } from '../../../tools/testing/phone';
import { after, saleOfTwo, scan, settleInCashier } from '../fixture';

/**
 * Refusals, losses and counts of requests go by this name, so it has to match the service that the
 * pages call.
 */
const checkout = 'miraBillsCheckoutService';

/**
 * Opens the list and unfolds the bill. The card is a locator, looked up at each use, so it still
 * finds the bill after the list has been drawn anew.
 */
async function findBill(phone: TestPhone, code: string, user = 'clerk') {
  const page = await phone.open('html/order/customer/order_list', { title: '退换货', user });
  const card = page.locator('.card', { hasText: code });
  await card.locator('[tap="toggleLines"]').click();
  return card;
}

/**
 * The name has to match exactly, because 同款换货 is also a part of 不同款换货. A name other than 部分退货 is
 * expected to open the exchange editor.
 */
async function openEditor(phone: TestPhone, code: string, name: string, user?: string): Promise<Frame> {
  const button = (await findBill(phone, code, user)).getByRole('button', { name, exact: true });
  return after(phone, () => button.click(), `order/customer/${name === '部分退货' ? 'return' : 'exchange'}`);
}

/**
 * Types a quantity into the line at `nth`, counted from 0. Pieces that come back are negative:
 * "-1" takes back one.
 */
async function count(editor: Frame, quantity: string, nth = 0) {
  await editor.getByLabel('数量').nth(nth).click();
  await typeIn(editor.getByLabel('数量').nth(nth), quantity);
}

/**
 * `lines` counts what reaches the cart, which can be fewer than the editor shows, as lines left at
 * 0 stay behind. The list and the editor have to be closed by then.
 */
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
  // The quantity starts at 0, so one tap makes it -1, and the refund is the price of one piece.
  await editor.getByLabel('减一').first().click();
  await expect(editor.locator('.foot-bar')).toContainText(`应退 ¥${price}`);
  await toCashier(phone, editor, 1);
  await settleInCashier(phone, { supervisorCode: '1234' });
  expect(stockOf(db, '101', skuId).onHand).toBe(onHand + 1);
  // Exactly one return belongs to the sale, and its payment is negative because money goes out.
  expect(db.bills.filter(({ soldBillId }) => soldBillId === sold.id)).toMatchObject([
    { payments: [{ payType: 'CASH', amount: -price }] },
  ]);

  const bill = await findBill(phone, sold.code);
  await expect(bill.locator('.style').first()).toContainText('已退1件');
  editor = await openEditor(phone, sold.code, '部分退货');
  // Two were sold and one has come back, so -1 is the lowest quantity left. The -2 is refused and
  // gives way to 0.
  await count(editor, '-2');
  await phone.expectToast('退货数量不能小于-1');
  await expect(editor.getByLabel('数量').first()).toHaveValue('0');
});

test('who comes back from an operation finds the bill unfolded, with what has come back meanwhile', async ({ phone }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const card = await findBill(phone, sold.code);
  const goods = card.locator('.style').first();
  await after(phone, () => card.getByRole('button', { name: '部分退货' }).click(), 'order/customer/return');
  const [line] = sold.lines;
  // The return is put straight into the database while the editor is open, so the list can show it
  // only by reading the lines again. `soldLineId` ties it to the line that was sold.
  const back = { ...line, id: 'back', soldLineId: line.id, quantity: -1, isReturn: true };
  db.bills.push({ ...sold, id: 'back', code: 'BACK', type: 1, soldBillId: sold.id, lines: [back] });
  await phone.back();
  await expect(goods).toContainText('已退1件');
  await expect(card.getByRole('button', { name: '部分退货' })).toBeVisible();
  // The bill that was unfolded by the page itself must still fold with a single tap.
  await card.locator('[tap="toggleLines"]').click();
  await expect(goods).toBeHidden();
});

test('an exchange gives out another size, which was not on the bill', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const bought = db.skus.find(({ id }) => id === sold.lines[0].skuId)!;
  // Another SKU of the same style and colour that has free stock, since it is to leave the store.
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
  // The two lines of the sale and the added one, which stands last and so has the index 2 below.
  await expect(editor.locator('.line')).toHaveCount(3);
  await count(editor, '1', 2);
  // One piece back and one out at the same price cancel each other.
  await expect(editor.locator('.foot-bar')).toContainText('差额 ¥0');
  // The goods are added with the quantity 0. The piece that goes out is counted by the 1 typed
  // afterwards.
  expect(phone.requests('B69T')).toEqual([
    expect.objectContaining({ op_type: '0', code: other.id, nums: '0', type: '3', old_id: sold.id }),
  ]);
  // The sale's second line was left at 0, so just the returned and the new piece arrive.
  await toCashier(phone, editor, 2);
  await settleInCashier(phone);
  expect(stocks()).toEqual([before[0] + 1, before[1] - 1]);
});

test('a quantity that is refused, by the page or the server, gives way to the saved one', async ({ phone }) => {
  const sold = saleOfTwo(phone.backoffice.db);
  phone.refuse(`${checkout}.UpdateReturnsubTmp`, '', 1);
  const editor = await openEditor(phone, sold.code, '部分退货');
  // The first five are turned down by the page: no whole number, no number, nothing, above 0, and
  // below the -2 that were sold. Only -1 reaches the server, which refuses it once, so a single
  // request is expected below.
  for (const typed of ['1.5', 'a', '', '1', '-3', '-1']) {
    await count(editor, typed);
    await expect(editor.getByLabel('数量').first()).toHaveValue('0');
  }
  await phone.expectToast('更新明细数据失败');
  expect(phone.requests(`${checkout}.UpdateReturnsubTmp`)).toEqual([expect.objectContaining({ op_type: '1', value: -1 })]);

  await editor.getByLabel('删除').first().click();
  await reply(phone, '确定删除该商品？');
  await expect(editor.locator('.line')).toHaveCount(1);
  // The beginning of a SKU's id is no valid code. The whole id brings the deleted line back.
  await scan(phone, editor, sold.lines[0].skuId.slice(0, 8));
  await phone.expectToast('请扫描正确的商品条码');
  await typeIn(editor.locator('#sku'), sold.lines[0].skuId);
  await expect(editor.locator('.line')).toHaveCount(2);
});

test('a piece that is taken back without an answer shows in its line', async ({ phone }) => {
  const editor = await openEditor(phone, saleOfTwo(phone.backoffice.db).code, '部分退货');
  // The server carries out the change and just its answer is lost. The line has to show -1 all the
  // same, or the clerk would take the piece back twice.
  phone.lose(`${checkout}.UpdateReturnsubTmp`, 'answer');
  await editor.getByLabel('减一').first().click();
  await expect(editor.locator('.foot-bar')).toContainText('应退');
  await expect(editor.getByLabel('数量').first()).toHaveValue('-1');
  await phone.expectToast('没有收到答复，可能已经成功');
});

test('what is entered while a change is saved is saved after it, and the bill is made of all', async ({ phone }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const editor = await openEditor(phone, sold.code, '部分退货');
  const update = `${checkout}.UpdateReturnsubTmp`;
  // Holds back the answer to the first update, so that all the entries below are made while a
  // change is still being saved.
  const goOn = phone.hold(update);
  await editor.getByLabel('数量').first().fill('-1');
  await editor.getByLabel('数量').last().click();
  await editor.getByLabel('数量').last().pressSequentially('-1');
  await editor.getByLabel('备注').first().click();
  await editor.getByLabel('备注').first().pressSequentially('起球');
  // This tap also leaves the field, whose text has to be saved too.
  await editor.getByLabel('减一').first().click();
  await expect(editor.getByLabel('数量').first()).toHaveValue('-2');
  // The former balance belongs to the former quantities.
  await expect(editor.locator('.balance')).toHaveText('…');
  await editor.getByRole('button', { name: '去收银' }).click();
  // The later changes wait their turn: while the first is unanswered, no second one is sent.
  await expect.poll(() => phone.requests(update)).toHaveLength(1);
  goOn();
  await expect.poll(() => phone.windows()).toContain('shop_cart');
  // The order of entry is kept: -1 on the first line, -1 on the second, the remark, then -2 on the
  // first. The tap on 去收银 came before the release, yet the bill holds all of it.
  expect(phone.requests(update).map(({ value }) => value)).toEqual([-1, -1, '起球', -2]);
  expect(currentBill(db, '101', 0).lines).toMatchObject([{ quantity: -2, remark: '起球' }, { quantity: -1 }]);
});

test('the bill gets the remark that stands in the field, also after the server has refused it once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const editor = await openEditor(phone, sold.code, '部分退货');
  const [quantity, remark] = ['数量', '备注'].map((name) => editor.getByLabel(name).first());
  await editor.getByLabel('减一').first().dblclick();
  await expect(quantity).toHaveValue('-2');
  const update = `${checkout}.UpdateReturnsubTmp`;
  // Refused once. The emptied remark that follows must not be replaced by the refused text when
  // the quantity changes.
  phone.refuse(update, '备注太长', 1);
  await typeIn(remark, '起球');
  await phone.expectToast('备注太长');
  await typeIn(remark, '');
  await editor.getByLabel('加一').first().click();
  await expect(quantity).toHaveValue('-1');
  await expect(remark).toHaveValue('');

  // This time the refused text stays in the field. The bill gets it although nobody types it
  // again, so it has to be sent once more before the bill is made.
  phone.refuse(update, '请稍后再试', 1);
  await typeIn(remark, '脱线');
  await phone.expectToast('请稍后再试');
  const goOn = phone.hold(update);
  await editor.getByLabel('减一').first().click();
  await editor.getByRole('button', { name: '去收银' }).click();
  goOn();
  await expect.poll(() => phone.windows()).toContain('shop_cart');
  expect(currentBill(db, '101', 0).lines).toMatchObject([{ quantity: -2, remark: '脱线' }]);
});

test('on a bad line the bill gets no quantity that nobody has seen, and the remark that was typed', async ({ phone }) => {
  const { db } = phone.backoffice;
  const editor = await openEditor(phone, saleOfTwo(db).code, '部分退货');
  const [quantity, remark] = ['数量', '备注'].map((name) => editor.getByLabel(name).first());
  const createBill = () => tapAgain(editor.getByRole('button', { name: '去收银' }));
  const update = `${checkout}.UpdateReturnsubTmp`;
  await editor.getByLabel('减一').first().click();
  await expect(editor.locator('.foot-bar')).toContainText('应退');
  phone.refuse(update, '请稍后再试', 1);
  // The change to -2 is refused, and the reading of the lines that would correct the field fails
  // too. The field now shows -2 while the server holds -1.
  phone.refuse('B69Q', '系统繁忙', 1);
  await editor.getByLabel('减一').first().click();
  await phone.expectToast('系统繁忙');
  await expect(quantity).toHaveValue('-2');
  // The first tap makes no bill but shows the saved -1, so that the clerk sees the quantity before
  // going on.
  await createBill();
  await expect(quantity).toHaveValue('-1');

  // Loses two updates on their way: the counter passes 2 and 1 as lost, and at 0 the third goes
  // through. These are the typed remark and the first attempt to make the bill. The second attempt
  // succeeds.
  let lost = 2;
  phone.lose(update, () => (lost-- > 0 ? 'request' : undefined));
  await typeIn(remark, '起球');
  await phone.expectToast('没有收到答复，可能已经成功');
  await createBill();
  await phone.expectToast('没有收到答复，可能已经成功');
  await createBill();
  await expect.poll(() => phone.windows()).toContain('shop_cart');
  expect(currentBill(db, '101', 0).lines).toMatchObject([{ quantity: -1, remark: '起球' }]);
});

test('lines outlast a failed reading, and a remark that the server never takes does not stand in the way', async ({ phone }) => {
  const { db } = phone.backoffice;
  const editor = await openEditor(phone, saleOfTwo(db).code, '部分退货');
  const remark = editor.getByLabel('备注').first();
  // The reading of the lines is held back and then fails, while the remark is being typed. The
  // failure must neither empty the field nor take the cursor out of it, so that the next character
  // still joins the first.
  const late = phone.hold('B69Q', undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await editor.getByLabel('减一').first().click();
  await remark.pressSequentially('起');
  late();
  await phone.expectToast('系统繁忙');
  await remark.pressSequentially('球');
  await expect(remark).toHaveValue('起球');
  phone.answer('B69Q', findService('B69Q')!.handler);

  const update = `${checkout}.UpdateReturnsubTmp`;
  // Refuses the remarks, which come with the `op_type` 4, each time. Quantities still go to the
  // usual handler.
  phone.answer(update, (ask) =>
    ask.text('op_type') === '4' ? Promise.reject(new Refusal('备注太长')) : findService(update)!.handler(ask),
  );
  await remark.press('Enter');
  await phone.expectToast('备注太长');
  // The remark is tried once more and refused again. After that the field gives way to the saved,
  // empty remark, and the next tap isn't held up by it.
  await editor.getByRole('button', { name: '去收银' }).click();
  await phone.expectToast('备注太长');
  await expect(remark).toHaveValue('');

  // A colleague has settled the store's bill, for which these lines were begun.
  currentBill(db, '101', 0).state = 'settled';
  await tapAgain(editor.getByRole('button', { name: '去收银' }));
  await asked(phone, '收银台的单据已由同事结账');
  // A toast would hide that message.
  expect(await phone.toasts()).toEqual([]);
  await reply(phone, '收银台的单据已由同事结账', '返回');
  await expect.poll(() => editor.isDetached()).toBe(true);
});

test('goods that were refused or deleted can be entered again', async ({ phone }) => {
  const sold = saleOfTwo(phone.backoffice.db);
  const [{ skuId }] = sold.lines;
  const editor = await openEditor(phone, sold.code, '部分退货');
  const enterCode = () => typeIn(editor.locator('#sku'), skuId);
  // The second round shows that the page answers the same code again, and doesn't take it for one
  // that is still being dealt with.
  for (const _ of [1, 2]) {
    await enterCode();
    await phone.expectToast('该商品已在明细中，请直接填写数量');
  }
  await editor.getByLabel('删除').first().click();
  await reply(phone, '确定删除该商品？');
  await expect(editor.locator('.line')).toHaveCount(1);
  await enterCode();
  await expect(editor.locator('.line')).toHaveCount(2);
});

test('the answer to one code leaves the next one in the box alone, and the first counts once', async ({ phone }) => {
  const sold = saleOfTwo(phone.backoffice.db);
  const [{ skuId }] = sold.lines;
  const editor = await openEditor(phone, sold.code, '部分退货');
  const box = editor.locator('#sku');
  // While the answer is held back, the field is left three times with the same code in it. One
  // request to add the goods has to come of that.
  const late = phone.hold('B384');
  for (const _ of [1, 2]) await typeIn(box, skuId);
  await box.focus();
  await box.blur();
  await box.fill('WTX1');
  late();
  await phone.expectToast('该商品已在明细中，请直接填写数量');
  // The late answer belongs to the former code, so it must not empty the box or overwrite what has
  // been typed since.
  await expect(box).toHaveValue('WTX1');
  expect(phone.requests('B69T')).toHaveLength(1);
});

test("two clerks who take back the same sale don't change each other's lines", async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const mine = await openEditor(phone, sold.code, '部分退货');
  await mine.getByLabel('减一').first().click();
  await expect(mine.locator('.foot-bar')).toContainText('应退');
  const theirs = await openEditor(colleague, sold.code, '部分退货', 'manager');
  // The colleague starts at 0 although the first clerk has already taken back a piece of the same
  // sale.
  await expect(theirs.getByLabel('数量').first()).toHaveValue('0');
  await theirs.getByLabel('减一').last().click();
  await expect(theirs.locator('.foot-bar')).toContainText('应退');
  await toCashier(phone, mine, 1);
  // The first clerk's lines are in the store's open bill by now. The second attempt is refused,
  // and the bill keeps the single line of the first clerk.
  await theirs.getByRole('button', { name: '去收银' }).click();
  await colleague.expectToast('同事正在收银台办理该单据的退换货，请先结账或清空');
  expect(currentBill(db, '101', 0).lines).toMatchObject([{ skuId: sold.lines[0].skuId, quantity: -1 }]);
});

test("a whole return is asked about, and doesn't take a cart that holds a sale", async ({ phone }) => {
  const { db } = phone.backoffice;
  const sold = saleOfTwo(db);
  const open = currentBill(db, '101', 0);
  // A sale that isn't settled yet lies in the cart, which makes the server refuse the whole
  // return.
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
  // A single request, although the question was asked twice: the cancelled one sent nothing.
  expect(phone.requests(`${checkout}.CheckOutInsertReturn`)).toEqual([
    expect.objectContaining({ op_type: '2', all: 1, bill_id: open.id }),
  ]);
  open.lines = [];
  // After the refusal the list was read anew, and the bill is still unfolded.
  await tap();
  await reply(phone, '确定要整单退货？');
  await expect.poll(() => phone.windows()).toContain('shop_cart');
  // A whole return takes back all pieces of both lines, two and one.
  expect(open.lines.map(({ quantity }) => quantity)).toEqual([-2, -1]);
});

// A lost request never reached the server, so the quantity is still 0. After a lost answer the
// change is saved, and the line shows -1.
for (const [loss, shown] of [
  ['request', '0'],
  ['answer', '-1'],
] as const) {
  test(`after a lost ${loss} the editor shows the quantity that the bill would be made of`, async ({ phone }) => {
    const sold = saleOfTwo(phone.backoffice.db);
    const editor = await openEditor(phone, sold.code, '部分退货');
    phone.lose(`${checkout}.UpdateReturnsubTmp`, loss);
    await count(editor, '-1');
    // The lines are read once on opening and once after the loss. The count has to be reached, and
    // the list be usable again, before the value is worth checking.
    await expect.poll(() => phone.requests('B69Q')).toHaveLength(2);
    await expect(editor.locator('.list')).not.toHaveAttribute('inert');
    await expect(editor.getByLabel('数量').first()).toHaveValue(shown);

    phone.lose(`${checkout}.UpdateReturnsubTmp`, loss);
    await typeIn(editor.getByLabel('备注').first(), '起球');
    await expect.poll(() => phone.requests('B69Q')).toHaveLength(3);
    await expect(editor.locator('.list')).not.toHaveAttribute('inert');
    // Typed text stays in the field in both cases, even when the server never received it.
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
  // The double tap must lead to one request, as a second one could return the goods twice.
  await editor.getByRole('button', { name: '去收银' }).dblclick();
  await reply(phone, '没有收到答复，商品可能已加入收银台', '去核对');
  await expect((await phone.page('html/shop/shop_cart_frame')).locator('.line')).toHaveCount(1);
  await settleInCashier(phone);
  expect(phone.requests(`${checkout}.CheckOutInsertReturn`)).toHaveLength(1);
  // One piece more and not two: what the server did before its answer was lost is settled, not
  // repeated.
  expect(stockOf(db, '101', skuId).onHand).toBe(onHand + 1);
});

test("who is no store's user is left without an overlay", async ({ phone }) => {
  // One sale is made up, so that this user has a row to tap. `prepare` ends before it shows the
  // loader, because there is no cashier to prepare for.
  phone.answer('B571', () => ({ total: 1, data: [{ P0670_ID: '1', BILL_ID: '1' }] }));
  const page = await phone.open('html/order/customer/order_list', { title: '退换货', user: 'office' });
  await page.locator('[tap="toggleLines"]').click();
  await page.getByText('部分退货').click();
  // The trial tap below checks that the row can be reached without tapping it, which would fail
  // under a remaining overlay.
  await expect(page.getByRole('status')).toBeHidden();
  // An overlay would stand in this tap's way.
  await page.locator('[tap="toggleLines"]').click({ trial: true });
  expect(phone.requests('B474')).toEqual([]);
});
