import type { Member } from '../members/tables/members';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { Refusal } from '../server/service';

/** The member that a user is as a customer. The user's gold can turn into points of this member. */
export const ownMember = (db: Database, userId: string): Member | undefined =>
  byId(db.members, db.ownCards.find((own) => own.userId === userId)?.memberId ?? '');

export function bindOwnMember(db: Database, userId: string, member: Member | undefined): void {
  if (!member?.cardNo) throw new Refusal('该会员没有会员卡');
  if (ownMember(db, userId)) throw new Refusal('当前账号已绑定会员卡');
  if (db.ownCards.some(({ memberId }) => memberId === member.id)) throw new Refusal('该会员卡已被其他账号绑定');
  db.ownCards.push({ userId, memberId: member.id });
}
