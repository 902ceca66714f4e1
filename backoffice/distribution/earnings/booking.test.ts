/*
 * Checks that commissions stay in balance when goods come back, and that the demo data agrees with
 * itself. The first test books a sale and its returns and compares the manager's sums along the
 * way; the second only reads what `createBackoffice` has filled in.
 */
import { expect, test } from '@playwright/test';
import { createBackoffice } from '../..';
import { bookCommissions } from './booking';
import { earned } from './commissions';

test('what comes back piece by piece takes to the cent what its sale gave, also when that was withdrawn', () => {
  const { db } = createBackoffice();
  const manager = db.users.find(({ code }) => code === 'manager')!;
  const before = earned(db, manager.id, 'FC');
  const model = db.bills.find(({ type, lines }) => type === 18 && lines.length === 1)!;
  const line = { ...model.lines[0]!, price: 5.7, quantity: 3 };
  // Without a member no clerk can claim the flow commission, so both kinds go to the manager as
  // distributor.
  const sold = { ...model, id: 'sold', memberId: '', distributorId: manager.id, lines: [line] };
  db.bills.push(sold);
  bookCommissions(db, sold);
  // On the whole sale of 17.10, 5% are 0.86 (rounded up from 0.855) and 3% are 0.51. For a single piece they are 0.29 and 0.17.
  expect(earned(db, manager.id, 'FC').expected - before.expected).toBeCloseTo(1.37, 5);

  for (const one of db.commissions)
    if (one.billId === 'sold') Object.assign(one, { dueOn: '2020-01-01', withdrawalId: '860001' });
  // The commission was the manager's, so the manager loses it, whoever takes the goods back.
  for (const id of ['first', 'second', 'third']) {
    // Each return is booked before the next, because a booking counts what the earlier ones took.
    // Service loses 0.29, 0.28 and 0.29, together 0.86; flow loses 0.17 three times, together
    // 0.51.
    const back = { ...sold, id, soldBillId: 'sold', distributorId: '3005', lines: [{ ...line, quantity: -1 }] };
    db.bills.push(back);
    bookCommissions(db, back);
  }
  // The returns inherit the past due day but no withdrawal, so their -1.37 counts as withdrawable
  // although the sale's commission is already withdrawn.
  const after = earned(db, manager.id, 'FC');
  expect(after.expected).toBe(before.expected);
  expect(after.withdrawable - before.withdrawable).toBeCloseTo(-1.37, 5);
});

test('cards and their records agree, and so do withdrawals and what they took', () => {
  const { db } = createBackoffice();
  for (const { id, memberId, balance } of db.valueCards) {
    const held = db.cardRecords.filter(({ cardId }) => cardId === id).reduce((sum, { amount }) => sum + amount, 0);
    if (memberId) expect(held).toBeCloseTo(balance, 5);
  }
  for (const { id, userId, role } of db.withdrawals) {
    const taken = db.commissions.filter(({ withdrawalId }) => withdrawalId === id);
    expect(taken.length).toBeGreaterThan(0);
    expect(taken.every((one) => one.ownerId === userId && one.role === role)).toBe(true);
  }
});
