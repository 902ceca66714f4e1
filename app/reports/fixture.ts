import type { TestPhone } from '../../tools/testing/phone';

/** Today of all stores only this one sells: two pieces at this price, a fifth below their tags, by the clerk to a member. */
export function sellOnce({ backoffice: { db } }: TestPhone, price: number) {
  const today = new Date().toLocaleDateString('sv');
  const bill = db.bills.find(
    ({ storeId, state, lines, memberId }) => storeId === '101' && state === 'settled' && lines.length === 1 && memberId,
  )!;
  for (const other of db.bills) if (other.soldAt.startsWith(today)) other.state = 'parked';
  Object.assign(bill, { soldAt: `${today} 00:00:01`, state: 'settled', clerkShares: [{ clerkId: '3001', percent: 100 }] });
  Object.assign(bill.lines[0]!, { quantity: 2, price, tagPrice: price * 1.25, isGift: false });
  return bill;
}
