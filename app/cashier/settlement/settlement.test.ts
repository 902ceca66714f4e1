import type { Frame } from '@playwright/test';
import { addLine } from '../../../backoffice/bills/lines';
import { currentBill } from '../../../backoffice/bills/open';
import type { Bill } from '../../../backoffice/data/selling';
import { Refusal } from '../../../backoffice/service';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/** The store's open bill, of 1000 yuan, at the settlement. */
async function open(phone: TestPhone, change: Partial<Bill> = {}): Promise<{ page: Frame; bill: Bill }> {
  const { db } = phone.backoffice;
  const bill = currentBill(db, '101', 0);
  bill.lines = [];
  Object.assign(addLine(db, bill, { skuId: db.stock.find(({ storeId, free }) => storeId === '101' && free > 3)!.skuId, quantity: 1 }), { price: 1000 });
  Object.assign(bill, change);
  const payinfo = { BILL_CODE: bill.id, _5012_: '0', _5013_: '2' };
  const page = await phone.open('html/shop/shop_account', { title: '结算', params: { bill_id: bill.id, department_id: '101', payinfo } });
  return { page, bill };
}

const way = (page: Frame, name: string) => page.locator('.vek-op', { hasText: name });
const chosen = (page: Frame) => page.locator('.vek-op.checked');

test('a tap pays with one way in place of another, and a second tap leaves a part to the main one', async ({ phone }) => {
  const { page, bill } = await open(phone);
  await expect(chosen(page)).toHaveText(/微信支付.*1000/);
  await way(page, '现金').click();
  await expect(chosen(page)).toHaveText(/现金.*1000/);
  await way(page, '银行卡').click();
  await expect(chosen(page)).toHaveText(/银行卡.*1000/);

  await page.waitForTimeout(300);
  await way(page, '银行卡').click();
  const dialog = await phone.page('html/UI/modal_dialog_input');
  await dialog.locator('.ipt').fill('300.5');
  await dialog.getByText('确定').click();
  await expect(chosen(page)).toHaveText([/微信支付.*699.5/, /银行卡.*300.5/]);

  // Only one can be scanned, so it takes all that the other one had.
  await way(page, '支付宝').click();
  await expect(chosen(page)).toHaveText([/支付宝.*699.5/, /银行卡.*300.5/]);
  expect(bill.payments).toEqual([{ payType: 'BANKCARD', amount: 300.5 }, { payType: 'ALIPAY', amount: 699.5 }]);

  await way(page, '现金').click();
  await expect(phone.top.getByText('已无可分配收款金额')).toBeVisible();

  phone.answer('miraBillsCheckoutService.CheckOutSavePayType', () => {
    throw new Refusal('收款方式已停用');
  });
  await way(page, '微信支付').click();
  await expect(phone.top.getByText('收款方式已停用')).toBeVisible();
  await expect(chosen(page)).toHaveCount(2);
});

test('a bill whose kind is not known is not settled', async ({ phone }) => {
  phone.answer('B484', () => new Response('', { status: 502 }));
  const { page, bill } = await open(phone, { type: 3 });
  await expect(page.getByRole('button', { name: '重试' })).toBeVisible();
  await expect(page.locator('.foot-bar')).toBeHidden();

  for (const line of bill.lines) Object.assign(line, { quantity: -1, isReturn: true });
  phone.answer('B484', () => ({ BILL_ID: bill.id, BILL_TYPE: '3' }));
  await page.getByRole('button', { name: '重试' }).click();
  await expect(page.locator('.foot-bar')).toHaveText(/应退\s*￥1000\s*退款/);
  // The money goes back the way it came.
  await way(page, '微信支付').click();
  await expect(page.locator('.vek-op')).toHaveCount(1);
  await page.getByRole('button', { name: '退款' }).click();
  const sure = await phone.page('html/UI/transparent_pop');
  await expect(sure.getByText('是否确定要退款?')).toBeVisible();
  await sure.getByRole('button', { name: '退款' }).click();
  const payment = await phone.page('html/shop/shop_paycode');
  await expect(payment.getByText('退款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('what the server would refuse after the payment is refused before', async ({ phone }) => {
  const rows = (sums: Record<string, number>) => Object.entries(sums).map(([PAY_TYPE, SUMS]) => ({ PAY_TYPE, PAY_TYPE_NAME: PAY_TYPE, SUMS }));
  const cases: [sums: Record<string, number>, message: string][] = [
    [{ CASH: 900 }, '还有￥100没有分配收款方式'],
    [{ WXPAY: 400, ALIPAY: 600 }, '不能同时存在'],
  ];
  for (const [sums, message] of cases) {
    phone.answer('miraBillsCheckoutService.CheckOutCaclPayType', () => rows(sums));
    const { page } = await open(phone);
    await page.getByRole('button', { name: '结算' }).click();
    await expect(phone.top.getByText(message)).toBeVisible();
  }
  expect(await phone.windows()).toEqual(['test']);
});
