/*
 * Checks how goods that come back count in the sales figures and in the conversions of
 * invitations. Both tests use one history of linked bills, built on a demo bill and cut short
 * where fewer days are needed. The first compares single days with growing periods, the second
 * looks at which invitation gets the credit.
 */
import { expect, test } from '@playwright/test';
import { createBackoffice } from '..';
import type { Bill } from '../cashier/tables/selling';
import { conversions } from '../members/care/conversions';
import { figures, kept, purchases, salesAmong } from './figures';

/**
 * The first letter of the id becomes the SKU, so "a2" brings back the same goods as "a1".
 */
const line = (id: string, quantity: number, soldLineId?: string, price = 100) => ({
  id,
  skuId: id[0]!,
  quantity,
  price,
  soldLineId,
  tagPrice: 100,
  isReturn: quantity < 0,
});

/** A sale of two pieces. On the next day one of them is exchanged for something dearer, which comes back on the third day. */
function history(model: Bill) {
  const bill = (id: string, soldAt: string, lines: Bill['lines'], soldBillId?: string): Bill => ({
    ...model,
    id,
    soldAt,
    lines,
    soldBillId,
    state: 'settled',
    memberId: 'she',
    clerkShares: [{ clerkId: 'clerk', percent: 100 }],
  });
  return [
    bill('sale', '2025-01-31 10:00:00', [line('a1', 2)]),
    bill('swap', '2025-02-01 10:00:00', [line('a2', -1, 'a1'), line('b1', 1, undefined, 160)], 'sale'),
    bill('back', '2025-02-02 10:00:00', [line('b2', -1, 'b1', 160)], 'swap'),
    bill('rest', '2025-02-03 10:00:00', [line('a3', -1, 'a1')], 'sale'),
  ];
}

test('what comes back counts on its day, belongs to its sale and makes none', () => {
  const bills = history(createBackoffice().db.bills[0]!);
  const told = (days: Bill[]) => {
    const { amount, bills: count, items } = figures(days, 'clerk');
    return [
      amount,
      count,
      items,
      kept(days)
        .flatMap(({ lines }) => lines.map(({ skuId }) => skuId))
        .join(''),
    ];
  };
  expect(bills.map((bill) => told([bill]))).toEqual([
    [200, 1, 2, 'a'],
    [60, 0, 0, 'b'],
    [-160, 0, -1, ''],
    [-100, 0, -1, ''],
  ]);
  // Two days give 200 + 60 = 260, with one "a" and one "b" left. The third day takes off 160, the
  // fourth the last 100.
  expect([2, 3, 4].map((days) => told(bills.slice(0, days)))).toEqual([
    [260, 1, 2, 'ab'],
    [100, 1, 1, 'a'],
    [0, 0, 0, ''],
  ]);
  expect(salesAmong(bills.slice(0, 3)).map(({ id }) => id)).toEqual(['sale']);
  expect(purchases(bills.slice(0, 3)).get('she')).toEqual({ count: 1, amount: 100, last: '2025-01-31' });
});

test('an exchange comes of the invitation from which its sale came', () => {
  const { db } = createBackoffice();
  const model = db.invitations[0]!;
  const invited = (id: string, createdAt: string) => ({ ...model, id, memberId: 'she', createdAt });
  db.bills = history(db.bills[0]!).slice(0, 2);
  const found = () => conversions(db, db.invitations).map(({ invitation, bill }) => [invitation.id, figures([bill]).amount]);
  // Two hours after the sale. The exchange on the next day is later than this invitation, but
  // still earns it nothing.
  db.invitations = [invited('late', '2025-01-31 12:00:00')];
  expect(found()).toEqual([]);
  db.invitations.unshift(invited('early', '2025-01-30 12:00:00'));
  expect(found()).toEqual([['early', 260]]);
});
