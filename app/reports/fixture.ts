import type { TestPhone } from '../../tools/testing/phone';

/**
 * Leaves one sale of today in all stores: two pieces at this price, with 20 percent off, sold to a member. The clerk gets
 * `percent` of the sale, and the manager the rest.
 */
export function sellOnce({ backoffice: { db } }: TestPhone, price: number, percent = 100) {
  const today = new Date().toLocaleDateString('sv');
  const bill = db.bills.find(
    ({ storeId, state, lines, memberId }) => storeId === '101' && state === 'settled' && lines.length === 1 && memberId,
  )!;
  for (const other of db.bills) if (other.soldAt.startsWith(today)) other.state = 'parked';
  const manager = { clerkId: db.users.find(({ code }) => code === 'manager')!.id, percent: 100 - percent };
  const clerkShares = [{ clerkId: '3001', percent }, ...(manager.percent ? [manager] : [])];
  Object.assign(bill, { soldAt: `${today} 00:00:01`, state: 'settled', clerkShares });
  Object.assign(bill.lines[0]!, { quantity: 2, price, tagPrice: price * 1.25, isGift: false });
  return bill;
}
