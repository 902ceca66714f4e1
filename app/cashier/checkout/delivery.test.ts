/*
 * Drives the cashier's logistics and assignment pages on a test phone and checks where goods are
 * sent from and to. Each test prepares a bill in the phone's back office, opens a page, taps as
 * the clerk would, and then compares windows, messages, recorded requests or stored data with what
 * is expected. Two tests go further: one starts at the checkout and pays, so that stock moves, and
 * one ends at the settlement window. Results that follow a tap are mostly polled, because the page
 * answers later than the tap returns.
 */
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { stockOf } from '../../../backoffice/goods/shelves';
import { Refusal } from '../../../backoffice/server/service';
import { asked, choose, expect, reply, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, members, openBill } from '../fixture';
import { lackingSku } from '../tour';
import { goOn, openCheckout, payCash, tapWhenFree } from './fixture';

/**
 * Requests to this service carry the chosen delivery, so the tests count and inspect them to tell
 * whether anything was saved.
 */
const saving = 'miraBillsOmniChannelService.omnichannel.presale.UpdateChannelDepotGetService';

/** A member's bill with `count` lines of a SKU that the store lacks. */
function lackingBill(phone: TestPhone, count = 1) {
  const { db } = phone.backoffice;
  // Object.assign changes the open bill itself and returns it, so no second bill comes into being.
  const bill = Object.assign(openBill(phone), { memberId: members(phone)[0]!.id });
  const { id: skuId } = lackingSku(db);
  // The quantity grows with the position: a count of 2 adds 1 piece, then 2 pieces, of one and the
  // same SKU.
  for (let at = 0; at < count; at++) addLine(db, bill, { skuId, quantity: at + 1 });
  return { bill, skuId };
}

/**
 * Opens the logistics page directly, without the checkout before it, and unfolds the receiving
 * details. The returned commit waits until the page is free on each call, so a test can call it
 * again after a refusal.
 */
async function openLogistics(phone: TestPhone, folder = 'shop') {
  const params = { bill_id: lackingBill(phone).bill.id, depot_id: '101', isorgan_send: 1, bill_vip_id: members(phone)[0]!.id };
  const page = await phone.open(`html/${folder}/shop_account_logistics`, { title: '物流信息', params });
  await page.getByText('填写收货信息').click();
  return { page, commit: () => tapWhenFree(page, page.getByRole('button', { name: '确定' })) };
}

test('without a network nothing lies over the question whether to try again', async ({ phone }) => {
  const settings = 'miraBillsService.archives.QuerySysParameterService';
  for (const service of [settings, `${checkout}.CheckOutStock`]) phone.lose(service, () => 'request');
  const params = { bill_id: lackingBill(phone).bill.id, depot_id: '101', isorgan_send: 1 };
  await phone.open('html/shop/shop_account_logistics', { title: '物流信息', params });
  await asked(phone, '获取单据物流信息失败');
  // A check made at once could pass before a late toast appears, so the page gets half a second to
  // show one.
  await phone.top.waitForTimeout(500);
  expect(await phone.toasts()).toEqual([]);
});

test('a piece that the store lacks is sent by the store that the clerk names', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  for (const code of ['5115', '5116']) phone.setParameter(code, '1');
  const { bill, skuId } = lackingBill(phone);
  // A function, so that the same three stores can be read before and after the sale.
  const stock = () => ['101', '102', '108'].map((store) => stockOf(db, store, skuId).onHand);
  const [own, near, far] = stock();
  // Within this test the name hides the imported service prefix.
  const checkout = await openCheckout(phone, bill);

  // When the clerk goes back, the bill is released.
  await goOn(checkout);
  await expect((await phone.page('html/shop/shop_account_logistics')).getByText('填写收货信息')).toBeVisible();
  await phone.back();
  await expect.poll(() => bill.locked).toBe(false);
  // Only the checkout page is left now. Without this wait, the next step could pick up the
  // logistics page that is still closing.
  await expect.poll(() => phone.windows()).toEqual(['test']);

  await goOn(checkout);
  const page = await phone.page('html/shop/shop_account_logistics');
  const commit = () => tapWhenFree(page, page.getByRole('button', { name: '确定' }));
  await page.getByText('填写收货信息').click();
  // The form is committed once for each missing entry: sender, region, street and freight payer.
  // Each refusal leaves it open for the next entry, so the order of these steps is the order of
  // the page's own checks.
  await commit();
  await expect(phone.top.getByText('单据存在商品尚未选择全渠道发货地，请选择后再重试')).toBeVisible();
  await page.getByText('选择发货地').click();
  await choose(phone, '成都春熙路店', 'html/shop/choose_organ_depot');
  await expect(page.locator('.sender')).toHaveText('成都春熙路店');

  await commit();
  await expect(phone.top.getByText('行政省不能为空')).toBeVisible();
  for (const area of ['浙江省', '杭州市', '桐庐县']) await choose(phone, area);
  await expect(page.locator('#department_add')).toHaveValue('浙江省杭州市桐庐县');
  await commit();
  await expect(phone.top.getByText('详细地址不能为空')).toBeVisible();
  // This replaces the region shown in the box. The page keeps the region apart and puts it in
  // front again, so the bill ends up with 浙江省杭州市桐庐县 followed by 迎春南路9号.
  await page.locator('#department_add').fill('迎春南路9号');
  await commit();
  await expect(phone.top.getByText('请选择快递费承担方式')).toBeVisible();
  await page.getByText('收方付').click();
  await commit();
  await payCash(phone);
  // The contact was not typed in; it comes from the bill's member.
  expect(bill.delivery).toMatchObject({
    contact: members(phone)[0]!.name,
    street: '浙江省杭州市桐庐县迎春南路9号',
    mode: '0',
    freightPayer: '1',
  });
  // The bill's only line has quantity 1, so the named store, last in the list, goes down by one,
  // and the other two stay as they were.
  expect(stock()).toEqual([own, near, far! - 1]);

  // When the goods come back, the clerk only checks the quantities, and the supervisor isn't asked.
  phone.setParameter('5075', '1');
  // Turns the open bill into a return of the sale. The line is copied with its own id and quantity
  // -1, so the sold bill keeps its line; the page shows the amount as a positive 1.
  const back = Object.assign(openBill(phone), {
    type: 3,
    soldBillId: bill.id,
    lines: [{ ...bill.lines[0]!, id: '1', quantity: -1, isReturn: true }],
  });
  await goOn(await openCheckout(phone, back));
  const check = await phone.page('html/shop/shop_account_logistics');
  await expect(check.getByText('需退货数：1')).toBeVisible();
  await check.getByRole('button', { name: '确定' }).click();
  await expect.poll(() => phone.windows()).toContain('account');
  // The one request belongs to the sale: neither the refused commits nor the check of the returned
  // goods adds another.
  expect(phone.requests(saving)).toHaveLength(1);
});

// The same store is expected in two forms: the shop page puts the region before the street, the
// presale page shows the street alone.
for (const [folder, street] of [
  ['shop', '上海市上海市静安区南京西路1038号'],
  ['presale', '南京西路1038号'],
] as const) {
  test(`goods of the ${folder} are picked up at another store, and sent to its address`, async ({ phone }) => {
    const { page, commit } = await openLogistics(phone, folder);
    await page.getByText('他店自提').click();
    const chooser = await phone.page(`html/${folder}/choose_delivery_depot`);
    // In a sale, a tap on the general search box shows the other ones.
    if (folder === 'shop') await chooser.locator('#searchKey').click();
    // Spaces and small letters are typed on purpose: the box must trim and capitalise them to SH01
    // and still find exactly one store.
    await typeIn(chooser.locator('#code'), ' sh01 ');
    await expect(chooser.locator('.row')).toHaveCount(1);
    await expect(chooser.locator('#code')).toHaveValue('SH01');
    await chooser.locator('.row').click();
    await expect(page.locator('#department_add')).toHaveValue(street);
    if (folder === 'shop') await page.getByText('寄方付').click();
    await commit();
    // An array has to match in length too, so this also proves that the delivery was saved just
    // once.
    await expect
      .poll(() => phone.requests(saving))
      .toMatchObject([{ delivery_mode: '2', delivery_depot_id: '104', department_add: street }]);
    // Looks for the key itself, since presale offers no choice of payer and must leave the field
    // out.
    expect('freight_pay_mode' in phone.requests(saving)[0]!).toBe(folder === 'shop');
  });
}

test('a customer who has paid gets past the address once more', async ({ phone }) => {
  const { page, commit } = await openLogistics(phone);
  // openLogistics doesn't hand out its bill, so the store's open bill is fetched again.
  const billId = openBill(phone).id;
  phone.backoffice.db.payments.push({ id: '1', billId, storeId: '101', payType: 'WXPAY', amount: 100, state: 'paid' });
  await page.getByText('本店自提').click();
  await expect(page.locator('#department_add')).toHaveValue(/湖滨路68号/);
  await page.getByText('寄方付').click();
  await commit();
  // The list is empty once the opened page itself has closed, which shows that the commit went
  // through.
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('nothing is saved while nobody knows whether the shipping store must be named', async ({ phone }) => {
  let [isKnown, refusals] = [false, 0];
  phone.answer('miraBillsService.archives.QuerySysParameterService', ({ text }) => {
    // Only this setting is refused, and only until isKnown is set; any other one is answered with
    // 1.
    if (text('param_code') !== '5115' || isKnown) return '1';
    refusals++;
    throw new Refusal('系统繁忙');
  });
  const { page, commit } = await openLogistics(phone, 'presale');
  await page.getByText('本店自提').click();
  await expect(page.locator('#department_add')).toHaveValue('湖滨路68号');
  await commit();
  // The setting is read when the window opens, and again for the commit.
  await expect.poll(() => refusals).toBe(2);
  // From here on the setting reads 1, so the next commit asks for a sender instead of saving.
  isKnown = true;
  await commit();
  await expect(page.getByText('选择发货地')).toBeVisible();
  expect(phone.requests(saving)).toEqual([]);
});

test('each line is assigned its sender and its address before the settlement', async ({ phone }) => {
  test.setTimeout(90_000);
  const { bill } = lackingBill(phone, 2);
  const params = { bill_id: bill.id, department_id: '101', vip_id: bill.memberId, payinfo: { BILL_CODE: bill.id } };
  const page = await phone.open('html/shop/assign_skus', { title: '指派发货', params });
  // Counts from zero and looks the card up afresh on each use, so it still works after the page
  // redraws.
  const card = (at: number) => page.locator('.card').nth(at);
  await expect(card(1)).toBeVisible();
  await goOn(page);
  await expect(page.getByText('请指定发货地和收货地')).toHaveCount(2);

  // The match must be exact, because the error text now on the card contains the same word.
  await card(0).getByText('发货地', { exact: true }).click();
  await phone.page('html/shop/assign_sent');
  // Two lines with the same SKU are kept apart.
  expect(await (await phone.page('html/shop/assign_sent')).evaluate(() => device.page.params.sku.sub_id)).toBe(bill.lines[0]!.id);
  // The request arrives and only its answer is lost. The clerk is told that it may have worked,
  // and the card shows the store after going back.
  phone.lose('BC1E', 'answer');
  await (await phone.page('html/shop/assign_sent')).getByText('杭州城西店').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.back();
  await expect(card(0)).toContainText('杭州城西店');
  await card(1).getByText('发货地', { exact: true }).click();
  const senders = await phone.page('html/shop/assign_sent');
  await expect(senders.getByText('杭州城西店')).toBeVisible();
  await senders.getByText('全渠道发货').click();
  await reply(phone, '是否确定要全渠道发货？');
  await expect(card(1)).toContainText('全渠道');

  await card(0).getByText('收货地', { exact: true }).click();
  const addresses = await phone.page('html/shop/assign_address');
  // Rewrites a stored address while the list is open, so the list has to be pulled down before it
  // shows the new region.
  Object.assign(phone.backoffice.db.receivingAddresses.at(-1)!, {
    memberId: bill.memberId,
    province: '广西壮族自治区',
    city: '桂林市',
    district: '阳朔县',
  });
  await phone.pull();
  await addresses.locator('.card', { hasText: '阳朔县' }).getByLabel('编辑').click();
  const form = await phone.page('html/shop/address');
  await form.locator('#c_addr').click();
  // Confirms the region picker without choosing anything, so the region already stored must come
  // through unchanged.
  await choose(phone, '确定', 'html/UI/region_pop');
  await form.locator('#get_adder').fill('西街1号');
  await form.getByText('保存').click();
  // Chosen from the first card but for the whole bill, which is why the second card must show it
  // too.
  await addresses.locator('.card', { hasText: '广西壮族自治区桂林市阳朔县西街1号' }).getByText('整单使用').click();
  await expect(card(1)).toContainText('西街1号');
  await goOn(page);
  await expect.poll(() => phone.windows()).toContain('account');
  // One request per line: the first names store 102, the second has type 2 and store 0. The lost
  // answer led to no repeat.
  expect(phone.requests('BC1E').map(({ sent_type, depot_id }) => `${sent_type} ${depot_id}`)).toEqual(['1 102', '2 0']);
  expect(phone.requests('BC1H')).toEqual([{ bill_id: bill.id }]);
});
