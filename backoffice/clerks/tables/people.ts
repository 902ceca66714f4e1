import { shiftOn } from '../../attendance/rota';
import { tables } from '../../server/database';
import { hashPassword } from '../../server/passwords';
import { day } from '../../server/days';
import { mobileNumber, personName } from '../names';
import { random } from '../../server/random';

/** The password of every demo login. */
export const demoPassword = '123456';

export interface Role {
  id: string;
  name: string;
}

export const managerRole = '2001';
export const clerkRole = '2002';
/** The roles that a store's manager can give to the store's users. */
export const storeRoles = [managerRole, clerkRole, '2006', '2007', '2008'];

export interface User {
  id: string;
  /** What the user types to sign in. */
  code: string;
  jobNo: string;
  name: string;
  /** "0" head office, "1" branch, "2" store, "3" factory. */
  type: string;
  /** "1" male, "2" female, "0" unknown. */
  sex: string;
  photo: string;
  mobile: string;
  /** "0": the user belongs to no store. */
  storeId: string;
  /** Further stores in which the user helps out. */
  helpsInStoreIds: string[];
  /** The companies whose stores a branch user looks after. */
  companyIds: string[];
  roleIds: string[];
  shiftId: string;
  /** A key that the app sends along with some dictionary requests. */
  key: string;
  /** Empty: nobody can sign in as this user. */
  passwordHash: string;
  passwordSetOn: string;
  enabled: boolean;
  hasLeft: boolean;
  leftOn: string;
  hiredOn: string;
  birthday: string;
  idCardNo: string;
  province: string;
  city: string;
  district: string;
  address: string;
  remark: string;
  /** One row per grade reached; the last one is the current grade. */
  grades: { name: string; level: number; since: string }[];
  /** The device that the account is bound to, if any. */
  deviceId: string;
}

export const gradeNames = ['见习导购', '初级导购', '中级导购', '高级导购', '金牌导购'];

export interface Shift {
  id: string;
  name: string;
  alias: string;
  /** HH:mm; empty for a shift without hours, such as leave. */
  begin: string;
  end: string;
}

/** A change of a clerk's standing: "0" disabled, "1" enabled, "2" left, "3" back on duty. */
interface StateChange {
  userId: string;
  kind: string;
  date: string;
  remark: string;
  byUserId: string;
}

declare module '../../server/database' {
  interface Database {
    roles: Role[];
    shifts: Shift[];
    stateChanges: StateChange[];
    users: User[];
    /** Signs the sessions. A new secret ends all sessions. */
    sessionSecret: string;
  }
}

tables({
  roles: () => [
    { id: managerRole, name: '店长' },
    { id: clerkRole, name: '店员' },
    { id: '2003', name: '区域督导' },
    { id: '2004', name: '总部运营' },
    { id: '2005', name: '商品专员' },
    { id: '2006', name: '收银员' },
    { id: '2007', name: '陈列员' },
    { id: '2008', name: '库管员' },
  ],

  shifts: () =>
    (
      [
        ['1', '早班', '早', '09:30', '17:30'],
        ['2', '晚班', '晚', '14:00', '22:00'],
        ['3', '中班', '中', '11:30', '19:30'],
        ['4', '全班', '全', '09:30', '22:00'],
        ['5', '开会', '会', '', ''],
        ['6', '请假', '假', '', ''],
      ] as const
    ).map(([id, name, alias, begin, end]) => ({ id, name, alias, begin, end })),

  stateChanges: (db) =>
    db.users.flatMap(({ id: userId, storeId, enabled, hasLeft, leftOn }) => {
      const byUserId = db.users.find((user) => user.storeId === storeId)!.id;
      if (hasLeft) return { userId, byUserId, kind: '2', date: leftOn, remark: '回老家发展，会员已交接' };
      return enabled ? [] : { userId, byUserId, kind: '0', date: day(-9), remark: '休长假，暂停使用' };
    }),

  sessionSecret: () => (process.env.SESSION_SECRET ||= crypto.randomUUID()),

  users(db) {
    const chance = random('users');
    const passwordHash = hashPassword(demoPassword, 'demo');
    const users: User[] = [];

    function add(user: Partial<User> & Pick<User, 'code' | 'type' | 'roleIds'>) {
      const serial = users.length + 1;
      const id = String(3000 + serial);
      const sex = user.sex ?? (chance.chance(0.8) ? '2' : '1');
      // The demo clerk and her manager were hired long enough ago to compare this year's sales with last year's.
      const hired = -chance.between(60, 2600) - (users.length < 2 ? 800 : 0);
      const grade = Math.min(gradeNames.length, 1 + Math.floor(-hired / 520));
      users.push({
        id,
        jobNo: `MH${String(1000 + serial * 7)}`,
        name: personName(chance, sex),
        sex,
        photo: `User/${id}.svg`,
        mobile: mobileNumber(chance, serial),
        storeId: '0',
        helpsInStoreIds: [],
        companyIds: [],
        shiftId: user.type === '2' ? shiftOn(0, id, user.roleIds.includes(managerRole)) : '',
        key: `K${id}`,
        passwordHash,
        passwordSetOn: day(-30),
        enabled: true,
        hasLeft: false,
        leftOn: '',
        hiredOn: day(hired),
        birthday: `${chance.between(1982, 2003)}-${String(chance.between(1, 12)).padStart(2, '0')}-${String(chance.between(1, 28)).padStart(2, '0')}`,
        idCardNo: '',
        province: '',
        city: '',
        district: '',
        address: '',
        remark: '',
        grades: gradeNames.slice(0, grade).map((name, at) => ({ name, level: at + 1, since: day(hired + at * 500) })),
        deviceId: '',
        ...user,
      });
    }

    // The four demo logins come first, so that their ids never change.
    add({ code: 'clerk', type: '2', roleIds: [clerkRole], storeId: '101', helpsInStoreIds: ['102'], name: '林静怡', sex: '2' });
    add({ code: 'manager', type: '2', roleIds: [managerRole], storeId: '101', name: '沈佳慧', sex: '2' });
    add({ code: 'supervisor', type: '1', roleIds: ['2003'], companyIds: ['11'], name: '周明辉', sex: '1' });
    add({ code: 'office', type: '0', roleIds: ['2004'], name: '许文博', sex: '1' });

    for (const store of db.stores) {
      if (store.kind !== 'store') continue;
      const clerks = 3 + (Number(store.id) % 3);
      if (store.id !== '101')
        add({ code: `${store.code}00`, type: '2', roleIds: [managerRole], storeId: store.id, name: store.contact });
      for (let at = 1; at <= clerks; at++) {
        add({ code: `${store.code}0${at}`, type: '2', roleIds: [clerkRole], storeId: store.id });
      }
    }
    add({ code: 'DD02', type: '1', roleIds: ['2003'], companyIds: ['12'] });
    add({ code: 'DD03', type: '1', roleIds: ['2003'], companyIds: ['13'] });
    add({ code: 'ZB02', type: '0', roleIds: ['2005'] });
    add({ code: 'ZB03', type: '0', roleIds: ['2004'] });
    add({ code: 'factory', type: '3', roleIds: ['2005'] });
    // Before anybody has signed in, registration, invitation codes and password resets run under this account.
    add({ code: 'register', type: '0', roleIds: [], name: '注册专用', passwordHash: '' });

    const clerks = users.filter((user) => user.type === '2' && user.roleIds[0] === clerkRole && user.code !== 'clerk');
    for (const at of [7, 19, 33]) clerks[at]!.enabled = false;
    for (const at of [4, 15, 26, 40]) Object.assign(clerks[at]!, { hasLeft: true, leftOn: day(-at * 3) });
    return users;
  },
});

/** The logins that are ready to use, one for each kind of user. */
export const demoLogins = [
  { code: 'clerk', password: demoPassword, role: '导购' },
  { code: 'manager', password: demoPassword, role: '店长' },
  { code: 'supervisor', password: demoPassword, role: '区域督导' },
  { code: 'office', password: demoPassword, role: '总部' },
];
