/*
 * Plays a clerk on a simulated phone and checks what arrives at the simulated backoffice. Each
 * test changes the records in `phone.backoffice.db` before it opens a page, then types, scans or
 * taps there. The records are live objects, so `expect.poll` reads them again until a save has
 * come through, while `phone.requests` tells what was sent under a service's code. Refusals and
 * holds have to be set up before the step that sends the request. Checks that nothing was sent
 * come after a visible sign, such as a toast, that the page has dealt with the step.
 */
import { Refusal } from '../../../backoffice';
import { day } from '../../../backoffice/server/days';
import { choose, expect, reply, test, typeIn } from '../../../tools/testing';

import { colorLineOf, drawColorLine, fillRow, enter, requestOf, shippingOf } from './fixture';

test('each piece that is typed or scanned is booked once, and a quantity only when it is a new whole number', async ({
  phone,
}) => {
  test.slow();
  const { db } = phone.backoffice;
  const request = requestOf(db, 'replenishment');
  const line = request.lines[0]!;
  // A copy of the number, because `line.quantity` itself grows with each booking.
  const before = line.quantity;
  const page = await phone.open('html/order/replenishment/detail', { title: '补货申请单明细', params: { p0670_id: request.id } });
  const field = page.locator('.quantity').first();
  await expect(field).toBeVisible();

  for (const nth of [1, 2]) {
    await enter(page, '#sku', line.skuId);
    await expect.poll(() => line.quantity).toBe(before + nth);
    // The box has to be empty before the next scan, or the two codes could run together.
    await expect(page.locator('#sku')).toHaveValue('');
  }
  // A clerk who corrects the quantity of what she has just scanned isn't asked about her own piece.
  const release = phone.hold('B826');
  // The booking hangs while 12 is typed but not yet confirmed. After the release the record stands
  // at `before + 3`, and Enter then sets it to 12 instead of adding 12.
  await enter(page, '#sku', line.skuId);
  await field.fill('12');
  release();
  await expect.poll(() => line.quantity).toBe(before + 3);
  await field.press('Enter');
  await expect.poll(() => line.quantity).toBe(12);
  // A refused piece stands in the box again, and counts when it is scanned once more.
  phone.refuse('B826', '系统繁忙', 1);
  await enter(page, '#sku', line.skuId);
  await phone.expectToast('系统繁忙');
  await expect(page.locator('#sku')).toHaveValue(line.skuId);
  await page.locator('#sku').focus();
  await page.locator('#sku').blur();
  await enter(page, '#sku', line.skuId);
  // 12 and the repeated piece make 13. Focusing and leaving the box in between books nothing, or
  // this would be 14.
  await expect.poll(() => line.quantity).toBe(13);
  await enter(page, '#sku', line.skuId.slice(0, 8));
  await phone.expectToast('请扫描正确的商品条码');
  // Five requests: two from the loop, one held, one refused and one repeated. The code cut to
  // eight characters is turned down without a request.
  expect(phone.requests('B826')).toEqual(Array(5).fill({ p0670_id: request.id, clothing_id: line.skuId, nums: '1', add: '1' }));

  await enter(page, '.quantity', '007');
  await expect(field).toHaveValue('7');
  await expect.poll(() => line.quantity).toBe(7);
  // The refusal carries no reason, so the page has to show its own message. It applies once, which
  // lets the 0 below go through.
  phone.refuse('B7KN', '', 1);
  await enter(page, '.quantity', '9');
  await phone.expectToast('更新需求数量失败');
  await expect(field).toHaveValue('7');
  await enter(page, '.quantity', '0');
  // Waits for the fourth request, so that 0 is the saved quantity to which the entries below are
  // compared.
  await expect.poll(() => phone.requests('B7KN').length).toBe(4);
  // `00` is 0 again and so nothing new; the other three aren't whole numbers. The field returns to
  // 0 for all four, and none adds to the list below.
  for (const typed of ['00', '', '-1', '1.5']) {
    await enter(page, '.quantity', typed);
    await expect(field).toHaveValue('0');
  }
  // The refused 9 is in the list because it was sent, though the field fell back to 7. `007` went
  // out as 7.
  expect(phone.requests('B7KN').map(({ nums }) => nums)).toEqual(['12', '7', '9', '0']);
});

test('the stock follows the warehouse that is chosen, and no head is saved that was not read', async ({ phone }) => {
  const { db } = phone.backoffice;
  const request = requestOf(db, 'replenishment');
  // Every line has its own stock tabs, and Playwright refuses to click a text that it finds more
  // than once. With one line the tab is unambiguous.
  request.lines = request.lines.slice(0, 1);
  const [{ regionCode }] = db.stores.filter(({ id }) => id === '101');
  db.stores.find(({ id }) => id === '192')!.regionCode = regionCode;
  // Without a count the refusal lasts until `allow()` is called, so the head stays unread for all
  // the checks in between.
  const allow = phone.refuse('B7QZ', '系统繁忙');
  const page = await phone.open('html/order/replenishment/detail', { title: '补货申请单明细', params: { p0670_id: request.id } });
  await expect(page.getByText('获取单据信息失败：系统繁忙')).toBeVisible();
  await expect(page.getByText('发货地')).toBeHidden();
  await expect(page.locator('.quantity').first()).toBeVisible();
  await page.getByText('公司库存').click();
  // The tab is open, but the warehouse is still unknown, so no stock may be asked for. The pane
  // isn't marked as asked either, which lets it load after the retry without another tap.
  expect(phone.requests('BA7O')).toEqual([]);
  allow();
  await page.getByText('重试').click();
  await expect(page.getByText('华东总仓')).toBeVisible();
  await expect.poll(() => phone.requests('BA7O').at(-1)?.set_department_id).toBe('191');
  await fillRow(phone, page, '发货地', '西南分仓');
  await expect.poll(() => phone.requests('BA7O').at(-1)?.set_department_id).toBe('192');
  expect(request).toMatchObject({ fromStoreId: '192', category: request.category });
  // Comparing the whole list proves that there was one save, the one after the choice. It carries
  // all fields of the head, so saving an unread head would overwrite them with blanks.
  expect(phone.requests('B7R1')).toEqual([
    {
      p0670_id: request.id,
      depot_id: '101',
      set_department_id: '192',
      get_department_id: '101',
      bill_selltype: request.sellType,
      bill_style_sort: request.category,
      bill_remark: request.remark,
    },
  ]);
});

test('a style, then the whole request goes back on other terms, and later pieces with it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const request = requestOf(db, 'return');
  const page = await phone.open('html/order/return/detail', { title: '退货申请单明细', params: { p0670_id: request.id } });
  const lines = page.locator('.line');
  await expect(page.locator('.quantity').first()).toBeVisible();
  await lines.first().locator('.row-main').click();
  await choose(phone, '残次');
  await expect(lines.first().locator('.sell-name')).toHaveText('残次');
  await enter(page, '.quantity', '4');
  // The new sell code has to be in the line's record by now, because the keys of a quantity are
  // read from there when it is saved.
  await expect.poll(() => phone.requests('B7O5').at(-1)).toMatchObject({ sell_code: '30', nums: '4' });

  await page.getByText('整单修改发货类型').click();
  await reply(phone, '确定整单修改发货类型?');
  await choose(phone, '正价');
  await expect(lines.locator('.sell-name')).toHaveText(Array(await lines.count()).fill('正价'));
  await expect(page.locator('.quantity').first()).toHaveValue('4');
  // A number other than 4 is needed, since an unchanged quantity sends no request and the new code
  // 10 would never be seen.
  await enter(page, '.quantity', '3');
  await expect.poll(() => phone.requests('B7O5').at(-1)).toMatchObject({ sell_code: '10', nums: '3' });
});

test('what the store has too little of is not shipped, and a remark that is changed back is saved', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The bill starts with everything that was approved, so a single further piece, typed or
  // scanned, is already too much.
  const bill = shippingOf(db);
  const page = await phone.open('html/order/return/sacn_return', { title: '扫描退货', params: { p0670_id: bill.id } });
  await expect(page.locator('.line').first()).toBeVisible();
  // The second round empties the remark again. It fails if the page compares with the remark it
  // first loaded instead of the one saved last.
  for (const remark of ['吊牌缺失', '']) {
    await enter(page, '.line .remark', remark);
    await expect.poll(() => bill.lines[0]!.remark).toBe(remark);
  }
  const approved = bill.lines[0]!.quantity;
  await enter(page, '.quantity', String(approved + 1));
  await phone.expectToast('退货数量不能超过已批数量');
  await enter(page, '#sku', bill.lines[0]!.skuId);
  await expect.poll(() => phone.requests('B633')).toHaveLength(1);
  expect(bill.lines[0]!.quantity).toBe(approved);

  // One piece is there, but promised to a customer.
  Object.assign(
    db.stock.find(({ storeId, skuId }) => storeId === '101' && skuId === bill.lines[0]!.skuId)!,
    { free: 0 },
  );
  await page.getByText('提交').click();
  await reply(phone, '单据提交后不能撤回，确认要提交？');
  await expect.poll(async () => (await phone.toasts()).join()).toContain('库存不足');
  expect(phone.requests('B638')).toEqual([]);
  // Empties the bill, so that the approved quantity can only come back through the sync. Until
  // then `lines[0]` is undefined, hence the `?.` in the poll.
  bill.lines = [];
  await page.getByText('按已批同步').click();
  await reply(phone, '确定按已批同步退货？');
  await expect.poll(() => bill.lines[0]?.quantity).toBe(approved);
});

const api = 'Vek.Mobile.API.dll/Vek.Mobile.API';

test('a correction that could not be saved keeps the marked goods from becoming a bill', async ({ phone }) => {
  const { db } = phone.backoffice;
  const returned = db.pendingSkus.find(({ kind }) => kind === '2')!;
  const stock = db.stock.find(({ storeId, skuId }) => storeId === '101' && skuId === returned.skuId)!;
  const page = await phone.open('html/sku/apply_return', { title: '批量退货' });
  await page.getByText('尺码明细').first().click();
  const field = page.locator(`[clothing_id="${returned.skuId}"] .quantity`);
  // More than the store has, so the field and the record both drop to the stock on hand.
  await enter(page, `[clothing_id="${returned.skuId}"] .quantity`, '999');
  await expect(field).toHaveValue(String(stock.onHand));
  await expect
    .poll(() => db.pendingSkus.find(({ kind, skuId }) => kind === '2' && skuId === returned.skuId)?.quantity)
    .toBe(stock.onHand);

  // The correction stays pending until `release()` and then fails, which leaves time to tap submit
  // while its outcome is open.
  const release = phone.hold(`${api}/Mobile_Input_DemandReturn`, undefined, () => Promise.reject(new Refusal('系统繁忙')));
  await typeIn(field, '0');
  // A tap may be quicker than the overlay.
  await page.getByText('提交').dispatchEvent('click');
  release();
  await phone.expectToast('系统繁忙');
  await expect(field).toHaveValue(String(stock.onHand));
  expect(phone.requests(`${api}/Mobile_Input_SaveDemandReturn`)).toEqual([]);
});

test('the history narrows by days that end today, by number and by kind', async ({ phone }) => {
  const page = await phone.open('html/order/allocation/same_area', { title: '同城直调' });
  await page.getByText('调货历史').click();
  await page.getByText('筛选').click();
  await page.getByText('本月').click();
  await page.getByText('店铺调拨').click();
  await page.getByText('确定').click();
  await enter(page, '.input-con .ipt', ' DB ');
  // Each filter may send a request of its own, so the poll waits for a last one that combines them
  // all. The month starts at `-01` but ends today, and the blanks around `DB` are gone.
  await expect
    .poll(() => phone.requests('B6FE').at(-1))
    .toMatchObject({ begdate: `${day().slice(0, 7)}-01`, enddate: day(), bill_id: 'DB', bill_type: '1' });
});

test('lines that stand for one colour save their sizes too', async ({ phone }) => {
  const { db } = phone.backoffice;
  for (const kind of ['replenishment', 'return'] as const) {
    const given = colorLineOf(db, kind);
    const { lines } = requestOf(db, kind);
    const page = await phone.open(`html/order/${kind}/detail`, { title: '申请单明细', params: given });
    await expect(page.locator('.quantity').first()).toBeVisible();
    // Playwright sends the function to the page as source text, so it can use nothing from its
    // module but its argument. The page's own lines must have been drawn before, or they could
    // replace this one.
    await page.evaluate(drawColorLine, given);
    if (kind === 'replenishment') await page.getByText('尺码明细').click();
    const size = page.locator('.sum-table-item', { has: page.locator(`[size_id="${given.line.SIZES[0]!.SIZE_ID}"]`) });
    await expect(size.locator('.quantity')).toHaveValue(String(lines[0]!.quantity));
    // The list of two patterns also demands that there are exactly two stocks, each a plain
    // number.
    if (kind === 'replenishment') await expect(size.locator('.stock')).toHaveText([/^\d+$/, /^\d+$/]);
    await typeIn(size.locator('.quantity'), '8');
    await expect.poll(() => lines[0]!.quantity).toBe(8);
  }
});

test('nobody ends a bill whose goods or head could not be shown', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  const arriving = db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!;
  const open = db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'open')!;
  // The return page stands here twice because two of its services can fail on their own. Either
  // failure must hide the button.
  for (const [address, service, p0670_id] of [
    ['order/receive/receive_detail', 'B413', arriving.id],
    ['order/allocation/add', 'B834', open.id],
    ['order/replenishment/detail', 'B7R2', requestOf(db, 'replenishment').id],
    ['order/return/sacn_return', 'B628', shippingOf(db).id],
    ['order/return/sacn_return', 'B625', shippingOf(db).id],
    ['order/inventory/get_diff', 'B91C', db.stocktakes.find(({ storeId }) => storeId === '101')!.id],
  ] as const) {
    const allow = phone.refuse(service, '系统繁忙');
    const page = await phone.open(`html/${address}`, { title: '单据', params: { p0670_id, type: 0 } });
    // The message has to come first: a page that is still loading may have no button either, and
    // the count of 0 would prove nothing.
    await expect(page.getByText('系统繁忙')).toBeVisible();
    await expect(page.locator('.foot-bar .btn.primary').filter({ visible: true })).toHaveCount(0);
    allow();
    await page.getByText('重试').click();
    await expect(page.locator('.foot-bar .btn.primary').filter({ visible: true })).toBeVisible();
  }
});

test('goods that are promised to customers do not go to another store, and a refused request says so', async ({ phone }) => {
  const { db } = phone.backoffice;
  const transfer = db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'open')!;
  const shelf = db.stock.find(({ storeId, onHand }) => storeId === '101' && onHand > 4)!;
  // More than four pieces lie in the store, but one is free. The transfer asks for 4, so a check
  // against the stock on hand would let it pass.
  shelf.free = 1;
  transfer.lines = [{ ...transfer.lines[0]!, skuId: shelf.skuId, quantity: 4 }];
  const params = { p0670_id: transfer.id };
  const page = await phone.open('html/order/allocation/same_area_detail', { title: '同城直调明细', params });
  await expect(page.locator('.line')).toBeVisible();
  await page.getByText('提交').click();
  await reply(phone, '提交后不能撤回，确认要提交');
  await reply(phone, '需 4 件，库存 1 件', '知道了');
  expect(transfer.state).toBe('open');

  const refused = db.stockRequests.find(({ storeId, approval }) => storeId === '101' && approval === 'refused')!;
  const seen = { p0670_id: refused.id, bill_id: refused.code, tmpl: 'replenishment_order' };
  const bill = await phone.open('html/order/common/detail', { title: '单据明细', params: seen });
  await expect(bill.getByText('已驳回')).toBeVisible();
});
