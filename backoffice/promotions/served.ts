import type { Member } from '../members/tables/members';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';

/** True when the member belongs to a store of the same company. These stores share their members. */
export const isServedHere = ({ db, store }: Ask, member: Member): boolean =>
  byId(db.stores, member.storeId)?.companyId === store?.companyId;

/** The member, if the store may serve her. */
export function served(ask: Ask, member: Member | undefined): Member {
  if (!member || !isServedHere(ask, member)) throw new Refusal('没有找到该会员');
  return member;
}
