import { tables } from '../../../server/database';

/** The roles in which a user can sell for the company, besides working in the store. */
export const roles = ['FC', 'FD', 'FCP', 'SMB'] as const;
export type Role = (typeof roles)[number];

/** A user's state in one role. There is no record before the user has applied for the role. */
export interface Identity {
  userId: string;
  role: Role;
  /** In a frozen role the user earns nothing more, and can't withdraw what was earned. */
  isFrozen: boolean;
  /** The user who introduced this one, and earns along with her; empty in a role that needs no introducer. */
  introducerId: string;
}

declare module '../../../server/database' {
  interface Database {
    identities: Identity[];
  }
}

tables({
  identities(db) {
    const idOf = (code: string) => db.users.find((user) => user.code === code)!.id;
    const [clerk, manager, partner, frozen] = ['clerk', 'manager', 'HZ0101', 'HZ0102'].map(idOf) as [
      string,
      string,
      string,
      string,
    ];
    const identity = (userId: string, role: Role, more?: Partial<Identity>) => ({
      userId,
      role,
      isFrozen: false,
      introducerId: '',
      ...more,
    });
    // In the other stores, the managers and the first clerks are partners.
    const partners = db.users.filter(({ code, hasLeft, enabled }) => /0[01]$/.test(code) && !hasLeft && enabled);
    return [
      identity(clerk, 'FD'),
      identity(manager, 'FC', { introducerId: partner }),
      identity(manager, 'FD', { isFrozen: true }),
      identity(manager, 'FCP'),
      identity(partner, 'FC', { introducerId: manager }),
      identity(partner, 'SMB'),
      identity(frozen, 'FC', { introducerId: manager, isFrozen: true }),
      ...partners.map(({ id }) => identity(id, 'FCP')),
    ];
  },
});
