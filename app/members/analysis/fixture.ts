/*
 * Puts a member and a bill into the test database by copying records of store 101 and replacing
 * only what matters. The new bill carries the new member's id, which ties the two together.
 */
import { day } from '../../../backoffice/server/days';
import type { TestPhone } from '../../../tools/testing/phone';

/** A clerk of the first store enrols a new member today and sells her something for `amount`. */
export function enrolAndSell({ backoffice: { db } }: TestPhone, clerkId: string, amount: number): { id: string; name: string } {
  const model = db.members.find(({ storeId }) => storeId === '101')!;
  const member = {
    ...model,
    id: db.newId(),
    name: '欧阳新',
    cardNo: '81000001',
    mobile: '16600001111',
    clerkId,
    cardTypeId: '51',
  };
  db.members.push({ ...member, joinedOn: day(), cardIssuedOn: day(), active: true, followerIds: [] });
  // Needs a settled bill of type 18 with at least one line, since its first line is copied too.
  const sale = db.bills.find(({ storeId, type, state }) => storeId === '101' && type === 18 && state === 'settled')!;
  const line = { ...sale.lines[0]!, quantity: 1, price: amount, isGift: false };
  db.bills.push({ ...sale, id: db.newId(), memberId: member.id, soldAt: `${day()} 00:00:01`, lines: [line] });
  return member;
}
