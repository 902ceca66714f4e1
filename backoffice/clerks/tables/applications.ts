import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';
import { clerkRole, managerRole } from './people';

/** A store's answer to an application. */
export interface Decision {
  isAgreed: boolean;
  remark: string;
  byUserId: string;
  at: string;
}

/** An application of somebody who has registered with an invitation code. The store reviews it. */
export interface Application {
  id: string;
  storeId: string;
  /** The login code of the account that the applicant gets. */
  userCode: string;
  userType: string;
  name: string;
  /** "1" male, "2" female. */
  sex: string;
  mobile: string;
  at: string;
  /** Absent until the store has reviewed the application. */
  review?: Decision & { roleIds: string[] };
}

/** A store's request that another store take one of its clerks. */
export interface StoreChange {
  id: string;
  userId: string;
  fromStoreId: string;
  toStoreId: string;
  remark: string;
  byUserId: string;
  at: string;
  /** The answer of the store that is asked to take the clerk; absent until it decides. */
  decision?: Decision;
}

/** The range of invitation codes. Eight digits are too many to guess, and few enough to type. */
export const codeRange = [10_000_000, 99_999_999] as const;

declare module '../../server/database' {
  interface Database {
    applications: Application[];
    /** Each code lets a new user into the store of the manager with this id. */
    inviteCodes: { code: string; userId: string }[];
    storeChanges: StoreChange[];
  }
}

tables({
  applications(db) {
    const { id: byUserId, storeId } = db.users.find(({ code }) => code === 'manager')!;
    const passed = db.users.filter((user) => user.storeId === storeId && user.roleIds.includes(clerkRole))[2];
    const applicant = (id: string, userCode: string, name: string, sex: string, mobile: string, on: string) => ({
      id,
      storeId,
      userCode,
      userType: '2',
      name,
      sex,
      mobile,
      at: `${on} 10:24:00`,
    });
    return [
      {
        ...applicant('8401', passed.code, passed.name, passed.sex, passed.mobile, passed.hiredOn),
        review: { isAgreed: true, remark: '面试通过', byUserId, at: `${passed.hiredOn} 15:02:00`, roleIds: [clerkRole] },
      },
      {
        ...applicant('8402', 'HZ0106', '高一鸣', '1', '15957120436', day(-12)),
        review: { isAgreed: false, remark: '不是本店员工', byUserId, at: `${day(-11)} 09:48:00`, roleIds: [] },
      },
      applicant('8403', 'HZ0107', '方思远', '1', '15868143027', day(-2)),
      applicant('8404', 'HZ0108', '叶芷若', '2', '18758206641', day(-1)),
    ];
  },

  inviteCodes(db) {
    const chance = random('inviteCodes');
    const managers = db.users.filter(({ roleIds }) => roleIds.includes(managerRole));
    return managers.map(({ id: userId }) => ({ code: String(chance.between(...codeRange)), userId }));
  },

  storeChanges(db) {
    const staffOf = (storeId: string) => db.users.filter((user) => user.storeId === storeId);
    const managerOf = (storeId: string) => staffOf(storeId).find(({ roleIds }) => !roleIds.includes(clerkRole))!.id;
    const rows: [from: string, to: string, clerk: number, ago: number, remark: string, decided?: [boolean, string]][] = [
      ['103', '101', 3, 45, '搬家到湖滨附近', [true, '欢迎加入']],
      ['101', '103', 2, 30, '支援新店', [true, '']],
      ['102', '101', 1, 20, '希望换到离家近的店', [false, '本店编制已满']],
      ['101', '104', 4, 9, '', [false, '暂时没有空缺']],
      ['102', '101', 2, 2, '元旦客流大，调一人支援'],
      ['101', '102', 5, 1, '本人申请，住在城西'],
      ['103', '101', 1, 1, ''],
    ];
    return rows.map(([fromStoreId, toStoreId, clerk, ago, remark, decided], at) => ({
      id: String(8501 + at),
      // A clerk whose change was agreed works in the new store by now.
      userId: staffOf(decided?.[0] ? toStoreId : fromStoreId)[clerk].id,
      fromStoreId,
      toStoreId,
      remark,
      byUserId: managerOf(fromStoreId),
      at: `${day(-ago)} 11:15:00`,
      decision: decided && {
        isAgreed: decided[0],
        remark: decided[1],
        byUserId: managerOf(toStoreId),
        at: `${day(1 - ago)} 10:05:00`,
      },
    }));
  },
});
