import { expect, test } from '@playwright/test';
import { createBackoffice } from '..';
import { addLine, changeLine, removeLine } from '../cashier/bills/lines';
import { currentBill } from '../cashier/bills/open';
import { spendDeductions } from '../cashier/bills/deductions';
import { splitRefund } from '../cashier/bills/refund';
import { handToCashier, lineToGiveOut, newDraft, soldLines } from './returning';

function sale() {
  const { db } = createBackoffice();
  const sold = db.bills.find(({ storeId, state, type }) => storeId === '101' && state === 'settled' && type === 18)!;
  return { db, sold, open: currentBill(db, '101', 0) };
}

test('what has come back once does not come back again', () => {
  const { db, sold, open } = sale();
  handToCashier(db, newDraft(db, sold, '2'), open);
  // Until the return is settled, the clerk can begin it again.
  handToCashier(db, newDraft(db, sold, '2'), open);
  expect(open.lines.map(({ quantity }) => -quantity)).toEqual(sold.lines.map(({ quantity }) => quantity));
  open.state = 'settled';
  expect(() => newDraft(db, sold, '0')).toThrow('已全部退回');
});

test("another store's sale comes back there", () => {
  const { db, sold } = sale();
  expect(() => handToCashier(db, newDraft(db, sold, '2'), currentBill(db, '102', 0))).toThrow('原销售店铺');
});

test('a parked return bars a second one of its sale', () => {
  const { db, sold, open } = sale();
  handToCashier(db, newDraft(db, sold, '2'), open);
  open.state = 'parked';
  expect(() => handToCashier(db, newDraft(db, sold, '2'), currentBill(db, '101', 0))).toThrow('挂单');
});

test('of two lines of one SKU the dearer comes back once, at the price that was paid', () => {
  const { db, sold, open } = sale();
  sold.lines = [10, 90].map((price, at) => ({ ...sold.lines[0]!, id: `line${at}`, quantity: 1, price }));
  const draft = newDraft(db, sold, '0');
  draft.lines[1]!.quantity = -1;
  handToCashier(db, draft, open);
  expect(() => changeLine(open.lines[0]!, 'BILLSUB_RATE', '1')).toThrow('不能改价');
  open.state = 'settled';
  expect(soldLines(db, sold).map(({ returnedBefore }) => returnedBefore)).toEqual([0, 1]);
});

test("a return spends nothing that the last customer left in the cart, and takes no points that weren't earned", () => {
  const { db, sold, open } = sale();
  const [member, coupon] = [db.members[0]!, db.coupons.find(({ usedAt }) => !usedAt)!];
  const { points } = member;
  Object.assign(sold, { memberId: member.id, noPoints: true });
  Object.assign(open, { tagPoints: 50, couponCodes: [coupon.code] });
  handToCashier(db, newDraft(db, sold, '2'), open);
  spendDeductions(db, open);
  expect([member.points, Boolean(coupon.usedAt), open.noPoints]).toEqual([points, false, true]);
});

test('what was bought from the wallet and swapped for another size goes back to the wallet', () => {
  const { db, sold, open } = sale();
  const [{ skuId }] = (sold.lines = [{ ...sold.lines[0]!, quantity: 1, price: 88 }]);
  sold.payments = [{ payType: 'VIPPURSE', amount: 88 }];
  const draft = newDraft(db, sold, '3');
  draft.lines = [
    { ...draft.lines[0]!, quantity: -1 },
    { ...lineToGiveOut(db, draft, skuId), quantity: 1 },
  ];
  handToCashier(db, draft, open);
  open.state = 'settled';
  const back = currentBill(db, '101', 0);
  handToCashier(db, newDraft(db, open, '2'), back);
  splitRefund(db, back);
  expect(back.payments).toEqual([{ payType: 'VIPPURSE', amount: -88 }]);
});

test('a return that is given up in the cashier leaves it free', () => {
  const { db, sold, open } = sale();
  handToCashier(db, newDraft(db, sold, '2'), open);
  for (const { id } of open.lines) removeLine(open, id);
  addLine(db, open, { skuId: db.skus[0]!.id, quantity: 1 });
  expect(open).toMatchObject({ type: 18, memberId: '', clerkShares: [] });
});

test('an exchange whose returned goods are taken off again is a sale like any other', () => {
  const { db, sold, open } = sale();
  const draft = newDraft(db, sold, '1');
  draft.lines[0]!.quantity = -1;
  draft.lines.push({ ...lineToGiveOut(db, draft, db.skus[0]!.id), quantity: 1 });
  handToCashier(db, draft, open);
  removeLine(open, open.lines[0]!.id);
  expect(open).toMatchObject({ type: 18, soldBillId: undefined, lines: [{ quantity: 1 }] });
});

test('another size costs what was paid, and another style needs the exchange for it', () => {
  const { db, sold } = sale();
  const [line] = (sold.lines = [{ ...sold.lines[0]!, price: 88 }]);
  const { styleId } = db.skus.find(({ id }) => id === line.skuId)!;
  const [same, other] = [true, false].map((isSame) => db.skus.find((sku) => (sku.styleId === styleId) === isSame)!);
  expect(lineToGiveOut(db, newDraft(db, sold, '3'), same!.id).price).toBe(88);
  expect(() => lineToGiveOut(db, newDraft(db, sold, '3'), other!.id)).toThrow('同款');
  expect(lineToGiveOut(db, newDraft(db, sold, '1'), other!.id).price).toBe(other!.price);
});
