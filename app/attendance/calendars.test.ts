/*
 * Checks how calendar pages turn shifts, clocks and special attendance into dots, badges, day
 * panels and counts, and how they move between months. Where exact states matter, the tests fix
 * the date and replace the services' answers; elsewhere the backoffice's own data is enough.
 * Shifts and clocks come from separate requests, so either can be late or fail alone. The number
 * of requests sent shows whether a month was loaded again or kept.
 */
import { day } from '../../backoffice/server/days';
import { choose, expect, reply, test } from '../../tools/testing';
import { appService, cellOf, clerkId, officeService, signService, specialService, visitService } from './fixture';

const records = 'html/OA/attendance_records';
const signs = `${appService}.VQQueryUserSignedService`;
const schedule = `${visitService}.VQQueryUserPlanshiftDetailService`;
const specials = `${signService}.QueryUserSpecialAttendanceRecordService`;

test('clocks, shifts and days are judged by the time of day, also across midnight', async ({ phone }) => {
  // Only the date is fixed; timers go on running. At three in the morning the night shift of the
  // 14th is still under way, while that of the 13th ended 21 hours ago.
  await phone.top.clock.setFixedTime(new Date('2024-05-15T03:00:00+08:00'));
  // In clockStates null means that no clock is sent at all, while '' is a clock without a state.
  // The string clocks holds the expected states of start and end, one digit each.
  type Case = [
    date: string,
    hours: string,
    clockStates: (string | null)[],
    clocks: string,
    shift: string,
    dot: string,
    flag: string,
  ];
  // The shift of the 13th ended on the 14th at 06:00, so its missing end is 1. That of the 14th
  // ends three hours from now and gets 3. On the 15th the start at 02:00 is missed, but the end at
  // 01:00 belongs to the 16th, hence 13. In each of these rows the shift takes the greater of its
  // two digits.
  const cases: Case[] = [
    ['10', '09:00-18:00', ['2', '0'], '20', '2', 'done', '异'],
    ['11', '09:00-18:00', ['1', null], '01', '1', 'missing', ''],
    ['12', '09:00:00-18:00:00', ['', '3'], '00', '0', 'done', ''],
    ['13', '22:00-06:00', ['0', null], '01', '1', 'missing', ''],
    ['14', '22:00-06:00', ['0', null], '03', '3', 'pending', ''],
    ['15', '02:00-01:00', [null, null], '13', '3', 'pending', ''],
    ['16', '09:00-18:00', [null, null], '33', '3', '', ''],
  ];
  // The shift's id is a number here and a string in the clocks below, and the two have to be
  // matched nevertheless.
  const shiftOf = ([shifTimeStart, shifTimeEnd]: string[]) => ({ shiftId: 7, shiftName: '班中班', shifTimeStart, shifTimeEnd });
  // The second entry of each day, 无 without an id, must not show: the cell's text leaves no room
  // for it, and the check on .shift allows one element only.
  phone.answer(schedule, () =>
    Object.fromEntries(cases.map(([date, hours]) => [`2024-05-${date}`, [shiftOf(hours.split('-')), { shiftName: '无' }]])),
  );
  // A null state yields an empty array, which flatMap drops, so no clock exists for it. The
  // position in the pair decides between 上班 and 下班.
  phone.answer(signs, () =>
    cases.flatMap(([date, , states]) =>
      states.flatMap((clock_state, at) =>
        clock_state === null
          ? []
          : { shiftId: '7', date: `2024-05-${date} 00:00:00`, clock_type: at ? '下班' : '上班', time: '10:00', clock_state },
      ),
    ),
  );
  const page = await phone.open(records, { title: '签到记录' });
  for (const [date, , , clocks, shift, dot, flag] of cases) {
    const cell = page.locator(`.day[val="2024-05-${date}"]`);
    await expect(cell).toHaveText(`${date}${flag}中班`);
    // With an empty dot the selector is plain .day-dot and the count 0, so a day to come may have
    // no dot of any kind.
    await expect(cell.locator(`.day-dot${dot && `.${dot}`}`)).toHaveCount(dot ? 1 : 0);
    await cell.click();
    await expect(page.locator('.shift')).toHaveAttribute('state', shift);
    // This reads the clocks once without retrying. It can, because the check on the shift before
    // it has waited for the tapped day's panel. The date is passed along to name the day that
    // failed.
    expect(await page.locator('.clock').evaluateAll((rows) => rows.map((row) => row.getAttribute('state')).join('')), date).toBe(
      clocks,
    );
    await expect(page.getByText('补打申请')).toHaveCount(0);
  }
});

test('special attendance shows in the panel without a tap, and goes when it is gone', async ({ phone }) => {
  const entry = { id: '1', specialShiftName: '年假', shortName: '年', startDate: '一', endDate: '二', days: 1, hours: 8 };
  // Two entries on one day can't share a badge of one character, so the cell shows dots instead of
  // 年. The begin and end are no real dates, so the panel has to print them as they come.
  phone.answer(specials, () => ({ [day()]: [entry, entry] }));
  const page = await phone.open(records, { title: '签到记录' });
  await expect(page.locator('.special')).toHaveText([/年假\s*一~二，1天，8小时/, /年假/]);
  await expect(cellOf(page).locator('.day-badge')).toHaveText('...');
  phone.answer(specials, () => ({}));
  await page.evaluate(() => core.registry.refresh());
  await expect(page.locator('.special, .day-badge')).toHaveCount(0);
});

test('after a refused withdrawal the same day is chosen', async ({ phone }) => {
  const { id } = phone.backoffice.db.specialApplications.find(({ userId, state }) => userId === clerkId && state === '0')!;
  // Picks a day whose number differs from today's, so the 16th if today is a 15th. Otherwise a
  // fall back to today's number in that month would look like the right day.
  const date = day().endsWith('15') ? '2024-01-16' : '2024-01-15';
  phone.answer(specials, () => ({ [date]: [{ id, specialShiftName: '年假' }] }));
  const page = await phone.open(records, { title: '签到记录', params: { date } });
  const detail = await phone.opened('html/depot/kq_sq_xq', () => page.locator('.special').click());
  phone.refuse(`${specialService}.BackoutSpecialAttAppService`, '系统繁忙');
  await detail.getByText('撤回').click();
  await reply(phone, '您确定要撤回吗?');
  await phone.expectToast('系统繁忙');
  await phone.back();
  // The second request is the reload after coming back. Without waiting for it, the check below
  // could still see the calendar as it was drawn before.
  await expect.poll(() => phone.requests(signs)).toHaveLength(2);
  await expect(page.locator('.day.active')).toHaveAttribute('val', date);
});

test('the arrows keep loaded months and ask for their counts, and a late month is not drawn', async ({ phone }) => {
  // The counts come from these parameters at first: 20.456 is shown as 20.46, and fields that are
  // absent count as 0.
  const params = { user_id: clerkId, date: '2024-01-31', attend_user: { user_name: '林静怡', clockDayNum: 20.456 } };
  // Answers with the month's own number, 02 for February, so the counts on the page tell which
  // month they were asked for.
  phone.answer(`${signService}.VQQueryDepotSignedByUserService`, (ask) => [{ clockDayNum: ask.text('queryDate').slice(5) }]);
  const page = await phone.open(records, { user: 'manager', title: '打卡情况', params });
  await expect(page.locator('.counts')).toHaveText('应出勤20.46天、0班，缺卡0次，补打0次，异常0次');
  await expect(page.getByText('暂无排班信息')).toBeVisible();

  // February's clocks are held until the page is back in January, so their answer arrives for a
  // month that is no longer shown.
  const release = phone.hold(signs);
  await page.getByLabel('下个月').click();
  // February 2024 has no 31st, so the choice moves to its last day. Going back keeps the 29th and
  // doesn't return to the 31st.
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2024-02-29');
  await expect(page.locator('.counts')).toContainText('应出勤 2天');
  await page.getByLabel('上个月').click();
  release();
  // Two schedule requests in all, one for each month: the return to January uses what was loaded.
  // Its counts are asked for again, though, and 1天 replaces the number from the parameters.
  await expect.poll(() => phone.requests(schedule)).toHaveLength(2);
  await expect(page.locator('.day-name')).toHaveText('2024-01-29 星期一');
  await expect(page.locator('.counts')).toContainText('应出勤 1天');
  expect(phone.requests(signs).map(({ queryDate }) => queryDate)).toEqual(['2024-01', '2024-02']);

  // Confirming the month in the picker loads it again even though it is the same one, hence the
  // third request.
  await page.getByText('2024年1月').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await expect.poll(() => phone.requests(signs)).toHaveLength(3);
});

/**
 * Each row names a page, the service that fails, the user who opens the page, and the message it
 * has to show.
 */
const failures = [
  [records, signs, 'clerk', '获取打卡记录失败'],
  [records, schedule, 'clerk', '获取排班信息失败'],
  ['html/depot/attend_record', `${signService}.VQQueryDepotSignedDetailService`, 'manager', '获取店铺考勤失败'],
  ['html/OA/bsc_kq', `${officeService}.QueryOfficeSignedSplitService`, 'office', '获取人员签到记录失败'],
  ['html/OA/depot_attendce', `${visitService}.VQQueryUserSignedService`, 'office', '获取签到记录失败'],
];
for (const [address, service, user, message] of failures) {
  test(`${address} says "${message}" instead of showing absence, and tries again`, async ({ phone }) => {
    const mend = phone.refuse(service);
    const page = await phone.open(address, { user, title: '考勤', params: { depot_id: '101' } });
    if (address.endsWith('depot_attendce')) await page.getByText('打卡记录').click();
    await expect(page.locator('.month-notice')).toContainText(message);
    // Neither a clock nor the notice for no shifts may show, because a failed request says nothing
    // about whether anyone was absent.
    await expect(page.locator('.clock, .shifts .nodata')).toHaveCount(0);
    mend();
    await page.locator('.month-notice').getByText('重试').click();
    await expect(page.locator('.clock').first()).toBeVisible();
    await expect(page.locator('.month-notice')).toBeEmpty();
  });
}

test('an office calendar ends today, and its arrows go on from the day that was drawn', async ({ phone }) => {
  const params = { user_id: '3003', office_id: '31' };
  const now = await phone.open('html/OA/user_bsc_attendce', { user: 'office', title: '打卡情况', params });
  await expect(now.getByLabel('下个月')).toHaveClass(/disabled/);
  const page = await phone.open('html/OA/user_bsc_attendce', {
    user: 'office',
    title: '打卡情况',
    params: { ...params, date: '2024-03-20' },
  });
  await page.locator('.day[val="2024-03-05"]').click();
  await expect(page.locator('.day-name')).toHaveText('2024-03-05 星期二');
  await expect(page.locator('.clock')).toHaveText(['上班未打卡', '下班未打卡']);
  // The 5th was tapped, but the page was opened for the 20th. The arrow goes by the day it was
  // drawn with, so February opens on its 20th.
  await page.getByLabel('上个月').click();
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2024-02-20');
});

test('in the store’s calendar a clock opens its application and a person her month', async ({ phone }) => {
  const page = await phone.open('html/depot/attend_record', { user: 'manager', title: '店铺考勤', params: { date: day(-3) } });
  const clerk = page.locator('.person-day', { hasText: '林静怡' });
  await expect(cellOf(page, -3).locator('.day-dot.missing')).toBeVisible();
  // The clock lies inside the person's row, which has a tap of its own. Only the application may
  // open, so the tap on the clock must not count for the row as well.
  await clerk.locator('.clock', { hasText: '待审批' }).click();
  await expect((await phone.page('html/OA/attendance_application_info')).locator('.card-head .tag')).toHaveText('待审批');
  expect(await phone.windows()).not.toContain('attendance_records');
  await phone.back();
  await clerk.getByText('林静怡').click();
  await expect((await phone.page(records)).locator('.day.active')).toHaveAttribute('val', day(-3));
});

test('stores stay with their city over several pages, and a city filters them', async ({ phone }) => {
  const service = 'keloBrelService.checkonwork.VqCheckDepotOnWorkService';
  const page = await phone.open('html/depot/depot_kq', { user: 'office', title: '考勤记录' });
  await page.getByText('城市').click();
  await choose(phone, '成都市');
  await expect(page.locator('.row-title')).toHaveText(['成都春熙路店', '成都高新店']);

  // Eighteen stores exceed one page of fifteen. Even numbers lie in 杭州市, odd ones have the text
  // 'null' for a city, and the fourth has no name.
  const stores = Array.from({ length: 18 }, (_, at) => ({
    department_name: at === 3 ? '' : `店${at}`,
    department_city: ['杭州市', 'null'][at % 2],
  }));
  phone.answer(service, (ask) => ask.page(stores));
  await page.getByLabel('下个月').click();
  await expect(page.getByText('店14')).toBeAttached();
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  // One row fewer than there are stores, because the one without a name is left out.
  await expect(page.locator('.row')).toHaveCount(17);
  await expect(page.locator('.list-title')).toHaveText(['杭州', '其他']);
  // Store 16 comes with the second page but has to join the section begun by the first, instead of
  // opening another for the same city.
  await expect(page.locator('section').first().locator('.row').last()).toHaveText('店16');
  expect(phone.requests(service).at(-1)).toMatchObject({ departmentTown: '028', pageindex: '2', pageSize: '15' });
});
