/*
 * Follows payment links from their making to their end: replaced, left, cancelled, paid, or
 * resumed after a restart. `linkAfter` taps and returns the address that the page has stored, and
 * `pays` then plays the customer, whose answer tells whether that link still takes money. The
 * tests compare this with what the page shows, the requests the phone has sent, the bill's state
 * and the two stored records, `_pay_info_` and `link_info`.
 */
import type { Frame } from '@playwright/test';
import { expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, paymentCodes, payments } from '../fixture';
import { open as atSettlement, settle } from '../settlement/fixture';
import { leave, open, scanButton, stored } from './fixture';

const picture = (page: Frame) => page.getByAltText('付款二维码');

/** The link that the page shows after this tap. */
async function linkAfter(phone: TestPhone, page: Frame, tap = '链接收款'): Promise<string> {
  // Closing a link empties the store before the next one is written. With link A stored, the poll
  // may read A, then "", then B; `|| former` turns the "" into A, so that the wait ends at B.
  const former = await stored(phone, 'link_info');
  await page.getByText(tap).click();
  await expect.poll(async () => (await stored(phone, 'link_info')) || former).not.toBe(former);
  await expect(picture(page)).toBeVisible();
  return JSON.parse((await stored(phone, 'link_info'))!).paylink;
}

/** The customer opens the link and presses its button. */
const pays = async (link: string) => (await (await fetch(link, { method: 'POST' })).text()).includes('支付成功');

/** The page asks for a link's payment every 15 seconds. */
const nextPoll = { timeout: 25_000 };

test('a link outlives the app, and its payment makes the sale by itself, once', async ({ phone }) => {
  test.setTimeout(90_000);
  const { page, bill } = await open(phone);
  const link = await linkAfter(phone, page);
  // The address holds the time of its making twice, in the path and as `key`; `\\1` demands that
  // both are the same.
  expect(link).toMatch(
    new RegExp(`/public/mobilepay/101/${bill.id}/(\\d+)\\?act=WXPAY&depot_id=101&bill_id=${bill.id}&key=\\1$`),
  );

  await phone.start();
  await expect.poll(() => phone.windows(), { timeout: 15_000 }).toContain('paycode');
  const resumed = await phone.page('html/shop/shop_paycode');
  // The picture encodes the same address as before the restart, so the link was taken from the
  // store and not made anew.
  await expect(picture(resumed)).toHaveAttribute('src', new RegExp(`code=${encodeURIComponent(link)}$`));
  await resumed.getByRole('button', { name: '顾客已付款' }).click();
  await expect(phone.top.getByText('订单未支付，请发送支付二维码给顾客！')).toBeVisible();

  expect(await pays(link)).toBe(true);
  await expect(resumed.getByText('收款成功')).toBeVisible(nextPoll);
  // One Wappay in all: resuming hands out the stored link without locking the bill again.
  expect(phone.requests(`${payments}Wappay`)).toHaveLength(1);
  expect(phone.requests(`${checkout}.MiraBillsSubmitCheckOut`)).toHaveLength(1);
  expect([bill.state, await stored(phone), await stored(phone, 'link_info')]).toEqual(['settled', '', '']);
});

// The scene follows from the pay type alone: NATIVE for ALIPAY, H5 for the others, whatever the
// folder.
for (const [payType, folder, scene] of [
  ['WXPAY', 'shop', 'H5'],
  ['ALIPAY', 'shop', 'NATIVE'],
  ['WXPAY', 'presale', 'H5'],
]) {
  test(`a link for ${payType} that was replaced, left or cancelled can't be paid (${folder})`, async ({ phone }) => {
    const { page, bill } = await open(phone, payType, {}, 'base', folder);
    const replaced = await linkAfter(phone, page);
    const left = await linkAfter(phone, page, '刷新二维码');
    expect(await pays(replaced)).toBe(false);
    // Just the shop's page links repeat the bill in the query. A presale's address ends after
    // `act`, and an ALIPAY link comes from the payment service.
    expect(left.includes('&key=')).toBe(payType === 'WXPAY' && folder === 'shop');

    await page.getByText('扫码收款').click();
    await expect(scanButton(page)).toBeVisible();
    // Going back to the scan closes the link first, so the customer can't pay both ways.
    expect([await pays(left), await stored(phone, 'link_info')]).toEqual([false, '']);

    const cancelled = await linkAfter(phone, page);
    await page.getByRole('button', { name: '取消支付' }).click();
    await reply(phone, '确定要取消支付吗？');
    await expect.poll(() => phone.windows()).toEqual([]);
    expect([await pays(cancelled), await stored(phone), await stored(phone, 'link_info')]).toEqual([false, '', '']);
    // An ALIPAY link is closed by the order number that came with it, here the last part of its
    // address. Page links have none, and `cancelPay` then sends "".
    const out_trade_no = payType === 'ALIPAY' ? cancelled.split('/').at(-1) : '';
    expect(phone.requests(`${payments}PreOrderClose`).at(-1)).toEqual({
      bill_id: bill.id,
      depot_code: '101',
      scene,
      out_trade_no,
    });
  });
}

test('a link that could not be closed allows no scan and no leaving, and one that is paid makes the sale', async ({ phone }) => {
  let isDown = true;
  phone.lose(`${payments}PreOrderClose`, () => (isDown ? 'request' : undefined));
  const { page, bill } = await open(phone);
  const link = await linkAfter(phone, page);
  await page.getByText('扫码收款').click();
  await expect(phone.top.getByText('服务器暂时没有响应')).toBeVisible();
  await leave(phone);
  // Two lost requests: one from the tap on the scan tab, one from the attempt to leave. Neither
  // may hide a link that the customer can still pay.
  await expect.poll(() => phone.requests(`${payments}PreOrderClose`).length).toBe(2);
  await expect(scanButton(page)).toHaveCount(0);

  isDown = false;
  await pays(link);
  // This tap asks to close a link that is already paid. `cancelLink` takes the answer PAYSUCCESS
  // as the payment and starts the sale, where it would otherwise return to the scan.
  await tapAgain(page.getByText('扫码收款'));
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('who shows a QR code for a bill that has become cheaper is led back to settle it anew', async ({ phone }) => {
  test.setTimeout(90_000);
  const { page: settlement, bill } = await atSettlement(phone);
  // In the last round the clerk taps nothing and just goes on showing the code.
  for (const [at, tap] of ['顾客已付款', '刷新二维码', ''].entries()) {
    const page = await settle(phone, settlement);
    const link = await linkAfter(phone, page);
    // The bill loses 100 after it was settled, while the page keeps the old amounts in `payinfo`;
    // `findOutdated` notices the difference.
    bill.lines[0]!.price -= 100;
    // Each round finds the change in another way: by asking whether the link is paid, by making a
    // new link, and by the poll alone, hence the long wait below.
    if (tap) await page.getByText(tap).click();
    await expect(page.getByText('单据金额已变化，请返回重新结算')).toBeVisible(nextPoll);
    await page.getByRole('button', { name: '返回结算' }).click();
    // The cuts add up, so the rounds expect ¥900, ¥800 and ¥700.
    await expect(settlement.locator('.foot-bar')).toContainText(`¥${900 - 100 * at}`);
    // The old link must be dead by now, or the customer could still pay the former sum.
    expect(await pays(link)).toBe(false);
  }
});

test("a link of Shouqianba can't be closed, so its payment is noticed on the scan tab too", async ({ phone }) => {
  test.setTimeout(60_000);
  const { page } = await open(phone, 'SQBPAY_17');
  const link = await linkAfter(phone, page);
  // For this pay type `closeLink` just asks for the status. Unpaid is enough to show the scan, but
  // `link` stays set, which keeps the poll running.
  await page.getByText('扫码收款').click();
  await expect(scanButton(page)).toBeVisible();
  expect(await pays(link)).toBe(true);
  await expect(page.getByText('收款成功')).toBeVisible(nextPoll);
  expect(phone.requests(`${payments}PreOrderClose`)).toEqual([]);
});

test('a stored link whose bill was paid meanwhile is not shown or kept', async ({ phone }) => {
  const { page, bill } = await open(phone);
  await pays(await linkAfter(phone, page));
  // The stored record carries a timestamp, by which the page opened with it counts as resumed.
  const params = JSON.parse((await stored(phone))!);
  const resumed = await phone.open('html/shop/shop_paycode', { title: '付款', params });
  await expect(resumed.getByText('收款成功')).toBeVisible();
  expect([bill.state, await stored(phone), await stored(phone, 'link_info')]).toEqual(['settled', '', '']);
});

test("a presale's link is resumed too, can be sent to the customer, and goes when the clerk leaves", async ({ phone }) => {
  const { page } = await open(phone, 'ALIPAY', {}, 'base', 'presale');
  const link = await linkAfter(phone, page);
  const params = JSON.parse((await stored(phone))!);
  const resumed = await phone.open('html/presale/shop_paycode', { title: '结算', params });
  // A width of 300 proves that the picture file was loaded, which a filled `src` alone would not.
  await expect(picture(resumed)).toHaveJSProperty('naturalWidth', 300);

  await resumed.getByText('发给顾客').click();
  const sharing = await phone.page('html/UI/share_type');
  expect(await sharing.evaluate(() => device.page.params.shareObj)).toMatchObject({
    shareType: 'image',
    contentUrl: expect.stringContaining('paylinkcode_'),
  });
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);

  await leave(phone);
  await expect.poll(() => phone.windows()).toEqual([]);
  // The list must hold exactly one request, so resuming closed nothing. Its order number survived
  // in `link_info`.
  expect(phone.requests(`${payments}PreOrderClose`)).toMatchObject([{ out_trade_no: link.split('/').at(-1) }]);
  expect([await pays(link), await stored(phone, 'link_info')]).toEqual([false, '']);
});

test('the tabs follow the store, the pay type and the edition', async ({ phone }) => {
  const cases: [setting: string, payType: string, edition: string, folder: string, tabs: number][] = [
    ['1', 'JDPAY', 'base', 'shop', 0],
    ['0', 'WXPAY', 'base', 'shop', 0],
    ['0', 'WXPAY', 'wum', 'shop', 1],
    ['0', 'ALIPAY', 'vuq', 'presale', 1],
    ['1', 'ALIPAY', 'vuq', 'shop', 2],
  ];
  for (const [setting, payType, edition, folder, tabs] of cases) {
    // Set before the page opens, because `checkCanPayLink` stops asking at the first answer. JDPAY
    // gets no tabs even with "1", since links aren't offered for it.
    phone.setParameter('5152', setting);
    const { page } = await open(phone, payType, {}, edition, folder);
    await expect(scanButton(page)).toBeVisible();
    await expect(page.locator('.common-tab:visible')).toHaveCount(tabs);
  }
});

test('no code is sent for a customer who has just paid a link that could not be closed', async ({ phone }) => {
  const { page } = await open(phone, 'SQBPAY_17');
  const link = await linkAfter(phone, page);
  await page.getByText('扫码收款').click();
  await scanButton(page).click();
  // The customer pays after the scanner was opened but before a code is read. The page has to
  // learn of this before it sends the code, or he would pay twice.
  await pays(link);
  await phone.showCode(paymentCodes.good);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(phone.requests(`${payments}Pay`)).toEqual([]);
});

test('who leaves an exchange for another style cancels no payment, but leaves no link behind', async ({ phone }) => {
  const { page, bill } = await open(phone, 'WXPAY', { bill_type: '20' });
  const link = await linkAfter(phone, page);
  // Counted before leaving, as the page may have sent such requests earlier; the check below is
  // that leaving adds none.
  const cancels = phone.requests(`${payments}CancelPay`).length;
  await leave(phone);
  await expect.poll(() => phone.windows()).toEqual([]);
  expect([await pays(link), await stored(phone, 'link_info')]).toEqual([false, '']);
  expect(phone.requests(`${payments}CancelPay`)).toHaveLength(cancels);
  // The payment's own record outlasts the leaving; just the link's record is emptied.
  expect(JSON.parse((await stored(phone))!)).toMatchObject({ bill_id: bill.id });
});
