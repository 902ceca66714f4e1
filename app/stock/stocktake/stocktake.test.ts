/*
 * Plays the stock-take through on simulated phones against a simulated back office, from the first
 * count to the corrected stock. The tests open windows, tap and type as a clerk would, then
 * compare the page with the records in `db` and with the requests that went out. Slow, lost and
 * refused answers are staged with `hold`, `lose`, `refuse` and `answer`, which have to be set
 * before the tap they are meant for. Records are often changed directly in `db` to stand for the
 * work of somebody else.
 */
import type { Frame } from '@playwright/test';
import { stockOf } from '../../../backoffice/goods/shelves';
import { findService } from '../../../backoffice/server/service';
import { asked, choose, expect, reply, test, typeIn } from '../../../tools/testing';
import { tapAgain, type TestPhone } from '../../../tools/testing/phone';
import { enter, goodsToSend, labelOf, openTransfer } from '../transfers/fixture';
import { allRights, stocktakeIn } from './fixture';

const rightsService = 'miraBillsPowerService.power.QueryPowerByUserStoreService';

/** Chooses from the sheet that a tap opens. */
async function settle(phone: TestPhone, page: Frame, entry: string): Promise<void> {
  // The tap is passed as a function, so that waiting for the new window begins before the tap can
  // open it.
  const sheet = await phone.opened('html/order/inventory/more-ops', () =>
    tapAgain(page.getByText('更多', { exact: true }).first()),
  );
  await sheet.getByText(entry, { exact: true }).click();
}

/**
 * The rights travel in the window's parameters, so a test can open the editor with fewer of them
 * than the default.
 */
const openEditor = (phone: TestPhone, id: string, right: object = allRights) =>
  phone.open('html/order/inventory/inventory_add', { title: '新增盘点', params: { V_BILL_NO: id, right } });

// Goes the whole way of one bill: 9 pieces by style and 2 by scanner make 11, then the differences
// are made, confirmed and submitted. At the end the stock on hand must be 9 and 2, whatever it was
// before.
test('a clerk counts by style and by scanner, confirms the differences and submits: the stock equals the count', async ({
  phone,
}) => {
  test.setTimeout(120_000);
  const { db } = phone.backoffice;
  const { sku, label } = goodsToSend(db);
  // Another style than the one counted by hand, so the scanned pieces can't mix with the 9 typed
  // ones and both results can be checked apart.
  const other = db.stock.find(({ storeId, skuId, free }) => storeId === '101' && free > 4 && !skuId.startsWith(sku.styleId))!;
  const scanned = db.skus.find(({ id }) => id === other.skuId)!;
  // The count finds only one size of each colour. If others were promised to customers, the bill could not be submitted.
  for (const shelf of db.stock) if (shelf.storeId === '101') shelf.free = shelf.onHand;

  const list = await phone.open('html/order/inventory/list', { title: '盘点' });
  await expect(list.locator('.bill')).toHaveCount(5);
  const shell = await phone.page('base');
  const start = await phone.opened('html/order/inventory/edit_inventory_type', () => shell.locator('.rig-btn').click());
  const before = db.stocktakes.length;
  const editor = await phone.opened('html/order/inventory/inventory_add', () => start.getByText('确定').click());
  // The window that asked for the type of count is gone, so going back from the editor leads
  // straight to the list.
  await expect.poll(() => phone.windows()).toEqual(['test', 'inventory_add']);
  expect(db.stocktakes).toHaveLength(before + 1);
  const stocktake = db.stocktakes.at(-1)!;

  const style = await phone.opened('html/order/inventory/inventory_style_input', () => enter(editor, '款号', sku.styleId));
  // The label begins with the colour, and the part before the first space picks it.
  await style.locator('.colors').getByText(label.split(' ')[0]!).click();
  await enter(style, label, '9');
  await expect(style.locator('.total')).toHaveText('9');
  await style.getByText('完成').click();
  await expect(editor.locator('.total')).toHaveText('9');

  const scanning = await phone.opened('html/order/inventory/scanner_inventory', () => editor.getByText('扫描盘点').click());
  await phone.showCode(scanned.barcode);
  await phone.expectToast('操作成功');
  // A clerk who leaves at once still finds the last piece on the bill.
  const release = phone.hold('B584');
  await enter(scanning, '条码', scanned.id);
  await phone.back();
  // The first request came from the camera, the second from the typed code. Waiting for it before
  // the release proves that the window was left while the scan was still without an answer.
  await expect.poll(() => phone.requests('B584')).toHaveLength(2);
  release();
  await expect(editor.locator('.total')).toHaveText('11');

  // Transfers of today are still missing in the books.
  for (const [entry, state] of [
    ['生成差异', 'compared'],
    ['确认差异', 'confirmed'],
  ] as const) {
    // Each of the two steps opens the window with the waiting bills, and the state may change only
    // after 确定 there.
    const waiting = await phone.opened('html/order/inventory/get_diff', () => settle(phone, editor, entry));
    await expect(waiting.getByText(`存在未入账的单据,是否${entry}!`)).toBeVisible();
    await expect(waiting.locator('.row').first()).toBeVisible();
    expect(stocktake.state).not.toBe(state);
    await waiting.getByText('确定').click();
    await expect.poll(() => stocktake.state).toBe(state);
    await phone.expectToast(`${entry}成功`);
  }
  // Confirming the differences has closed the editor, while making them left it open for the next
  // round of the loop.
  await expect.poll(() => phone.windows()).toEqual(['test']);

  // A locator looks anew each time it is used, so the same one finds the bill first among the open
  // ones and later in the past.
  const bill = list.locator('.bill', { hasText: stocktake.code });
  await expect(bill).toContainText('已确认差异');
  await bill.getByText('提交', { exact: true }).click();
  await reply(phone, '您确定要提交吗?');
  await phone.expectToast('提交成功');
  // A submitted bill leaves the first tab, and the next steps look for it in 盘点历史.
  await expect(bill).toHaveCount(0);
  expect([sku.id, scanned.id].map((id) => stockOf(db, '101', id).onHand)).toEqual([9, 2]);
  await list.getByText('盘点历史').click();
  await expect(bill).toContainText('已提交');
  const past = await phone.opened('html/order/inventory/inventory_details', () => bill.getByText(stocktake.code).click());
  await expect(past.getByText(`${label} × 9`)).toBeVisible();
});

// A size that was counted as 0 must reach the differences as 0, while a size that went from 0 to 1
// and back must not appear there. Otherwise a slip of the finger would clear a shelf that nobody
// has counted.
test('a typed 0 goes out once and clears the shelf of that size, and a slip in another colour changes nothing', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const held = db.stock
    .filter(({ storeId, onHand }) => storeId === '101' && onHand > 1)
    .map(({ skuId }) => db.skus.find(({ id }) => id === skuId)!);
  // The other sizes and colours of the same style that the store has on its shelves.
  const rest = (sku: (typeof held)[0]) => held.filter((other) => other !== sku && other.styleId === sku.styleId);
  const ofColor = (sku: (typeof held)[0], isSame: boolean) =>
    rest(sku).find(({ styleColorId }) => (styleColorId === sku.styleColorId) === isSame);
  // Needs a neighbour in the same colour and one in another colour, because the test compares a
  // sold-out size, a counted size and a slip within one style.
  const soldOut = held.find((sku) => ofColor(sku, true) && ofColor(sku, false))!;
  const [counted, slip] = [ofColor(soldOut, true)!, ofColor(soldOut, false)!];
  const stocktake = stocktakeIn(db, 'counting');
  stocktake.counts = [soldOut, counted].map(({ id }) => ({ skuId: id, quantity: 1 }));
  // No bill waits for the books, so 生成差异 goes straight to its toast without the window in between.
  phone.answer('B91B', () => ({ CNT: 0 }));
  const editor = await openEditor(phone, stocktake.id);
  const cellOf = (sku: typeof slip) => editor.locator('.cell', { has: editor.getByLabel(labelOf(db, sku), { exact: true }) });
  const slipped = cellOf(slip);
  await expect(slipped.locator('input')).toHaveValue('0');
  // The field already stands at 0. Neither 00 nor an empty field is a change, so nothing may go
  // out, which the list of requests at the end confirms.
  for (const typed of ['00', '']) await typeIn(slipped.locator('input'), typed);
  for (const [sign, count] of [
    ['加一', '1'],
    ['减一', '0'],
  ] as const) {
    await slipped.getByLabel(sign).click();
    // Waits for each request before the next tap, so that 1 and 0 go out one by one and aren't
    // drawn together.
    await expect.poll(() => phone.requests('B585').at(-1)?.NUMS).toBe(count);
  }
  await typeIn(cellOf(soldOut).locator('input'), '0');
  // The sold-out size gives 0, the counted one 1 and the slip 0.
  await expect(editor.locator('.total')).toHaveText('1');
  await settle(phone, editor, '生成差异');
  await phone.expectToast('生成差异成功');
  const found = new Map(stocktake.comparisons.map((one) => [one.skuId, one.counted]));
  // The 0 is a result of the count, `undefined` means that the slip has no line in the differences
  // at all.
  expect([soldOut, counted, slip].map(({ id }) => found.get(id))).toEqual([0, 1, undefined]);
  // The 1 and the first 0 come from the slip, the last 0 from the sold-out size. A fourth entry
  // would mean that something went out twice or without a change.
  expect(phone.requests('B585').map(({ NUMS }) => NUMS)).toEqual(['1', '0', '0']);
  await expect(cellOf(soldOut).locator('input')).toHaveValue('0');
});

// A tap on a sign adds to whatever is saved, but a typed number replaces it, so the clerk is asked
// first if the saved number isn't the one her page knew. The head follows the same idea: a save
// carries over what she has changed and keeps the rest.
test('two clerks who count the same size add up, and neither wipes what the other has typed', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  // Both pages read the same bill before either changes it, so each one holds numbers that the
  // other can make out of date.
  const [editor, other] = [await openEditor(phone, stocktake.id), await openEditor(colleague, stocktake.id)];
  const cells = [editor, other].map((page) => page.locator('.cell').first());
  const [field, otherField] = cells.map((cell) => cell.locator('input'));
  await expect(otherField!).toBeVisible();
  const before = Number(await field!.inputValue());
  await cells[1]!.getByLabel('加一').click();
  await expect(otherField!).toHaveValue(String(before + 1));
  await cells[0]!.getByLabel('加一').click();
  // With 3 at the start the colleague makes it 4. This page still shows 3, but its tap leads to 5
  // and not to 4, and the toast tells the clerk why the number jumped.
  await phone.expectToast(`数量有变化，现在是 ${before + 2}`);
  await expect(field!).toHaveValue(String(before + 2));

  // The colleague's page still knows the number before the other clerk's tap, which is why even
  // her own field leads to the question.
  await typeIn(otherField!, '40');
  await reply(colleague, `“数量”现在是“${before + 2}”，要换成“40”吗？`, '替换');
  await expect(otherField!).toHaveValue('40');
  await typeIn(field!, '50');
  // Keeping means that the 50 is dropped and the field takes over the saved 40.
  await reply(phone, '要换成“50”吗？', '保留');
  await expect(field!).toHaveValue('40');

  // Each page sends the whole head, but each has changed another row.
  for (const page of [editor, other]) await page.getByText('展开').click();
  // Changed behind the back of both pages, which still hold the former remark. The save of the
  // category must not bring that one back.
  stocktake.remark = '仓库已盘';
  await editor.getByText('货品分类').click();
  await choose(phone, '过季货品');
  await editor.getByText('保存').click();
  await phone.expectToast('保存成功');
  expect(stocktake).toMatchObject({ remark: '仓库已盘', category: '03' });
});

// Covers three ways in which a count could go wrong: an answer that gets lost after the piece was
// counted, lines that were read before a tap but arrive after it, and a refusal while the clerk is
// leaving.
test('a tap counts once, though its answer is lost or the lines come anew; what is not saved keeps its page open', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  const editor = await openEditor(phone, stocktake.id);
  const [count] = stocktake.counts;
  const field = editor
    .getByLabel(
      labelOf(
        db,
        db.skus.find(({ id }) => id === count!.skuId)!,
      ),
      { exact: true },
    )
    .first();
  const more = editor.locator('.cell', { has: field }).getByLabel('加一');
  const before = count!.quantity;
  await expect(field).toHaveValue(String(before));
  // The back office carries out the request and just the answer gets lost, so the piece is counted
  // although the page isn't told.
  phone.lose('B585', 'answer');
  await more.click();
  await expect(field).toHaveValue(String(before + 1));
  await tapAgain(more);
  await expect(field).toHaveValue(String(before + 2));
  // One toast for the lost answer and none for the second tap, which found the number it expected.
  expect(await phone.toasts()).toEqual(['没有收到答复，可能已经成功']);

  // These lines were read before the next tap.
  const lines = 'keloBrelService.clothing.QueryClothingCheckStockListService';
  let release = () => {};
  // The function given to a Promise runs at once, so `release` is already the real one when it is
  // called further down.
  const released = new Promise<void>((resolve) => (release = resolve));
  phone.answer(lines, async (ask) => {
    // The copy freezes the lines as they are now. Without it the later tap could change the same
    // objects, and the late answer would no longer be out of date.
    const read = structuredClone(await findService(lines)!.handler(ask));
    await released;
    return read;
  });
  const asked = phone.requests(lines).length;
  await editor.getByPlaceholder('查找已盘款式').press('Enter');
  // The old lines must have been asked for before the next tap, or they would already contain it.
  await expect.poll(() => phone.requests(lines).length).toBe(asked + 1);
  await more.click();
  await expect.poll(() => count!.quantity).toBe(before + 3);
  release();
  // The page doesn't trust lines that a tap has overtaken and reads them a second time.
  await expect.poll(() => phone.requests(lines).length).toBe(asked + 2);
  // The late lines still said two more than at the start. The field must not fall back to that.
  await expect(field).toHaveValue(String(before + 3));

  phone.refuse('B585', '单据已锁定', 1);
  // Filled but not finished with Enter, so it is going back that sends the number.
  await field.fill('77');
  await phone.back();
  await phone.expectToast('单据已锁定');
  expect(await phone.windows()).toEqual(['test']);
  // The refusal held the page open once. With nothing left to save, the second try closes it.
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

// Time that the clerk spends on a question must not count as waiting for the server. After that,
// an unanswered save holds the page until she has been told, and the next try lets her go.
test('on a dead line a clerk is told first and may then leave a quantity, but not while she is asked about it', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  const editor = await openEditor(phone, stocktake.id);
  const release = phone.hold('B585');
  await editor.locator('.quantity').first().fill('77');
  // Every count is set to 40, so whichever size comes first on the page, its saved number differs
  // from the one the page has read and the question comes up.
  for (const count of stocktake.counts) count.quantity = 40;
  // From here on time moves under the control of the test, so five seconds pass without a real
  // wait.
  await phone.top.clock.install();
  await phone.back();
  await asked(phone, '“数量”现在是“40”');
  // These five seconds pass while the question is open. They must not use up the time allowed for
  // the answer, so the page is still there after the reply.
  await phone.top.clock.fastForward(5000);
  await reply(phone, '“数量”现在是“40”', '替换');
  await expect.poll(() => phone.requests('B585')).toHaveLength(1);
  expect(await phone.windows()).toEqual(['test']);
  // Now the same five seconds pass with the request on its way, and the page gives up waiting.
  await phone.top.clock.fastForward(5000);
  await phone.expectToast('没有收到答复，请核对数量');
  expect(await phone.windows()).toEqual(['test']);
  await phone.back();
  await phone.top.clock.fastForward(500);
  await expect.poll(() => phone.windows()).toEqual([]);
  release();
});

// The warning is a step of its own: accepting it doesn't submit the bill, but clears the way for
// the next 提交.
test('a bill that leaves promised goods short goes out once somebody has accepted that', async ({ phone }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'confirmed', 1);
  const list = await phone.open('html/order/inventory/list', { title: '盘点' });
  const submit = list.locator('.bill', { hasText: stocktake.code }).getByText('提交', { exact: true });
  await submit.click();
  const tips = await phone.opened('html/order/inventory/common_check_stock', () => reply(phone, '您确定要提交吗?'));
  await expect(tips.getByText(stocktake.code)).toBeVisible();
  await expect(tips.locator('.row')).toHaveCount(1);
  // Nothing may be sent to B624 while the warning is open, or the bill would go out before anybody
  // has accepted the shortage.
  expect(phone.requests('B624')).toEqual([]);
  await tips.getByRole('button', { name: '确定' }).click();
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // After 确定 the bill is still confirmed, and its button is still there for the second try.
  expect(stocktake.state).toBe('confirmed');
  await expect(submit).toBeVisible();
  // This time the question is followed by the success at once, without the warning in between.
  await submit.click();
  await reply(phone, '您确定要提交吗?');
  await phone.expectToast('提交成功');
  expect(stocktake.state).toBe('submitted');
});

// Both bills say that one piece is missing. If both were carried out, the stock would fall by two:
// with 8 on hand the right result is 7, not 6.
test('two counts that have found the same difference correct the stock once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { skuId, onHand } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  const bills = [stocktakeIn(db, 'confirmed'), stocktakeIn(db, 'confirmed', 1)];
  // Both comparisons start from the same booked number. The first submission changes the books,
  // and the second bill then rests on a number that is no longer true.
  for (const one of bills) one.comparisons = [{ skuId, booked: onHand, inTransit: 0, counted: onHand - 1 }];
  const list = await phone.open('html/order/inventory/list', { title: '盘点' });
  // The position picks the bill and the text is the toast it must lead to: the first goes through,
  // the second is refused.
  for (const [at, toast] of ['提交成功', '差异已过期，请取消确认后重新生成差异'].entries()) {
    const bill = list.locator('.bill', { hasText: bills[at]!.code });
    await tapAgain(bill.getByText('提交', { exact: true }));
    await reply(phone, '您确定要提交吗?');
    await phone.expectToast(toast);
  }
  expect(stockOf(db, '101', skuId).onHand).toBe(onHand - 1);
});

// Shows which unsaved or outdated things stop which step: a changed count stops the confirmation,
// while a changed category lets the differences be made anew but has to be saved before they are
// confirmed.
test('without bills that wait for the books the differences change at once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'compared');
  const editor = await openEditor(phone, stocktake.id);
  await expect(editor.locator('.delete')).toBeEnabled();
  // The tap changes the count after the differences were made, so they are out of date from here
  // on.
  await editor.getByLabel('加一').first().click();
  // The differences no longer match what was counted.
  await settle(phone, editor, '确认差异');
  await phone.expectToast('差异已过期，请重新生成差异');
  // Only the type of count matters for the differences.
  await editor.getByText('货品分类').click();
  // The new category stays unsaved while the differences are made again, to show that it doesn't
  // get in the way there.
  await choose(phone, '配饰');
  await settle(phone, editor, '重新生成差异');
  await phone.expectToast('生成差异成功');
  // Who confirms them leaves the page, and the category would be lost.
  await settle(phone, editor, '确认差异');
  await phone.expectToast('单据信息已修改，请先保存');
  await editor.getByText('保存').click();
  await phone.expectToast('保存成功');
  await settle(phone, editor, '确认差异');
  // Confirming closes the editor, and as it was the one window open, none is left.
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(stocktake).toMatchObject({ state: 'confirmed', category: '04' });
});

// Follows one field and the total through quick taps, a refusal, letters, an empty field and the
// removal of the style, with the saved counts as the measure.
test('each tap on a sign counts, and what is refused gives way to the saved count', async ({ phone }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  const pieces = stocktake.counts.reduce((sum, { quantity }) => sum + quantity, 0);
  const editor = await openEditor(phone, stocktake.id);
  const total = editor.locator('.total');
  const cell = editor.locator('.cell').first();
  const field = cell.locator('input');
  await expect(total).toHaveText(String(pieces));
  const before = Number(await field.inputValue());
  const release = phone.hold('B585');
  // Three taps while the answers are held back. None may be swallowed or overwrite another, so the
  // total must be three higher after the release.
  for (let tap = 0; tap < 3; tap++) await cell.getByLabel('加一').click();
  release();
  await expect(total).toHaveText(String(pieces + 3));
  await expect(field).toHaveValue(String(before + 3));

  phone.refuse('B585', '单据已锁定', 1);
  await typeIn(field, '40');
  await phone.expectToast('单据已锁定');
  // The refused 40 disappears and the field shows the saved number again, not the one from the
  // start.
  await expect(field).toHaveValue(String(before + 3));
  await field.click();
  await field.pressSequentially('12a');
  // The letter is dropped, and the digits have replaced the former number instead of being added
  // to it.
  await expect(field).toHaveValue('12');
  await typeIn(field, '');
  // An empty field counts as 0. With 10 pieces of which 4 were in this size, the three taps made
  // 13 and 7, and 13 - 7 is again 10 - 4 = 6.
  await expect(total).toHaveText(String(pieces - before));
  // From here on nothing may go to B585: Enter in a field that is still empty changes nothing, 减一
  // can't go below 0, and removing a style doesn't use this service.
  const sent = phone.requests('B585').length;
  await field.focus();
  await field.press('Enter');
  // With `force` Playwright clicks without waiting until the button can be used, so a blocked
  // button gets the tap too.
  await cell.getByLabel('减一').click({ force: true });
  await editor.getByLabel('删除款式').first().click();
  await reply(phone, '您确定要删除该款式吗?');
  await expect(editor.locator('.line')).toHaveCount(1);
  expect(phone.requests('B585')).toHaveLength(sent);
  await expect(total).toHaveText(String(stocktake.counts.reduce((sum, { quantity }) => sum + quantity, 0)));
});

// A head that was never read must not be saved, because empty fields would replace the real ones.
// The test also covers a missing category and a type of count that is changed but not yet saved.
test('a head is saved with its category, and never when it could not be read', async ({ phone }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'counting');
  stocktake.category = '';
  // Refuses each time until `allow` is called, so the page stays without its head for as long as
  // the test needs.
  const allow = phone.refuse('B560', '系统繁忙');
  const editor = await openEditor(phone, stocktake.id);
  await expect(editor.getByText('系统繁忙')).toBeVisible();
  await editor.getByText('保存').click();
  await phone.expectToast('单据信息还没有加载');
  allow();
  await editor.getByText('重试').click();
  await expect(editor.getByText(stocktake.code)).toBeVisible();
  await editor.getByText('保存').click({ delay: 300 });
  await phone.expectToast('请选择货品分类');
  // Both attempts, the one without a head and the one without a category, were stopped on the
  // page.
  expect(phone.requests('B559')).toEqual([]);
  await editor.getByText('货品分类').click();
  await choose(phone, '过季货品');
  await expect(editor.getByText('03', { exact: true })).toBeVisible();
  await editor.getByText('展开').click();
  await editor.getByText('全盘').click();
  // With the wrong type of count the differences could set the whole stock to 0.
  await settle(phone, editor, '生成差异');
  await phone.expectToast('单据信息已修改，请先保存');
  // The toast alone wouldn't prove that nothing was done, so the record is checked as well.
  expect(stocktake.state).toBe('counting');
  await editor.getByText('保存').click();
  await phone.expectToast('保存成功');
  expect(stocktake).toMatchObject({ category: '03', isFull: true });

  const { skuId } = stocktake.counts[0]!;
  // The total also contains what the search doesn't find.
  const total = await editor.locator('.total').textContent();
  await typeIn(editor.getByPlaceholder('查找已盘款式'), 'XYZ');
  await expect(editor.getByText('暂无数据')).toBeVisible();
  await expect(editor.locator('.total')).toHaveText(total!);
  // The code of a single size is typed where the code of a style belongs. It is entered in small
  // letters, and the toast shows it as the record has it.
  await enter(editor, '款号', skuId.toLowerCase());
  await phone.expectToast(`【${skuId}】请输入款式编号`);
  expect(phone.requests('BC8G'), 'nothing is noted on the cashier bill').toEqual([]);
});

// What a missing right does depends on the place: an entry of the sheet or a button of the row is
// shown as disabled, while the button in the header isn't there at all.
test('who lacks a right is not offered what needs it', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Turns "B611 B626" into two records with the state 1, the form in which the rights service
  // answers.
  const granted = (codes: string) => codes.split(' ').map((SERVER_ID) => ({ SERVER_ID, STATE: 1 }));
  // B559 is in the answer but with the state 0. It must count as missing, so being listed isn't
  // enough.
  phone.answer(rightsService, () => [...granted('B611 B626'), { SERVER_ID: 'B559', STATE: 0 }]);
  const list = await phone.open('html/order/inventory/list', { title: '盘点' });
  const row = (state: 'compared' | 'confirmed') => list.locator('.bill', { hasText: stocktakeIn(db, state).code });
  await expect(row('confirmed').getByText('提交', { exact: true })).toHaveClass(/disabled/);
  // The button for a new bill belongs to the window around the page, so it is looked for in
  // `base`.
  await expect((await phone.page('base')).locator('.rig-btn')).toHaveCount(0);
  const sheet = await phone.opened('html/order/inventory/more-ops', () =>
    row('compared').getByText('更多', { exact: true }).click(),
  );
  await expect(sheet.locator('.choice')).toHaveText(['重新生成差异', '查看差异', '确认差异', '提交', '删除']);
  // Deleting and both entries about differences stay usable with the two granted rights,
  // confirming and submitting don't.
  await expect(sheet.locator('.disabled')).toHaveText(['确认差异', '提交']);

  // The editor goes by the rights in its parameters, here B611 alone, and doesn't fall back on
  // what the service grants.
  const editor = await openEditor(phone, stocktakeIn(db, 'compared').id, { B611: true });
  await expect(editor.locator('.delete')).toBeEnabled();
  await expect(editor.locator('.line').first()).toBeVisible();
  await expect(editor.locator('.entry')).toBeHidden();
  await expect(editor.getByLabel('删除款式').first()).toBeHidden();
  await expect(editor.getByText('保存')).toBeDisabled();
});

// The name comes with a request of its own kind. If that fails along with the sizes, the code of
// the style stands in for it, and 重试 must fetch both and not just the sizes.
test('who asks again for the sizes gets the name of the style too', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id, counts } = stocktakeIn(db, 'counting');
  const { styleId } = db.skus.find((sku) => sku.id === counts[0]!.skuId)!;
  const { name } = db.styles.find((style) => style.id === styleId)!;
  // The same is expected of the dialogs for stock-takes and for transfers, which differ in the
  // names of their parameters.
  for (const [dialog, params] of [
    ['html/order/inventory/inventory_style_input', { p0670_id: id, code: styleId }],
    ['html/order/allocation/allocation_style_input', { p0670_id: openTransfer(db).id, style_id: styleId }],
  ] as const) {
    // Both services refuse until their `allow` is called, so the first load can't succeed in
    // either dialog.
    const recover = [phone.refuse('B345', ''), phone.refuse('B340', '')];
    const page = await phone.open(dialog, { params });
    await expect(page.locator('.style-name')).toHaveText(styleId);
    recover.forEach((allow) => allow());
    await page.getByText('重试').click();
    await expect(page.locator('.style-name')).toHaveText(name);
  }
});

// If the old cells stayed after a failed change of colour, a number typed there would be saved for
// a colour that is no longer chosen.
test('the sizes of a former choice are gone when those of the new one do not come', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id, counts } = stocktakeIn(db, 'counting');
  const params = { p0670_id: id, code: db.skus.find((sku) => sku.id === counts[0]!.skuId)!.styleId };
  const page = await phone.open('html/order/inventory/inventory_style_input', { params });
  await expect(page.locator('.cell').first()).toBeVisible();
  const before = Number(await page.locator('.total').textContent());
  // A count that is still being typed belongs to the former colour.
  const release = phone.hold('B585');
  const field = page.locator('.cell input').first();
  const more = String(Number(await field.inputValue()) + 5);
  // The number is left unfinished in the field, and the tap on the second colour has to send it.
  await field.fill(more);
  await page.locator('.colors .vek-op').nth(1).click();
  await expect.poll(() => phone.requests('B585')).toHaveLength(1);
  // Set after the first load and before the release, so that the single refusal hits the sizes of
  // the new colour.
  phone.refuse('keloBrelService.service.clothing.QueryStockCheckStyleDetailService', '', 1);
  release();
  await expect(page.getByText('获取商品颜色尺码信息失败')).toBeVisible();
  await expect(page.locator('.cell')).toHaveCount(0);
  // The total keeps the 5 added pieces, because they were saved although the new sizes didn't
  // come.
  await expect(page.locator('.total')).toHaveText(String(before + 5));
  await page.getByText('重试').click();
  await expect(page.locator('.cell').first()).toBeVisible();
  // One request went out, and it names the former colour. `slice(8, 11)` takes the ninth to the
  // eleventh character of the code, which is where the colour stands.
  expect(phone.requests('B585')).toMatchObject([{ NUMS: more, COLOR_ID: counts[0]!.skuId.slice(8, 11) }]);
});

// Follows the running total of the scanner window through camera, typed codes and hand scanner,
// with 1 piece a scan and then 7. The bill starts with 20, so there is enough to take out.
test('scanned pieces go in and out, so many at a time', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id, counts } = stocktakeIn(db, 'counting');
  const [first] = counts;
  first!.quantity = 20;
  const page = await phone.open('html/order/inventory/scanner_inventory', { title: '扫描盘点', params: { V_BILL_NO: id } });
  // The code before the camera is a whole web address, and the window has to find the size in it.
  await phone.showCode(`https://shop.example/p?x=1&sku=${first!.skuId}`);
  await expect(page.locator('.total')).toHaveText('1');
  // Left what is typed, right what the setting shows afterwards. 1.5 and 0 are refused and leave
  // the 1, while 007 is accepted and stays as it was typed.
  for (const [typed, shown] of [
    ['1.5', '1'],
    ['0', '1'],
    ['007', '007'],
  ] as const) {
    const dialog = await phone.opened('html/UI/select_ui', () => page.getByText('每次数量').click({ delay: 300 }));
    await dialog.getByPlaceholder('请输入其他数值').fill(typed);
    await dialog.getByText('确定').click();
    if (typed !== shown) await phone.expectToast('请输入大于0的正整数');
    await expect(page.locator('[tap="update"] output').first()).toHaveText(shown);
  }
  await page.getByText('取出').click();
  await enter(page, '条码', first!.skuId);
  // One piece went in and seven came out: 1 - 7 = -6. The total is about this window and not about
  // the bill, so it may be negative.
  await expect(page.locator('.total')).toHaveText('-6');
  // The answer to one code leaves the next one in the box alone, even if that is the same.
  const release = phone.hold('B584');
  await enter(page, '条码', first!.skuId);
  // The same code is put in the box while the first request is still without an answer. If the box
  // were emptied only when the answer comes, this one would be lost.
  await page.getByLabel('条码').fill(first!.skuId);
  release();
  await expect(page.locator('.total')).toHaveText('-13');
  await expect(page.getByLabel('条码')).toHaveValue(first!.skuId);
  await expect(page.locator('.log .row').first()).toContainText('取出');
  // The sign is put in front of the text of the setting, so the zeros of 007 are sent along.
  expect(phone.requests('B584').at(-1)).toMatchObject({ num: '-007', op_type: '0', iscom: '0' });
  // 20 + 1 - 7 - 7 = 7.
  expect(first!.quantity).toBe(7);

  // The code of a hand scanner gets into the box even when the cursor is elsewhere.
  await page.getByLabel('条码').fill('');
  await page.getByText('装入').first().click();
  // Two scans of 7 pieces go in again: -13 + 7 = -6, then -6 + 7 = 1.
  for (const total of ['-6', '1']) {
    await phone.top.keyboard.type(first!.skuId);
    await phone.top.keyboard.press('Enter');
    await expect(page.locator('.total')).toHaveText(total);
  }

  // The space at the end is kept in the toast, because a typed code is sent exactly as it stands
  // in the box.
  await enter(page, '条码', 'XYZ ');
  await phone.expectToast('没有找到条码【XYZ 】');
  await expect(page.getByLabel('条码')).toHaveValue('');
  // The piece may have been counted although no answer came, so the toast asks the clerk to check
  // the bill, and the box doesn't keep the code for another try.
  phone.lose('B584', 'answer');
  await enter(page, '条码', first!.skuId);
  await phone.expectToast(`没有收到答复，请在盘点单中核对【${first!.skuId}】的数量`);
  await expect(page.getByLabel('条码')).toHaveValue('');
});

// Scans are sent one after the other, so three good ones wait behind the refused one. The refusal
// keeps the window open once, but it must not take the others with it.
test('pieces that are scanned behind a refused code reach the bill, though she goes back at once, and once more', async ({
  phone,
}) => {
  const { id, counts } = stocktakeIn(phone.backoffice.db, 'counting');
  const [first] = counts;
  first!.quantity = 20;
  const page = await phone.open('html/order/inventory/scanner_inventory', { title: '扫描盘点', params: { V_BILL_NO: id } });
  // Two gates control the order: `refuse` lets the answer for XYZ come, and `late` lets those for
  // the other codes come.
  let refuse = () => {};
  const refused = new Promise<void>((resolve) => (refuse = resolve));
  const late = phone.hold(
    'B584',
    ({ text }) => text('clothing_id') !== 'XYZ',
    async (ask) => {
      await refused;
      return findService('B584')!.handler(ask);
    },
  );
  // One unknown code and three times the same piece, entered faster than the answers arrive.
  for (const code of ['XYZ', first!.skuId, first!.skuId, first!.skuId]) await enter(page, '条码', code);
  // The box gets the cursor first, so that losing it afterwards is a sign that the page has begun
  // to wait.
  await page.getByLabel('条码').focus();
  await phone.back();
  // The page now waits for the scans that are on their way.
  await expect(page.getByLabel('条码')).not.toBeFocused();
  refuse();
  await phone.expectToast('没有找到条码【XYZ】');
  // The clerk has to see that a code was refused, so the first attempt to leave ends here.
  expect(await phone.windows()).toEqual(['test']);
  await phone.back();
  // The refused code and the first good one. The other two are still in the queue while the window
  // waits to close.
  await expect.poll(() => phone.requests('B584')).toHaveLength(2);
  late();
  await expect.poll(() => page.isDetached()).toBe(true);
  // 20 + 3 = 23: the pieces still in the queue were counted before the window closed, each of them
  // once.
  expect(first!.quantity).toBe(23);
});

// Checks the time of a comparison, an open bill whose count is 0, and the filter of the past with
// the days of this week.
test('the past is found by its days, and open bills show only what was counted', async ({ phone }) => {
  const { db } = phone.backoffice;
  const stocktake = stocktakeIn(db, 'compared');
  const [count] = stocktake.counts;
  stocktake.comparedAt = `${stocktake.date} 14:05:00`;
  const page = await phone.open('html/order/inventory/select_diff', { title: '查看差异', params: { p0670_id: stocktake.id } });
  await expect(page.locator('.row').first()).toContainText('14:05');

  // A size counted as 0 isn't listed as something that was counted, so the details are empty.
  stocktake.counts = [{ skuId: count!.skuId, quantity: 0 }];
  const params = { V_BILL_NO: stocktake.id };
  const open = await phone.open('html/order/inventory/inventory_detail', { title: '盘点单详情', params });
  await expect(open.getByText('暂无数据')).toBeVisible();
  await expect(open.getByText('盘点数量')).toBeHidden();
  await open.getByText('展开').click();
  await expect(open.getByText('盘点数量')).toBeVisible();

  const list = await phone.open('html/order/inventory/list', { title: '盘点' });
  await list.getByText('盘点历史').click();
  await expect(list.locator('.bill').first()).toBeVisible();
  await list.getByText('筛选').click();
  await list.getByText('本周').click();
  // Changing to the past has already asked B550, so the test waits for a request whose first day
  // begins with a digit.
  await expect.poll(() => phone.requests('B550').at(-1)?.BEGDATE).toMatch(/^\d/);
  const { BEGDATE, ENDDATE, BILL_STATE } = phone.requests('B550').at(-1)!;
  // The week runs from Monday, day 1, to Sunday, day 0.
  expect([BEGDATE, ENDDATE].map((day) => new Date(day).getUTCDay())).toEqual([1, 0]);
  expect(BILL_STATE).toBe('-2');

  // The bill comes without a state. It must still open the details of the past, because the tab
  // decides about that and not the bill.
  phone.answer('B550', () => ({ total: 1, data: [{ P0670_ID: stocktake.id, BILL_ID: 'PD1' }] }));
  await list.getByRole('button', { name: '确定' }).click();
  await phone.opened('html/order/inventory/inventory_details', () => list.getByText('PD1').click());
});
