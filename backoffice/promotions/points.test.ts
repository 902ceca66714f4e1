/*
 * Checks pointsRecord in two ways: its changes add up to each member's balance, and it takes in
 * only settled bills that earn points.
 */
import { expect, test } from '../../tools/testing';
import { pointsRecord } from './points';

test("every member's record adds up to his points", ({ phone }) => {
  const { db } = phone.backoffice;
  const sumOf = (id: string) => pointsRecord(db, id).reduce((sum, { points }) => sum + points, 0);
  expect(db.members.filter(({ id, points }) => sumOf(id) !== points)).toEqual([]);
});

test('only the settled bills of a member that earn points are in the record', ({ phone }) => {
  const { db } = phone.backoffice;
  const { id: memberId } = db.members.find(({ points }) => points === 0)!;
  // The copies inherit state and noPoints from the first bill, which has to be settled and earn
  // points.
  const sale = { ...db.bills[0], memberId, payments: [{ payType: 'CASH', amount: 99.9 }] };
  expect(pointsRecord(db, memberId)).toEqual([]);
  db.bills.push(
    { ...sale, id: db.newId(), soldAt: '2020-03-05 10:00:00' },
    { ...sale, id: db.newId(), soldAt: '2020-03-05 11:00:00', payments: [{ payType: 'CASH', amount: -40 }] },
    { ...sale, id: db.newId(), state: 'open' },
    { ...sale, id: db.newId(), noPoints: true },
  );
  // The later return comes first, and 99.9 yuan are cut to 99 points.
  expect(pointsRecord(db, memberId)).toMatchObject([
    { points: -40, reason: '退货扣减' },
    { points: 99, reason: '消费积分' },
  ]);
  expect(pointsRecord(db, '')).toEqual([]);
});
