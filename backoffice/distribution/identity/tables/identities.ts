import { tables } from '../../../server/database';

/** As what a user sells for the company beside the store. */
export const roles = ['FC', 'FD', 'FCP', 'SMB'] as const;
export type Role = (typeof roles)[number];

/** A user's standing in one role. There is none until it was applied for. */
export interface Identity {
  userId: string;
  role: Role;
  /** Earns nothing more, and can't withdraw what was earned. */
  isFrozen: boolean;
  /** Who brought this one in, and earns along; empty in a role that needs nobody. */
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
    // The other stores have partners too: their managers and first clerks.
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
