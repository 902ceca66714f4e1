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

/** Changes a card's balance: below 0 the card pays, above 0 it gets money back. All changes of balances go through here. */
export function changeCard(db: Database, card: ValueCard, change: number, billId: string): void {
  // Read the records before the balance changes: the demo records are made on first use, from the balances.
  const records = db.cardRecords;
  const amount = round(change);
  if (!amount) return;
  card.balance = round(card.balance + amount);
  if (card.memberId) records.push(recordOf(db, card, amount, billId));
}

/** Hands a card with its balance on to a member. */
export function bindCard(db: Database, card: ValueCard, memberId: string): void {
  if (card.memberId) throw new Refusal('该储值卡已绑定会员');
  const records = db.cardRecords;
  card.memberId = memberId;
  records.push(recordOf(db, card, card.balance, ''));
}
