import type { Frame } from '@playwright/test';
import type { PickState } from '../../backoffice/orders/tables/pickOrders';
import { expect, reply, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import type { Records } from '../../tools/tour';

export const clerkOf = (db: Records) => db.users.find(({ code }) => code === 'clerk')!;

/** The clerk's deals, the newest first: three that wait, then three that are shipped. */
export const dealsOf = (db: Records) => db.deals.filter(({ clerkId }) => clerkId === clerkOf(db).id);

/** The newest order of the clerk's store that is in this state. */
export const pickOrder = (db: Records, wanted: PickState) =>
  db.pickOrders.find(({ storeId, state }) => storeId === '101' && state === wanted)!;

/** Makes one of today's sales that of two pieces of one SKU and one of another, paid in cash by a member. */
export function saleOfTwo(db: Records) {
  const bill = db.bills.find(({ storeId, type }) => storeId === '101' && type === 18)!;
  const stocked = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 4);
  bill.memberId = db.members.find(
    ({ storeId, cardNo, birthday }) => storeId === '101' && cardNo && birthday.slice(5) !== bill.soldAt.slice(5, 10),
  )!.id;
  bill.lines = [stocked[0], stocked.at(-1)!].map(({ skuId }, at) => {
    const { price } = db.skus.find(({ id }) => id === skuId)!;
    return { id: `${bill.id}${at}`, skuId, quantity: 2 - at, tagPrice: price, price, isReturn: false };
  });
  bill.payments = [{ payType: 'CASH', amount: bill.lines.reduce((sum, { quantity, price }) => sum + quantity * price, 0) }];
  return bill;
}

/** The page that opens with a tap. */
export const after = (phone: TestPhone, tap: () => Promise<unknown>, address: string): Promise<Frame> =>
  phone.opened(`html/${address}`, tap);

/** Taps the button that opens the scanner, and holds a code before the camera. */
export async function scan(phone: TestPhone, page: Frame, code: string): Promise<void> {
  await page.locator('[tap="scan"]').click();
  await phone.showCode(code);
}

/** Settles the bill of the cart that is open, with the pay type that the cashier offers first. */
export async function settleInCashier(phone: TestPhone, { code = '', supervisorCode = '' } = {}): Promise<void> {
  const footer = await phone.page('base');
  const checkout = await after(phone, () => footer.getByRole('button', { name: '结账' }).click(), 'shop/shop_account_cards');
  async function goOn() {
    await checkout.locator('[tap="onNext"]').click();
    if (!supervisorCode) return;
    const dialog = await phone.page('html/shop/sms_validation');
    await dialog.getByText('获取验证码').click();
    await expect(dialog.getByText('等待(')).toBeVisible();
    await typeIn(dialog.locator('#code'), supervisorCode);
  }
  const settlement = await after(phone, goOn, 'shop/shop_account');
  await settlement.locator('[tap="createOrder"]').click();
  const payment = await after(phone, () => reply(phone, /是否确定要收银|确定退款/), 'shop/shop_paycode');
  if (code) {
    await payment.getByRole('button', { name: '扫付款码' }).click();
    await phone.showCode(code);
  }
  await expect(payment.getByText(/(收|退)款成功/)).toBeVisible();
}
