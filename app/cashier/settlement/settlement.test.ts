/*
 * Plays the settlement of a bill from the choice of pay types to the submitted payment, and checks
 * the tiles, the figures and what the backoffice has stored. One group of tests follows how an
 * amount moves between the main pay type and the others. Another changes the bill, the stock or
 * the server's replies after the page has opened, and expects the clerk to be told before a
 * payment page appears. The last ones cover rounding and failed reads. Where a test changes data
 * under an open page, it first waits for the page to show the old state, or the change would go
 * unnoticed.
 */
import { Refusal } from '../../../backoffice/server/service';
import { expect, reply, tapAgain, test } from '../../../tools/testing';
import { tapWhenFree } from '../checkout/fixture';
import { checkout, goods, members, payments } from '../fixture';
import { scan } from '../payment/fixture';
import { chosen, enter, open, settle, way } from './fixture';

test('what one pay type takes the main one gives up, and only one is ever scanned', async ({ phone }) => {
  const { page, bill } = await open(phone);
  await expect(chosen(page)).toHaveText(/微信支付.*1,000/);
  await expect(page.locator('.sums .fact')).toHaveText([
    '吊牌金额1250',
    '数量1',
    '优惠-¥250',
    '应收¥1,000',
    '应付¥1,000',
    '实收1000',
    '找零0',
  ]);
  // 1000 of the tag price of 1250 is 0.8.
  await expect(page.locator('.goods .card-foot')).toContainText('折扣 0.8');
  // The dialog proposes all 1000, since the main pay type gives up whatever another one takes.
  // What remains for it is 1000 − 300.5 = 699.5.
  expect(await enter(phone, page, '银行卡', '300.5')).toBe('1000');
  await expect(chosen(page)).toHaveText([/微信支付.*699.5/, /银行卡.*300.5/]);

  // A scanned pay type takes over the amount of the other one without a dialog. The bank card,
  // typed by hand, keeps its 300.5.
  await way(page, '支付宝').click();
  await expect(chosen(page)).toHaveText([/支付宝.*699.5/, /银行卡.*300.5/]);
  expect(bill.payments).toEqual([
    { payType: 'BANKCARD', amount: 300.5 },
    { payType: 'ALIPAY', amount: 699.5 },
  ]);

  phone.answer(`${checkout}.CheckOutSavePayType`, () => {
    throw new Refusal('收款方式已停用');
  });
  // After the refusal the tiles must still show what the bill holds, not the choice that failed.
  await way(page, '微信支付').click();
  await expect(phone.top.getByText('收款方式已停用')).toBeVisible();
  await expect(chosen(page)).toHaveText([/支付宝.*699.5/, /银行卡.*300.5/]);
});

test('where no pay type is the main one cash is, and a scanned one takes the place of the other', async ({ phone }) => {
  // Takes the default away from every pay type, so that none comes from the server as the main
  // one.
  for (const type of phone.backoffice.db.payTypes) type.defaultFor = [];
  const { page } = await open(phone);
  expect(await enter(phone, page, '微信支付', '600')).toBe('1000');
  await expect(chosen(page)).toHaveText([/微信支付.*600/, /现金.*400/]);
  // Proposes 1000 and not 400, because the 600 of the other scanned type would be freed as well.
  // Without an amount the dialog is cancelled.
  expect(await enter(phone, page, '支付宝')).toBe('1000');
  await enter(phone, page, '支付宝', '900');
  await expect(chosen(page)).toHaveText([/支付宝.*900/, /现金.*100/]);
  // The 0 clears the first scanned type before the second gets its 900. The cancelled dialog has
  // sent nothing.
  expect(phone.requests(`${checkout}.CheckOutSavePayType`).map(({ sums }) => sums)).toEqual([600, 0, 900]);
});

test('what has the whole bill keeps it at a second tap, and what nothing covers is still to be received', async ({ phone }) => {
  for (const type of phone.backoffice.db.payTypes) type.defaultFor = [];
  const { page, bill } = await open(phone);
  expect(await enter(phone, page, '现金', '1000')).toBe('1000');
  await expect(chosen(page)).toHaveText([/现金.*1,000/]);
  // Cash is the main pay type here, so no other one picks up the 600 that it gives up.
  await enter(phone, page, '现金', '400');
  await expect(page.getByText('还有¥600没有分配收款方式')).toBeVisible();
  // The foot bar adds the uncovered 600 to the 400 in cash, so the customer still owes the whole
  // bill.
  await expect(page.locator('.foot-bar')).toContainText(/待收\s*¥1,000/);
  expect(bill.payments).toEqual([{ payType: 'CASH', amount: 400 }]);
});

test('after Alipay cash and the wallet have nothing left to take, until Alipay leaves them something', async ({ phone }) => {
  const member = Object.assign(members(phone)[0]!, { walletBalance: 300 });
  const { page, bill } = await open(phone, { memberId: member.id });
  await way(page, '支付宝').click();
  await expect(chosen(page)).toHaveText([/支付宝.*1,000/]);
  const told = phone.top.getByText('已无可分配收款金额，请先调整其他方式的收款金额');
  // Both ways in are tried: the tile of a pay type and the entry of the wallet.
  for (const place of [way(page, '现金'), page.getByText('会员钱包')]) {
    await tapAgain(place);
    await expect(told).toBeVisible();
    // The message has to go before the next tap, or the second round could see the one from the
    // first.
    await expect(told).toBeHidden();
  }
  // A second tap on a chosen type opens the dialog. With 700 typed, the main pay type comes back
  // with the other 300.
  expect(await enter(phone, page, '支付宝', '700')).toBe('1000');
  await expect(chosen(page)).toHaveText([/微信支付.*300/, /支付宝.*700/]);
  // Only the main pay type's 300 is free, as the 700 was set by hand for another type.
  expect(await enter(phone, page, '现金', '300')).toBe('300');
  await expect(chosen(page)).toHaveText([/支付宝.*700/, /现金.*300/]);
  expect(bill.payments).toEqual([
    { payType: 'ALIPAY', amount: 700 },
    { payType: 'CASH', amount: 300 },
  ]);
});

test('money back without a receipt goes whole to the pay type that is tapped', async ({ phone }) => {
  const { page, bill } = await open(phone);
  for (const line of bill.lines) Object.assign(line, { quantity: -1, isReturn: true });
  // The lines were changed behind the page's back, so it has to read the bill anew.
  await phone.pull();
  await expect(chosen(page)).toHaveText([/微信支付.*-¥1,000/]);
  // Each name differs from the one before, so each tap has to move the whole amount. Cash comes
  // twice to show that the way back works too.
  for (const name of ['现金', '银行卡', '支付宝', '微信支付', '现金']) {
    await tapAgain(way(page, name));
    await expect(chosen(page)).toHaveText([new RegExp(`${name}.*-¥1,000`)]);
    // The former pay type must leave the bill and not stay on it with 0.
    expect(bill.payments).toHaveLength(1);
  }
  await page.getByRole('button', { name: '结算' }).click();
  const payment = await phone.opened('html/shop/shop_paycode', () => reply(phone, '现金【-1000】', '继续收银'));
  await expect(payment.getByText('退款成功')).toBeVisible();
  expect(bill).toMatchObject({ state: 'settled', payments: [{ payType: 'CASH', amount: -1000 }] });
  // Cash goes back by hand, so no request may reach the payment service.
  expect(phone.requests(`${payments}Pay`)).toEqual([]);
});

test('who pays partly in cash sees the amount that his phone pays, and who looks at the goods waits for nothing', async ({
  phone,
}) => {
  const { page } = await open(phone);
  await enter(phone, page, '现金', '300');
  await expect(chosen(page)).toHaveText([/微信支付.*700/, /现金.*300/]);
  // Counts how often the amounts have been read, to compare before and after the visit to the
  // goods.
  const read = () => phone.requests(`${checkout}.CheckOutCaclPayAmount`).length;
  const before = read();
  await phone.opened('html/shop/shop_account_details', () => page.locator('.goods .row').first().click());
  await phone.back();
  // A read that doesn't come can't be waited for, so the page gets half a second in which it might
  // send one.
  await page.waitForTimeout(500);
  expect(read()).toBe(before);
  await expect((await settle(phone, page)).locator('.sum')).toHaveText('¥700');
});

test('a bill whose kind is not known is not settled', async ({ phone }) => {
  // The bill's kind is read by a service of its own. When that fails, the page must not guess
  // between sale and return, and hides the bar with the button.
  phone.answer('B484', () => new Response('', { status: 502 }));
  const { page, bill } = await open(phone, { type: 3 });
  await expect(page.getByRole('button', { name: '重试' })).toBeVisible();
  await expect(page.locator('.foot-bar')).toBeHidden();

  for (const line of bill.lines) Object.assign(line, { quantity: -1, isReturn: true });
  // From here on the answer names the kind, and a retry is enough to go on.
  phone.answer('B484', () => ({ BILL_ID: bill.id, BILL_TYPE: '3' }));
  await page.getByRole('button', { name: '重试' }).click();
  await expect(page.locator('.foot-bar')).toHaveText(/应退\s*¥1,000\s*退款/);
  // The money goes back the way it was paid.
  await expect(page.getByText('退款方式')).toBeVisible();
  // In a return the tiles are fixed and those without an amount are hidden, so the tap changes
  // nothing and one tile remains.
  await way(page, '微信支付').click();
  await expect(page.locator('.vek-op')).toHaveCount(1);
  await page.getByRole('button', { name: '退款' }).click();
  await reply(phone, '是否确定要退款?', '退款');
  const payment = await phone.page('html/shop/shop_paycode');
  await expect(payment.getByText('退款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('what the server would refuse after the payment is refused before', async ({ phone }) => {
  const rows = (sums: Record<string, number>) =>
    Object.entries(sums).map(([PAY_TYPE, SUMS]) => ({ PAY_TYPE, PAY_TYPE_NAME: PAY_TYPE, SUMS }));
  // The first split leaves 1000 − 900 = 100 uncovered. The second adds up to 1000 but has two
  // scanned types.
  const cases: [sums: Record<string, number>, message: string][] = [
    [{ CASH: 900 }, '还有¥100没有分配收款方式'],
    [{ WXPAY: 400, ALIPAY: 600 }, '不能同时存在'],
  ];
  for (const [sums, message] of cases) {
    phone.answer(`${checkout}.CheckOutCaclPayType`, () => rows(sums));
    const { page } = await open(phone);
    await page.getByRole('button', { name: '结算' }).click();
    await expect(phone.top.getByText(message)).toBeVisible();
  }
  // The list holds the test's own window alone, so neither case got as far as the payment.
  expect(await phone.windows()).toEqual(['test']);
});

test('nobody pays for a piece that another store has sold meanwhile', async ({ phone }) => {
  const { page, bill } = await open(phone);
  // Empties every shelf of this piece after the page was opened, so the shortage can come to light
  // at the settlement alone.
  for (const shelf of phone.backoffice.db.stock) if (shelf.skuId === bill.lines[0]!.skuId) shelf.free = 0;
  await page.getByRole('button', { name: '结算' }).click();
  await reply(phone, '是否确定要收银');
  await reply(phone, '库存不足');
  expect(await phone.windows()).not.toContain('paycode');
});

test('who takes money for a bill that has changed meanwhile hears of it first', async ({ phone }) => {
  const { page, bill } = await open(phone);
  // Waits until the old amount has been read. Otherwise the page might start with 900 and see no
  // change.
  await expect(way(page, '现金')).toBeVisible();
  bill.lines[0]!.price = 900;
  await page.getByRole('button', { name: '结算' }).click();
  await reply(phone, '是否确定要收银');
  await reply(phone, '单据金额已变化，请核对后再结算');
  // The page has taken over the new amount, so the next try can go through.
  await expect(page.locator('.foot-bar')).toContainText(/待收\s*¥900/);

  // The bill has been locked since the checkout, and a server may refuse to lock it twice.
  phone.refuse(`${checkout}.CheckOutUpdateLock`, '单据已锁定');
  await page.waitForTimeout(350);
  await expect((await settle(phone, page)).getByText('¥900').first()).toBeVisible();
});

test('what a colleague has made of the bill is sold to nobody who has not seen it', async ({ phone }) => {
  const { page, bill } = await open(phone);
  // One attempt: confirm, read the message, and make sure that no payment page came up.
  const tryToSettle = async (told: string) => {
    await tapWhenFree(page, page.getByRole('button', { name: '结算' }));
    await reply(phone, '是否确定要收银');
    await reply(phone, told);
    expect(await phone.windows()).not.toContain('paycode');
  };
  await expect(page.getByText('1件').first()).toBeVisible();
  // Only the piece differs. Price and quantity stay the same, so comparing amounts would not
  // notice it.
  bill.lines = [{ ...bill.lines[0]!, skuId: goods(phone)[1]!.id }];
  await tryToSettle('单据的商品有变化，请核对后再结算');

  bill.sellingStoreId = '102';
  await tryToSettle('单据的销售店铺有变化，请返回购物车重新结账');
  bill.sellingStoreId = '';
  // Another member would get the customer's points. The clerk is stopped each time, even after the page was read anew.
  bill.memberId = members(phone)[1]!.id;
  await phone.pull();
  // The page holds on to the member it was opened for. Neither the pull nor the first warning
  // makes the new one acceptable.
  for (let times = 0; times < 2; times++) await tryToSettle('单据的会员有变化，请返回购物车重新结账');
});

test('a coupon that is worth more than the bill pays it, and the rest is change', async ({ phone }) => {
  phone.answer(`${checkout}.CheckOutCaclPayType`, () => [
    { PAY_TYPE: 'CASH', PAY_TYPE_NAME: '现金', SUMS: 0 },
    { PAY_TYPE: 'COUPON1', PAY_TYPE_NAME: '优惠券', SUMS: 100 },
  ]);
  // Accepts whatever is submitted, so the test looks at the request alone.
  phone.answer(`${checkout}.MiraBillsSubmitCheckOut`, () => undefined);
  const { page } = await open(phone, {}, { price: 80 });
  // 100 − 80 = 20.
  await expect(page.locator('.sums')).toContainText('找零20');
  await expect((await settle(phone, page)).getByText('收款成功')).toBeVisible();
  // What is left to pay stops at 0. Without that limit −20 would be submitted.
  expect(phone.requests(`${checkout}.MiraBillsSubmitCheckOut`)).toMatchObject([{ pay: 0 }]);
});

test('a store that drops the cents shows the amount that is submitted', async ({ phone }) => {
  const { page } = await open(phone, {}, { price: 99.6, rounding: ['1', '0'] });
  await expect(page.locator('.foot-bar .figure')).toHaveText('¥99');
  await expect(page.locator('.sum')).toHaveText('¥99');
  // The tile shows the rounded amount too, so the customer doesn't see 99.6 in one place and 99 in
  // another.
  await expect(chosen(page).locator('b')).toHaveText('¥99');
  const payment = await settle(phone, page);
  await expect(payment.locator('.sum')).toHaveText('¥99');
  await expect(payment.locator('.facts')).not.toContainText('99.6');
});

// Inside the loop `way` is the store's mode of rounding and hides the imported helper of that
// name.
for (const [way, name, coins] of [
  ['1', 'drops the cents', 99],
  ['0', 'rounds them up', 100],
] as const) {
  test(`a store that ${name} takes the amount that it shows, in cash or by phone`, async ({ phone }) => {
    // The backoffice gets the same rounding as the page. With different settings the two would
    // arrive at different amounts for 99.6.
    phone.setParameter('5012', way);
    phone.setParameter('5013', '0');
    const { page, bill } = await open(phone, {}, { price: 99.6, rounding: [way, '0'] });
    expect(await enter(phone, page, '现金', String(coins))).toBe(String(coins));
    await expect(chosen(page)).toHaveText([new RegExp(`现金.*¥${coins}$`)]);
    await expect((await settle(phone, page)).getByText('收款成功')).toBeVisible();
    expect(bill.payments).toEqual([{ payType: 'CASH', amount: coins }]);

    // A second bill of the same price, this time paid by phone.
    const payment = await settle(phone, (await open(phone, {}, { price: 99.6, rounding: [way, '0'] })).page);
    await expect(payment.locator('.sum')).toHaveText(`¥${coins}`);
    await scan(phone, payment);
    await expect(payment.getByText('收款成功')).toBeVisible();
    expect(phone.backoffice.db.payments.at(-1)).toMatchObject({ amount: coins, state: 'paid' });
    // One submission for each of the two bills, both with the rounded amount.
    expect(phone.requests(`${checkout}.MiraBillsSubmitCheckOut`)).toMatchObject([{ pay: coins }, { pay: coins }]);
  });
}

test('goods that could not be read are read again at a tap', async ({ phone }) => {
  let isDown = true;
  // Only the goods fail to load. The rest of the page opens as usual.
  phone.lose('B475', () => (isDown ? 'request' : undefined));
  const { page } = await open(phone);
  await expect(page.locator('.goods .warning')).toBeVisible();
  isDown = false;
  await page.locator('.goods').getByText('点击重试').click();
  await expect(page.locator('.goods .row')).toHaveCount(1);
  // The tap reads the goods again in place and opens no other page.
  expect(await phone.windows()).toEqual(['test']);
});

test('a store without pay types is told so, and a reply without amounts is a failure', async ({ phone }) => {
  phone.answer(`${checkout}.CheckOutCaclPayType`, () => []);
  await expect((await open(phone)).page.getByText('店铺还没有设置收款方式')).toBeVisible();
  // None of these replies holds an amount, not even the empty list, so none may pass for a bill of
  // 0.
  for (const reply of [null, 'ok', []]) {
    phone.answer(`${checkout}.CheckOutCaclPayAmount`, () => reply);
    const { page } = await open(phone);
    await expect(page.getByText('获取数据失败')).toBeVisible();
    await expect(page.locator('.foot-bar')).toBeHidden();
  }
});
