/*
 * Drives the payment page on a simulated phone against a back office, and compares what the clerk
 * reads, which requests went out, and how bill and payment stand in the database. Typically a test
 * replaces a service's answer, opens the page, shows it a code and waits for its words. Order
 * matters: an answer set before the page opens already meets its first state query, one set
 * afterwards only what follows. Payments pushed straight into the database stand for money that
 * moves behind the page's back, and the counts of requests show whether it was charged, cancelled
 * or submitted once too often.
 */
import { pay, startPayment } from '../../../backoffice/cashier/bills/payments';
import type { BillLine } from '../../../backoffice/cashier/tables/selling';
import { Refusal } from '../../../backoffice/server/service';
import { asked, expect, reply, tapAgain, test } from '../../../tools/testing';
import { tapWhenFree } from '../checkout/fixture';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, goods, paymentCodes, payments } from '../fixture';
import { open as atSettlement, settle } from '../settlement/fixture';
import { expectUnpaid, leave, open, scan, scanButton, stored } from './fixture';

/** What the page is told when the app has ended since the payment was begun. */
const afterRestart = () => ({ timestamp: Date.now() });

test("while nobody can say whether the customer has paid before a restart, he isn't asked to pay", async ({ phone }) => {
  let isDown = true;
  // A gateway timeout says nothing about the money, whereas ORDERNOTEXIST is a verdict that there
  // is none. The handler reads isDown at each query, so flipping it changes the next answer
  // without opening the page again.
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal(isDown ? '支付网关超时' : 'ORDERNOTEXIST');
  });
  const { page } = await open(phone, 'WXPAY', afterRestart());
  await expect(page.getByText('正在确认付款结果')).toBeVisible();
  // A count of zero also holds on a page that hasn't rendered yet, so it proves something only
  // after the wait for the text above.
  await expect(page.getByRole('button', { name: '扫付款码' })).toHaveCount(0);
  isDown = false;
  await expect(page.getByRole('button', { name: '扫付款码' })).toBeVisible();
  expect(phone.requests(`${payments}CancelPay`)).toEqual([]);
});

test('a payment that comes from the settlement begins with the scan, however the server says that nothing is paid', async ({
  phone,
}) => {
  // The state query stays unanswered until answer() is called, so the button is tapped while the
  // page still knows nothing. The refusal is worded otherwise than ORDERNOTEXIST and must count as
  // unpaid all the same.
  const answer = phone.hold(`${payments}ExceptionRepay`, undefined, () => {
    throw new Refusal('交易不存在');
  });
  const { page, bill } = await open(phone);
  await scanButton(page).click();
  answer();
  await phone.showCode(paymentCodes.good);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect([bill.state, phone.requests(`${payments}CancelPay`)]).toEqual(['settled', []]);
});

test('no code is sent while the customer is still paying in another way', async ({ phone }) => {
  const answer = phone.hold(`${payments}ExceptionRepay`);
  const { page, bill } = await open(phone);
  const begun = { id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paying' as const };
  // The array holds this very object, so a later change to begun is a change to the stored
  // payment.
  phone.backoffice.db.payments.push(begun);
  await scanButton(page).click();
  answer();
  await expect(page.getByText('正在支付中')).toBeVisible();
  // From here on the state query fails, and the page last heard that the customer is paying. The
  // second of waiting after the code gives a wrong Pay request time to go out, which the check at
  // the end would catch.
  const recover = phone.refuse(`${payments}ExceptionRepay`, '系统繁忙');
  await phone.showCode(paymentCodes.good);
  await page.waitForTimeout(1000);
  // A plain assignment wouldn't compile, since "as const" gives state the type 'paying'.
  // Object.assign doesn't hold the new value against that type.
  Object.assign(begun, { state: 'paid' });
  recover();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(phone.requests(`${payments}Pay`)).toEqual([]);
});

test('a sale whose submission fails is submitted again, and made once', async ({ phone }) => {
  // One answer for each submission. The refusal waits for the clerk's tap, the bare 502 leaves the
  // outcome open, so that the page submits again by itself, and "already submitted" then counts as
  // the sale being made. A fourth submission would find the list empty and throw.
  const answers = [
    () => {
      throw new Refusal('库存服务繁忙');
    },
    () => new Response('', { status: 502 }),
    () => {
      throw new Refusal('单据已经提交，不能操作');
    },
  ];
  phone.answer(`${checkout}.MiraBillsSubmitCheckOut`, () => answers.shift()!());
  const { page } = await open(phone, 'CASH');
  await expect(page.getByText('库存服务繁忙')).toBeVisible();
  // While the sale is pending, the stored entry names the payment page. Once the sale is made, the
  // entry is an empty string, as the last check shows.
  expect(JSON.parse((await stored(phone))!)).toMatchObject({ content: 'html/shop/shop_paycode' });
  await page.getByRole('button', { name: '重新提交' }).click();
  await expect(page.getByText('正在重新提交单据')).toBeVisible();
  // Nobody knows whether the sale is made, so the clerk can't leave and make it again.
  await phone.back();
  await expect(phone.top.getByText('正在提交单据，请稍候')).toBeVisible();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(answers).toEqual([]);
  expect(await stored(phone)).toBe('');
});

/** Lets more time pass than the page waits for the answer to a code. */
const letTimePass = (phone: TestPhone) => phone.top.clock.fastForward(31_000);

test('a payment whose answer never comes is found, and its sale is made', async ({ phone }) => {
  // The executor of the promise runs at once, so the money is taken, but the promise never
  // resolves and the page gets no reply.
  phone.answer(`${payments}Pay`, (ask) => new Promise(() => pay(startPayment(ask), paymentCodes.good)));
  // The clock has to be in place before the page sets its timers. Otherwise fastForward wouldn't
  // reach the one that limits the wait for the answer.
  await phone.top.clock.install();
  const { page, bill } = await open(phone);
  await scan(phone, page);
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  // This constant hides the imported helper of the same name within the test. Five seconds later
  // the count must be unchanged: as long as the page waits for the Pay answer, it doesn't query
  // the state.
  const asked = phone.requests(`${payments}ExceptionRepay`).length;
  await page.waitForTimeout(5000);
  expect(phone.requests(`${payments}ExceptionRepay`)).toHaveLength(asked);
  await letTimePass(phone);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('a payment is cancelled only when the server says so, and one that was made meanwhile is a sale', async ({ phone }) => {
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal('ORDERPAYING');
  });
  const losses = ['request' as const];
  // The first shift yields 'request', so the first cancel is lost on its way. After that the list
  // is empty, shift yields undefined, and the second cancel gets through.
  phone.lose(`${payments}CancelPay`, () => losses.shift());
  const { page, bill } = await open(phone);
  await page.getByRole('button', { name: '取消支付' }).click();
  await expect(phone.top.getByText('服务器暂时没有响应')).toBeVisible();
  await expect(page.getByText('正在支付中')).toBeVisible();

  // The state query goes on saying ORDERPAYING although the payment is paid, so the page can learn
  // of the money only from the answer to its cancel.
  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paid' });
  await tapAgain(page.getByRole('button', { name: '取消支付' }));
  await reply(phone, '检查到此订单已支付成功', '继续结账');
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('who leaves takes the payment with him, unless the customer has paid', async ({ phone }) => {
  const { page, bill } = await open(phone);
  const { db } = phone.backoffice;
  await expectUnpaid(phone, page);
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal('ORDERPAYING');
  });
  await scan(phone, page, paymentCodes.slow);
  await expect(page.getByText('正在支付中')).toBeVisible();
  // The button comes once the pay request has ended.
  await expect(page.getByRole('button', { name: '取消支付' })).toBeVisible();
  // The payment is paid now while the state query still says ORDERPAYING. Leaving must therefore
  // end in a sale and not in a closed page.
  db.payments[0]!.state = 'paid';
  await leave(phone);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');

  // The counterpart without a scan: the windows close and the bill stays open. The one payment in
  // the database is that of the first half.
  const next = await open(phone);
  await leave(phone);
  await expect.poll(() => phone.windows()).toEqual([]);
  expect([next.bill.state, db.payments.length, await stored(phone)]).toEqual(['open', 1, '']);
});

test('an order whose money is collected once more is paid by the customer, not by word', async ({ phone }) => {
  const { db } = phone.backoffice;
  const order = db.bills.find((one) => one.state === 'settled' && one.payments[0]!.payType === 'WXPAY')!;
  // The bill is settled already, and this is a second payment on it. BILL_ID therefore carries the
  // payment's number and BILL_CODE the order's, while an ordinary sale has the bill's number in
  // both.
  const payment = { id: 'P1', billId: order.id, storeId: '101', payType: 'WXPAY', amount: 88, state: 'waiting' as const };
  db.payments.push(payment);
  const page = await phone.open('html/shop/shop_paycode', {
    title: '结算',
    params: { pay_type: 'WXPAY', payinfo: { BILL_ID: 'P1', BILL_CODE: order.id, PSUMS: 88 } },
  });
  await scan(phone, page, paymentCodes.refused);
  await expect(page.getByText('余额不足')).toBeVisible();
  await scan(phone, page);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(payment.state).toBe('paid');
  // The payment service is told the payment's number, the others the order's.
  expect(phone.requests(`${payments}Pay`)).toMatchObject([{ bill_id: 'P1' }, { bill_id: 'P1' }]);
  const [submitted] = phone.requests(`${checkout}.MiraBillsSubmitCheckOut`);
  expect(submitted).toMatchObject({ bill_id: order.id, pay: 88 });
  expect(submitted).not.toHaveProperty('bill_type');
  // Null, and not the empty string that a finished ordinary sale leaves behind.
  expect(await stored(phone)).toBeNull();
});

test('some stores close their day with each sale', async ({ phone }) => {
  let tries = 0;
  phone.answer('keloBrelService.cashierRecord.SaveCashierRecordService', () => {
    // Only the first call throws: tries is 0 when it is tested and 1 afterwards, so the retry goes
    // through.
    if (!tries++) throw new Refusal('日结未审核');
  });
  const { page, bill } = await open(phone, 'CASH', {}, 'jov');
  await asked(phone, '日结未审核');
  // The sale stands before the day is closed, so a refused closing doesn't reopen the bill.
  expect(bill.state).toBe('settled');
  await reply(phone, '日结未审核', '重试扎帐');
  await expect(page.getByText('收款成功')).toBeVisible();
});

test('no new code is taken until the former payment is known to be cancelled', async ({ phone }) => {
  // Both functions return 'request' at every call, so neither the payment nor a cancel ever
  // arrives, however often it is sent. The page can't tell this from a payment that got through,
  // and so must not offer a new scan.
  phone.lose(`${payments}Pay`, () => 'request');
  phone.lose(`${payments}CancelPay`, () => 'request');
  const { page, bill } = await open(phone);
  await scan(phone, page);
  await expect(page.getByText('还没能取消')).toBeVisible();
  await expect(scanButton(page)).toHaveCount(0);
  // The server carries out the request after all, although the page has given it up.
  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paid' });
  // Nobody taps anything after the payment appears, so the page has to go on asking by itself to
  // find it.
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(phone.requests(`${payments}Pay`)).toHaveLength(1);
});

test('a pay request that arrives after its cancel is waited for, not followed by another', async ({ phone }) => {
  phone.lose(`${payments}Pay`, () => 'request');
  const { page, bill } = await open(phone);
  await scan(phone, page);
  await expect(page.getByText('支付失败')).toBeVisible();
  const late = { id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paying' as const };
  phone.backoffice.db.payments.push(late);
  // The cancel got through, but the payment turned up after it. This second scan must find the
  // payment in progress and wait for it, which is why only one Pay request is counted at the end.
  await scan(phone, page);
  await expect(page.getByRole('button', { name: '取消支付' })).toBeVisible();
  Object.assign(late, { state: 'paid' });
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(phone.requests(`${payments}Pay`)).toHaveLength(1);
});

test('while the pay request is on its way nothing is cancelled and nobody leaves', async ({ phone }) => {
  // Does nothing until the Pay handler runs and puts the promise's resolve in its place. Called
  // before that, it would leave the payment hanging.
  let arrive = () => {};
  phone.answer(`${payments}Pay`, async (ask) => {
    await new Promise<void>((resolve) => (arrive = resolve));
    pay(startPayment(ask), paymentCodes.good);
  });
  const { page, bill } = await open(phone);
  await scan(phone, page);
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  await expect(page.getByRole('button', { name: '取消支付' })).toHaveCount(0);
  await page.getByText('链接收款').click();
  await phone.back();
  // The tap on the link and the back key can each bring this text. A locator that matches two
  // elements makes the check fail, so last() picks one.
  await expect(phone.top.getByText('正在处理付款，请稍候').last()).toBeVisible();
  arrive();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect([bill.state, phone.requests(`${payments}CancelPay`)]).toEqual(['settled', []]);
});

test('money that is taken is neither cancelled when the clerk leaves a refused bill, nor asked for again', async ({ phone }) => {
  const recover = phone.refuse(`${checkout}.MiraBillsSubmitCheckOut`, '库存服务繁忙');
  const { page, bill } = await open(phone);
  // Read while the page is still open, because its window is gone after leaving. The same params
  // open the same payment again below.
  const params = await page.evaluate(() => device.page.params);
  await scan(phone, page);
  await expect(page.getByText('库存服务繁忙')).toBeVisible();
  await leave(phone);
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(phone.requests(`${payments}CancelPay`)).toEqual([]);
  // The entry outlives the page, since the money is taken and the sale isn't made yet.
  expect(JSON.parse((await stored(phone))!)).toMatchObject({ bill_id: bill.id });

  recover();
  // Holding the query back keeps the page at its first question long enough to read the text. No
  // code is shown after that, so success can only come from the payment made before.
  const answer = phone.hold(`${payments}ExceptionRepay`);
  const again = await phone.open('html/shop/shop_paycode', { title: '付款', params });
  await expect(again.getByText('正在查询付款状态')).toBeVisible();
  answer();
  await expect(again.getByText('收款成功')).toBeVisible();
});

test('the clerk sees how much the customer gets back in all, though a part of it is cash', async ({ phone }) => {
  const paytypes = [
    { PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信支付', SUMS: -200 },
    { PAY_TYPE: 'CASH', PAY_TYPE_NAME: '现金', SUMS: -100 },
  ];
  const payinfo = { BILL_ID: '1', BILL_CODE: '1', PSUMS: -300, mobilePay: true, paytypes };
  // The page's own way of payment covers 200 of the refund and cash the other 100. The amount
  // shown is the whole PSUMS of -300, without its sign.
  const { page } = await open(phone, 'WXPAY', { bill_type: '3', payinfo });
  await expect(page.locator('.sum')).toHaveText('¥300');
});

test('a code that comes after the money takes none, and the clerk is told', async ({ phone }) => {
  const { page, bill } = await open(phone);
  await expectUnpaid(phone, page);
  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paid' });
  await scan(phone, page);
  await reply(phone, '刚才的付款码被拒绝：订单已支付');
  await expect(page.getByText('收款成功')).toBeVisible();
});

test('no customer pays for a bill that has changed since she was told of it', async ({ phone }) => {
  // The object in the third place is spread over the page's params: empty, it keeps the settlement
  // to go back to, and with a timestamp it makes the page one that is opened after a restart. The
  // message is the second and fourth text joined, such as "单据金额已变化，请返回重新结算".
  const cases: [change: (line: BillLine) => unknown, what: string, resumed: object, wayOn: string, button: string][] = [
    [(line) => (line.price += 10), '单据金额已变化', {}, '请返回重新结算', '返回结算'],
    // The other goods cost the same.
    [(line) => (line.skuId = goods(phone)[2]!.id), '单据的商品有变化', {}, '请返回重新结算', '返回结算'],
    // After a restart there is no settlement to go back to.
    [(line) => (line.price += 10), '单据金额已变化', { timestamp: Date.now() }, '请到“收银”重新结账', '返回'],
  ];
  for (const [change, what, resumed, wayOn, button] of cases) {
    const settlement = await atSettlement(phone);
    const payment = await settle(phone, settlement.page);
    const params = await payment.evaluate(() => device.page.params);
    const page = await phone.open('html/shop/shop_paycode', { title: '付款', params: { ...params, ...resumed } });
    // The page has to be ready before the line changes. Otherwise it might read the changed bill
    // first and have nothing to compare.
    await expect(scanButton(page)).toBeVisible();
    change(settlement.bill.lines[0]!);
    // Counted before the tap, so that exactly one more request shows that the tap itself made the
    // page calculate the bill anew.
    const asked = phone.requests(`${checkout}.CheckOutCaclPayAmount`).length;
    await scanButton(page).click();
    await expect.poll(() => phone.requests(`${checkout}.CheckOutCaclPayAmount`).length).toBe(asked + 1);
    await page.waitForTimeout(1000);
    await phone.showCode(paymentCodes.good);
    await expect(page.getByText(`${what}，${wayOn}`)).toBeVisible();
    expect(phone.requests(`${payments}Pay`)).toEqual([]);
    // Without exact, the name "返回" would also match a button called "返回结算".
    await page.getByRole('button', { name: button, exact: true }).click();
    await expect.poll(() => phone.windows()).not.toContain('test');
  }
});

test('who finds her bill submitted already is asked to check whose money it was, also after a refusal', async ({ phone }) => {
  for (const wasRefused of [false, true]) {
    // In both rounds the last answer is "already submitted", and no submission before it was left
    // without an answer. So this page can't have made the sale itself, unlike after the 502 in the
    // test of the resubmission, and the clerk is asked.
    const refusals = [...(wasRefused ? ['库存服务繁忙'] : []), '单据已经提交，不能操作'];
    // No code is scanned here. The state query no longer refuses, the page takes that for money
    // received, and goes straight on to the submission.
    phone.answer(`${payments}ExceptionRepay`, () => undefined);
    phone.answer(`${checkout}.MiraBillsSubmitCheckOut`, () => {
      throw new Refusal(refusals.shift()!);
    });
    const { page } = await open(phone);
    if (wasRefused) await page.getByRole('button', { name: '重新提交' }).click();
    await reply(phone, '这张单据已经提交过');
    await expect(page.getByText('收款成功')).toBeVisible();
  }
});

test('of two clerks at the payment of one bill the second takes no money', async ({ phone, colleague }) => {
  const { page, bill } = await open(phone);
  const params = { bill_id: bill.id, department_id: '101', bill_type: '18', pay_type: 'WXPAY' };
  const payinfo = { BILL_ID: bill.id, BILL_CODE: bill.id, PSUMS: bill.payments[0]!.amount, mobilePay: true };
  const other = await colleague.open('html/shop/shop_paycode', { user: 'manager', params: { ...params, payinfo } });
  await scan(phone, page, paymentCodes.slow);
  await expect(page.getByText('正在支付中')).toBeVisible();
  // The first Pay request has to be out before the colleague scans, or it would be open which of
  // the two comes first.
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  await scan(colleague, other);
  await reply(colleague, '刚才的付款码被拒绝：林静怡正在收银');
  await expect(page.getByText('收款成功')).toBeVisible({ timeout: 15_000 });
  expect(phone.backoffice.db.payments).toHaveLength(1);
});

test('a clerk who has lost the bill to a colleague can leave its payment, and takes nothing away', async ({ phone }) => {
  const { page, bill } = await open(phone);
  const { db } = phone.backoffice;
  await expect(scanButton(page)).toBeVisible();
  Object.assign(bill, { locked: true, lockedBy: db.users.find(({ name }) => name === '沈佳慧')!.id, lockedAt: Date.now() });
  const link = { openedAt: Date.now() };
  // The payment has an open link through which the customer may still pay. Leaving must keep both
  // the waiting state and the link, because they now belong to the colleague's work.
  db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'waiting', link });
  await scan(phone, page);
  await expect(page.getByText('沈佳慧正在收银')).toBeVisible();
  await page.getByRole('button', { name: '换收款方式' }).click();
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(db.payments).toMatchObject([{ state: 'waiting', link }]);
});

test("a refusal's reason is shown whatever the state query says", async ({ phone }) => {
  const { page } = await open(phone);
  // The button shows that the opening query has had its ordinary answer. Only then is the query
  // changed, so the new text meets what follows the refused code.
  await expect(scanButton(page)).toBeVisible();
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal('交易已关闭');
  });
  await scan(phone, page, paymentCodes.refused);
  await expect(page.getByText('余额不足')).toBeVisible();
  await expect(scanButton(page)).toBeVisible();
  expect(phone.requests(`${payments}CancelPay`)).toHaveLength(1);
});

test('a reply that says nothing brings no money, a plain yes does', async ({ phone }) => {
  const { page } = await open(phone);
  // Each of these replies must end in one cancel, so after the reply at index 0 there is one and
  // after index 5 there are six. The name reply hides the imported helper inside the loop.
  for (const [at, reply] of ['null', 'false', '{}', '[]', '{"data":null}', '{"status":"error","code":9}'].entries()) {
    phone.answer(`${payments}Pay`, () => new Response(reply));
    await scan(phone, page);
    await expect.poll(() => phone.requests(`${payments}CancelPay`).length).toBe(at + 1);
    await expect(page.getByText('支付失败')).toBeVisible();
  }
  expect(phone.requests(`${checkout}.MiraBillsSubmitCheckOut`)).toEqual([]);

  phone.answer(`${payments}Pay`, () => new Response('true'));
  await scan(phone, page);
  await expect.poll(() => phone.requests(`${checkout}.MiraBillsSubmitCheckOut`).length).toBe(1);
});

/** Lets a service answer as a busy server does: one text after the other, and then the last one for ever. */
function speak(phone: TestPhone, service: string): void {
  const words = ['[]', '{"msg":"系统繁忙"}'];
  // The last text is never shifted out: the first call gets "[]", the second the message, and so
  // does any later one. The list is made anew by each call of speak.
  phone.answer(service, () => new Response(words.length > 1 ? words.shift() : words[0]));
}

test('words without a verdict neither pay nor cancel', async ({ phone }) => {
  speak(phone, `${payments}ExceptionRepay`);
  const { page, bill } = await open(phone, 'WXPAY', afterRestart());
  await expect(page.getByText('正在确认付款结果')).toBeVisible();
  // More than two queries means that both texts have been heard, the second at least twice,
  // without a verdict being read into them.
  await expect.poll(() => phone.requests(`${payments}ExceptionRepay`).length).toBeGreaterThan(2);
  speak(phone, `${payments}CancelPay`);
  // The toasts follow the order of the texts: "[]" is reported as no answer, and the message is
  // shown in its own words.
  for (const shown of ['没有收到答复', '系统繁忙']) {
    await tapWhenFree(page, page.getByRole('button', { name: '取消支付' }));
    await phone.expectToast(shown);
    await expect(scanButton(page)).toHaveCount(0);
  }
  expect([bill.state, phone.requests(`${checkout}.MiraBillsSubmitCheckOut`)]).toEqual(['open', []]);
});

test('a sale is made once the server has said so, not by words', async ({ phone }) => {
  speak(phone, `${checkout}.MiraBillsSubmitCheckOut`);
  const { page, bill } = await open(phone, 'CASH');
  await expect.poll(() => phone.requests(`${checkout}.MiraBillsSubmitCheckOut`).length).toBe(2);
  await expect(page.getByText('正在重新提交单据')).toBeVisible();
  expect(bill.state).toBe('open');
  // Takes the place of the spoken answers and loses nothing, so the page's next attempt reaches
  // the real service and settles the bill.
  phone.lose(`${checkout}.MiraBillsSubmitCheckOut`, () => undefined);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('a code whose answer never comes, and that nobody pays, is given up and withdrawn', async ({ phone }) => {
  // Unlike the test where the payment is found, no money moves here, so the query after the wait
  // can only find the payment unpaid.
  phone.answer(`${payments}Pay`, () => new Promise(() => {}));
  await phone.top.clock.install();
  const { page } = await open(phone);
  await scan(phone, page);
  await expect(page.getByText('正在支付中')).toBeVisible();
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  await letTimePass(phone);
  await expect(page.getByText('一直没有收到付款结果')).toBeVisible();
  await expect(scanButton(page)).toBeVisible();
  expect(phone.requests(`${payments}CancelPay`)).toHaveLength(1);
});

test('a customer who thinks long, and then does not pay, is told why', async ({ phone }) => {
  // Read at each state query. The customer is still thinking as long as it says ORDERPAYING.
  let standing = 'ORDERPAYING';
  const refuse = phone.hold(`${payments}Pay`, undefined, () => {
    throw new Refusal('顾客取消了付款');
  });
  await phone.top.clock.install();
  const { page } = await open(phone);
  await expectUnpaid(phone, page);
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal(standing);
  });
  await scan(phone, page);
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  await letTimePass(phone);
  await expect(page.getByRole('button', { name: '取消支付' })).toBeVisible();
  refuse();
  // The refusal arrives while the query still says that the customer is paying. The page must keep
  // its reason until the query agrees, and then show that reason.
  await page.waitForTimeout(1000);
  standing = 'ORDERNOTEXIST';
  await expect(page.getByText('顾客取消了付款')).toBeVisible();
  await expect(scanButton(page)).toBeVisible();
});

test('a code whose answer never comes leaves a way out, also while nobody can say how the payment stands', async ({ phone }) => {
  phone.answer(`${payments}Pay`, () => new Promise(() => {}));
  await phone.top.clock.install();
  const { page } = await open(phone);
  phone.refuse(`${payments}ExceptionRepay`, '支付网关超时');
  await scan(phone, page);
  await expect.poll(() => phone.requests(`${payments}Pay`).length).toBe(1);
  await letTimePass(phone);
  await expect(page.getByText('正在确认付款结果')).toBeVisible();
  // As long as the state is unknown, the page doesn't cancel by itself. It takes the clerk's tap
  // to do so.
  expect(phone.requests(`${payments}CancelPay`)).toEqual([]);
  await tapWhenFree(page, page.getByRole('button', { name: '取消支付' }));
  await expect(scanButton(page)).toBeVisible();
});

test('a phone without room for the payment sells all the same', async ({ phone }) => {
  await open(phone);
  await phone.top.evaluate(() => {
    const { setItem } = Storage.prototype;
    // A function and not an arrow, since setItem needs the storage as its "this". Keys without
    // "_pay_info_" are still written, so only the note of the payment fails.
    Storage.prototype.setItem = function (key, value) {
      if (key.includes('_pay_info_')) throw new DOMException('', 'QuotaExceededError');
      setItem.call(this, key, value);
    };
  });
  const { page } = await open(phone);
  await scan(phone, page);
  await expect(page.getByText('收款成功')).toBeVisible();
});

test("edition ruvo shows the code of the sale's invoice, but not after a presale", async ({ phone }) => {
  const receipt = 'Dorv_Payment.dll/Dorv_Payment/Q71_Wosai__Receipt';
  const losses = ['request' as const];
  phone.lose(`${receipt}Oder`, () => losses.shift());
  const { page, bill } = await open(phone, 'CASH', {}, 'ruvo');
  await expect(phone.top.getByText('同步电子发票订单信息失败【')).toBeVisible();
  await page.getByRole('button', { name: '重新获取电子发票' }).click();
  // An image that didn't load has a natural width of 0, so this proves more than the presence of
  // the element.
  await expect(page.getByAltText('电子发票二维码')).toHaveJSProperty('naturalWidth', 300);

  const presale = await open(phone, 'CASH', {}, 'ruvo', 'presale');
  await expect(presale.page.getByText('收款成功')).toBeVisible();
  // One request was lost and one repeated for the sale. The presale must add none.
  expect(phone.requests(`${receipt}Oder`)).toHaveLength(2);
  expect(phone.requests(`${receipt}QrUrl`)).toEqual([{ bill_id: bill.id }]);
});
