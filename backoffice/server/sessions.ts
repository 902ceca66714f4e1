import type { Database } from './database';
import type { User } from '../clerks/tables/people';
import { sign } from './passwords';

/**
 * Sessions are proven by signature instead of kept, so a restart of the development server logs nobody out. A disabled
 * account ends its own, and so does a move to another store, or the phone would go on selling in the name of the old one. A
 * new `db.sessionSecret` ends all.
 */
export const sessionOf = (db: Database, user: User) => ({
  SESSIONKEY: `${user.id}.${sign(`${user.id} ${user.storeId}`, db.sessionSecret)}`,
  TOKEN: sign(`token ${user.id}`, db.sessionSecret),
});

export function sessionUser(db: Database, sessionKey: string): User | undefined {
  const user = db.users.find(({ id }) => id === sessionKey.split('.')[0]);
  return user?.enabled && sessionOf(db, user).SESSIONKEY === sessionKey ? user : undefined;
}

/** Anybody gets this account's session by asking for it. */
export const isGuest = (user: User): boolean => user.code === 'register';
