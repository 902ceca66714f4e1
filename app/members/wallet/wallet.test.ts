import type { Frame } from '@playwright/test';
import { findService, type Handler, Refusal } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const procedure = (name: string) => `Dorv_Payment.dll/Dorv_Payment/Q71_${name}`;
const [scanned, issued, checked] = ['Input_VipPursePay', 'VipPursePayCode', 'App_Check_VipPursePay'].map(procedure);
const written = 'miraBillsVipService.purse.UpdateVipPurseService';
const codes = { good: '134567890123456789', refused: '134567890123450001' };
const silence = () => new Response('', { status: 502 });
const real = (name: string): Handler => findService(name)!.handler;

const memberOf = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ storeId, walletBalance }) => storeId === '101' && !walletBalance)!;
const showCode = (phone: TestPhone, code: string) => phone.top.evaluate((text) => window.phone!.simulated.code(text), code);

/** Answers the question that says this, which may be just coming up. */
async function answer(phone: TestPhone, question: string | RegExp, button = '确定') {
  let dialog: Frame;
  await expect(async () => {
    dialog = await phone.page('html/UI/transparent_pop');
    await expect(dialog.getByText(question)).toBeVisible({ timeout: 200 });
  }).toPass({ timeout: 10_000 });
  await dialog!.getByRole('button', { name: button }).click();
  await expect.poll(() => dialog.isDetached()).toBe(true);
}

async function payBy(phone: TestPhone, way?: string) {
  const sheet = await phone.page('html/UI/choose_pay_type');
  if (way) {
    await sheet.locator('#type').click();
    await sheet.locator('.choices').getByText(way).click();
  }
  await sheet.getByText('确认支付').click();
  await expect.poll(() => sheet.isDetached()).toBe(true);
}

const open = (phone: TestPhone, name: string, vip_id: string, user = 'clerk') =>
  phone.open(`html/vip/purse/${name}`, { user, title: '充值', params: { vip_id, viptype_id: '51' } });

/** Buys 550 for 500 by WeChat, up to the page that takes the code. */
async function buy(phone: TestPhone, plans: Frame): Promise<Frame> {
  const former = phone.top.frames();
  await plans.locator('.vek-op', { hasText: '550元' }).click();
  await payBy(phone);
  const page = await phone.page('html/vip/purse/pay_code', former);
  await expect(phone.top.locator('.scan-view')).toBeVisible();
  return page;
}

async function showQrCode(page: Frame) {
  await page.getByText('二维码收款').click();
  await expect(page.getByAltText('收款二维码')).toBeVisible();
}

const expectBackAtPlans = (phone: TestPhone) => expect.poll(() => phone.windows(), { timeout: 10_000 }).toEqual(['test']);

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
  // A paste that no key and no event tells of.
  await form.getByLabel('充值金额').evaluate((field: HTMLInputElement) => (field.value = '500'));
  await form.getByText('活动赠送').click();
  await form.getByRole('button', { name: '充值' }).click();
  await answer(phone, '是否确定充值550元到会员钱包');
  await payBy(phone, '现金');
  await answer(phone, '是否确定现金已收款');
  await expect(phone.top.getByText('充值成功')).toBeVisible();
  await expect(form.getByLabel('充值金额')).toHaveValue('');
  await expect(form.locator('.credited')).toHaveText('0.00');
  expect(phone.requests(procedure('VipPursesummit'))).toMatchObject([
    { amount_in: '500', charge_sum: '550', reward_sum: '50', detail_id: '75011', remark: '活动赠送', pay_type: 'CASH' },
  ]);

  await phone.back();
  await expect(wallet.locator('.figure')).toHaveText('550元');
  await expect(detail.locator('.vip-wallet')).toHaveText('550元');
  await header.getByText('明细').click();
  const records = await phone.page('html/vip/purse/waill_detail');
  await expect(records.locator('.list')).toHaveText('暂无数据');
  await records.getByText('充值记录').click();
  await expect(records.locator('.list')).not.toContainText('订单退款');
  await records.getByText('+550').click();
  await expect((await phone.page('html/vip/purse/top_up')).locator('.record')).toContainText(/¥500[^]*¥50[^]*现金[^]*活动赠送/);
});

test('the tier goes by the amount, and nothing is asked for without an amount and a reason', async ({ phone }) => {
  const form = await open(phone, 'free_charge', memberOf(phone).id);
  const [amount, button] = [form.getByLabel('充值金额'), form.getByRole('button', { name: '充值' })];
  for (const [typed, kept, credited] of [
    ['100', '100', '100.00'],
    ['100.01', '100.01', '110.01'],
    ['12.345', '12.34', '12.34'],
    ['30000', '30000', '30000.00'],
    ['-5', '0', '0.00'],
  ]) {
    await amount.fill(typed!);
    await expect(amount).toHaveValue(kept!);
    await expect(form.locator('.credited')).toHaveText(credited!);
  }
  for (const [fault, mend] of [
    ['充值金额必须大于0', () => amount.fill('80')],
    ['请选择充值理由', () => form.getByText('自定义').click()],
    ['请输入自定义充值理由', () => form.getByLabel('其他理由').fill('老顾客')],
  ] as const) {
    await button.click({ delay: 310 });
    await expect(phone.top.getByText(fault)).toBeVisible();
    await mend();
  }
  await button.click({ delay: 310 });
  await answer(phone, '是否确定充值80元到会员钱包');
  await payBy(phone, '银行卡');
  await answer(phone, '已收款');
  await expect.poll(() => phone.requests(written)).toMatchObject([{ change_amount: 80, reward_sum: 0, remark: '老顾客' }]);
});

test('a store without a scheme for free amounts says so and goes back', async ({ phone }) => {
  phone.backoffice.db.topUpSchemes[0]!.exceptStoreIds.push('101');
  await open(phone, 'free_charge', '70001');
  await answer(phone, '当前店铺尚未设置比例赠送方案', '返回');
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a scanned code and a QR code each credit once, and a refused code nothing', async ({ phone }) => {
  test.slow();
  const her = memberOf(phone);
  const plans = await open(phone, 'topup_plan', her.id);
  await expect(plans.locator('.row-title')).toHaveText(['新季充值礼', '周年庆限时充值']);
  let page = await buy(phone, plans);
  await expect(page.locator('.authpay')).toHaveAttribute('kind', '3');
  await showCode(phone, codes.refused);
  await answer(phone, '余额不足');
  expect(her.walletBalance).toBe(0);
  await page.getByText('重新扫码').click();
  await showCode(phone, codes.good);
  await expectBackAtPlans(phone);
  await expect.poll(() => her.walletBalance).toBe(550);
  expect(phone.requests(issued)).toEqual([]);

  page = await buy(phone, plans);
  await showQrCode(page);
  const customer = await phone.top.context().newPage();
  await customer.goto(new URL('/shop/pay/wallet', phone.top.url()).href);
  await customer.getByText('确认支付').click();
  await expect(customer.getByText('已支付 ¥500')).toBeVisible();
  await customer.close();
  await expectBackAtPlans(phone);
  await expect.poll(() => her.walletBalance).toBe(1100);
  expect(phone.requests(written)).toHaveLength(2);
});

for (const [how, leave] of [
  ['going back', (phone: TestPhone) => phone.back()],
  ['turning to the scanner', (_: TestPhone, page: Frame) => page.getByText('扫码收款').click()],
] as const) {
  test(`${how} first credits a QR code that was just paid, also a former one`, async ({ phone }) => {
    const her = memberOf(phone);
    const page = await buy(phone, await open(phone, 'topup_plan', her.id));
    await showQrCode(page);
    const picture = page.getByAltText('收款二维码');
    const former = (await picture.getAttribute('src'))!;
    await page.getByText('重新获取二维码').click();
    await expect(picture).not.toHaveAttribute('src', former);
    await expect.poll(() => phone.requests(checked).length).toBeGreaterThan(1);
    const { payments, topUps } = phone.backoffice.db;
    payments.find(({ id }) => id === topUps[0]!.id)!.state = 'paid';
    await leave(phone, page);
    await expect.poll(() => her.walletBalance, { timeout: 3000 }).toBe(550);
    await expectBackAtPlans(phone);
  });
}

test('an unpaid QR code is kept and credits nothing; one that cannot be checked is asked about', async ({ phone }) => {
  const page = await buy(phone, await open(phone, 'topup_plan', memberOf(phone).id));
  await showQrCode(page);
  await page.getByText('扫码收款').click();
  await expect(phone.top.locator('.scan-view')).toBeVisible();
  await showQrCode(page);
  expect(phone.requests(issued)).toHaveLength(1);
  phone.answer(checked, silence);
  await phone.back();
  await answer(phone, '无法查询二维码是否已付款', '继续等待');
  expect(await phone.windows()).toContain('vip_purse_pay_code');
  phone.answer(checked, real(checked));
  await phone.back();
  await expectBackAtPlans(phone);
  expect(phone.requests(written)).toEqual([]);
});

test('a scanned payment is waited for, and one without an answer is not called failed', async ({ phone }) => {
  const her = memberOf(phone);
  const page = await buy(phone, await open(phone, 'topup_plan', her.id));
  phone.answer(scanned, silence);
  await showCode(phone, codes.good);
  await answer(phone, /顾客可能已经付款.*核对/);

  let finish: (() => void) | undefined;
  phone.answer(scanned, (ask) => new Promise((resolve) => (finish = () => resolve(real(scanned)(ask)))));
  await page.getByText('扫码收款').click();
  await showCode(phone, codes.good);
  await expect.poll(() => finish).toBeDefined();
  await phone.back();
  await expect(phone.top.getByText('正在等待支付结果')).toBeVisible();
  finish!();
  await expect.poll(() => her.walletBalance).toBe(550);
});

test('a write that failed, or whose answer was lost, is tried again and credits once', async ({ phone }) => {
  const her = memberOf(phone);
  await buy(phone, await open(phone, 'topup_plan', her.id));
  const tries: Handler[] = [
    () => {
      throw new Refusal('系统繁忙');
    },
    (ask) => real(written)(ask) ?? silence(),
  ];
  phone.answer(written, (ask) => (tries.shift() ?? real(written))(ask));
  await showCode(phone, codes.good);
  for (const _ of [1, 2]) await answer(phone, /增加会员账号金额失败，支付单号：\d+/, '重试');
  await expect(phone.top.getByText('充值成功')).toBeVisible();
  expect(her.walletBalance).toBe(550);
});

test('purchases are red, and each opens with its goods', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { memberId } = db.walletRecords.find(({ type }) => type === '1')!;
  const own = db.walletRecords.filter((record) => record.memberId === memberId);
  expect(own.reduce((sum, { amount }) => sum + amount, 0)).toBe(db.members.find(({ id }) => id === memberId)!.walletBalance);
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
