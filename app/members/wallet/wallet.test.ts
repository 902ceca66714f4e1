/*
 * Tests top-ups and purchases with a member's wallet by going through the pages as a clerk does.
 * After the taps, the tests compare what the pages show with the requests that were sent and with
 * the data in phone.backoffice. Results that come late are awaited by locators or expect.poll. A
 * plain expect reads its value at once, so it stands behind a step that has already waited.
 */
import { expect, reply, test } from '../../../tools/testing';
import { paymentCodes as codes } from '../../cashier/fixture';
import { buy, expectBackAtPlans, issued, memberOf, open, payBy, procedure, showQrCode, written } from './fixture';

test('500 in cash earn their bonus, which shows in the wallet, on her page and in the records', async ({ phone }) => {
  const her = memberOf(phone);
  const detail = await phone.open('html/vip/index', { params: { vip_id: her.id } });
  await detail.getByText('会员钱包').click();
  const wallet = await phone.page('html/vip/purse/index');
  const header = await phone.page('base');
  await expect(wallet.locator('.figure')).toHaveText('0元');
  await wallet.getByText('自由充值').click();
  const form = await phone.page('html/vip/purse/free_charge');
  await form.getByLabel('充值金额').pressSequentially('50');
  // Like a paste without any key or event.
  await form.getByLabel('充值金额').evaluate((field: HTMLInputElement) => (field.value = '500'));
  // The field now holds 500 although only 50 was typed, so the 550 confirmed below shows that the
  // amount comes from the field itself and not from the key presses.
  await form.getByText('活动赠送').click();
  await form.getByRole('button', { name: '充值' }).click();
  await reply(phone, '是否确定充值550元到会员钱包');
  await payBy(phone, '现金');
  await reply(phone, '是否确定现金已收款');
  await phone.expectToast('充值成功');
  await expect(form.getByLabel('充值金额')).toHaveValue('');
  await expect(form.locator('.credited')).toHaveText('¥0');
  expect(phone.requests(procedure('VipPursesummit'))).toMatchObject([
    { amount_in: '500', charge_sum: '550', reward_sum: '50', detail_id: '75011', remark: '活动赠送', pay_type: 'CASH' },
  ]);

  await phone.back();
  // Both pages have been open since before the top-up, so this checks that they update without
  // being opened again.
  await expect(wallet.locator('.figure')).toHaveText('550元');
  await expect(detail.locator('.vip-wallet')).toHaveText('550元');
  await header.getByText('明细').click();
  const records = await phone.page('html/vip/purse/waill_detail');
  // The list starts with purchases, and she has made none. The top-up stands under the other tab.
  await expect(records.locator('.list')).toHaveText('暂无数据');
  await records.getByText('充值记录').click();
  await expect(records.locator('.list')).not.toContainText('订单退款');
  await records.getByText('+550').click();
  await expect((await phone.page('html/vip/purse/top_up')).locator('.record')).toContainText(/¥500[^]*¥50[^]*现金[^]*活动赠送/);
});

test('the tier goes by the amount, and nothing is asked for without an amount and a reason', async ({ phone }) => {
  const form = await open(phone, 'free_charge', memberOf(phone).id);
  const [amount, button] = [form.getByLabel('充值金额'), form.getByRole('button', { name: '充值' })];
  // Exactly 100 earns nothing, while 100.01 earns 10 and gives 110.01, so the lower bound itself
  // lies outside the tier. 30000 earns nothing either. Of 12.345 two decimals are kept, and a
  // negative amount becomes 0.
  for (const [typed, kept, credited] of [
    ['100', '100', '¥100'],
    ['100.01', '100.01', '¥110.01'],
    ['12.345', '12.34', '¥12.34'],
    ['30000', '30000', '¥30,000'],
    ['-5', '0', '¥0'],
  ]) {
    await amount.fill(typed!);
    await expect(amount).toHaveValue(kept!);
    await expect(form.locator('.credited')).toHaveText(credited!);
  }
  // The order matters: a click reports the first fault that is left, and mending it lets the next
  // click reach the next check. The first round relies on the 0 that -5 has left in the field.
  for (const [fault, mend] of [
    ['充值金额必须大于0', () => amount.fill('80')],
    ['请选择充值理由', () => form.getByText('自定义').click()],
    ['请输入自定义充值理由', () => form.getByLabel('其他理由').fill('老顾客')],
  ] as const) {
    await button.click({ delay: 310 });
    await phone.expectToast(fault);
    await mend();
  }
  await button.click({ delay: 310 });
  await reply(phone, '是否确定充值80元到会员钱包');
  await payBy(phone, '银行卡');
  await reply(phone, '已收款');
  await expect.poll(() => phone.requests(written)).toMatchObject([{ change_amount: 80, reward_sum: 0, remark: '老顾客' }]);
});

test('a store without a scheme for free amounts says so and goes back', async ({ phone }) => {
  // Takes store 101 out of the first scheme before the page opens. The test relies on this scheme
  // being the one that would serve free amounts there.
  phone.backoffice.db.topUpSchemes[0]!.exceptStoreIds.push('101');
  await open(phone, 'free_charge', '70001');
  await reply(phone, '当前店铺尚未设置比例赠送方案', '返回');
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a scanned code and a QR code each credit once, and a refused code nothing', async ({ phone }) => {
  test.slow();
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  await expect(plans.locator('.row-title')).toHaveText(['新季充值礼', '周年庆限时充值']);
  let page = await buy(phone, plans);
  await expect(page.locator('.authpay')).toHaveAttribute('kind', '3');
  await phone.showCode(codes.refused);
  await reply(phone, '余额不足');
  expect(her.walletBalance).toBe(0);
  await page.getByText('重新扫码').click();
  await phone.showCode(codes.good);
  await expectBackAtPlans(phone);
  await expect.poll(() => her.walletBalance).toBe(550);
  // Stands between the two purchases, so that it covers the scanned one only.
  expect(phone.requests(issued)).toEqual([]);

  page = await buy(phone, plans);
  await showQrCode(page);
  // A second tab in the same browser context plays the customer who pays by the QR code.
  const customer = await phone.top.context().newPage();
  await customer.goto(new URL('/shop/pay/wallet', phone.top.url()).href);
  await customer.getByText('确认支付').click();
  await expect(customer.getByText('已支付 ¥500')).toBeVisible();
  await customer.close();
  await expectBackAtPlans(phone);
  await expect.poll(() => her.walletBalance).toBe(1100);
  // Three attempts have led to two writes: the refused code left none, and 1100 is twice 550.
  expect(phone.requests(written)).toHaveLength(2);
});

test('purchases are red, and each opens with its goods', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { memberId } = db.walletRecords.find(({ storeId, type }) => storeId === '101' && type === '1')!;
  const own = db.walletRecords.filter((record) => record.memberId === memberId);
  // The amounts of a member's records add up to her balance. The refund added below has the amount
  // 0, so this stays true.
  expect(own.reduce((sum, { amount }) => sum + amount, 0)).toBe(db.members.find(({ id }) => id === memberId)!.walletBalance);
  // Taken before the refund is added, so this is a purchase. The test expects it in the first row
  // with 订单支付, and compares the goods of its bill at the end.
  const last = own.at(-1)!;
  db.walletRecords.push({ ...last, id: 'refund', amount: 0 });
  const page = await open(phone, 'waill_detail', memberId);
  await expect(page.locator('.row').first()).toHaveText(/订单退款[^]*\+0/);
  await page.locator('.row', { hasText: '订单支付' }).locator('.sp-ye-red').first().click();
  const detail = await phone.page('html/vip/purse/vipye_detail');
  await expect(detail.locator('.goods .row')).toHaveCount(db.bills.find(({ id }) => id === last.billId)!.lines.length);
});

test("a scheme's remarks open over the list, and a tap closes them", async ({ phone }) => {
  const plans = await open(phone, 'topup_plan', '70001');
  await plans.getByText('说明').last().click();
  const remarks = await phone.page('html/vip/purse/vip_alert');
  await remarks.getByText('售完即止').click();
  await expect.poll(() => remarks.isDetached()).toBe(true);
});

test('who works for no store learns it before she has entered anything', async ({ phone }) => {
  const wallet = await open(phone, 'index', memberOf(phone).id, 'office');
  for (const way of ['方案充值', '自由充值']) {
    await wallet.getByText(way).click();
    await phone.expectToast('充值计入店铺，请先选择店铺');
  }
  // With just this one window open, neither tap has led to a form.
  expect(await phone.windows()).toEqual(['test']);
});
