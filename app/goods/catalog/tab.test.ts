/*
 * Checks the goods tab and the ways that lead on from it: the detail, the picker and the bill, the
 * filter, and the stock by area. The tests work the pages on a simulated phone and compare them
 * with the requests sent and the back office's data. Several wait with `expect.poll`, because
 * requests and records may follow a tap with some delay. The last ones cover the head office's
 * view and the differences between editions.
 */
import { day } from '../../../backoffice/server/days';
import { expect, test } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';
import { answered, demoGoods, procedures, search } from './fixture';

const listing = 'keloBrelService.clothing.PageQueryClothingListService';
const figures = 'keloBrelService.clothing.QueryClothingStockNumsService';
const following = `${procedures}Mobile_Input_ClothingConcern`;

test('a clerk follows a colour, and from its detail puts a size of another colour on the bill', async ({ phone }) => {
  const { style, carried, other, sku, sizeName } = demoGoods(phone);
  const tab = await phone.open('html/index_style', { title: '商品' });
  // A locator looks its element up at each use, so this one still holds after the list has been
  // drawn again.
  const row = tab.locator(`[stycolver_id="${other.id}"]`);
  // Blanks and small letters are typed on purpose: the box must end up with the id trimmed and in
  // capitals.
  await search(tab, ` ${style.id.toLowerCase()} `);
  await expect(tab.locator('.ipt')).toHaveValue(style.id);
  await expect(tab.locator('.style-list-item')).toHaveCount(3);
  await row.locator('.row').click();
  await row.getByText('关注', { exact: true }).click();
  await phone.expectToast('关注成功');
  // `toEqual` on the whole list also proves that the tap sent a single request.
  expect(phone.requests(following)).toEqual([{ style_id: style.id, user_id: '3001', color_id: other.colorId, data_state: '0' }]);

  await search(tab, other.id);
  await expect(tab.locator('.style-list-item')).toHaveCount(1);
  await expect(row.getByLabel('已关注')).toBeVisible();
  await row.locator('.row').click();
  await expect(row.getByText('取消关注')).toBeVisible();
  await row.getByText('查看详情').click();

  const detail = await phone.page('html/style/style');
  // Used twice, to show that the picker starts with the colour that the detail shows at that
  // moment.
  const openPicker = () => phone.opened('html/UI/choose_clothing_pop', () => detail.getByText('加入收银').click({ delay: 300 }));
  let picker = await openPicker();
  await expect(picker.locator('#color .checked')).toHaveText(other.name);
  await picker.getByLabel('关闭').click();
  // The first picker must be gone before the second is opened, so that the two can't be confused.
  await expect.poll(() => picker.isDetached()).toBe(true);
  await detail.getByText('其他颜色').click();
  await detail.locator('.color', { hasText: carried.name }).click();
  // Waits for the head to show the new colour, since the picker is to start with that one.
  await expect(detail.locator('.head-goods')).toContainText(carried.id);
  picker = await openPicker();
  await expect(picker.locator('#color .checked')).toHaveText(carried.name);
  await picker.locator('#size').getByText(sizeName, { exact: true }).click();
  await picker.getByText('确定').click();
  // Reads the bills anew at each call, so that the poll below sees a line as soon as it is saved.
  const open = () => phone.backoffice.db.bills.filter(({ state, storeId }) => state === 'open' && storeId === '101');
  await expect.poll(() => open().flatMap(({ lines }) => lines.map(({ skuId }) => skuId))).toContain(sku.id);
  const cart = await phone.open('html/shop/shop_cart_frame', { title: '收银', params: { footer_name: 'shop_cart_footer' } });
  // The list of one pattern demands exactly one line. `[^]*` lets anything stand between the
  // names, line breaks included.
  await expect(cart.locator('.line')).toHaveText([new RegExp(`${style.name}[^]*${carried.name}`)]);
});

test('list and figures are asked for the same goods, and each sort head keeps its direction', async ({ phone }) => {
  const tab = await phone.open('html/index_style', { title: '商品', params: { key: 'wbq' } });
  // Later pages belong to the same search, so counting first pages counts the searches.
  const firstPages = () => phone.requests(listing).filter(({ pageindex }) => pageindex === '1');
  const last = () => firstPages().at(-1);
  await expect(tab.locator('.row').first()).toBeVisible();
  expect(last()).toMatchObject({
    styname: 'WBQ',
    pagesize: '10',
    order_by: '0',
    order_type: '1',
    begDate: '',
    styleClassSub: '',
  });
  // Guards the number of fields, so that one added or dropped by mistake is noticed.
  expect(Object.keys(last()!)).toHaveLength(21);

  // Each row is a tap and the order it must ask for. The second tap on 吊牌价 turns its direction
  // from 1 to 0. After a tap on 年份, the next one on 吊牌价 takes up its 0 again instead of turning
  // it.
  for (const [name, order_by, order_type] of [
    ['吊牌价', '1', '1'],
    ['吊牌价', '1', '0'],
    ['年份', '2', '1'],
    ['吊牌价', '1', '0'],
  ]) {
    await tab.locator('.order-item', { hasText: name }).click();
    await expect.poll(last).toMatchObject({ order_by, order_type });
  }
  // One search on opening and one for each of the four taps.
  expect(firstPages()).toHaveLength(5);
  // The last order is also kept in the phone's store.
  expect(await phone.top.evaluate(() => window.phone!.store.get('index_style_order'))).toBe('{"order_by":"1","order_type":"0"}');

  await tab.getByText('筛选').click();
  const filter = await phone.page('html/style/search_filter');
  await filter.getByText('我关注的').click();
  await filter.getByText('确定').click();
  await expect(tab.locator('.list')).toHaveText('暂无数据');
  await expect(tab.locator('[name="STOCK_NUM"]')).toHaveText('0');
  // The figures must be asked for with the same text and filter as the list, or they would count
  // other goods.
  expect(phone.requests(figures).at(-1)).toMatchObject({ styname: 'WBQ', user_concern: '1' });

  await expect.poll(() => filter.isDetached()).toBe(true);
  // The text is just filled in, not searched for. Pulling the page down must read the box and keep
  // the filter.
  await tab.locator('.ipt').fill('m');
  await phone.pull();
  await expect.poll(last).toMatchObject({ styname: 'M', user_concern: '1' });
});

test('a late answer is not drawn over a newer one, and failures are told', async ({ phone }) => {
  const { style, carried } = demoGoods(phone);
  // Holds the two requests sent on opening, which have no search text. Those of the search below
  // pass and are answered first.
  const releases = [listing, figures].map((service) => phone.hold(service, ({ text }) => !text('styname')));
  const tab = await phone.open('html/index_style', { title: '商品' });
  await search(tab, carried.id);
  await expect(tab.locator('.style-list-item')).toHaveCount(1);
  // The figure that belongs to the search, to be compared with after the late answers and after
  // the failures.
  const stock = await tab.locator('[name="STOCK_NUM"]').innerText();
  for (const release of releases) release();
  await answered(tab);
  await expect(tab.locator('.style-list-item')).toHaveCount(1);

  phone.refuse(following, '');
  await tab.locator('.row').click();
  await tab.getByText('关注', { exact: true }).click();
  await phone.expectToast('关注失败');
  // The mark mustn't change before the server has agreed.
  await expect(tab.locator('.style-list-item')).toHaveAttribute('follow', '0');
  await expect(tab.locator('[name="STOCK_NUM"]')).toHaveText(stock);
  // Here the answer gets lost, so the page can't know whether the goods are followed. It has to
  // say so, and still offer 关注.
  phone.lose(following, 'answer');
  await tapAgain(tab.getByText('关注', { exact: true }));
  await phone.expectToast('没有收到答复，可能已经成功');
  await answered(tab);
  await expect(tab.getByText('关注', { exact: true })).toBeVisible();

  const mend = phone.refuse(figures, '');
  await search(tab, style.id);
  await expect(tab.locator('.stock-figures')).toContainText('获取商品库存数失败');
  mend();
  // The retry stands where the figures failed, and must bring back the same stock as before.
  await tab.getByText('重试').click();
  await expect(tab.locator('[name="STOCK_NUM"]')).toHaveText(stock);
});

test("a scan finds the style, and a size's figure leads to its stock in the area", async ({ phone }) => {
  const { style, carried, sku, sizeName } = demoGoods(phone);
  const tab = await phone.open('html/index_style', { title: '商品' });
  // Hands over a SKU's id, while the box must then show the id of its style.
  await tab.evaluate((code) => (window as any).core.registry.getScanner(code, 0), sku.id);
  await expect(tab.locator('.ipt')).toHaveValue(style.id);
  const row = tab.locator(`[stycolver_id="${carried.id}"]`);
  await row.locator('.row').click();
  await row.locator(`[clothing_id="${sku.id}"] [tap="onAreaStock"]`).click();
  const area = await phone.page('html/style/sku_area_stock');
  // The next page gets the names along with the ids.
  expect(await area.evaluate(() => device.page.params)).toMatchObject({
    depot_id: '101',
    clothing_id: sku.id,
    stycolver_id: carried.id,
    style_name: style.name,
    color_name: carried.name,
    size_name: sizeName,
  });
});

test('head office sees what all stores have of a size, and where, but has no bill to add it to', async ({ phone }) => {
  const { carried, sku } = demoGoods(phone);
  const { stock, stores } = phone.backoffice.db;
  // Only places of the kind `store` count for the expected sum.
  const ids = stores.flatMap(({ id, kind }) => (kind === 'store' ? id : []));
  // If two stores have 2 and 3 free of this SKU and a place of another kind has 4, the result is
  // 5.
  const free = stock.reduce((sum, one) => sum + (one.skuId === sku.id && ids.includes(one.storeId) ? one.free : 0), 0);
  const tab = await phone.open('html/index_style', { user: 'office', title: '商品', params: { key: carried.id } });
  await tab.locator('.style-list-item .row').click();
  const size = tab.locator(`.stock-item[clothing_id="${sku.id}"]`);
  await expect(size.locator('.own-stock')).toHaveText(String(free));
  await expect(tab.locator('.stock-add')).toHaveCount(0);
  const places = await phone.opened('html/style/clothing_area_stock', () => size.locator('.city_kq_stock').click());
  await expect(places.locator('.total .kp-stock').first()).toHaveText(String(free));
  // Nothing has been complained about so far, so the toast below can only come from the attempt to
  // bill.
  expect(await phone.toasts()).toEqual([]);
  await phone.back();
  const detail = await phone.opened('html/style/style', () => tab.getByText('查看详情').click());
  await detail.getByText('加入收银').click();
  await phone.expectToast('只有店铺的账号可以收银');
});

test('editions: tarvon starts with the best sellers, vuq counts the years that its setting allows', async ({ phone }) => {
  await phone.open('html/index_style', { title: '商品', edition: 'tarvon' });
  // Looks at the very first request: the order must be right from the start, not corrected by a
  // second search.
  await expect.poll(() => phone.requests(listing)[0]).toMatchObject({ order_by: '3', order_type: '1' });

  // A setting of 1.2 must count as 2 years, in the text as well as in the period asked for.
  phone.backoffice.db.parameters.find(({ code }) => code === '6008')!.value = '1.2';
  const tab = await phone.open('html/index_style', { title: '商品', edition: 'vuq' });
  await expect(tab.getByText('商品销售数量只统计近2年数据')).toBeVisible();
  await tab.locator('.row').first().click();
  // Checks just the year of the first day, which is the current year less 2. The last day is
  // today.
  const period = { begDate: expect.stringMatching(`^${new Date().getFullYear() - 2}`), endDate: day() };
  await expect.poll(() => phone.requests('mira-service-mobile/api/mobile/goods/power/stock')).toMatchObject([period]);
  expect(phone.requests(listing).at(-1)).toMatchObject(period);
  // The setting changes while the page is open, and the next search must take it up.
  phone.setParameter('6008', '3');
  await tab.getByText('销量', { exact: true }).click();
  await expect(tab.getByText('商品销售数量只统计近3年数据')).toBeVisible();
});
