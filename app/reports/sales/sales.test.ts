import { day, dayText } from '../../../backoffice/server/days';
import { expect, tapAgain, test, typeIn } from '../../../tools/testing';
import { sellOnce } from '../fixture';

const indicators = 'MiraBrelService.indicator_analysis';
const ofClerk = 'MiraBrelService.clerk';
const ofStore = 'keloBrelService.service.sale';

const today = { beg_date: `${day()} 00:00:00`, end_date: `${day()} 23:59:59` };
const now = new Date();
const [first, last] = [0, 1].map((at) => dayText(new Date(now.getFullYear(), now.getMonth() + at, 1 - at)));
const month = { beg_date: `${first} 00:00:00`, end_date: `${last} 23:59:59` };

test('the home panel opens the dashboard on its days, with the same total', async ({ phone }) => {
  sellOnce(phone, 60_000, 75);
  phone.answer('mira-service-mobile/api/mobile/menugroup/app/query/user/menu', () => [
    { storeId: 'C1CC0077', storeType: 0, groupId: '1' },
  ]);
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw', user: 'manager' });
  await expect(home.locator('[part="sales"]')).toContainText('120,000');
  const page = await phone.opened('html/analysis/colligation_sales', () => home.getByText('今日业绩').click());
  await expect(page.locator('.sales .main > .figure')).toHaveText('12万');
  await expect(page.locator('.summary .figure')).toHaveText(['1', '2', '15万', '12万', '0.8', '2', '6万', '12万']);
  await expect(page.locator('.choose-stores')).toBeHidden();
  expect(phone.requests(`${indicators}.QueryIndicatorSaleGeneralService`).at(-1)).toMatchObject({ ...today, depot_ids: '101' });
  expect(phone.requests(`${indicators}.QueryMonthSaleService`)).toMatchObject([{ ...month, depot_ids: '101' }]);
  await phone.opened('html/target_month', () => page.getByText('月指标完成').click());
  expect(await phone.windows()).toContain('targetMonth');
});

test('the dashboard words sales, target and changes, and a missing part is no zero', async ({ phone }) => {
  const general = `${indicators}.QueryIndicatorSaleGeneralService`;
  const rebuys = `${indicators}.QueryVipSaleStatisticalRebuyService`;
  const figures = {
    SALE_SUM: 9999.99,
    plan_sum: 20000,
    finish_rate: 50,
    hb_rate: '1,234.56',
    tb_rate: -0.04,
    vip_sale_rate: 12.5,
  };
  phone.answer(general, () => figures);
  phone.answer(rebuys, () => ({ rebuy_sum: 2500 }));
  phone.refuse(rebuys, '复购查询失败', 1);
  const page = await phone.open('html/analysis/colligation_sales', {
    title: '综合指标分析',
    params: { dateType: '4', begDate: '2026-03-01', endDate: '2026-03-09' },
  });
  const sales = page.locator('.sales');
  await expect(sales.locator('.main > .figure')).toHaveText('9999.99');
  await expect(sales.locator('.changes b')).toHaveText(['1234.6%', '0%']);
  await expect(sales.locator('.changes .trend')).toHaveCount(1);
  await expect(sales.locator('.reached')).toHaveText('9999.99/2万，还差1万');
  await expect(page.locator('.members')).toContainText('复购查询失败');
  await expect(page.locator('.members')).toContainText('新增会员');
  await expect(sales.locator('.shares')).toHaveText('（会销占比:\u00a012.5%，复购贡献:\u00a0-）');
  phone.answer(rebuys, () => ({ rebuy_sum: 2500 }));
  await page.locator('.members').getByText('重试').click();
  await expect(page.locator('.rebuy-rate')).toHaveText(['25%', '25%']);
  // A clerk asks only for what members bought from her. The other figures are those of the whole store.
  expect(phone.requests(rebuys).at(-1)).toEqual({
    beg_date: '2026-03-01 00:00:00',
    end_date: '2026-03-09 23:59:59',
    date_type: '4',
    user_id: '3001',
    clerk_id: '3001',
    depot_ids: '101',
  });

  // When the period changes, the old figures disappear, and a late answer for the former period is not shown.
  const release = phone.hold(
    general,
    ({ text }) => text('beg_date') === today.beg_date,
    () => ({ ...figures, sale_sum: 1, SALE_SUM: 1 }),
  );
  phone.refuse(`${indicators}.QueryVipSaleStatisticalService`, '会员查询失败', 1);
  await page.getByText('今日', { exact: true }).click();
  await expect(sales.locator('.main')).toHaveCount(0);
  await expect(page.locator('.members')).toContainText('会员查询失败');
  await expect(page.locator('.members .figure')).toHaveText(['-', '-', '-', '2500', '-']);
  phone.answer(general, () => ({ sale_sum: 300, plan_sum: 0 }));
  await page.getByText('昨日', { exact: true }).click();
  await expect(sales.locator('.main > .figure')).toHaveText('300');
  release();
  await expect(sales.locator('.target')).toHaveCount(0);

  phone.answer(`${indicators}.QueryMonthSaleService`, () => []);
  await tapAgain(page.getByText('昨日', { exact: true }));
  const count = phone.requests(`${indicators}.QueryMonthSaleService`).length;
  await page.getByText('暂无数据，点击重试').click();
  await expect.poll(() => phone.requests(`${indicators}.QueryMonthSaleService`).length).toBeGreaterThan(count);
  await expect(sales.locator('.main > .figure')).toHaveText('300');
});

test('head office goes from company to store to clerk on the same days, and the rows add up', async ({ phone }) => {
  sellOnce(phone, 60_000, 75);
  const companies = await phone.open('html/analysis/sales_tkw', { user: 'office', title: '完成率分析' });
  const row = (page: typeof companies, name: string) => page.locator('.list .common-list-item').filter({ hasText: name });
  const cells = (page: typeof companies, name: string) => row(page, name).locator('.common-list-item-col');
  await companies.getByText('本月', { exact: true }).click();
  await expect.poll(() => phone.requests(`${indicators}.QueryArchiveAnalysisService`).at(-1)).toMatchObject(month);
  await expect(companies.locator('.choose-stores')).toBeVisible();
  await companies.getByText('今日', { exact: true }).click();
  await expect(cells(companies, '杭州沐禾').nth(2)).toHaveText('120000');
  await expect(cells(companies, '成都沐禾').nth(2)).toHaveText('-');
  await expect(cells(companies, '成都沐禾').nth(4)).toHaveText('-');

  const stores = await phone.opened('html/analysis/sales_tkw', () => row(companies, '杭州沐禾').click());
  await expect(stores.locator('.heading')).toHaveText('杭州沐禾服饰有限公司');
  await expect(cells(stores, '湖滨路店').nth(2)).toHaveText('120000');
  const clerks = await phone.opened('html/analysis/sales_tkw', () => row(stores, '湖滨路店').click());
  await expect(clerks.locator('.ipt')).toHaveAttribute('placeholder', '请输入导购名称/编号');
  await expect(cells(clerks, '林静怡').nth(2)).toHaveText('90000');
  await expect(cells(clerks, '沈佳慧').nth(2)).toHaveText('30000');
  expect(phone.requests(`${indicators}.QueryClerkArchieveAnalysisService`)).toEqual([
    {
      ...today,
      pageIndex: '1',
      pageSize: '15',
      select_type: '1',
      order_column: '2',
      order_type: '1',
      user_id: expect.any(String),
      depot_check_name: '',
      manage_typeId: '',
      dealer_ids: '',
      depot_ids: '101',
      department_id: '101',
      check_name: '',
    },
  ]);

  const clerk = await phone.opened('html/analysis/sales_tkws', () => row(clerks, '林静怡').click());
  await expect(clerk.locator('.ability .figure')).toHaveText(['9万', '0.75', '1.5', '2', '120000元', '60000元', '0.8']);
  await expect(clerk.locator('.profile')).toContainText('杭州湖滨路店');
  await expect(clerk.locator('.service')).toContainText('维护会员数');
  expect(phone.requests(`${ofClerk}.QueryClerkSaleDataService`)).toEqual([
    { ...today, user_id: expect.any(String), clerk_id: '3001', department_id: '101' },
  ]);
});

test('rows are found by name, in the order of the chosen head, page after page', async ({ phone }) => {
  const service = `${indicators}.QueryArchiveAnalysisService`;
  const rows = Array.from({ length: 16 }, (_, at) => ({
    id: at ? String(at) : '',
    name: `公司${at}`,
    plan_sums: 0,
    sale_sums: 123456.789,
    finish_rate: 0,
  }));
  phone.answer(service, (ask) => ask.page(rows));
  const page = await phone.open('html/analysis/sales_tkw', { user: 'office', title: '完成率分析' });
  await expect(page.locator('.list .common-list-item')).toHaveCount(16);
  await expect(page.locator('.list .common-list-item').first().locator('.common-list-item-col')).toHaveText([
    '公司0',
    '-',
    '123456.79',
    '-',
    '-',
  ]);
  const windows = await phone.windows();
  await page.getByText('公司0').click();
  expect(await phone.windows()).toEqual(windows);

  await page.getByText('完成率', { exact: true }).click();
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject({ order_column: '2', order_type: '0' });
  await page.getByText('贡献率').click();
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject({ order_column: '3', order_type: '1' });
  await typeIn(page.locator('.ipt'), ' 沐禾 ');
  const found = expect.objectContaining({ check_name: '沐禾', pageIndex: '1' });
  await expect.poll(() => phone.requests(service)).toContainEqual(found);
  await expect(page.locator('.ipt')).toHaveValue('沐禾');
});

test('tkw: people of a store come to their own clerks, and a colleague has no member figure', async ({ phone }) => {
  const companies = await phone.open('html/analysis/sales', { edition: 'tkw', title: '销售分析' });
  // This page replaces another one but keeps its style sheet, which draws the table in two lines.
  await expect(companies.locator('.list .common-list-item').first()).toHaveCSS('grid-auto-flow', 'row');
  const clerks = await phone.opened('html/analysis/sales_tkw', () => companies.getByText('杭州湖滨路店').click());
  await expect(clerks.locator('.heading')).toHaveText('本店');
  await expect(clerks.getByText('林静怡')).toBeVisible();
  expect(phone.requests(`${ofStore}.QueryDepotSalesAnalysisService`)).toEqual([]);
  const colleague = await phone.opened('html/analysis/sales_tkws', () => clerks.getByText('崔蕾').click());
  await expect(colleague.locator('.profile')).toContainText('崔蕾');
  await expect
    .poll(() => phone.requests(`${ofClerk}.QueryClerkVipDataService`))
    .toMatchObject([{ clerk_id: '3001', depot_ids: '101' }]);
  await expect(colleague.locator('.service-card')).toBeHidden();

  // Without an answer about the clerk her figures stay. If the server doesn't know her, the page closes.
  phone.lose(`${ofClerk}.QueryClerkIntroduceService`, 'request');
  await phone.back();
  const again = await phone.opened('html/analysis/sales_tkws', () => tapAgain(clerks.getByText('崔蕾')));
  await again.getByText('重试').click();
  await expect(again.locator('.profile')).toContainText('崔蕾');
  phone.answer(`${ofClerk}.QueryClerkIntroduceService`, () => []);
  await phone.back();
  await tapAgain(clerks.getByText('崔蕾'));
  await phone.expectToast('获取导购信息失败');
  await expect.poll(async () => (await phone.windows()).some((name) => name.includes('_clerk_'))).toBe(false);
});

test("the store's report holds today's sale, in units and as a text to paste", async ({ phone }) => {
  sellOnce(phone, 60_000, 75);
  const page = await phone.open('html/analysis/sales', { user: 'manager', title: '销售分析' });
  const value = (field: string) => page.locator(`[field="${field}"]`);
  await expect(value('fsums')).toHaveText('12万元');
  await expect(value('th_fsums')).toHaveText('0元');
  await expect(page.locator('.clerks .common-list-item').first()).toContainText(/林静怡.*9万元/s);
  await expect(page.locator('.store-name')).toHaveText('杭州湖滨路店');
  await expect(value('m_all_money')).toContainText('万元');
  await expect(value('last_year')).toContainText('万元');
  await page.getByText('复制').click();
  await phone.expectToast('已复制到粘贴板');
  const copy = () =>
    page.evaluate(async () => {
      const kept = await device.clipboard.read();
      return kept.ok ? kept.text : '';
    });
  const slashed = day().replaceAll('-', '/');
  const copied = await copy();
  expect(copied).toContain(
    `日期: ${slashed}-${slashed}\r\n杭州湖滨路店销售情况\r\n\r\n基础分析\r\n项目 本次销售 去年同期 \r\n销售金额 12万元 `,
  );
  expect(copied).toMatch(/\r\n\r\n店员业绩\r\n店员 本次销售 完成率 本月销售 完成率 \r\n林静怡 9万元 [^\r]* \r\n/);
  expect(copied).toMatch(/\r\n\r\n本月销售情况\r\n销售金额 [^\r]*万元 \r\n/);

  // The report can't be copied while a part of it is loading.
  const release = phone.hold(`${ofStore}.QuerySaleAnalyClerkSaleService`);
  await page.locator('.card-title').first().click();
  await page.getByText('本周', { exact: true }).click();
  await expect(value('fsums')).toHaveText(/元/);
  await page.getByText('复制').click();
  await phone.expectToast('数据还没有加载完成');
  release();
  await expect(page.locator('.clerks .common-list-item')).not.toHaveCount(0);
  await page.locator('.card-title').first().click();

  // A part that could not be loaded is empty, on the screen and in the copy.
  phone.refuse(`${ofStore}.QueryDepotSalesAnalysisService`, '查询超时');
  phone.answer(`${ofStore}.QuerySaleAnalyClerkSaleService`, () => []);
  await page.getByText('本月', { exact: true }).click();
  await expect(page.locator('.of-period')).toContainText('查询超时');
  await expect(page.locator('.clerks')).toHaveText('暂无数据');
  await tapAgain(page.getByText('复制'));
  await phone.expectToast('已复制到粘贴板');
  expect(await copy()).toContain('\r\n销售金额   \r\n');
  expect(await copy()).toContain('完成率 \r\n暂无数据 \r\n\r\n本月销售情况');
  const asked = phone.requests(`${ofStore}.QueryDepotSalesAnalysisService`);
  expect([asked[0], asked.at(-1)]).toEqual(
    [
      [day(), day()],
      [first, last],
    ].map(([beg_date, end_date]) => ({ depot_id: '101', date: day(), beg_date, end_date, date_type: '4' })),
  );
});

test('nolva: amounts turn to ten thousands above 10000, and old and new members stand apart', async ({ phone }) => {
  phone.answer(`${ofStore}.QueryDepotSalesAnalysisService`, () => ({
    FSUMS: 10000,
    xprice: 10000.01,
    avg_price: -20000,
    kdj: '',
    tb_fsums: 10000,
    tb_state_describe: '增长',
    tb_rate: '5%',
    old_vip_fsums: 88,
  }));
  const page = await phone.open('html/analysis/sales', { edition: 'nolva', user: 'manager', title: '销售分析' });
  const shown = {
    fsums: '10000元',
    xprice: '1万元',
    avg_price: '-20000元',
    kdj: '',
    old_vip_fsums: '88元',
    tb_state_describe: '同比1万元,增长5%',
    hb_state_describe: '',
  };
  for (const [field, text] of Object.entries(shown)) await expect(page.locator(`[field="${field}"]`), field).toHaveText(text);
  await expect(page.locator('.of-period')).toContainText(/本期销售.*件单价.*新V消费占比/s);
  await expect(page.locator('.report-heads')).toContainText('本期销售');
});
