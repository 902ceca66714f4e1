/*
 * Follows a clock from the tap on the button to the request and on to the calendars, for stores,
 * offices and visits. The page weighs the distance, asks for confirmation, in some cases opens a
 * quiz or a list of reasons, and only then sends; the tests break in between these steps with a
 * lost position, a failed reply or midnight. A button that shows a time stands for a clock that
 * was made. The lists of sent requests prove the opposite, that nothing was sent, or nothing
 * twice.
 */
import { day } from '../../backoffice/server/days';
import { asked, expect, reply, tapAgain, test } from '../../tools/testing';
import { appService, cellOf, clerkId, moveTo, officeId, officeService } from './fixture';
import { openClockIn, places, visitService } from './fixture';

/**
 * Refused attempts count among this service's requests too, so the expected numbers below include
 * them.
 */
const addSign = `${appService}.VQAddSignedService`;
const storeInfo = `${appService}.VQQueryDepotInfoService`;
const todayShifts = 'keloOaBrelService.appservice.VQQueryDepotDayUserShiftService';
const overlay = '[data-type="zy_toast_loading"]';
const time = /\d\d:\d\d/;

test('a planned shift is clocked after the quiz, and shows in both calendars', async ({ phone }) => {
  const { db } = phone.backoffice;
  // No plan is enabled and the clerk has no shift today, so whatever the clock page shows later
  // must come from the planning done in this test.
  db.enabledPlans = [];
  db.schedules = db.schedules.filter(({ userId, date }) => userId !== clerkId || date !== day());

  const plan = await phone.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  await expect(plan.getByText('启用本月排班')).toBeVisible();
  await plan.getByText('林静怡').click();
  const shifts = await phone.page('html/UI/classes-modal');
  await shifts.getByText('全班').click();
  await shifts.getByText('确定').click();
  await expect(plan.locator('.row', { hasText: '林静怡' })).toContainText('全班');
  expect(phone.requests('com.kelo.web.service.indexAssignment.AddOrDelplanshiftdetailService')).toEqual([
    { clerk_id: clerkId, day_num: day(), depot_id: '101', update_name: '沈佳慧', classes: '全班', shiftId: '4', state: '0' },
  ]);
  await plan.getByText('启用本月排班').click();
  await reply(phone, '确定启用本月吗?');
  await expect(plan.getByText('停用本月排班')).toBeVisible();

  const query = await phone.open('html/depot/arrange_query', { title: '排班查询' });
  await expect(query.locator('.plan', { hasText: '林静怡' }).locator(`.planned[val="${day()}"]`)).toContainText('全班');

  const page = await openClockIn(phone);
  await expect(page.locator('.today-shifts')).toContainText('全班（全）09:30-22:00');
  // The store's coordinates have to appear twice, as the centre of the map and as its marker.
  await expect(page.locator('.static-map')).toHaveAttribute(
    'src',
    /\/staticimage\/v2\?ak=\w{32}&width=280&height=140&zoom=18&scale=2&copyright=0&center=120.1642,30.2541&markers=120.1642,30.2541&markerStyles=l,,0xFF0000$/,
  );
  await page.getByRole('button', { name: '上班' }).click();
  await reply(phone, '确定签到?');
  const quiz = await phone.page('html/OA/examination3');
  // Leaves the third question open, so the first submission is turned down on the page and no
  // check is sent. 机洗 is the wrong answer that the next step relies on.
  for (const option of ['3 秒', '机洗']) await quiz.getByText(option, { exact: true }).click();
  await quiz.getByText('提交&打卡').click();
  await phone.expectToast('请全部作答后再提交');
  for (const option of ['橱窗与灯光', '试衣间', '收银备用金']) await quiz.getByText(option).click();
  await quiz.getByText('提交&打卡').click();
  // Only the wrong question is left. It was the second and is now numbered 1, and its answer no
  // longer counts as given.
  await expect(quiz.locator('.question[state="0"]')).toHaveText(/1羊毛大衣/);
  await expect(quiz.locator('.foot-text')).toHaveText('总共:1已答:0');
  // A quiz with a wrong answer must not lead to a clock.
  expect(phone.requests(addSign)).toEqual([]);
  await quiz.getByText('干洗').click();
  // Nobody may believe that she has clocked in when only the check of her answers got lost.
  phone.lose(`${appService}.VQQueryQuestionIsTrueService`, 'answer');
  await quiz.getByText('提交&打卡').click();
  await phone.expectToast('服务器暂时没有响应，请重试');
  // The same answer is sent again after the lost reply, which is why the last two entries of the
  // list below are equal.
  await tapAgain(quiz.getByText('提交&打卡'));

  await expect(page.getByRole('button', { name: '上班' })).toHaveText(time);
  await expect.poll(() => phone.windows()).not.toContain('examination');
  // Each pair holds a question and its chosen options, with several options joined by commas. The
  // second and third checks carry only the question that was still open.
  expect(phone.requests(`${appService}.VQQueryQuestionIsTrueService`).map(({ questionArray }) => questionArray)).toEqual([
    '[["71","711"],["72","721"],["73","731,732,734"]]',
    '[["72","723"]]',
    '[["72","723"]]',
  ]);
  // Comparing the whole list shows that three checks of the quiz led to a single clock.
  expect(phone.requests(addSign)).toEqual([
    {
      type: '签到',
      depot_id: '101',
      user_id: clerkId,
      clock_type: '上班',
      shiftId: '4',
      locate: '浙江省杭州市上城区延安路258号',
    },
  ]);
  await page.getByText('打卡记录').click();
  await expect(page.locator('.clock').first()).toHaveText(/上班\s*已打卡\s*\d\d:\d\d/);
  await expect(cellOf(page)).toContainText('全');

  const store = await phone.open('html/depot/attend_record', { user: 'manager', title: '店铺考勤' });
  await expect(store.locator('.person-day', { hasText: '林静怡' }).locator('.clock').first()).toHaveText(/上班\s*已打卡/);
});

test('who is near enough clocks at once, and who wasn’t is looked for again', async ({ phone }) => {
  await phone.open('html/trial/hello');
  // The place is set before the clock page opens, so that its first look finds her at the office
  // already.
  await moveTo(phone, places.office);
  const page = await openClockIn(phone);
  const end = page.getByRole('button', { name: '下班' });
  await expect(page.locator('.distance')).toHaveText('1公里异常');
  // She is too far away, so the page looks for her again on each tap. That is how the later tap at
  // the store can succeed without reopening the page.
  await end.click();
  await phone.expectToast('请在店铺500米内打卡');
  await moveTo(phone, null);
  await end.click();
  await phone.expectToast('定位失败');
  // Neither the distance nor the missing position got as far as a request.
  expect(phone.requests(addSign)).toEqual([]);

  await moveTo(phone, places.store);
  const mend = phone.refuse(addSign, '考勤机正在维护');
  await end.click();
  await reply(phone, '确定签到?');
  await phone.expectToast('考勤机正在维护');
  mend();
  await expect(page.locator('.distance')).toContainText('正常');
  // The store's data is held and never released. The clock has to go through all the same, as the
  // page already knows that she is near enough.
  phone.hold(storeInfo);
  // Two quick taps may lead to one clock only. The total of two requests is the refused attempt
  // and this one.
  await end.dblclick();
  await reply(phone, '确定签到?');
  await expect(end).toHaveText(time);
  expect(phone.requests(addSign)).toHaveLength(2);
});

test('a phone that doesn’t find its place keeps nobody waiting, nor in the page', async ({ phone }) => {
  // Takes over the page's timers, so that the thirty seconds of waiting below can be skipped.
  await phone.top.clock.install();
  const page = await openClockIn(phone);
  const end = page.getByRole('button', { name: '下班' });
  await expect(page.locator('.distance')).toContainText('正常');
  await end.click();
  await asked(phone, '确定签到?');
  // Replaces the position with a promise that never settles, but only once the question is open.
  // The look before the question succeeded, so it is the one after the answer that hangs.
  await page.evaluate(() => (device.location.position = () => new Promise(() => {})));
  await reply(phone, '确定签到?');
  await expect(page.locator('.position')).toHaveClass(/loading/);
  await phone.top.clock.fastForward(30_000);
  await phone.expectToast('定位失败');
  await expect(page.locator(overlay)).toBeHidden();
  // The second attempt hangs in the same way, and this time she leaves during the wait. The page
  // has to close, and no clock may follow from either attempt.
  await tapAgain(end);
  await reply(phone, '确定签到?');
  await expect(page.locator('.position')).toHaveClass(/loading/);
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('attendance');
  expect(phone.requests(addSign)).toEqual([]);
});

test('distances are rounded, shown and held against the limit', async ({ phone }) => {
  phone.answer(storeInfo, () => ({ distances: 501 }));
  const page = await openClockIn(phone);
  const end = page.getByRole('button', { name: '下班' });
  await expect(page.locator('.distance')).toContainText('异常');
  // The limit is 500 metres: 500.1 is beyond it, and from a kilometre on the unit changes, so
  // 1234.5 becomes 1.2公里. A distance of -1 gets no verdict beside it but is refused too, and a
  // text with its unit is read as a number.
  const refused = [
    [500.1, '500.1米异常'],
    [1234.5, '1.2公里异常'],
    [-1, '-1米'],
    ['700米', '700米异常'],
  ];
  for (const [distances, shown] of refused) {
    // As none of these distances is near enough, each tap asks the store's data again and meets
    // the new answer.
    phone.answer(storeInfo, () => ({ distances }));
    await end.click();
    await expect(page.locator('.distance')).toHaveText(String(shown));
    await phone.expectToast('请在店铺500米内打卡');
  }
  // An empty distance means that the store has no position, which calls for a different message
  // than being too far away.
  phone.answer(storeInfo, () => ({ distances: '' }));
  await end.click();
  await phone.expectToast('请设置店铺位置');
  // With one decimal 500.04 becomes 500.0, which is within the limit, so the question comes
  // instead of the refusal.
  phone.answer(storeInfo, () => ({ distances: '500.04米' }));
  await end.click();
  await reply(phone, '确定签到?');
  await expect(end).toHaveText(time);
});

test('the first shift that lacks a clock is chosen, and a failure is no day off', async ({ phone }) => {
  phone.refuse(todayShifts);
  const page = await openClockIn(phone);
  await expect(page.locator('.today-shifts .failed')).toBeVisible();
  // An empty list is a real answer, so the page now says that there is no shift today, where the
  // failure before it only offered to try again.
  phone.answer(todayShifts, () => []);
  await page.locator('.today-shifts').getByText('重试').click();
  await expect(page.getByText('今日暂无排班，请排班后再打卡')).toBeVisible();
  await expect(page.locator('.clock-button')).toHaveCount(0);

  // The first shift has both its clocks, and the second lacks its end. The page therefore starts
  // with the second, and the first can still be chosen by hand.
  phone.answer(todayShifts, () => [
    { shiftId: 1, shiftName: '早班', startClockTime: '09:00', endClockTime: '12:00' },
    { shiftId: 2, shiftName: '晚班', startClockTime: '14:00', endClockTime: '' },
  ]);
  await page.getByText('今日暂无排班').click();
  await expect(page.locator('.clock-button')).toHaveText([/14:00/, /打卡/]);
  await page.locator('.vek-op', { hasText: '早班' }).click();
  await expect(page.locator('.clock-button')).toHaveText([/09:00/, /12:00/]);
});

test('a night shift is clocked out on the morning after, and nothing is chosen while the shifts reload', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The shift is so long that it runs at whatever hour this test does.
  db.shifts.push({ ...db.shifts[0], id: '9', name: '夜班', begin: '23:59', end: '23:58' });
  const night = { storeId: '101', userId: clerkId, shiftId: '9' };
  // Yesterday's shift runs until 23:58 today and today's begins at 23:59, so during the day only
  // yesterday's is under way and a single shift is offered.
  db.schedules = [-1, 0].map((offset) => ({ ...night, id: `night${offset}`, date: day(offset) }));
  const page = await openClockIn(phone);
  await expect(page.locator('.today-shifts .vek-op')).toHaveText([/夜班/]);
  const release = phone.hold(todayShifts);
  await page.getByRole('button', { name: '下班' }).click();
  await reply(phone, '确定签到?');
  // The second request is the reload after the clock. While it is held the overlay has to stay, so
  // that no shift can be tapped that is about to be replaced.
  await expect.poll(() => phone.requests(todayShifts)).toHaveLength(2);
  await expect(page.locator(overlay)).toBeVisible();
  release();
  await expect(page.locator(overlay)).toBeHidden();
  await expect(page.getByRole('button', { name: '下班' })).toHaveText(time);
  // The clock is made today but belongs to yesterday's line of the schedule.
  expect(db.clocks.at(-1)).toMatchObject({ scheduleId: 'night-1', kind: '下班' });
});

test('who looks at the clocks past midnight sees those of the new day, and how far away she is', async ({ phone }) => {
  // The answers below read these two variables at the time of each request, so changing them
  // changes what the next reload brings.
  let [made, distances] = ['09:00', 1];
  phone.answer(storeInfo, () => ({ distances }));
  // The pages expect different field names for the same clock, so one function fills them all.
  const clocks = () => ({ startClockTime: made, endClockTime: made, start_sign_time: made, end_sign_time: made });
  phone.answer(todayShifts, () => [{ shiftId: '1', shiftName: '早班', ...clocks() }]);
  phone.answer(`${officeService}.QueryOfficeInfoService`, () => ({ office_id: '31', distances, ...clocks() }));
  phone.answer(`${visitService}.VqQueryDepotInfoService`, () => ({ distances, in_date: made, out_date: made }));
  for (const address of ['html/OA/attendance', 'html/OA/bsc_attendce', 'html/OA/depot_attendce']) {
    await phone.top.clock.setFixedTime(new Date(`${day()}T23:59:00`));
    // The round before left an empty time and 900 metres behind, so both have to be set back
    // before the next page opens.
    [made, distances] = ['09:00', 1];
    const page = await phone.open(address, { user: 'office', title: '打卡', params: { depot_id: '101' } });
    await expect(page.locator('.clock-button')).toHaveText([/09:00/, /09:00/]);
    await expect(page.locator('.distance')).toContainText('正常');
    // The answers change before the clock does, because the page may ask as soon as it notices the
    // new day. The fixed time leaves its timers running, so no tap is needed for that.
    [made, distances] = ['', 900];
    await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:01:00`));
    await expect(page.locator('.clock-button')).toHaveText([/打卡/, /打卡/]);
    await expect(page.locator('.distance')).toContainText('异常');
  }
});

test('who was near enough yesterday can’t clock today before the phone has found her', async ({ phone }) => {
  for (const address of ['html/OA/attendance', 'html/check_depot/attendance']) {
    await phone.open('html/trial/hello');
    await moveTo(phone, places.store);
    await phone.top.clock.setFixedTime(new Date(`${day()}T23:59:00`));
    const params = { depot_id: '101', report_id: '1', report: {} };
    const page = await phone.open(address, { title: '打卡', params });
    await expect(page.locator('.distance')).toContainText('正常');
    // With no position to be had on the new day, a distance still on show could only be
    // yesterday's. It has to vanish, and the page says that it couldn't find her.
    await moveTo(phone, null);
    await phone.top.clock.setFixedTime(new Date(`${day(1)}T08:59:00`));
    await phone.expectToast('定位失败');
    await expect(page.locator('.distance')).toBeEmpty();
    await moveTo(phone, places.store);
    // A tap on the line with her position starts a new search, and the offer to try again goes
    // once that succeeds.
    await page.getByText('您的位置：').click();
    await expect(page.locator('.distance')).toContainText('正常');
    await expect(page.getByText('重试')).toBeHidden();
  }
});

test('a question of yesterday clocks nothing today, but the clerk can apply for her clock', async ({ phone }) => {
  const line = { storeId: '101', userId: clerkId, shiftId: '1' };
  // The line of today gives the missed end its place in the calendar, and that of tomorrow lets
  // the page offer clocks again after midnight.
  phone.backoffice.db.schedules = [0, 1].map((offset) => ({ ...line, id: `day${offset}`, date: day(offset) }));
  phone.answer(todayShifts, ({ text }) => [
    { shiftId: '1', shiftName: '早班', startClockTime: text('date') === day() ? '09:00' : '' },
  ]);
  await phone.top.clock.setFixedTime(new Date(`${day()}T21:59:00`));
  const page = await openClockIn(phone);
  await page.getByRole('button', { name: '下班' }).click();
  // The question is open before the date changes and is answered the next morning. It was about
  // yesterday's clock, so the answer must not send one.
  await asked(phone, '确定签到?');
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T08:59:00`));
  await reply(phone, '确定签到?');
  await phone.expectToast('已过零点，刚才没有打上卡');
  const missed = page.locator('.clock', { hasText: '下班' }).getByText('补打申请');
  const form = await phone.opened('html/OA/attendance_application', () => missed.click());
  // The summary has to name the day of the question. On the page's clock that day is already
  // yesterday.
  await expect(form.locator('.summary')).toContainText(new RegExp(`${day()}.*下班`));
  await phone.back();
  await page.getByText('上下班打卡').click();
  await expect(page.locator('.clock-button')).toHaveText([/打卡/, /打卡/]);

  // If the quiz lasts until after midnight, there is no clock either.
  await page.getByRole('button', { name: '上班' }).click();
  await reply(phone, '确定签到?');
  await phone.page('html/OA/examination3');
  await phone.top.clock.setFixedTime(new Date(`${day(2)}T00:01:00`));
  // Calls what the page runs after the quiz, in place of finishing it. The date has moved on once
  // more since the button was tapped, so this must not clock either.
  await page.evaluate(() => core.VekApiUI.callFunction('attendance', 'content', 'onQuestionSign', '上班'));
  await phone.expectToast('已过零点，刚才没有打上卡');
  // The calendar opens on the day of the lost clock, although the page's date is already one day
  // further.
  await expect(page.locator('.day-name')).toContainText(day(1));
  expect(phone.requests(addSign)).toEqual([]);
});

test('the office asks for a reason from the first centimetre beyond its limit', async ({ phone }) => {
  let distances: unknown = 100.004;
  phone.answer(`${officeService}.QueryOfficeInfoService`, () => ({ office_id: '31', distances, office_add: distances }));
  const page = await phone.open('html/OA/bsc_attendce', { user: 'office', title: '办事处打卡' });
  await page.getByRole('button', { name: '上班' }).click();
  // While the question stands, the distance changes from 100.004, which passes as 100, to 100.04.
  // The answer makes the page look again and ask for a reason, so the first distance doesn't count
  // for long.
  await asked(phone, '确定打卡?');
  distances = '100.04米';
  await reply(phone, '确定打卡?');
  await expect(page.locator('.site-address')).toHaveText('100.04米');
  await page.getByRole('button', { name: '下班' }).click();
  await expect((await phone.page('html/UI/select_ui')).getByText('打卡原因', { exact: true })).toBeVisible();
});

test('a visit shows in its calendar although the month failed to reload after the clock', async ({ phone }) => {
  const records = `${visitService}.VQQueryUserSignedService`;
  // A visit with an arrival but no departure is pending. It is the only one, so the dot in the
  // calendar can come from nowhere else.
  const visit = { userId: officeId, storeId: '101', date: day(), arrivedAt: `${day()} 00:00:00`, leftAt: '' };
  phone.backoffice.db.storeVisits = [visit];
  const page = await phone.open('html/OA/depot_attendce', { user: 'office', title: '巡店打卡', params: { depot_id: '101' } });
  // The calendar's tab isn't open yet, so the dot can only be checked for being there, not for
  // being visible.
  await expect(cellOf(page).locator('.day-dot.pending')).toBeAttached();
  const mend = phone.refuse(records);
  await page.getByRole('button', { name: '离店' }).click();
  await reply(phone, '确定打卡?');
  // Waits until the reload has met the refusal. Lifting it earlier could let the month load as
  // usual, and the dot would prove nothing.
  await expect.poll(() => phone.requests(records)).toHaveLength(2);
  mend();
  await page.getByText('打卡记录').click();
  await expect(cellOf(page).locator('.day-dot.done')).toBeVisible();
});

test('a clock far from the office and a visit to a store show in the office’s calendar', async ({ phone }) => {
  const user = 'office';
  const addOfficeSign = `${officeService}.AddOfficeSignService`;
  await phone.open('html/trial/hello', { user });
  await moveTo(phone, places.office);
  const openOffice = () => phone.open('html/OA/bsc_attendce', { user, title: '办事处打卡' });
  const near = await openOffice();
  await expect(near.locator('.distance')).toHaveText('0米正常');
  await near.getByRole('button', { name: '下班' }).click();
  await reply(phone, '确定打卡?');
  await expect(near.getByRole('button', { name: '下班' })).toHaveText(time);

  await moveTo(phone, places.store);
  const page = await openOffice();
  const start = page.getByRole('button', { name: '上班' });
  await start.click();
  const unanswered = await phone.page('html/UI/select_ui');
  await unanswered.getByText('确定').click();
  await phone.expectToast('打卡距离大于100米,必须填写打卡原因');
  // The list of reasons opens a second time under the same address, so the first has to be gone
  // before the next tap.
  await expect.poll(() => unanswered.isDetached()).toBe(true);
  await start.click();
  const reasons = await phone.page('html/UI/select_ui');
  await reasons.getByText('拜访商场').click();
  await reasons.getByText('确定').click();
  await expect(start).toHaveText(time);
  // Confirming without a reason sent nothing, so there are two requests. The first was made at the
  // office with an empty reason, and the second carries the store's coordinates and the reason
  // chosen.
  expect(phone.requests(addOfficeSign)).toMatchObject([
    { office_id: '31', user_id: officeId, clock_type: '1', reason: '' },
    { clock_type: '0', loc_x: '120.1642', loc_y: '30.2541', reason: '拜访商场' },
  ]);

  await moveTo(phone, places.office);
  const visit = await phone.open('html/OA/depot_attendce', { user, title: '巡店打卡', params: { depot_id: '101' } });
  await expect(visit.locator('.clock-button')).toHaveText([/打卡/, /打卡/]);
  await visit.getByRole('button', { name: '到店' }).click();
  await phone.expectToast('请在店铺500米内打卡');
  await moveTo(phone, places.store);
  // The answer to both clocks gets lost, yet each button has to show its time. As only two
  // requests are expected, the page must find out what was recorded without sending the clock
  // again.
  phone.lose(`${visitService}.VqAddUserLogClockinService`, () => 'answer');
  for (const name of ['到店', '离店']) {
    await visit.getByRole('button', { name }).click();
    await reply(phone, '确定打卡?');
    await expect(visit.getByRole('button', { name })).toHaveText(time);
  }
  expect(phone.requests(`${visitService}.VqAddUserLogClockinService`).map(({ type }) => type)).toEqual(['到店', '离店']);
  await visit.getByText('打卡记录').click();
  await expect(cellOf(visit).locator('.day-dot.done')).toBeVisible();
  await expect(visit.locator('.day-panel')).toContainText('打卡店铺：杭州湖滨路店');

  const overview = await phone.open('html/OA/bsc_kq', { user, title: '办事处考勤' });
  await expect(cellOf(overview)).toHaveText(/异巡/);
  const row = overview.locator('.person-day', { hasText: '许文博' });
  await expect(row).toContainText('打卡原因:拜访商场');
  // The deviation is the distance between the two places, some 1040 metres. The pattern leaves the
  // last digits open.
  await expect(row.locator('.text-danger')).toHaveText(/^104\d\.\d+$/);
  await expect(row).toContainText('共巡店: 1家1次');
  await row.click();
  const own = await phone.page('html/OA/user_bsc_attendce');
  await expect(own.locator('.day-panel')).toContainText('打卡办事处：杭州办事处');
  await expect(own.locator('.clocks')).toContainText(/偏差104\d(\.\d)?米打卡原因:拜访商场.*共巡店1家/);
  await expect(own.locator('.totals')).toHaveText(/^当月打卡\d+天,共打\d+次,巡店\d+天/);
});

test('without an office, or a position of the store, there is nothing to clock with', async ({ phone }) => {
  // The first answer is lost and the second says that this user has no office. The page has to
  // tell the two apart, and neither may leave a button to clock with.
  phone.lose(`${officeService}.QueryOfficeInfoService`, 'answer');
  const office = await phone.open('html/OA/bsc_attendce', { title: '办事处打卡' });
  await expect(office.locator('.clock-card')).toContainText('服务器暂时没有响应');
  await office.locator('.clock-card').getByText('重试').click();
  await expect(office.locator('.clock-card')).toContainText('当前用户暂未配置办事处,获取办事处信息失败');
  await expect(office.locator('.clock-button')).toHaveCount(0);
  const overview = await phone.open('html/OA/bsc_kq', { title: '办事处考勤' });
  await expect(overview.getByText('当前登录人员没有绑定办事处')).toBeVisible();

  const visit = await phone.open('html/OA/depot_attendce', {
    user: 'supervisor',
    title: '巡店打卡',
    params: { depot_id: '107' },
  });
  // Without a position of the store there is no number to show, only a dash. The dialog that opens
  // leads on to the window in which the position can be set.
  await expect(visit.locator('.distance')).toHaveText('-异常');
  await expect(visit.locator('.clock-button')).toHaveCount(0);
  await reply(phone, '请先设置店铺位置');
  await expect.poll(() => phone.windows()).toContain('uploadAddressWin');
});

test('the quiz takes a question’s mark from STATE alone', async ({ phone }) => {
  // The ids are 0 to 3. STATE '0' marks a wrong answer and the number 1 a right one, while the
  // lower-case fields are ignored. So one of four counts as answered, and one is marked wrong.
  const questions = [{ STATE: '0' }, { STATE: 1 }, { state: '1' }, { state: '0' }].map((mark, id) => ({ id, ...mark }));
  const quiz = await phone.open('html/OA/examination3', { title: '答题', params: { questions, clock_type: '上班' } });
  await expect(quiz.locator('.foot-text')).toHaveText('总共:4已答:1');
  await expect(quiz.locator('.question[state="0"]')).toHaveCount(1);
});

test('the earlier quiz judges by itself, and lets a wrong answer pass', async ({ phone }) => {
  const quiz = await phone.open('html/OA/examination2', { title: '答题' });
  const submit = quiz.locator('.foot-bar .btn');
  await quiz.locator('.question-head').first().click();
  // Each round first tries to submit with a question still open, then answers the next one and
  // confirms it by that question's own button.
  for (const [at, option] of ['3 秒', '机洗', '试衣间'].entries()) {
    await tapAgain(submit);
    await phone.expectToast('请全部作答后再提交');
    await quiz.getByText(option, { exact: true }).click();
    await quiz.locator('.question .btn').nth(at).click();
  }
  // Two answers are wrong, and the submission below still leads on to the clock page.
  await expect(quiz.locator('.foot-text')).toHaveText('已答:3答错:2');
  await submit.click();
  await expect.poll(() => phone.windows()).toContain('attendance');
  // Here each question is checked by a request of its own, so the second request carries the
  // second question with its single option.
  expect(phone.requests(`${appService}.VQQueryQuestionIsTrueService`)[1]).toEqual({
    user_id: clerkId,
    qid: '72',
    optionsArray: '721',
  });
});
