/*
 * Plays the inspection reports through as their users would and checks what reaches the screen and
 * what is asked of the server. Each test opens a page through the `phone` fixture, and taps that
 * lead on are wrapped in `phone.opened`, which hands back the next page to continue on. Expected
 * figures come from records that a test puts into or takes out of `phone.backoffice.db`, from
 * answers it sets for a service, or from the requests that the phone has recorded. Pages load on
 * their own time, so records have to be changed before the page that shows them asks, and recorded
 * requests are mostly polled.
 */
import type { Frame } from '@playwright/test';
import { day, now } from '../../../backoffice/server/days';
import { choose, expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { inspection, inspectorId } from '../fixture';

const user = 'office';
const older = 'keloBrelService.serviceCkdepot';
const totals = `${inspection}.QueryManagerReportAnalysisTotalService`;
const report = 'html/check_depot/new_report_analysis';

const openReport = (phone: TestPhone, edition?: string) => phone.open(report, { user, edition, title: '巡店报表' });
/**
 * The name has to be the whole text of an element within the row. Without `exact`, a row that
 * merely has the name inside a longer text would match too.
 */
const rowsOf = (page: Frame, name: string) => page.locator('.regions tr', { has: page.getByText(name, { exact: true }) });

/** The two counts in the row of a city, in that of its region's subtotal, and in that of the total. */
async function countsFor(page: Frame, city: string): Promise<number[]> {
  // `allTextContents` doesn't wait for anything, so the row with the total must be there before
  // the cells are read.
  await expect(rowsOf(page, '合计')).toBeVisible();
  // Subtotals can occur once for each region and the first is taken, so the city must belong to
  // the region that is listed first.
  const rows = [rowsOf(page, city), rowsOf(page, '小计').first(), rowsOf(page, '合计')];
  const cells = await Promise.all(rows.map((row) => row.locator('.count').allTextContents()));
  // Rows keep their order, so the counts alternate: inspected at even places, not inspected at odd
  // ones. Two counts in each of three rows give six numbers.
  return cells.flat().map(Number);
}

test('a store that is inspected moves over in the report, from where the way leads to what was found', async ({ phone }) => {
  const { db } = phone.backoffice;
  // A single item remains, so the locators for the item and its scores below match one element
  // each, as a click requires.
  db.inspectionItems = db.inspectionItems.filter(({ id }) => id === '6101');
  // Without its reports the store starts out as not inspected. This must precede the first reading
  // of the counts, or the new visit might not move them.
  db.inspectionReports = db.inspectionReports.filter(({ storeId }) => storeId !== '102');
  const before = await countsFor(await openReport(phone), '杭州');

  const home = await phone.open('html/check_depot/colligation', { user: 'supervisor', title: '巡店管理' });
  await home.locator('.store', { hasText: '城西店' }).getByText('计划巡店').click();
  const visit = await phone.opened('html/check_depot/colligation_plan', () => choose(phone, '门店日常巡检'));
  await visit.locator('.ch-type-item > .row').click();
  await visit.locator('.scores > [val="8"]').click();
  // The rating has to have arrived before the report is generated from it.
  await expect(visit.locator('.ch-type-item')).toHaveAttribute('check', '1');
  await visit.getByText('生成报告').click();
  // The test never clocks in or out at the store, so the page asks before it submits.
  await reply(phone, '存在到店或离店未打卡，是否确定提交？');
  await phone.expectToast('生成报告成功');

  const page = await openReport(phone);
  // One store moves from the odd to the even places in all three rows: [2, 3, 5, 4, 9, 3] becomes
  // [3, 2, 6, 3, 10, 2].
  const moved = before.map((count, at) => count + (at % 2 ? -1 : 1));
  await expect.poll(() => countsFor(page, '杭州')).toEqual(moved);
  const seen = rowsOf(page, '杭州').locator('.count').first();
  const stores = await phone.opened('html/check_depot/new_report_analysis_xy', () => seen.click());
  const inspector = stores.locator('.card', { hasText: '城西店(HZ02)' }).locator('.inspector');
  // Exactly one visit, because the store's earlier reports were taken out at the start.
  await expect(inspector).toContainText('巡店1次');
  const calendar = await phone.opened('html/check_depot/new_user_repot_analysis', () => inspector.click());
  await expect(calendar.locator('.day.active')).toHaveAttribute('val', day());
  await expect(calendar.locator('.reports')).toContainText('巡店计划：门店日常巡检');
  // The 8 is the score tapped during the visit.
  await expect(calendar.locator('.report-score')).toContainText('8/10分');
  await expect(calendar.locator('.reports .vektab')).toBeHidden();
  // The list is kept aside, because the store's own report further down needs the new visit again.
  // In between, a pull on the calendar must clear both the dots and the reports of the day.
  const { inspectionReports } = db;
  db.inspectionReports = [];
  await phone.pull();
  await expect(calendar.locator('.record-dot')).toHaveCount(0);
  await expect(calendar.locator('.reports')).toBeHidden();
  db.inspectionReports = inspectionReports;

  const own = await phone.open('html/depot/depot_report', { user: 'HZ0200', title: '巡店报表' });
  // The click needs exactly one row: the new visit is the only report that this store has left.
  const found = await phone.opened('html/check_depot/report', () => own.locator('.row').click());
  await expect(found.locator('.record')).toContainText('杭州城西店');
});

test('a free finding counts by itself, and its calendar follows when it is mended', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [known] = db.patrolQuestions;
  // A copy of a known question, changed to be open, created just now and by this inspector. Being
  // new, it falls within the current month, which the report asks for at first.
  const question = { ...known!, id: '8999', state: '0', storeId: '102', createdBy: inspectorId, createdAt: now() };
  // As the only question it accounts for every 1 in the headings below.
  db.patrolQuestions = [question];
  const page = await openReport(phone);
  await page.getByText('自由巡店').click();
  await expect(page.locator('.coverage-head')).toHaveText('需整改店铺：1，整改项：1');
  await expect(page.locator('.inspectors-head')).toHaveText('巡店提报人：1');
  // These parts may stay in the document while hidden, so only visible ones are counted.
  await expect(page.locator('.plan, .ring-chart').filter({ visible: true })).toHaveCount(0);
  const person = await phone.opened('html/check_depot/new_user_analysis_person', () =>
    page.locator('.inspectors .common-list-item').click(),
  );
  await expect(person.locator('.record')).toContainText('提报整改店铺1家,整改项1项,已整改完成0项');
  const calendar = await phone.opened('html/check_depot/new_user_repot_analysis', () => person.locator('.list .row').click());
  await expect(calendar.locator('.questions .row')).toContainText('待整改');
  const detail = await phone.opened('html/check_depot/inspect_question_info', () => calendar.locator('.questions .row').click());
  // The database holds this very object, so changing it here changes the stored question. It must
  // happen before the detail page answers, since the calendar then has to show the new state
  // without being opened again.
  question.state = '1';
  await detail.evaluate(() => core.VekApiUI.answer(true));
  await expect(calendar.locator('.questions .row')).toContainText('整改完成');
  await expect(calendar.locator('.record')).toContainText('提报整改1项，已整改完成1项');
});

test('the report asks for what was chosen, and a closed chooser changes nothing', async ({ phone }) => {
  const page = await openReport(phone);
  // Undefined until the first request has been made, which is why its result is polled.
  const asked = () => phone.requests(totals).at(-1);
  const month = (back: number) => {
    const date = new Date();
    // The first day of the wanted month and of the one after it. Months below zero roll over into
    // the year before, so in January `month(1)` begins in December.
    const [first, last] = [back, back - 1].map((months) => new Date(date.getFullYear(), date.getMonth() - months, 1));
    // Day 0 is the last day of the month before, so the start of the next month turns into the end
    // of the wanted one. For `month(1)` in March of a leap year, 1 March becomes 29 February.
    last!.setDate(0);
    const text = (one: Date) =>
      `${one.getFullYear()}-${String(one.getMonth() + 1).padStart(2, '0')}-${String(one.getDate()).padStart(2, '0')}`;
    return { beg_date: text(first!), end_date: text(last!) };
  };
  // Filters that aren't set are still sent, as empty texts. `toEqual` also fails on a parameter
  // that isn't listed here.
  const all = { business_unit: '', manage_type: '', dealer_ids: '', area: '', plan_id: '' };
  await expect.poll(asked).toEqual({ ...all, ...month(0) });
  await page.getByText('上月').click();
  await expect.poll(asked).toEqual({ ...all, ...month(1) });

  const panel = await phone.opened('html/check_depot/new_bsc_filter', () => page.getByText('筛选').click());
  // Tapped in the reverse of the order in which the chooser lists them later; the request is
  // expected to have "E,W" regardless.
  for (const area of ['西南区', '华东区']) await panel.getByText(area).click();
  await panel.getByText('确定').click();
  await expect.poll(asked).toEqual({ ...all, ...month(1), area: 'E,W' });
  await page.getByText('不限').click();
  await choose(phone, '换季陈列检查');
  // The month and the areas chosen earlier must survive the choice of a plan.
  await expect.poll(asked).toEqual({ ...all, ...month(1), area: 'E,W', plan_id: '602' });

  // Taken before both choosers are opened and left, one by its close button and one by going back.
  // Neither may cause a further request.
  const count = phone.requests(totals).length;
  const again = await phone.opened('html/check_depot/new_bsc_filter', () => page.getByText('筛选').click());
  await expect(again.locator('.checked')).toHaveText(['全部', '全部', '华东区', '西南区']);
  await again.getByLabel('关闭').click();
  const dates = await phone.opened('html/UI/datechoose_pop', () => page.getByText('选择').click());
  await phone.back();
  // The chooser must be gone before the chosen tab and the number of requests are compared.
  await expect.poll(() => dates.isDetached()).toBe(true);
  await expect(page.locator('.common-tab.active')).toHaveText('上月');
  expect(phone.requests(totals)).toHaveLength(count);
});

test('a report that fails says so in place of zeros, and a count of 0 opens nothing', async ({ phone }) => {
  // The service is refused until the function returned here is called.
  const mend = phone.refuse(totals, '报表维护中');
  const page = await openReport(phone);
  await expect(page.locator('.coverage')).toContainText('报表维护中');
  // A dash stands in for the unknown number, so a failure can't be taken for zero stores.
  await expect(page.locator('.coverage-head')).toHaveText('店铺-家');
  mend();
  // Emptied before the retry, so that all 12 stores count as not inspected and the inspected count
  // is 0.
  phone.backoffice.db.inspectionReports = [];
  await page.getByText('重试').click();
  await expect(page.locator('.coverage-head')).toHaveText('店铺12家');
  const total = rowsOf(page, '合计').locator('.count');
  // The tap on the 0 comes first. Once the second tap has opened its page, a window wrongly opened
  // by the first would be in the list too.
  await total.first().click();
  await phone.opened('html/check_depot/new_report_analysis_wx', () => total.last().click());
  expect(await phone.windows()).not.toContain('new_report_analysis_xy');
});

test('one edition tells retail companies apart, and filters by them', async ({ phone }) => {
  phone.backoffice.db.inspectionReports = [];
  const page = await openReport(phone, 'tkw');
  await expect(page.locator('.regions .company', { hasText: '成都沐禾' })).toBeVisible();
  const panel = await phone.opened('html/main/common_right_slide_filter', () => page.getByText('筛选').click());
  await panel.getByText('成都沐禾商贸有限公司').click();
  await panel.getByText('确定').click();
  // This edition asks another service than `totals`, one that splits the figures by company.
  const byCompany = `${inspection}.QueryManagerReportAnalysisTotalByDealerService`;
  await expect.poll(() => phone.requests(byCompany).at(-1)).toMatchObject({ dealer_ids: '12', manage_type: '' });
  await expect(page.locator('.coverage-head')).toHaveText('店铺3家');
  // Counts that contain a `.none` element are skipped, and the last of the others is tapped.
  await phone.opened('html/check_depot/new_report_analysis_wx', () =>
    rowsOf(page, '小计').locator('.count:not(:has(.none))').last().click(),
  );
  const detail = `${inspection}.PageQueryManagerAreaAnalysisDetailByDealerService`;
  // `dealer_id` is sent beside the filter's `dealer_ids`; both name the one company that was
  // chosen.
  await expect.poll(() => phone.requests(detail).at(-1)).toMatchObject({ dealer_id: '12', dealer_ids: '12', area_code: 'W' });
});

test('from the report of an earlier month the way leads to the days of that month', async ({ phone }) => {
  // No month has more than 31 days, so 40 days back is always in an earlier month, at times two
  // back: from 10 March it is in January. Day 28 below exists in every month.
  const month = day(-40).slice(0, 7);
  const params = { beg_date: `${month}-01`, end_date: `${month}-28` };
  const stores = await phone.open('html/check_depot/new_report_analysis_xy', { user, title: '已巡店铺', params });
  const calendar = await phone.opened('html/check_depot/new_user_repot_analysis', () =>
    stores.locator('.inspector').first().click(),
  );
  // The active day must also have a dot, so the calendar has to open on a day with records and not
  // just in the right month.
  await expect(calendar.locator('.day.active:has(.record-dot)')).toHaveAttribute('val', new RegExp(`^${month}`));
});

test('a store shows three inspectors, and more on a tap', async ({ phone }) => {
  const inspectors = (count: number) => Array.from({ length: count }, (_, at) => ({ user_id: at, user_name: `督导${at}` }));
  // Three and four inspectors lie on either side of the limit. The count also serves as the
  // store's id, which the card shows in brackets: "店3(3)".
  const stores = [3, 4].map((count) => ({
    department_name: `店${count}`,
    department_user_id: count,
    subList: inspectors(count),
  }));
  phone.answer(`${inspection}.PageQueryManagerAreaAnalysisDetailService`, () => stores);
  const page = await phone.open('html/check_depot/new_report_analysis_xy', { user, title: '已巡店铺' });
  const [three, four] = [3, 4].map((count) => page.locator('.card', { hasText: `店${count}(${count})` }));
  await expect(three!.locator('.inspector:visible')).toHaveCount(3);
  await expect(three!.locator('.more')).toHaveCount(0);
  // The fourth may be in the document but hidden, so only visible ones are counted.
  await expect(four!.locator('.inspector:visible')).toHaveCount(3);
  await four!.locator('.more').click();
  await expect(four!.locator('.inspector:visible')).toHaveCount(4);
});

test('a folded section tells its counts all the same, and a list without pages is asked for once', async ({ phone }) => {
  const people = `${older}.QueryCKReportOnUserAnalysisService`;
  // Gives the same 20 people to every request, whichever page it asks for.
  phone.answer(people, () => Array.from({ length: 20 }, (_, at) => ({ user_id: at, user_name: `督导${at}` })));
  const page = await phone.open('html/OA/report_analysis', { user, edition: 'wum', title: '巡店报告' });
  const head = page.locator('.inspectors-head');
  await expect(head).toHaveText(/参与巡店\d+人/);
  await head.click();
  await expect(page.locator('.inspectors')).toBeHidden();
  await page.getByText('上月').click();
  // One request for the opening and one for the other month, although the section is folded by
  // then.
  await expect.poll(() => phone.requests(people).length).toBe(2);
  await expect(head).toHaveText(/参与巡店\d+人/);
  await head.click();
  await expect(page.locator('.inspectors .common-list-item')).toHaveCount(20);
  // At the end of the page a list with pages would go on loading; here the last person must
  // already be there, with nothing more to load.
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight));
  await expect(page.getByText('督导19')).toBeInViewport();
  await expect(page.locator('.inspectors .load-more')).toHaveCount(0);
});

test('the report by months leads to each evaluation with its photos', async ({ phone }) => {
  const page = await phone.open('html/OA/report_analysis', { user, edition: 'wum', title: '巡店报告' });
  const stores = await phone.opened('html/OA/report_analysis_xy', () => rowsOf(page, '杭州').locator('.count').first().click());
  const inspector = stores.locator('.card', { hasText: '城西店' }).locator('.inspector', { hasText: '周明辉' });
  const calendar = await phone.opened('html/OA/user_repot_analysis', () => inspector.click());
  await expect(calendar.locator('.store')).toHaveText('杭州城西店(HZ02)');
  // Only an item with the photo icon will do, because the detail page is expected to show a photo.
  const item = calendar.locator('.items .row', { has: calendar.locator('.icon-photo') }).first();
  const detail = await phone.opened('html/OA/user_score_dateil', () => item.click());
  await expect(detail.locator('.photo').first()).toBeVisible();
  // Whole points only; the "-" of an item without a score would fail.
  await expect(detail.locator('.score')).toHaveText(/^\d+分$/);

  await phone.back();
  await tapAgain(calendar.locator('.calendar-head > b'));
  // The date chooser is confirmed as it opened, and the calendar is then expected to stand on the
  // first of a month.
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await expect(calendar.locator('.day.active')).toHaveAttribute('val', /-01$/);
});

test('the reports of a store follow the chosen days from their first page on', async ({ phone }) => {
  const service = `${inspection}.QueryCheckDepotReportByClerkService`;
  const page = await phone.open('html/depot/depot_report', { user: 'manager', title: '巡店报表' });
  // The first load must be over, so that the last recorded request is the one caused by the tap on
  // "今日".
  await expect(page.locator('.list')).not.toHaveClass(/loading/);
  await page.getByText('今日').click();
  await expect
    .poll(() => phone.requests(service).at(-1))
    .toEqual({ pageIndex: '1', pageSize: '10', department_id: '101', search: '', beg_date: day(), end_date: day() });
});
