/*
 * Checks what lowers the amount a customer pays in cash: coupons, stored-value cards and points
 * against the tag price. The tests start from the same customer with a bill of 1000, enter the
 * deductions at the checkout and compare the page, the requests and the back office's records.
 * Several lose a request or its answer on purpose, to show that a deduction counts exactly once
 * and that the bill's own coupons aren't dropped by a list that lacks them.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice/server/service';
import { enter, expect, type Loss, reply, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, members, openBill } from '../fixture';
import { goOn, openCheckout, payCash, tapWhenFree } from './fixture';

/** A bill of 1000 yuan, and a member who holds a coupon of every type and a card of 500 yuan. */
function customer(phone: TestPhone, mode = 0) {
  const { db } = phone.backoffice;
  const member = Object.assign(db.members[0]!, { birthday: members(phone)[1]!.birthday });
  const bill = openBill(phone, 1, mode);
  // Both prices are set, since points are measured against the tag price and the other deductions
  // against the price.
  Object.assign(bill.lines[0]!, { tagPrice: 1000, price: 1000 });
  // Looks a coupon up by the name of its type. A misspelt type throws here at once.
  const coupon = (name: string) =>
    db.coupons.find(({ typeId }) => typeId === db.couponTypes.find((one) => one.name === name)!.id)!;
  return { member, bill, coupon, card: db.valueCards[0]! };
}

const listed = (page: Frame) => page.locator('.coupons .row');
/**
 * The lists of codes in the order they were sent. Each request carries the complete list, so one
 * that lacks a code would take that coupon off the bill.
 */
const sentLists = (phone: TestPhone) => phone.requests(`${checkout}.CheckOutUpdateCoupon`).map((sent) => sent.coupon_code_list);

async function chooseCoupons(phone: TestPhone, page: Frame, ...names: string[]): Promise<void> {
  await tapWhenFree(page, page.getByText('会员的优惠券'));
  const chooser = await phone.page('html/shop/choose_vip_coupon');
  for (const name of names) await chooser.getByText(name).click();
  // The taps on the names only mark the coupons; the choice takes effect with this button.
  await tapBar(phone, '确定');
}

test('coupons and a stored-value card pay a part of the sale, and are spent with it', async ({ phone }) => {
  test.setTimeout(90_000);
  const { member, bill, coupon, card } = customer(phone);
  // The first coupon is typed in and accepted at once. The second one is chosen from the list and
  // needs a code by SMS.
  const [typed, guarded] = [coupon('满500减50券'), coupon('售后关怀80元抵值券')];
  const page = await openCheckout(phone, bill);
  await typeIn(page.locator('#vipCardNo'), member.cardNo);
  await expect(page.locator('.vip')).toContainText(member.name);
  // The blanks around the code, as a scanner or a paste may leave them, must not matter.
  await typeIn(page.locator('#couponNo'), ` ${typed.code} `);
  await expect(listed(page)).toHaveText([/￥50.*满500减50券/s]);
  await typeIn(page.locator('#couponNo'), typed.code);
  await expect(phone.top.getByText('优惠劵已存在,不得重复添加')).toBeVisible();

  await chooseCoupons(phone, page, '售后关怀80元抵值券');
  const sms = await phone.page('html/shop/coupons_sms');
  await sms.getByText('发送验证码').click();
  // The countdown is running by now, so anything from 110 to 129 seconds is accepted.
  await expect(sms.getByText(/^1[12]\d秒$/)).toBeVisible();
  await sms.locator('input').fill('1234');
  await sms.getByRole('button', { name: '验证', exact: true }).click();
  await expect(sms.getByText('已验证')).toBeVisible();
  await sms.getByText('确定').click();
  await expect(listed(page)).toHaveCount(2);

  await typeIn(page.locator('#czkNo'), card.id);
  const dialog = await phone.page('html/UI/modal_dialog_input');
  // An empty password gets a message and leaves the dialog open, so that the real one can be typed
  // into it.
  await dialog.getByText('确定').click();
  await expect(phone.top.getByText('请输入密码')).toBeVisible();
  await typeIn(dialog.locator('.ipt'), '123456');
  await expect(page.locator('.value-cards .row')).toContainText('¥500');
  // The card's number stays in the box, but the clerk isn't asked for the password again.
  await tapWhenFree(page, page.locator('#czkNo'));
  // `searchCZK` finds the number among the listed cards and returns before it would ask. A
  // password dialog here would keep the settlement from opening.
  await goOn(page);
  await expect((await phone.page('html/shop/shop_account')).locator('body')).toContainText(/50.*80.*500/s);
  // What the deductions leave is paid in cash: 1000 - 50 - 80 - 500 = 370.
  await payCash(phone);
  expect(Object.fromEntries(bill.payments.map(({ payType, amount }) => [payType, amount]))).toEqual({
    COUPON1: 50,
    COUPON2: 80,
    CASHCARD: 500,
    CASH: 370,
  });
  // Both coupons now carry the bill's id, and the card's 500 are used up.
  expect([typed.billId, guarded.billId, card.balance]).toEqual([bill.id, bill.id, 0]);

  // A new bill for the same store. The spent code is refused there, and the box is cleared.
  const next = await openCheckout(phone, openBill(phone, 1));
  await typeIn(next.locator('#couponNo'), typed.code);
  await expect(phone.top.getByText('【B6WG】该券已使用')).toBeVisible();
  await expect(next.locator('#couponNo')).toHaveValue('');
});

test("no list is sent while the bill's own coupons are not known", async ({ phone }) => {
  const { member, bill, coupon } = customer(phone);
  const [held, typed] = [coupon('满500减50券').code, coupon('新会员30元券').code];
  Object.assign(bill, { memberId: member.id, couponCodes: [held] });
  // Reading the bill's coupons fails until this is cleared further down.
  let loss: Loss = 'request';
  phone.lose('B6ZH', () => loss);
  const page = await openCheckout(phone, bill);
  await expect(page.getByText('获取单据优惠券列表失败，点击重新获取')).toBeVisible();
  await goOn(page);
  await expect(phone.top.getByText('获取单据优惠券列表失败')).toBeVisible();
  await typeIn(page.locator('#couponNo'), typed);
  // Read once for the opening, once for the tap and once for the typed code: each of them tries
  // again before giving up.
  await expect.poll(() => phone.requests('B6ZH').length).toBe(3);
  // A list with the typed code alone would have removed the coupon that the bill already holds.
  expect(sentLists(phone)).toEqual([]);

  // A coupon's code that was just typed is on the bill before the payment.
  loss = undefined;
  await expect(page.getByRole('status')).toBeHidden();
  // The typed code is still in the box. Touching the box and tapping on has to bring it onto the
  // bill, without typing it again.
  await page.locator('#couponNo').focus();
  await goOn(page);
  await expect.poll(() => phone.windows()).toContain('account');
  // Both lists name the coupon the bill already had and put the typed one after it.
  expect(sentLists(phone)).toEqual([`${held},${typed}`, `${held},${typed}`]);
});

test('a code by SMS that nobody gives changes nothing, and a refusal that only looks like its request is shown', async ({
  phone,
}) => {
  const { member, bill, coupon } = customer(phone);
  Object.assign(bill, { memberId: member.id, couponCodes: [coupon('满500减50券').code] });
  const page = await openCheckout(phone, bill);
  await chooseCoupons(phone, page, '满500减50券', '生日100元券');
  const sms = await phone.page('html/shop/coupons_sms');
  await sms.getByText('确定').click();
  // The first tap leaves the codes unfinished, so the page asks whether that is meant; this one
  // confirms it.
  await sms.locator('.surebtn').click();
  await expect.poll(() => sms.isDetached()).toBe(true);

  // From here on the check of a coupon refuses with a text that has to reach the clerk as it is,
  // next to the code she typed.
  phone.answer('B6WG', () => {
    throw new Refusal('该券已于2026-03-25过期');
  });
  await typeIn(page.locator('#couponNo'), 'OLD');
  await expect((await phone.page('html/shop/coupons_sms')).locator('.sheet')).toContainText(/该券已于2026-03-25过期.*OLD/s);
  // Holds for both parts: neither the abandoned choice nor the refused code has changed the bill's
  // coupons.
  expect(sentLists(phone)).toEqual([]);
});

// The worth comes from `worthOf`: 0.85 times 10 is 8.5, with '折' after it in the shop and bare in
// a presale.
for (const [folder, mode, worth] of [
  ['shop', 0, '8.5折'],
  ['presale', 2, '8.5'],
] as const) {
  test(`what the calculation refuses is removed before the ${folder}'s bill goes on`, async ({ phone }) => {
    const { member, bill, coupon } = customer(phone, mode);
    Object.assign(bill, { memberId: member.id, couponCodes: [coupon('会员日85折券').code] });
    const page = await openCheckout(phone, bill);
    await expect(listed(page).locator('.figure')).toHaveText(worth);
    // Two discount coupons on one bill can both be listed, but the calculation doesn't accept them
    // together.
    await typeIn(page.locator('#couponNo'), coupon('老友回归9折券').code);
    await expect(listed(page)).toHaveCount(2);
    expect(phone.requests('B6WI')).toHaveLength(mode ? 1 : 0);
    await goOn(page);
    const refused = await phone.page(`html/${folder}/errorcoupon_validation`);
    await refused.getByRole('button', { name: '移除' }).click();
    await expect(refused.getByText('已全部移除')).toBeVisible();
    // A presale's bill is also released when the clerk goes on to the payment.
    expect(phone.requests(`${checkout}.CheckOutCancel`)).toHaveLength(mode ? 2 : 1);
    // She taps on before the list has been read anew.
    const list = phone.hold('B6ZH');
    await refused.getByText('关闭').click();
    await goOn(page);
    list();
    await expect(listed(page)).toHaveCount(1);
    // The 85% coupon is the one that stays: it leaves 850 of 1000 and so pays 150.
    await expect.poll(() => bill.payments).toContainEqual({ payType: 'COUPON1', amount: 150 });
    await expect.poll(() => phone.windows()).toContain('account');
  });
}

test('a card goes on the bill only with the check that the company asks for', async ({ phone }) => {
  const { bill, card } = customer(phone);
  const { db } = phone.backoffice;
  db.parameters.find(({ code }) => code === '1117')!.value = '1';
  const settings = 'miraBillsService.archives.QuerySysParameterService';
  let isKnown = false;
  // Refuses the question about 1117 until `isKnown` is set, and answers '空' for the other
  // settings.
  phone.answer(settings, ({ text }) => {
    if (text('param_code') !== '1117') return '空';
    if (!isKnown) throw new Refusal('系统繁忙');
    return '1';
  });
  const page = await openCheckout(phone, bill);
  await typeIn(page.locator('#czkNo'), card.id);
  // While the check is unknown, `isValidateCZK` gives the card up, as it can't tell whether a
  // password or a code is needed.
  await expect.poll(() => phone.requests(settings).filter(({ param_code }) => param_code === '1117').length).toBe(2);
  await tapWhenFree(page, page.locator('#czkNo'));

  isKnown = true;
  // The number has to be entered again, because the failed search put no card on the bill.
  await typeIn(page.locator('#czkNo'), card.id);
  const dialog = await phone.page('html/shop/get_czk_sms_cod');
  await dialog.getByText('获取验证码').click();
  await expect(dialog.getByText('等待')).toBeVisible();
  await typeIn(dialog.locator('#code'), '1234');
  await expect(page.locator('.value-cards .row')).toContainText(card.id);
  // One request only, with the code from the dialog: the first attempt never got as far as saving.
  expect(phone.requests(`${checkout}.CheckOutSaveICCardService`)).toMatchObject([{ validateCode: '1234' }]);
  await page.locator('.value-cards').getByLabel('移除').click();
  await expect(page.locator('.value-cards .row')).toHaveCount(0);
  // The card leaves the bill in the back office too, not just the list on the page.
  expect(bill.payments).toEqual([]);
});

test('coupons that are scanned while their member is still being bound all get on the bill', async ({ phone }) => {
  const { member, bill, coupon } = customer(phone);
  const codes = [coupon('新会员30元券').code, coupon('满500减50券').code];
  // The member's binding stays unanswered while both codes are scanned, so each coupon has to wait
  // for it.
  const bind = phone.hold(`${checkout}.CheckOutUpdateVip`);
  const page = await openCheckout(phone, bill);
  await typeIn(page.locator('#vipCardNo'), member.cardNo);
  for (const code of codes) await typeIn(page.locator('#couponNo'), code);
  bind();
  await expect(listed(page)).toHaveCount(2);
  // Each request sends the complete list. Had the second been put together before the first was
  // done, one code would be missing here.
  expect(bill.couponCodes).toEqual(codes);
});

test("member, coupon and card count once, though the answer to each is lost, and the former member's coupon doesn't", async ({
  phone,
}) => {
  test.setTimeout(90_000);
  const { member, bill, coupon, card } = customer(phone);
  const [former, own] = [coupon('满500减50券'), coupon('新会员30元券')];
  Object.assign(bill, { memberId: members(phone)[1]!.id, couponCodes: [former.code] });
  // The service does its work and only the answer is lost. As the list holds a single loss, a
  // second try is answered.
  const loseAnswer = (service: string) => {
    const losses = ['answer' as const];
    phone.lose(`${checkout}.${service}`, () => losses.shift());
  };
  const page = await openCheckout(phone, bill);
  await expect(listed(page)).toHaveCount(1);

  loseAnswer('CheckOutUpdateVip');
  await typeIn(page.locator('#vipCardNo'), member.mobile);
  await expect(page.locator('#vipCardNo')).toHaveValue(member.cardNo);
  // The coupon belonged to the member who was on the bill before, so it goes with her.
  await expect(listed(page)).toHaveCount(0);

  loseAnswer('CheckOutUpdateCoupon');
  await typeIn(page.locator('#couponNo'), own.code);
  // The first request has already put the coupon on the bill. Trying again must not count it
  // twice.
  await reply(phone, '服务器暂时没有响应', '重试');
  await expect(listed(page)).toHaveCount(1);

  loseAnswer('CheckOutSaveICCardService');
  await typeIn(page.locator('#czkNo'), card.id);
  await enter(phone, '请输入储值卡密码', '123456');
  await expect(page.locator('.value-cards .row')).toHaveCount(1);

  await goOn(page);
  await payCash(phone);
  // The coupon pays 30 and the card 500, once each: 1000 - 30 - 500 = 470. The former member's 50
  // isn't taken off.
  expect(bill.payments).toContainEqual({ payType: 'CASH', amount: 470 });
  expect([former.billId, own.billId, card.balance]).toEqual(['', bill.id, 0]);
});

test('a single coupon is answered once its member has confirmed it', async ({ phone }) => {
  const { member, bill, coupon } = customer(phone);
  bill.memberId = member.id;
  const coupon_code = coupon('生日100元券').code;
  // The dialog is opened by itself here and sends its result as the event named in eventName.
  const params = { bill_id: bill.id, depot_id: '101', coupon_code, atype: 1, eventName: 'verified' };
  const dialog = await phone.open('html/shop/coupon_validation', { params });
  await dialog.getByText('获取验证码').click();
  await expect(dialog.getByText('等待')).toBeVisible();
  await typeIn(dialog.locator('#code'), '9999');
  await expect(phone.top.getByText('【B6WG】验证码不正确')).toBeVisible();
  // Starts listening before the right code is typed, because the event could be over otherwise.
  // The promise is awaited only after the typing.
  const answer = dialog.evaluate(() => new Promise((heard) => device.events.on('verified', heard)));
  await typeIn(dialog.locator('#code'), '1234');
  expect(JSON.stringify(await answer)).toContain('生日100元券');
});

test.describe('points against the tag price', () => {
  const service = `${checkout}.CheckOutUpdateIntegralXprice`;

  test('lower what is due, and only those that the box shows are spent', async ({ phone }) => {
    test.setTimeout(90_000);
    const { member, bill } = customer(phone);
    member.points = 1200;
    bill.memberId = member.id;
    const page = await openCheckout(phone, bill, 'tarvon');
    // With 1200 points and a tag price of 1000, 1300 is more than the member has, and 1100 is
    // covered by her points but exceeds the price.
    const refusals = { 1300: '使用返利不能大于会员可用返利1200', 1100: '使用返利不能大于吊牌总金额', '-5': '使用返利不能小于0' };
    for (const [points, message] of Object.entries(refusals)) {
      await typeIn(page.locator('#dzjf'), points);
      await expect(phone.top.getByText(message)).toBeVisible();
    }
    // The page turns these numbers down by itself, without asking the server.
    expect(phone.requests(service)).toEqual([]);

    const losses = ['request' as const];
    // The first request is lost before it reaches the server, so the 300 in the box aren't on the
    // bill yet when the clerk cancels. Going on has to save them.
    phone.lose(service, () => losses.shift());
    await typeIn(page.locator('#dzjf'), '300');
    await reply(phone, '不确定抵吊牌价使用的返利是否已保存', '取消');
    await goOn(page);
    await payCash(phone);
    expect(bill.payments).toEqual([{ payType: 'CASH', amount: 700 }]);
    // The 300 points are spent and the 700 paid in cash earn as many new ones: 1200 - 300 + 700 =
    // 1600.
    expect(member.points).toBe(1200 - 300 + 700);
  });

  test('leave the bill with their member, though the first try fails', async ({ phone }) => {
    const { member, bill } = customer(phone);
    // The bill starts with 50 points on it, which lower the 1000 to 950.
    Object.assign(bill, { memberId: member.id, tagPoints: 50 });
    member.points = 100;
    const page = await openCheckout(phone, bill, 'tarvon');
    await expect(page.locator('#dzjf')).toHaveValue('50');
    await expect(page.locator('.foot-text')).toHaveText('应收¥950');
    const losses = ['request' as const];
    phone.lose(service, () => losses.shift());
    // The points belong to the member who is replaced. Taking them off fails at first, as its
    // request is lost.
    await typeIn(page.locator('#vipCardNo'), members(phone)[1]!.cardNo);
    await reply(phone, '不确定抵吊牌价使用的返利是否已保存', '取消');
    // Tapping on tries again. The amount must be back at 1000 before the settlement opens, or the
    // new customer would gain from another member's points.
    await goOn(page);
    await expect(page.locator('.foot-text')).toHaveText('应收¥1,000');
    await expect.poll(() => phone.windows()).toContain('account');
    expect(bill.tagPoints).toBe(0);
  });
});
