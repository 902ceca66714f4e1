import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { day, now } from '../server/days';
import { type Ask, Refusal } from '../server/service';
import type { GoldEntry } from './tables/rewards';

/** The gold that a user can spend, and all the gold that the user has ever earned. */
export function goldOf(db: Database, userId: string): { available: number; earned: number } {
  const changes = db.gold.flatMap((entry) => (entry.userId === userId ? entry.change : []));
  const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0);
  return { available: sum(changes), earned: sum(changes.filter((change) => change > 0)) };
}

type Change = Pick<GoldEntry, 'userId' | 'reason' | 'change'> & Partial<GoldEntry>;

/** Gives a user gold, or takes gold when the change is below 0. A user can't spend more gold than she has. */
export function changeGold(db: Database, change: Change): void {
  if (goldOf(db, change.userId).available + change.change < 0) throw new Refusal('金币不足');
  db.gold.push({ subReason: '', refId: '', ...change, id: db.newId(), at: now() });
}

export const ruleOf = (db: Database, subReason: string) => db.goldRules.find((rule) => rule.subReason === subReason);

/** Gives gold for the first comment of a day. Returns the text that tells the user, or "" for further comments. */
export function rewardComment(db: Database, { id: userId }: User, refId: string): string {
  const { reason, subReason, gold: change } = ruleOf(db, '10020002')!;
  const isRewarded = db.gold.some(
    (entry) => entry.userId === userId && entry.subReason === subReason && entry.at.startsWith(day()),
  );
  if (isRewarded) return '';
  changeGold(db, { userId, reason, subReason, refId, change });
  return `恭喜获得${change}金币`;
}

/** The id that a call names. It must be the caller's, as users see only their own gold, cards and orders. */
export function ownId({ user, text }: Ask, name: string): string {
  if (text(name) !== user.id) throw new Refusal('没有权限');
  return user.id;
}
