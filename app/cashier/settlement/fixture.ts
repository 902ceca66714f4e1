import { expect, type Frame, type Locator } from '@playwright/test';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { reply, tapAgain } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { openBill } from '../fixture';

interface Setting {
  folder?: 'shop' | 'presale';
  edition?: string;
  /** The store's way of rounding, and its decimals. */
  rounding?: [mode: string, decimals: string];
  price?: number;
}

/** The store's open bill, of 1000 yuan unless told otherwise, at the settlement. */
export async function open(
  phone: TestPhone,
  change: Partial<Bill> = {},
  { folder = 'shop', edition, rounding = ['0', '2'], price = 1000 }: Setting = {},
): Promise<{ page: Frame; bill: Bill }> {
  const bill = openBill(phone, 1, folder === 'shop' ? 0 : 2);
  Object.assign(bill, { lines: [{ ...bill.lines[0], price, tagPrice: 1250 }] }, change);
  const payinfo = { BILL_CODE: bill.id, _5012_: rounding[0], _5013_: rounding[1] };
  const page = await phone.open(`html/${folder}/shop_account`, {
    title: '结算',
    params: { bill_id: bill.id, department_id: '101', payinfo },
    edition,
  });
  return { page, bill };
}

/** The page that a tap opens. */
export async function tapTo(phone: TestPhone, place: Locator, address: string): Promise<Frame> {
  const former = phone.top.frames();
  await tapAgain(place);
  return phone.page(address, former);
}

/** Goes on to the payment. */
export async function settle(phone: TestPhone, page: Frame, folder = 'shop'): Promise<Frame> {
  await page.getByRole('button', { name: '结算' }).click();
  return phone.opened(`html/${folder}/shop_paycode`, () => reply(phone, '是否确定要收银'));
}

export const way = (page: Frame, name: string) => page.locator('.vek-op', { hasText: name });
export const chosen = (page: Frame) => page.locator('.vek-op.checked');

/** Taps a pay type, and answers what the dialog has proposed. Without an amount the dialog is cancelled. */
export async function enter(phone: TestPhone, page: Frame, name: string, amount?: string): Promise<string> {
  const former = phone.top.frames();
  await tapAgain(way(page, name));
  const dialog = await phone.page('html/UI/modal_dialog_input', former);
  await expect(dialog.getByText(`${name}收款金额`)).toBeVisible();
  const proposed = await dialog.locator('.ipt').inputValue();
  if (amount) await dialog.locator('.ipt').fill(amount);
  await dialog.getByText(amount ? '确定' : '取消').click();
  return proposed;
}
