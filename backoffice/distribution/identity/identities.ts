import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { type Ask, Refusal } from '../../server/service';
import { type Identity, type Role, roles } from './tables/identities';

export const identityOf = (db: Database, userId: string, role: Role): Identity | undefined =>
  db.identities.find((one) => one.userId === userId && one.role === role);

export const isActive = (db: Database, userId: string, role: Role): boolean => identityOf(db, userId, role)?.isFrozen === false;

/** A user's state in a role: 0 doesn't have the role, 1 enabled, 2 frozen. */
export function stateOf(db: Database, userId: string, role: Role): 0 | 1 | 2 {
  const found = identityOf(db, userId, role);
  return !found ? 0 : found.isFrozen ? 2 : 1;
}

/** The role that a call names. */
export function roleOf({ text }: Pick<Ask, 'text'>): Role {
  const role = roles.find((one) => one === text('drp_role_code', 'role_code', 'roleCode'));
  if (!role) throw new Refusal('没有该身份');
  return role;
}

/** The roles in which a user can introduce others to a role. The roles that are missing here need no introducer. */
const introducerRoles: Partial<Record<Role, Role[]>> = { FC: ['FCP', 'SMB'], SMB: ['SMB'] };

export const needsIntroducer = (role: Role): boolean => role in introducerRoles;

/** The users whom the caller may name as introducer for this role. */
export const introducersFor = ({ db, user: caller }: Ask, role: Role): User[] =>
  db.users.filter(
    ({ id, enabled, hasLeft }) =>
      id !== caller.id && enabled && !hasLeft && introducerRoles[role]?.some((one) => isActive(db, id, one)),
  );
