import type { ValueCard } from '../../cashier/tables/valueCards';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { Refusal } from '../../server/service';

const recordOf = (db: Database, { id: cardId, memberId }: ValueCard, amount: number, billId: string) => ({
  id: db.newId(),
  cardId,
  memberId,
  amount,
  at: now(),
  billId,
});

/** The one way in which a stored-value card's balance changes: it pays (below 0), or gets money back. */
export function changeCard(db: Database, card: ValueCard, change: number, billId: string): void {
  // Read first: the demo records are made from the balances as they stand.
  const records = db.cardRecords;
  const amount = round(change);
  if (!amount) return;
  card.balance = round(card.balance + amount);
  if (card.memberId) records.push(recordOf(db, card, amount, billId));
}

/** Hands a card on to a member, with what it holds. */
export function bindCard(db: Database, card: ValueCard, memberId: string): void {
  if (card.memberId) throw new Refusal('该储值卡已绑定会员');
  const records = db.cardRecords;
  card.memberId = memberId;
  records.push(recordOf(db, card, card.balance, ''));
}
