import { storeSeen } from '../../stores/staff';
import { storeInCharge } from '../../clerks/charge';
import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Member } from '../tables/members';

/** The members of the store who have no clerk. */
export function poolOf(ask: Ask): Member[] {
  const store = storeSeen(ask);
  return ask.db.members.filter((member) => member.storeId === store?.id && !member.clerkId);
}

/** Tests whether a user can look after members of this store. */
export const worksIn =
  (storeId?: string) =>
  (user: User): boolean =>
    user.storeId === storeId && user.enabled && !user.hasLeft;

/** The open applications. One lapses when the member gets another clerk, or when the applicant leaves the store. */
export function openApplications(ask: Ask, clerkId = '') {
  const pool = new Set(poolOf(ask).map(({ id }) => id));
  const clerks = new Set(ask.db.users.filter(worksIn(ask.store?.id)).map(({ id }) => id));
  return ask.db.poolApplications.filter(
    (one) => one.state === '0' && pool.has(one.memberId) && clerks.has(one.clerkId) && (!clerkId || one.clerkId === clerkId),
  );
}

/** Gives members to a clerk or, with "", back to the pool. This also decides all open applications for these members. */
export function assign(db: Database, members: Member[], clerkId: string): void {
  const ids = new Set(members.map(({ id }) => id));
  for (const member of members) member.clerkId = clerkId;
  for (const one of db.poolApplications)
    if (one.state === '0' && ids.has(one.memberId)) one.state = one.clerkId === clerkId ? '1' : '-1';
}

/** The clerk to whom the call gives members. The caller has to lead the clerk's store. */
export function clerkOfStore(ask: Ask, id: string, storeId = ask.text('department_id')): User {
  const store = storeInCharge(ask, storeId);
  const clerk = byId(ask.db.users, id);
  if (!clerk || !worksIn(store.id)(clerk)) throw new Refusal('该导购不属于本店');
  return clerk;
}
