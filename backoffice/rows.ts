/*
 * Turns stored records into flat rows with the field names of the app, and looks up the names
 * behind their ids. The rows of goods build on each other: a bill line spreads its SKU's row,
 * which spreads the row of its style and colour, so a field added at the bottom shows up in all
 * three. Stores, companies and clerks that aren't found give empty text, whereas the goods' own
 * links must exist, or building the row throws. Rows of members and goods also depend on the user
 * who looks at them, since they tell whether she follows the record.
 */
import type { Database } from './data';
import { noPurchases, round, type Purchases } from './data/figures';
import type { Sku, StyleColor } from './data/goods';
import { byId } from './data/lookup';
import type { Member } from './data/members';
import { clerkRole, managerRole, type User } from './data/people';
import type { Store } from './data/places';
import type { BillLine } from './data/selling';

/**
 * The records that all features share, spelled as the app reads them. It looks for a field as written, then in small,
 * then in capital letters, so small letters suit nearly everywhere. A service spreads a row and adds its own figures.
 */

export const storeRow = (db: Database, store: Store) => ({
  department_id: store.id,
  depot_id: store.id,
  department_user_id: store.code,
  depot_user_id: store.code,
  department_name: store.name,
  depot_name: store.name,
  department_type: store.kind === 'store' ? '11' : '10',
  department_contact: store.contact,
  department_tel: store.tel,
  department_mobile: store.mobile,
  depot_mobile: store.supervisorMobile,
  department_province: store.province,
  department_city: store.city,
  department_district: store.district,
  department_add: store.address,
  department_city_code: store.cityCode,
  city_code: store.cityCode,
  city_name: db.cities.find((city) => city.code === store.cityCode)?.name ?? '',
  area_code: store.regionCode,
  area_name: db.regions.find((region) => region.code === store.regionCode)?.name ?? '',
  department_ico: store.picture,
  loc_x: store.lng ?? '',
  loc_y: store.lat ?? '',
  channel_id: store.channelId,
  dealer_id: store.companyId,
  dealer_name: byId(db.companies, store.companyId)?.name ?? '',
  manage_typeid: store.manageTypeId,
  manage_name: byId(db.manageTypes, store.manageTypeId)?.name ?? '',
});

/**
 * Gives many values twice, under a `user_` and a `clerk_` name. A change to one of them has to be
 * made to its twin as well, or two readers of the same row would see different data.
 */
export function userRow(db: Database, user: User) {
  // May be undefined for a user without a known store; the names and the code then become empty
  // text, while the ids are passed on as stored.
  const store = byId(db.stores, user.storeId);
  // The last grade in the list is the current one. Commission picks the user's grade in the same
  // way.
  const grade = user.grades.at(-1);
  // Flags are the texts "1" and "0" here, not booleans or numbers. `department_user_id` holds the
  // code of the store, not the id of a user.
  return {
    user_id: user.id,
    clerk_id: user.id,
    user_code: user.code,
    clerk_code: user.code,
    user_jobno: user.jobNo,
    clerk_jobno: user.jobNo,
    user_name: user.name,
    clerk_name: user.name,
    user_type: user.type,
    user_sex: user.sex,
    clerk_sex: user.sex,
    user_img: user.photo,
    clerk_img: user.photo,
    user_mobile: user.mobile,
    clerk_mobile: user.mobile,
    user_birthday: user.birthday,
    user_hire_date: user.hiredOn,
    user_leave: user.hasLeft ? '1' : '0',
    clerk_leave: user.hasLeft ? '1' : '0',
    user_leave_date: user.leftOn,
    clerk_state: user.enabled ? '1' : '0',
    user_id_card: user.idCardNo,
    user_province: user.province,
    user_city: user.city,
    user_district: user.district,
    user_address: user.address,
    clerk_address: user.address,
    user_remark: user.remark,
    clerk_remark: user.remark,
    grade_name: grade?.name ?? '',
    grade_level: grade?.level ?? '',
    department_id: user.storeId,
    depot_id: user.storeId,
    department_name: store?.name ?? '',
    depot_name: store?.name ?? '',
    department_user_id: store?.code ?? '',
  };
}

/** A role that a user holds; each row also names the company's roles of managers and of clerks. */
export const roleRow = (db: Database, roleId: string) => ({
  role_id: roleId,
  role_name: byId(db.roles, roleId)?.name ?? '',
  store_manager: managerRole,
  store_clerk: clerkRole,
});

/** `bought` comes from `purchases`; `user` is the one who looks at the member. */
export function memberRow(db: Database, member: Member, user: User, bought: Purchases = noPurchases) {
  const store = byId(db.stores, member.storeId);
  // The clerk who looks after the member, not the user who asks. Her name is empty if no such user
  // is found.
  const clerk = byId(db.users, member.clerkId);
  // The parts of the birthday are cut out by position, so it has to be stored as "1990-05-17",
  // which gives "1990", "05" and "17". The age is the difference of the calendar years: whoever
  // was born in 1990 is 35 from 1 January 2025 on. `concern` is "0" for a member whom the user
  // follows and "-1" otherwise, unlike `user_concern` of goods, which is 1 or 0.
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

/**
 * Describes a style in one colour; the row has the ids and names of both. The user is needed only
 * for the mark that she follows it.
 */
export function styleColorRow(db: Database, styleColor: StyleColor, user: User) {
  const style = byId(db.styles, styleColor.styleId)!;
  // Tag prices come from two records: `stycolver_jprice` and `clothing_jprice` from the style in
  // this colour, `style_jprice` from the style itself. They may differ, so they can't stand in for
  // each other.
  return {
    stycolver_id: styleColor.id,
    style_id: style.id,
    style_name: style.name,
    color_id: styleColor.colorId,
    color_name: byId(db.colors, styleColor.colorId)!.name,
    stylever_id: styleColor.versionId,
    stylever_name: byId(db.versions, styleColor.versionId)!.name,
    stycolver_img: styleColor.picture,
    clothing_img: styleColor.picture,
    stycolver_jprice: styleColor.tagPrice,
    clothing_jprice: styleColor.tagPrice,
    style_jprice: style.tagPrice,
    style_sprice: style.salePrice,
    brand_id: style.brandId,
    brand_name: byId(db.brands, style.brandId)!.name,
    style_year: style.yearCode,
    user_concern: styleColor.followerIds.includes(user.id) ? 1 : 0,
  };
}

/**
 * Adds the size, the barcode and the SKU's own price to the row of its style and colour. `sprice`
 * is the price of this SKU, `style_sprice` that of the whole style.
 */
export const skuRow = (db: Database, sku: Sku, user: User) => ({
  ...styleColorRow(db, byId(db.styleColors, sku.styleColorId)!, user),
  clothing_id: sku.id,
  barcode: sku.barcode,
  size_id: sku.sizeId,
  size_name: byId(db.sizes, sku.sizeId)!.name,
  sprice: sku.price,
});

/**
 * The prices of the line are those stored with the bill, whereas the spread fields show the goods
 * as they are now. The rate keeps six decimals: 199 for a tag price of 299 gives 0.665552. A gift
 * has an `ssum` of 0 but keeps its `xsum`, so its value at tag price stays visible. Negative
 * quantities make both sums negative: -2 pieces at 50 give -100.
 */
export const lineRow = (db: Database, line: BillLine, user: User) => ({
  ...skuRow(db, byId(db.skus, line.skuId)!, user),
  billsub_id: line.id,
  billsub_nums: line.quantity,
  billsub_xprice: line.tagPrice,
  billsub_sprice: line.price,
  billsub_rate: Math.round((line.price / line.tagPrice) * 1e6) / 1e6,
  billsub_free: line.isGift ? 1 : 0,
  billsub_return: line.isReturn ? '1' : '0',
  billsub_remark: line.remark ?? '',
  location_id: line.floorId ?? '',
  clerk_id: line.clerkId ?? '',
  p0320_id: line.mallActivityId ?? '',
  xsum: round(line.quantity * line.tagPrice),
  ssum: line.isGift ? 0 : round(line.quantity * line.price),
});
