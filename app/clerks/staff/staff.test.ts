/*
 * Plays a manager's work with her staff from the list of clerks: adding, disabling, leave and
 * return, positions, shifts and records. The fixture's helpers open the list and run an operation,
 * and each test then checks the list, the requests sent and the database of the back office.
 * Logging in as the clerk afterwards shows what a change means for her. Held answers and a second
 * phone, colleague, create the moments in which two actions overlap.
 */
import { day } from '../../../backoffice/server/days';
import { expect, reply, tapAgain, test } from '../../../tools/testing';
import {
  answerDialog,
  chooseIn,
  fillRow,
  openClerks,
  operate,
  showNewPhoto,
  refusal,
  logIn,
  rowOf,
  tapOperation,
  userOf,
} from '../fixture';

const users = 'keloBrelService.service.user';
/**
 * With these parameters the save button is in a footer of the base window, so tests look for it
 * there and not in the page.
 */
const footer = { footer_file: 'html/clerk/clerk_save_footbtn', footer_class: 'clerk_update_footbtn' };

test('a manager adds a clerk, who logs in with the first password', async ({ phone }) => {
  const list = await openClerks(phone);
  const add = await phone.opened('html/clerk/add', async () => (await phone.page('base')).getByText('更多').click());
  const window = await phone.page('base');
  const button = window.getByText('注　册');
  await expect(rowOf(add, '营业员编号')).toContainText('HZ0109');

  // The first fault is shown, and its row opens again until it holds a valid mobile number.
  await button.click();
  await phone.expectToast('手机号码不能为空');
  const first = await phone.page('html/UI/modal_dialog_input');
  // 12300001111 has eleven digits, but no mobile number starts with 12, so the dialog opens once
  // more.
  const second = await phone.opened('html/UI/modal_dialog_input', () => answerDialog(first, '12300001111'));
  await answerDialog(second, '13300001111');
  await expect(rowOf(add, '手机')).toContainText('13300001111');
  await fillRow(phone, add, '姓名', '苏小满');
  await (await phone.opened('html/UI/datechoose_pop', () => rowOf(add, '生日').click())).getByText('确定').click();
  await chooseIn(phone, add, '班次', '店铺班次', '中班');
  // Typed in small letters, it becomes HZ0109 and so equals the clerk's number above, which leads
  // to the next toast.
  await fillRow(phone, add, '工号', 'hz0109', 'HZ0109');
  await button.click();
  await phone.expectToast('营业员编号,工号,手机号不能两两重复');
  await fillRow(phone, add, '工号', 'mh9', 'MH9');
  await tapAgain(window.getByText('注　册', { exact: true }));
  // The position is asked for only after the duplicate is gone, because one fault is shown at a
  // time.
  await phone.expectToast('请选择职位');
  await chooseIn(phone, add, '职位(APP)', '店员');

  const create = `${users}.UpdateClerkCreateService`;
  // Holds the answer back, so that the form can be observed while the request is under way.
  const release = phone.hold(create);
  await window.waitForTimeout(350);
  // Two quick taps may create only one clerk.
  await button.dblclick();
  // However long the answer takes, the form stays: it may still be refused.
  await expect.poll(() => phone.requests(create)).toHaveLength(1);
  // Moves the page's clock six seconds ahead, so that code which compares times believes that they
  // have passed. The original now is kept first, since the replacement would otherwise call itself
  // without end.
  await window.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 6000;
  });
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  // The new row shows the chosen shift and no sales yet.
  await expect(list.locator('.clerk', { hasText: '苏小满' })).toContainText(/中班\s*今日业绩：0/);
  await reply(phone, '新建成功', '知道了');
  // The form has closed and only the list's window is left.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // Sex, hire date and store were never filled in, so these are the form's defaults. Role 2002 is
  // the chosen 店员.
  expect(phone.requests(create)).toMatchObject([
    { user_sex: '0', user_hire_date: day(), role_id: '2002', department_id: '101', user_create_name: '沈佳慧' },
  ]);
  // The first password is 123, which the manager did not have to type.
  await logIn(phone, '13300001111', '123');
});

test('an account is disabled, enabled and given a new password', async ({ phone }) => {
  let list = await openClerks(phone);
  // A function, because list is replaced after the clerk's login and the locator has to follow the
  // present one.
  const clerk = () => list.locator('.clerk', { hasText: '林静怡' });
  // The manager is in her own list, but must not be able to disable herself or record her own
  // leave.
  await expect(list.locator('.clerk', { hasText: '沈佳慧' })).not.toContainText(/账号停用|办理离职/);
  await operate(phone, list, ['林静怡', '账号停用', 'html/clerk/forbid'], (page) =>
    page.getByRole('button', { name: '停用' }).click(),
  );
  await expect(clerk()).toContainText('已停用');
  await logIn(phone, 'clerk', '123456', '账号已停用，请联系管理员');

  list = await openClerks(phone);
  // Enabling has no page of its own, so the tap itself carries it out.
  await tapOperation(list, '林静怡', '账号启用');
  await expect(clerk()).not.toContainText('已停用');
  await operate(phone, list, ['林静怡', '重置密码', 'html/clerk/restmm'], async (page) => {
    // Blanks alone count as empty, and the space and exclamation mark in the second password are
    // not allowed. The accepted one comes last, since its success ends the operation.
    for (const [typed, answer] of [
      ['  ', '重置密码不能为空'],
      ['new pass!', '密码只能包含字母、数字和下划线'],
      ['New_pass1', '重置成功'],
    ]) {
      await page.getByLabel('新密码').fill(typed);
      await tapAgain(page.getByText('确认', { exact: true }));
      await phone.expectToast(answer);
    }
  });
  // The two faulty passwords were stopped on the phone and never sent.
  expect(phone.requests(`${users}.UpdatebyUserPwdService`)).toHaveLength(1);
  await logIn(phone, 'clerk', '123456', '用户名或密码错误');
  await logIn(phone, 'clerk', 'New_pass1');
});

test('tkw: a clerk leaves and returns, and the history shows both', async ({ phone }) => {
  const list = await openClerks(phone, { edition: 'tkw' });
  // Used twice, once with a report and once without. It begins in the list of those on duty and
  // ends in the list of those who have left.
  const leave = async (report: string) => {
    await operate(phone, list, ['林静怡', '办理离职', 'html/clerk/quit'], async (page) => {
      await page.getByPlaceholder('请输入离职说明').fill(report);
      await page.getByText('同意离职').click();
    });
    await expect(list.getByText('林静怡')).toHaveCount(0);
    await list.getByText('离职导购').click();
    await expect(list.locator('.clerk', { hasText: '林静怡' })).toContainText('已离职');
  };

  const info = await phone.opened('html/clerk/info', () => list.getByText('林静怡').click());
  await expect(rowOf(info, '职位(APP)')).toContainText('店员');
  // Opened from the list, the record is for reading only, so nothing in it reacts to a tap.
  await expect(info.locator('[tap]')).toHaveCount(0);
  await phone.back();

  await leave('回去读书');
  await operate(phone, list, ['林静怡', '恢复在职', 'html/clerk/quit_hire'], async (page) => {
    await page.getByPlaceholder('请输入恢复在职说明').fill('毕业了');
    await page.getByRole('button', { name: '恢复在职' }).click();
  });
  // The second leave needs the list of those on duty, while the return was started from the other
  // one.
  await list.getByText('在职导购').click();
  await leave('');
  // A disabled account is a change of state too, but no leave or return, so the history has to
  // pass over it.
  phone.backoffice.db.stateChanges.push({ userId: '3001', kind: '0', date: day(), remark: '停用', byUserId: '3002' });
  const history = await phone.opened('html/clerk/quit_hire', () => tapOperation(list, '林静怡', '恢复在职'));
  // Exactly three cards are expected, in the order of the events. The last leave has no report and
  // is recognised by its date.
  await expect(history.locator('.history .card')).toHaveText([
    /离职报告回去读书/,
    /恢复报告毕业了/,
    new RegExp(`离职日期${day()}`),
  ]);
  await phone.back();
  await logIn(phone, 'clerk', '123456', '当前用户已离职不允许登录');
});

test('elsewhere a leave goes to the plain service, and a refused one keeps its report', async ({ phone }) => {
  phone.answer(`${users}.UpdateClerkLeaveService`, refusal('还有未交接的会员'));
  // The page is opened without the list, so the clerk is passed as the parameter that a tapped row
  // would give.
  const page = await phone.open('html/clerk/quit', { user: 'manager', params: { clerk: { CLERK_ID: '3001' } } });
  await page.getByPlaceholder('请输入离职说明').fill('搬家');
  await page.getByText('同意离职').click();
  await phone.expectToast('还有未交接的会员');
  // After a refusal the window stays open and the typed report is still there for another attempt.
  await expect(page.getByPlaceholder('请输入离职说明')).toHaveValue('搬家');
  expect(phone.requests(`${users}.UpdateClerkLeaveService`)).toMatchObject([{ clerk_id: '3001', user_leave_date: day() }]);
});

test('positions are given and taken, and the last one stays', async ({ phone }) => {
  const list = await openClerks(phone);
  await operate(phone, list, ['林静怡', '分配职位', 'html/clerk/zwfp'], async (page) => {
    // 店员 is her only position, so this tap must not take it away.
    await page.getByText('店员').click();
    await expect(page.locator('.checked')).toHaveText(['店员']);
    // The cashier's position is given first, and only then can 店员 be taken. 库管员 is tapped twice
    // and ends unchecked.
    for (const role of ['收银员', '店员', '库管员', '库管员', '保存']) await page.getByText(role).click();
  });
  // v1 is a list of what she gets, and v2 a JSON text of what is taken. 2008 is in v2 although she
  // never held it, because it was checked and unchecked again.
  const [{ v1, v2 }] = phone.requests(`${users}.UpdateDepotByRoleService`);
  expect(v1).toEqual([{ user_id: '3001', role_id: '2006' }]);
  expect(JSON.parse(v2)).toMatchObject([{ role_id: '2002' }, { role_id: '2008' }]);
  expect(userOf(phone, 'clerk').roleIds).toEqual(['2006']);
  // In this edition the home tab tells the clerk about her new position at once.
  await phone.open('html/index_my', { edition: 'tkw' });
  await expect((await phone.page('html/common/gold_award')).getByText('您的职位已变更为：收银员')).toBeVisible();
});

test('a clerk cannot make herself manager', async ({ phone }) => {
  // She is signed in as the clerk herself. The page lets her choose, so it is the server that has
  // to refuse.
  const page = await phone.open('html/clerk/zwfp', { params: { clerk: { CLERK_ID: '3001' } } });
  for (const words of ['店长', '保存']) await page.getByText(words).click();
  await phone.expectToast('没有权限');
  expect(userOf(phone, 'clerk').roleIds).toEqual(['2002']);
});

test('positions beyond the first page are loaded, and those held among them are kept', async ({ phone }) => {
  // Adds roles 2100 to 2107, enough to fill more than the first page of positions.
  const more = Array.from({ length: 8 }, (_, at) => ({ id: `210${at}`, name: `兼职${at}` }));
  phone.backoffice.db.roles.push(...more);
  userOf(phone, 'clerk').roleIds.push(...more.map(({ id }) => id));
  const page = await phone.open('html/clerk/zwfp', { user: 'manager', params: { clerk: { CLERK_ID: '3001' } } });
  // Scrolling to the end of the loaded positions fetches the following ones.
  await page.getByText('兼职4').scrollIntoViewIfNeeded();
  for (const words of ['兼职7', '保存']) await page.getByText(words).click();
  await phone.expectToast('分配职位成功');
  // Only 2107 was unchecked. 2002 and 2100 to 2106 have to survive the save, though some of them
  // were loaded late.
  expect(userOf(phone, 'clerk').roleIds).toEqual(['2002', ...more.slice(0, 7).map(({ id }) => id)]);
});

test('a clerk is written to and called at her number', async ({ phone }) => {
  const { mobile } = userOf(phone, 'clerk');
  const list = await openClerks(phone);
  const clerk = list.locator('.clerk', { hasText: '林静怡' });
  await tapOperation(list, '林静怡', '打电话');
  // The call is shown by the phone itself, outside the pages, so the number is looked for at the
  // top.
  await expect(phone.top.getByText(mobile)).toBeVisible();
  await phone.top.getByText('挂断').click();
  // The clerk's buttons are still open after the call, so this one is tapped directly.
  await clerk.getByText('发短信').click();
  await expect.poll(() => phone.windows()).toContain('send_sms');
});

test("the manager's list and the plan name the same shift for each who works today", async ({ phone }) => {
  const { schedules, shifts, users: people } = phone.backoffice.db;
  const today = schedules.filter(({ storeId, date }) => storeId === '101' && date === day());
  // With an empty plan the loop below would check nothing and the test would still pass.
  expect(today.length).toBeGreaterThan(1);
  const list = await openClerks(phone);
  for (const { userId, shiftId } of today) {
    const [{ name }, shift] = [people.find(({ id }) => id === userId)!, shifts.find(({ id }) => id === shiftId)!];
    await expect(list.locator('.clerk', { hasText: name })).toContainText(shift.name);
  }
});

test('a clerk gets another shift', async ({ phone }) => {
  const page = await phone.open('html/clerk/shit', { user: 'manager', params: { clerk: { CLERK_ID: '3001' } } });
  await chooseIn(phone, page, '班次：', '全班');
  await page.getByText('保存').click();
  await phone.expectToast('调班成功');
  expect(userOf(phone, 'clerk').shiftId).toBe('4');
});

test("saving a clerk's record keeps a role without a name, and the photo last saved", async ({ phone }) => {
  // Object.assign returns the very record of the back office, so clerk shows later what each save
  // has stored.
  const clerk = Object.assign(userOf(phone, 'clerk'), { roleIds: ['2006'] });
  const saves = () => phone.requests(`${users}.UpdatebyWfUserService`);
  const page = await phone.open('html/clerk/info', {
    user: 'manager',
    title: '导购详情',
    params: { clerk_id: clerk.id, ...footer },
  });
  const window = await phone.page('base');
  await fillRow(phone, page, '住址', '湖滨路1号');
  // A job number typed here stays in small letters, while the profile and the form for a new clerk
  // change it to capitals.
  await fillRow(phone, page, '工号', 'mh1');
  await showNewPhoto(phone, page);
  await window.getByText('保存编辑').click();
  await phone.expectToast('修改导购信息成功');
  await tapAgain(window.getByText('保存编辑', { exact: true }));
  await expect.poll(saves).toHaveLength(2);
  // The second save has to send the role and the uploaded photo again, or it would overwrite them
  // with nothing.
  expect(saves()[1]).toMatchObject({ role_id: '2006', user_img: saves()[0].user_img, user_address: '湖滨路1号' });
  expect(clerk).toMatchObject({ jobNo: 'mh1', photo: expect.stringMatching(/u\d+/) });
  // Two saves but one upload: a photo that is already stored is not sent a second time.
  expect(phone.requests('UploadFile')).toHaveLength(1);

  phone.answer('UploadFile', refusal('空间不足'));
  await showNewPhoto(phone, page, '照片 3');
  await window.getByText('保存编辑').click();
  await phone.expectToast('空间不足');
  // The rest of the record is saved all the same, with the former photo.
  await expect.poll(saves).toHaveLength(3);
  expect(saves()[2].user_img).toBe(saves()[0].user_img);
});

test('a manager and her clerk change the same record, and nobody loses anything', async ({ phone, colleague }) => {
  const clerk = userOf(phone, 'clerk');
  const params = { clerk_id: clerk.id, ...footer };
  // The positions take a while to load.
  const tellPositions = phone.hold(
    'miraBillsService.archives.QuerySysParameterService',
    ({ text }) => text('param_code') === '1094',
  );
  // The record is shown while the answer with the positions is still held, so the manager can type
  // before they arrive.
  const page = await phone.open('html/clerk/info', { user: 'manager', title: '导购详情', params });
  const own = await colleague.open('html/user/index', { title: '个人资料' });
  await expect(rowOf(page, '手机')).toContainText(clerk.mobile);
  await expect(rowOf(own, '手机')).toContainText(clerk.mobile);
  // The clerk changes her number after the manager's page has read the old one. Saving that page
  // as it stands would bring the old number back.
  await fillRow(colleague, own, '手机', '13300009999');
  await own.getByText('保存', { exact: true }).click();
  await colleague.expectToast('修改成功');

  await fillRow(phone, page, '住址', '湖滨路2号');
  // The late positions must fill their row without removing the address typed in the meantime.
  tellPositions();
  await expect(rowOf(page, '职位(APP)')).toContainText('店员');
  const service = 'keloBrelService.service.user.QueryDepotClerksubService';
  // The record was read when the page opened, so a new request shows only in comparison with this
  // count.
  const before = phone.requests(service).length;
  const release = phone.hold(service);
  await (await phone.page('base')).getByText('保存编辑').click();
  // Saving first reads the record anew. That is how the clerk's new number gets into what the
  // manager sends.
  await expect.poll(() => phone.requests(service).length).toBeGreaterThan(before);
  // The form must not close during this first read either, although the save itself has not been
  // sent.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  release();
  await phone.expectToast('修改导购信息成功');
  expect(clerk).toMatchObject({ mobile: '13300009999', address: '湖滨路2号' });
  // The page takes over the number from the fresh record, so another save would not undo it.
  await expect(rowOf(page, '手机')).toContainText('13300009999');
  await expect(rowOf(page, '职位(APP)')).toContainText('店员');
});

test('who has left sells nothing more, and a leave that is sent twice is one', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const clerk = await colleague.open('html/trial/hello');
  const manager = await phone.open('html/trial/hello', { user: 'manager' });
  const leave = { department_id: '101', clerk_id: '3001', remark: '', user_name: '', user_leave_date: day() };
  // Runs inside the page with the session of whoever has opened it, so the same function could
  // serve both phones.
  const send = (fields: object) => core.VekApi.invoke('keloBrelService.service.user.UpdateClerkLeaveService', fields);
  // The clerk has a customer's unpaid bill open.
  const bill = db.bills.find(({ storeId }) => storeId === '101')!;
  // The lock carries the present time, so it counts as held by a clerk who is at the till now.
  Object.assign(bill, { locked: true, lockedBy: '3001', lockedAt: Date.now() });
  expect(await manager.evaluate(send, leave)).toMatchObject({ success: false, msg: '林静怡正在收银，请稍后再试' });
  Object.assign(bill, { locked: false });
  const ask = () => core.VekApi.invoke('keloBrelService.service.menu.PeopleRoleQueryService', { user_id: '3001' });
  // Until the day on which she leaves she goes on working.
  expect(await manager.evaluate(send, { ...leave, user_leave_date: day(1) })).toMatchObject({ success: true });
  // The leave dated tomorrow is accepted, but her session goes on working today.
  expect(await clerk.evaluate(ask)).toMatchObject({ success: true });
  // Counted after the leave for tomorrow, so that only the two equal requests below are measured.
  const before = db.stateChanges.length;
  // Both are answered with success, so a repeated request is no error for the manager, yet only
  // one change is recorded.
  for (let time = 0; time < 2; time++) expect(await manager.evaluate(send, leave)).toMatchObject({ success: true });
  expect(db.stateChanges).toHaveLength(before + 1);
  // A leave dated today ends the session that is already open on the clerk's phone.
  expect(await clerk.evaluate(ask)).toMatchObject({ success: false, msg: '登录信息已失效，请重新登录' });
});
