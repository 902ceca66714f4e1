import type { Database } from './database';
import type { User } from '../clerks/tables/people';
import { sign } from './passwords';

/**
 * A session is checked by its signature and not stored, so users stay signed in when the development server restarts. A session
 * ends when the account is disabled, or when the user moves to another store: otherwise the phone would go on selling for the old
 * store. A new `db.sessionSecret` ends all sessions.
 */
export const sessionOf = (db: Database, user: User) => ({
  SESSIONKEY: `${user.id}.${sign(`${user.id} ${user.storeId}`, db.sessionSecret)}`,
  TOKEN: sign(`token ${user.id}`, db.sessionSecret),
});

export function sessionUser(db: Database, sessionKey: string): User | undefined {
  const user = db.users.find(({ id }) => id === sessionKey.split('.')[0]);
  return user?.enabled && sessionOf(db, user).SESSIONKEY === sessionKey ? user : undefined;
}

/** Whether the user is the account for registration. Anybody can get a session for it without a password. */
export const isGuest = (user: User): boolean => user.code === 'register';
