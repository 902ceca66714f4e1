import type { Frame } from '@playwright/test';
import { figures } from '../../backoffice/reports/figures';
import { stockOf } from '../../backoffice/goods/shelves';
import { choose, expect, reply, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import { goods, members, paymentCodes } from './fixture';

/** A clerk of the store in Hangzhou, with the phone in her hand. */
class Clerk {
  constructor(readonly phone: TestPhone) {}

  get db() {
    return this.phone.backoffice.db;
  }

  /** The page that a tap opens. */
  private async after(tap: Promise<unknown>, address: string, former = this.phone.top.frames()): Promise<Frame> {
    await tap;
    return this.phone.page(address, former);
  }

  async signIn() {
    const { phone } = this;
    await phone.start({ user: null });
    const login = await phone.page('html/login/index');
    await login.getByLabel('账号', { exact: true }).fill('clerk');
    await login.getByLabel('密码', { exact: true }).fill('123456');
    await login.getByRole('button', { name: '登录', exact: true }).click();
  }

  async openCashier() {
    const home = await this.phone.page('html/index_my');
    await home.getByText('收银', { exact: true }).click();
  }

  cart = () => this.phone.page('html/shop/shop_cart_frame');
  footer = () => this.phone.page('base');

  async add(...codes: string[]) {
    const cart = await this.cart();
    for (const [at, code] of codes.entries()) {
      await typeIn(cart.locator('#searchKey'), code);
      await expect(cart.locator('.line')).toHaveCount(at + 1);
    }
  }

  /** From the cart to the settlement, with a member's card or mobile number. */
  async checkOut(member = ''): Promise<Frame> {
    const footer = await this.footer();
    const checkout = await this.after(footer.getByRole('button', { name: '结账' }).click(), 'html/shop/shop_account_cards');
    await checkout.getByPlaceholder('卡号或手机号').fill(member);
    return this.after(checkout.getByRole('button', { name: /去(收|退)款/ }).click(), 'html/shop/shop_account');
  }

  async takeCash(settlement: Frame): Promise<Frame> {
    await settlement.locator('.vek-op', { hasText: '现金' }).click();
    await choose(this.phone, '确定', 'html/UI/modal_dialog_input');
    await expect(settlement.locator('.vek-op.checked')).toContainText('现金');
    return this.settle(settlement);
  }

  async settle(settlement: Frame, answer?: string): Promise<Frame> {
    await settlement.getByRole('button', { name: '结算' }).click();
    return this.after(reply(this.phone, '是否确定', answer), 'html/shop/shop_paycode');
  }

  async scan(payment: Frame, code: string) {
    await payment.getByRole('button', { name: /扫付款码|重新扫码/ }).click();
    await this.phone.showCode(code);
  }

  /** Goes on to the next customer once the sale is made. */
  async goOn(payment: Frame, message = '收款成功') {
    await expect(payment.getByText(message)).toBeVisible();
    await payment.getByRole('button', { name: '继续收银' }).click();
    await expect.poll(() => this.phone.windows()).toEqual(['root', 'index', 'shop_cart']);
    await expect((await this.cart()).getByText('暂无数据')).toBeVisible();
  }

  /** Everything that the store has sold today. */
  sold() {
    const [{ soldAt }] = this.db.bills;
    return figures(this.db.bills.filter((bill) => bill.storeId === '101' && bill.soldAt.slice(0, 10) === soldAt.slice(0, 10)));
  }
}

test("a clerk's morning at the cashier", async ({ phone }) => {
  test.setTimeout(240_000);
  const clerk = new Clerk(phone);
  const { db } = clerk;
  const [shirt, coat, dress] = goods(phone);
  const member = members(phone)[0]!;
  const { points } = member;
  const shirts = stockOf(db, '101', shirt!.id).onHand;
  const before = clerk.sold();

  await clerk.signIn();
  await clerk.openCashier();

  // A member buys three things, one of them twice, and pays cash.
  await clerk.add(shirt!.barcode, coat!.barcode, dress!.barcode);
  await (await clerk.cart()).getByLabel('加', { exact: true }).first().click();
  const due = shirt!.price * 2 + coat!.price + dress!.price;
  await expect((await clerk.footer()).locator('.foot_sums')).toHaveText(`¥${due.toLocaleString('en-US')}`);
  await clerk.goOn(await clerk.takeCash(await clerk.checkOut(member.mobile)));
  expect(stockOf(db, '101', shirt!.id).onHand).toBe(shirts - 2);
  expect(member.points).toBe(points + Math.floor(due));
  expect(clerk.sold()).toMatchObject({
    bills: before.bills + 1,
    items: before.items + 4,
    memberAmount: before.memberAmount + due,
  });

  // The next customer pays by phone. His first code is refused.
  await clerk.add(shirt!.barcode);
  let payment = await clerk.settle(await clerk.checkOut());
  await clerk.scan(payment, paymentCodes.refused);
  await expect(payment.getByText('余额不足')).toBeVisible();
  await clerk.scan(payment, paymentCodes.good);
  await clerk.goOn(payment);

  // Another customer has to type a password, and meanwhile the network is lost.
  await clerk.add(coat!.barcode);
  payment = await clerk.settle(await clerk.checkOut());
  await clerk.scan(payment, paymentCodes.slow);
  await expect(payment.getByText('正在支付中')).toBeVisible();
  await phone.network('lost');
  await expect(payment.getByText('正在确认付款结果')).toBeVisible();
  db.payments.at(-1)!.state = 'paid';
  await phone.network('good');
  await clerk.goOn(payment);

  // The phone dies when the money is there and the bill isn't submitted. After the restart it makes the sale.
  await clerk.add(dress!.barcode);
  payment = await clerk.settle(await clerk.checkOut());
  let isDead = true;
  phone.answer('miraBillsCheckoutService.CheckOutUpdateIsAppPay', () => (isDead ? new Promise(() => {}) : undefined));
  await clerk.scan(payment, paymentCodes.good);
  await expect(payment.getByText('正在提交单据')).toBeVisible();
  const beforeDeath = clerk.sold();
  isDead = false;
  await phone.restart();
  await expect.poll(() => phone.windows(), { timeout: 15_000 }).toContain('paycode');
  payment = await phone.page('html/shop/shop_paycode');
  await expect(payment.getByText('收款成功')).toBeVisible();
  expect(clerk.sold().bills).toBe(beforeDeath.bills + 1);
  await payment.getByRole('button', { name: '继续收银' }).click();
  await expect((await phone.page('index')).locator('#r-pos .num')).toBeEmpty();

  // The shirt is brought back, and the customer gets his money.
  await clerk.openCashier();
  await clerk.add(shirt!.barcode);
  await (await clerk.cart()).getByLabel('减').click();
  await clerk.goOn(await clerk.settle(await clerk.checkOut(), '继续收银'), '退款成功');

  // Four sales and a return: one shirt, bought by phone, has come back.
  const after = clerk.sold();
  expect(after).toMatchObject({
    bills: before.bills + 4,
    items: before.items + 6,
    amount: before.amount + due + coat!.price + dress!.price,
  });
});
