/*
 * Opens the daily store report and the clerk sales page on a test phone and compares what they
 * show, request, send and copy. A test sets answers or the clock first where it needs them, then
 * opens a page and waits for a visible sign of loading before it acts, because both pages load in
 * the background. Requests are recorded over the whole test, so their counts include the first
 * load and grow with each reload. Expected dates come from `day()`, with `day(1)` for the
 * following day.
 */
import { day } from '../../../backoffice/server/days';
import { choose, expect, tapBar, test, wakeUp } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';

const reports = 'com.kelo.app.service.report';
const sending = 'keloBrelService.service.report.DepotdayRptAddService';
const clerkSales = 'mira-service-mobile/api/mobile/clerksale';

test("a store's day is shown in units, sent as it is, and never under another date", async ({ phone }) => {
  const ofDay = `${reports}.QueryReportDayService`;
  // The amounts probe the limit for 万: 12345.67 becomes 1.23万元, while 10000 isn't above ten
  // thousand and -20000 is far below it, so both stay in 元.
  const figures = {
    ALL_MONEY: 12345.67,
    vip_money: 10000,
    counts: 5,
    day_target: -20000,
    finished: '85%',
    related: 1.5,
    bill_num: 3,
  };
  phone.answer(ofDay, () => figures);
  phone.answer(`${reports}.QueryClerkSaleTopService`, () => [
    { user_name: '林静怡', day_bill_fsums: '休', day_percents: '-', mon_bill_fsums: 800, mon_percents: '40%' },
  ]);
  const page = await phone.open('html/depot/depot_daily', { user: 'manager', title: '店铺日报' });
  await expect(page.locator('.day-figures .figure')).toHaveText([
    '1.23万元',
    '10000元',
    '5件',
    '1.5',
    '-20000元',
    '85%',
    '3笔',
    '',
  ]);
  await expect(page.locator('.list')).toContainText('林静怡');
  // While anything on the page is still loading, copying stops with a toast, so the test waits for
  // the last part.
  await expect(page.locator('.loading')).toHaveCount(0);

  await page.locator('textarea').fill(' 加油 ');
  await page.getByText('复制').click();
  await phone.expectToast('已复制到粘贴板');
  const copied = await page.evaluate(async () => {
    const kept = await device.clipboard.read();
    return kept.ok ? kept.text : '';
  });
  // The copy has the rounded amount and the trimmed summary. The request further down has 12345.67
  // and the summary with its spaces.
  expect(copied).toMatch(new RegExp(`^店铺日报${day()}\r\n\r\n.*\t\t沈佳慧\r\n\r\n一、当日销售\r\n【1】销售金额：1.23万元\r\n`));
  expect(copied).toContain('四、店员业绩\r\n【1】 姓名:林静怡 今日销售:休 今日完成:0% 本月销售:800元 本月完成:40%\r\n');
  expect(copied).toMatch(/\r\n\r\n日报总结：\r\n加油$/);

  // The report can't be sent before the figures of the other day have come.
  await page.getByLabel('后一天').click();
  // The hold must stand before the day changes. Moving to another day drops the loaded figures,
  // and sending is refused until new ones arrive. The amount of 1 makes that late answer
  // recognizable.
  const release = phone.hold(
    ofDay,
    () => true,
    () => ({ ...figures, all_money: 1 }),
  );
  await page.getByLabel('前一天').click();
  await page.getByText('发送').click();
  await phone.expectToast('当日数据还没有加载完成');
  release();
  await expect(page.locator('.day-figures .figure').first()).not.toHaveText('1.23万元');
  // Returning to today loads its figures again, so the normal answer must be back before the tap.
  phone.answer(ofDay, () => figures);
  await page.getByLabel('后一天').click();
  await expect(page.locator('.day-figures .figure').first()).toHaveText('1.23万元');
  await page.getByText('发送').click();
  await phone.expectToast('发送成功');
  await expect(page.locator('textarea')).toHaveValue('');
  const [date_year, date_mon, date_day] = day().split('-');
  // A single entry also proves that the refused attempt sent nothing.
  expect(phone.requests(sending)).toEqual([
    {
      depot_id: '101',
      date_year,
      date_mon,
      date_day,
      rmark: ' 加油 ',
      create_name: '沈佳慧',
      sale_csums: '12345.67',
      sale_vipsums: '10000',
      sale_cnum: '5',
      day_plancsum: '-20000',
      bill_cnt: '0',
    },
  ]);

  // A store can send only one report a day.
  await page.locator('textarea').fill('再来一次');
  await tapAgain(page.getByText('发送'));
  await phone.expectToast('当天的日报已经发送过了');
  // The summary is cleared only after a successful save, so a refused text stays for the user.
  await expect(page.locator('textarea')).toHaveValue('再来一次');
  const ofStore = phone.backoffice.db.storeReports.filter(({ storeId, date }) => storeId === '101' && date === day());
  expect(ofStore).toMatchObject([{ summary: ' 加油 ' }]);
});

test('a summary that was written last night is sent as that of its day', async ({ phone }) => {
  // The page reads today's date while it opens, so the clock is set before that.
  await phone.top.clock.setFixedTime(new Date(`${day()}T22:00:00`));
  const page = await phone.open('html/depot/depot_daily', { user: 'manager', title: '店铺日报' });
  await expect(page.locator('.loading')).toHaveCount(0);
  await page.locator('textarea').fill('客流很好');
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T09:00:00`));
  await phone.top.evaluate(() => window.phone!.events.raise('resume'));
  // The next day can be chosen only if the shown day is no longer today, so this proves that the
  // page has noticed the new date and kept the old one.
  await expect(page.getByLabel('后一天')).not.toHaveClass(/disabled/);
  await page.getByText('发送').click();
  await phone.expectToast('发送成功');
  expect(phone.requests(sending)).toMatchObject([{ date_day: day().slice(8), rmark: '客流很好' }]);
});

test('figures of the clerks open their bills, and are copied with their own period', async ({ phone }) => {
  const row = { USER_ID: '3001', USER_NAME: '林静怡', BILL_FSUMS: 12.345, BUY_NUM: 5, BILL_NUM: 0, KDJ: 7.5, KDNUM: '0.00' };
  phone.answer(`${clerkSales}/clerksale`, () => ({ data: [row], summary: row }));
  // This answer has no summary, so the total row has a name but no figures. The share of 12.5
  // reads 12.50% on the screen and 12.50 in the copy, which adds no percent sign.
  phone.answer(`${clerkSales}/tenthousand`, () => ({ data: [{ USER_NAME: '崔蕾', NUMS: 1, NUMSCALE: 12.5, FSUMSSCALE: 0 }] }));
  const page = await phone.open('html/depot/salesan_alysis', { user: 'manager', title: '店员销售分析' });
  const cells = (list: string, at: number) => page.locator(`.${list} .list .common-list-item`).nth(at).locator('[tap]');
  await expect(cells('sales', 0)).toHaveText(['12.35', '5', '', '7.50', '']);
  await expect(cells('large', 0)).toHaveText(['', '1', '', '12.50%']);

  // If the user closes the picker, the period stays.
  const picker = await phone.opened('html/UI/datechoose_pop', () => page.getByText('自定义').click());
  await picker.getByText('取消').click();
  await expect.poll(() => picker.isDetached()).toBe(true);
  await expect(page.locator('.period .active')).toHaveText('今日');
  const asked = () => [`${clerkSales}/clerksale`, `${clerkSales}/tenthousand`].flatMap((name) => phone.requests(name));
  // Two lists each load once for the screen and once for the copy, which makes four. The closed
  // picker added none.
  expect(asked()).toHaveLength(4);

  await tapBar(phone, '有销售');
  await choose(phone, '全部');
  await expect.poll(() => asked().filter(({ saleState }) => saleState === '-2')).toHaveLength(4);
  const sent = { pageIndex: '1', pageSize: '10000', orderColumn: '1', orderType: '0', depotId: '101', date: `${day()},${day()}` };
  // `asked()` puts the requests of one service after those of the other, so the last entry belongs
  // to the second list and isn't necessarily the latest.
  expect(asked().at(-1)).toEqual({ ...sent, saleState: '-2' });

  await page.getByText('复制报表').click();
  await phone.expectToast('已复制到粘贴板');
  // The page joins the days with non-breaking spaces, and copying removes them, as in
  // 2024/05/01-2024/05/01.
  const slashed = day().replaceAll('-', '/');
  const tables = [
    '店员销售\r\n店员 金额 单数 件数 客单价 连带 \r\n林静怡 12.35 5  7.50  \r\n合计 12.35 5  7.50  \r\n',
    '万元单\r\n店员 金额 单数 金额占比 单数占比 \r\n崔蕾  1  12.50 \r\n合计     \r\n',
  ];
  const text = `日期: ${slashed}-${slashed}\r\n${tables.map((table) => `\r\n${table}\r\n`).join('')}`;
  expect(await page.evaluate(() => device.clipboard.read())).toEqual({ ok: true, text });

  // The third figure is a zero and therefore an empty cell, which must open nothing. `force` skips
  // Playwright's checks of whether the cell can be clicked.
  await cells('sales', 0).nth(2).click({ force: true });
  const bills = await phone.opened('html/depot/shop_analysis', () => cells('sales', 0).first().click());
  expect(await bills.evaluate(() => device.page.params)).toMatchObject({
    title: '林静怡销售单数明细',
    userId: '3001',
    orderType: '0',
    day: '0',
    strday: day(),
    benday: day(),
  });
});

test('what was left open over night is copied with the new day', async ({ phone }) => {
  const page = await phone.open('html/depot/salesan_alysis', { user: 'manager', title: '店员销售分析' });
  await expect(page.locator('.loading')).toHaveCount(0);
  await wakeUp(phone, `${day(1)}T09:00:00`);
  await expect(page.locator('.date-types-txt')).toContainText(day(1).replaceAll('-', '/'));
  await page.getByText('复制报表').click();
  await phone.expectToast('已复制到粘贴板');
  const copied = await page.evaluate(() => device.clipboard.read());
  expect(copied).toMatchObject({ text: expect.stringContaining(`日期: ${day(1).replaceAll('-', '/')}`) });
  const asked = phone.requests(`${clerkSales}/tenthousand`).map(({ date }) => date.split(',')[0]);
  // Each date appears twice, once for the list and once for the copy. Without the second load of
  // the copy, the text would still have yesterday's period.
  expect(asked).toEqual([day(), day(), day(1), day(1)]);
});

test('a new order asks only for the list whose head was tapped', async ({ phone }) => {
  const page = await phone.open('html/depot/salesan_alysis', { user: 'manager', title: '店员销售分析' });
  const asked = (name: string) => phone.requests(`${clerkSales}/${name}`);
  // All first requests must be recorded before the tap, or the third one below might not be the
  // sorted one.
  await expect.poll(() => asked('clerksale').length + asked('tenthousand').length).toBe(4);
  await page.locator('.sales').getByText('单数', { exact: true }).click();
  await expect.poll(() => asked('clerksale')).toHaveLength(3);
  expect(asked('clerksale')[2]).toMatchObject({ orderColumn: '2', orderType: '0' });
  await page.getByText('本月').click();
  // Sorting reloads the list but not the copy, from two to three. A new period reloads both, which
  // gives five here and four for the list that wasn't sorted.
  await expect.poll(() => asked('clerksale')).toHaveLength(5);
  expect(asked('tenthousand')).toHaveLength(4);
});
