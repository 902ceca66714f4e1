// Head office and its branches: everybody sees only their own office and its people.
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';

type Caller = Pick<Ask, 'db' | 'user'>;

export const officeIdOf = (db: Database, userId: string): string | undefined =>
  db.officeMembers.find((member) => member.userId === userId)?.officeId;

export const isOwnOffice = ({ db, user }: Caller, id: string): boolean => !byId(db.offices, id) || officeIdOf(db, user.id) === id;

export const isColleague = ({ db, user }: Caller, id: string): boolean =>
  !byId(db.users, id) || officeIdOf(db, id) === officeIdOf(db, user.id);
