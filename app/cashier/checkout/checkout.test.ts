/*
 * Drives the checkout page on a simulated phone and checks both what the clerk sees and what has
 * become of the bill in the back office. A test usually prepares the store's open bill, opens the
 * page, taps on with goOn, and expects either the window 'account' or a message that keeps her at
 * the checkout. The bill it holds is the back office's own record: it shows what the page has
 * changed, and writing to it stands for a colleague's change. Special replies, losses and delays
 * are set up before the tap that meets them, and results that arrive late are polled for.
 */
import type { Frame } from '@playwright/test';
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { totals } from '../../../backoffice/cashier/bills/split';
import type { Bill, BillLine } from '../../../backoffice/cashier/tables/selling';
import { stockOf } from '../../../backoffice/goods/shelves';
import type { Style } from '../../../backoffice/goods/tables/goods';
import { day } from '../../../backoffice/server/days';
import { byId } from '../../../backoffice/server/lookup';
import { findService, Refusal } from '../../../backoffice/server/service';
import { asked, choose, expect, type Loss, reply, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, goods, members, openBill, sellersOf } from '../fixture';
import { goOn, openCheckout, payCash, tapWhenFree } from './fixture';

/** The store's open bill with one piece on it, at the checkout. */
async function open(phone: TestPhone, mode = 0): Promise<{ page: Frame; bill: Bill }> {
  // openBill adds pieces to the store's current bill instead of starting another. A test may
  // therefore put a member on openBill(phone) first and gets the same record back here, now with
  // one piece more.
  const bill = openBill(phone, 1, mode);
  const params = { bill_id: bill.id, department_id: '101', ssums: bill.lines[0]!.price };
  // Mode 2 is a presale, which has its own folder of pages; any other mode opens the shop's.
  const page = await phone.open(`html/${mode === 2 ? 'presale' : 'shop'}/shop_account_cards`, { title: '订单信息', params });
  // Holds the test back until both switches are on, so that it doesn't touch a page that is still
  // filling itself in.
  await expect(page.locator('.vek-switch.checked')).toHaveCount(2);
  return { page, bill };
}

test('the bill keeps its member until another one is known', async ({ phone }) => {
  const [first, second] = members(phone);
  const bill = openBill(phone);
  bill.memberId = first!.id;
  const { page } = await open(phone);
  const box = page.getByPlaceholder('卡号或手机号');
  // Reads the requests anew at each call, so that the first check finds none and the last one
  // finds those sent in between.
  const bindings = () => phone.requests(`${checkout}.CheckOutUpdateVip`);
  await expect(page.locator('.vip')).toContainText(first!.name);

  // A clerk who only enters and leaves the box changes nothing.
  await box.focus();
  // Leaving the box with its number untouched must not bind the same member again.
  await box.blur();
  expect(bindings()).toEqual([]);

  // An unknown number doesn't stay: the box goes back to the card number of the member who is
  // still on the bill.
  await typeIn(box, 'NOBODY');
  await expect(phone.top.getByText('没有找到该会员')).toBeVisible();
  await expect(box).toHaveValue(first!.cardNo);
  expect(bill.memberId).toBe(first!.id);

  // The mobile number finds the member too, but the box then shows the card number instead of what
  // was typed.
  await typeIn(box, second!.mobile);
  await expect(page.locator('.vip')).toContainText(second!.name);
  await expect(box).toHaveValue(second!.cardNo);

  await page.getByLabel('不记会员').click();
  await expect(page.locator('.vip')).toBeEmpty();
  expect(bill.memberId).toBe('');
  // One request for each of the three changes tried since the list was empty: the unknown number,
  // the second member, and no member.
  expect(bindings()).toHaveLength(3);
});

test('a member whose number is just typed is on the bill before it is paid; an unknown one stops the sale', async ({ phone }) => {
  const [member] = members(phone);
  const { page, bill } = await open(phone);
  const box = page.getByPlaceholder('卡号或手机号');
  // Filling the box leaves the cursor in it, so the number hasn't been taken up yet when the clerk
  // taps on. Going on has to settle the member first.
  await box.fill('NOBODY');
  await goOn(page);
  await expect(phone.top.getByText('没有找到该会员')).toBeVisible();
  expect(phone.requests('BBJ7')).toHaveLength(0);

  // After a network failure the number stays in the box, so that the clerk needn't type it again.
  await phone.network('lost');
  // The connection is lost before the number is entered, so the tap below meets the failure while
  // the member is still open.
  await box.fill(member!.mobile);
  await goOn(page);
  await phone.expectToast('网络异常,请求中断');
  await phone.network('good');
  await expect(box).toHaveValue(member!.mobile);
  // Nothing is typed before this tap. The number left in the box has to be tried again on its own.
  await goOn(page);
  await expect.poll(() => phone.windows()).toContain('account');
  // The member must be there as well as the lock. A bill locked without her would be paid as an
  // anonymous sale.
  expect(bill).toMatchObject({ memberId: member!.id, locked: true });
});

test('what a colleague has changed on the bill is seen before it is paid', async ({ phone }) => {
  const [hers, other] = members(phone);
  const { page, bill } = await open(phone);
  await typeIn(page.getByPlaceholder('卡号或手机号'), hers!.mobile);
  await expect(page.locator('.vip')).toContainText(hers!.name);

  // Written straight into the back office's record, past the page, which can only find out by
  // asking again.
  bill.memberId = other!.id;
  await goOn(page);
  await reply(phone, '单据的会员有变化');
  await expect(page.locator('.vip')).toContainText(other!.name);
  // The message has broken off the way to the payment, so the bill must not stay locked while the
  // clerk looks at the new member.
  expect(bill.locked).toBe(false);

  // Adds a second piece to the same bill. At a price of 300, the page has to show ¥600 once the
  // message is answered.
  openBill(phone, 1);
  await goOn(page);
  await reply(phone, '单据的商品有变化');
  await expect(page.locator('.foot-text')).toContainText(`¥${bill.lines[0]!.price * 2}`);
  // The page has shown the new goods by now, so the same tap goes through without another message.
  await goOn(page);
  await expect.poll(() => phone.windows()).toContain('account');
  expect(bill.locked).toBe(true);
});

test('who leaves the settlement at once is back in the cart, and the bill is free', async ({ phone }) => {
  const bill = openBill(phone, 1);
  await phone.open('html/shop/shop_cart_frame', { title: '收银', params: { footer_name: 'shop_cart_footer' } });
  await (await phone.page('base')).getByRole('button', { name: '结账' }).click();
  await goOn(await phone.page('html/shop/shop_account_cards'));
  // Polls every 20 ms, because the default intervals grow longer and the test wants to go back as
  // soon as the settlement has appeared.
  await expect.poll(() => phone.windows(), { intervals: [20] }).toContain('account');
  await phone.page('base');
  expect(bill.locked).toBe(true);
  await phone.back();
  // Only the cart, opened above as the test's own window, is left: going back from the settlement
  // doesn't lead to the checkout again.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // The bill is released by a request that may still be under way when the window has closed,
  // hence the poll.
  await expect.poll(() => bill.locked).toBe(false);
});

test('where promotions exclude each other the clerk chooses one', async ({ phone }) => {
  // Without a chosen offer the calculation answers 7, which makes the page ask for a choice. Once
  // an offer is sent along it answers 0, and the checkout can go on.
  phone.answer(`${checkout}.CaclRetailTmp`, ({ number }) => ({ promotions_id: number('p0742_id') > 0 ? 0 : 7 }));
  // The first reply gives only the numbers of the offers; the one below adds the names that the
  // clerk chooses from.
  phone.answer('BA0P', () => ({ V_LIST: [{ P0742_ID: 11 }, { P0742_ID: 12 }] }));
  phone.answer('B8XH', () => ({
    data: [
      { P0742_ID: 11, MODE_NAME: '满1000减100' },
      { P0742_ID: 12, MODE_NAME: '两件八折' },
    ],
  }));
  const { page } = await open(phone);
  await goOn(page);
  await choose(phone, '两件八折');
  await expect.poll(() => phone.windows()).toContain('account');
  // The bill is calculated twice: first with 0, as nothing is chosen, then with 12, the number of
  // the offer she picked. A third calculation would show up here as well.
  expect(phone.requests(`${checkout}.CaclRetailTmp`).map(({ p0742_id }) => p0742_id)).toEqual([0, 12]);
  // The numbers 7, 11 and 12 came as numbers and go back as text.
  expect(phone.requests('B8XH')[0]).toMatchObject({ promotions_id: '7', list: [{ P0742_ID: '11' }, { P0742_ID: '12' }] });
});

test('a bill costs what the chosen one of two promotions makes of it, however often it is calculated', async ({ phone }) => {
  const bill = currentBill(phone.backoffice.db, '101', 0);
  // Borrows the lines of a parked bill from the sample data, since two promotions compete for
  // them. It is found by its remark, so that remark must keep these words.
  const parked = phone.backoffice.db.bills.find(({ parkedRemark }) => parkedRemark?.includes('问清活动'))!;
  bill.lines = parked.lines;
  // Taken before any promotion has touched the prices; both rounds below are measured against it.
  const { due } = totals(bill);
  // Each offer is written as the share of the amount that remains. For 3000 due, 300 off leaves
  // 0.9 of it, and the set offer leaves 0.85.
  for (const [offer, share] of [
    ['满额减：减300元', 1 - 300 / due],
    ['组合优惠：整套85折', 0.85],
  ] as const) {
    // The second round opens the same bill with the first offer already applied to it. The new
    // offer has to replace the old one: from 3000 the bill goes to 2700 and then to 2550, not to
    // 85% of 2700, which is 2295.
    await goOn(await openCheckout(phone, bill));
    await choose(phone, offer);
    await expect.poll(() => phone.windows()).toEqual(['account']);
    // One decimal place lets the sum be off by less than 0.05, which leaves room for prices
    // rounded line by line.
    expect(totals(bill).due).toBeCloseTo(due * share, 1);
  }
});

test('the back office refuses what the app can not sell', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Picks a coupon whose type limits the number of pieces. The first case below needs it, with
  // four pieces against a limit of three.
  const coupon = db.coupons.find(({ typeId }) => db.couponTypes.find(({ id }) => id === typeId)!.mostPieces)!;
  // The first article whose style meets the condition. The sample goods must contain one, or
  // reading its id throws.
  const skuOf = (suits: (style: Style) => unknown) => db.skus.find(({ styleId }) => suits(byId(db.styles, styleId)!))!.id;
  const cases: [mode: number, goods: Partial<BillLine> & { skuId: string }, message: string, codes?: string[]][] = [
    [
      0,
      { skuId: goods(phone)[0]!.id, quantity: 4 },
      '【BBBP】老友回归9折券最多优惠3件，本单有4件，请移除此券或分单结账',
      [coupon.code],
    ],
    [2, { skuId: skuOf(({ isSet }) => isSet) }, '【B9UJ】针织两件套是搭配款，请到收银台结账'],
    [2, { skuId: skuOf(({ isMeasured }) => isMeasured) }, '请先到收银台填写定制大衣的量体信息'],
  ];
  // The codes are left out in the cases that aren't about a coupon, and then count as an empty
  // list.
  for (const [mode, wanted, message, couponCodes = []] of cases) {
    // The cases in the same mode share one open bill, so lines and coupons are replaced each time.
    // Otherwise an earlier case's goods could cause the refusal.
    const bill = Object.assign(currentBill(db, '101', mode), { lines: [], couponCodes });
    // A coupon belongs to a member, who must be on the bill; otherwise it could be refused for
    // that and not for the number of pieces.
    if (couponCodes.length) bill.memberId = coupon.memberId;
    // The wanted goods come last and override the quantity: four pieces in the first case, one in
    // the others.
    addLine(db, bill, { quantity: 1, ...wanted });
    await goOn(await openCheckout(phone, bill));
    await phone.expectToast(message);
  }
  // The checkout is still the only window, so no case has reached the settlement.
  expect(await phone.windows()).toEqual(['test']);
});

test('whatever stops the checkout is told, and leaves the bill free', async ({ phone }) => {
  const cases: [service: string, message: string][] = [
    [`${checkout}.CheckOutCheckInfo`, '单据日期已关账'],
    ['BBBP', '【BBBP】折扣券超过件数'],
    [`${checkout}.CaclRetailTmp`, '促销已结束'],
    [`${checkout}.CheckOutStock`, '库存不足：1001'],
    ['miraBillsService.archives.QuerySysParameterService', '获取收款金额四舍五入类型设置失败'],
  ];
  const { page, bill } = await open(phone);
  // Names the one service that refuses at the moment. The replies below read it when they are
  // asked, so that a single page can go through the cases one after another.
  let failing = '';
  for (const [service, message] of cases) {
    phone.answer(service, () => {
      // The back office's refusal is worded without the service's code, while the clerk's message
      // carries it: '折扣券超过件数' is shown as '【BBBP】折扣券超过件数'.
      if (failing === service) throw new Refusal(message.replace(/【.*】/, ''));
      return {};
    });
  }
  for (const [service, message] of cases) {
    failing = service;
    await goOn(page);
    // Missing stock is told in a dialog that waits for an answer, the other failures in a text
    // that passes by itself. An unanswered dialog would be in the way of the next case.
    if (service.endsWith('Stock')) {
      await asked(phone, message);
      // The bill is free while the clerk still reads the message, so that a colleague may go on with it.
      expect(bill.locked).toBe(false);
      await reply(phone, message);
    } else await expect(phone.top.getByText(message)).toBeVisible();
    // The bill is released after the message has appeared, so it is polled. The message is passed
    // on to name the case if this fails.
    await expect.poll(() => bill.locked, message).toBe(false);
  }
  expect(await phone.windows()).toEqual(['test']);

  // No answer doesn't mean that the bill is gone.
  await phone.network('lost');
  // The page can't tell what has become of the bill and so stays open, unlike below, where the
  // server says that it doesn't exist.
  await goOn(page);
  await expect(phone.top.getByText(/网络/)).toBeVisible();
  expect(await phone.windows()).toEqual(['test']);
  await phone.network('good');
  // Takes the bill out of the back office's records. Now the answer is definite, and the checkout
  // closes itself.
  phone.backoffice.db.bills = phone.backoffice.db.bills.filter((other) => other !== bill);
  await goOn(page);
  await expect(phone.top.getByText('单据已不存在')).toBeVisible();
  await expect.poll(() => phone.windows()).toEqual([]);
});

/**
 * Each row gives the end of the test's title, whether the clerk is asked, whether a code is
 * required, and the part of the price that is left. The requirement only bites together with the
 * question: the second row still gets 0.9, the third pays the full price.
 */
const birthdays: [when: string, isAsked: boolean, needsCode: boolean, rate: number][] = [
  ['if she wants to', true, false, 0.9],
  ['without a question or a code where the store has it so', false, true, 0.9],
  ['but not without the code that she has to confirm it with', true, true, 1],
];

for (const [when, isAsked, needsCode, rate] of birthdays) {
  test(`a member pays less on her birthday, ${when}`, async ({ phone }) => {
    const [member] = members(phone);
    // Cuts month and day out of the first bill's time, so that the birthday falls on the day of
    // the sample data. The member has no mobile number here, so in the third row no code can be
    // sent to her.
    Object.assign(member!, { birthday: `1990-${phone.backoffice.db.bills[0]!.soldAt.slice(5, 10)}`, mobile: '' });
    openBill(phone).memberId = member!.id;
    // With '0' the clerk is asked; an empty value gives the offer without a question.
    phone.setParameter('1101', isAsked ? '0' : '');
    if (needsCode) phone.answer('BC85', () => ({}));
    const { page, bill } = await open(phone);
    // Copied before going on, since the offer changes the line itself. A price of 200 has to end
    // at 180, or stay at 200 in the third row.
    const { price } = bill.lines[0]!;
    await goOn(page);
    if (isAsked) await reply(phone, '是否使用生日优惠？', '使用');
    await expect.poll(() => phone.windows()).toContain('account');
    expect(bill.lines[0]!.price).toBeCloseTo(price * rate, 2);
  });
}

test('a birthday offer that needs her code is given with it', async ({ phone }) => {
  // Today's month and day with another year. Unlike in the tests above, the member keeps her
  // mobile number, so the code can reach her.
  const member = Object.assign(members(phone)[0]!, { birthday: `1990-${day().slice(5)}` });
  openBill(phone).memberId = member.id;
  phone.setParameter('1101', '0');
  phone.answer('BC85', () => ({}));
  const { page, bill } = await open(phone);
  await goOn(page);
  // Whoever leaves the question stays at the checkout.
  const question = await asked(phone, '是否使用生日优惠？');
  // Going back only closes the question. The test waits until it is gone, so that the next tap
  // meets the page and not the old dialog.
  await phone.back();
  await expect.poll(() => question.isDetached()).toBe(true);
  await goOn(page);
  await reply(phone, '是否使用生日优惠？', '使用');
  const dialog = await phone.page('html/shop/sms_validation');
  await expect(dialog.locator('form')).toContainText(new RegExp(`生日优惠短信验证.*${member.mobile}`, 's'));
  await dialog.getByText('获取验证码').click();
  await expect(dialog.getByText('等待')).toBeVisible();
  // Asking for the code isn't enough: the offer is on the bill only once the right code has been
  // entered.
  expect(bill.birthdayOffer).toBeFalsy();
  await typeIn(dialog.locator('#code'), '1234');
  await expect.poll(() => phone.windows()).toContain('account');
  expect(bill.birthdayOffer).toBe(true);
  // A single message was sent, to her own number, although the question was opened twice.
  expect(phone.requests('BC4R')).toMatchObject([{ op_type: '1', mobile_number: member.mobile }]);
  expect(phone.requests('BC1X')).toEqual([]);
});

test('a presale that is not known well enough to be made goes no further', async ({ phone }) => {
  // The request itself succeeds. It is the status 2 in the reply that has to stop the checkout,
  // with the text that comes along.
  phone.answer(`${checkout}.PresaleCheckBookInfo`, () => ({ status: 2, msg: '请先填写量体信息' }));
  const { page, bill } = await open(phone, 2);
  await goOn(page);
  await expect(phone.top.getByText('请先填写量体信息')).toBeVisible();
  expect(bill.locked).toBe(false);
});

test('a return goes on only with the code that the supervisor gets', async ({ phone }) => {
  phone.setParameter('5075', '1');
  const bill = openBill(phone, 1);
  // Turns the sale into a return: one line with a quantity of minus one. The line is a copy with
  // the same id, so the piece added by openBill is replaced and not kept beside it.
  Object.assign(bill, { type: 3, lines: [{ ...bill.lines[0], quantity: -1, isReturn: true }] });
  const page = await openCheckout(phone, bill);
  await goOn(page);
  // Whoever cancels the code gets the bill back unlocked, and no settlement opens.
  await (await phone.page('html/shop/sms_validation')).getByText('取消').click();
  await expect.poll(() => bill.locked).toBe(false);
  expect(await phone.windows()).not.toContain('account');

  await goOn(page);
  const dialog = await phone.page('html/shop/sms_validation');
  await expect(dialog.getByText('退货短信验证')).toBeVisible();
  await dialog.getByText('获取验证码').click();
  // The countdown is already running when it is read, so anything from 110 to 129 will do.
  await expect(dialog.getByText(/等待\(1[12]\d\)/)).toBeVisible();
  // Compared in full: the cancelled dialog has sent nothing, and this request goes to the
  // supervisor, with another op_type than the birthday's code.
  expect(phone.requests('BC4R')).toEqual([{ bill_id: bill.id, depot_id: '101', op_type: '0', mobile_number: '13805718800' }]);
  await typeIn(dialog.locator('#code'), '9999');
  await expect(phone.top.getByText('验证码不正确')).toBeVisible();
  expect(await phone.windows()).not.toContain('account');
  // The wrong code has left the dialog open, so the right one is typed into the same box.
  await typeIn(dialog.locator('#code'), '1234');
  await expect.poll(() => phone.windows()).toContain('account');
});

/**
 * Replies without a usable list of refused coupons. Neither may be taken for a refusal, or for a
 * failed calculation.
 */
const replies: [what: string, calculation: unknown][] = [
  ['an empty text for the refused coupons', { errorcoupon: '' }],
  ['no data', null],
];

for (const [what, calculation] of replies) {
  test(`a calculation that answers ${what} has nothing against the bill`, async ({ phone }) => {
    phone.answer(`${checkout}.CaclRetailTmp`, () => calculation);
    await goOn((await open(phone)).page);
    await expect.poll(() => phone.windows()).toContain('account');
  });
}

test('promotions that are named by a number are asked for', async ({ phone }) => {
  phone.answer(`${checkout}.CaclRetailTmp`, ({ number }) => ({ promotions_id: number('p0742_id') ? 0 : 7 }));
  // A bare number where the other tests reply with a list of records. The page has to pass it on
  // as '11' instead of looking for records in it.
  phone.answer('BA0P', () => ({ V_LIST: 11 }));
  await goOn((await open(phone)).page);
  await expect.poll(() => phone.requests('B8XH')).toMatchObject([{ list: '11' }]);
});

test("what is due follows a member's discount", async ({ phone }) => {
  const { page, bill } = await open(phone);
  // Changes the price and then lets the real service bind the member, so the page gets its usual
  // answer. It learns of the 88 only by reading the lines again.
  phone.answer(`${checkout}.CheckOutUpdateVip`, (ask) => {
    bill.lines[0]!.price = 88;
    return findService(`${checkout}.CheckOutUpdateVip`)!.handler(ask);
  });
  await typeIn(page.locator('#vipCardNo'), members(phone)[0]!.cardNo);
  await expect(page.locator('.foot-text')).toHaveText('应收¥88');
});

test('the store demands shift, deal channel and reason, and the bill earns a gift', async ({ phone }) => {
  // Goes through many dialogs and opens the page twice, which takes longer than an ordinary test.
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  for (const [code, value] of Object.entries({ 5141: '1', 5092: '1', 5080: '1', 5073: '0' })) phone.setParameter(code, value);
  // Lowers the threshold so that a bill of 100 earns a gift.
  db.giftOffers[0]!.from = 1;
  const bill = Object.assign(openBill(phone, 1), { memberId: members(phone)[0]!.id });
  bill.lines[0]!.price = 100;
  const gift = goods(phone)[1]!;
  // Keeps the number itself, not the stock record, because paying lowers the record's count.
  const { onHand } = stockOf(db, '101', gift.id);
  let page = await openCheckout(phone, bill);

  // The demands come one at a time, in the order shift, deal channel, reason. Each has to be met
  // before the next one is told.
  await goOn(page);
  await expect(phone.top.getByText('尚未选择班次，请先选择！')).toBeVisible();
  await choose(phone, '晚班');
  await expect(page.locator('.shop-work-shift')).toContainText('晚班');

  // A deal channel whose change didn't reach the server doesn't count as chosen.
  const losses = ['request' as const];
  // The list holds one loss. The first change of the channel is lost on its way to the server, and
  // shift gives undefined afterwards, so the second try gets through.
  phone.lose(`${checkout}.CheckOutUpdateSelltype`, () => losses.shift());
  await page.getByText('成交渠道').click();
  await choose(phone, '直播');
  // Waits until the page has asked B484 a second time, so that the tap below doesn't come before
  // the loss has had its effect.
  await expect.poll(() => phone.requests('B484').length).toBe(2);
  await goOn(page);
  await expect(phone.top.getByText('请选择成交渠道！')).toBeVisible();
  await page.getByText('成交渠道').click();
  await choose(phone, '社群');
  await expect(page.locator('.ch-5092')).toContainText('社群');

  // The reason stays out of sight until the checkout has found that this bill needs one.
  await expect(page.locator('.reason')).toBeHidden();
  const settings = 'miraBillsService.archives.QuerySysParameterService';
  // Holds back only the answer about 5080; the other settings are answered at once. The returned
  // function lets it go.
  const release = phone.hold(settings, (ask) => ask.text('param_code') === '5080');
  await goOn(page);
  await expect.poll(() => phone.requests(settings).at(-1)).toMatchObject({ param_code: '5080' });
  // A sign that vanished too early would still be seen without this pause.
  await page.waitForTimeout(300);
  await expect(page.getByRole('status'), 'the page says that the app is still at it').toBeVisible();
  release();
  await expect(phone.top.getByText('请选择打折退货原因')).toBeVisible();
  await page.locator('.reason').click();
  await choose(phone, '员工内购');
  await expect(page.locator('.reason-detail')).toBeVisible();
  // The blanks around the remark are dropped: the bill gets '要礼盒'.
  await typeIn(page.locator('#remark'), ' 要礼盒 ');
  await page.locator('.sale-depot').click();
  await choose(phone, '杭州城西店');
  await expect.poll(() => bill).toMatchObject({ remark: '要礼盒', sellingStoreId: '102' });

  phone.setParameter('5073', '1');
  // A fresh page has none of the choices in memory, so what it shows must come from the bill.
  page = await openCheckout(phone, bill);
  await expect(page.locator('.attributes')).toContainText(/晚班.*社群.*员工内购.*杭州城西店/s);
  await expect(page.locator('#remark')).toHaveValue('要礼盒');
  await goOn(page);
  const gifts = await phone.page('html/shop/addShopGift');
  await expect(gifts.getByText('暂无数据')).toBeVisible();
  await typeIn(gifts.locator('#searchKey'), gift.barcode);
  await expect(gifts.locator('#gifnums')).toHaveText('1');
  // The clerk asks for three, but the box falls back to 1, the number that was entered for her.
  await gifts.locator('.sku-num').fill('3');
  await expect(gifts.locator('.sku-num')).toHaveValue('1');
  await gifts.getByText('继续收款').click();
  await payCash(phone);
  // The gift adds nothing to the amount: the 100 of the first line is what is paid.
  expect(bill).toMatchObject({ state: 'settled', payments: [{ payType: 'CASH', amount: 100 }] });
  // Although it is free, the gift leaves the store's stock.
  expect(stockOf(db, '101', gift.id).onHand).toBe(onHand - 1);
});

test('who gives up the gifts goes back to the cart without any', async ({ phone }) => {
  phone.backoffice.db.giftOffers[0]!.from = 1;
  const bill = Object.assign(openBill(phone, 3), { memberId: members(phone)[0]!.id });
  // The first piece remains a sale; the other two become gifts that cost nothing.
  for (const line of bill.lines.slice(1)) Object.assign(line, { isGift: true, price: 0 });
  await goOn(await openCheckout(phone, bill));
  await (await phone.page('html/shop/addShopGift')).getByText('返回购物车').click();
  await expect.poll(() => phone.windows()).toEqual([]);
  // Three lines shrink to one: giving up takes the gifts off the bill, and the piece that was sold
  // stays.
  expect(bill.lines).toHaveLength(1);
});

test("a presale's lines are bound to the mall's activities before the birthday is asked about", async ({ phone }) => {
  phone.backoffice.db.mallActivities[0]!.isMandatory = true;
  const { page, bill } = await open(phone, 2);
  await goOn(page);
  const binding = await phone.page('html/presale/bindShopActivity');
  await binding.getByText('商场会员日').click();
  await expect(binding.locator('.checked')).toHaveCount(1);
  // Checked while the binding is still open. The birthday's discount must not be looked up before
  // the lines have their activities.
  expect(phone.requests(`${checkout}.QueryVIPBirthdayPolicy`)).toEqual([]);
  await binding.getByText('完成').click();
  await expect.poll(() => phone.windows()).toContain('account');
  // One request for the one line, with the value that the back office has stored on it.
  expect(phone.requests('B9E6')).toEqual([
    { bill_id: bill.id, billsub_id: bill.lines[0]!.id, value: bill.lines[0]!.mallActivityId },
  ]);
});

test('a presale is handed to the counter, released and with a remark', async ({ phone }) => {
  const { page, bill } = await open(phone, 2);
  await page.getByText('转收银台').click();
  await (await phone.page('html/presale/keep_order')).getByText('确定').click();
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(bill).toMatchObject({ state: 'parked', parkedRemark: 'EPOS转到POS收银台单据', parkedSign: '' });
  // The bill is released once on its way to the counter, although nobody had begun to pay it.
  expect(phone.requests(`${checkout}.CheckOutCancel`)).toHaveLength(1);
});

// The second round loses the answer but not the request, so the back office parks the bill and the
// phone can't know.
for (const loss of [undefined, 'answer'] as const) {
  test(`a distributor's sale is handed to the counter as his${loss ? ', though the answer is lost' : ''}`, async ({ phone }) => {
    const bill = openBill(phone, 1);
    phone.lose(`${checkout}.CheckOutUpdateKeep`, loss);
    // The sale is opened as a distributor's through fc_user, which is why the parameters aren't
    // taken from open.
    const params = { bill_id: bill.id, department_id: '101', fc_user: true };
    const page = await phone.open('html/shop/shop_account_cards', { title: '订单信息', params });
    await page.getByText('转收银台').click();
    const form = await phone.page('html/shop/keep_order');
    await form.locator('#remark').fill('去柜台刷卡');
    await form.getByText('确定').click();
    // The clerk is told that it may have worked, and the windows close all the same. Staying would
    // invite her to hand the bill over twice.
    if (loss) await phone.expectToast('没有收到答复，可能已经成功');
    await expect.poll(() => phone.windows()).toEqual([]);
    expect(bill).toMatchObject({ state: 'parked', distributorId: '3001' });
  });
}

test('the selling store can be chosen after its list was lost, and shows what the bill has', async ({ phone }) => {
  let loss: Loss = 'request';
  // The function is asked at each request, so clearing the variable further down brings the list
  // back without opening the page again.
  phone.lose(sellersOf, () => loss);
  // This answer is lost each time, while the change itself reaches the bill. The page can only
  // show the new store by reading it from there.
  phone.lose(`${checkout}.CheckOutUpdateSDepartmentId`, () => 'answer');
  const { page } = await open(phone);
  await expect(page.locator('.sale-depot')).toContainText('杭州湖滨路店');
  loss = undefined;
  await tapWhenFree(page, page.locator('.sale-depot'));
  await choose(phone, '杭州城西店');
  await expect(page.locator('.sale-depot')).toContainText('杭州城西店');
});
