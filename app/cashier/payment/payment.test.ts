import type { Frame } from '@playwright/test';
import { pay, startPayment } from '../../../backoffice/cashier/bills/payments';
import { setPayment, totals } from '../../../backoffice/cashier/bills/split';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { Refusal } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { checkout, lose, openBill, paymentCodes, payments, showCode } from '../fixture';

const stored = (phone: TestPhone) => phone.top.evaluate(() => window.phone!.store.get('_pay_info_'));

/** The store's open bill at the payment. */
async function open(phone: TestPhone, payType = 'WXPAY', params = {}, edition = 'base'): Promise<{ page: Frame; bill: Bill }> {
  const bill = openBill(phone, 1);
  const { due } = totals(bill);
  setPayment(bill, payType, due);
  const payinfo = {
    BILL_ID: bill.id,
    BILL_CODE: bill.id,
    PSUMS: due,
    mobilePay: payType === 'WXPAY',
    paytypes: [{ PAY_TYPE: payType, PAY_TYPE_NAME: payType, SUMS: due }],
  };
  const page = await phone.open('html/shop/shop_paycode', {
    title: '付款',
    params: { bill_id: bill.id, department_id: '101', bill_type: '18', pay_type: payType, payinfo, ...params },
    edition,
  });
  return { page, bill };
}

async function scan(phone: TestPhone, page: Frame, code = paymentCodes.good) {
  await page.getByRole('button', { name: /扫付款码|重新扫码/ }).click();
  await showCode(phone, code);
}

test("while nobody can say whether the customer has paid, he isn't asked to pay", async ({ phone }) => {
  let isDown = true;
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal(isDown ? '支付网关超时' : 'ORDERNOTEXIST');
  });
  const { page } = await open(phone);
  await expect(page.getByText('正在确认付款结果')).toBeVisible();
  await expect(page.getByRole('button', { name: '扫付款码' })).toHaveCount(0);
  isDown = false;
  await expect(page.getByRole('button', { name: '扫付款码' })).toBeVisible();
  expect(phone.requests(`${payments}CancelPay`)).toEqual([]);
});

test('a sale whose submission fails is submitted again, and made once', async ({ phone }) => {
  const answers = [
    () => {
      throw new Refusal('库存服务繁忙');
    },
    () => new Response('', { status: 502 }),
    () => {
      throw new Refusal('单据已经提交，不能操作');
    },
  ];
  phone.answer(`${checkout}.MiraBillsSubmitCheckOut`, () => answers.shift()!());
  const { page } = await open(phone, 'CASH');
  await expect(page.getByText('库存服务繁忙')).toBeVisible();
  expect(JSON.parse((await stored(phone))!)).toMatchObject({ content: 'html/shop/shop_paycode' });
  await page.getByRole('button', { name: '重新提交' }).click();
  await expect(page.getByText('正在重新提交单据')).toBeVisible();
  // Whether the sale is made is not known, so nobody leaves to make it again.
  await phone.back();
  await expect(phone.top.getByText('正在提交单据，请稍候')).toBeVisible();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(answers).toEqual([]);
  expect(await stored(phone)).toBe('');
});

test('a payment whose answer never comes is found, and its sale is made', async ({ phone }) => {
  phone.answer(`${payments}Pay`, (ask) => new Promise(() => pay(startPayment(ask), paymentCodes.good)));
  const { page, bill } = await open(phone);
  await scan(phone, page);
  await expect(page.getByText('收款成功')).toBeVisible({ timeout: 15_000 });
  expect(bill.state).toBe('settled');
});

test('a payment is cancelled only when the server says so, and one that was made meanwhile is a sale', async ({ phone }) => {
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal('ORDERPAYING');
  });
  const losses = ['request' as const];
  lose(phone, `${payments}CancelPay`, () => losses.shift());
  const { page, bill } = await open(phone);
  await page.getByRole('button', { name: '取消支付' }).click();
  await expect(phone.top.getByText('服务器暂时没有响应')).toBeVisible();
  await expect(page.getByText('正在支付中')).toBeVisible();

  phone.backoffice.db.payments.push({ id: 'P1', billId: bill.id, storeId: '101', ...bill.payments[0]!, state: 'paid' });
  await page.waitForTimeout(300);
  await page.getByRole('button', { name: '取消支付' }).click();
  await (await phone.page('html/UI/transparent_pop')).getByRole('button', { name: '继续结账' }).click();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');
});

test('who leaves takes the payment with him, unless the customer has paid', async ({ phone }) => {
  const { page, bill } = await open(phone);
  const { db } = phone.backoffice;
  await scan(phone, page, paymentCodes.slow);
  await expect(page.getByText('正在支付中')).toBeVisible();
  const leave = async () => {
    const former = phone.top.frames();
    await phone.back();
    const question = await phone.page('html/UI/transparent_pop', former);
    await question.getByRole('button', { name: '确定' }).click();
  };
  db.payments[0]!.state = 'paid';
  phone.answer(`${payments}ExceptionRepay`, () => {
    throw new Refusal('ORDERPAYING');
  });
  await leave();
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(bill.state).toBe('settled');

  const next = await open(phone);
  await leave();
  await expect.poll(() => phone.windows()).toEqual([]);
  expect([next.bill.state, db.payments.length, await stored(phone)]).toEqual(['open', 1, '']);
});

test('an order whose money is collected once more is paid by the customer, not by word', async ({ phone }) => {
  const { db } = phone.backoffice;
  const order = db.bills.find((one) => one.state === 'settled' && one.payments[0]!.payType === 'WXPAY')!;
  const payment = { id: 'P1', billId: order.id, storeId: '101', payType: 'WXPAY', amount: 88, state: 'waiting' as const };
  db.payments.push(payment);
  const page = await phone.open('html/shop/shop_paycode', {
    title: '结算',
    params: { pay_type: 'WXPAY', payinfo: { BILL_ID: 'P1', BILL_CODE: order.id, PSUMS: 88 } },
  });
  await scan(phone, page, paymentCodes.refused);
  await expect(page.getByText('余额不足')).toBeVisible();
  await scan(phone, page);
  await expect(page.getByText('收款成功')).toBeVisible();
  expect(payment.state).toBe('paid');
  // The payment service knows the payment, the others the order.
  expect(phone.requests(`${payments}Pay`)).toMatchObject([{ bill_id: 'P1' }, { bill_id: 'P1' }]);
  const [submitted] = phone.requests(`${checkout}.MiraBillsSubmitCheckOut`);
  expect(submitted).toMatchObject({ bill_id: order.id, pay: 88 });
  expect(submitted).not.toHaveProperty('bill_type');
  expect(await stored(phone)).toBeNull();
});

test('some stores close their day with each sale', async ({ phone }) => {
  let tries = 0;
  phone.answer('keloBrelService.cashierRecord.SaveCashierRecordService', () => {
    if (!tries++) throw new Refusal('日结未审核');
  });
  const { page, bill } = await open(phone, 'CASH', {}, 'jov');
  const told = await phone.page('html/UI/transparent_pop');
  await expect(told.getByText('日结未审核')).toBeVisible();
  expect(bill.state).toBe('settled');
  await told.getByRole('button', { name: '重试扎帐' }).click();
  await expect(page.getByText('收款成功')).toBeVisible();
});
