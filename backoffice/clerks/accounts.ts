import config from '../../app/res/config.json' with { type: 'json' };
import { isAtTill } from '../cashier/bills/open';
import type { Database } from '../server/database';
import { day } from '../server/days';
import { hashPassword } from '../server/passwords';
import { type Ask, Refusal } from '../server/service';
import { clerkRole, managerRole, type User } from './tables/people';

/** Users can sign in with their code or their mobile number, so neither may equal another user's code or number. */
function refuseTaken(db: Database, { id, code, mobile, jobNo }: User): void {
  const others = db.users.filter((other) => other.id !== id);
  const isLogin = (word: string) =>
    others.some((other) => other.code.toLowerCase() === word.toLowerCase() || other.mobile === word);
  if (mobile && isLogin(mobile)) throw new Refusal('该手机号码已被其他用户使用');
  if (isLogin(code)) throw new Refusal('该营业员编号已存在');
  if (jobNo && others.some((other) => other.jobNo === jobNo)) throw new Refusal('该工号已存在');
}

/** Gives a new user an account. */
export function addUser(db: Database, given: Partial<User>, password = config.initialPassword): User {
  const id = db.newId();
  const user: User = {
    id,
    code: '',
    jobNo: '',
    name: '',
    type: '2',
    sex: '0',
    photo: '',
    mobile: '',
    storeId: '0',
    helpsInStoreIds: [],
    companyIds: [],
    roleIds: [],
    shiftId: '',
    key: `K${id}`,
    passwordHash: hashPassword(password),
    passwordSetOn: day(),
    enabled: true,
    hasLeft: false,
    leftOn: '',
    hiredOn: day(),
    birthday: '',
    idCardNo: '',
    province: '',
    city: '',
    district: '',
    address: '',
    remark: '',
    grades: [{ name: '见习导购', level: 1, since: day() }],
    deviceId: '',
    ...given,
  };
  changeUser(db, user, {});
  db.users.push(user);
  return user;
}

export function changeUser(db: Database, user: User, changes: Partial<User>): void {
  const changed = { ...user, ...changes };
  if (!changed.name || !changed.code) throw new Refusal('姓名和营业员编号不能为空');
  refuseTaken(db, changed);
  Object.assign(user, changes);
}

const fields = {
  user_code: 'code',
  user_jobno: 'jobNo',
  user_name: 'name',
  user_sex: 'sex',
  user_img: 'photo',
  user_mobile: 'mobile',
  shift_id: 'shiftId',
  user_hire_date: 'hiredOn',
  user_birthday: 'birthday',
  user_id_card: 'idCardNo',
  user_province: 'province',
  user_city: 'city',
  user_district: 'district',
  user_address: 'address',
  user_remark: 'remark',
};

/** The fields of a user's record that a form has sent. */
export const sentFields = ({ params, text }: Ask): Partial<User> =>
  Object.fromEntries(Object.entries(fields).flatMap(([key, field]) => (key in params ? [[field, text(key)]] : [])));

/** A user's session ends when she moves or leaves. So she has to finish with the customer at the checkout first. */
export function refuseAtTill(db: Database, { id, name }: User): void {
  if (isAtTill(db, id)) throw new Refusal(`${name}正在收银，请稍后再试`);
}

/** Moves a user to another store. A manager becomes a clerk there. */
export function moveUser(db: Database, user: User, storeId: string): void {
  refuseAtTill(db, user);
  user.storeId = storeId;
  user.roleIds = [...new Set(user.roleIds.map((id) => (id === managerRole ? clerkRole : id)))];
}
