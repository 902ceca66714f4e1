/*
 * Plays sales at the checkout from the first article to the submitted bill. Cashier runs the app's
 * own core functions inside a page of the test phone, so a call takes the app's way to the demo
 * back office, while the checks also read the office's database directly. Clerk and manager work
 * on the same open bill, which the tests of the lock build on. A sale follows an order: add lines,
 * split the amount among pay types, collect the mobile payment, submit.
 */
import type { Frame } from '@playwright/test';
import '../../../app/core/ui/fixture';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { figures } from '../../reports/figures';
import { stockOf } from '../../goods/shelves';

/** What these services are sent besides the bill, where a test doesn't care about the values. */
const usual: Record<string, object> = {
  CheckOutCaclPayType: { terminal_type: 1, bill_type: 18, bill_makeup: 0 },
  CheckOutSavePayType: { terminal_type: 1, department_id: '101', depot_id: undefined },
  MiraBillsSubmitCheckOut: { op_type: 1, change: 0, pay: 0, bill_type: 18, device_id: '', _req_time_: '', _req_type: 0 },
  UpdateRetailsubTmp: { bill_type: 18, op_type: 1 },
  CheckOutSaveChooseClerkBySKU: { bill_type: 18 },
};

/** Calls the back office as a page of the cashier does. */
class Cashier {
  constructor(
    readonly phone: TestPhone,
    readonly page: Frame,
    readonly bill_id: string,
  ) {}

  /**
   * Signs in as the user, opens a plain page and asks the app for the current bill. That is the
   * store's open bill if there is one, so a colleague gets the same id, and a new one after a
   * submission.
   */
  static async open(phone: TestPhone, user = 'clerk'): Promise<Cashier> {
    const page = await phone.open('html/trial/hello', { user });
    return new Cashier(phone, page, (await page.evaluate(() => core.getPosBillID(null, true)))!);
  }

  /**
   * Looks the bill up afresh each time, so it shows what the services have done to it since.
   */
  get bill() {
    return this.phone.backoffice.db.bills.find(({ id }) => id === this.bill_id)!;
  }

  /**
   * The function runs in the browser and can't see the test's variables, so the values are handed
   * over as an argument.
   */
  add(sku: string, nums = 1, free = 0) {
    return this.page.evaluate(([id, count, gift]) => core.addPosSku(id, '', null, '', count, gift), [sku, nums, free] as const);
  }

  /** Calls a service of the checkout. */
  call(name: string, fields: object = {}) {
    // Later fields win: those of the test over the usual ones, and these over the bill and store.
    // An undefined depot_id in usual thus takes the store out of that request.
    const v1 = { bill_id: this.bill_id, depot_id: '101', ...usual[name], ...fields };
    return this.page.evaluate(
      async ([method, request]) => {
        // A refusal comes back as its message instead of an error, so tests can compare either
        // outcome directly.
        const { success, msg, data } = await core.VekApi.invokeV3Java(method, { v1: request });
        return success ? data : msg;
      },
      [name.includes('.') ? name : `miraBillsCheckoutService.${name}`, v1] as const,
    );
  }

  /** The amount that each pay type takes. */
  async split(name = 'CheckOutCaclPayType', fields = {}) {
    // Passes a refusal on as text. Otherwise it leaves out pay types that take nothing, so a bill
    // with nothing to pay gives an empty object.
    const rows = await this.call(name, fields);
    if (typeof rows === 'string') return rows;
    return Object.fromEntries(rows.filter(({ SUMS }: any) => SUMS).map(({ PAY_TYPE, SUMS }: any) => [PAY_TYPE, SUMS]));
  }
  save = (pay_type: string, sums: number) => this.split('CheckOutSavePayType', { pay_type, sums });

  /**
   * Returns just the message, which is empty when the call succeeds.
   */
  cancelPayment = () => this.page.evaluate(async (id) => (await core.VekApi.Pos.cancelWZF(id, null, '101')).msg, this.bill_id);

  pay = (auth_code: string) =>
    this.page.evaluate(
      async ([bill_id, code]) =>
        (
          await core.VekApi.invoke('Dorv_Payment.dll/Dorv_Payment/Q71_Input_Pay', {
            bill_id,
            auth_code: code,
            depot_code: '101',
            system_type: 19,
          })
        ).msg,
      [this.bill_id, auth_code] as const,
    );
}

/**
 * Finds an article of which store 101 has more than 3 free, enough for the few that a test sells.
 * A different position gives another stock row.
 */
const inStock = ({ backoffice: { db } }: TestPhone, at = 0) => {
  const { skuId } = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 3)[at]!;
  return db.skus.find(({ id }) => id === skuId)!;
};

test('a sale is split, paid and submitted once, and counts in stock, points and the figures of the day', async ({ phone }) => {
  const { db } = phone.backoffice;
  const sku = inStock(phone);
  const member = db.members.find(({ cardNo, storeId }) => cardNo && storeId === '101')!;
  // Copies the number now, because the member's record itself changes with the sale.
  const { points } = member;
  const { onHand } = stockOf(db, '101', sku.id);
  // Works the figures out anew at each call, so that before and after can be compared for the day
  // of the first bill.
  const sold = () =>
    figures(
      db.bills.filter(({ storeId, soldAt }) => storeId === '101' && soldAt.slice(0, 10) === db.bills[0]!.soldAt.slice(0, 10)),
    );
  const before = sold();
  const cashier = await Cashier.open(phone);
  await cashier.add(sku.id, 2);
  const due = sku.price * 2;
  expect(await cashier.call('CheckOutUpdateVip', { vip_code: member.cardNo })).toMatchObject({ vip_id: member.id });
  expect(await cashier.call('CheckOutCaclPayAmount')).toMatchObject({ nums: 2, ssums: due });

  expect(await cashier.split()).toEqual({ WXPAY: due });
  // Saving cash leaves the rest to the mobile payment: with 300 due, 50 in cash leaves 250.
  expect(await cashier.save('CASH', 50)).toEqual({ CASH: 50, WXPAY: due - 50 });
  expect(await cashier.save('BANKCARD', due)).toBe('收款金额不能超过应收金额');
  // A mobile amount that is set by hand is kept even if it is too small. The submission then fails
  // until split works out the rest again.
  expect(await cashier.save('WXPAY', 10)).toEqual({ CASH: 50, WXPAY: 10 });
  expect(await cashier.call('MiraBillsSubmitCheckOut')).toContain('不一致');
  expect(await cashier.split()).toEqual({ CASH: 50, WXPAY: due - 50 });
  expect(await cashier.call('MiraBillsSubmitCheckOut')).toBe('尚未收到顾客的付款');

  // Thirteen digits are an article's barcode, while a payment code has 16 to 24. The second code
  // has 18 and is accepted.
  expect(await cashier.pay('6901234567892')).toContain('付款码无效');
  expect(await cashier.pay('134567890123456789')).toBe('');
  // Once the money is taken, the bill accepts no more goods, as the amount would no longer match.
  expect(await cashier.add(sku.id)).toBe(false);
  await cashier.call('MiraBillsSubmitCheckOut');
  expect(await cashier.call('MiraBillsSubmitCheckOut')).toContain('已经提交，不能操作');

  expect(cashier.bill).toMatchObject({ state: 'settled', clerkShares: [{ clerkId: '3001', percent: 100 }] });
  expect(stockOf(db, '101', sku.id).onHand).toBe(onHand - 2);
  // The member gets one point for each whole unit of the amount.
  expect(member.points).toBe(points + Math.floor(due));
  const after = sold();
  expect([after.bills, after.items, after.amount]).toEqual([before.bills + 1, before.items + 2, before.amount + due]);
  expect(new Set(db.bills.map(({ code }) => code)).size).toBe(db.bills.length);
  expect((await Cashier.open(phone)).bill_id).not.toBe(cashier.bill_id);
});

test('a line changes its price by discount or amount, and a gift costs nothing', async ({ phone }) => {
  const sku = inStock(phone);
  const cashier = await Cashier.open(phone);
  await cashier.add(sku.id);
  await cashier.add(inStock(phone, 1).id, 1, 1);
  const [line] = cashier.bill.lines;
  const edit = (name: string, value: unknown) => cashier.call('UpdateRetailsubTmp', { billsub_id: line!.id, name, value });
  expect(await edit('BILLSUB_RATE', 0.5)).toMatchObject({ billsub_sprice: line!.tagPrice / 2, billsub_rate: 0.5 });
  expect(await edit('BILLSUB_SPRICE', line!.tagPrice + 1)).toBe('结算价不能高于吊牌价');
  expect(await edit('BILLSUB_SPRICE', 10)).toMatchObject({ billsub_sprice: 10 });
  expect(await edit('BILLSUB_NUMS', 3)).toMatchObject({ billsub_nums: 3 });
  // Three pieces at 10 and a gift at 0 make four pieces for 30.
  expect(await cashier.call('CheckOutCaclPayAmount')).toMatchObject({ nums: 4, ssums: 30 });
  expect(await cashier.call('CheckOutDeleteSub', { billsub_id: line!.id })).toBe(1);
  // Only the gift is left, so no pay type has anything to take.
  expect(await cashier.split()).toEqual({});
});

test("while one clerk has the bill at the checkout, a colleague can't change it", async ({ phone, colleague: other }) => {
  const sku = inStock(phone);
  const cashier = await Cashier.open(phone);
  await cashier.add(sku.id);
  await cashier.call('CheckOutUpdateLock', { bill_lock: 1 });
  // The lock holds off others but not its owner, who can still add a second line.
  await cashier.add(sku.id);
  const colleague = await Cashier.open(other, 'manager');
  expect(colleague.bill_id).toBe(cashier.bill_id);
  expect(await colleague.add(sku.id)).toBe(false);
  expect(cashier.bill.lines).toHaveLength(2);
  const refusal = '林静怡正在收银，请稍后再试';
  expect(await colleague.call('CheckOutUpdateLock', { bill_lock: 1 })).toBe(refusal);
  expect(await colleague.call('CheckOutCancel')).toBe(refusal);
  expect(await colleague.call('CheckOutUpdateSDepartmentId', { s_department_id: '102' })).toBe(refusal);
  expect(await colleague.pay('134567890123456789')).toBe(refusal);
  // Cancelling by the owner gives up the lock, and the colleague can add goods at once.
  await cashier.call('CheckOutCancel');
  expect(await colleague.add(sku.id)).toMatchObject({ clothing_id: sku.id });
});

test('a bill whose clerk is not heard of any more is free again, with the payment that she has left open', async ({
  phone,
  colleague: other,
}) => {
  const sku = inStock(phone);
  const cashier = await Cashier.open(phone);
  await cashier.add(sku.id);
  await cashier.split();
  const colleague = await Cashier.open(other, 'manager');
  // Moves the start of the lock back instead of waiting.
  const letPass = (minutes: number) => void (cashier.bill.lockedAt! -= minutes * 60_000);
  // The customer has to type a password first.
  expect(await cashier.pay('134567890123450002')).toBe('ORDERPAYING');
  letPass(2);
  // After two minutes the lock still holds: the call answers without a message, but the payment
  // stays. After two more it is removed.
  expect(await colleague.cancelPayment()).toBe('');
  expect(phone.backoffice.db.payments).toMatchObject([{ billId: cashier.bill_id, state: 'paying' }]);
  letPass(2);
  expect(await colleague.cancelPayment()).toBe('');
  expect(phone.backoffice.db.payments).toEqual([]);
  expect(await colleague.call('CheckOutUpdateLock', { bill_lock: 1 })).toBeFalsy();
  // The lock has changed hands, so now the first clerk is the one who is refused.
  expect(await cashier.pay('134567890123456789')).toBe('沈佳慧正在收银，请稍后再试');
});

test('the clerks of the lines share the sale by what they sold', async ({ phone }) => {
  const { db } = phone.backoffice;
  const cashier = await Cashier.open(phone);
  await cashier.add(inStock(phone).id);
  await cashier.add(inStock(phone, 1).id);
  const [first, second] = cashier.bill.lines;
  // Round prices set directly in the records make the shares easy to work out.
  Object.assign(first!, { price: 100 });
  Object.assign(second!, { price: 200 });
  await cashier.call('CheckOutUpdateSubClerk', { billsub_id: first!.id, clerk_id: '3002' });
  const clerks = [
    { clerk_id: '3001', sale_percent: 50, clothing_id: second!.skuId },
    { clerk_id: '3002', sale_percent: 40, clothing_id: second!.skuId },
  ];
  // Turns the list into text at each call, so the second save sends the corrected percentage. The
  // first adds up to 90 and is refused.
  const save = () =>
    cashier.call('CheckOutSaveChooseClerkBySKU', { clothing_id: second!.skuId, clerk_list: JSON.stringify(clerks) });
  expect(await save()).toContain('100%');
  clerks[1]!.sale_percent = 50;
  await save();
  await cashier.split();
  // Cash covers the whole 300, so there is no mobile payment to wait for before submitting.
  await cashier.save('CASH', 300);
  await cashier.call('MiraBillsSubmitCheckOut');
  // Clerk 3002 sold the first line for 100 and half of the second, another 100: 200 of 300 is
  // 66.6667 percent. The other half leaves 33.3333 for 3001.
  expect(db.bills.find(({ id }) => id === cashier.bill_id)!.clerkShares).toEqual([
    { clerkId: '3002', percent: 66.6667 },
    { clerkId: '3001', percent: 33.3333 },
  ]);
});
