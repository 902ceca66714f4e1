import { randomInt } from 'node:crypto';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { leadsStaff } from './charge';
import { codeRange } from './tables/applications';
import type { User } from './tables/people';

/** An invitation code lets a new user into a store, so only the store's managers may give one. */
export const mayInvite = (user: User): boolean => user.type === '2' && user.enabled && leadsStaff(user);

/** A manager gets her code when she first asks for it. */
export function inviteCodeOf(db: Database, { id: userId }: User): string {
  const known = db.inviteCodes.find((one) => one.userId === userId);
  if (known) return known.code;
  const code = String(randomInt(...codeRange));
  db.inviteCodes.push({ code, userId });
  return code;
}

/** The manager whose code this is, as long as she may invite. */
export function hostOf(db: Database, code: string): User | undefined {
  const host = byId(db.users, db.inviteCodes.find((one) => one.code === code)?.userId ?? '');
  return host && mayInvite(host) ? host : undefined;
}
