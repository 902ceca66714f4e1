/*
 * Drives the inspection pages on a simulated phone, and checks both what they show and what they
 * send. Where a case needs exact records, the test rewrites the tables of `phone.backoffice.db`
 * before it opens the page. Calls that hold, refuse or lose an answer come before the tap that
 * sends the request, since they would be too late after it. What follows a tap is polled or
 * awaited, because the request and the new drawing come later than the tap.
 */
import { day } from '../../../backoffice/server/days';
import { addPhoto, expect, reply, tapAgain, test } from '../../../tools/testing';
import { inspection, inspectorId } from '../fixture';

const user = 'supervisor';
const history = 'MiraBrelService.patrol.PageQueryCheckHistoryByDepotService';
const params = { department_id: '101' };

test('a search and another tab begin without the filter, whose days go out whole', async ({ phone }) => {
  const page = await phone.open('html/check_depot/colligation_history', { user, title: '巡店历史', params });
  await expect(page.locator('.history').first()).toBeVisible();
  await page.getByText('筛选').click();
  const panel = await phone.page('html/main/common_right_slide_filter');
  for (const choice of ['今日', '待整改']) await panel.getByText(choice, { exact: true }).click();
  await panel.getByText('确定').click();
  // No plan and no item is chosen in this test, so both go out as "-2" in all the requests below.
  const all = { ch_item_id: '-2', plan_id: '-2', department_id: '101' };
  // The choice of today must reach the server as a span from the first to the last second. With
  // bare days, a visit at 10:00 could fall outside it.
  const today = { beg_date: `${day()} 00:00:00`, end_date: `${day()} 23:59:59` };
  // Opening the page has already sent a request, so the last one counts. `toEqual` also fails on a
  // field too many, while `toMatchObject` below leaves the paging aside.
  await expect
    .poll(() => phone.requests(history).at(-1))
    .toEqual({ pageIndex: '1', pageSize: '15', ...today, state_value: '1', ...all, if_all: '-2', search: '' });
  // After the change of tab the days and the state must be back at "-2". If the panel's choice
  // survived, the list would be narrowed without the user seeing why.
  const any = { beg_date: '-2', end_date: '-2', state_value: '-2', ...all };
  await page.getByText('计划巡店', { exact: true }).click();
  await expect.poll(() => phone.requests(history).at(-1)).toMatchObject({ ...any, if_all: '1' });
  await page.locator('.ipt').fill('换季');
  await page.locator('.search-ico').click();
  await expect.poll(() => phone.requests(history).at(-1)).toMatchObject({ ...any, if_all: '1', search: '换季' });

  // The record belongs to the signed-in user and has nothing to mend, yet as a task it must offer
  // no deletion.
  phone.answer(history, () => [{ ITEM_TYPE: '巡店任务：', TITLE: '换季陈列', USER_ID: inspectorId, STATE_VALUE: '无需整改' }]);
  await page.getByText('全部', { exact: true }).click();
  await expect(page.getByText('巡店任务：换季陈列')).toBeVisible();
  // Rows may hold a hidden button, so the visible ones alone are counted.
  await expect(page.getByLabel('删除').filter({ visible: true })).toHaveCount(0);
});

// Seventeen visits are more than a page of 15. After the first is deleted, the server's second
// page begins at the former seventeenth. A list that merely dropped the row and read on would skip
// the sixteenth.
test('only what is one’s own and not yet begun can be deleted, and no record is skipped after that', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [own] = db.inspectionReports.filter((one) => one.userId === inspectorId && one.rectifyBy && one.state === '1');
  // The ids run from 7900 to 7916 and the dates go back a day at a time, so row n shows visit n.
  // Visit 1 is another inspector's, and visit 2 keeps its date for mending. The others are the
  // user's own with nothing to mend.
  const visits = Array.from({ length: 17 }, (_, at) => ({
    ...own!,
    id: String(7900 + at),
    storeId: '101',
    date: `${day(-at)} 10:00:00`,
    userId: at === 1 ? '3004' : inspectorId,
    rectifyBy: at === 2 ? own!.rectifyBy : '',
  }));
  // Visit 2 gets a failed item, a rectification and a record of it. It is the user's own, but its
  // mending has begun, so it must not be deletable.
  db.itemResults = [{ ...db.itemResults[0]!, reportId: '7902', result: '0' }];
  db.rectifications = [{ id: '7902', state: '0', rejections: 0 }];
  db.rectifyRecords = [{ ...db.rectifyRecords[0]!, reportId: '7902' }];
  db.inspectionReports = visits;
  // Without free questions the row counts below count these visits alone.
  db.patrolQuestions = [];
  const page = await phone.open('html/check_depot/colligation_history', { user, title: '巡店历史', params });
  const rows = page.locator('.history');
  await expect(rows.nth(0).getByLabel('删除')).toBeVisible();
  for (const at of [1, 2]) await expect(rows.nth(at).getByLabel('删除')).toHaveCount(0);
  // The call returns a function that ends the refusal. Until that is called, the deletion fails
  // and the row has to stay for the second try.
  const remove = phone.refuse('MiraBrelService.patrol.DeletePatrolHistoryService');
  await rows.nth(0).getByLabel('删除').click();
  await reply(phone, new RegExp(`${day()}\\s*确定删除该巡店报告\\?`));
  await phone.expectToast('删除失败');
  remove();
  // The list loads anew even if no answer has come.
  phone.lose('MiraBrelService.patrol.DeletePatrolHistoryService', 'answer');
  await tapAgain(rows.nth(0).getByLabel('删除'));
  await reply(phone, '确定删除该巡店报告?');
  // The answer was lost but not the deletion, so the table shrinks from 17 to 16 although the
  // phone was never told.
  await expect.poll(() => db.inspectionReports.length).toBe(16);
  // Meanwhile the list is drawn anew, so scrolling may need a second try.
  await expect(() => rows.last().scrollIntoViewIfNeeded()).toPass();
  await expect(rows).toHaveCount(16);

  // With 7900 gone the rows begin 7901, 7902, 7903, so the row at index 2 is 7903. It is the
  // user's own and has nothing to mend.
  const ofPlan = { ...params, plan_id: own!.planId };
  const plan = await phone.open('html/check_depot/colligation_plan_history', { user, title: '巡店历史', params: ofPlan });
  await plan.locator('.history').nth(2).getByLabel('删除').click();
  await reply(phone, '确定要删除吗？');
  await expect.poll(() => db.inspectionReports.length).toBe(15);
  // The plan's history deletes through another service. Comparing the whole list of requests also
  // proves that it was asked just once.
  expect(phone.requests('mira-service-mobile/api/mobile/checkdepot/delete/report')).toEqual([{ report_id: '7903' }]);
});

test('a month opens on its latest day with reports, and an earlier reply draws over no later one', async ({ phone }) => {
  const { db } = phone.backoffice;
  const now = new Date();
  // Counting from day 1 avoids an overflow: on the 31st, going back to a shorter month would land
  // in the month after it. A negative month number rolls into the year before, so January less one
  // gives December.
  const month = (back: number) => {
    const date = new Date(now.getFullYear(), now.getMonth() - back, 1);
    return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}`;
  };
  const [own] = db.inspectionReports.filter(({ userId }) => userId === inspectorId);
  // Each of the two months before this one gets a report on the 3rd and on the 17th. The current
  // month stays empty, hence the zeros expected first.
  db.inspectionReports = [1, 2].flatMap((back) =>
    ['03', '17'].map((date) => ({ ...own!, id: `79${back}${date}`, date: `${month(back)}-${date} 10:00:00` })),
  );
  const record = `${inspection}.QueryMyCheckRecordService`;
  const page = await phone.open('html/check_depot/index', { user, title: '巡店管理' });
  await expect(page.locator('.plans .row').first()).toBeVisible();
  expect(phone.requests(`${inspection}.PageQueryCheckPlanListService`)).toHaveLength(1);
  await page.getByText('巡店记录').click();
  await expect(page.locator('.user')).toContainText('本月巡店0家，巡店0次');
  // Holds back the answer for last month alone. The month before it is then answered first, and
  // the older request comes in last.
  const release = phone.hold(record, ({ text }) => text('begin_time').startsWith(month(1)));
  const back = page.getByLabel('上个月');
  await back.click();
  await expect.poll(() => phone.requests(record)).toHaveLength(2);
  await back.click({ delay: 350 });
  await expect(page.locator('.day.active')).toHaveAttribute('val', `${month(2)}-17`);
  release();
  // Both months count one store and two visits, so this line alone could not tell them apart. The
  // day's name below does.
  await expect(page.locator('.user')).toContainText('本月巡店1家，巡店2次');
  await expect(page.locator('.day-name')).toContainText(`${month(2)}-17 星期`);
  // Last month's late answer was not drawn, but the month must still open on its 17th when the
  // user returns to it.
  await page.getByLabel('下个月').click();
  await expect(page.locator('.day.active')).toHaveAttribute('val', `${month(1)}-17`);
  await expect(page.locator('.records .row')).toHaveCount(1);
});

test('visits by a plan never stand under the free ones', async ({ phone }) => {
  const { inspectionReports, patrolQuestions } = phone.backoffice.db;
  // A report and a question both fall on today, so either kind has a record to show without
  // turning the calendar.
  const today = `${day()} 00:00:00`;
  inspectionReports.find(({ userId }) => userId === inspectorId)!.date = today;
  patrolQuestions.find(({ createdBy }) => createdBy === inspectorId)!.createdAt = today;
  const page = await phone.open('html/check_depot/colligation', { user, title: '巡店管理' });
  await page.getByText('巡店记录').click();
  const records = page.locator('.records .row');
  await expect(records.first()).toContainText('巡店计划：');
  // While the answer for free visits is held, the old rows must already be gone. Otherwise reports
  // by a plan would stand under the free tab until it came.
  const release = phone.hold('MiraBrelService.patrol.QueryPatrolRecordService');
  await page.locator('.common-tab', { hasText: '自由巡店' }).click();
  await expect(records).toHaveCount(0);
  release();
  await expect(records.first()).toContainText('问题描述：');
});

test('what a store has mended, and the auditor passed, reads so in the report and the history', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The latest report leaves the store one item to mend.
  const report = db.inspectionReports.find((one) => one.userId === inspectorId && one.planId === '601' && one.rectifyBy)!;
  // `Object.assign` changes the found report itself, so `report.id` below still names the one
  // report left in the table.
  db.inspectionReports = [Object.assign(report, { storeId: '101', state: '1' })];
  // Index 0 is falsy and gives the result "0", so the first item fails and the others pass.
  db.itemResults = db.inspectionItems
    .filter(({ planId }) => planId === '601')
    .map(({ id }, at) => ({ ...db.itemResults[0]!, reportId: report.id, itemId: id, result: at ? '1' : '0' }));
  // Leftover records could make the mending look begun, so it starts from nothing.
  [db.rectifications, db.rectifyRecords] = [[], []];

  // Walks from the list of tasks to the record of the first item. The store comes with
  // `check_type` "0" and the auditor with "1". Both pages are returned, because the record is
  // saved on one and the whole task is then handed in on the other.
  const openItem = async (by: string, check_type: string, link: string) => {
    const tasks = await phone.open('html/check_depot/recheck_list', { user: by, title: '整改', params: { check_type } });
    const task = await phone.opened('html/check_depot/recheck_detail', () => tasks.locator('.list [tap]').first().click());
    await task.locator('.ch-type-item .row').first().click();
    const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText(link, { exact: true }).click());
    return { task, record };
  };
  const store = await openItem('manager', '0', '添加整改记录');
  await store.record.locator('textarea').fill('射灯已换新');
  await addPhoto(phone, store.record.locator('.photo-box'));
  await store.record.getByText('保存').click();
  // Saving the record changes the item's tag at once, but the auditor's turn comes after the task
  // as a whole is submitted.
  await expect(store.task.locator('.ch-type-item .tag')).toHaveText('待审核');
  await store.task.getByText('提交', { exact: true }).click();
  await reply(phone, '是否确定提交');
  await phone.expectToast('提交成功');

  const auditor = await openItem(user, '1', '审核');
  await auditor.record.getByText('保存').click();
  // Here too the item is settled first, and the task is passed in a step of its own.
  await expect(auditor.task.locator('.ch-type-item .tag')).toHaveText('已整改');
  await auditor.task.getByText('通过', { exact: true }).last().click();
  await reply(phone, '是否确定通过');
  await phone.expectToast('通过成功');

  const list = await phone.open('html/check_depot/colligation_history', { user, title: '巡店历史', params });
  await list.getByText('计划巡店', { exact: true }).click();
  // The history names the state of the whole report, and the report itself names that of the item,
  // so the two words differ.
  await expect(list.locator('.history .tag')).toHaveText('整改完成');
  const shown = await phone.opened('html/check_depot/report', () => list.locator('.history').click());
  await expect(shown.locator('.ch-type-item .tag')).toHaveText('已整改');
  await shown.locator('.ch-type-item .row').first().click();
  const records = await phone.opened('html/check_depot/recheck_record', () => shown.getByText('整改记录').first().click());
  await expect(records.getByText('射灯已换新')).toBeVisible();
});
