/*
 * Drives the cart in a browser through what a clerk may have to settle before paying: parking a
 * bill and taking it back, floors, mall activities, reasons, shifts, selling stores and gifts. A
 * test prepares a bill and the parameters in the phone's backoffice, arranges lost, held or
 * altered answers, and only then opens the cart. It checks what the pages show as well as the
 * bills, the stock and the requests sent. Bills are live objects shared with the backoffice, so a
 * test can change one while a page is open and read the result from it afterwards.
 */
import type { Frame } from '@playwright/test';
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { stockOf } from '../../../backoffice/goods/shelves';
import { findService } from '../../../backoffice/server/service';
import { asked, choose, enter, expect, type Loss, reply, tapBar, test, typeIn } from '../../../tools/testing';
import type { Opening, TestPhone } from '../../../tools/testing/phone';
import { goOn, payCash, tapWhenFree } from '../checkout/fixture';
import { checkout, goods, members, openBill, sellersOf } from '../fixture';

/**
 * The given opening is spread last, so its params replace the default ones as a whole and are not
 * merged with them. The cart is handed back only after its loading class is gone. The buttons are
 * looked up in the base page, not in the cart's own frame, which is why press and shell go
 * together.
 */
async function openCart(phone: TestPhone, opening: Opening = {}, isPresale = false) {
  const params = isPresale ? { footer_name: 'presale_shop_cart_footer', makeup: '2' } : { footer_name: 'shop_cart_footer' };
  const cart = await phone.open(`html/${isPresale ? 'presale' : 'shop'}/shop_cart_frame`, { title: '收银', params, ...opening });
  const shell = await phone.page('base');
  await expect(cart.locator('.styles')).not.toHaveClass(/loading/);
  return { cart, shell, press: (name: string) => tapWhenFree(cart, shell.getByRole('button', { name })) };
}

const line = (cart: Frame, at = 0) => cart.locator('.line').nth(at);

/**
 * Expects that the checkout has already been pressed: it picks up the page of cards, goes on from
 * there and pays in cash.
 */
async function sell(phone: TestPhone): Promise<void> {
  await goOn(await phone.page('html/shop/shop_account_cards'));
  await payCash(phone);
}

for (const edition of ['base', 'vuq']) {
  test(`a parked bill is taken back and sold once, in edition ${edition}`, async ({ phone }) => {
    test.setTimeout(90_000);
    const { db } = phone.backoffice;
    const [member, sku] = [members(phone)[0]!, goods(phone)[0]!];
    const bill = Object.assign(openBill(phone, 2), { memberId: member.id, isSellerChosen: true });
    // Destructuring copies the number now, before the sale, so the later comparison with onHand -
    // 1 has a fixed starting point.
    const { onHand } = stockOf(db, '101', sku.id);
    const { cart, shell, press } = await openCart(phone, { edition });
    // A bill can't be taken back while the cart still holds lines. The button is pressed further
    // down, once parking has emptied the cart.
    await expect(shell.getByRole('button', { name: '取单' })).toBeDisabled();
    await press('挂单');
    const form = await phone.page('html/shop/keep_order');
    await expect(form.locator('#phone')).toHaveValue(member.mobile);
    await form.locator('#phone').click();
    await expect(phone.top.getByText('取单手机号为会员手机号,不能修改')).toBeVisible();
    // The first confirmation has no remark yet and must be turned down, with the form still open
    // for the second one.
    await form.getByText('确定').click();
    await expect(phone.top.getByText('挂单备注不能为空')).toBeVisible();
    await form.locator('#remark').fill('去试衣间了');
    await tapWhenFree(form, form.getByText('确定'));
    await expect(cart.getByText('暂无数据')).toBeVisible();

    await press('取单');
    const card = (await phone.page('html/shop/keep_order_list')).locator('.card', { hasText: '去试衣间了' });
    await expect(card).toContainText(member.mobile);
    await expect(card.locator('.row')).toHaveCount(2);
    await card.getByRole('button', { name: '取单' }).click();
    await expect(cart.locator('.line')).toHaveCount(2);
    // Waits until the list's window has closed and only the cart's is left, so that the checkout
    // isn't pressed under it.
    await expect.poll(() => phone.windows()).toEqual(['test']);
    await press('结账');
    await sell(phone);
    expect(bill.state).toBe('settled');
    expect(stockOf(db, '101', sku.id).onHand).toBe(onHand - 1);
    // Number(true) is 1 and Number(false) is 0: edition base sends B482 once, and vuq doesn't send
    // it at all.
    expect(phone.requests('B482')).toHaveLength(Number(edition === 'base'));
    // The list is opened afresh after the sale. The other parked bill, 等家人, must still be there,
    // which shows that only the bill that was taken back has left the list.
    const rest = await phone.open('html/shop/keep_order_list', { title: '取单', edition, params: { department_id: '101' } });
    await expect(rest.locator('.card', { hasText: '等家人' })).toBeVisible();
    await expect(rest.locator('.card', { hasText: '去试衣间了' })).toHaveCount(0);
  });
}

test('a bill is parked and taken back once, though no answer comes, and the back key leaves no parking half done', async ({
  phone,
}) => {
  test.setTimeout(90_000);
  const bill = openBill(phone, 1);
  const { cart, press } = await openCart(phone);
  const parking = `${checkout}.CheckOutUpdateKeep`;
  // The request is kept waiting until fail() is called, and only then gets a 502. That leaves time
  // to press the back key while the parking is under way.
  const fail = phone.hold(
    parking,
    () => true,
    () => new Response('', { status: 502 }),
  );
  const park = async () => {
    const form = await phone.opened('html/shop/keep_order', () => press('挂单'));
    await form.locator('#remark').fill('去试衣间了');
    await form.getByText('确定').click();
    return form;
  };
  const form = await park();
  await expect.poll(() => phone.requests(parking)).toHaveLength(1);
  // With the request still pending, the back key brings only a message. The form closes after the
  // failure has been reported.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  fail();
  await phone.expectToast('没有收到答复，可能已经成功');
  // The cart shows whether the bill was parked.
  await expect.poll(() => form.isDetached()).toBe(true);
  // The held request never reached the backoffice's handler, so the line is still in the cart.
  await expect(cart.locator('.line')).toHaveCount(1);

  // Here only the answer is lost: the backoffice does park the bill, and so the cart turns out
  // empty although the page reports no reply. The loss mode 'request', used in other tests, leaves
  // the backoffice untouched.
  phone.lose(parking, () => 'answer');
  await park();
  // After an attempt with an unknown outcome, the next one is sent only when the clerk agrees to
  // submit again.
  await reply(phone, '仍要再提交一次吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(cart.getByText('暂无数据')).toBeVisible();

  phone.lose(`${checkout}.CheckOutUpdateLoadKeep`, () => 'answer');
  await press('取单');
  const card = (await phone.page('html/shop/keep_order_list')).locator('.card', { hasText: '去试衣间了' });
  await card.getByRole('button', { name: '取单' }).click();
  // The answer to taking the bill back is lost too, yet the card goes away, so the clerk can't
  // take the same bill a second time.
  await expect(card).toHaveCount(0);
  await phone.back();
  await expect(cart.locator('.line')).toHaveCount(1);
  expect(bill.state).toBe('open');
});

test('who parks a bill on a dead line goes back to the cart after a few seconds, and sees what became of it', async ({
  phone,
}) => {
  openBill(phone, 1);
  // The clock has to be in place before the cart opens, so that timers started by its pages run on
  // it and can be moved forward later.
  await phone.top.clock.install();
  const { cart, press } = await openCart(phone);
  const parking = `${checkout}.CheckOutUpdateKeep`;
  // The real handler runs first, so the bill is parked. The promise that follows doesn't settle,
  // so the page waits for an answer that doesn't come.
  phone.answer(parking, async (ask) => {
    await findService(parking)!.handler(ask);
    return new Promise(() => {});
  });
  const form = await phone.opened('html/shop/keep_order', () => press('挂单'));
  await form.locator('#remark').fill('去试衣间了');
  await form.getByText('确定').click();
  await expect.poll(() => phone.requests(parking)).toHaveLength(1);
  // Moves the page's timers five seconds on without a real wait. In the test above, the back key
  // pressed at once was held off; after this time it closes the form.
  await phone.top.clock.fastForward(5000);
  await phone.back();
  await expect.poll(() => form.isDetached()).toBe(true);
  await expect(cart.getByText('暂无数据')).toBeVisible();
});

test('who gives up parking before the request is sent stays at the checkout', async ({ phone }) => {
  const params = { bill_id: openBill(phone, 1).id, department_id: '101' };
  const page = await phone.open('html/shop/shop_account_cards', { title: '订单信息', params });
  const ask = () => phone.opened('html/shop/keep_order', () => tapWhenFree(page, page.getByText('转收银台')));
  const form = await ask();
  await form.locator('#remark').fill('去柜台刷卡');
  // Holds a query that the form makes before it parks the bill, so the back key comes while
  // nothing has been submitted yet.
  phone.hold('miraBillsService.archives.QuerySysParameterService');
  await form.getByText('确定').click();
  await phone.back();
  await expect.poll(() => form.isDetached()).toBe(true);
  // Opening the form a second time works only from the checkout page, so this shows that giving up
  // didn't close that page.
  await ask();
});

test('a cart that could not be read takes no bill back', async ({ phone }) => {
  phone.lose('B475', () => 'request');
  const { cart, shell } = await openCart(phone);
  await expect(cart.getByText('重试')).toBeVisible();
  await expect(shell.getByRole('button', { name: '取单' })).toBeDisabled();
});

test('each line gets its floor and its activity of the mall before the checkout', async ({ phone }) => {
  test.setTimeout(90_000);
  // Parameters and the mandatory activity are set before the cart opens, as the page may read them
  // while it loads.
  phone.setParameter('5083', '1');
  phone.backoffice.db.mallActivities[0]!.isMandatory = true;
  const bill = openBill(phone, 1);
  const { cart, press } = await openCart(phone);
  // A floor chosen for the whole cart applies to goods added afterwards. The line that was there
  // before stays without one, and the checkout stops at it until it gets its own floor.
  await cart.locator('.shop-floor').click();
  await choose(phone, '1F 精品馆');
  await expect(cart.locator('.shop-floor')).toContainText('1F 精品馆');
  await typeIn(cart.locator('#searchKey'), goods(phone)[1]!.id);
  await expect(line(cart, 1)).toContainText('1F 精品馆');
  await press('结账');
  await expect(phone.top.getByText('存在商品尚未选择购买楼层，请先选择！')).toBeVisible();
  await line(cart).getByText('选择购买楼层').click();
  await choose(phone, '2F 女装馆');
  await expect(line(cart)).toContainText('2F 女装馆');
  // Two floors have been chosen by now, but just one BD2I request has gone out.
  expect(phone.requests('BD2I')).toHaveLength(1);

  await press('结账');
  const binding = await phone.page('html/shop/bindShopActivity');
  // The activities are asked for before the bill is locked, so the clerk can still go back and
  // change it.
  expect(bill.locked).toBe(false);
  const losses: Loss[] = ['request'];
  // shift() hands out 'request' for the first call and undefined from then on, so just one request
  // is lost. An empty losses array then tells that the loss has happened, and the missing check
  // mark can be tested without racing it.
  phone.lose('B9E6', () => losses.shift());
  await line(binding).getByText('商场会员日').click();
  await expect.poll(() => losses).toEqual([]);
  await expect(binding.locator('.checked')).toHaveCount(0);
  await tapWhenFree(binding, line(binding).getByText('商场会员日'));
  // The two lines now carry different activities. Both are accepted one by one, and only 完成 turns
  // them down, because a bill may have a single mall activity.
  await tapWhenFree(binding, line(binding, 1).getByText('店庆满额返券'));
  await expect(binding.locator('.checked')).toHaveCount(2);
  await binding.getByText('完成').click();
  await expect(phone.top.getByText('一张零售单只允许存在一个商场活动')).toBeVisible();

  // The activity chosen for the bill goes to its lines, which replaces the two that clashed, and
  // the checkout can go on.
  await cart.locator('.shop-activity.bill').click();
  const chooser = await phone.page('html/shop/select_shop_activity');
  await chooser.getByText('商场会员日').click();
  await chooser.getByText('确定').click();
  await expect(line(cart, 1)).toContainText('商场会员日');
  await press('结账');
  await expect.poll(() => phone.windows()).toContain('account_cards');
  // The cart is opened again so that the texts come from the stored bill and not from what the
  // former page remembered. The s flag lets the dot match line breaks between floor and activity.
  await expect((await openCart(phone)).cart.locator('.line')).toHaveText([/2F 女装馆.*商场会员日/s, /1F 精品馆.*商场会员日/s]);
});

test('the activities of a long bill are asked for as its lines come into view', async ({ phone }) => {
  phone.backoffice.db.mallActivities[0]!.isMandatory = true;
  const bill = openBill(phone, 30);
  // Without an activity of their own, the lines have to be asked about on the binding page.
  for (const one of bill.lines) one.mallActivityId = '';
  const { press } = await openCart(phone);
  await press('结账');
  const binding = await phone.page('html/shop/bindShopActivity');
  await expect(line(binding).getByText('商场会员日')).toBeVisible();
  // How many of the 30 lines are in view depends on the layout, so there is an upper bound instead
  // of an exact number. The last line, at index 29, gets its activities after scrolling.
  expect(phone.requests('B9E3').length).toBeLessThan(15);
  await line(binding, 29).scrollIntoViewIfNeeded();
  await expect(line(binding, 29).getByText('商场会员日')).toBeVisible();
});

test('a counter group takes no goods before it is named', async ({ phone }) => {
  phone.setParameter('5083', '1');
  const { cart } = await openCart(phone, { edition: 'jov' });
  await typeIn(cart.locator('#searchKey'), goods(phone)[0]!.id);
  await expect((await phone.page('html/UI/modal_menu_middle')).getByText('请选择柜组')).toBeVisible();
  await choose(phone, '1F 精品馆');
  await expect(cart.locator('.shop-floor')).toHaveText('购买柜组1F 精品馆');
  // The code typed before the group was named hasn't been sent, but it is still in the field, so
  // Enter alone adds the goods afterwards.
  expect(phone.requests('B501')).toEqual([]);
  await cart.locator('#searchKey').press('Enter');
  await expect(line(cart)).toContainText('1F 精品馆');
});

test('a presale at a discount tells its reason and its shift', async ({ phone }) => {
  test.setTimeout(90_000);
  for (const code of ['5141', '5080']) phone.setParameter(code, '1');
  const bill = openBill(phone, 1, 2);
  // A price equal to the tag price means no discount, and the reason stays hidden. Entering 0.8
  // below makes it appear and makes it a condition for the checkout.
  bill.lines[0]!.price = bill.lines[0]!.tagPrice;
  const { cart, press } = await openCart(phone, { edition: 'vuq' }, true);
  await expect(cart.locator('.reason')).toBeHidden();
  await line(cart).click();
  await line(cart).getByRole('button', { name: '折扣' }).click();
  await enter(phone, '折扣', '0.8');
  await expect(cart.locator('.reason')).toBeVisible();
  await press('结账');
  await expect(phone.top.getByText('请选择打折退货原因')).toBeVisible();
  await cart.locator('.reason').click();
  await choose(phone, '尺码不合适');
  await tapWhenFree(cart, cart.locator('.reason-detail'));
  let details = await phone.page('html/presale/select_rate_or_return');
  await details.getByText('偏大').click();
  await details.locator('.ipt').fill('肩太宽');
  await choose(phone, '确定', 'html/presale/select_rate_or_return');
  await press('结账');
  await choose(phone, '早班');
  await expect(cart.locator('.shop-work-shift')).toContainText('早班');

  // The pop-up shows the details of the reason that the bill has now, and closing it changes nothing.
  bill.reason = '质量问题';
  // Pulling makes the cart read the bill again, which brings in the reason that was just changed
  // behind its back.
  await phone.pull();
  await expect(cart.locator('.reason')).toContainText('质量问题');
  await tapWhenFree(cart, cart.locator('.reason-detail'));
  details = await phone.page('html/presale/select_rate_or_return');
  await details.getByText('起球').click();
  // 起球 is picked but then cancelled, so the 肩太宽 saved earlier must still be on the bill when the
  // cart is opened again at the end.
  await details.getByText('取消').click();
  await press('结账');
  await expect.poll(() => phone.windows()).toContain('account_cards');
  await expect((await openCart(phone, { edition: 'vuq' }, true)).cart.locator('.attributes')).toContainText(
    /早班.*质量问题.*肩太宽/s,
  );
});

// Both texts follow the same course, so a row holds only what differs. The const assertion keeps
// 'remark' and 'reasonDetail' as literal types, which lets bill[field] below pass the type check.
for (const [what, opener, service, address, field] of [
  ['remark', '.bill-head .card-more', 'CheckOutUpdateMainRemark', 'html/UI/modal_dialog_input', 'remark'],
  ['detail of a reason', '.reason-detail', 'CheckOutUpdateBackReasonSub', 'html/presale/select_rate_or_return', 'reasonDetail'],
] as const) {
  test(`a typed ${what} is still there after its request was lost`, async ({ phone }) => {
    const bill = Object.assign(openBill(phone, 1, 2), { reason: '质量问题' });
    bill.lines[0]!.price = 1;
    const losses: Loss[] = ['request'];
    phone.lose(`${checkout}.${service}`, () => losses.shift());
    // These params replace the helper's, so the presale page gets the shop's footer here, and
    // makeup has to be given again.
    const { cart } = await openCart(phone, { params: { footer_name: 'shop_cart_footer', makeup: '2' } }, true);
    await cart.locator(opener).click();
    await (await phone.page(address)).locator('input:visible, textarea:visible').fill('袖口有线头');
    await choose(phone, '确定', address);
    // The second B484 request marks the point after the loss at which the pop-up may be opened
    // again. It is then confirmed without typing, so the text that reaches the bill must be the
    // one the page kept.
    await expect.poll(() => phone.requests('B484').length).toBe(2);
    await tapWhenFree(cart, cart.locator(opener));
    await choose(phone, '确定', address);
    await expect.poll(() => bill[field]).toBe('袖口有线头');
  });
}

test("a distributor sells from another store's stock, with nothing of the former store's", async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  phone.setParameter('5083', '1');
  const former = openBill(phone, 1);
  // The goods need free stock in store 102, as that is where the sale takes them from, even though
  // the cart starts in store 101.
  const sku = goods(phone).find(({ id }) => stockOf(db, '102', id).free > 1)!;
  const stock = () => ['101', '102'].map((store) => stockOf(db, store, sku.id).onHand);
  const [own, other] = stock();
  const { cart, shell, press } = await openCart(phone, { edition: 'wum', user: 'manager' });
  await cart.locator('.shop-floor').click();
  await choose(phone, '1F 精品馆');

  // The code is typed while the new store's bill can't be read.
  let loss: Loss = 'request';
  // The function reads loss at each request, so B474 keeps failing until the variable is cleared,
  // however often the cart tries.
  phone.lose('B474', () => loss);
  await shell.getByText('杭州湖滨路店').click();
  await (await phone.page('html/popover/choose_depot')).getByText('杭州城西店').click();
  await expect(cart.getByText(/网络|没有响应/)).toBeVisible();
  loss = undefined;
  await typeIn(cart.locator('#searchKey'), sku.id);
  await expect(line(cart)).toBeVisible();
  // The goods go to the bill of store 102, and location_id is empty: the floor picked in the
  // former store must not come along.
  expect(phone.requests('B501')).toMatchObject([{ depot_id: '102', bill_id: currentBill(db, '102', 0).id, location_id: '' }]);
  await press('结账');
  await sell(phone);
  expect(stock()).toEqual([own, other! - 1]);
  // The pattern [{}] matches an array with exactly one object, whatever is in it, so the former
  // bill must still have its one line.
  expect(former).toMatchObject({ state: 'open', lines: [{}] });
});

test('the cart waits until it knows whether its user is a distributor', async ({ phone }) => {
  openBill(phone, 1);
  const losses: Loss[] = ['request'];
  phone.lose('MiraBrelService.drp.background.common.QueryUserIdentityService', () => losses.shift());
  const opening = { title: '收银', edition: 'kqf', user: 'manager', params: { footer_name: 'shop_cart_footer' } };
  const cart = await phone.open('html/shop/shop_cart_frame', opening);
  await asked(phone, '获取用户FC信息失败，是否重试');
  // While the user's identity is unknown, the cart must not ask for a bill, since the answer
  // decides whether another store can be chosen.
  expect(phone.requests('B474')).toEqual([]);
  await reply(phone, '获取用户FC信息失败，是否重试', '重试');
  await expect(line(cart)).toBeVisible();
  await tapBar(phone, '杭州湖滨路店');
  await phone.page('html/popover/choose_depot');
});

test('no bill goes on without its selling store because the list of them was lost', async ({ phone }) => {
  openBill(phone, 1);
  let loss: Loss = 'request';
  phone.lose(sellersOf, () => loss);
  const { press } = await openCart(phone, { edition: 'vuq' });
  await press('结账');
  await expect(phone.top.getByText('获取销售店铺列表失败')).toBeVisible();
  loss = undefined;
  // The lost list isn't remembered as an empty one: the next press asks again and offers the
  // stores.
  await press('结账');
  await choose(phone, '杭州城西店');
  expect(phone.requests('BBJ7')).toEqual([]);
});

test('a clerk says which store sells, for each bill anew', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  const bill = openBill(phone, 1);
  const { cart, shell, press } = await openCart(phone, { edition: 'vuq' });
  await expect(shell.getByText('请选择销售店铺')).toBeVisible();
  await expect(cart.locator('.shop-activity.bill')).toBeVisible();
  await press('结账');
  await choose(phone, '杭州城西店');
  // The other store sells the bill now, so this store's mall offers no activity.
  await expect(cart.locator('.shop-activity.bill')).toBeHidden();
  await press('结账');
  const cards = await phone.page('html/shop/shop_account_cards');
  await expect((await phone.page('base')).getByText('杭州城西店')).toBeVisible();
  await goOn(cards);
  await phone.page('html/shop/shop_account');
  await expect.poll(() => phone.windows()).toEqual(['test', 'account']);
  await expect((await phone.page('base')).getByText('杭州城西店')).toBeVisible();
  // The choice of 杭州城西店 is sent once, as store 102, although the checkout was pressed twice.
  expect(phone.requests('BAQ0')).toEqual([{ bill_id: bill.id, depot_id: '102' }]);

  // For a return the clerk can't choose the selling store, and needn't.
  db.bills = db.bills.filter((other) => other !== bill);
  // The former bill has been taken out of the records, so currentBill can't return it, and the
  // return starts on another bill.
  const back = currentBill(db, '101', 0);
  addLine(db, back, { skuId: goods(phone)[0]!.id, quantity: -1, isReturn: true });
  back.type = 3;
  await phone.back();
  await expect(line(cart).getByText('退货')).toBeVisible();
  await press('结账');
  await expect.poll(() => phone.windows()).toContain('account_cards');
});

test('a gift that is refused is still a gift at the next try', async ({ phone }) => {
  const { cart, shell, press } = await openCart(phone);
  // Only one request is refused, so the same code goes through at the second try.
  phone.refuse('B501', '', 1);
  await press('赠品');
  await typeIn(cart.locator('#searchKey'), goods(phone)[1]!.barcode);
  await phone.expectToast('添加商品到购物车失败');
  // The gift mark outlives the refusal and goes off only when a line has been added. If it went
  // off earlier, the second try would add the goods as an ordinary sale.
  await expect(shell.getByRole('button', { name: '赠品' })).toHaveClass(/active/);
  await cart.locator('#searchKey').press('Enter');
  await expect(line(cart).getByText('赠品')).toBeVisible();
  await expect(shell.getByRole('button', { name: '赠品' })).not.toHaveClass(/active/);
});

test('the lines are those of the released bill, and one without a tag price has it by its amount', async ({ phone }) => {
  const bill = openBill(phone, 1);
  Object.assign(bill.lines[0]!, { quantity: 2, tagPrice: 500, price: 100 });
  // The release takes 300 ms and changes the price from 100 to 400. A cart that read the lines
  // without waiting for it would show 100 and a discount of 0.2 instead of 400 / 500 = 0.8.
  phone.answer(`${checkout}.CheckOutCancel`, async () => {
    await phone.top.waitForTimeout(300);
    bill.lines[0]!.price = 400;
  });
  // The rows lose their tag price per piece, so the cart has to work it out: two pieces at 500
  // amount to 1000, and 1000 / 2 gives the ¥500 expected below.
  phone.answer('B475', (ask) =>
    (findService('B475')!.handler(ask) as object[]).map((row) => ({ ...row, billsub_xprice: undefined })),
  );
  await expect(line((await openCart(phone)).cart)).toContainText(/¥400\s*¥500\s*折扣\s0.8/);
});
