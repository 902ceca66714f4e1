import { tables } from '../../server/database';

/** A user who also sells as a distributor, for any store. */
export interface Distributor {
  userId: string;
  isFrozen: boolean;
}

declare module '../../server/database' {
  interface Database {
    distributors: Distributor[];
  }
}

tables({
  distributors: (db) =>
    db.users
      .filter(({ code }) => ['manager', 'HZ0101', 'HZ0102'].includes(code))
      .map(({ id, code }) => ({ userId: id, isFrozen: code === 'HZ0102' })),
});
