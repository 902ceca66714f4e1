/*
 * Selects a user's commissions in one role and adds them up by state. The state isn't stored: it
 * follows from the due day, the withdrawal and today's date, so an amount moves on from `expected`
 * or `processing` as days pass, without a write.
 */
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import type { Role } from '../identity/tables/identities';
import type { Commission, Withdrawal } from './tables/commissions';

export type State = 'expected' | 'withdrawable' | 'processing' | 'credited';

export const isCredited = ({ creditedOn }: Withdrawal): boolean => creditedOn <= day();

/**
 * The withdrawal is looked at first, so the due day matters only while there is none. A commission
 * due today can already be withdrawn, and a withdrawal credited today is already `credited`.
 */
export function stateOf(db: Database, { dueOn, withdrawalId }: Commission): State {
  const withdrawal = byId(db.withdrawals, withdrawalId);
  if (withdrawal) return isCredited(withdrawal) ? 'credited' : 'processing';
  return dueOn <= day() ? 'withdrawable' : 'expected';
}

export const sumOf = (commissions: Commission[]): number => round(commissions.reduce((sum, { amount }) => sum + amount, 0));

export const commissionsOf = (db: Database, userId: string, role: Role): Commission[] =>
  db.commissions.filter((one) => one.ownerId === userId && one.role === role);

/** What a user has earned in a role, by the state of the commissions. */
export function earned(db: Database, userId: string, role: Role): Record<State, number> {
  const own = commissionsOf(db, userId, role);
  const sum = (state: State) => sumOf(own.filter((one) => stateOf(db, one) === state));
  return {
    expected: sum('expected'),
    withdrawable: sum('withdrawable'),
    processing: sum('processing'),
    credited: sum('credited'),
  };
}
