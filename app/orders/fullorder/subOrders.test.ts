/*
 * Plays a clerk on the sub-order pages of a simulated phone, then checks three things: what the
 * page shows, which requests reached the back office, and how its records changed. Most tests take
 * a pick order from the fixture in the state they need and open a page by its ids. The order is
 * the back office's own record, so a test can prepare it beforehand and read the outcome from it
 * later. Services can be refused or held back, which brings out retries and races that would
 * otherwise depend on timing.
 */
import { choose, enter, expect, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { after, clerkOf, pickOrder, scan } from '../fixture';

const subOrders = 'Vek.Q71.API.dll/Vek.Q71.API';

const open = (phone: TestPhone, name: string, billsub_id: string) =>
  phone.open(`html/order/fullorder/${name}`, { title: '订单详情', params: { billsub_id } });

test('a sub-order is scanned, accepted and sent with the courier of its pick order', async ({ phone }) => {
  test.setTimeout(60_000);
  const { db } = phone.backoffice;
  const order = pickOrder(db, 'toAccept');
  const detail = await open(phone, 'detail', order.subOrderId);
  const accept = await after(phone, () => detail.getByText('扫描接单').click(), 'order/fullorder/order_accept');
  await scan(phone, accept, order.lines[0].skuId);
  await expect(accept.locator('.scanned')).toHaveText(['1/1', '0/2']);
  // The second line wants two pieces, so the same code is typed twice, and each count must show
  // before the next step.
  for (const count of ['1/2', '2/2']) {
    await typeIn(accept.locator('#code'), order.lines[1].skuId);
    await expect(accept.locator('.scanned').last()).toHaveText(count);
    // Merely passing through the box counts nothing.
    await accept.locator('#code').focus();
    await accept.locator('#code').blur();
  }
  const dialog = await after(phone, () => accept.getByRole('button', { name: '接单' }).click(), 'order/fullorder/order_deliver');
  // One scan for the first line and two typed codes for the second make three. A fourth would mean
  // that focus or blur had sent a code again.
  expect(phone.requests(`${subOrders}/Q71_Updtae_FCScanOrder`)).toHaveLength(3);
  await expect(detail.locator('.stage.active')).toHaveText('3待发货');
  await expect(detail.locator('.stage.done')).toHaveCount(2);

  await dialog.getByLabel('快递单号').fill('SF1001');
  await dialog.getByText('发货导购').click();
  await choose(phone, clerkOf(db).name);
  await expect(dialog.getByText(clerkOf(db).name)).toBeVisible();
  await dialog.getByRole('button', { name: '发货' }).click();
  await expect(detail.locator('.stage.active')).toHaveText('4已发货');
  // The whole list is compared, so a second sending would fail too. The courier is never chosen in
  // the dialog; it has to come from the pick order.
  expect(phone.requests('Hux.ECKelo.API.dll/Hux.ECKelo.API/EC_Upd_DepotPickSendSure')).toEqual([
    { picksub_id: order.id, ship_id: 'SF1001', logistics_id: order.courierId, send_user_id: clerkOf(db).id },
  ]);
  await phone.back();
  // Windows close with a delay, hence the polling. Any other window that stays open fails the
  // comparison.
  await expect.poll(() => phone.windows()).toEqual(['full_order_center']);
});

test('pieces that are scanned while the first is on its way count, though she goes back at once', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toAccept');
  const [one, two] = order.lines.map(({ skuId }) => skuId);
  const pages = [
    ['order_accept', { billsub_id: order.subOrderId }, `${subOrders}/Q71_Updtae_FCScanOrder`],
    ['order_check', { picksub_id: order.id }, 'Hux.ECKelo.API.dll/Hux.ECKelo.API/EC_Upd_DepotPickClothingScan'],
  ] as const;
  for (const [name, params, scanning] of pages) {
    // Both rounds use the same pick order. Without this reset the second page would begin at 1/1
    // and 2/2, with nothing left to scan.
    for (const line of order.lines) line.scanned = 0;
    order.state = name === 'order_accept' ? 'toAccept' : 'toPick';
    const page = await phone.open(`html/order/fullorder/${name}`, { title: '扫描', params });
    await expect(page.locator('.scanned')).toHaveText(['0/1', '0/2']);
    // The hold must stand before the first code is typed. `late` lets the answers through only
    // after she has gone back, so the page has to finish its queue while it is closing.
    const late = phone.hold(scanning);
    for (const code of [one, two, two]) await typeIn(page.locator('#code'), code);
    await phone.back();
    late();
    // The counts are final only once the page is gone. One code was typed once and the other
    // twice, which gives [1, 2].
    await expect.poll(() => page.isDetached()).toBe(true);
    expect(order.lines.map(({ scanned }) => scanned)).toEqual([1, 2]);
  }
});

test('lines past the first hundred are shown too, and codes are typed only where the company allows it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const order = pickOrder(db, 'toAccept');
  // 101 is one more than a hundred, so the last line can only appear after more has been loaded.
  // The lines differ in nothing but their `skuId`.
  order.lines = db.skus.slice(0, 101).map(({ id }) => ({ ...order.lines[0], skuId: id }));
  // Goes in front, ahead of any other entry for the same code.
  db.parameters.unshift({ code: '5068', scopeId: '', value: '0' });
  const page = await open(phone, 'order_accept', order.subOrderId);
  await page.locator('.load-more').scrollIntoViewIfNeeded();
  await expect(page.locator('.scanned')).toHaveCount(101);
  await expect(page.locator('#code')).not.toBeEditable();
});

test('without a pick order nothing is sent', async ({ phone }) => {
  const page = await open(phone, 'order_deliver', '404');
  await expect(page.getByText('没有找到该订单的配货单')).toBeVisible();
  await page.getByLabel('快递单号').fill('SF1001');
  await page.getByRole('button', { name: '发货' }).click();
  await phone.expectToast('发货失败');
  // Lookups are allowed here; only names with "Upd_" count. The check comes after the toast, when
  // the page has already given up.
  expect(phone.backoffice.requests.filter(({ name }) => name.includes('Upd_'))).toEqual([]);
});

test('a pick order that could not be looked up is tried again, and shown before anything is sent', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Changes the record in the back office itself, so the number that the form shows after the
  // retry can only have come from there.
  const order = Object.assign(pickOrder(db, 'toShip'), { courierNo: 'SF1001', clerkId: clerkOf(db).id });
  phone.refuse('Hux.ECKelo.API.dll/Hux.ECKelo.API/EC_Output_DepotPickList', '', 1);
  const page = await open(phone, 'order_deliver', order.subOrderId);
  await expect(page.getByText('点击重试')).toBeVisible();
  // Pressed while the lookup has failed. That the state is still "toShip" at the end shows that
  // this press sent nothing.
  await page.getByRole('button', { name: '发货' }).click();
  await page.getByText('点击重试').click();
  await expect(page.getByLabel('快递单号')).toHaveValue('SF1001');
  expect(order.state).toBe('toShip');
});

test('a section is tried again by itself, and a reject needs a reason', async ({ phone }) => {
  const order = pickOrder(phone.backoffice.db, 'toAccept');
  phone.refuse(`${subOrders}/Q71_Output_FCOrderDetails`, '', 1);
  const page = await open(phone, 'detail', order.subOrderId);
  await page.getByText('获取收货人信息失败，点击重试').click();
  await expect(page.getByText(order.consignee.tel)).toBeVisible();
  // Retrying one section must leave the failure of the other standing.
  await expect(page.getByText('获取单据数据失败，点击重试')).toBeVisible();
  async function reject(reason: string) {
    await tapAgain(page.getByRole('button', { name: '驳回' }));
    await enter(phone, '驳回原因', reason);
  }
  await reject('  ');
  await phone.expectToast('驳回原因不能为空');
  await reject(' 缺货 ');
  await expect(page.getByText('已驳回')).toBeVisible();
  await expect(page.locator('.foot-bar')).toBeHidden();
  // One request in all: the blank reason was stopped on the page, and the second one arrived
  // without its surrounding spaces.
  expect(phone.requests(`${subOrders}/Q71_Update_OrderReject`)).toEqual([
    { billsub_id: order.subOrderId, reject_reason: '缺货' },
  ]);
});
