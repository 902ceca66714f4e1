import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { addUser, sentFields } from '../../clerks/accounts';
import { hostOf } from '../../clerks/invitations';
import { clerkRole } from '../../clerks/tables/people';
import { notifyManagers } from '../../messages/tables/notifications';
import type { Store } from '../../stores/tables/places';
import { Refusal, service, type Ask } from '../../server/service';

/** Hands a code to the mobile network. Another call has created the code before. */
function sendCode({ db, text }: Ask): void {
  if (!db.smsCodes.has(text('mobile'))) throw new Refusal('请先获取验证码');
}

service('BCHZ', { form: 'invokeOld', keys: 'mobile', forGuests: true }, sendCode);
service('BE1Z', { form: 'invokeOld', keys: 'mobile', forGuests: true }, sendCode);

/** The next free login code of the store. Applicants who wait for their review already have codes of their own. */
function nextCode(db: Database, store: Store): string {
  const codes = [...db.users.map(({ code }) => code), ...db.applications.map(({ userCode }) => userCode)];
  const numbers = codes.filter((code) => code.startsWith(store.code)).map((code) => Number(code.slice(store.code.length)) || 0);
  return store.code + String(Math.max(0, ...numbers) + 1).padStart(2, '0');
}

const userTypes: Record<string, string> = { '0': '总部用户', '1': '分支用户', '2': '店铺用户' };

service(
  'mira-service-mobile/api/mobile/register/get/information',
  { form: 'microservice GET', keys: 'inviteCode', forGuests: true },
  ({ db, text }) => {
    const host = hostOf(db, text('inviteCode'));
    const store = host && byId(db.stores, host.storeId);
    if (!store) return { msg: -1 };
    return {
      CODEID: Number(text('inviteCode')),
      DEPARTMENTID: store.id,
      USERTYPE: Number(host.type),
      USERTYPEVALUE: userTypes[host.type],
      userCode: nextCode(db, store),
    };
  },
);

function refuseKnown(db: Database, mobile: string): void {
  // An applicant who was refused may apply again.
  const isKnown = [...db.users, ...db.applications.filter(({ review }) => !review)].some((person) => person.mobile === mobile);
  if (!mobile || isKnown) throw new Refusal(mobile ? '该手机号码已注册' : '手机号码不能为空');
}

service(
  'mira-service-mobile/api/mobile/register/update/user',
  {
    form: 'microservice',
    keys: 'codeId departmentId userType userProperty userSex userName userMobile userCode',
    whose: { codeId: 'anybody: who has been invited knows the code' },
    forGuests: true,
  },
  ({ db, text }) => {
    const host = hostOf(db, text('codeId'));
    if (!host) throw new Refusal('不存在该邀请码');
    refuseKnown(db, text('userMobile'));
    const [id, at] = [db.newId(), now()];
    db.applications.push({
      id,
      storeId: host.storeId,
      // The login code is worked out again, as two applicants with an open form may have seen the same one.
      userCode: nextCode(db, byId(db.stores, host.storeId)!),
      userType: host.type,
      name: text('userName'),
      sex: text('userSex'),
      mobile: text('userMobile'),
      at,
    });
    const told = { kind: '10011', kindName: '用户注册', refId: id, title: `${text('userName')}申请加入本店`, at };
    notifyManagers(db, host.storeId, told);
  },
);

/** The store that all distributors join, since they need neither an invitation nor a review. */
const distributorsStore = (db: Database) => db.stores[0]?.id;

service('MiraBrelService.drp.user.QueryDrpRegistDepotService', { form: 'invoke', keys: '', forGuests: true }, ({ db }) => ({
  DEPOT_ID: distributorsStore(db),
}));

/** With `type` 1, the company's shifts, including those without hours such as meetings; with 2, only the shifts with hours. */
service(
  'keloBrelService.service.user.QueryShiftClerkService',
  { form: 'invoke', keys: 'depot_id type', forGuests: true },
  ({ db, text }) =>
    db.shifts.filter((shift) => text('type') !== '2' || shift.begin).map(({ id, name }) => ({ shift_id: id, shift_name: name })),
);

service(
  'Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotClerkCode',
  { form: 'invoke', keys: 'department_id', forGuests: true },
  ({ db, store }) => (store ? nextCode(db, store) : ''),
);

const distributorKeys = `user_mobile shift_id user_name user_birthday user_password verify_password user_sex vip_ssq user_code
  user_province user_city user_district user_hire_date department_id user_create_name user_jobno user_img drp_role_code role_id
  tradeInfo{ id trade_channel account_number trade_type }`;

service(
  'MiraBrelService.drp.user.RegisterDrpUserService',
  { form: 'invoke', keys: distributorKeys, whose: { id: 'anybody: it is a new account' }, forGuests: true },
  (ask) => {
    const { db, text, json } = ask;
    refuseKnown(db, text('user_mobile'));
    if (!text('user_password')) throw new Refusal('密码不能为空');
    // Anybody can register here, so the role and the store are fixed.
    if (text('role_id') !== clerkRole) throw new Refusal('不能注册为该职位');
    if (text('department_id') !== distributorsStore(db)) throw new Refusal('不能注册到该店铺');
    const code = text('user_code') || text('user_mobile');
    const given = { ...sentFields(ask), code, storeId: text('department_id'), roleIds: [clerkRole], grades: [] };
    const user = addUser(db, given, text('user_password'));
    for (const { trade_channel: bank, account_number: number, trade_type: kind } of json('tradeInfo') ?? []) {
      db.payoutAccounts.push({ id: db.newId(), userId: user.id, bank, number, kind });
    }
  },
);
