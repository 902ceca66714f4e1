/*
 * Drives the target pages in a browser against a simulated back office, from the year's table down
 * to the days of one clerk. The tests open windows as a user would, then check both what the
 * windows show and which requests were sent. Several refuse or hold a service to see what a page
 * does while an answer fails or is late; the function they get back lifts that again. Dates are
 * derived from the current day, so expectations must hold on any day of the year.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { asked, enter, expect, reply, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const clerkPlans = 'keloBrelService.service.clerkIndicator';
const saveDays = 'mira-service-mobile/api/mobile/indicator/update/clerk/indicator';
const [year, month] = [Number(day().slice(0, 4)), Number(day().slice(5, 7))];
const monthText = day().slice(0, 7);
/**
 * `month` counts from 1 but Date counts from 0, so this is day 0 of the following month, which is
 * the last day of this one: new Date(2025, 2, 0) is 28 February.
 */
const lastDay = `${monthText}-${new Date(year, month, 0).getDate()}`;

/**
 * Changes a sum the way a user does, through the edit button and the input labelled 指标.
 */
async function typeSum(phone: TestPhone, page: Frame, sum: string): Promise<void> {
  await page.getByText('修改').click();
  await enter(phone, '指标', sum);
}

// The windows stay open on top of each other, so the lower ones have to follow what is saved in
// the upper ones without being opened again.
test('a manager sets the month, hands it to a clerk and changes a day: year, calendars and home follow', async ({ phone }) => {
  const table = await phone.open('html/target/year', { user: 'manager', title: '指标查询' });
  const store = await phone.opened('html/target/month', () => table.getByText(`${month}月`, { exact: true }).click());
  await typeSum(phone, store, '310000');
  await expect(store.locator('.total .figure')).toHaveText('¥310,000');
  // The first day gets the whole part of an even share: 10000 in a month of 31 days, 10333 in one
  // of 30.
  await expect(store.locator(`.day[val="${monthText}-01"] .day-note`)).toHaveText(
    String(Math.floor(310000 / Number(lastDay.slice(8)))),
  );

  // The year's table lies beneath and was not reloaded by hand; 310000 yuan shows as 31万 there.
  await expect(table.locator('.month.current .figure')).toHaveText('31万');

  const clerks = await phone.opened('html/target/month_clerk', () => store.getByText('分配导购指标').click());
  await expect(clerks.locator('.depot')).toHaveText('¥310,000');
  const menu = await phone.opened('html/UI/modal_menu_middle', () => clerks.getByText('分配店铺指标').click());
  await menu.getByText('林静怡').click();
  await menu.getByText('分配', { exact: true }).click();
  await expect(clerks.locator('.clerk-sum .figure')).toHaveText('¥310,000');
  // Comparing the full list also proves that the sum was handed out once and not twice.
  expect(phone.requests(`${clerkPlans}.UpdateClerkPlanService`)).toEqual([
    { depot_id: '101', beg_date: `${monthText}-01`, end_date: lastDay, clerk_ids: '3001', plan_sums: '310000' },
  ]);

  const days = await phone.opened('html/target/target_setting', () => clerks.locator(`.day[val="${lastDay}"]`).click());
  await expect(days.locator('.row[day]')).toHaveCount(Number(lastDay.slice(8)));
  await expect(days.locator(`[day="${day()}"] .ipt`)).toBeEditable();
  // On the first of a month no day is past yet, so there is nothing to check.
  if (day() > `${monthText}-01`) await expect(days.locator(`[day="${monthText}-01"] .ipt`)).not.toBeEditable();
  const field = days.locator(`[day="${lastDay}"] .ipt`);
  // A day's share depends on the length of the month, so 1000 is added to whatever stands there.
  // The total then has to be 311,000 in every month.
  const before = Number(await field.inputValue());
  await field.fill(String(before + 1000));
  await expect(days.locator('.total')).toHaveText('¥311,000');

  // The refusal lasts until mend() is called. Meanwhile the save fails, and the window must stay
  // open with the typed value in its field.
  const mend = phone.refuse(saveDays, '内部错误');
  await phone.back();
  await reply(phone, '数据未保存，是否保存？', '保存');
  await reply(phone, '内部错误');
  await expect(field).toHaveValue(String(before + 1000));
  mend();
  await phone.back();
  // Whoever leaves the question has decided nothing.
  const question = await asked(phone, '数据未保存，是否保存？');
  // Goes back from the question itself, which counts neither as 保存 nor as 不保存, so the window has
  // to remain.
  await phone.back();
  await expect.poll(() => question.isDetached()).toBe(true);
  // Gives page.leave time to end before the next step back calls it again, since it is wrapped in
  // oneAtATime.
  await phone.top.waitForTimeout(200);
  await phone.back();
  await reply(phone, '数据未保存，是否保存？', '保存');
  await expect(clerks.locator('.clerk-sum .figure')).toHaveText('¥311,000');
  await expect(store.locator('.row', { hasText: '林静怡' })).toContainText('¥311,000');
  // The extra 1000 belongs to the clerk's days, so her sum grows while the store's own month still
  // reads 31万.
  await expect(table.locator('.month.current .figure')).toHaveText('31万');

  // The clerk's home page is opened afresh and has to show the sum that the manager saved.
  const home = await phone.open('html/index_my', { user: 'clerk' });
  await home.getByText('本月', { exact: true }).click();
  await expect(home.locator('[part="figures"]')).toContainText('311,000');
});

// Guards the second reading in onRightBtnClick: an untouched field sends the server's present
// target, not the one loaded when the window opened.
test('two managers change different days, and neither takes back what the other did', async ({ phone, colleague }) => {
  const { db } = phone.backoffice;
  const save = 'mira-service-mobile/api/mobile/indicator/update/depot/indicator';
  // `month` counts from 1, so as an index from 0 it means next month, and December rolls over into
  // January. All days there lie ahead, so the 3rd and the 5th can be edited on any day the test
  // runs.
  const next = new Date(year, month, 1);
  const curdate = `${next.getFullYear()}-${String(next.getMonth() + 1).padStart(2, '0')}`;
  const opening = { user: 'manager', title: '设置指标', params: { type: 0, curdate, allTarget: 0, rightBtnText: '保存' } };
  // Both windows must have opened before either saves; otherwise the later one would load the
  // other's change and the test would prove nothing.
  const [own, theirs] = [
    await phone.open('html/target/target_setting', opening),
    await colleague.open('html/target/target_setting', opening),
  ];
  await own.locator(`[day="${curdate}-03"] .ipt`).fill('1300');
  await theirs.locator(`[day="${curdate}-05"] .ipt`).fill('1500');
  // Saves one after the other. The colleague's window still shows the old target for the 3rd, yet
  // must send 1300 for it.
  for (const one of [phone, colleague]) {
    await tapBar(one, '保存');
    await one.expectToast('保存成功');
  }
  // Looks for the store's own row, since rows with a clerkId hold the targets of single clerks.
  const amountOn = (day: string) =>
    db.targets.find((row) => row.storeId === '101' && !row.clerkId && row.day === `${curdate}-${day}`)?.amount;
  expect([amountOn('03'), amountOn('05')]).toEqual([1300, 1500]);
  // Each save sends the whole month, also the days that the manager has left alone.
  const sent = JSON.parse(phone.requests(save).at(-1)!.indicList);
  // Sums travel as text, and clerkId is empty because the page was opened with type 0.
  expect(sent).toContainEqual({ depotId: '101', planSums: '1300', planDate: `${curdate}-03`, clerkId: '' });
});

// Late in a month the list has to scroll far to reach today, and the total must not scroll out of
// view with it.
test('who sets the targets of this month begins at today, with the sum in sight', async ({ phone }) => {
  const params = { type: 0, curdate: monthText, allTarget: 0, rightBtnText: '保存' };
  const page = await phone.open('html/target/target_setting', { user: 'manager', title: '设置指标', params });
  await expect(page.locator(`[day="${day()}"] .ipt`)).toBeInViewport();
  await expect(page.locator('.total')).toBeInViewport();
});

// March in these books runs from 26 February to 25 March. The calendar, the clerk's window and the
// list of days must all keep to that range and not to the calendar month.
test("a month of the company's books begins where the books say, for the clerk's list too", async ({ phone }) => {
  const params = { year: year + 1, month: 3 };
  const store = await phone.open('html/target/month', { user: 'manager', title: '指标查询', params });
  await expect(store.locator('.calendar-head b')).toHaveText(`${year + 1}年3月`);
  const days = store.locator('.day:not(.disabled)');
  await expect(days.first()).toHaveAttribute('val', `${year + 1}-02-26`);
  await expect(days.last()).toHaveAttribute('val', `${year + 1}-03-25`);
  // Today lies outside a month of next year, so the first day of the period is the active one.
  await expect(store.locator('.day.active')).toHaveAttribute('val', `${year + 1}-02-26`);

  const clerk = await phone.opened('html/target/month_clerk', () => store.locator('.clerks .row').first().click());
  await expect(clerk.locator('.clerk-sum .figure')).toHaveText('¥0');
  const list = await phone.opened('html/target/target_setting', () => clerk.locator(`[val="${year + 1}-02-26"]`).click());
  await expect(list.locator('.row[day]').first()).toHaveAttribute('day', `${year + 1}-02-26`);
  await expect(list.locator('.row[day]').last()).toHaveAttribute('day', `${year + 1}-03-25`);
});

// First a manager whose sums can't be read, then a clerk, who may see targets but not change them.
test('nothing is handed out while the sums of the month are unknown, and a clerk only looks', async ({ phone }) => {
  const total = `${clerkPlans}.QueryDepotClerkTotalPlanService`;
  const page = await phone.open('html/target/month_clerk', { user: 'manager', title: '分配导购指标', params: { year, month } });
  // Waits for the first month to load, so that the refusal set next hits the request for the month
  // before.
  await expect(page.locator('.depot')).not.toHaveText('-');
  const mend = phone.refuse(total, '');
  await page.getByLabel('上个月').click();
  await expect(page.getByText('获取数据失败')).toBeVisible();
  await expect(page.locator('.depot')).toHaveText('-');
  // Tapped while the store's sum is still '-'. The empty list of updates further down shows that
  // this handed out nothing.
  await page.getByText('分配店铺指标').click();
  mend();
  await page.getByText('重试').click();
  await expect(page.locator('.depot')).not.toHaveText('-');
  expect(phone.requests(`${clerkPlans}.UpdateClerkPlanService`)).toEqual([]);

  const store = await phone.open('html/target/month', { user: 'clerk', title: '指标查询' });
  await expect(store.locator('.total .figure')).toHaveText(/^¥/);
  await expect(store.getByText('修改')).toBeHidden();
  const own = await phone.opened('html/target/month_clerk', () => store.locator('.row', { hasText: '林静怡' }).click());
  // The clerk finds just her own name to choose, where a manager could pick colleagues.
  await expect(own.locator('.vek-op')).toHaveText(['林静怡']);
  await own.locator(`[val="${day()}"]`).click();
  expect(await phone.windows()).not.toContain('target_depot_setting');
});

// A failure of the clerks' service must not take the store's calendar with it, and a change of
// clerk must not leave the former one's numbers standing.
test('the month shows without the clerks, and another clerk’s days never stand under her name', async ({ phone }) => {
  const day1 = `.day[val="${monthText}-01"] .day-note`;
  let mend = phone.refuse(`${clerkPlans}.QueryDepotClerkMonthPlanListService`, '系统繁忙');
  const store = await phone.open('html/target/month', { user: 'manager', title: '指标查询', params: { year, month } });
  await expect(store.locator(day1)).toHaveText(/\d/);
  const clerk = store.locator('.clerks .row', { hasText: '林静怡' });
  // A dash tells an unknown sum from a target of zero, which reads ¥0.
  await expect(clerk.locator('.figure')).toHaveText('-');
  mend();
  await store.getByText('重试').click();
  await expect(clerk.locator('.figure')).toHaveText(/^¥/);

  // With the list of clerks refused, her name and days still have to appear for the row that was
  // tapped.
  mend = phone.refuse(`${clerkPlans}.QueryDepotClerkListService`, '系统繁忙');
  const page = await phone.opened('html/target/month_clerk', () => clerk.click());
  await expect(page.locator(day1)).toHaveText(/\d/);
  await expect(page.locator('.clerk-name')).toHaveText('林静怡本月指标');
  mend();
  await page.getByText('重试').click();
  await expect(page.locator(day1)).toHaveText(/\d/);
  // Holds the answer for the second clerk, so the moment between the tap and her numbers can be
  // checked: the notes must be empty then.
  const release = phone.hold(`${clerkPlans}.QueryDepotClerkPlanDetailService`);
  await page.locator('.chips').getByText('沈佳慧').click();
  await expect(page.locator(day1)).toHaveText('');
  release();
  await expect(page.locator(day1)).toHaveText(/\d/);
});

// Holds the service for the books' year, so that the page doesn't know the range of its month when
// the other clerk is tapped.
test('who taps another clerk before the month has come gets that month, and the sums of the store stay', async ({ phone }) => {
  const release = phone.hold('MiraBrelService.background.fiscalYear.QueryFiscalYearSettingService');
  const params = { year: year + 1, month: 3 };
  const page = await phone.open('html/target/month_clerk', { user: 'manager', title: '分配导购指标', params });
  await page.getByText('沈佳慧').click();
  await expect(page.locator('.clerk-name')).toHaveText('沈佳慧本月指标');
  // No day may be drawn before the range is known.
  await expect(page.locator('.day')).toHaveCount(0);
  release();
  await expect(page.locator('.depot')).toHaveText(/^¥/);
  await expect(page.locator('.calendar-head b')).toHaveText(`${year + 1}年3月`);

  const ofClerk = `${clerkPlans}.QueryDepotClerkPlanDetailService`;
  const before = phone.requests(ofClerk).length;
  // This hold is never released: the menu has to open although the clerk's days are still on their
  // way.
  phone.hold(ofClerk);
  await page.getByText('林静怡').click();
  await phone.opened('html/UI/modal_menu_middle', () => page.getByText('分配店铺指标').click());
  expect(phone.requests(ofClerk)).toHaveLength(before + 1);
  // One request since the page opened, so changing the clerk twice did not read the store's sums
  // again.
  expect(phone.requests(`${clerkPlans}.QueryDepotClerkTotalPlanService`)).toHaveLength(1);
});

// Goes a month back and forth again while the answer for the earlier month is held, then lets it
// arrive last.
test('a late answer about another month changes nothing of what is handed out', async ({ phone }) => {
  const params = { year, month };
  const page = await phone.open('html/target/month_clerk', { user: 'manager', title: '分配导购指标', params });
  const sum = page.locator('.depot');
  await expect(sum).toHaveText(/^¥/);
  const shown = await sum.innerText();
  const total = `${clerkPlans}.QueryDepotClerkTotalPlanService`;
  // Holds requests for other months alone, so this month can still load.
  const release = phone.hold(total, (ask) => ask.text('beg_date') !== `${monthText}-01`);
  await page.getByLabel('上个月').click();
  // Without this wait the page could move on before the request for the earlier month was sent,
  // and no late answer would exist.
  await expect.poll(() => phone.requests(total)).toHaveLength(2);
  await page.getByLabel('下个月').click();
  await expect(sum).toHaveText(shown);
  // Listens before the release, or the response could pass unseen.
  const late = phone.top.waitForResponse((response) => response.url().includes(total));
  release();
  await (await late).finished();
  const menu = await phone.opened('html/UI/modal_menu_middle', () => page.getByText('分配店铺指标').click());
  await menu.getByText('林静怡').click();
  await menu.getByText('分配', { exact: true }).click();
  await expect.poll(() => phone.requests(`${clerkPlans}.UpdateClerkPlanService`)).toHaveLength(1);
  const [sent] = phone.requests(`${clerkPlans}.UpdateClerkPlanService`);
  // The request carries plain digits, so ¥310,000 is compared as 310000.
  expect(sent).toMatchObject({ beg_date: `${monthText}-01`, plan_sums: shown.replace(/[¥,]/g, '') });
});

test('completion is listed by day, week, month and year, and each row opens its period', async ({ phone }) => {
  const daily = 'com.kelo.app.service.quota.QueryClerkQuotaService';
  // Today, a first of the same month a year ago, and a day in December last year. The second fails
  // if the label compares months without their years.
  const dates = [day(), `${year - 1}${monthText.slice(4)}-01`, `${year - 1}-12-30`];
  phone.answer(daily, () => ({ data: dates.map((date) => ({ date, percents: 100.5 })), total: 3 }));
  const page = await phone.open('html/target_month', { user: 'manager', title: '月指标完成' });
  await expect(page.locator('.row-title')).toHaveText([`${day().slice(8)}日`, `${monthText.slice(5)}-01日`, '12-30日']);
  // Parameters arrive as text, and role_id is 1 because a manager is logged in.
  expect(phone.requests(daily)[0]).toMatchObject({ role_id: '1', date: 'a', pageindex: '1', pagesize: '10' });
  await page.getByText('周', { exact: true }).click();
  // The day and month of both ends are joined with dots, although the service separates them with
  // hyphens.
  await expect(page.locator('.row-title').first()).toHaveText(/^第\d\d周\(\d\d\.\d\d~\d\d\.\d\d\)$/);
  await page.getByText('月', { exact: true }).click();
  await expect(page.locator('.row-title').first()).toHaveText(`${monthText}月`);
  await page.getByText('年', { exact: true }).click();
  await page.getByText(`${year}年`).click();
  await expect.poll(() => phone.windows()).toContain('sales_year');
});
