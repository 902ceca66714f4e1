import { expect, test } from '@playwright/test';
import { createBackoffice } from '..';
import { addLine, removeLine } from '../cashier/bills/lines';
import { currentBill } from '../cashier/bills/open';
import { handToCashier, lineToGiveOut, newDraft } from './returning';

function sale() {
  const { db } = createBackoffice();
  const sold = db.bills.find(({ storeId, state, type }) => storeId === '101' && state === 'settled' && type === 18)!;
  return { db, sold, open: currentBill(db, '101', 0) };
}

test('what has come back once does not come back again', () => {
  const { db, sold, open } = sale();
  handToCashier(db, newDraft(db, sold, '2'), open);
  // Until it is settled it can be begun anew.
  handToCashier(db, newDraft(db, sold, '2'), open);
  expect(open.lines.map(({ quantity }) => -quantity)).toEqual(sold.lines.map(({ quantity }) => quantity));
  open.state = 'settled';
  expect(() => newDraft(db, sold, '0')).toThrow('已全部退回');
});

test('a return that is given up in the cashier leaves it free', () => {
  const { db, sold, open } = sale();
  handToCashier(db, newDraft(db, sold, '2'), open);
  for (const { id } of open.lines) removeLine(open, id);
  addLine(db, open, { skuId: db.skus[0]!.id, quantity: 1 });
  expect(open).toMatchObject({ type: 18, memberId: '', clerkShares: [] });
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
