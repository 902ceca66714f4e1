import type { User } from '../../clerks/tables/people';
import { changeGold } from '../../engagement/gold';
import type { GoldRule } from '../../engagement/tables/rewards';
import type { Database } from '../../server/database';

/** Whether a rule rewards this accuracy: it has to lie above `from` and up to `to`. Without `to`, `from` itself is enough. */
const isMet = ({ from, to }: GoldRule, accuracy: number) => (to ? accuracy > from && accuracy <= to : accuracy >= from);

/** Gives the gold for this accuracy, once for each material or test, and returns how much gold it was. */
export function reward(db: Database, { id: userId }: User, reason: '1003' | '1005', refId: string, accuracy: number): number {
  const rule = db.goldRules.find((one) => one.reason === reason && isMet(one, accuracy));
  const isPaid = db.gold.some((one) => one.userId === userId && one.reason === reason && one.refId === refId);
  if (!rule || isPaid) return 0;
  changeGold(db, { userId, reason, subReason: rule.subReason, refId, change: rule.gold });
  return rule.gold;
}
