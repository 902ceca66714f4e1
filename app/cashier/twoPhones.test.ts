/*
 * Runs the cashier on two phones that work on the same records, to show that one user's work does
 * not spoil the other's sale. The first test has a manager approve a discount while answers get
 * lost; the second has a colleague scan goods during a payment. Both drive the pages as users
 * would, and then compare the bill and the payments in the back office.
 */
import { expect, reply, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import { tapWhenFree } from './checkout/fixture';
import { checkout, goods, openBill, PatientClerk, payments } from './fixture';

const checks = 'miraBillsCheckService.flow';

/** Opens the cashier from the home page. */
async function openCashier(phone: TestPhone, user: string) {
  await phone.start({ user });
  await (await phone.page('html/index_my')).getByText('收银', { exact: true }).click();
  // The cart and its buttons are on different pages: the lines are read from the cart frame, while
  // `tap` looks for its button in `base`.
  const [cart, footer] = [await phone.page('html/shop/shop_cart_frame'), await phone.page('base')];
  return { cart, tap: (name: string) => footer.getByRole('button', { name }).click() };
}

/** The manager finds the document among her menus. */
async function agree(phone: TestPhone, code: string) {
  // Fits only a test that loses answers, because it waits for the button that sends again. The
  // first repeat ends with the notice that no answer came, and the second one succeeds.
  await phone.start({ user: 'manager' });
  await (await phone.page('html/index_my')).getByText('店长事务').click();
  await (await phone.page('html/menu/sub_ment')).getByText('单据审批').click();
  const row = (await phone.page('html/flow_bill/flow_bill_list')).locator('.row', { hasText: code });
  const document = await phone.opened('html/flow_bill/flow_bill_detail', () => row.click());
  await document.locator('.deciding').getByText('同意', { exact: true }).click();
  await reply(phone, '您确定要同意吗?');
  const again = document.getByText('重新发送');
  await expect(again).toBeVisible();
  await again.click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapWhenFree(document, again);
  await phone.expectToast('同意成功');
}

test('a customer pays the discount that the manager agrees to while she waits, though first answers are lost', async ({
  phone,
  colleague,
}) => {
  test.setTimeout(180_000);
  const { db } = phone.backoffice;
  const discount = db.extraDiscounts.find(({ rate, outcome }) => !outcome && rate === 0.9)!;
  const bill = db.bills.find(({ id }) => id === discount.billId)!;
  // Computed anew at each call from the live bill, so `before` keeps the old sum while later calls
  // see the approved prices. Two pieces at 100 and one at 50 give 250, and 225 after the discount.
  const due = () => bill.lines.reduce((sum, { price, quantity }) => sum + price * quantity, 0);
  const before = due();
  const steps = ['LoadKeep', 'Lock', 'IsAppPay'].map((name) => `${checkout}.CheckOutUpdate${name}`);
  const changes = [...steps, 'BBJ6', `${checks}.UpdateBillUprateCheckService`, `${payments}Pay`];
  // Set up before either phone starts, so that the first answer of each step is already affected.
  for (const service of [...changes, `${checkout}.MiraBillsSubmitCheckOut`]) phone.lose(service, 'answer');

  const { cart, tap } = await openCashier(phone, 'clerk');
  await expect(cart.getByText('暂无数据')).toBeVisible();
  await tap('取单');
  const parked = await phone.page('html/shop/keep_order_list');
  const card = parked.locator('.card', { hasText: bill.id });
  await card.getByRole('button').click();
  await expect(card).toHaveCount(0);
  await phone.back();
  await expect(cart.locator('.line')).toHaveCount(bill.lines.length);
  await agree(colleague, bill.code);
  await tap('结账');
  // The cart was loaded before the approval, so the checkout has to report the change before the
  // clerk can go on.
  await reply(phone, '单上的商品有变化');
  await new PatientClerk(phone, {}).goOn();

  // One decimal tolerates a difference below 0.05, which leaves room for the rounding of single
  // prices.
  expect(due()).toBeCloseTo(before * 0.9, 1);
  // A list in `toMatchObject` must also match in length, so a second payment caused by a repeated
  // request would fail here and in the next check.
  expect(bill).toMatchObject({ state: 'settled', payments: [{ payType: 'WXPAY', amount: due() }] });
  expect(db.payments).toMatchObject([{ billId: bill.id, amount: due(), state: 'paid' }]);
});

test('what a colleague rings up while a customer pays is on the next bill, and never on hers', async ({ phone, colleague }) => {
  test.setTimeout(180_000);
  const { db } = phone.backoffice;
  const bill = openBill(phone, 1);
  const [, { barcode }] = goods(phone) as [unknown, { barcode: string }];
  const mine = await openCashier(phone, 'clerk');
  const theirs = await openCashier(colleague, 'manager');
  await expect(theirs.cart.locator('.line')).toHaveCount(1);
  await mine.tap('结账');
  await (await phone.page('html/shop/shop_account_cards')).getByRole('button', { name: '去收款' }).click();
  // The payment page must be open before the colleague scans; otherwise her piece could still go
  // on the shared bill.
  await expect(phone.page('html/shop/shop_account')).resolves.toBeTruthy();
  const box = theirs.cart.locator('#searchKey');
  await typeIn(box, barcode);
  await colleague.expectToast('添加商品到购物车失败：林静怡正在收银，请稍后再试');

  // The colleague's next try is still on its way when the sale is made.
  const release = phone.hold('B501');
  await typeIn(box, barcode);
  await new PatientClerk(phone, {}).goOn();
  // Let go only after the sale is complete, so the held request meets a bill that is already
  // settled.
  release();
  await colleague.expectToast('添加商品到购物车成功');
  expect(bill).toMatchObject({ state: 'settled', lines: [{ skuId: goods(phone)[0]!.id }] });
  expect(db.payments).toHaveLength(1);
  // `!mode` leaves out presale bills. The one line on this new open bill is the colleague's piece.
  expect(db.bills.find(({ state, storeId, mode }) => state === 'open' && storeId === '101' && !mode)!.lines).toHaveLength(1);
});
