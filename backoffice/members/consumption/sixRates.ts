import { managerRole } from '../../clerks/tables/people';
import { salesAmong } from '../../reports/figures';
import { day, dayText } from '../../server/days';
import { Refusal, type Ask } from '../../server/service';
import { storesAsked } from '../analysis/behind';
import type { Member } from '../tables/members';

/** The first day of this month, quarter or year, by `timetype`. */
function firstDay(type: string): string {
  const today = new Date();
  const month = { 2: Math.floor(today.getMonth() / 3) * 3, 3: 0 }[type] ?? today.getMonth();
  return dayText(new Date(today.getFullYear(), month, 1));
}

/** The members who belong to the asked role: for a clerk her own members, otherwise all members of the store. */
function members(ask: Ask): Member[] {
  const { db, user, text } = ask;
  const role = text('role_id');
  if (role && !user.roleIds.includes(role)) throw new Refusal('没有该职位的权限');
  const stores = new Set(storesAsked(ask).map(({ id }) => id));
  const seesStore = user.type !== '2' || role === managerRole;
  return db.members.filter(({ storeId, clerkId }) => stores.has(storeId) && (seesStore || clerkId === user.id));
}

/** The ids of the members who bought something within the last 365 days. */
function buyers({ db }: Ask): Set<string> {
  const first = day(-365);
  return new Set(salesAmong(db.bills.filter(({ soldAt }) => soldAt >= first)).map(({ memberId }) => memberId));
}

/** The members behind each figure of the report, by the `query_type` that asks for their list. */
export function countsOf(ask: Ask): Record<'10' | '11' | '12', Member[]> {
  const [all, begin, active] = [members(ask), firstDay(ask.text('timetype')), buyers(ask)];
  return {
    10: all.filter(({ joinedOn }) => joinedOn < begin),
    11: all.filter(({ id }) => !active.has(id)),
    12: all,
  };
}

/** The members behind a figure of the report, if the list asks for one; undefined for all other lists. */
export function behindCount(ask: Ask): Member[] | undefined {
  const type = ask.text('query_type');
  return type === '10' || type === '11' || type === '12' ? countsOf(ask)[type] : undefined;
}
