/*
 * Works through the pick order pages as a clerk would, on a test phone with its own back office.
 * The tests check what the pages show, and also which requests were sent or what became of the
 * order and the stock. Failures are arranged through `phone`: an answer can be lost, refused, held
 * back or replaced. That has to be done before the tap that sends the request.
 */
import { stockOf } from '../../../backoffice/goods/shelves';
import type { PickOrder } from '../../../backoffice/orders/tables/pickOrders';
import { choose, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { after, clerkOf, pickOrder, scan } from '../fixture';

const picks = 'Hux.ECKelo.API.dll/Hux.ECKelo.API';
const stocks = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotSkuStockInfo';

/**
 * `row` and `actions` are locators, which look their elements up anew at each use, so they outlast
 * a redrawn list. `tap` returns a function, because `after` has to do the tapping itself;
 * elsewhere it is called at once, as in `tap('接单')()`.
 */
async function openList(phone: TestPhone, order: PickOrder) {
  const page = await phone.open('html/order/fullorder/list_process', { title: '全渠道订单中心' });
  const row = page.locator(`[picksub_id="${order.id}"]`);
  const tap = (name: string) => () => row.getByRole('button', { name }).click();
  return { page, row, tap, actions: row.getByRole('button') };
}

test('an order is accepted, scanned piece by piece and sent: its actions change, and the stock is lower', async ({ phone }) => {
  // The test passes through several pages, so it gets 90 seconds.
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const order = pickOrder(db, 'toAccept');
  // A function, because the stock is read twice: `before` keeps the figures from the start, and
  // the last line compares them with the new ones.
  const onHand = () => order.lines.map(({ skuId }) => stockOf(db, '101', skuId).onHand);
  const before = onHand();
  const { row, tap, actions } = await openList(phone, order);
  await expect(row.locator('.stock')).toHaveText(before.map(String));
  await expect(actions).toHaveText(['驳回', '接单']);
  await tap('接单')();
  await reply(phone, '确定要接此订单吗？');
  await expect(actions).toHaveText(['退回客服', '验货']);

  const check = await after(phone, tap('验货'), 'order/fullorder/order_check');
  // Barcodes are scanned here, while other tests type the id of the SKU. Both have to find the
  // line.
  const [one, two] = order.lines.map(({ skuId }) => db.skus.find(({ id }) => id === skuId)!.barcode);
  // No parcel at all isn't possible, so the scan below must carry 1 instead of this 0.
  await check.getByLabel('拆包数量').fill('0');
  await scan(phone, check, one);
  await expect(check.locator('.scanned')).toHaveText(['1/1', '0/2']);
  expect(phone.requests(`${picks}/EC_Upd_DepotPickClothingScan`)).toMatchObject([{ cut_nums: '1' }]);
  await check.getByText('完成验货').click();
  await reply(phone, '确定商品验货已完成？');
  // The lines want 1 and 2 pieces, and one piece has been scanned, so 2 are left.
  await phone.expectToast('还有2件商品未扫描');
  // The code is typed once and Enter pressed twice, which works only if the box keeps its text
  // after a scan.
  await check.locator('#code').fill(two);
  for (const count of ['1/2', '2/2']) {
    await check.locator('#code').press('Enter');
    await expect(check.locator('.scanned').last()).toHaveText(count);
  }
  await tapAgain(check.getByText('完成验货'));
  await reply(phone, '确定商品验货已完成？');
  await expect(actions).toHaveText(['退回客服', '发货']);

  const dialog = await after(phone, tap('发货'), 'order/fullorder/order_deliver_self');
  await dialog.getByRole('button', { name: '发货' }).click();
  // The parcel number is missed first and the clerk second, one toast at a time.
  await phone.expectToast('快递单号不能为空!');
  await scan(phone, dialog, 'SF1001');
  await dialog.getByRole('button', { name: '发货' }).click();
  await phone.expectToast('请选择发货导购!');
  await dialog.getByText('发货导购').click();
  await choose(phone, clerkOf(db).name);
  await expect(dialog.locator('output').last()).toHaveText(clerkOf(db).name);
  // While the list is held back, its buttons can disappear only through the page's own update.
  // Without this hold a quick answer would hide a missing update.
  const release = phone.hold(`${picks}/EC_Output_DepotPickList`);
  await dialog.getByRole('button', { name: '发货' }).click();
  await expect(actions).toHaveCount(0);
  release();
  await expect(row).toContainText('已发货');
  // Checked again after the release, because now the row comes from the server.
  await expect(actions).toHaveCount(0);
  expect(order).toMatchObject({ courierNo: 'SF1001', clerkId: clerkOf(db).id });
  expect(onHand()).toEqual([before[0] - 1, before[1] - 2]);
});

test('every step shows though its answer is lost, and the goods leave once', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const order = pickOrder(db, 'toAccept');
  // Leaves the order with its second line alone, the one with 2 pieces.
  const [line] = (order.lines = [order.lines[1]]);
  // With courier number and clerk already known, the dialog can send without further input.
  Object.assign(order, { courierNo: 'SF1001', clerkId: clerkOf(db).id });
  const { onHand } = stockOf(db, '101', line.skuId);
  // The server does the work of these steps, but the page doesn't hear of it. The names are spelt
  // as in the services, 'Accpet' included.
  for (const step of ['Accpet', 'ClothingScan', 'ScanSure', 'SendSure']) phone.lose(`${picks}/EC_Upd_DepotPick${step}`, 'answer');
  const { row, tap } = await openList(phone, order);
  await tap('接单')();
  await reply(phone, '确定要接此订单吗？');

  const check = await after(phone, tap('验货'), 'order/fullorder/order_check');
  for (const count of ['1/2', '2/2']) {
    await typeIn(check.locator('#code'), line.skuId);
    await expect(check.locator('.scanned')).toHaveText(count);
  }
  await check.getByText('完成验货').click();
  await reply(phone, '确定商品验货已完成？');
  await phone.expectToast('没有收到答复，可能已经成功');
  // After the doubtful check the page is still open, so the clerk goes back by hand. The row then
  // shows that the check did succeed.
  await phone.back();
  await expect(row).toContainText('待发货');

  const dialog = await after(phone, tap('发货'), 'order/fullorder/order_deliver_self');
  // The clerk's name shows that the dialog has been filled in. Sending earlier could fail for lack
  // of a clerk.
  await expect(dialog.getByText(clerkOf(db).name)).toBeVisible();
  await dialog.getByRole('button', { name: '发货' }).dblclick();
  await expect(row).toContainText('已发货');
  // Neither the double click nor the lost answer may lead to a second request. The stock below
  // falls by 2, not by 4.
  expect(phone.requests(`${picks}/EC_Upd_DepotPickSendSure`)).toHaveLength(1);
  expect(stockOf(db, '101', line.skuId).onHand).toBe(onHand - 2);
});

test('on a dead line a scanner waits for one piece, and then may leave', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toPick');
  const service = `${picks}/EC_Upd_DepotPickClothingScan`;
  let fail = () => {};
  // Stays pending until `fail()` is called, so the test decides when the first scan breaks off.
  const failed = new Promise<void>((resolve) => (fail = resolve));
  phone.answer(service, async () => {
    // The first request waits for `failed` and then gets the status 502. Any later one is left
    // without an answer for good.
    await (phone.requests(service).length > 1 ? new Promise(() => {}) : failed);
    return new Response('', { status: 502 });
  });
  const params = { picksub_id: order.id, order: {} };
  const check = await phone.open('html/order/fullorder/order_check', { title: '验货', params });
  await expect(check.locator('.scanned').first()).toBeVisible();
  const box = check.locator('#code');
  // Three pieces are scanned, but they are sent one after the other: the second waits for the end
  // of the first.
  for (const _ of [1, 2, 3]) await typeIn(box, order.lines[0].skuId);
  await box.focus();
  // The lines can't be read again after the failed scan, so the page has to offer a retry in place
  // of the old counts.
  phone.refuse(`${picks}/EC_Output_DepotPickClothingById`);
  await phone.back();
  // The page now waits for the scans that are on their way.
  await expect(box).not.toBeFocused();
  fail();
  await phone.expectToast('没有收到答复，请核对数量');
  // The first wish to leave isn't carried out after the failure, because the clerk has to check
  // the counts.
  expect(await phone.windows()).toEqual(['test']);
  // The second scan has gone out and hangs, which keeps the third one waiting.
  await expect.poll(() => phone.requests(service)).toHaveLength(2);
  // With the former counts the clerk would scan that piece twice.
  await expect(check.getByText('点击重新获取')).toBeVisible();
  // Going back again closes the page, although that second scan is still unanswered.
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test("an order that a colleague has handed back meanwhile isn't taken as accepted", async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toAccept');
  const { row, tap } = await openList(phone, order);
  // Here the request itself is lost, so the server doesn't accept the order. To the page it looks
  // the same as a lost answer.
  phone.lose(`${picks}/EC_Upd_DepotPickAccpet`, 'request');
  await tap('接单')();
  // The colleague acts while the confirmation is still open, after the row was drawn with its
  // button.
  order.state = 'rejected';
  await reply(phone, '确定要接此订单吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(row).toHaveCount(0);
  // The request for printing belongs to an accepted order, so it must not follow a doubtful
  // acceptance.
  expect(phone.requests(`${picks}/EC_Upd_DepotPickPrintOrder`)).toEqual([]);
});

test('a dialog that only edits the courier number answers it, and sends nothing', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toShip');
  const opener = await phone.open('html/order/center', { title: '单据中心' });
  // Not awaited yet: the promise is settled by the dialog's answer, which the steps below bring
  // about.
  const answer = opener.evaluate((params) => core.VekApiUI.ask({ url: 'html/order/fullorder/order_deliver_self', params }), {
    type: 'edit',
    picksub_id: order.id,
    order: { LOGISTICS_ID: 'SF' },
  });
  const dialog = await phone.page('html/order/fullorder/order_deliver_self');
  await dialog.getByLabel('快递单号').fill(' SF1 ');
  await expect(dialog.getByText('发货导购')).toBeHidden();
  await dialog.getByRole('button', { name: '确定' }).click();
  // The spaces around the number are gone, and the answer holds nothing else.
  expect(await answer).toEqual({ ship_id: 'SF1' });
  expect(order.state).toBe('toShip');
});

test('a rejected order leaves the list, with an entry for each line of its sub-order', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toAccept');
  // Refuses one request and gives no message, so the page shows its own text. The second try goes
  // through.
  phone.refuse(`${picks}/EC_Upd_BackTodoByPickDtl`, '', 1);
  const { page, row, tap } = await openList(phone, order);
  const reject = await after(phone, tap('驳回'), 'order/fullorder/order_reject');
  // Only the last line gets a reason. The entry of the first must be sent all the same, with an
  // empty one.
  await reject.getByText('原因').last().click();
  await choose(phone, '商品有瑕疵');
  await expect(reject.getByText('商品有瑕疵')).toBeVisible();
  await reject.getByText('确定').click();
  await phone.expectToast('驳回失败');
  await reject.getByText('确定').click({ delay: 300 });
  await expect(row).toHaveCount(0);
  // Other orders are still shown, so the row isn't missing merely because the list is empty.
  await expect(page.locator('.card').first()).toBeVisible();
  // Index 0 is the refused request, so index 1 is the one that counted.
  expect(JSON.parse(phone.requests(`${picks}/EC_Upd_BackTodoByPickDtl`)[1].data_json)).toEqual(
    order.lines.map(({ skuId }, at) => ({
      BILL_ID: order.subOrderId,
      CLOTHING_ID: skuId,
      DEPOT_ID: '101',
      REJECT_REASON: at ? '商品有瑕疵' : '',
    })),
  );
});

test("a SKU's stock is asked for once, and one that failed is not shown as 0", async ({ phone }) => {
  // Two lines with the same SKU must share one request.
  const SUBLIST = [{ CLOTHING_ID: 'A' }, { CLOTHING_ID: 'A' }];
  phone.answer(`${picks}/EC_Output_DepotPickList`, () => ({
    total: 1,
    data: [{ PICKSUB_ID: '1', SUBLIST, IS_SEND: 'true', IS_CHECK: 1 }],
  }));
  phone.refuse(stocks, '', 1);
  const page = await phone.open('html/order/fullorder/list_process', { title: '全渠道订单中心' });
  // `IS_CHECK` is the number 1 and counts, while the 'true' of `IS_SEND` doesn't.
  await expect(page.getByRole('button')).toHaveText(['验货']);
  await page.getByText('获取失败').last().click();
  await expect(page.locator('.stock')).toHaveText(['0', '0']);
  // One refused request and one retry make 2. Without sharing, the two lines would have caused 4.
  expect(phone.requests(stocks)).toHaveLength(2);
});

test('a changed courier outlasts the dialog, a clerk of another store is not the sender, and a customer can fetch', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  // The clerk belongs to store 102, while the order is handled in store 101.
  const order = Object.assign(pickOrder(db, 'toShip'), {
    courierId: 'SF',
    clerkId: db.users.find(({ storeId }) => storeId === '102')!.id,
  });
  const { row, tap } = await openList(phone, order);
  let dialog = await after(phone, tap('发货'), 'order/fullorder/order_deliver_self');
  await dialog.getByText('物流公司').click();
  await choose(phone, '韵达快递');
  await expect(dialog.getByText('韵达快递')).toBeVisible();
  await dialog.getByText('取消').click();
  // The dialog was cancelled, so this change reaches the list through the event `orderChanged` and
  // not through an answer.
  await expect(row).toContainText('韵达快递');

  dialog = await after(phone, tap('发货'), 'order/fullorder/order_deliver_self');
  await expect(dialog.getByText('韵达快递')).toBeVisible();
  await dialog.getByText('发货方式').click();
  await choose(phone, '顾客自提');
  await typeIn(dialog.getByLabel('顾客电话'), '12345678901');
  await phone.expectToast('手机号码有误，请重填');
  await dialog.getByRole('button', { name: '发货' }).click();
  // Her name isn't known here, but the server decides whether she may send the goods.
  await phone.expectToast('发货导购不是本店员工');
  await dialog.getByText('发货导购').click();
  await choose(phone, clerkOf(db).name);
  await expect(dialog.getByText(clerkOf(db).name)).toBeVisible();
  await dialog.getByRole('button', { name: '发货' }).click();
  await expect(row).toContainText('已自提');
  // The number was stored although it drew a warning, since the warning doesn't block.
  expect(order.pickup).toEqual({ name: '', tel: '12345678901', remark: '' });
});

test('when only the waybill of a check has failed, the check is not sent again', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toPick');
  // With all pieces scanned the server takes the check, and the waybill is the only step that can
  // fail.
  for (const line of order.lines) line.scanned = line.quantity;
  phone.refuse(`${picks}/EC_Upd_DepotPickPrintLogistics`, '', 1);
  const { tap } = await openList(phone, order);
  const check = await after(phone, tap('验货'), 'order/fullorder/order_check');
  // Turns on the printing of the waybill, without which the page would close right after the
  // check.
  await check.locator('.vek-switch').click();
  await check.getByText('完成验货').click();
  await reply(phone, '确定商品验货已完成？');
  await phone.expectToast('更新订单信息失败');
  // No confirmation has to be answered this time, because the check itself is skipped.
  await check.getByText('完成验货').click({ delay: 300 });
  await expect.poll(() => phone.windows()).toEqual(['test']);
  expect(phone.requests(`${picks}/EC_Upd_DepotPickScanSure`)).toHaveLength(1);
  expect(phone.requests(`${picks}/EC_Upd_DepotPickPrintLogistics`)[1]).toEqual({
    picksub_id: order.id,
    logistics_id: order.courierId,
    ship_id: '',
  });
});

test("the dialog with the opener's lists wants all three, and only answers", async ({ phone }) => {
  const params = {
    eventName: 'sent',
    logistics: [{ DEPARTMENT_USER_ID: 'SF', DEPARTMENT_NAME: '顺丰' }],
    clerks: [{ CLERK_ID: '7', CLERK_NAME: '小林' }],
  };
  const opener = await phone.open('html/order/center', { title: '单据中心' });
  // Awaited at the end, since the dialog first has to be filled in.
  const answer = opener.evaluate(
    (given) => core.VekApiUI.ask({ url: 'html/order/fullorder/order_deliver_logistics', params: given }),
    params,
  );
  const dialog = await phone.page('html/order/fullorder/order_deliver_logistics');
  await dialog.getByRole('button', { name: '发货' }).click();
  await phone.expectToast('请选择快递公司');
  await dialog.getByText('快递公司').click();
  await choose(phone, '顺丰');
  await dialog.getByLabel('快递单号').fill(' SF1 ');
  await dialog.getByText('发货人').click();
  await choose(phone, '小林');
  await expect(dialog.getByText('小林')).toBeVisible();
  await dialog.getByRole('button', { name: '发货' }).click();
  // The confirmation is looked for at the top of the phone and not inside the dialog's page.
  await phone.top.getByRole('button', { name: '确定' }).click();
  // The answer carries the ids behind the chosen names, and the parcel number without its spaces.
  expect(await answer).toEqual({ logistics_code: 'SF', logistics_billid: 'SF1', send_clerk: '7' });
});
