/*
 * Plays a clerk at the cashier's cart in a browser and checks both what the screen shows and what
 * the backoffice has on the bill. A test usually takes the open bill's record from openBill, opens
 * the cart, and acts through the page. That record is live: writing to it changes the bill behind
 * the cart's back, as a colleague would, and the cart learns of it at its next read. Services are
 * held, refused or lost by name, and this has to be arranged before the request in question goes
 * out. Checks on the record poll where the page gives no sign that the server is done.
 */
import type { Frame } from '@playwright/test';
import { findService, Refusal } from '../../../backoffice/server/service';
import { asked, choose, enter, expect, reply, test, typeIn } from '../../../tools/testing';
import { tapAgain, type TestPhone } from '../../../tools/testing/phone';
import { checkout, goods, openBill, payments } from '../fixture';
import { changeShare, evenShares } from './_shares';

/**
 * The options are spread last, so a test that passes params replaces them whole, footer_name
 * included.
 */
const openCart = (phone: TestPhone, options = {}) =>
  phone.open('html/shop/shop_cart_frame', { title: '收银', params: { footer_name: 'shop_cart_footer' }, ...options });

/**
 * The locator is looked up anew at each use. It survives a redraw of the row, and after a deletion
 * it means whichever line now stands at that position, counted from 0.
 */
const line = (cart: Frame, at = 0) => cart.locator('.styles > .line').nth(at);
const typeCode = (cart: Frame, code: string) => typeIn(cart.locator('#searchKey'), code);

/** Taps the checkout button once more. The button takes no tap while the cart is still busy with the last one. */
async function tryAgain(phone: TestPhone, cart: Frame): Promise<void> {
  await expect(cart.getByRole('status')).toBeHidden();
  await tapAgain((await phone.page('base')).getByRole('button', { name: '结账' }));
}

test('a clerk scans and types three codes, changes a quantity and a price, and goes on to the checkout', async ({ phone }) => {
  const [shirt, coat, dress] = goods(phone);
  const cart = await openCart(phone);
  const shell = await phone.page('base');
  await expect(cart.getByText('暂无数据')).toBeVisible();
  await expect(shell.getByRole('button', { name: '结账' })).toBeDisabled();

  await phone.showCode(shirt!.barcode);
  await cart.getByRole('button', { name: '扫码' }).click();
  await expect(cart.locator('.line')).toHaveCount(1);
  // Blanks around a code and small letters must not keep the goods from being found.
  await typeCode(cart, ` ${coat!.barcode.toLowerCase()} `);
  await expect(cart.locator('.line')).toHaveCount(2);
  await typeCode(cart, dress!.barcode);
  await expect(cart.locator('.line')).toHaveCount(3);

  for (let taps = 0; taps < 3; taps++) await line(cart).getByLabel('加').click();
  await line(cart, 1).click();
  await line(cart, 1).getByRole('button', { name: '改价' }).click();
  await enter(phone, '结算价', '99.999');
  // The shirt counts 4 times, once for the scan and three for the taps on plus. The typed 99.999
  // has to become 99.99: rounding to the nearest cent would give 100. The Math.round here only
  // clears the remainder of adding floating-point numbers.
  const due = Math.round((shirt!.price * 4 + 99.99 + dress!.price) * 100) / 100;
  await expect(shell.locator('.foot_sums')).toHaveText(`¥${due.toLocaleString('en-US')}`);

  await shell.getByRole('button', { name: '结账' }).click();
  await expect.poll(() => phone.windows()).toContain('account_cards');
  const bill = openBill(phone);
  expect(bill.lines.map(({ quantity, price }) => [quantity, price])).toEqual([
    [4, shirt!.price],
    [1, 99.99],
    [1, dress!.price],
  ]);
  // Nobody was chosen as clerk in this test, so the whole sale is credited to 3001. The bill must
  // not be left locked by the way to the checkout.
  expect(bill).toMatchObject({ locked: false, clerkShares: [{ clerkId: '3001', percent: 100 }] });
});

test('the box keeps what is typed while a code is on its way, and a code that failed', async ({ phone }) => {
  const [first] = goods(phone);
  const cart = await openCart(phone);
  // Does nothing until a request has arrived. Each B384 request then puts its own resolver here,
  // so a call lets the latest request go on, and a call made too early releases nothing.
  let answer = () => {};
  const isAsked = new Promise<void>((asked) => {
    phone.answer('B384', async ({ text }) => {
      asked();
      await new Promise<void>((resolve) => (answer = resolve));
      if (text('code') !== first!.id) throw new Refusal('没有找到该商品');
      return { V_STYLE_ID: first!.id, V_TYPE: 0 };
    });
  });
  await typeCode(cart, first!.id);
  // The first code must have left the box before the next keys are typed, or they would change the
  // code that is being sent.
  await isAsked;
  // The next code replaces the one that was sent.
  await phone.top.keyboard.type('69');
  answer();
  await expect(line(cart)).toBeVisible();
  // The first answer has arrived by now, with "69" in the box. If it had emptied the box or
  // selected its text, these two digits would leave "01" there instead of "6901".
  await phone.top.keyboard.type('01');
  await expect(cart.locator('#searchKey')).toHaveValue('6901');

  await cart.locator('#searchKey').press('Enter');
  // Waits until the second request has put its resolver into `answer`. Without this the call below
  // could hit the first one, which is already resolved, and the second request would hang.
  await expect.poll(() => phone.requests('B384').length).toBe(2);
  answer();
  await expect(phone.top.getByText('没有找到该商品')).toBeVisible();
  await expect(cart.locator('#searchKey')).toHaveValue('6901');
  expect(openBill(phone).lines.map(({ skuId }) => skuId)).toEqual([first!.id]);
});

test('only the next goods are a gift', async ({ phone }) => {
  const [first, second] = goods(phone);
  const cart = await openCart(phone);
  await (await phone.page('base')).getByRole('button', { name: '赠品' }).click();
  await typeCode(cart, first!.id);
  await expect(line(cart).getByText('赠品')).toBeVisible();
  // The button isn't touched between the two codes: the gift has to end by itself after one piece.
  await typeCode(cart, second!.id);
  await expect(line(cart, 1)).toBeVisible();
  expect(openBill(phone).lines.map(({ isGift }) => isGift)).toEqual([true, false]);
});

test('who says that the next piece is a gift needs not wait for the last one, and the next customer gets none', async ({
  phone,
}) => {
  const [first, second, third] = goods(phone);
  const cart = await openCart(phone);
  const giftButton = (await phone.page('base')).getByRole('button', { name: '赠品' });
  await expect(cart.getByText('暂无数据')).toBeVisible();
  // While B475 is held the added line stays off the screen, although the toast already reports the
  // goods as added. The tap on the gift button falls into this gap, and finishing the first piece
  // must not switch it off again.
  const release = phone.hold('B475');
  await typeCode(cart, first!.id);
  await phone.expectToast('添加商品到购物车成功');
  await giftButton.click();
  release();
  await expect(line(cart)).toBeVisible();
  await typeCode(cart, second!.id);
  await expect(line(cart, 1).getByText('赠品')).toBeVisible();
  const bill = openBill(phone);
  // The first piece was sent before the tap and keeps its price; the tap counts for the second
  // one.
  expect(bill.lines.map(({ isGift }) => isGift)).toEqual([false, true]);

  await tapAgain(giftButton);
  // Ends the sale on the server while the gift button is on. The pull then loads the next
  // customer's bill, and the piece added there has to be sold at its price.
  bill.state = 'settled';
  await phone.pull();
  await expect(cart.getByText('暂无数据')).toBeVisible();
  await typeCode(cart, third!.id);
  await expect(line(cart)).toBeVisible();
  expect(openBill(phone).lines.map(({ isGift }) => isGift)).toEqual([false]);
});

test('a gift whose answer was lost makes nothing else free, and the clerk is told so after the next piece has arrived', async ({
  phone,
}) => {
  const [first, second, third] = goods(phone);
  // The request still reaches the server and just its answer is dropped. So the first piece is
  // stored on the bill as a gift, while the cart can't tell whether it was.
  phone.lose('B501', 'answer');
  const cart = await openCart(phone);
  await expect(cart.getByText('暂无数据')).toBeVisible();
  await (await phone.page('base')).getByRole('button', { name: '赠品' }).click();
  // Keeps the first code waiting, so that the second is typed before the cart knows how the gift
  // went. The gift has to stay with the first code and must not pass to the one behind it.
  const release = phone.hold('B384');
  await typeCode(cart, first!.barcode);
  await typeCode(cart, second!.barcode);
  release();
  await phone.expectToast('添加商品到购物车成功');
  await phone.expectToast('没有收到答复，请核对购物车');
  await typeCode(cart, third!.id);
  await expect(cart.locator('.line')).toHaveCount(3);
  expect(openBill(phone).lines.map(({ isGift }) => isGift)).toEqual([true, false, false]);
});

test('one piece less than one is a piece that comes back, and the way to delete the line is at hand', async ({ phone }) => {
  const bill = openBill(phone, 2);
  const cart = await openCart(phone);
  // The quantity goes from 1 straight to -1, leaving out 0. A quantity below 0 is what marks the
  // line as goods that come back.
  await line(cart).getByLabel('减').click();
  await expect(line(cart).locator('.tag')).toHaveText('退货');
  await line(cart, 1).getByLabel('减').click();
  await line(cart, 1).getByRole('button', { name: '删除' }).click();
  await expect(cart.locator('.line')).toHaveCount(1);
  expect(bill.lines.map(({ quantity }) => quantity)).toEqual([-1]);

  // The lines of a return are those of an earlier sale, and stay as they are.
  bill.type = 3;
  // Two rules are at work: the line's own isReturn takes away plus and minus, and the bill's being
  // a return takes away the delete button.
  bill.lines[0]!.isReturn = true;
  await phone.pull();
  await expect(line(cart).getByLabel(/^[加减]$/)).toHaveCount(0);
  await expect(line(cart).getByText('删除')).toHaveCount(0);
});

test('who goes to the checkout while goods are on their way to the bill takes them along', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  await expect(line(cart)).toBeVisible();
  let answer = () => {};
  const isHeld = new Promise<void>((resolve) => (answer = resolve));
  phone.answer('B384', async ({ text }) => isHeld.then(() => ({ V_STYLE_ID: text('code'), V_TYPE: 0 })));
  await typeCode(cart, goods(phone)[1]!.id);
  // The new goods are still held at this point. The checkout has to wait for them instead of going
  // on with the one line that is on the screen.
  await (await phone.page('base')).getByRole('button', { name: '结账' }).click();
  answer();
  const next = await phone.page('html/shop/shop_account_cards');
  // The second line's price can be read here because the checkout page opens after the goods have
  // reached the bill.
  await expect(next.locator('.foot-text')).toContainText(`¥${bill.lines[0]!.price + bill.lines[1]!.price}`);
});

test('each line shows what goes with it, and leads there', async ({ phone }) => {
  openBill(phone, 30);
  const cart = await openCart(phone);
  const strip = (at: number) => line(cart, at).getByLabel('搭配款式');
  const asked = () => phone.requests('com.kelo.app.service_style.QueryStycolverAllotService');
  for (const at of [0, 1]) await expect(strip(at).locator('.photo').first()).toBeVisible();
  // With 30 lines, far fewer requests show that styles are loaded for lines near the screen and
  // not for the whole bill.
  expect(asked().length).toBeLessThan(15);
  // A line that is redrawn before it comes into view gets its matching styles all the same.
  await line(cart, 29).locator('.tick').dispatchEvent('click');
  // The event above was dispatched without scrolling. A real click would have scrolled the line
  // into view first, and its styles might have been loaded before the redraw that is tested here.
  await line(cart, 29).scrollIntoViewIfNeeded();
  await expect(strip(29).locator('.photo').first()).toBeVisible();
  const matches = await phone.opened('html/style/style_allots', () => strip(29).click());
  await expect(matches.locator('.row').first()).toBeVisible();
  // No style colour is asked for twice: lines of the same colour share one remembered promise,
  // even while its answer is on the way.
  expect(new Set(asked().map(({ stycolver_id }) => stycolver_id)).size).toBe(asked().length);
});

test('who leaves at once finds all that she has entered on the bill', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  await expect(line(cart)).toBeVisible();
  const change = `${checkout}.UpdateRetailsubTmp`;
  const releases = [phone.hold(change), phone.hold('B384')];
  const more = line(cart).getByLabel('加');
  await more.click();
  // The first change has to be on its way before the next taps, so that these come while a request
  // is held and can't simply be part of it.
  await expect.poll(() => phone.requests(change).length).toBe(1);
  for (let taps = 0; taps < 2; taps++) await tapAgain(more);
  await typeCode(cart, goods(phone)[1]!.barcode);
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  for (const release of releases) release();
  // The quantity 4 is the 1 from the start plus three taps, of which two were made while the first
  // change was held. The 1 is the code that was still being looked up when the clerk pressed back.
  await expect.poll(() => bill.lines.map(({ quantity }) => quantity)).toEqual([4, 1]);
});

test('a quantity that the server refuses goes back to what it was', async ({ phone }) => {
  openBill(phone, 1);
  const cart = await openCart(phone);
  phone.answer(`${checkout}.UpdateRetailsubTmp`, () => {
    throw new Refusal('林静怡正在收银，请稍后再试');
  });
  await line(cart).getByLabel('加').click();
  await expect(phone.top.getByText('正在收银')).toBeVisible();
  await expect(line(cart).locator('.ipt')).toHaveText('1');
  // The total in the window around the cart has to follow the quantity back, because it was raised
  // together with it.
  await expect((await phone.page('base')).locator('.foot_nums')).toHaveText('1');
  // If the quantity can't be read, its change isn't sent either: the clerk doesn't wait for two answers.
  phone.lose('B475', 'request');
  await tapAgain(line(cart).getByLabel('加'));
  await phone.expectToast('服务器暂时没有响应');
  await expect(line(cart).locator('.ipt')).toHaveText('1');
  // The one request is the refused change from before. The cart reads the lines before it sends a
  // change, and as that read got lost, the second tap sends nothing.
  expect(phone.requests(`${checkout}.UpdateRetailsubTmp`)).toHaveLength(1);
});

test('amounts are rounded as the store does it', async ({ phone }) => {
  const bill = openBill(phone, 2);
  Object.assign(bill.lines[0]!, { price: 9.9 });
  Object.assign(bill.lines[1]!, { price: 10.5, quantity: 2 });
  // Opens the cart again for each case, so that it reads the settings that were changed just
  // before.
  const total = async () => {
    await openCart(phone);
    return (await phone.page('base')).locator('.foot_sums');
  };
  // 9.9 + 2 × 10.5 = 30.9.
  await expect(await total()).toHaveText('¥30.9');
  phone.setParameter('5013', '0');
  phone.setParameter('5012', '1');
  // Each price is rounded before it is multiplied: 9.9 becomes 9 and 10.5 becomes 10, so 9 + 2 ×
  // 10 = 29. Rounding down the sum alone would give 30.
  await expect(await total()).toHaveText('¥29');
  phone.setParameter('5012', '4');
  // Setting 5013 is still "0" here, and yet the decimals stay: with this kind of rounding the
  // number of decimals has no effect.
  await expect(await total()).toHaveText('¥30.9');
});

test('goods without a tick are sold too, and the clerk hears of it before the customer pays', async ({ phone }) => {
  openBill(phone, 2);
  const cart = await openCart(phone);
  const shell = await phone.page('base');
  await line(cart).locator('.tick').click();
  // The footer counts ticked lines, so it falls from 2 to 1 while the bill itself keeps both.
  await expect(shell.locator('.foot_nums')).toHaveText('1');
  await shell.getByRole('button', { name: '结账' }).click();
  await reply(phone, '有1件商品没有勾选', '返回');
  expect(phone.requests('BBJ7')).toEqual([]);
  await tryAgain(phone, cart);
  await reply(phone, '有1件商品没有勾选', '一起结账');
  await expect.poll(() => phone.windows()).toContain('account_cards');
});

test('what speaks against the sale stops it, and the bill is free for colleagues again', async ({ phone }) => {
  const bill = openBill(phone, 1);
  // More than 99 pieces, for the second warning further down. The refused stock comes first and
  // hides it until the stock check passes.
  bill.lines[0]!.quantity = 100;
  const cart = await openCart(phone);
  phone.answer(`${checkout}.CheckOutStock`, () => {
    throw new Refusal('库存不足');
  });
  await (await phone.page('base')).getByRole('button', { name: '结账' }).click();
  await asked(phone, '库存不足');
  // The question is still open here, and the bill is already free. The single lock request shows
  // that the cart had really asked for the lock, so "not locked" isn't merely a bill that was left
  // alone.
  expect([bill.locked, phone.requests(`${checkout}.CheckOutUpdateLock`).length]).toEqual([false, 1]);
  await reply(phone, '库存不足');

  phone.answer(`${checkout}.CheckOutStock`, () => ({}));
  await tryAgain(phone, cart);
  await reply(phone, '当前零售单有1个货号的数量超过99件', '取消');
  // Polled, because the bill is given back after the clerk has answered.
  await expect.poll(() => bill.locked).toBe(false);
  expect(await phone.windows()).not.toContain('account_cards');
});

/** Stores a payment on the phone, as the payment page does. */
const keepPayment = (phone: TestPhone, bill_id: string) =>
  phone.top.evaluate((payment) => window.phone!.store.set('_pay_info_', payment), JSON.stringify({ bill_id }));

test('a payment that this phone has broken off is cancelled, but never while nobody knows how it stands', async ({ phone }) => {
  const bill = openBill(phone, 1);
  // As long as this is false, the server is busy and the payment may have gone through, so it must
  // not be cancelled. ORDERNOTEXIST is a definite answer, after which the cancel may be sent.
  let isKnown = false;
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal(isKnown ? 'ORDERNOTEXIST' : '系统繁忙');
  });
  const cart = await openCart(phone);
  await keepPayment(phone, bill.id);
  await expect(line(cart)).toBeVisible();
  await expect.poll(() => phone.requests(`${payments}ExceptionRepay`).length).toBe(1);
  isKnown = true;
  // A cancel that didn't reach the server is sent again.
  phone.lose(`${payments}CancelPay`, 'request');
  // Each added piece makes the cart ask about the payment again. The cancel of the first round is
  // lost on the way, so the second round has to send another.
  for (const count of [1, 2]) {
    await typeCode(cart, goods(phone)[count]!.id);
    await expect.poll(() => phone.requests(`${payments}CancelPay`).length).toBe(count);
  }
  await typeCode(cart, goods(phone)[3]!.id);
  await expect(cart.locator('.line')).toHaveCount(4);
  // One inquiry came while the state was unknown and one in each round of the loop, which makes 3.
  // The last piece adds none, since the payment is done with once a cancel has got through.
  expect(phone.requests(`${payments}ExceptionRepay`)).toHaveLength(3);
});

test("who opens the cashier leaves a colleague's payment alone, and hears who is at it", async ({ phone }) => {
  const bill = openBill(phone, 1);
  const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000;
  // The colleague's phone has been silent for a while, but her customer can still pay by the link.
  Object.assign(bill, { locked: true, lockedBy: '3002', lockedAt: minutesAgo(4) });
  // The payment below holds this same object, so a new openedAt ages the link on the server too.
  const link = { openedAt: minutesAgo(9) };
  const { payments: begun } = phone.backoffice.db;
  begun.push({ id: 'P1', billId: bill.id, storeId: '101', payType: 'WXPAY', amount: 100, state: 'waiting', link });
  const cart = await openCart(phone);
  await expect(cart.getByText('沈佳慧正在收银，请稍后再试')).toBeVisible();
  // A link opened 9 minutes ago still keeps others off the bill; at 11 minutes it no longer does.
  link.openedAt = minutesAgo(11);
  await cart.getByText('重试').click();
  await expect(line(cart)).toBeVisible();
  await expect.poll(() => phone.requests(`${payments}ExceptionRepay`).length).toBe(1);
  await typeCode(cart, goods(phone)[1]!.id);
  await expect(line(cart, 1)).toBeVisible();
  // This phone has asked about the payment, but it didn't begin it. So the payment stays as it is,
  // and no cancel goes out even when goods are added.
  expect([begun.length, phone.requests(`${payments}CancelPay`)]).toEqual([1, []]);
});

test('who comes back from a payment that went through hears that the sale is still to be made', async ({ phone }) => {
  const bill = openBill(phone, 1);
  await openCart(phone);
  await (await phone.page('base')).getByRole('button', { name: '结账' }).click();
  await phone.page('html/shop/shop_account_cards');
  // The payment goes through while the checkout page is open. The backoffice knows it as paid and
  // the phone remembers having begun it, and the cart brings the two together when the clerk comes
  // back.
  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', payType: 'WXPAY', amount: 100, state: 'paid' });
  await keepPayment(phone, bill.id);
  await phone.back();
  await phone.expectToast('顾客已经付款，请继续结账');
});

test('goods that the bill takes no more are refused with the reason', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  await expect(line(cart)).toBeVisible();
  // Added after the cart has shown its line, so the page doesn't know of the payment and it is the
  // server that turns the goods away.
  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', payType: 'WXPAY', amount: 100, state: 'paid' });
  await typeCode(cart, goods(phone)[1]!.id);
  await phone.expectToast('添加商品到购物车失败：顾客正在付款或已付款，单据不允许修改');
});

test('what a colleague has changed is seen before it is sold, made cheaper or overwritten', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  const shell = await phone.page('base');
  await expect(line(cart)).toBeVisible();
  // The screen still shows 1. The tap on plus must neither send 2, which would undo the
  // colleague's change, nor add to the 3 before the clerk has seen it.
  bill.lines[0]!.quantity = 3;
  await line(cart).getByLabel('加').click();
  await phone.expectToast('数量已变为3，请核对');
  await expect(line(cart).locator('.ipt')).toHaveText('3');
  await line(cart).getByLabel('加').click();
  // The second tap starts from the 3 that is now on the screen, which makes 4.
  await expect.poll(() => bill.lines[0]!.quantity).toBe(4);

  // On a bill that is open already, this adds one more line, as a colleague would. With the 4
  // pieces of the first line it makes the 5 that the question names.
  openBill(phone, 1);
  await shell.getByRole('button', { name: '折扣' }).click();
  await enter(phone, '整单折扣', '0.5');
  await reply(phone, '现在共5件', '返回');
  await expect(cart.locator('.line')).toHaveCount(2);
  expect(phone.requests(`${checkout}.MiraBillsBatchUpdateRetailsubTmp`)).toEqual([]);

  // Another line with one piece: 4 + 1 + 1 = 6. The question has to come before the bill is
  // locked, hence no lock request below.
  openBill(phone, 1);
  await tryAgain(phone, cart);
  await reply(phone, '现在共6件', '返回');
  expect(phone.requests(`${checkout}.CheckOutUpdateLock`)).toEqual([]);

  // 9999 + 1 + 1 = 10001 pieces, more than the stock, so that the line's warning can be checked as
  // well.
  bill.lines[0]!.quantity = 9999;
  await shell.getByRole('button', { name: '挂单' }).click();
  await reply(phone, '现在共10001件', '返回');
  // The clerk sees that a colleague has put more on the bill than is in stock.
  await expect(line(cart).getByText('库存不足')).toBeVisible();
  // Back to 4 + 1 + 1 = 6, which differs from the 10001 that the clerk saw last. So voiding asks
  // again.
  bill.lines[0]!.quantity = 4;
  await shell.getByRole('button', { name: '作废' }).click();
  await reply(phone, '确定要整单作废');
  await reply(phone, '现在共6件', '返回');
  expect(phone.requests(`${checkout}.CheckOutDelete`)).toEqual([]);
  // Nothing has changed since the clerk was shown 6 pieces, so this time no question stands in the
  // way.
  await tryAgain(phone, cart);
  await expect.poll(() => phone.windows()).toContain('account_cards');
});

test('a bill that a colleague has sold gives way to the next one', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  await expect(line(cart)).toBeVisible();
  // The cart doesn't notice at once: the discount can still be entered, and the check that follows
  // it finds the bill gone.
  bill.state = 'settled';
  await (await phone.page('base')).getByRole('button', { name: '折扣' }).click();
  await enter(phone, '整单折扣', '0.5');
  await phone.expectToast('单据已不存在');
  await expect(cart.getByText('暂无数据')).toBeVisible();
});

test('a bill stays locked for nobody, whichever answer is lost on the way to the checkout', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const cart = await openCart(phone);
  await expect(line(cart)).toBeVisible();
  for (const service of ['CheckOutUpdateLock', 'CheckOutCancel']) {
    // Two different losses: the lock's answer is dropped after the server has locked the bill,
    // while CheckOutCancel doesn't reach the server at all. In both cases the cart has to stay
    // where it is and leave the bill unlocked.
    phone.lose(`${checkout}.${service}`, service === 'CheckOutCancel' ? 'request' : 'answer');
    await tryAgain(phone, cart);
    await phone.expectToast('没有收到答复，请重试');
    await expect.poll(() => bill.locked).toBe(false);
    expect(await phone.windows()).not.toContain('account_cards');
  }
});

test('whatever became of a change whose answer was lost, the cart shows it', async ({ phone }) => {
  openBill(phone, 1);
  const cart = await openCart(phone);
  for (const service of [`${checkout}.UpdateRetailsubTmp`, 'B501']) phone.lose(service, () => 'answer');
  await line(cart).getByLabel('加').click();
  await expect.poll(() => phone.requests('B475').length).toBeGreaterThan(2);
  // The change was made although its answer got lost, so reading the lines again gives 2. Going
  // back to 1 would show the clerk a wrong quantity.
  await expect(line(cart).locator('.ipt')).toHaveText('2');
  await phone.expectToast('没有收到答复，可能已经成功');
  await typeCode(cart, goods(phone)[0]!.id);
  await expect(phone.top.getByText('请核对购物车')).toBeVisible();
  await expect(cart.locator('.line')).toHaveCount(2);
  // The next scan replaces the code.
  const isSelected = () =>
    cart.locator('#searchKey').evaluate((box: HTMLInputElement) => box.selectionEnd! > box.selectionStart!);
  expect(await isSelected()).toBe(true);

  // Unlike before, the change doesn't reach the server now, so the quantity has to fall back to 2.
  await phone.network('lost');
  await line(cart).getByLabel('加').click();
  await phone.expectToast('网络异常,请求中断');
  await expect(line(cart).locator('.ipt')).toHaveText('2');
  await phone.pull();
  await expect(cart.getByText('网络异常,请求中断')).toBeVisible();
  await phone.network('good');
  await cart.getByText('重试').click();
  await expect(line(cart)).toBeVisible();
});

/**
 * One service answers for the store's settings, told apart by param_code. Held without a filter,
 * it leaves all of them unanswered.
 */
const settings = 'miraBillsService.archives.QuerySysParameterService';

test('a cart that is refreshed twice asks for the bill first, and sells while the settings get no answer', async ({ phone }) => {
  const cart = await openCart(phone);
  await expect(cart.getByText('暂无数据')).toBeVisible();
  await expect(cart.getByRole('status')).toBeHidden();
  // The release isn't kept: the settings get no answer until the test ends, and the sale has to
  // work without it.
  phone.hold(settings);
  const release = phone.hold('B474');
  const { requests } = phone.backoffice;
  const known = requests.length;
  // Both refreshes start in one call inside the page, so the second begins before the first can
  // have had an answer.
  await cart.evaluate(() => {
    for (const refresh of ['retry', 'refresh']) core.Vek.eval(refresh)();
  });
  await expect(cart.locator('.styles')).toHaveClass(/loading/);
  await expect((await phone.page('base')).getByRole('button', { name: '结账' })).toBeDisabled();
  release();
  await typeCode(cart, goods(phone)[0]!.id);
  await expect(line(cart)).toBeVisible();
  // Leaves out what was asked before the refreshes. A setting appears by its code, other requests
  // by their service's name.
  const asked = requests.slice(known).map(({ name, params }) => params.param_code ?? name);
  expect(asked[0]).toBe('B474');
  // Two refreshes in a row must not ask twice for a setting whose answer is still awaited.
  expect(asked.filter((one) => one === '5066')).toHaveLength(1);
});

test('who pulls the cart down waits no longer for a setting that gets no answer', async ({ phone }) => {
  openBill(phone, 1);
  const asked: string[] = [];
  // The filter keeps the log as well: push returns the new length, which is truthy, so the code is
  // noted before the rest decides. Just the first request for 5066 is held; the one that follows
  // the pull gets its answer.
  phone.hold(
    settings,
    ({ text }) =>
      asked.push(text('param_code')) && text('param_code') === '5066' && asked.filter((code) => code === '5066').length === 1,
  );
  const cart = await openCart(phone);
  await expect.poll(() => asked).toContain('5066');
  await expect(line(cart)).toBeHidden();
  await phone.pull();
  await expect(line(cart)).toBeVisible();
  await expect(cart.getByRole('status')).toBeHidden();
});

test('the store sells while other settings are on their way, and the lines follow them', async ({ phone }) => {
  const late = ['5083', '5036'];
  for (const code of late) phone.setParameter(code, '1');
  openBill(phone, 1);
  // On the first load the clerks' setting isn't known yet, so the settings are asked for all at
  // once, and holding these two doesn't delay the others.
  const release = phone.hold(settings, ({ text }) => late.includes(text('param_code')));
  const cart = await openCart(phone);
  const shell = await phone.page('base');
  await typeCode(cart, goods(phone)[1]!.id);
  await expect(line(cart, 1)).toBeVisible();
  await expect(shell.getByRole('button', { name: '结账' })).toBeEnabled();
  release();
  // With 5083 at "1" the line asks for its floor, and with 5036 at "1" the gift button goes. Both
  // must show up without another load by the clerk.
  await expect(line(cart).getByText('选择购买楼层')).toBeVisible();
  await expect(shell.getByRole('button', { name: '赠品' })).toBeHidden();
});

test('a setting that the server refuses stops no sale', async ({ phone }) => {
  openBill(phone, 1);
  phone.answer(settings, (ask) => {
    // The refusal carries no reason, so the toast has to come from the cart's own text for 5012.
    // The other settings get their usual answer.
    if (ask.text('param_code') === '5012') throw new Refusal('');
    return findService(settings)!.handler(ask);
  });
  const cart = await openCart(phone);
  await phone.expectToast('获取收款金额四舍五入类型设置失败');
  await expect(line(cart)).toBeVisible();
});

test('clerks share a SKU: saved shares stay, and all of them make 100', async ({ phone }) => {
  const bill = openBill(phone, 1);
  const [sold] = bill.lines;
  Object.assign(sold!, {
    clerkId: '3001',
    clerkShares: [
      { clerkId: '3001', percent: 70 },
      { clerkId: '3002', percent: 30 },
    ],
  });
  phone.setParameter('5066', '2');
  const cart = await openCart(phone);
  await line(cart).locator('.sku-clerk').click();
  const shares = await phone.page('html/shop/select_sku_clerk');
  const shown = () => shares.locator('.share').evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  await expect.poll(shown).toEqual(['70.00', '30.00']);
  await shares.locator('.share').first().fill('60');
  await shares.locator('.share').first().blur();
  // The next share takes the difference: 100 - 60 = 40.
  expect(await shown()).toEqual(['60.00', '40.00']);
  await shares.locator('.row').nth(2).click();
  // A third clerk divides the 100 anew, and the typed 60 and 40 are given up. The first share
  // takes the odd hundredth.
  expect(await shown()).toEqual(['33.34', '33.33', '33.33']);
  const confirm = shares.getByText('确定');
  for (const at of [0, 1, 2]) await shares.locator('.row').nth(at).click();
  // With nobody chosen there is nothing to confirm. Choosing the three again, in the same order,
  // gives the same shares.
  await expect(confirm).toHaveClass(/disabled/);
  for (const at of [0, 1, 2]) await tapAgain(shares.locator('.row').nth(at));
  await expect(confirm).not.toHaveClass(/disabled/);
  await confirm.click();
  await expect.poll(() => sold!.clerkShares!.map(({ percent }) => percent)).toEqual([33.34, 33.33, 33.33]);
  await expect(line(cart).locator('.sku-clerk')).toContainText('、');
});

test('where each line has a clerk of its own, none may be missing', async ({ phone }) => {
  const bill = openBill(phone, 1);
  phone.setParameter('5066', '1');
  const cart = await openCart(phone);
  await (await phone.page('base')).getByRole('button', { name: '结账' }).click();
  await expect(phone.top.getByText('存在商品尚未选择营业员，请先选择！')).toBeVisible();
  await line(cart).getByText('选择营业员').click();
  await choose(phone, '沈佳慧');
  await expect(line(cart).getByText('沈佳慧')).toBeVisible();
  // Goods that are added later are credited to the clerk who adds them.
  await typeCode(cart, goods(phone)[1]!.id);
  await expect(line(cart, 1).getByText('林静怡')).toBeVisible();
  // The first line has the clerk who was chosen by hand, the second the one who is logged in.
  expect(bill.lines.map(({ clerkId }) => clerkId)).toEqual(['3002', '3001']);
});

test('in one edition the stock is that of the store that sells the bill', async ({ phone }) => {
  openBill(phone, 1).sellingStoreId = '102';
  const cart = await openCart(phone, { edition: 'vuq' });
  await expect(line(cart)).toBeVisible();
  // Looks at the latest request, and is polled, because the right store may be asked for after the
  // line is already visible.
  const asked = () => phone.requests('Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo').at(-1)?.department_id;
  await expect.poll(asked).toBe('102');
});

test('shares always make 100', () => {
  // 10000 hundredths divided by 7 give 1428 each. Six of these make 8568, and the first share
  // takes the remaining 1432, which is 14.32.
  expect(evenShares(7)).toEqual([14.32, 14.28, 14.28, 14.28, 14.28, 14.28, 14.28]);
  // A case without a fourth entry expects undefined, since a share would fall below 0: 120 leaves
  // -20 for the partner, and 95 beside the untouched 10 leaves -5. In the third case the partner
  // of the last share is the first one: 100 - 33.33 - 33.3 = 33.37.
  const cases: [shares: number[], at: number, value: number, changed?: number[]][] = [
    [[50, 50], 0, 70, [70, 30]],
    [[50, 50], 1, 120],
    [[33.34, 33.33, 33.33], 2, 33.3, [33.37, 33.33, 33.3]],
    [[60, 30, 10], 0, 95],
    [[100], 0, 20, [100]],
  ];
  for (const [shares, at, value, changed] of cases) expect(changeShare(shares, at, value)).toEqual(changed);
});

test('a presale is the same cart with its own bill, and asks how the customer was won', async ({ phone }) => {
  const bill = openBill(phone, 1, 2);
  // The cart reads this setting in a presale only.
  phone.setParameter('5092', '1');
  const params = { footer_name: 'presale_shop_cart_footer', makeup: '2' };
  const cart = await phone.open('html/presale/shop_cart_frame', { title: '无货预售', params });
  const shell = await phone.page('base');
  await expect(line(cart)).toBeVisible();
  await shell.getByRole('button', { name: '结账' }).click();
  await expect(phone.top.getByText('请选择成交渠道！')).toBeVisible();
  await cart.getByText('成交渠道').click();
  await choose(phone, '直播');
  await expect(cart.getByText('直播')).toBeVisible();
  await shell.getByRole('button', { name: '整单折扣' }).click();
  await enter(phone, '整单折扣', '0.5');
  // The line has one piece, so a rate of 0.5 makes the total half the price on its tag.
  await expect(shell.locator('.foot_sums')).toHaveText(`¥${bill.lines[0]!.tagPrice / 2}`);
  await shell.getByRole('button', { name: '结账' }).click();
  await expect.poll(() => phone.windows()).toContain('account_cards');
});

test('a presale is checked out once it has been read and has goods', async ({ phone }) => {
  // A bill without goods, so that the remark and the checkout can be told apart: the first needs a
  // bill that has been read, the second needs goods on it too.
  openBill(phone, 0, 2);
  const recover = phone.refuse('B484', '系统繁忙');
  const params = { footer_name: 'presale_shop_cart_footer', makeup: '2' };
  const cart = await phone.open('html/presale/shop_cart_frame', { title: '无货预售', params });
  const shell = await phone.page('base');
  const checkout = shell.getByRole('button', { name: '结账' });
  const remark = shell.getByRole('button', { name: '备注' });
  await expect(cart.getByText('系统繁忙')).toBeVisible();
  // A new remark would replace one that the clerk hasn't seen.
  await expect(remark).toBeDisabled();
  recover();
  await cart.getByText('重试').click();
  await expect(remark).toBeEnabled();
  await expect(checkout).toBeDisabled();
  await typeCode(cart, goods(phone)[0]!.id);
  await expect(checkout).toBeEnabled();
});

test('a whole bill is voided from the footer once the clerk is sure', async ({ phone }) => {
  const bill = openBill(phone, 2);
  const release = phone.hold('B484');
  const cart = await openCart(phone);
  const shell = await phone.page('base');
  // The clerk can't void a bill that she hasn't seen.
  await expect(shell.getByRole('button', { name: '作废' })).toBeDisabled();
  release();
  // The first round backs out and must leave both lines, which the second round checks again
  // before it voids the bill.
  for (const [answer, left] of [
    ['取消', 2],
    ['确定', 0],
  ] as const) {
    await expect(cart.locator('.line')).toHaveCount(2);
    await tapAgain(shell.getByRole('button', { name: '作废' }));
    await reply(phone, '确定要整单作废', answer);
    await expect(cart.locator('.line')).toHaveCount(left);
  }
  await expect(shell.getByRole('button', { name: '结账' })).toBeDisabled();
  await typeCode(cart, goods(phone)[2]!.id);
  await expect(cart.locator('.line')).toHaveCount(1);
  expect(phone.backoffice.db.bills).not.toContain(bill);
  // The goods went onto a new bill, which holds nothing but them.
  expect(openBill(phone).lines).toHaveLength(1);
});

test("a presale gives goods away until the switch is off, and is voided from the header's menu", async ({ phone }) => {
  const bill = openBill(phone, 0, 2);
  const params = { footer_name: 'shop_cart_footer', rightBtnIcon: 'icon-f311', makeup: '2' };
  const cart = await phone.open('html/presale/shop_cart_frame', { title: '无货预售', params });
  const shell = await phone.page('base');
  await cart.locator('.ch-free').click();
  // This footer shows nothing but the checkout in a presale, so gifts are switched on in the page
  // and voiding is found in the header's menu.
  await expect(shell.locator('#footer button:visible')).toHaveText(['结账']);
  // The switch was tapped once for both pieces. In an ordinary sale the gift would have ended
  // after the first.
  for (const [at, { id }] of goods(phone).slice(0, 2).entries()) {
    await typeCode(cart, id);
    await expect(line(cart, at).getByText('赠品')).toBeVisible();
  }
  const voidBill = async () => {
    await shell.locator('.rig-btn').click();
    await choose(phone, '整单作废', 'html/UI/slide_menu_right');
  };
  // The clerk can't void a bill that isn't shown.
  const recover = phone.refuse('B475', '系统繁忙');
  await phone.pull();
  await expect(cart.getByText('系统繁忙')).toBeVisible();
  // The menu opens even while the cart shows an error. The cart must then say that the bill wasn't
  // read, and not ask whether to void it.
  await voidBill();
  await phone.expectToast('没有读到单据，请重试');
  recover();
  await cart.getByText('重试').click();
  await expect(line(cart, 1)).toBeVisible();
  await voidBill();
  await reply(phone, '确定要整单作废');
  await expect(cart.getByText('暂无数据')).toBeVisible();
  // The voided bill is gone, so the presale goes on with another one.
  expect(openBill(phone, 0, 2).id).not.toBe(bill.id);
});
