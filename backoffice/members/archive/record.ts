import type { Database } from '../../server/database';
import { Refusal } from '../../server/service';
import type { Member } from '../tables/members';

/** The fields of a member that the archive changes, by their names on the server. */
const plain = {
  vip_name: 'name',
  vip_mobile: 'mobile',
  vip_sex: 'sex',
  birthing: 'birthday',
  vip_idcode: 'idCardNo',
  vip_address: 'address',
  vip_nation: 'nation',
  vip_residentcity: 'residentCity',
  vip_marriagefert: 'marriage',
  vip_qq: 'qq',
  vip_email: 'email',
  vip_remark: 'remark',
} as const;

/** Fields that hold the code of a dictionary entry, each with its dictionary. */
const coded = {
  vip_academic: ['academicCode', 'ACADEMIC'],
  vip_job: ['jobCode', 'JOB'],
  vip_memorialday: ['memorialDayCode', 'MEMORIALDAY'],
  vip_firstcontact_type: ['firstContactTypeCode', 'FIRSTCONTACT_TYPE'],
  vip_firstcontact_date: ['firstContactDate', 'FIRSTCONTACT_DATE'],
  vip_firstcontact_time: ['firstContactTime', 'FIRSTCONTACT_TIME'],
} as const;

export const fieldNames = [...Object.keys(plain), ...Object.keys(coded)];

/** The names of these entries in one of the dictionaries about members, joined by ",". */
export const namesOf = ({ dictionary }: Database, field: string, codes: string[]): string =>
  dictionary
    .filter(({ list, code }) => list.endsWith(` D0210 ${field}`) && codes.includes(code))
    .map(({ name }) => name)
    .join();

/** What the archive shows of a member in addition to her usual row. Every key is there, even when its value is empty. */
export function archiveRow(db: Database, member: Member) {
  const row: Record<string, string> = {
    vip_openid: member.openId,
    vip_online_id: member.onlineId ?? '',
    vip_issue_date: member.cardIssuedOn,
    VIP_RESIDENTCITY_NAME: member.residentCity ?? '',
  };
  for (const [name, field] of Object.entries(plain)) row[name] = member[field] ?? '';
  for (const [name, [field, list]] of Object.entries(coded)) {
    row[name] = namesOf(db, list, [member[field] ?? '']);
    row[`${name}_code`] = member[field] ?? '';
  }
  return row;
}

function faultOf({ members }: Database, member: Member, name: string, value: string): string {
  if (name === 'vip_name' && !value) return '姓名不能为空';
  if (name === 'birthing' && !/^\d{4}-\d\d-\d\d$/.test(value)) return '生日格式不对';
  const isTaken = name === 'vip_mobile' && members.some(({ id, mobile }) => mobile === value && id !== member.id);
  return isTaken ? '该手机号已是其他会员的' : '';
}

export function changeField(db: Database, member: Member, name: string, value: string): void {
  const fault = faultOf(db, member, name, value);
  if (fault) throw new Refusal(fault);
  if (name in plain) member[plain[name as keyof typeof plain]] = value;
  else member[coded[name as keyof typeof coded][0]] = value;
}
