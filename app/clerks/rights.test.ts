/*
 * Calls the services straight from a page, without the screens that would hide a forbidden button,
 * to prove that the back office itself keeps the rules. Each call goes through ask, which turns
 * the answer into a refusal text, empty after a success, and the data. The users' records are
 * changed directly between calls, so the order of the cases and steps matters.
 */
import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';
import { userOf } from './fixture';

const users = 'keloBrelService.service.user';
const gateway = 'mira-service-mobile/api/mobile';

type Call = [service: string, params: Record<string, unknown>];

const ask = (page: Frame, call: Call) =>
  page.evaluate(async ([service, params]) => {
    // The prefix chooses the way: mira-service-mobile goes to microservice, while MiraBrelService
    // and keloBrelService go to invoke. The function runs in the page, so the call is passed in as
    // an argument.
    const { success, msg, data } = await core.VekApi[service.startsWith('mira-') ? 'microservice' : 'invoke'](service, params);
    return { refusal: success ? '' : msg, data };
  }, call);

/**
 * Type '0' disables an account and '2' records a leave, as the refusals for the manager's own
 * account show.
 */
const changeState = (clerk_id: string, type: string): Call => [
  'MiraBrelService.clerk.UpdateClerkLeaveStateService',
  { department_id: '101', clerk_id, type, remark: '', user_id: '', user_name: '', clerk_name: '', user_leave_date: '' },
];

const paging = { pageIndex: 1, pageSize: 10, querySearch: '', state: 0 };

/** The requests that only the managers of store 101 may make. */
const managing: Call[] = [
  [`${users}.PageQueryDepotClerkYJService`, { clerk_leave: '0', department_id: '101', pageindex: 1, pagesize: 1000 }],
  ['MiraBrelService.clerk.QueryClerkLeaveHistoryService', { clerk_id: '3005' }],
  [`${users}.UpdatebyUserPwdService`, { user_id: '3005', user_password: 'new' }],
  changeState('3005', '2'),
  changeState('3002', '3'),
  [`${gateway}/register/page/user`, { ...paging, departmentId: '101' }],
  [`${gateway}/register/get/detail/user`, { aplId: '8403', method_type: 'GET' }],
  [`${gateway}/storechange/app/page/query`, { ...paging, depotId: '101', type: 1 }],
  [`${gateway}/storechange/app/query`, { aplId: '8507' }],
];

test('the staff of a store is seen and changed only by who leads it, and not after she has left', async ({ phone }) => {
  // An empty text means that every call has to succeed. The manager comes twice, first as one who
  // has left and then on duty.
  const cases = [
    ['clerk', false, '没有权限'],
    ['HZ0200', false, '没有权限'],
    ['manager', true, '登录信息已失效，请重新登录'],
    ['manager', false, ''],
    ['supervisor', false, ''],
  ] as const;
  // Plants a number that can be searched for in the record of clerk 3005.
  userOf(phone, 'HZ0101').idCardNo = '11010519491231002X';
  for (const [user, hasLeft, refusal] of cases) {
    // Set in every case, so the second manager case undoes the first.
    userOf(phone, user).hasLeft = hasLeft;
    const page = await phone.open('html/trial/hello', { user });
    // Some refusals name the store and others don't. Removing those words lets one expected text
    // fit them all.
    for (const call of managing)
      expect((await ask(page, call)).refusal.replace('该店铺的', ''), `${user}: ${call[0]}`).toBe(refusal);
    // Reading a record is not among the calls above. What counts here is whether the identity
    // number is in the answer, in whatever field.
    const { data } = await ask(page, [`${users}.QueryDepotClerksubService`, { user_id: '3005' }]);
    expect(JSON.stringify(data).includes('11010519491231002X'), `${user} reads the identity number`).toBe(!refusal);
  }
});

test('a manager does not lock herself out', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { user: 'manager' });
  // 3002 is the manager's own id. The menu hides both operations for her, and the server has to
  // refuse them as well.
  expect((await ask(page, changeState('3002', '0'))).refusal).toBe('不能停用自己的账号');
  expect((await ask(page, changeState('3002', '2'))).refusal).toBe('不能为自己办理离职');
});

test('only the code of a manager on duty lets somebody in, and each newcomer gets an account of his own', async ({ phone }) => {
  const { db } = phone.backoffice;
  const host = userOf(phone, 'HZ0200');
  const codeId = db.inviteCodes.find(({ userId }) => userId === host.id)!.code;
  const page = await phone.open('html/trial/hello');
  // The form claims store 101, type 0 and the code office. None of these may be believed.
  const form = { codeId, departmentId: '101', userType: 0, userProperty: 0, userSex: 1, userName: '新人', userCode: 'office' };
  const register = (userMobile: string) => ask(page, [`${gateway}/register/update/user`, { ...form, userMobile }]);

  expect((await ask(page, [`${gateway}/register/get/code`, { method_type: 'GET' }])).refusal).toBe('只有店长才有邀请码');
  for (const mobile of ['13300001111', '13300002222']) await register(mobile);
  // The registrations were awaited one by one, so the last two applications are in the order of
  // sending.
  const [first, second] = db.applications.slice(-2);
  // The store comes from the owner of the invitation code, 102, and the type and user code are
  // given by the server.
  expect(first).toMatchObject({ storeId: '102', userType: '2', userCode: expect.stringMatching(/^HZ02/) });
  expect(second.userCode).not.toBe(first.userCode);

  // The same code stops working as soon as its owner has left.
  host.hasLeft = true;
  expect((await register('13300003333')).refusal).toBe('不存在该邀请码');
});
