/*
 * Plays a member's payments with points and wallet against the test's backoffice, from the pop-ups
 * at the settlement to the submitted bill. The helpers return live records, so a test can change
 * balances or rules under an open page and read afterwards what was really taken. Many tests lose
 * a request or its answer on purpose: a lost request never took effect, while a lost answer leaves
 * something booked that the app doesn't know of. In both cases the amount must end up on the bill
 * once. Points and wallet money are reserved on the bill first and leave the member's account when
 * the bill is submitted.
 */
import type { Frame } from '@playwright/test';
import { pointsRecord } from '../../../backoffice/promotions/points';
import { findService, Refusal } from '../../../backoffice/server/service';
import { expect, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { openCheckout, tapWhenFree } from '../checkout/fixture';
import { checkout, members, openBill } from '../fixture';
import { scan } from '../payment/fixture';
import { chosen, enter, open, settle, tapTo } from './fixture';

/**
 * Changes the backoffice's first member in place and returns that same record. Leaving out the
 * balance empties the wallet.
 */
const memberWith = (phone: TestPhone, points: number, walletBalance = 0) =>
  Object.assign(members(phone)[0], { points, walletBalance });
/**
 * The store's rule itself and not a copy, so assigning to it changes what the backoffice applies
 * from then on.
 */
const rule = ({ backoffice: { db } }: TestPhone) => db.cashOutRules.find(({ storeId }) => storeId === '101')!;
const entry = (page: Frame, name: string) => page.locator('.entries .row', { hasText: name });
const confirm = (popUp: Frame) => popUp.getByRole('button', { name: '确定' });

const openWallet = (phone: TestPhone, page: Frame, folder = 'shop') =>
  tapTo(phone, entry(page, '会员钱包'), `html/${folder}/vip_purse_pay`);

/**
 * The pop-up offers two kinds of exchange: by ratio, where an amount is typed, and by plan, where
 * one of several fixed choices is taken.
 */
async function openPoints(phone: TestPhone, page: Frame, kind = '按比例') {
  const popUp = await tapTo(phone, entry(page, '积分抵现'), 'html/shop/vip_score_exchange');
  await popUp.getByText(kind).click();
  return popUp;
}

test('a member pays with points, with her wallet and in cash, and has less of both afterwards', async ({ phone }) => {
  // With this value the wallet asks for a code sent by SMS. The tests below show '2', which asks
  // for the code on the card, and no setting, which asks for none.
  phone.setParameter('5157', '1');
  const member = memberWith(phone, 5000, 300);
  const { page, bill } = await open(phone, { memberId: member.id });

  const points = await openPoints(phone, page);
  await expect(confirm(points)).toHaveClass(/disabled/);
  await points.getByLabel('抵现金额').fill('1.1');
  // By ratio, 100 points are worth 1 yuan, so 1.1 yuan takes 110 points.
  await expect(points.getByLabel('使用积分')).toHaveValue('110');
  const sms = await tapTo(phone, confirm(points), 'html/shop/vip_score_exchange_sms');
  await expect(sms.getByRole('button', { name: /等待\(\d+\)/ })).toBeDisabled();
  await sms.locator('#code').fill('9999');
  await confirm(sms).click();
  // A wrong code empties the field, and no points have been booked so far.
  await expect(sms.locator('#code')).toHaveValue('');
  expect(phone.requests('B6W8')).toEqual([]);
  // Unlike after the wrong code, no tap on the button follows here.
  await typeIn(sms.locator('#code'), '1234');
  await expect(entry(page, '积分抵现')).toContainText('-¥1.1');
  expect(phone.requests('B6W8')).toEqual([{ bill_id: bill.id, depot_id: '101', sums: '1.1', userscore: '110' }]);

  const wallet = await openWallet(phone, page);
  // Proposes the whole balance, since the bill still has 1000 − 1.1 = 998.9 yuan to cover.
  await expect(wallet.getByLabel('使用金额')).toHaveValue('300');
  await wallet.getByLabel('使用金额').fill('200.05');
  // Sending one more code does no harm, so the clerk isn't asked before.
  phone.lose('miraBillsVipService.vip.archives.GetVIPMobileCheckSMSCodeService', 'answer');
  await wallet.getByRole('button', { name: '获取' }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapWhenFree(wallet, wallet.getByRole('button', { name: '获取' }));
  // The countdown starts at 60. The pattern accepts 50 to 60, so a slow run doesn't fail.
  await expect(wallet.getByRole('button', { name: /^(60|5\d)s$/ })).toBeDisabled();
  await expect(confirm(wallet)).toBeDisabled();
  await wallet.locator('#code').fill('1234');
  await confirm(wallet).click();
  await expect(entry(page, '会员钱包')).toContainText('-¥200.05');
  expect(phone.requests(`${checkout}.CheckOutSavePayType`)).toEqual([
    { bill_id: bill.id, pay_type: 'VIPPURSE', sums: 200.05, terminal_type: 1, department_id: '101', identifyCode: '1234' },
  ]);

  // 1000 − 1.1 − 200.05 = 798.85, so cash covers the rest and no other tile stays marked.
  await enter(phone, page, '现金', '798.85');
  await expect(chosen(page)).toHaveText([/现金.*798.85/]);
  // Booking on the bill has taken nothing from the member yet. That happens with the submission.
  expect(member).toMatchObject({ points: 5000, walletBalance: 300 });
  await expect((await settle(phone, page)).getByText('收款成功')).toBeVisible();
  // The sale of 1000 yuan earns 1000 points, even though part of it was paid with points: 5000 −
  // 110 + 1000 = 5890.
  expect(member).toMatchObject({ points: 5000 - 110 + 1000, walletBalance: 99.95 });
  expect(pointsRecord(phone.backoffice.db, member.id)[0]).toMatchObject({ billId: bill.id, points: -110 });
  expect(phone.backoffice.db.walletRecords.at(-1)).toMatchObject({ billId: bill.id, amount: -200.05 });

  const next = await openCheckout(phone, Object.assign(openBill(phone, 1), { memberId: member.id }));
  await expect(next.locator('.vip')).toContainText(/积分：5,890\s*钱包余额：¥99.95/);
});

test("the store's rules say how many points may be cashed out", async ({ phone }) => {
  // The limit is the smaller of the percentage of the price and the worth of the points. Row one:
  // 10% of 123.45 is 12.345, and the multiple of 5 brings it down to 10. Row three: 5050 points
  // are worth 50.5, less than 20% of 500, and count as 50. Row four: both limits are 10.5, which
  // stays uncut. Row five: 50.5 comes down to 50 by the multiple of 5.
  const cases: [price: number, held: number, percent: number, leastPoints: number, multiple: number, most: number][] = [
    [123.45, 5050, 10, 100, 5, 10],
    [500, 12345, 20, 100, 0, 100],
    [500, 5050, 20, 100, 0, 50],
    [105, 1050, 10, 100, 0, 10.5],
    [500, 5050, 20, 0, 5, 50],
  ];
  for (const [price, held, percent, leastPoints, multiple, most] of cases) {
    // Set before the page is opened, so that the pop-up works with the rule of this case.
    Object.assign(rule(phone), { percent, leastPoints, multiple });
    const { page } = await open(phone, { memberId: memberWith(phone, held).id }, { price });
    const points = await openPoints(phone, page);
    await expect(points.getByLabel('抵现金额')).toHaveAttribute('placeholder', `最多${most}`);
    await points.getByLabel('抵现金额').fill(String(most));
    await expect(confirm(points)).not.toHaveClass(/disabled/);
    await points.getByLabel('抵现金额').fill(String(most + 5));
    await confirm(points).click();
    // Needs the exact text, as the message for 10 is also the beginning of the one for 100. The
    // last match is taken because a message of an earlier case may still be there.
    await expect(phone.top.getByText(`抵现金额不能大于${most}`, { exact: true }).last()).toBeVisible();
  }
  // An amount above the limit is stopped on the phone, before the server is asked whether a code
  // is needed.
  expect(phone.requests('BC85')).toEqual([]);
});

test('points are spent only when the need for a code is known, and the code was given', async ({ phone }) => {
  const losses = ['request' as const];
  // Loses the first question only: once the list is empty, shift() returns undefined and nothing
  // more is lost.
  phone.lose('BC85', () => losses.shift());
  const { page } = await open(phone, { memberId: memberWith(phone, 2500).id });
  const points = await openPoints(phone, page, '按方案');
  await points.getByText('2,000积分抵25元').click();
  await confirm(points).click();
  await expect(phone.top.getByText('服务器暂时没有响应')).toBeVisible();
  await tapWhenFree(points, confirm(points));
  const sms = await phone.page('html/shop/vip_score_exchange_sms');
  await expect(sms.getByText('使用2,000积分抵现25元')).toBeVisible();
  await phone.back();
  // Going back from the code closes the points pop-up too, and without the code nothing may be
  // booked.
  await expect.poll(() => points.isDetached()).toBe(true);
  expect(phone.requests('B6W7')).toEqual([]);

  // The exchange is made, but its answer is lost. The second try makes no other exchange.
  rule(phone).needsCode = false;
  // The server books the points, but the app can't tell.
  phone.lose('B6W7', 'answer');
  const again = await openPoints(phone, page, '按方案');
  await expect(again.locator('.choice.checked')).toContainText('500积分');
  await confirm(again).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapWhenFree(again, confirm(again));
  await expect.poll(() => again.isDetached()).toBe(true);
  // 5 yuan for 500 points. A second exchange would have made it 10.
  await expect(entry(page, '积分抵现')).toContainText('-¥5');
});

test('points that are booked only after the clerk has read of no answer are on the bill when she gives up', async ({ phone }) => {
  rule(phone).needsCode = false;
  let book: () => unknown;
  // Answers with a failure at once and keeps the real booking in `book`, so the test decides when
  // it takes effect.
  phone.answer('B6W7', (ask) => {
    book = () => findService('B6W7')!.handler(ask);
    return new Response('', { status: 502 });
  });
  const { page } = await open(phone, { memberId: memberWith(phone, 2500).id });
  const points = await openPoints(phone, page, '按方案');
  await expect(points.locator('.choice.checked')).toContainText('500积分');
  await confirm(points).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  // Waits until the page is at rest. Booking earlier could let the page find the points by its own
  // check, and the test would not reach the case it is about.
  await expect(page.getByRole('status')).toBeHidden();
  await book!();
  // Leaving the pop-up has to make the page read the bill again, as it was told of no success.
  await phone.back();
  await expect(entry(page, '积分抵现')).toContainText('-¥5');
});

test('the wallet of a presale gives no more than it holds, and nothing until its check is known', async ({ phone }) => {
  const member = memberWith(phone, 5000, 79.6);
  const { page, bill } = await open(phone, { memberId: member.id }, { folder: 'presale', rounding: ['0', '0'] });
  await expect(page.locator('.entries .row')).toHaveText([/会员钱包/]);
  let isDown = true;
  // Fails for as long as `isDown` holds. Until the parameter is read, the pop-up can't know which
  // check the wallet needs, so confirming stays disabled.
  phone.lose('miraBillsService.archives.QuerySysParameterService', () => (isDown ? 'request' : undefined));
  const wallet = await openWallet(phone, page, 'presale');
  await expect(wallet.getByText('获取参数配置【5157】失败')).toBeVisible();
  await expect(confirm(wallet)).toBeDisabled();
  isDown = false;
  await wallet.getByRole('button', { name: '重试' }).click();
  await expect(confirm(wallet)).toBeEnabled();
  // Too little and too much both turn into the most that the wallet can give. The store takes
  // whole yuan, so 79.6 becomes 79. Rounding to 80 would ask for more than the balance.
  for (const typed of ['-5', '1001']) {
    await wallet.getByLabel('使用金额').fill(typed);
    await expect(wallet.getByLabel('使用金额')).toHaveValue('79');
  }
  await confirm(wallet).click();
  // The main pay type takes what the wallet leaves: 1000 − 79 = 921.
  await expect(chosen(page)).toHaveText([/微信支付.*921/]);
  expect(phone.requests(`${checkout}.PresaleSavePayType`)).toEqual([
    { bill_id: bill.id, pay_type: 'VIPPURSE', sums: 79, terminal_type: 1, department_id: '101' },
  ]);

  // The bill has another member now, who has not agreed to anything.
  bill.memberId = members(phone)[1].id;
  // The pop-up must be gone before the page is pulled, or the pull could meet a page that is still
  // covered.
  await expect.poll(() => wallet.isDetached()).toBe(true);
  await phone.pull();
  // The 79 yuan of the former member are off the bill, so the main pay type has the full 1000
  // again.
  await expect(chosen(page)).toHaveText([/微信支付.*1,000/]);
});

test('a presale is paid from the wallet, with the code on the card, and by phone', async ({ phone }) => {
  phone.setParameter('5157', '2');
  const member = memberWith(phone, 0, 300);
  const { page, bill } = await open(phone, { memberId: member.id }, { folder: 'presale' });
  const losses = ['answer' as const];
  // Only the first answer is lost, so the wallet amount is on the bill when the clerk confirms a
  // second time.
  phone.lose(`${checkout}.PresaleSavePayType`, () => losses.shift());
  const wallet = await openWallet(phone, page, 'presale');
  await wallet.getByRole('button', { name: '扫码' }).click();
  await expect(confirm(wallet)).toBeDisabled();
  await phone.showCode(member.cardNo.slice(-6));
  await confirm(wallet).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapWhenFree(wallet, confirm(wallet));
  // 1000 − 300 = 700. Had the repeated request counted twice, 400 would be left.
  await expect(chosen(page)).toHaveText([/微信支付.*700/]);
  await expect(page.locator('.deductions .fact')).toHaveText(['应收1000', '会员钱包300']);
  await expect.poll(() => wallet.isDetached()).toBe(true);
  // Shows that the loss really took place. Otherwise the test could pass without having tried the
  // repetition.
  expect(losses).toEqual([]);

  const payment = await settle(phone, page, 'presale');
  await scan(phone, payment);
  await expect(payment.getByText('收款成功')).toBeVisible();
  // The wallet's 300 and the 700 paid by phone make up the 1000, and the phone is charged for its
  // own part alone.
  expect([bill.state, member.walletBalance, phone.backoffice.db.payments.at(-1)!.amount]).toEqual(['settled', 0, 700]);
});

test('points are not booked behind the back of a clerk who has given up', async ({ phone }) => {
  // Replaced by the resolver once the question has arrived. Calling it lets the held answer go.
  let answer = () => {};
  phone.answer('BC85', async () => {
    await new Promise<void>((resolve) => (answer = resolve));
    throw new Refusal('');
  });
  const { page } = await open(phone, { memberId: memberWith(phone, 2500).id });
  const points = await openPoints(phone, page, '按方案');
  await expect(points.locator('.choice.checked')).toBeVisible();
  // The pop-up is kept from closing after it has faded, until the answer has come.
  await points.evaluate(() => void (device.windows.closeFrame = () => {}));
  await confirm(points).click();
  // The question must be on its way before the clerk leaves, or there would be no late answer to
  // test.
  await expect.poll(() => phone.requests('BC85').length).toBe(1);
  await phone.back();
  await expect(points.locator('body')).toHaveClass(/leaving/);
  answer();
  // By now the late answer has been dealt with, so a booking that followed from it would show in
  // the requests.
  await expect(points.getByRole('status')).toBeHidden();
  expect(phone.requests('B6W7')).toEqual([]);
});

// For the app both losses look alike, but with 'answer' the server has already settled the bill
// when the submission is repeated.
for (const loss of ['request', 'answer'] as const) {
  test(`an app that ends while each ${loss} of the submission is lost takes points, wallet and money once`, async ({ phone }) => {
    // Starting the app again and waiting for its own retry takes longer than a usual test.
    test.setTimeout(90_000);
    const { db } = phone.backoffice;
    const member = memberWith(phone, 5000, 300);
    // 2000 points for 20 yuan and 200 from the wallet leave 780 to be paid by phone.
    const payments = [
      { payType: 'SCORE', amount: 20 },
      { payType: 'VIPPURSE', amount: 200 },
    ];
    const { page, bill } = await open(phone, { memberId: member.id, cashedPoints: 2000, payments });
    let isDown = true;
    phone.lose(`${checkout}.MiraBillsSubmitCheckOut`, () => (isDown ? loss : undefined));
    const payment = await settle(phone, page);
    await scan(phone, payment);
    await expect(payment.getByText('正在重新提交单据')).toBeVisible();

    // The network is back as soon as the app has ended.
    phone.top.once('domcontentloaded', () => void (isDown = false));
    // The restarted app has to find the unfinished payment and take it up without a tap.
    await phone.start();
    await expect.poll(() => phone.windows(), { timeout: 15_000 }).toContain('paycode');
    await expect((await phone.page('html/shop/shop_paycode')).getByText('收款成功')).toBeVisible({ timeout: 15_000 });
    // It was the clerk's own sale, so she has nothing to check.
    await phone.top.waitForTimeout(1000);
    expect(phone.top.frames().filter((frame) => frame.url().includes('html/UI/transparent_pop'))).toEqual([]);
    // 5000 − 2000 + 1000 = 4000 points and 300 − 200 = 100 yuan. A second submission that counted
    // would take more.
    expect([bill.state, member.points, member.walletBalance]).toEqual(['settled', 5000 - 2000 + 1000, 100]);
    expect(db.payments.filter(({ billId }) => billId === bill.id)).toMatchObject([{ amount: 780, state: 'paid' }]);
  });
}

test("a refund into the member's wallet has one sign, wherever it stands", async ({ phone }) => {
  // Refunds come from the server as negative amounts, the wallet's part like the rest.
  phone.answer(`${checkout}.CheckOutCaclPayType`, () => [
    { PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信支付', SUMS: -900 },
    { PAY_TYPE: 'VIPPURSE', PAY_TYPE_NAME: '会员钱包', SUMS: -100 },
  ]);
  const { page } = await open(phone, { type: 3, memberId: memberWith(phone, 0, 300).id });
  // The pattern wants the currency sign right after the name, so '-¥100' would not match.
  await expect(entry(page, '会员钱包')).toHaveText(/会员钱包\s*¥100/);
  await expect(page.locator('.deductions')).toHaveText(/会员钱包\s*¥100/);
});

test('a wallet that was emptied elsewhere meanwhile goes off the bill', async ({ phone }) => {
  const member = memberWith(phone, 0, 300);
  const { page } = await open(phone, { memberId: member.id, payments: [{ payType: 'VIPPURSE', amount: 200 }] });
  await expect(chosen(page)).toHaveText([/微信支付.*800/]);
  // The page has already read the bill with 200 from the wallet, so the shortage shows at the
  // submission.
  member.walletBalance = 0;
  const payment = await settle(phone, page);
  await scan(phone, payment);
  await expect(payment.getByText('会员钱包余额不足')).toBeVisible();
  await payment.getByRole('button', { name: '换收款方式' }).click();
  // Back at the settlement the wallet's 200 are gone, and the main pay type rises from 800 to the
  // whole 1000.
  await expect(chosen(page)).toHaveText([/微信支付.*1,000/]);
});
