import { type Database, tables } from '../../server/database';
import { managesStore, newsOf } from '../news';

/** A message to a user in the message centre. */
export interface Notification {
  id: string;
  userId: string;
  /** The message centre's code: "10011" a registration, "10012" an article or notice … */
  kind: string;
  subKind: string;
  kindName: string;
  /** The id of the record that the message is about. */
  refId: string;
  title: string;
  text: string;
  /** Further parameters for the page that the message opens. */
  extras?: Record<string, string>;
  at: string;
  read: boolean;
  /** The message is shown over the main window until the user has read it. */
  isUrgent: boolean;
}

declare module '../../server/database' {
  interface Database {
    /** The oldest notification comes first. */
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
  // Reading `db.notifications` for the first time makes the demo notifications from the records, so this one may be among them
  // already.
  if (db.notifications.some((one) => matterOf(one) === matterOf(notification))) return;
  db.notifications.push({ id: db.newId(), ...notification });
}

/** Notifies the managers of a store, except the one who has done it. */
export function notifyManagers(db: Database, storeId: string, told: Told, doneBy?: string): void {
  for (const user of db.users) if (managesStore(user, storeId) && !user.hasLeft && user.id !== doneBy) notify(db, user.id, told);
}
