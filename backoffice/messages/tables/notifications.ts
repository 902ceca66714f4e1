import { type Database, tables } from '../../server/database';
import { managesStore, newsOf } from '../news';

/** Something that the message centre tells a user. */
export interface Notification {
  id: string;
  userId: string;
  /** The message centre's code: "10011" a registration, "10012" an article or notice … */
  kind: string;
  subKind: string;
  kindName: string;
  /** The record that the kind names. */
  refId: string;
  title: string;
  text: string;
  /** What the page of its kind needs beside the id. */
  extras?: Record<string, string>;
  at: string;
  read: boolean;
  /** To be shown over the main window until it is read. */
  isUrgent: boolean;
}

declare module '../../server/database' {
  interface Database {
    /** The oldest first. */
    notifications: Notification[];
  }
}

export type Told = Partial<Notification> & Pick<Notification, 'kind' | 'kindName' | 'title' | 'at'>;

const complete = (userId: string, told: Told) => ({
  userId,
  subKind: '',
  refId: '',
  text: '',
  read: false,
  isUrgent: false,
  ...told,
});

tables({
  notifications: (db) =>
    db.users
      .filter(({ hasLeft, roleIds }) => !hasLeft && roleIds.length)
      .flatMap((user) => newsOf(db, user).map((told) => complete(user.id, told)))
      .sort((a, b) => a.at.localeCompare(b.at))
      .map((notification, at) => ({ id: String(860001 + at), ...notification })),
});

const matterOf = ({ userId, kind, refId, at }: Omit<Notification, 'id'>) => [userId, kind, refId, at].join();

export function notify(db: Database, userId: string, told: Told): void {
  const notification = complete(userId, told);
  // Whoever reads the table first fills it, from records that may tell of this already.
  if (db.notifications.some((one) => matterOf(one) === matterOf(notification))) return;
  db.notifications.push({ id: db.newId(), ...notification });
}

/** Tells those who manage a store, but for who has done it. */
export function notifyManagers(db: Database, storeId: string, told: Told, doneBy?: string): void {
  for (const user of db.users) if (managesStore(user, storeId) && !user.hasLeft && user.id !== doneBy) notify(db, user.id, told);
}
