import type { Purchases } from '../reports/figures';
import type { Database } from '../server/database';
import { day } from '../server/days';
import type { Member } from './tables/members';

/**
 * Works out a member's card type from her purchases, and her marks for how recently (`r`), how often (`f`), how dear (`i`) and
 * how much (`m`) she buys. `change` is the part of the amount that is new.
 */
export function appraise(db: Pick<Database, 'cardTypes'>, member: Member, bought: Purchases, change = bought.amount): void {
  const { cardTypes } = db;
  const { count, amount, last } = bought;
  const earned = (sum: number) => cardTypes.filter(({ from }) => sum >= from).at(-1) ?? cardTypes[0]!;
  const held = cardTypes.find(({ id }) => id === member.cardTypeId)!;
  const next = earned(amount);
  // A card type that was given to the member, not earned, stays until she has earned a better one.
  if (next.from > held.from || held.from <= earned(amount - change).from) member.cardTypeId = next.id;

  if (!count) return void Object.assign(member, { r: 0, f: 0, i: 0, m: 0 });
  member.r = 5 - [60, 120, 180, 240].filter((ago) => last < day(-ago)).length;
  member.f = Math.min(5, count);
  member.i = Math.min(5, 1 + Math.floor(Math.max(0, amount) / count / 600));
  member.m = Math.min(5, 1 + Math.floor(Math.max(0, amount) / 3000));
}
