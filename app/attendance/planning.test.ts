/*
 * Tests the planning page through a manager's phone: when changes are locked, what the switch
 * sends, and how late answers and other managers' changes are handled. Where a test needs an open
 * month it empties enabledPlans, since the starting data has the current month enabled. Refused
 * and held requests are set up before the tap that causes them, and the recorded requests show
 * what was or wasn't sent.
 */
import { day } from '../../backoffice/server/days';
import { expect, reply, tapAgain, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import { cellOf, clerkId } from './fixture';

const savePlan = 'com.kelo.web.service.indexAssignment.AddOrDelplanshiftdetailService';
const monthQuery = 'keloBrelService.service.indexAssignment.PlanshiftPeopleQueryService';

async function openPlan(phone: TestPhone) {
  const page = await phone.open('html/depot/depot_arrange', { user: 'manager', title: '排班' });
  return { page, toggle: page.getByRole('switch', { name: '林静怡' }), footer: page.locator('.foot-bar') };
}

test('nothing changes while the month’s state is unknown, or the month is enabled', async ({ phone }) => {
  // Refuses the month query until mend() is called, which leaves the page without a state.
  const mend = phone.refuse(monthQuery);
  const { page, toggle, footer } = await openPlan(phone);
  await expect(page.getByText('获取本月排班失败')).toBeVisible();
  await expect(footer).toBeHidden();
  await toggle.click();
  mend();
  await page.getByText('重试').click();
  await expect(footer).toHaveText('停用本月排班');
  // Now the state is known but the month is enabled, so neither the switch nor a tap on the person
  // may do anything.
  await tapAgain(toggle);
  await page.getByText('林静怡').click();

  await footer.getByRole('button').click();
  await reply(phone, '确定停用本月排班？');
  await expect(footer).toHaveText('启用本月排班');
  // Checked at the end, so that it covers the taps in both states.
  expect(phone.requests(savePlan)).toEqual([]);
  expect(phone.requests('keloBrelService.service.classesManage.QueryDepotVqShiftListService')).toEqual([]);
});

test('the switch takes a person off the day when the server agrees, and asks for shifts to come back', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.enabledPlans = [];
  // One planned person remains today. The day's dot therefore disappears together with her shifts.
  db.schedules = db.schedules.filter(({ userId, date }) => userId === clerkId && date === day());
  const { page, toggle, footer } = await openPlan(phone);
  await expect(cellOf(page).locator('.day-dot')).toBeVisible();
  const classes = await page.locator('.classes').innerText();
  const mend = phone.refuse(savePlan);
  await toggle.click();
  await phone.expectToast('执行失败');
  await expect(toggle).toBeChecked();

  mend();
  await tapAgain(toggle);
  await expect(toggle).not.toBeChecked();
  await expect(page.locator('.classes, .day-dot')).toHaveCount(0);
  // Index 1 is the second try, as the refused one was recorded too. The switch sends the names of
  // the shifts but no ids.
  expect(phone.requests(savePlan)[1]).toMatchObject({ classes, shiftId: '', state: '-1' });

  // Taking her off has also cleared her classes, so there is nothing left to switch back on.
  await tapAgain(toggle);
  await phone.expectToast('请先给当前人员排班');
  const shifts = await phone.page('html/UI/classes-modal');
  // Tapped late shift first, yet the row shows the early one first: the order comes from the list
  // of shifts, not from the taps.
  for (const name of ['晚班', '早班', '确定']) await shifts.getByText(name).click();
  await expect(page.locator('.classes')).toHaveText('早班,晚班');
  await expect(cellOf(page).locator('.day-dot')).toBeVisible();
  await footer.getByRole('button').click();
  // With a single planned day the month has gaps, hence this question and not the plain one.
  await reply(phone, '当月还有未排班的日期,确定启用吗?');
  await phone.expectToast('启用本月排班成功');
});

test('past days can’t be changed, and a late answer doesn’t unlock another month', async ({ phone }) => {
  const { page, footer } = await openPlan(phone);
  await expect(footer).toHaveText('停用本月排班');
  // Holds the query for months after the current one. Months written like 2024-05 compare
  // correctly as text.
  const release = phone.hold(monthQuery, ({ text }) => text('nowdate') > day(0).slice(0, 7));
  await page.getByLabel('下个月').click();
  // Makes sure that next month's query is really waiting before the page moves on.
  await expect.poll(() => phone.requests(monthQuery)).toHaveLength(2);
  await page.getByLabel('上个月').click();
  // The second step back leads from the current month to the one before.
  await page.getByLabel('上个月').click();
  await expect(footer).toBeVisible();
  // The answer for next month arrives while last month is shown. It must change neither the state
  // nor the button.
  release();
  await page.getByText('林静怡').click();
  await phone.expectToast('今天日期之前的排班不能修改');
  await expect(footer).toHaveText('停用本月排班');
});

test('shifts go to the one person for whom they were asked', async ({ phone }) => {
  phone.backoffice.db.enabledPlans = [];
  const { page, footer } = await openPlan(phone);
  await expect(footer).toBeVisible();
  // Keeps the first choice waiting for the store's shifts, so that the second tap falls into that
  // time and is dropped.
  const release = phone.hold('keloBrelService.service.classesManage.QueryDepotVqShiftListService');
  await page.getByText('林静怡').click();
  await page.getByText('沈佳慧').click();
  release();
  const shifts = await phone.page('html/UI/classes-modal');
  await expect(shifts.locator('.list-title')).toContainText('林静怡');
  for (const name of ['全班', '确定']) await shifts.getByText(name).click();
  await phone.expectToast('执行成功');
  // Comparing with a list of one also proves that no second request was sent.
  expect(phone.requests(savePlan)).toMatchObject([{ clerk_id: clerkId, classes: '全班' }]);
});

test('a choice of shifts begins with those that another manager has given meanwhile', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.enabledPlans = [];
  const line = { storeId: '101', userId: clerkId, date: day() };
  db.schedules = [{ ...line, id: 'own', shiftId: '1' }];
  const { page, footer } = await openPlan(phone);
  await expect(page.locator('.classes')).toHaveText('早班');
  await expect(footer).toBeVisible();
  // Written straight to the database, so the open page still shows the early shift alone.
  db.schedules.push({ ...line, id: 'his', shiftId: '2' });
  await page.getByText('林静怡').click();
  const shifts = await phone.page('html/UI/classes-modal');
  // Just the third shift is tapped. The other two must already be ticked, or saving would drop
  // them.
  for (const name of ['中班', '确定']) await shifts.getByText(name).click();
  await phone.expectToast('执行成功');
  expect(db.schedules.map(({ shiftId }) => shiftId)).toEqual(['1', '2', '3']);
});

test('the query lists enabled months only', async ({ phone }) => {
  // Uses the starting data as it is, with the current month enabled.
  const page = await phone.open('html/depot/arrange_query', { title: '排班查询' });
  await expect(page.locator('.plan').first()).toContainText('林静怡');
  await page.getByLabel('下个月').click();
  await expect(page.getByText('本月暂无排班或排班未启用')).toBeVisible();
});
