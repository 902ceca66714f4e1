import { clerkRole, managerRole, type User } from './tables/people';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';

/** What any colleague may see of a user. */
export function userRow(db: Database, user: User) {
  const store = byId(db.stores, user.storeId);
  const grade = user.grades.at(-1);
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
    user_hire_date: user.hiredOn,
    user_leave: user.hasLeft ? '1' : '0',
    clerk_leave: user.hasLeft ? '1' : '0',
    user_leave_date: user.leftOn,
    clerk_state: user.enabled ? '1' : '0',
    grade_name: grade?.name ?? '',
    grade_level: grade?.level ?? '',
    department_id: user.storeId,
    depot_id: user.storeId,
    department_name: store?.name ?? '',
    depot_name: store?.name ?? '',
    department_user_id: store?.code ?? '',
  };
}

/** A user's record names only one role: the one that the user has in the store. */
export const mainRole = ({ roleIds }: User): string =>
  [managerRole, clerkRole].find((id) => roleIds.includes(id)) ?? roleIds[0] ?? '';

/** All that the forms about a user show, for those who are in charge of the user. */
export const recordRow = (db: Database, user: User) => ({
  ...userRow(db, user),
  user_birthday: user.birthday,
  user_id_card: user.idCardNo,
  user_province: user.province,
  user_city: user.city,
  user_district: user.district,
  user_address: user.address,
  clerk_address: user.address,
  user_remark: user.remark,
  clerk_remark: user.remark,
  role_id: mainRole(user),
  shift_id: user.shiftId,
  shift_name: byId(db.shifts, user.shiftId)?.name ?? '',
});

const departments: Record<string, string> = { '2004': '零售运营部', '2005': '商品部' };

/** A role that a user holds; each row also names the company's roles of managers and of clerks. */
export const roleRow = (db: Database, roleId: string) => ({
  role_id: roleId,
  role_name: byId(db.roles, roleId)?.name ?? '',
  store_manager: managerRole,
  store_clerk: clerkRole,
  user_dept: departments[roleId] ?? '',
});
