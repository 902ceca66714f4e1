/*
 * Flattens a member's record into the field names that the services send, and looks up the names
 * of the store, the clerk and the card type. Purchase figures aren't kept on the member, so the
 * caller passes them in. A lookup that yields undefined, for a member without purchases, makes the
 * default `noPurchases` step in.
 */
import type { User } from '../clerks/tables/people';
import type { Member } from './tables/members';
import { noPurchases, round, type Purchases } from '../reports/figures';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';

/** `bought` comes from `purchases`; `user` is the user who looks at the member. */
export function memberRow(db: Database, member: Member, user: User, bought: Purchases = noPurchases) {
  // Store and clerk may both be missing, and a member in the pool has an empty `clerkId`. The
  // names then become empty texts, while the id fields still carry what the record holds.
  const store = byId(db.stores, member.storeId);
  const clerk = byId(db.users, member.clerkId);
  // The slices rely on a birthday like 1990-03-07, which gives 1990, 03 and 07. `vip_age` is the
  // plain difference of the years. In `concern`, "0" means that `user` follows the member.
  return {
    vip_id: member.id,
    card_id: member.cardNo,
    vipcard_id: member.cardNo,
    vip_code: member.cardNo,
    vip_name: member.name,
    vip_mobile: member.mobile,
    vip_phone: member.mobile,
    vip_sex: member.sex,
    vip_photo: member.photo,
    birthday: member.birthday,
    vip_birthday_year: member.birthday.slice(0, 4),
    vip_birthday_month: member.birthday.slice(5, 7),
    vip_birthday_day: member.birthday.slice(8),
    vip_age: new Date().getFullYear() - Number(member.birthday.slice(0, 4)),
    department_id: member.storeId,
    depot_id: member.storeId,
    department_name: store?.name ?? '',
    department_user_id: store?.code ?? '',
    vip_extend_id: member.clerkId,
    vip_extend: clerk?.name ?? '',
    viptype_id: member.cardTypeId,
    viptype_name: byId(db.cardTypes, member.cardTypeId)?.name ?? '',
    vip_score: member.points,
    vip_purse: member.walletBalance,
    create_date: member.joinedOn,
    vip_issue_date: member.cardIssuedOn,
    vip_state: member.active ? '1' : '0',
    concern: member.followerIds.includes(user.id) ? '0' : '-1',
    vip_openid: member.openId,
    open_id: member.openId,
    iswechatvip: member.openId ? '1' : '0',
    istmailvip: member.isTmall ? '1' : '0',
    vip_province: member.province,
    vip_town: member.city,
    vip_district: member.district,
    vip_address: member.address,
    vip_remark: member.remark,
    vip_lastbuy_date: bought.last,
    vip_retail_sums: round(bought.amount),
    history_sale_num: bought.count,
    vip_r: member.r,
    vip_f: member.f,
    vip_i: member.i,
    vip_m: member.m,
  };
}
