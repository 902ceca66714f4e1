/*
 * Drives the report pages on a phone against a back office whose data the tests can change, and
 * checks the texts on the pages as well as the requests that were sent. Several tests first plant
 * a sale with known sums, then follow it by tapping from page to page. Others refuse or replace a
 * reply, or move the clock, to see what the pages do then. Dates that must match a planted sale
 * are taken from the day of the run.
 */
import { expect, tapAgain, test, wakeUp } from '../../../tools/testing';
import { sellOnce } from '../fixture';

const services = 'com.kelo.app.service';
const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output';
/**
 * The Swedish locale writes a date as yyyy-MM-dd in local time; toISOString would give the day in
 * UTC, which can be another one.
 */
const today = new Date().toLocaleDateString('sv');
const thisYear = Number(today.slice(0, 4));
/**
 * One second past midnight, so that the sale lies in today and, from then on, not in the future.
 */
const soldNow = `${today} 00:00:01`;

test('a sale stands in its day, which opens it, and in the week, the month and the year, which lead back to the day', async ({
  phone,
}) => {
  // Two pieces at 61,728 make the 123,456 that the pages show, so one number can be followed
  // everywhere.
  const bill = sellOnce(phone, 61_728);
  const home = await phone.open('html/index_my');
  await expect(home.locator('[part="sales"]')).toContainText('123,456');
  const day = await phone.opened('html/sales_day', () => home.locator('.sales .figure').click());
  await expect(day.locator('.summary')).toContainText(/当日.*已售.*123456/s);
  await expect(day.locator('.standing')).toHaveText('1');
  await expect(day.locator('.cur_clerk')).toHaveText(/林静怡\s*2\s*123456\s*100%/);
  await expect(day.locator('.ranking .total')).toHaveText(/合计\s*2\s*123456\s*100%/);
  const order = await phone.opened('html/order/retail/detail', () => day.getByText(bill.code).click());
  expect(await order.evaluate(() => device.page.params)).toMatchObject({ order_id: bill.id });

  // The week and the month label a day as MM-dd, the year with the whole date; each row still has
  // to open the day with its full date.
  for (const [page, label] of [
    ['html/sales_week', today.slice(5)],
    ['html/sales_month', today.slice(5)],
    ['html/sales_year', today],
  ] as const) {
    const period = await phone.open(page, { user: 'manager', title: '目标明细' });
    const row = period.locator('.days .common-list-item').first();
    await expect(row, page).toHaveText(new RegExp(`${label}\\s*2\\s*123456`));
    await expect(period.locator('.whose')).toHaveText('本店业绩');
    const again = await phone.opened('html/sales_day', () => row.click());
    expect(await again.evaluate(() => device.page.params.date)).toBe(today);
    await expect(again.locator('.orders .card')).toHaveCount(1);
  }
  // The requests stand in the order of sending: the clerk's own day with role 0, then the three
  // days that the manager opened from the week, the month and the year with role 1.
  const asked = phone.requests(`${services}.quotasale.QueryDepotSaleInfoService`);
  expect(asked.map(({ role_id }) => role_id)).toEqual(['0', '1', '1', '1']);
});

test("a manager whose roles can't be read is not shown her own sales as the store's", async ({ phone }) => {
  const summary = `${services}.quota2.QueryQuotaInfo_MonthService`;
  const allow = phone.refuse('keloBrelService.service.menu.PeopleRoleQueryService', '查询职位超时');
  const page = await phone.open('html/sales_month', {
    user: 'manager',
    title: '月指标明细',
    params: { date: today.slice(0, 7) },
  });
  for (const part of ['.summary', '.ranking', '.days']) await expect(page.locator(part)).toContainText('查询职位超时');
  // The summary was not asked at all: with the role unknown, a request would have had to guess
  // whose sales to fetch.
  expect(phone.requests(summary)).toEqual([]);
  allow();
  // One retry, in the summary, has to bring back the ranking too.
  await page.locator('.summary').getByText('重试').click();
  await expect(page.locator('.whose')).toHaveText('本店业绩');
  await expect(page.locator('.ranking .total')).toBeVisible();
  expect(phone.requests(summary)).toMatchObject([{ role_id: '1' }]);
});

test('over all channels a month leads to one channel, its days and their orders', async ({ phone }) => {
  const { db } = phone.backoffice;
  const bill = db.channelBills.find(({ storeId, channel }) => storeId === '101' && channel === '1')!;
  // Today's other bills leave the settled state, so that the day's orders come down to a single
  // one. The chosen bill may itself be among those parked here, which is why it is settled after
  // the loop.
  for (const other of db.channelBills) if (other.soldAt.startsWith(today)) other.state = 'parked';
  Object.assign(bill, { soldAt: soldNow, state: 'settled' });

  const home = await phone.open('html/index_my', { user: 'manager', edition: 'ruvo' });
  await home.getByText('本店业绩').click();
  await home.getByText('全渠道').click();
  await home.getByText('本月', { exact: true }).click();
  const month = await phone.opened('html/channel_performance', () => home.locator('.sales .figure').click());
  await expect(month.getByText('门店各渠道业绩完成情况')).toBeVisible();
  const channels = month.locator('.channels .common-list-item');
  await expect(channels).toHaveCount(3);
  const amounts = await channels.locator('.figure').allInnerTexts();
  // Adding amounts as floating numbers leaves tiny remainders, as in 0.1 + 0.2 =
  // 0.30000000000000004; rounding to cents makes the sum comparable with the page's text.
  const sum = Math.round(amounts.reduce((all, amount) => all + Number(amount), 0) * 100) / 100;
  await expect(month.locator('.blocks > *').nth(1)).toHaveText(`已售${sum}`);
  await expect(home.locator('[part="sales"]')).toContainText(Math.round(sum).toLocaleString('en-US'));

  await month.getByText('会员商城业绩').click();
  const ranking = 'mira-service-mobile/api/mobile/allchannelsperfor/sub/top';
  // The first request is for all channels, with an empty queryType; the tap on the channel sends a
  // second with 1.
  await expect.poll(() => phone.requests(ranking).map(({ queryType }) => queryType)).toEqual(['', '1']);

  const days = await phone.opened('html/performance_complete', () => channels.getByText('会员商城').click());
  await expect(days.getByText('本店会员商城')).toBeVisible();
  const day = await phone.opened('html/channel_performance', () => days.locator('.days .common-list-item').first().click());
  expect(await phone.windows()).toContain(`channel_performance${today}`);
  const orders = await phone.opened('html/performance_complete', () => day.locator('.channels').getByText('会员商城').click());
  const detail = await phone.opened('html/order/retail/detail', () => orders.locator('.orders .card').click());
  await expect(detail.locator('.goods .row')).toHaveCount(bill.lines.length);
});

test('a week is chosen with its year, and what fails to load leaves no figures of the former one', async ({ phone }) => {
  const ranking = `${services}.topsale.QueryDepotSaleWeekTopService`;
  // A one-digit week without a year: it has to be shown and asked as 05, with this year filled in.
  const unknown = await phone.open('html/sales_week', { title: '周目标明细', params: { date: '5(01-29~02-04)', role_id: 1 } });
  await expect(unknown.locator('.period')).toHaveText('第05周(01.29~02.04)');
  await expect
    .poll(() => phone.requests(ranking).at(-1))
    .toMatchObject({ week: '05(01-29~02-04)', year: String(thisYear), role_id: '1' });

  const page = await phone.open('html/sales_week', { title: '周目标明细', params: { date: '', role_id: 1 } });
  await expect(page.locator('.ranking .total')).toBeVisible();
  const shown = await page.locator('.period').innerText();
  const menu = 'html/UI/modal_menu_middle';
  const chooseYear = async () => {
    const years = await phone.opened(menu, () => tapAgain(page.locator('.period-bar')));
    return phone.opened(menu, () => years.getByText(String(thisYear - 1), { exact: true }).click());
  };
  // If the user chooses a year but no week, the period stays.
  const left = await chooseYear();
  // Going back before the weeks are listed would not test a choice that is left halfway.
  await left.getByText('请选择周数').waitFor();
  await phone.back();
  await expect.poll(() => left.isDetached()).toBe(true);
  await expect(page.locator('.period')).toHaveText(shown);

  const weeks = await chooseYear();
  // The refusal is set between the year and the week, so that it hits the request that the chosen
  // week sends.
  const allow = phone.refuse(ranking);
  await weeks.getByText('11(03-').click();
  // The days of week 11 differ from year to year, so the pattern leaves them open.
  await expect(page.locator('.period')).toHaveText(/^第11周\(03\.\d\d~03\.\d\d\)$/);
  await expect(page.locator('.ranking')).toHaveText(/查询导购的业绩失败/);
  await expect(page.locator('.standing')).toBeHidden();
  allow();
  await page.locator('.ranking').getByText('重试').click();
  await expect(page.locator('.ranking .total')).toBeVisible();
  const asked = { year: String(thisYear - 1) };
  expect(phone.requests(ranking).at(-1)).toMatchObject({ ...asked, week: expect.stringMatching(/^11\(03-\d\d~03-\d\d\)$/) });
  expect(phone.requests(`${services}.quotasale.QueyClerkZBInfoService`).at(-1)).toMatchObject({ ...asked, type: '1' });
});

test('a week that is left open over the end of the year is the first of the new one', async ({ phone }) => {
  // On the evening of 31 December the week from 28 December to 3 January still counts as the 53rd
  // of 2026; on 1 January the same seven days are week 01 of 2027. Number and year have to change
  // together, or the request would name a different week.
  await phone.top.clock.setFixedTime(new Date('2026-12-31T20:00:00+08:00'));
  const params = { date: '53(12.28~01.03)', role_id: 1 };
  const page = await phone.open('html/sales_week', { title: '周目标明细', params });
  await expect(page.locator('.ranking .rows')).toBeVisible();
  await wakeUp(phone, '2027-01-01T09:00:00+08:00');
  await expect(page.locator('.period')).toHaveText('第01周(12.28~01.03)');
  const asked = () => phone.requests(`${services}.topsale.QueryDepotSaleWeekTopService`).at(-1);
  await expect.poll(asked).toMatchObject({ week: '01(12-28~01-03)', year: '2027' });
});

test('a clerk is told the sales of the stores where she may help out, and of no other', async ({ phone }) => {
  const { stores } = phone.backoffice.db;
  const home = stores.find(({ id }) => id === '101')!;
  const shops = stores.filter(({ id, kind }) => kind === 'store' && id !== home.id);
  const page = await phone.open('html/sales_day', { title: '日目标明细' });
  const asked = { service: `${services}.topsale.QueryDepotSaleDayTopService`, user_id: '3001', role_id: '1', date: today };
  // One store lies in the same city as her own and must answer; the other belongs to another
  // company and must not. Only depot_id differs between the two requests.
  for (const [isNear, shop] of [
    [true, shops.find(({ cityCode }) => cityCode === home.cityCode)!],
    [false, shops.find(({ companyId }) => companyId !== home.companyId)!],
  ] as const) {
    const { success } = await page.evaluate(({ service, ...params }) => core.VekApi.invoke(service, params), {
      ...asked,
      depot_id: shop.id,
    });
    expect(success).toBe(isNear);
  }
});

test("a manager sees a clerk's month, her days and what she sold on one", async ({ phone }) => {
  const bill = sellOnce(phone, 61_728);
  // The clerk's 60% of 123,456 is 74,073.6, the figure expected below; the sale itself still shows
  // 123456.
  bill.clerkShares = [
    { clerkId: '3001', percent: 60 },
    { clerkId: '3002', percent: 40 },
  ];
  const params = { clerk_id: '3001' };
  const month = await phone.open('html/clerk/sales_analysis', { user: 'manager', title: '业绩分析', params });
  await expect(month.locator('.place')).toHaveText(/^TOP\d$/);
  const day = await phone.opened('html/clerk/sales_analysis_day', () => month.locator('.days .common-list-item').first().click());
  await expect(day.locator('.period')).toHaveText(today);
  await expect(day.getByText('74,073.6元')).toBeVisible();
  await expect(day.locator('.list .card')).toHaveText(/123456元.*分配比例：60%.*￥74073\.6/s);
  await phone.opened('html/style/style', () => day.getByText('商品编码：').click());

  const other = await phone.open('html/clerk/sales_analysis', { user: 'manager', title: '业绩分析', params });
  const dates = await phone.opened('html/UI/datechoose_pop', () => other.getByText('切换').click());
  await dates.getByText('确定').click();
  const top = `${procedures}_Month_MyAchievementTop`;
  // The chooser is confirmed as it opens, and the month is then asked by its first day: for May
  // 2026 that is 2026-05-01.
  await expect.poll(() => phone.requests(top).at(-1)!.plan_date).toBe(`${today.slice(0, 7)}-01`);
});

test("a clerk's gap to her target is the same on both pages that tell it", async ({ phone }) => {
  const month = await phone.open('html/sales_month', { title: '月目标明细', params: { role_id: '0' } });
  const gap = await month.locator('.blocks > *').nth(2).locator(':last-child').innerText();
  const own = await phone.open('html/clerk/sales_analysis', { title: '业绩分析', params: { clerk_id: '3001' } });
  // One page writes the bare number and the other groups its thousands, so the first is formatted
  // before the comparison.
  await expect(own.locator('.fact').last()).toHaveText(`差：${Number(gap).toLocaleString('en-US')}元`);
});

test('the sums of a large store have room on a narrow phone', async ({ phone }) => {
  await phone.top.setViewportSize({ width: 320, height: 640 });
  const { bills, channelBills } = phone.backoffice.db;
  // Fifty times the price plus 0.13 makes the sums long and gives them decimals: 299 becomes
  // 14950.13.
  for (const { lines } of [...bills, ...channelBills]) for (const line of lines) line.price = line.price * 50 + 0.13;
  for (const [address, params] of [
    ['html/sales_year', { role_id: '1' }],
    ['html/channel_performance', { roleId: '1', dateType: '5' }],
    ['html/analysis/sales_tkw', { dateType: '5', depot_ids: '101' }],
  ] as const) {
    const page = await phone.open(address, { user: 'manager', title: '业绩', params });
    await expect(page.locator('.list .common-list-item').first()).toBeVisible();
    await expect(page.locator('.loading')).toHaveCount(0);
    // A cell whose content is wider than its box has a scrollWidth above its clientWidth. Its text
    // is returned, so that a failure names the sums that did not fit.
    const cells = await page
      .locator('.common-list-item-col:not(.left-col)')
      .evaluateAll((all) => all.flatMap((cell) => (cell.scrollWidth > cell.clientWidth ? cell.textContent : [])));
    expect(cells, address).toEqual([]);
  }
});

test('a place beyond the tenth is a bare number, and none is none', async ({ phone }) => {
  const top = `${procedures}_Day_MyAchievementTop`;
  // The place comes once as a number and once as a string, and 0 stands for having none.
  for (const [place, shown] of [
    [10, 'TOP10'],
    ['11', '11'],
    [0, ''],
  ] as const) {
    // The target of 5000 less the 6200 reached gives the gap of -1,200.
    phone.answer(top, () => ({ RANK: [{ RANK: place, COMPLETE_RATE: 124 }], DAY: { TARGET: 5000, COMPLETE: 6200 } }));
    const page = await phone.open('html/clerk/sales_analysis_day', { title: '日业绩分析' });
    await expect(page.getByText('-1,200元')).toBeVisible();
    await expect(page.locator('.place')).toHaveText(shown);
  }
});
