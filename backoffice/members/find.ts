import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Member } from './tables/members';

/** The member with this id, card number or mobile number. */
export const findMember = (db: Database, key: string): Member | undefined =>
  byId(db.members, key) ?? (key ? db.members.find((member) => member.cardNo === key || member.mobile === key) : undefined);
