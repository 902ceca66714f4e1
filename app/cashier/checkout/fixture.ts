import type { Frame, Locator } from '@playwright/test';
import { totals } from '../../../backoffice/cashier/bills/split';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { choose, expect, reply } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export async function openCheckout(phone: TestPhone, bill: Bill, edition?: string): Promise<Frame> {
  const { due: ssums, tagged: jsums } = totals(bill);
  const params = { bill_id: bill.id, department_id: '101', ssums, jsums };
  const page = await phone.open(`html/${bill.mode === 2 ? 'presale' : 'shop'}/shop_account_cards`, {
    title: '订单信息',
    params,
    edition,
  });
  await expect(page.locator('[tap="onNext"]')).toBeEnabled();
  return page;
}

/** Taps a button that takes no tap while its page is busy. A quicker tap would count as the second half of a double tap. */
export async function tapWhenFree(page: Frame, button: Locator): Promise<void> {
  await page.waitForTimeout(350);
  await expect(page.getByRole('status')).toBeHidden();
  await button.click();
}

export const goOn = (page: Frame): Promise<void> => tapWhenFree(page, page.locator('[tap="onNext"]'));

/** Pays the bill in cash, from the settlement to the finished sale. */
export async function payCash(phone: TestPhone): Promise<void> {
  const settlement = await phone.page('html/shop/shop_account');
  await settlement.locator('.vek-op', { hasText: '现金' }).click();
  await choose(phone, '确定', 'html/UI/modal_dialog_input');
  await expect(settlement.locator('.vek-op.checked', { hasText: '现金' })).toBeVisible();
  await tapWhenFree(settlement, settlement.locator('[tap="createOrder"]'));
  await reply(phone, '是否确定要收银');
  await expect((await phone.page('html/shop/shop_paycode')).getByText('收款成功')).toBeVisible();
}
