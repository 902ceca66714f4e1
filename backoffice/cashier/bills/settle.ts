import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Bill } from '../tables/selling';
import { stockOf, takeStock } from '../../goods/shelves';
import { bookCommissions } from '../../distribution/earnings/booking';
import { appraise } from '../../members/standing';
import { purchases, round } from '../../reports/figures';
import { fulfilPlan } from '../../members/plans/plans';
import { Refusal, type Ask } from '../../server/service';
import { creditedShares } from './clerks';
import { chargeMember, checkMeans } from './fromMember';
import { checkDeductions, spendDeductions } from './deductions';
import { firstSale, freeBill, isBeingPaid, ownBill } from './open';
import { scannedPart } from './payments';
import { refillCards } from './refund';
import { received, totals, uncovered } from './split';

/** Takes the goods from the stock. What the store lacks comes from the store named for it, else from others on all channels. */
function handOver(db: Database, bill: Bill): void {
  const others = db.stores.filter(({ id, channelId }) => channelId > 0 && id !== bill.storeId);
  for (const line of bill.lines) {
    const { skuId, quantity, shippingStoreId: named, sentBy } = line;
    let left = quantity;
    if (byId(db.stores, bill.storeId)!.channelId > 0) {
      const isAssignedAway = sentBy === '1' || sentBy === '2';
      let missing = isAssignedAway ? quantity : quantity - Math.max(0, stockOf(db, bill.storeId, skuId).free);
      for (const { id } of [...others.filter((store) => store.id === named), ...others]) {
        const sent = Math.min(missing, stockOf(db, id, skuId).free);
        if (sent <= 0) continue;
        takeStock(db, id, skuId, sent);
        line.shippingStoreId ??= id;
        missing -= sent;
        left -= sent;
      }
    }
    if (left) takeStock(db, bill.storeId, skuId, left);
  }
}

/** The next number of the store's day, as in "HZ01240305007". */
function nextCode(db: Database, { storeId, soldAt }: Bill): string {
  const day = byId(db.stores, storeId)!.code + soldAt.slice(2, 10).replaceAll('-', '');
  const numbers = db.bills.filter(({ code }) => code.startsWith(day)).map(({ code }) => Number(code.slice(day.length)));
  return day + String(Math.max(0, ...numbers) + 1).padStart(3, '0');
}

/**
 * One point for each yuan received. A return takes back the points of its sale: goods that come back one by one cost as many
 * points in all as goods that come back together.
 */
function pointsFor(db: Database, bill: Bill): number {
  const first = firstSale(db, bill);
  const isBefore = (other: Bill) => other !== bill && other.state === 'settled' && firstSale(db, other) === first;
  const before = first === bill ? 0 : round(db.bills.filter(isBefore).reduce((sum, other) => sum + received(other), 0));
  return Math.trunc(round(before + received(bill))) - Math.trunc(before);
}

/** Makes the open bill a sale: from now on it counts in stock, points and figures. */
export function settle(ask: Ask): Bill {
  const { db, user, text } = ask;
  if (byId(db.bills, text('bill_id'))?.state === 'settled') throw new Refusal('单据已经提交，不能操作');
  const bill = ownBill(ask);
  const { due } = totals(bill);
  if (!bill.lines.length) throw new Refusal('请先添加商品');
  if (uncovered(db, bill)) throw new Refusal(`收款金额${received(bill)}元与应收金额${due}元不一致，请重新收款`);
  const paid = db.payments.find(({ billId, state }) => billId === bill.id && state === 'paid')?.amount ?? 0;
  const { amount } = scannedPart(bill);
  if (amount !== paid) throw new Refusal(amount < 0 ? '尚未向顾客退款' : '尚未收到顾客的付款');
  // Once the customer has paid the rest, these checks could only do harm: nobody can change the bill any more, so a bill that
  // fails them could never be settled.
  if (!isBeingPaid(db, bill)) {
    checkMeans(db, bill);
    checkDeductions(db, bill);
  }

  // For a past sale, the bill already holds the day of that sale.
  if (bill.mode !== 1) bill.soldAt = now();
  bill.code = nextCode(db, bill);
  bill.clerkShares = creditedShares(bill, user.id);
  bill.cashierId = user.id;
  chargeMember(db, bill, user.id);
  freeBill(bill).state = 'settled';
  // The goods of a presale haven't arrived yet.
  if (bill.mode !== 2) handOver(db, bill);
  spendDeductions(db, bill);
  refillCards(db, bill);
  const member = byId(db.members, bill.memberId);
  if (member && !bill.noPoints) member.points = Math.max(0, member.points + pointsFor(db, bill));
  if (member) appraise(db, member, purchases(db.bills).get(member.id)!, due);
  fulfilPlan(db, bill);
  bookCommissions(db, bill);
  return bill;
}
