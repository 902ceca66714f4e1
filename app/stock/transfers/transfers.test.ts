/*
 * Plays whole journeys of clerks through the transfer and receiving pages on a simulated phone,
 * and compares what the pages show with the records in `phone.backoffice.db`. A test picks or
 * prepares a transfer there, opens a page by its path, then taps, types and answers questions.
 * `lose`, `refuse` and `hold` have to be set before the action whose request they are meant for,
 * and a held request goes on when the function that `hold` returned is called. Saves reach the
 * records some time after the tap, so a record is mostly polled before it is compared. Several
 * tests also write to a record while a page is open, which stands for a change made elsewhere.
 */
import { stockOf } from '../../../backoffice/goods/shelves';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, reply, test, typeIn } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';
import { clerkIn, enter, goodsToSend, openTransfer } from './fixture';

/**
 * `hold`, `refuse` and `requests` take a full service name like this one as well as a short code
 * such as `B83F`.
 */
const saveQuantity = 'miraBillsBusinessService.Bill.SaveSubMoveNotice';

// Follows one transfer through both stores. Two pieces are sent and one is received, so the stock
// of 101 ends two lower and that of 102 one higher.
test('goods go to another store, which gets one piece less', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const { sku, label } = goodsToSend(db);
  // A function, so that each call reads the stock anew while `before` keeps the first reading.
  // Index 0 is the sending store 101, index 1 the receiving store 102.
  const stocks = () => ['101', '102'].map((store) => stockOf(db, store, sku.id).onHand);
  const before = stocks();

  const list = await phone.open('html/order/allocation/send_list', { edition: 'ruvo', title: '调拨发货' });
  await expect(list.locator('.bill').first()).toBeVisible();
  const shell = await phone.page('base');
  const editor = await phone.opened('html/order/allocation/add', () => shell.locator('.rig-btn').click());
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => editor.getByText('收货店铺').click());
  await stores.getByText('[HZ02]').click();
  await expect(editor.getByText('[HZ02]')).toBeVisible();
  // Counted before the tap, because the first attempt does create the bill. Just its answer is
  // lost, so the page can't tell and has to ask before it sends the same again.
  const made = db.transfers.length;
  phone.lose('B83F', 'answer');
  await editor.getByText('创建单据').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  expect(db.transfers).toHaveLength(made + 1);
  await tapAgain(editor.getByText('创建单据'));
  await reply(phone, '仍要再提交一次吗？');
  await expect(editor.getByText('暂无数据，点击重新获取')).toBeVisible();

  const style = await phone.opened('html/order/allocation/allocation_style_input', () => enter(editor, '款号', sku.styleId));
  await enter(style, label, '2');
  await expect(style.locator('.total')).toHaveText('2');
  await style.getByText('完成').click();
  await expect(editor.locator('.total')).toHaveText('2');
  // A lost answer to the stock check ends the attempt with a plain request to retry. Unlike the
  // lost creation, it leaves no doubt whether something was done, so the second tap starts again
  // at the usual question.
  phone.lose('miraBillsBusinessService.Bill.CheckStock', 'answer');
  await editor.getByText('提交', { exact: true }).click();
  await reply(phone, '提交后不能撤回，确认要提交吗？');
  await phone.expectToast('服务器暂时没有响应，请重试');
  await tapAgain(editor.getByText('提交', { exact: true }));
  await reply(phone, '提交后不能撤回，确认要提交吗？');
  // The window that `phone.open` made is the one called `test`. When it is the last one left, the
  // editor has closed and the list can be used again.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // Sending takes the two pieces out of 101 at once. The stock of 102 must not move before the
  // goods are received there.
  expect(stocks()).toEqual([before[0]! - 2, before[1]]);
  const { code } = db.transfers.at(-1)!;
  await list.getByText('调拨历史').click();
  await expect(list.locator('.bill', { hasText: code })).toContainText('已发货');

  const arriving = await phone.open('html/order/receive/list', { edition: 'ruvo', title: '收货', user: clerkIn(db, '102') });
  const bill = await phone.opened('html/order/receive/receive_detail', () => arriving.getByText(code).click());
  // Takes the received quantity from 2 to 1. That difference is why the confirmation below asks
  // its question, and why 102 gains one piece and not two.
  await bill.locator('.card.line').getByLabel('减一').click();
  await expect(bill.locator('.received')).toHaveText('1');
  await bill.getByText('确认收货').click();
  await reply(phone, '收货数与发货数存在差异，确认要提交？');
  await expect.poll(stocks).toEqual([before[0]! - 2, before[1]! + 1]);
  await arriving.getByText('收货历史').click();
  const past = await phone.opened('html/order/common/detail', () => arriving.getByText(code).click());
  await expect(past.getByText('发货 2 件，少收 1 件')).toBeVisible();
});

test('each tap on a sign counts, a refused quantity gives way to the saved one, and the total follows', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  // The total before any change. The test returns to it: the cell used below starts empty, goes up
  // to 3 and ends at 0.
  const pieces = transfer.lines.reduce((sum, { quantity }) => sum + quantity, 0);
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  await expect(page.locator('.quantity').first()).toBeVisible();
  // A size without pieces shows an empty field, so the first `''` marks a cell that starts from
  // nothing. The transfer needs at least one such cell: otherwise `indexOf` gives -1 and `nth(-1)`
  // takes the last cell.
  const values = await page.locator('.quantity').evaluateAll((fields) => fields.map((one) => (one as HTMLInputElement).value));
  const cell = page.locator('.cell').nth(values.indexOf(''));
  const field = cell.locator('input');
  // With the save held back, the three taps fall into a time without any answer. The field has to
  // count them by itself, and the last request must carry the whole quantity 3, not a step of 1.
  const release = phone.hold(saveQuantity);
  for (let tap = 0; tap < 3; tap++) await cell.getByLabel('加一').click();
  // If the clerk saw no change, she would tap once more.
  await expect(field).toHaveValue('3');
  release();
  await expect(page.locator('.total')).toHaveText(String(pieces + 3));
  expect(phone.requests(saveQuantity).at(-1)!.nums).toBe(3);

  // The last argument limits the refusal to one request. The typed 5 is turned down, and the field
  // goes back to 3, the last quantity that was saved.
  phone.refuse(saveQuantity, '单据已锁定', 1);
  await typeIn(field, '5');
  await phone.expectToast('单据已锁定');
  await expect(field).toHaveValue('3');
  // `fill` doesn't leave the field, so both corrections are expected while the clerk is still
  // typing: leading zeros go, and a number that is too large becomes 0. That 0 is what Enter then
  // saves, which brings the total back to `pieces`.
  for (const [typed, left] of [
    ['007', '7'],
    ['100000', '0'],
  ] as const) {
    await field.fill(typed);
    await expect(field).toHaveValue(left);
  }
  await field.press('Enter');
  await expect(page.locator('.total')).toHaveText(String(pieces));
  await cell.getByLabel('减一').click();
  await phone.expectToast('数量不能小于0');

  await page.getByLabel('删除').first().click();
  await reply(phone, '确定要删除该商品么?');
  await expect(page.locator('.total')).not.toHaveText(String(pieces));
});

test('a bill goes out as it was left, however late the server gets the last tap', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  const { sku, label } = goodsToSend(db);
  // One line with one piece of goods that the store can send. Two taps must therefore make exactly
  // 3 in the shipped bill.
  transfer.lines = [{ ...transfer.lines[0]!, skuId: sku.id, quantity: 1 }];
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  const cell = page.locator('.cell', { has: page.getByLabel(label, { exact: true }) });
  const submit = page.getByText('提交', { exact: true });
  await expect(cell).toBeVisible();
  const release = phone.hold(saveQuantity);
  for (let tap = 0; tap < 2; tap++) await cell.getByLabel('加一').click();
  // The bill is submitted while the saves of the taps are still held. If it didn't wait for them,
  // it could go out with fewer than the 3 pieces that the clerk saw.
  await submit.click();
  release();
  await reply(phone, '提交后不能撤回，确认要提交吗？');
  await expect.poll(() => transfer.state).toBe('shipped');
  expect(transfer.lines.map(({ quantity }) => quantity)).toEqual([3]);
});

test('who gets no answer to the last step is sent to the list, and asked before she sends the same again', async ({
  phone,
  colleague,
}) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  const { sku } = goodsToSend(db);
  transfer.lines = [{ ...transfer.lines[0]!, skuId: sku.id, quantity: 1 }];
  // Read before anything is sent. The last check expects one piece less, which shows that the
  // goods left the stock once although the bill was submitted twice.
  const { onHand } = stockOf(db, '101', sku.id);
  const open = { title: '调拨', params: { p0670_id: transfer.id } };
  // Both clerks open the bill before it is sent. The colleague's page is not loaded again, so
  // later it still offers to delete a bill that has been shipped.
  const [page, other] = [
    await phone.open('html/order/allocation/add', open),
    await colleague.open('html/order/allocation/add', open),
  ];
  await expect(other.locator('.quantity').first()).toBeVisible();
  const send = async () => {
    await page.getByText('提交', { exact: true }).click({ delay: 300 });
    await reply(phone, '提交后不能撤回，确认要提交吗？');
  };
  // Here the request itself never arrives, so the transfer stays open. Further down the answer is
  // lost and the transfer is shipped. The page can't tell the two cases apart and shows the same
  // message for both.
  phone.lose('B832', 'request');
  await send();
  await reply(phone, '单据可能已经处理', '留在这里');
  expect(transfer.state).toBe('open');
  phone.lose('B832', 'answer');
  await send();
  // This question comes in the second round because the first sending had no answer. After it the
  // clerk chooses to check the list, which closes the page.
  await reply(phone, '仍要再提交一次吗？');
  await reply(phone, '单据可能已经处理', '去核对');
  await expect.poll(() => phone.windows()).toEqual([]);

  await other.getByText('删除', { exact: true }).last().click();
  await reply(colleague, '确定要删除该调拨发货单?');
  await colleague.expectToast('单据已提交，不能修改');
  expect([transfer.state, stockOf(db, '101', sku.id).onHand]).toEqual(['shipped', onHand - 1]);
});

test('what two clerks change on one bill adds up, and each row of its head keeps what was typed last', async ({
  phone,
  colleague,
}) => {
  test.slow();
  const { db } = phone.backoffice;
  const received = db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!;
  received.lines[0]!.quantity = 9;
  const arriving = { title: '收货', params: { p0670_id: received.id } };
  const pages = [];
  // Both pages are opened while 9 pieces are expected. The colleague takes one away and sees 8.
  // The first page still starts from 9, but its tap must lead to 7 and a difference of -2, so a
  // tap is booked as a step and not as a new quantity.
  for (const one of [phone, colleague]) pages.push(await one.open('html/order/receive/receive_detail', arriving));
  const lines = pages.map((page) => page.locator('.card.line').first());
  await expect(lines[1]!).toBeVisible();
  await lines[1]!.getByLabel('减一').click();
  await expect(lines[1]!.locator('.received')).toHaveText('8');
  await lines[0]!.getByLabel('减一').click();
  await expect(lines[0]!.locator('.received')).toHaveText('7');
  expect(received.lines[0]!.difference).toBe(-2);

  const transfer = openTransfer(db);
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  // Written straight into the record after the page was opened, as if by another clerk. Saving the
  // contact must not put the older phone number and remark back, and afterwards the page has to
  // show the new number.
  Object.assign(transfer, { tel: '13900001111', remark: '周五前送到' });
  await enter(page, '收货人', '王晓');
  await expect.poll(() => transfer.contact).toBe('王晓');
  expect(transfer).toMatchObject({ tel: '13900001111', remark: '周五前送到' });
  await expect(page.getByLabel('联系电话')).toHaveValue('13900001111');
  // After the save the page reads the head once more. It would see the next change there, and not ask.
  await expect.poll(() => phone.requests('B83B')).toHaveLength(3);
  // Now the row that was changed elsewhere is the one she types in. The stored text is no longer
  // the one the page had read, so she is asked. Keeping it puts that text into the field and
  // leaves the record alone.
  transfer.remark = '周六送到';
  await enter(page, '备注', '易碎');
  await reply(phone, '“备注”现在是“周六送到”，要换成“易碎”吗？', '保留');
  await expect(page.getByLabel('备注')).toHaveValue('周六送到');
  expect(transfer.remark).toBe('周六送到');
});

test('a text that could not be saved goes out once more before the bill does, and before she leaves', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  transfer.lines = [{ ...transfer.lines[0]!, skuId: goodsToSend(db).sku.id, quantity: 1 }];
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  // Refused once, so the address is not yet saved when she submits. The submission has to send it
  // again first, or the bill would be shipped without it.
  phone.refuse('B83F', '系统繁忙', 1);
  await enter(page, '收货地址', '湖滨路8号');
  await phone.expectToast('系统繁忙');
  await page.getByText('提交', { exact: true }).click();
  await reply(phone, '提交后不能撤回，确认要提交吗？');
  await expect.poll(() => transfer.state).toBe('shipped');
  expect(transfer.address).toBe('湖滨路8号');

  const received = db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!;
  // In the first round the second attempt, made on leaving, succeeds. In the second round that
  // attempt is refused too: the page stays open once, and the next step back closes it. The record
  // then still holds the text of the first round.
  for (const [words, refusals] of [
    ['少一件', 1],
    ['太长的备注', Infinity],
  ] as const) {
    const arriving = { title: '收货', params: { p0670_id: received.id } };
    const bill = await phone.open('html/order/receive/receive_detail', arriving);
    phone.refuse('B418', '系统繁忙', refusals);
    await typeIn(bill.getByLabel('差异备注').first(), words);
    await phone.expectToast('系统繁忙');
    await phone.back();
    // A change that the server never takes doesn't hold the clerk back for good.
    if (refusals > 1) {
      await phone.expectToast('系统繁忙');
      expect(await phone.windows()).toEqual(['test']);
      await phone.back();
    }
    await expect.poll(() => phone.windows()).toEqual([]);
    expect(received.lines[0]!.differenceRemark).toBe('少一件');
  }

  // After a scanned piece the lines are drawn anew.
  const bill = await phone.open('html/order/receive/receive_detail', { title: '收货', params: { p0670_id: received.id } });
  phone.refuse('B418', '系统繁忙', 1);
  // This text is refused once and exists just in the field when the scan below has the lines drawn
  // again. It must come through that and still reach the record.
  await typeIn(bill.getByLabel('差异备注').first(), '少两件');
  await phone.expectToast('系统繁忙');
  // Two refusals mean that the receipt remark can be taken at the third sending at the earliest.
  phone.refuse('BA4R', '系统繁忙', 2);
  await enter(bill, '收货备注', '外箱破损');
  await enter(bill, '条码', received.lines[0]!.skuId);
  await expect(bill.getByLabel('差异数量', { exact: true }).first()).toHaveValue('-1');
  await expect(bill.getByLabel('差异备注').first()).toHaveValue('少两件');
  expect(received.lines[0]!.differenceRemark).toBe('少两件');
  await phone.back();
  await expect.poll(() => received.receiveRemark).toBe('外箱破损');
});

test('goods are received once, though the answer is lost', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!;
  const page = await phone.open('html/order/receive/receive_detail', { title: '收货', params: { p0670_id: transfer.id } });
  await expect(page.locator('.card.line').first()).toBeVisible();
  // The goods are taken in, but the page doesn't hear of it. The count at the end makes sure that
  // it didn't send the receipt a second time by itself.
  phone.lose('B7SB', 'answer');
  // Without an answer to this check the clerk is warned of a difference, but can still take the goods in.
  phone.lose('B441', 'request');
  await page.getByText('确认收货').click();
  await reply(phone, '收货数与发货数存在差异，确认要提交？');
  await reply(phone, '单据可能已经处理', '去核对');
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(transfer.state).toBe('received');
  expect(phone.requests('B7SB')).toHaveLength(1);
});

test('two decimals where the company counts so', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Placed in front, so that it comes before any entry with the same code.
  db.parameters.unshift({ code: '1001', scopeId: '', value: '1' });
  const transfer = openTransfer(db);
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  const field = page.locator('.cell input').first();
  // The third decimal is rounded, not cut off: 1.256 becomes 1.26 and not 1.25.
  await typeIn(field, '1.256');
  await expect.poll(() => phone.requests(saveQuantity).at(-1)?.nums).toBe(1.26);
});

test('each change of a head is saved, but no head that could not be read', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  // Without a count the refusal lasts until the returned `allow` is called. While the head can't
  // be read its rows stay hidden, so there is nothing that could be saved over the real one.
  const allow = phone.refuse('B83B', '系统繁忙');
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  await expect(page.getByText('获取单据信息失败：系统繁忙')).toBeVisible();
  await expect(page.getByLabel('备注')).toBeHidden();
  allow();
  await page.getByText('重试').click();

  phone.refuse('B83F', '系统繁忙', 1);
  await enter(page, '备注', '周五前送到');
  await phone.expectToast('系统繁忙');
  await expect(page.getByLabel('备注')).toHaveValue('周五前送到');
  // The refused text is still in the field, and Enter sends it again although nothing new was
  // typed.
  await page.getByLabel('备注').press('Enter');
  await expect.poll(() => transfer.remark).toBe('周五前送到');
  await enter(page, '联系电话', '13900001111');
  await expect.poll(() => transfer.tel).toBe('13900001111');
  // Sent for a new phone number, yet the request also carries the remark. A save with an outdated
  // remark would therefore undo the one before.
  expect(phone.requests('B83F').at(-1)).toMatchObject({ P0670_ID: transfer.id, BILL_REMARK: '周五前送到', depot_id: '101' });

  // Each change sends the whole head. It must not bring back what the change before has replaced.
  const release = phone.hold('B83F');
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => page.getByText('收货店铺').click());
  await typeIn(stores.getByPlaceholder('店铺名称或编号'), '');
  await stores.getByText('[SH02]').click();
  await enter(page, '备注', '易碎');
  release();
  await expect.poll(() => transfer.remark).toBe('易碎');
  expect(db.stores.find(({ id }) => id === transfer.toStoreId)!.code).toBe('SH02');
});

test('only styles come onto a transfer, and what the stock lacks does not go out', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  const { sku } = goodsToSend(db);
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  // A clerk who taps elsewhere doesn't want the sheet of the style yet.
  await page.getByLabel('款号').fill(sku.styleId);
  await page.getByLabel('款号').blur();
  await enter(page, '款号', sku.id.toLowerCase());
  await phone.expectToast(`【${sku.id}】请输入商品编号`);
  await expect(page.getByLabel('款号')).toHaveValue('');
  await enter(page, '款号', 'XYZ');
  // The two requests are the SKU's code and `XYZ`. The style that was filled in and then left
  // without Enter asked for nothing.
  await expect.poll(() => phone.requests('B384').length).toBe(2);
  expect(phone.requests('BC8G'), 'nothing is noted on the cashier bill').toEqual([]);

  // Raised in the record far above the stock, behind the open page. The stock check has to stop
  // the bill before `B832` is called.
  transfer.lines[0]!.quantity = 500;
  await page.getByText('提交', { exact: true }).click();
  await reply(phone, '提交后不能撤回，确认要提交吗？');
  await expect.poll(async () => (await phone.toasts()).join()).toContain('库存不足');
  expect(phone.requests('B832')).toEqual([]);
  expect(transfer.state).toBe('open');
});

test('a new bill waits for the store that sends it, and nothing opens for a code once she has left', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Keeps back the details of the sending store while the clerk already creates the bill. The
  // creation has to wait for them, because its request must name that store.
  const late = phone.hold('B7XL');
  const page = await phone.open('html/order/allocation/add', { title: '新增调拨发货单' });
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => page.getByText('收货店铺').click());
  await stores.getByText('[HZ02]').click();
  await expect(page.getByText('[HZ02]')).toBeVisible();
  await page.getByText('创建单据').click();
  late();
  await expect(page.getByText('暂无数据，点击重新获取')).toBeVisible();
  // Matching against a list with one element also proves that exactly one creation was sent. The
  // pattern `.` accepts any name that isn't empty.
  expect(phone.requests('B83F')).toMatchObject([{ BILL_SETDATE: day(), SET_DEPARTMENT_NAME: expect.stringMatching('.') }]);

  // The answer for the style is let go once the page is gone, so it arrives when there is no page
  // left to open a sheet from.
  const unknown = phone.hold('B384');
  await enter(page, '款号', goodsToSend(db).sku.styleId);
  await phone.back();
  await expect.poll(() => page.isDetached()).toBe(true);
  unknown();
});

test('lines beyond the first hundred are shown too', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = openTransfer(db);
  // Takes one SKU from each of 101 styles, so that each makes a line of its own, one more than the
  // first hundred.
  const skus = db.styles.slice(0, 101).map(({ id }) => db.skus.find(({ styleId }) => styleId === id)!);
  transfer.lines = skus.map(({ id }) => ({ ...transfer.lines[0]!, id, skuId: id }));
  phone.refuse('B342');
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  await expect(page.locator('.line')).toHaveCount(100);
  expect(phone.requests('B341').length, 'sizes are asked for when they come into sight').toBeLessThan(20);
  await page.locator('.line').last().scrollIntoViewIfNeeded();
  await expect(page.locator('.line')).toHaveCount(101);
});

test('a difference at receipt is never more than what was sent, and scans add to it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!;
  const [line] = transfer.lines;
  // With 2 pieces sent, -2 is the lowest difference allowed, and it means that nothing was
  // received.
  line!.quantity = 2;
  const page = await phone.open('html/order/receive/receive_detail', { title: '收货', params: { p0670_id: transfer.id } });
  const first = page.locator('.card.line').first();
  const field = first.getByLabel('差异数量');
  // A fraction, a plus sign, letters, an empty field and a number below -2 all fall back to 0. The
  // page decides this alone: no request for `B417` goes out.
  for (const wrong of ['1.5', '+2', 'abc', '', '-3']) {
    await typeIn(field, wrong);
    await expect(field).toHaveValue('0');
  }
  await phone.expectToast('少收数已超出发货数');
  expect(phone.requests('B417')).toEqual([]);
  await typeIn(field, '-2');
  await expect(first.locator('.received')).toHaveText('0');
  await typeIn(field, '0');
  await expect(first.locator('.received')).toHaveText('2');

  await expect(page.getByText('店铺调拨')).toBeVisible();
  await enter(page, '收货备注', '外箱破损');
  await expect.poll(() => transfer.receiveRemark).toBe('外箱破损');

  // A scan counts with what was chosen when it was made. The lines are read anew only when nobody is typing there.
  const release = phone.hold('B384');
  await enter(page, '条码', db.skus.find(({ id }) => id === line!.skuId)!.barcode);
  await page.getByText('多收').click();
  await first.getByLabel('差异备注').fill('箱内少一件');
  release();
  await expect.poll(() => line!.difference).toBe(-1);
  await first.getByLabel('差异备注').press('Enter');
  await expect(first.locator('.received')).toHaveText('1');
  expect(line!.differenceRemark).toBe('箱内少一件');

  // Raises the quantity for the next scan from 1 to 3. It now counts as surplus, so the difference
  // goes from -1 to 2, and 4 pieces are received where 2 were sent.
  for (let tap = 0; tap < 2; tap++) await page.locator('.scan-entry').getByLabel('加一').click();
  await enter(page, '条码', db.skus.find(({ id }) => id === line!.skuId)!.barcode);
  await expect(first.locator('.received')).toHaveText('4');
  // A tap on a sign while a scanned piece is still on its way.
  const book = phone.hold('B432');
  await enter(page, '条码', line!.skuId);
  await expect.poll(() => phone.requests('B432')).toHaveLength(3);
  await first.getByLabel('加一').click();
  // Gives the tap time to act while the scan is still held. Without the pause the two might not
  // overlap.
  await page.waitForTimeout(300);
  book();
  await expect.poll(() => line!.difference).toBe(6);
  // The tap on the sign is not among these requests, which hold just the three scans in their
  // order.
  expect(phone.requests('B432').map(({ clothing_id, add_num }) => [clothing_id, add_num])).toEqual([
    [line!.skuId, '-1'],
    [line!.skuId, '3'],
    [line!.skuId, '3'],
  ]);
  await enter(page, '条码', line!.skuId.slice(0, 8));
  await phone.expectToast('请扫描正确的商品条码');
});

test('what is half typed in a head stays in its row and out of other saves, and nobody is asked about her own words', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const transfer = Object.assign(openTransfer(db), { tel: '', address: '', waybill: '' });
  // The server writes some texts in its own way.
  phone.answer('B83B', async (ask) => {
    // Runs the real handler and changes one field of its result, so that the remark comes back in
    // capitals and cut to four characters.
    const head = (await findService('B83B')!.handler(ask)) as Record<string, string>;
    return { ...head, BILL_REMARK: transfer.remark.toUpperCase().slice(0, 4) };
  });
  const page = await phone.open('html/order/allocation/add', { title: '调拨', params: { p0670_id: transfer.id } });
  const [tel, remark] = [page.getByLabel('联系电话'), page.getByLabel('备注')];
  // The contact is being saved while the phone number is half typed. Reading the head afterwards
  // must not wipe out `139`, and the unfinished number must not be saved with the contact.
  let release = phone.hold('B83F');
  await enter(page, '收货人', '王晓');
  await tel.pressSequentially('139', { delay: 50 });
  release();
  await expect.poll(() => transfer.contact).toBe('王晓');
  // By now the head was read three times: at first, before the change, and after it.
  await expect.poll(() => phone.requests('B83B')).toHaveLength(3);
  await tel.pressSequentially('00001111', { delay: 50 });
  expect(transfer.tel).toBe('');
  // The same with the next row: leaving the phone number saves it, while the address is typed
  // during that save.
  release = phone.hold('B83F');
  await page.getByLabel('收货地址').click();
  await page.getByLabel('收货地址').pressSequentially('湖滨路8号', { delay: 50 });
  release();
  await expect.poll(() => transfer.tel).toBe('13900001111');
  await remark.click();
  await expect.poll(() => transfer.address).toBe('湖滨路8号');
  // Both texts come back as `123X`, which is not what she typed. The page must not take this for a
  // change by someone else, so the second text has to be saved without a question.
  for (const words of ['123x周五前', '123x周六前']) {
    await enter(page, '备注', words);
    await expect.poll(() => transfer.remark).toBe(words);
    await expect(remark).toHaveValue('123X');
  }
  // Clicking through rows without typing must not save anything, even though the remark shown
  // differs from the stored one.
  const saved = phone.requests('B83F').length;
  for (const label of ['收货地址', '备注', '联系电话']) await page.getByLabel(label).click();
  await page.getByLabel('联系电话').blur();
  expect(phone.requests('B83F')).toHaveLength(saved);
  expect(transfer).toMatchObject({ contact: '王晓', tel: '13900001111', address: '湖滨路8号' });

  // The clerk corrects a text whose answer is still missing, and is then lost.
  release = phone.hold('B83F', undefined, async (ask) => {
    await findService('B83F')!.handler(ask);
    return new Response('', { status: 502 });
  });
  for (const name of ['王小', '王小明']) await enter(page, '收货人', name);
  release();
  await expect.poll(() => transfer.contact).toBe('王小明');
});
