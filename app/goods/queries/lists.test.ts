/*
 * Drives pages that list goods on a simulated phone and checks mainly what they ask of the server.
 * A test opens a page, taps or types as a user would, and looks among the recorded requests for
 * one with the given fields, whose values are text even for numbers and arrays. Where a case needs
 * particular data, phone.answer replaces the reply of one service and phone.refuse makes it fail.
 * Requests pile up per phone over all windows of a test, so checks that count them depend on the
 * steps before.
 */
import { day } from '../../../backoffice/server/days';
import { choose, expect, test, typeIn } from '../../../tools/testing';
import { chip, chooseInHeader, expectSent, headerButton, stocked } from './fixture';

const arrivals = 'keloBrelService.service.clothing.NewClothingDecaliQueryService';
const featured = 'MiraBrelService.clothing.QueryClothingMainStyleAnalysisService';
const digest = 'com.kelo.service.digest';
/**
 * Days from today back to Monday, zero or negative. getDay() counts from Sunday as 0, so Wednesday
 * gives -((3 + 6) % 7) = -2 and Sunday gives -6, which keeps Sunday at the end of its week.
 */
const monday = -((new Date().getDay() + 6) % 7);

test('the ranking is asked by period, area, order and text', async ({ phone }) => {
  const service = 'com.kelo.app.service.depotsale.QuerySaleService';
  phone.setParameter('6008', '1.2');
  const page = await phone.open('html/style/style_sales_rank', { title: '销售排行' });
  await expectSent(phone, service, { type: '1', order: '1', date1: day(), date2: day(), search_key: '' });
  // The blanks and the lower case are deliberate: the request further down must carry the text
  // trimmed and in capitals.
  await typeIn(page.locator('.ipt'), ' wtx ');
  await page.locator('.vektab', { hasText: '全国' }).click();
  await page.locator('.order-item').click();
  await page.getByText('本周').click();
  // The week is sent through to its Sunday, even when that lies ahead: on a Wednesday the offsets
  // are -2 and 4.
  await expectSent(phone, service, { type: '3', order: '0', date1: day(monday), date2: day(monday + 6), search_key: 'WTX' });

  await page.getByText('自定义').click();
  const picker = await phone.opened('html/UI/datechoose_pop', () => page.locator('.end').click());
  // Reads, inside the picker's own window, the parameters the ranking handed over. The range
  // starts at the Monday chosen before, and the earliest day offered lies two calendar years back,
  // so in 2024 it must begin with 2022.
  expect(await picker.evaluate(() => device.page.params)).toMatchObject({
    range_start: day(monday),
    range_end_selected: '1',
    begdate: expect.stringMatching(`^${Number(day().slice(0, 4)) - 2}-`),
    enddate: day(),
  });
  await picker.getByText('确定').click();
  // Confirming without a choice keeps Monday but ends the range today, not on the Sunday that 本周
  // had sent.
  await expectSent(phone, service, { date1: day(monday), date2: day() });
});

test('edition vuq ranks its organisation by a service of its own, and a text for a place wins no medal', async ({ phone }) => {
  const service = 'mira-service-mobile/api/mobile/goods/power/sale';
  // Places count from 0, so the number 1 is the second place and gets its medal. The text '0' is
  // not taken for the number 0, and 3 lies past the medals, so the first and last rows keep the
  // bare class.
  phone.answer(service, () => [{ RID: '0' }, { RID: 1 }, { RID: 3 }]);
  const page = await phone.open('html/style/style_sales_rank', { edition: 'vuq' });
  await expect(page.locator('.vektab')).toHaveText(['本店', '杭州', '华东区']);
  await page.getByText('华东区').click();
  await expectSent(phone, service, { type: '3', pageIndex: '1', pageSize: '15', begDate: day() });
  await expect(page.locator('.rank')).toHaveClass([/^rank ?$/, 'rank second', /^rank ?$/]);
});

test('new arrivals are searched, sorted and narrowed to brand groups', async ({ phone }) => {
  const page = await phone.open('html/style/style_new', { title: '新品', params: { key: ' wtx ' } });
  await expectSent(phone, arrivals, { queryName: 'WTX', order_col: '0', order_type: '1', brand_id: '' });
  await page.locator('.order-item', { hasText: '吊牌价' }).click();
  await expectSent(phone, arrivals, { order_col: '2', order_type: '1' });
  await expect(page.locator('.list .row').first()).toBeVisible();
  // One tap on an order may ask for the first page just once. The count is a snapshot that does
  // not wait, hence the visible row before it; requests for later pages are left out.
  expect(phone.requests(arrivals).filter(({ order_col, pageindex }) => order_col === '2' && pageindex === '1')).toHaveLength(1);
  expect(await page.evaluate(() => core.VekApi.storage('index_newStyle_order'))).toBe('{"order_by":"2","order_type":"1"}');
  // Both rounds run on the same open page, so the second also proves that 全部 undoes the two groups
  // chosen in the first.
  for (const [names, brand_id] of [
    [['女装', '男装'], 'M,W'],
    [['全部'], ''],
  ] as const) {
    await page.getByText('筛选').click();
    for (const name of names) await page.getByText(name, { exact: true }).click();
    await page.getByText('确定').click();
    await expectSent(phone, arrivals, { brand_id });
  }

  const { sku } = stocked(phone);
  // The code has to be in front of the camera before the scan is tapped. The page then puts the
  // style's id in the box, not the bar code itself.
  await phone.showCode(sku.barcode);
  await page.getByLabel('扫码').click();
  await expect(page.locator('.ipt')).toHaveValue(sku.styleId);
  await page.getByText(sku.styleColorId).click();
  const stores = await phone.opened('html/style/sku_area_stock', () =>
    page.locator(`[clothing_id="${sku.id}"] .own-stock`).click(),
  );
  await expect(stores.locator('.sku-info')).toContainText(sku.styleColorId);
  await expect(stores.locator('.list')).toContainText('杭州湖滨路店');
});

test('a scan shows one recommendation, until the list is pulled down; a row is shared', async ({ phone }) => {
  const { sku } = stocked(phone);
  const page = await phone.open('html/msg/new_tj', { title: '新品推荐', params: { filter_condition: 'x1' } });
  await expectSent(phone, arrivals, { query_type: '1' });
  await phone.showCode(sku.barcode);
  await page.getByLabel('扫码').click();
  // An array with one pattern also demands that there is exactly one item.
  await expect(page.locator('.style-list-item')).toHaveText([new RegExp(sku.styleColorId)]);
  await phone.pull();
  // A second row exists only if pulling down brought back the whole list, so this tap waits for
  // that and checks it too.
  await page.locator('.style-list-item > .row').nth(1).click();
  await phone.opened('html/UI/share_type', () => page.getByText('分享').click());
});

test('featured styles: a week runs to its end, only a store is asked, and only edition tkw has a detail', async ({ phone }) => {
  const page = await phone.open('html/shop/shop_analysis_list', { title: '商品主推分析' });
  await expectSent(phone, featured, { beg_date: `${day()} 00:00:00`, clerk_id: '3001', depot_ids: '101', type: '2' });
  await chooseInHeader(phone, page, '本周');
  await expectSent(phone, featured, { beg_date: `${day(monday)} 00:00:00`, end_date: `${day(monday + 6)} 23:59:59` });
  // The page was opened without an edition, and there a row must not be marked as something to
  // tap.
  await expect(page.locator('.row').first()).not.toHaveAttribute('tap');

  const office = await phone.open('html/shop/shop_analysis_list', { title: '商品主推分析', user: 'office' });
  await office.getByText('店铺的账号可以查看').waitFor();
  await phone.expectToast('请选择店铺');
  // Both requests are those of the store's page above. The notice and the toast are awaited first,
  // since a request that never comes cannot be waited for.
  expect(phone.requests(featured)).toHaveLength(2);
});

test('period and filter of the sell-through go down to the sub-category, and an order leaves the summary', async ({ phone }) => {
  const page = await phone.open('html/rates/rate_stock_sale', { title: '库存消化率', edition: 'dral' });
  await expectSent(phone, `${digest}.QueryStockService`, { date_type: '1', depotIdArray: '["101"]', data_type: '1', sex: '' });
  await page.locator('.order-item', { hasText: '消化率' }).click();
  await expectSent(phone, `${digest}.QueryStockDigestService`, { order_by: '2', order_type: '1' });
  // Still the single request from opening the page: a new order asks the list service again but
  // not the summary. It also shows that a preset period goes out without dates of its own.
  expect(phone.requests(`${digest}.QueryStockService`)).toEqual([expect.not.objectContaining({ beg_date: expect.anything() })]);

  const picker = await phone.opened('html/UI/datechoose_pop', () => chooseInHeader(phone, page, '开始时间'));
  await picker.getByText('确定').click();
  const period = { beg_date: day(), end_date: day() };
  await expectSent(phone, `${digest}.QueryStockService`, { date_type: '4', ...period });
  // Turns a day such as 2024-05-07 into 05/07, the short form the header uses for a period of
  // one's own.
  const today = day().slice(5).replace('-', '/');
  await expect(await headerButton(phone, page)).toHaveText(`${today} - ${today}`);
  const panel = await phone.opened('html/style/inventory_rage', () => page.getByText('筛选').click());
  await chip(panel, '性别', '女').click();
  await chip(panel, '小类', '衬衫').click();
  await panel.getByText('确定').click();
  await expect(page.locator('.list .row-title')).toHaveText(['衬衫']);

  // The window opened from a row must take over the dates and the filter. What the list sent as
  // date_type is called type here, with the same value '4'.
  const subclass = await phone.opened('html/rates/rate_class_sale', () => page.locator('.list .row').click());
  const sent = { type: '4', ...period, sex: '2', style_subclass_code: 'CS', cityCodeArray: '[]', filter_type: '4' };
  await expectSent(phone, `${digest}.QueryCategoryDigestibilityBottomService`, sent);
  await chooseInHeader(phone, subclass, '本月');
  await expectSent(phone, `${digest}.QueryCategoryDigestibilityService`, { type: '3', sex: '2' });
  // Back on a preset period, the dates taken over from the list must be gone, while the filter on
  // sex stays. The last request is the right one to look at because the line above has waited for
  // it.
  expect(phone.requests(`${digest}.QueryCategoryDigestibilityService`).at(-1)).not.toHaveProperty('beg_date');
  await expect(await headerButton(phone, subclass)).toHaveText('本月');
});

test('a sub-category tells having no goods from a failure, and a tap on either asks again', async ({ phone }) => {
  const rows = `${digest}.QueryCategoryDigestibilityBottomService`;
  // The figures cover the edges of the format: 12345 becomes 1.23万, 99 stays as it is, and
  // 9999.996 must read 1万, not 10000, so rounding counts before the unit is chosen. The reply has
  // no rate, which shows as a dash.
  phone.answer(`${digest}.QueryCategoryDigestibilityService`, () => ({ STOCK_NUM: 12345, ALL_SNUMS: 99, XSUMS: 9999.996 }));
  phone.answer(rows, () => []);
  const subclass = [{ style_subclass_code: 'TX', style_subclass: 'T恤' }];
  const page = await phone.open('html/rates/rate_class_sale', { params: { brand_id: '1', style_subclass: '衬衫', subclass } });
  await expect(page.locator('.summary .figure')).toHaveText(['-%', '1万元', '99件', '1.23万件']);
  await expect(page.locator('.list')).toHaveText('暂无数据，点击重试');
  const mend = phone.refuse(rows);
  await page.locator('.nodata').click();
  await expect(page.locator('.list')).toContainText('获取数据失败，点击重试');
  mend();
  await page.getByRole('button', { name: '重试' }).click();
  await expect(page.locator('.list .row').first()).toBeVisible();
  // Three first pages: the one on opening, the tap on the empty list, which failed, and the retry.
  // Later pages that the list loads by itself are not counted.
  expect(phone.requests(rows).filter(({ pageIndex }) => pageIndex === '1')).toHaveLength(3);

  await page.locator('.class-name').click();
  await choose(phone, 'T恤');
  await expectSent(phone, rows, { style_subclass_code: 'TX' });
  await expect(page.locator('.class-name')).toHaveText('T恤');
});
