/*
 * Takes applications for missed clocks and for special attendance from the applicant's form to the
 * decision, and checks both the pages and the requests they sent. A test opens a page as one user,
 * fills it and answers the question that follows, then opens another page, often as another user,
 * and looks for the result there. Replies are delayed with hold or turned down with refuse, and
 * the function each returns ends that state. Requests of a service pile up during a test, refused
 * ones included, so an index such as [1] or at(-1) depends on the steps before it.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../backoffice/server/days';
import { choose, enter, expect, reply, tapAgain, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import { appService, cellOf, clerkId, managerId, officeId } from './fixture';
import { openRecords, signService, specialService } from './fixture';

const saveMakeUp = `${signService}.SaveAttendanceApplicationService`;
const saveSpecial = `${specialService}.SaveSpecialAttAppService`;

/** The clerk's missed and made-up clocks in the month of yesterday, as head office sees them. */
async function countsAtHeadOffice(phone: TestPhone): Promise<number[]> {
  const stores = await phone.open('html/depot/depot_kq', { user: 'office', title: '考勤记录' });
  // On the first of a month yesterday belongs to the month before, so the list goes back once: on
  // 1 June it has to show May. On later days the month shown at the start is the right one.
  if (new Date().getDate() === 1) await stores.getByLabel('上个月').click();
  // The frames open before the taps are handed to both waits below. This function runs twice in
  // one test, which also opens the records page by other ways, so a page of the same address may
  // exist already.
  const former = phone.top.frames();
  await stores.getByText('杭州湖滨路店').click();
  await (await phone.page('html/depot/depot_kq_clerk', former)).getByText('林静怡').click();
  const counts = await (await phone.page('html/OA/attendance_records', former)).locator('.counts').innerText();
  // Closes what was opened here, so that the caller's next steps don't run underneath these pages.
  await phone.top.evaluate(() => window.phone!.windows.closeAbove('test'));
  // The zero-width space after the comma is part of the page's text and has to stay in the
  // pattern. A text with 缺卡2次 and 补打1次 gives [2, 1], since slice(1) drops the whole match. If the
  // text doesn't match, exec returns null and the test fails here.
  return /缺卡(\d+)次，\u200b补打(\d+)次/.exec(counts)!.slice(1).map(Number);
}

// The counts at head office are read before and after, and only their change is checked: [3, 1]
// has to become [2, 2]. So the test doesn't depend on how many clocks the month holds.
test('a missed clock is applied for, withdrawn, applied for again and agreed', async ({ phone }) => {
  // Without this, a clock of today could fall due between the two counts.
  const { db } = phone.backoffice;
  db.schedules = db.schedules.filter(({ userId, date }) => userId !== clerkId || date !== day());
  const [missed, madeUp] = await countsAtHeadOffice(phone);
  const calendar = await openRecords(phone, -1);
  // The second clock of the day is the end of the shift, as the summary with 下班时间 and the
  // clockType '1' below confirm.
  const clock = calendar.locator('.clock').nth(1);
  await expect(cellOf(calendar, -1).locator('.day-dot.missing')).toBeVisible();
  await clock.getByText('补打申请').click();
  const form = await phone.page('html/OA/attendance_application');
  // The single dots stand for what varies with the schedule and the date: the shift's name, its
  // short form and the weekday. Day, kind of clock and the form of the time are fixed.
  await expect(form.locator('.summary')).toHaveText(new RegExp(`^补打班次：.班（.）${day(-1)}，星期.，下班时间\\d\\d:\\d\\d$`));
  await expect(form.getByText('审批人')).toBeHidden();
  // The reason is still empty, so the form has to refuse by itself, before it asks for
  // confirmation.
  await form.getByText('提交').click();
  await phone.expectToast('请填写补打原因');
  await form.getByPlaceholder('请输入原因').fill('送顾客去停车场');
  // The refused attempt is recorded as a request too, which is why the accepted one is looked up
  // as number [1] further down.
  const mend = phone.refuse(saveMakeUp, '内部错误');
  await tapAgain(form.getByText('提交'));
  await reply(phone, '是否确定提交');
  await phone.expectToast('提交申请失败');
  mend();
  // Holding the query for the clocks keeps the calendar's reload unfinished, so that its status
  // can be seen. Without the hold it could be gone before the check looks.
  const release = phone.hold(`${appService}.VQQueryUserSignedService`);
  await tapAgain(form.getByText('提交'));
  await reply(phone, '是否确定提交');
  await expect(calendar.getByRole('status')).toBeVisible();
  release();
  await expect(clock).toContainText('待审批');
  const sent = phone.requests(saveMakeUp)[1];
  expect(sent).toMatchObject({ clockType: '1', reason: '送顾客去停车场', roleId: '2002', depotId: '101' });
  // The form shows the time as hours and minutes, but the request carries seconds, always 00.
  expect(sent.time).toMatch(new RegExp(`^${day(-1)} \\d\\d:\\d\\d:00$`));
  // toMatchObject ignores additional fields, so the absence of an approver needs a check of its
  // own. Even an empty string under this key would fail it.
  expect(sent).not.toHaveProperty('appointUserId');

  await clock.getByText('查看申请').click();
  const own = await phone.page('html/OA/attendance_application_info');
  // An array of one text also demands that there is just one button. Playwright collapses runs of
  // blanks before it compares, so their number in the label doesn't matter.
  await expect(own.locator('.btn')).toHaveText(['撤   回']);
  await own.locator('.btn').click();
  await reply(phone, '您确定要撤回吗?');
  // The page closes itself after the withdrawal. The calendar beneath can be tapped only once it
  // has gone.
  await expect.poll(() => own.isDetached()).toBe(true);
  await clock.getByText('补打申请').click();
  const again = await phone.page('html/OA/attendance_application');
  // The reason of the withdrawn application is filled in again, so nothing is typed before the
  // second submission.
  await expect(again.getByPlaceholder('请输入原因')).toHaveValue('送顾客去停车场');
  await again.getByText('提交').click();
  await reply(phone, '是否确定提交');
  await expect(clock).toContainText('待审批');

  const list = await phone.open('html/depot/bd_sp', { user: 'manager', title: '补打申请审批' });
  // The blanks around the name are typed on purpose: the request checked below has to carry the
  // name without them.
  await typeIn(list.locator('.ipt'), ' 林静怡 ');
  await expect(list.locator('.vektab').first()).toHaveText('待审批(2)');
  await list.getByText('送顾客去停车场').click();
  const detail = await phone.page('html/OA/attendance_application_info');
  await detail.locator('.btn.primary').click();
  await reply(phone, '您确定要同意吗?');
  await phone.expectToast('同意成功');
  await expect(list.locator('.vektab').first()).toHaveText('待审批(1)');
  await list.getByText('已审批').click();
  await expect(list.locator('.row', { hasText: '送顾客去停车场' })).toContainText('已同意');
  // The last request is the one sent by the tap on 已审批, hence the state '1,2'. The search text has
  // to survive the change of tab, and toEqual lets no further field slip in.
  expect(phone.requests(`${signService}.QueryAllFillClockApplicationService`).at(-1)).toEqual({
    user_id: '3002',
    depotId: '101',
    roleGrade: '0',
    searchStr: '林静怡',
    state: '1,2',
    pageindex: '1',
    pageSize: '15',
  });

  const after = await openRecords(phone, -1);
  await expect(after.locator('.clock').nth(1)).toHaveText(/下班\s*已打卡/);
  await expect(cellOf(after, -1)).toContainText('补');
  expect(await countsAtHeadOffice(phone)).toEqual([missed - 1, madeUp + 1]);
});

test('a manager’s make-up waits for her roles, needs an approver, and takes a time with seconds', async ({ phone }) => {
  // A shift from the manager's own schedule supplies a real id, so that the application refers to
  // a line which the backoffice knows.
  const line = phone.backoffice.db.schedules.find(({ userId, date }) => userId === '3002' && date === day(-1))!;
  // The start time comes with seconds here, unlike the 22:00 in the next test. The request has to
  // say 11:30:00 all the same, without a second :00 added to it.
  const shift = {
    planShiftDetailId: line.id,
    shiftId: '3',
    shiftName: '中班',
    clockType: '0',
    date: day(-1),
    shifTimeStart: '11:30:00',
  };
  const release = phone.hold('keloBrelService.service.menu.PeopleRoleQueryService');
  const form = await phone.open('html/OA/attendance_application', { user: 'manager', title: '补打申请', params: { shift } });
  await form.getByPlaceholder('请输入原因').fill('开晨会');
  // A dispatched event skips Playwright's wait for a button that can be reached, so the tap lands
  // while the roles are still held. The toast comes after the release: only the roles tell that an
  // approver is needed.
  await form.getByText('提交').dispatchEvent('click');
  release();
  await phone.expectToast('请选择审批人');
  await form.getByText('审批人').click();
  await (await phone.page('html/depot/kq_sq_user')).getByText('许文博').click();
  await expect(form.getByText('许文博')).toBeVisible();

  // Confirming the picker without a change sends the given time through it once, which has to
  // leave 11:30:00 as it was.
  await form.getByText('补打时间').click();
  await (await phone.page('html/UI/choose_select_pop')).getByText('确定').click();
  await form.getByText('提交').click();
  await reply(phone, '是否确定提交');
  // An array in toMatchObject has to match in length as well, so this also proves that the early
  // tap, made before the roles were known, sent nothing.
  await expect
    .poll(() => phone.requests(saveMakeUp))
    .toMatchObject([{ time: `${day(-1)} 11:30:00`, appointUserId: officeId, roleId: '2001' }]);
});

test('a clock after a night shift is applied for by the shift’s day, and counts for the morning', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Copies an existing shift and changes only its id and hours. As it begins at 22:00 and ends at
  // 06:00, its end falls on the day after the one it is planned for.
  db.shifts.push({ ...db.shifts[0]!, id: '9', begin: '22:00', end: '06:00' });
  db.schedules.push({ id: 'night', storeId: '101', userId: clerkId, date: day(-2), shiftId: '9' });
  const night = { planShiftDetailId: 'night', shiftId: '9', date: day(-2), shifTimeStart: '22:00', shifTimeEnd: '06:00:00' };
  const params = { shift: { ...night, clockType: '1' } };
  const form = await phone.open('html/OA/attendance_application', { title: '补打申请', params });
  await form.getByPlaceholder('请输入原因').fill('忘记了');
  await form.getByText('提交').click();
  await reply(phone, '是否确定提交');
  // If today is the 20th, the shift is that of the 18th. The request names the 18th with 06:00:00,
  // and the row stored for it has 06:00:00 on the 19th, the morning on which the shift really
  // ended.
  await expect.poll(() => phone.requests(saveMakeUp)).toMatchObject([{ time: `${day(-2)} 06:00:00` }]);
  expect(db.makeUps.at(-1)!.time).toBe(`${day(-1)} 06:00:00`);
});

/** Applies for training, from now until now. */
async function fillSpecial(phone: TestPhone, form: Frame, reason: string): Promise<void> {
  const row = (label: string) => form.locator('.form-row', { hasText: label });
  await row('申请类型').click();
  await choose(phone, '培训');
  // Both pickers are confirmed at the time they propose, so begin and end may fall in the same
  // minute, which the form accepts.
  for (const label of ['开始时间', '结束时间']) {
    await row(label).click();
    const picker = await phone.page('html/UI/datechoose_pop');
    // The entry for next year shows that the picker has filled its list. Only then is there a
    // value for 确定 to take over.
    await expect(picker.getByText(`${new Date().getFullYear() + 1}年`)).toBeAttached();
    await picker.getByText('确定').click();
    await expect(row(label).locator('output')).not.toBeEmpty();
    // The second round waits for a picker of the same address, so the first has to be gone or it
    // could be found instead.
    await expect.poll(() => picker.isDetached()).toBe(true);
  }
  for (const [label, typed] of Object.entries({ 天数: '0', 小时数: '2.5', 申请原因: reason })) {
    await row(label).click();
    await enter(phone, label, typed);
  }
  // Chosen and typed values reach the form with a delay. Waiting here lets callers submit straight
  // away, as this function fills the form but doesn't send it.
  for (const label of ['申请类型', '申请原因']) await expect(row(label).locator('output')).not.toBeEmpty();
}

test('special attendance marks its day once the manager has agreed', async ({ phone }) => {
  const form = await phone.open('html/depot/kq_sq', { title: '考勤申请' });
  await form.getByText('提交').click();
  await phone.expectToast('请选择申请类型');
  await fillSpecial(phone, form, '学习新收银系统');
  await form.getByText('提交').click();
  await reply(phone, '您确定要提交吗?');
  // Taps once more right after the confirmation, past whatever covers the button. The request list
  // below has one entry, so this second tap must not send the application again.
  await form.getByText('提交').dispatchEvent('click');
  const own = await phone.page('html/depot/kq_sq_ls');
  // The s flag lets the dots run across line breaks, as kind, reason and state may stand on
  // separate lines of the row.
  await expect(own.locator('.row').first()).toContainText(/培训.*学习新收银系统.*待审批/s);
  await expect(form.locator('output').first()).toBeEmpty();
  expect(phone.requests(saveSpecial)).toMatchObject([
    { special_shift_id: '66', days: '0', hours: '2.5', appoint_user_id: '', depot_id: '101', role_id: '2002' },
  ]);

  const list = await phone.open('html/depot/kq_sp', { user: 'manager', title: '考勤申请审批' });
  await phone.top.evaluate(() => window.phone!.windows.close('kq_sq_ls'));
  await list.getByText('筛选').click();
  // 全部 takes back the choice of 事假, and the two kinds after it add up. That is why the filter ends
  // as '65,66', with no id for 事假.
  for (const kind of ['事假', '全部', '加班', '培训']) await list.locator('.kinds').getByText(kind).click();
  await list.getByText('确定').click();
  const counted = () => phone.requests(`${specialService}.QueryClerkOrManagerPendingApplicaService`);
  // The first request is that of the opening page, '-1' for no filter. The taps on single kinds
  // send nothing; only 确定 does, so there are just two.
  await expect.poll(() => counted().map(({ specialShiftId }) => specialShiftId)).toEqual(['-1', '65,66']);
  await list.getByText('学习新收银系统').click();
  const detail = await phone.page('html/depot/kq_sp_xq');
  await expect(detail.locator('.record')).toContainText('2.5小时');
  await expect(detail.getByText('指定审批人')).toBeHidden();
  await detail.getByText('同意').click();
  await reply(phone, '您确定要同意吗?');
  await expect.poll(() => detail.isDetached()).toBe(true);
  await expect(list.getByText('学习新收银系统')).toHaveCount(0);

  const calendar = await openRecords(phone, 0);
  await expect(cellOf(calendar).locator('.day-badge')).toHaveText('训');
  await calendar.locator('.special').click();
  const agreed = await phone.page('html/depot/kq_sq_xq');
  await expect(agreed.locator('.card').first()).toHaveText(/林静怡\s*已同意\s*沈佳慧/);
  await expect(agreed.locator('.btn')).toHaveCount(0);
});

test('a manager’s application reaches the approver whom she appointed, until she withdraws it', async ({ phone }) => {
  const form = await phone.open('html/depot/kq_sq', { user: 'manager', title: '考勤申请' });
  await fillSpecial(phone, form, '店长集训');
  await form.getByText('提交').click();
  await phone.expectToast('请选择审批人');
  await form.getByText('审批人').click();
  await (await phone.page('html/depot/kq_sq_user')).getByText('许文博').click();
  await form.getByText('提交').click();
  await reply(phone, '您确定要提交吗?');
  await phone.page('html/depot/kq_sq_ls');
  await phone.back();
  const { id } = phone.backoffice.db.specialApplications.at(-1)!;

  // The same list is opened by three users, and only the appointed one may find the application.
  // With as const each pair keeps its own types, so user stays a name and count a number.
  for (const [user, count] of [
    ['ZB02', 0],
    ['manager', 0],
    ['office', 1],
  ] as const) {
    const list = await phone.open('html/depot/kq_sp', { user, title: '考勤申请审批' });
    // Waits until the list shows rows or its notice for none. A count of 0 would otherwise hold at
    // once, on a list that hasn't loaded.
    await expect(list.locator('.row, .nodata').first()).toBeVisible();
    await expect(list.getByText('店长集训')).toHaveCount(count);
  }
  expect(phone.requests(`${specialService}.QueryClerkOrManagerAppRecordService`).at(-1)).toMatchObject({ roleGrade: '1' });

  // The approver opens the applicant's page by the id and does get the button, so here it is the
  // reply to the request that keeps her from withdrawing.
  const foreign = await phone.open('html/depot/kq_sq_xq', { user: 'office', title: '申请详情', params: { id } });
  await foreign.getByText('撤回').click();
  await reply(phone, '您确定要撤回吗?');
  await phone.expectToast('只有申请人可以撤回');

  const own = await phone.open('html/depot/kq_sq_ls', { user: 'manager', title: '申请记录' });
  await own.getByText('店长集训').click();
  const detail = await phone.page('html/depot/kq_sq_xq');
  await expect(detail.locator('.appointed:visible')).toContainText('指定审批人许文博');
  await detail.getByText('撤回').click();
  await reply(phone, '您确定要撤回吗?');
  await expect(own.locator('.row', { hasText: '店长集训' })).toContainText('已撤回');
});

test('an application shows before the user’s roles are known, and its approver’s line after', async ({ phone }) => {
  const { id } = phone.backoffice.db.specialApplications.find(({ userId }) => userId === managerId)!;
  const release = phone.hold('keloBrelService.service.menu.PeopleRoleQueryService');
  const detail = await phone.open('html/depot/kq_sq_xq', { user: 'manager', title: '申请详情', params: { id } });
  // Seeing the reason proves that the application is drawn while the roles are still held. Only
  // after that does the hidden approver's line mean anything, since toBeHidden also holds on an
  // empty page.
  await expect(detail.getByText('申请原因')).toBeVisible();
  await expect(detail.getByText('指定审批人')).toBeHidden();
  release();
  await expect(detail.getByText('指定审批人')).toBeVisible();
});

test('the kinds of leave that come late open over nothing that was chosen meanwhile', async ({ phone }) => {
  const release = phone.hold(`${specialService}.QueryVqSpecialShiftsService`);
  const page = await phone.open('html/depot/kq_sq', { title: '考勤申请' });
  await page.getByText('申请类型').click();
  await expect(page.locator('[data-type="zy_toast_loading"]')).toBeVisible();
  // A click by coordinates hits whatever lies on top at that point, as a finger would. A click
  // through the locator would wait until the row is no longer covered, and the case would never
  // arise.
  const { x, y } = (await page.getByText('开始时间').boundingBox())!;
  await phone.top.mouse.click(x + 5, y + 5);
  release();
  await choose(phone, '事假');
  await expect(page.locator('[name="special_shift_id"]')).not.toHaveValue('');
  // A date picker would show as a frame with date in its address. None may have been opened by the
  // tap on 开始时间.
  expect(phone.top.frames().filter((frame) => /date/.test(frame.url()))).toEqual([]);
});

test('leave can’t end before it begins, but in the same minute', async ({ phone }) => {
  const form = await phone.open('html/depot/kq_sq', { title: '考勤申请' });
  // Writes the field's value directly and fires no event, so the messages below depend on what the
  // form reads at the moment it is submitted.
  const set = (name: string, value: string) =>
    form.locator(`[name="${name}"]`).evaluate((field: HTMLInputElement, given) => (field.value = given), value);
  await set('special_shift_id', '61');
  await set('begin_date', '2024-05-20 09:00');
  // An empty end is asked for first, 08:59 lies before the begin at 09:00, and 09:00 itself
  // passes. The form then goes on to the next gap, the number of days.
  for (const [end, said] of [
    ['', '请选择结束时间'],
    ['2024-05-20 08:59', '结束时间必须大于开始时间'],
    ['2024-05-20 09:00', '请填写天数'],
  ]) {
    await set('end_date', end);
    await tapAgain(form.getByText('提交'));
    await phone.expectToast(said);
  }
});

test('the count of pending applications follows a pull and the event, but not the tabs', async ({ phone }) => {
  const counted = () => phone.requests(`${specialService}.QueryPersonalPendingApplicaService`).length;
  const list = await phone.open('html/depot/kq_sq_ls', { title: '申请记录' });
  await list.getByText('待审批(1)').click();
  await expect(list.locator('.row')).toHaveCount(1);
  // The row count above has settled after the tap on the tab, so a plain check is enough: the
  // opening asked once and the tab didn't ask again.
  expect(counted()).toBe(1);
  await phone.top.evaluate(() => window.phone!.events.send('refresh'));
  await expect.poll(counted).toBe(2);
  // The chosen tab outlives the refresh, as the list still has its one pending row.
  await expect(list.locator('.row')).toHaveCount(1);
  await phone.pull();
  await expect.poll(counted).toBe(3);
});

test('the earlier page adds a missed clock at once, for a reason that has to be given', async ({ phone }) => {
  const page = await phone.open('html/OA/attendance_add', { title: '补签', params: { clock_type: '下班', date: day(-1) } });
  const [submit, box] = [page.getByText('提交', { exact: true }), page.getByPlaceholder('请输入其他原因')];
  await submit.click();
  await phone.expectToast('请选择补签原因');
  await box.click();
  // Two blanks count as no reason, but with a message of their own, as the choice of writing one
  // has been made. Picking a listed reason afterwards replaces them in the request.
  await box.fill('  ');
  await submit.click();
  await phone.expectToast('请输入补签原因');
  await page.getByText('忘记签到').click();
  await submit.click();
  await phone.expectToast('补签成功');
  expect(phone.requests(`${appService}.VQAddSignedService`)).toEqual([
    { type: '补签', depot_id: '101', user_id: clerkId, clock_type: '下班', date: day(-1), remark: '忘记签到' },
  ]);
});

test('leave that overlaps another is refused, also from another phone; what follows it isn’t', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  // Calls the service from a plain page without the form, so only the server's own check can
  // refuse.
  const ask = (begin: string, end: string) =>
    page.evaluate(
      ([name, v1]) => core.VekApi.invoke(name as string, v1),
      [
        saveSpecial,
        {
          special_shift_id: '61',
          begin_date: `${day(40)} ${begin}`,
          end_date: `${day(40)} ${end}`,
          days: '0',
          hours: '3',
          reason: '搬家',
          appoint_user_id: '',
          depot_id: '101',
          role_id: '2002',
        },
      ],
    );
  const answers = [];
  // The order matters, as each request is judged against what was stored before it. The second
  // repeats the first, and the third overlaps it by one minute. The fourth begins at 12:00 just as
  // the first ends, and passes because the refused 11:59 to 13:00 was not kept.
  for (const [begin, end] of [
    ['09:00', '12:00'],
    ['09:00', '12:00'],
    ['11:59', '13:00'],
    ['12:00', '18:00'],
  ] as const)
    answers.push((await ask(begin, end)).success);
  expect(answers).toEqual([true, false, false, true]);
});

test('a manager who decides on an application that was withdrawn meanwhile is told so, and can’t try again', async ({
  phone,
  colleague,
}) => {
  const { db } = phone.backoffice;
  const { id } = db.makeUps.find(({ userId, state }) => userId === clerkId && state === '0')!;
  const params = { id, state: -1 };
  const detail = await phone.open('html/OA/attendance_application_info', { user: 'manager', title: '补打记录', params });
  // The manager's page has to show the pending state before the clerk withdraws, or it would load
  // the withdrawn one and offer no button to tap.
  await expect(detail.getByText('待审批')).toBeVisible();
  // A second phone lets the clerk act while the manager's page stays open just as it was.
  const clerk = await colleague.open('html/trial/hello');
  await clerk.evaluate(
    ([service, one]) => core.VekApi.invoke(service!, { id: one, state: '-1' }),
    [`${signService}.UpdateAttendanceApplicationService`, id],
  );
  await detail.locator('.btn.primary').click();
  await reply(phone, '您确定要同意吗?');
  await phone.expectToast('该申请已处理');
  // The refusal makes the page show the new state and drop its buttons, so the decision can't be
  // sent a second time.
  await expect(detail.getByText('已撤回')).toBeVisible();
  await expect(detail.locator('.btn')).toHaveCount(0);
});
