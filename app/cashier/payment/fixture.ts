/*
 * Sets up an open bill on a test phone, opens the payment page for it, and plays the clerk's and
 * customer's steps there. `open` comes first: the page it returns is what the scan helpers act on,
 * and its bill shows afterwards whether the sale was made.
 */
import { expect, type Frame } from '@playwright/test';
import { setPayment, totals } from '../../../backoffice/cashier/bills/split';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { reply, tapAgain } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { openBill, paymentCodes, payments } from '../fixture';

export const stored = (phone: TestPhone, key = '_pay_info_') => phone.top.evaluate((name) => window.phone!.store.get(name), key);

/** The store's open bill at the payment. */
export async function open(
  phone: TestPhone,
  payType = 'WXPAY',
  params = {},
  edition = 'base',
  folder = 'shop',
): Promise<{ page: Frame; bill: Bill }> {
  const bill = openBill(phone, 1, folder === 'shop' ? 0 : 2);
  const { due } = totals(bill);
  setPayment(bill, payType, due);
  const payinfo = {
    BILL_ID: bill.id,
    BILL_CODE: bill.id,
    PSUMS: due,
    mobilePay: payType !== 'CASH',
    paytypes: [{ PAY_TYPE: payType, PAY_TYPE_NAME: payType, SUMS: due }],
  };
  // `params` is spread last, so a test can replace a default, such as bill_type 18 with 20, or
  // pass on a stored record.
  const page = await phone.open(`html/${folder}/shop_paycode`, {
    title: '付款',
    params: { bill_id: bill.id, department_id: '101', bill_type: '18', pay_type: payType, payinfo, ...params },
    edition,
  });
  return { page, bill };
}

/**
 * Matches the button before a first scan and after a refused payment; the titles that a refund
 * gets don't match.
 */
export const scanButton = (page: Frame) => page.getByRole('button', { name: /扫付款码|重新扫码/ });

/** Waits until the page offers the scan and has also been told that nothing is paid yet. */
export async function expectUnpaid(phone: TestPhone, page: Frame) {
  await expect(scanButton(page)).toBeVisible();
  await expect.poll(() => phone.requests(`${payments}ExceptionRepay`).length).toBeGreaterThan(0);
}

export async function scan(phone: TestPhone, page: Frame, code = paymentCodes.good) {
  await tapAgain(scanButton(page));
  await phone.showCode(code);
}

export async function leave(phone: TestPhone): Promise<void> {
  await phone.back();
  await reply(phone, '结算尚未完成，确定关闭当前界面?');
}
