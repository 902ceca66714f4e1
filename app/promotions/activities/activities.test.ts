/*
 * Drives the promotion pages on a test phone: from the list to the goods of one promotion, then
 * the case of the whole store, and last the settings for members and days. Each test acts on a
 * page and checks both what it shows and the requests recorded for a service. Pages opened
 * directly get from `ofItem` the params that the list page would otherwise pass on.
 */
import { expect, test, typeIn } from '../../../tools/testing';

const goodsService = 'keloBrelService.salespromotionservice.QuerySalesPromotionProductsService';
const ofItem = (item_id: string, promotions_id: string) => ({ item_id, promotions_id, mode_type: '0' });

test('a clerk looks up a promotion and its goods', async ({ phone }) => {
  const list = await phone.open('html/promotion/list', { title: '查促销' });
  const box = list.getByPlaceholder('促销名称');
  await typeIn(box, '新会员');
  // This promotion has no end, so only its begin is shown.
  await expect(list.locator('.row')).toHaveText(/\d{4}\/\d\d\/\d\d 起\s*$/);
  await typeIn(box, '套装');
  const page = await phone.opened('html/promotion/detail', () => list.getByText('组合优惠').click());
  await expect(page.getByText('主款与辅款各一件起，按套计算')).toBeVisible();
  await expect(page.locator('.vektab')).toHaveText(['指定主款', '指定辅款']);
  await expect(page.locator('.style-list-item').first()).toBeVisible();
  // Typed in small letters on purpose: the search turns the text into capitals, so the request has
  // to carry "MDY".
  await typeIn(page.getByPlaceholder('输入款号或名称'), 'mdy');
  await expect
    .poll(() => phone.requests(goodsService).at(-1))
    .toMatchObject({ search_query: 'MDY', query_type: '1', order_col: '1' });
  // Another tab starts again from the text with which the page was opened. Here there was none, so
  // "MDY" must be gone from the next request.
  await page.getByText('指定辅款').click();
  await expect
    .poll(() => phone.requests(goodsService).at(-1))
    .toMatchObject({ search_query: '', query_type: '2', order_type: '1' });
  const row = page.locator('.style-list-item').first();
  await row.locator('.row').first().click();
  await expect(row.getByText('查看详情')).toBeVisible();
  await expect(row.getByText('合计')).toBeVisible();
});

test('the whole store is never taken for no goods', async ({ phone }) => {
  const params = ofItem('74205', '7304');
  const failing = phone.refuse('keloBrelService.salespromotionservice.QueryModeInfoService', '活动信息读取失败');
  const page = await phone.open('html/promotion/detail', { title: '新会员赠礼', params });
  await expect(page.getByText('活动信息读取失败')).toBeVisible();
  // An empty list would read as "all goods". While the mode is unknown, neither the tabs nor the
  // list may be built.
  await expect(page.getByText('全场')).toBeHidden();
  // Ends the refusal, so that the retry gets a real answer.
  failing();
  await page.getByText('重试').click();
  await expect(page.getByText('全场')).toBeVisible();
  await expect(page.getByText('指定VIP')).toBeHidden();
  // The flag is read for the open tab: the main goods are the whole store, but the gifts were
  // chosen singly and must be listed.
  await page.getByText('指定赠品').click();
  await expect(page.locator('.style-list-item').first()).toContainText('赠品');
});

test('the settings tell who may use an offer, and when', async ({ phone }) => {
  const params = ofItem('74208', '7307');
  const members = await phone.open('html/promotion/zd_vip', { title: '指定VIP', params });
  await expect(members.locator('.zc')).toHaveClass(/checked/);
  // Pages have 20 rows, so reaching the row with index 19 must load the next page, which brings
  // index 20.
  await members.locator('.list .row').nth(19).scrollIntoViewIfNeeded();
  await expect(members.locator('.list .row').nth(20)).toBeAttached();
  const all = await phone.open('html/promotion/zd_vip', { title: '指定VIP', params: ofItem('74201', '7301') });
  await expect(all.locator('.ty')).toHaveClass(/checked/);
  await expect(all.locator('.zsz')).toHaveClass(/checked/);

  const days = await phone.open('html/promotion/zd_date', { title: '指定执行日期', params });
  await expect(days.getByText('12:00 ~ 20:00')).toBeVisible();
  const marked = days.locator('.day:has(.day-note)');
  await expect(marked.first()).toBeVisible();
  // This promotion runs at weekends, and `getDay()` gives 0 for Sunday and 6 for Saturday. The
  // added noon makes the text local time; a bare date would be read as UTC and could fall on the
  // day before.
  for (const day of await marked.evaluateAll((cells) => cells.map((cell) => cell.getAttribute('val')!)))
    expect([0, 6]).toContain(new Date(`${day}T12:00`).getDay());
  await days.getByLabel('上个月').click();
  // One request for the month shown first, and one for the month before it.
  await expect.poll(() => phone.requests('B8ZY').length).toBe(2);
  // Any status above 0 is a success.
  phone.answer('B8Z2', () => Response.json({ status: 2, obj: { SET_RUNTIME: 0, SET_RUNDATE: 0 } }));
  const daily = await phone.open('html/promotion/zd_date', { title: '指定执行日期', params: ofItem('74203', '7302') });
  await expect(daily.locator('.afan')).toHaveClass(/checked/);
  // Still 2: a promotion that runs every day must not ask for its days.
  expect(phone.requests('B8ZY')).toHaveLength(2);
});
