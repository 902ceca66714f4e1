/*
 * Follows a search from the criteria page, through suggestions, scanned or typed codes and the two
 * result pages, down to the stock per store and warehouse. Most tests open one window, let an
 * action open the next and compare the request or the figure there with the records of the
 * simulated back office. Some tests hold or refuse a service to fix the order in which answers
 * arrive, which is why the sequence of hold, action and release matters in them.
 */
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { stockOf } from '../../../backoffice/goods/shelves';
import { day } from '../../../backoffice/server/days';
import { byId } from '../../../backoffice/server/lookup';
import { expect, test, typeIn } from '../../../tools/testing';
import { answered } from '../catalog/fixture';
import { chip, chooseInHeader, expectSent, stocked } from './fixture';

const prices = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StyleColorPrice';
const stocks = 'com.kelo.app.service.stock.QueryDepotStocksService';
const typeAhead = 'mira-service-mobile/api/mobile/goodsearch/query';
const priceSearch = { title: '查价格', params: { type: 'ch_price' } };

test('brand and criteria go to the price list, which counts its pages from 0', async ({ phone }) => {
  const page = await phone.open('html/style/style_search', priceSearch);
  // Chosen before the brand changes, and sent as an empty sex below: criteria do not outlive a
  // change of brand.
  await chip(page, '性别', '女').click();
  await chooseInHeader(phone, page, '北巷', 'modal_menu_middle');
  // Waits for the criteria to be back after the change of brand, so that the taps that follow land
  // on the new ones.
  await expect(chip(page, '性别', '男')).toBeVisible();
  await chip(page, '种类', '梭织').click();
  await chip(page, '尺码', 'S').click();
  await chip(page, '尺码', 'XS').click();
  // A second tap takes the choice back, so style_kind_code goes out empty, while the two sizes are
  // joined with a comma.
  await chip(page, '种类', '梭织').click();
  const results = await phone.opened('html/style/style_search_price', () => page.getByRole('button', { name: '查价格' }).click());
  await expect(results.locator('.style-list-item').first()).toBeVisible();
  expect(phone.requests(prices)[0]).toMatchObject({
    pageindex: '0',
    order_by: '2',
    depot_code: '101',
    filter_str: '',
    brand_id: '4',
    size_id: '01,02',
    sex: '',
    style_kind_code: '',
  });
  // Bringing the last row into view makes the list load its next page, which is '1' because this
  // service starts at '0'.
  await results.locator('.style-list-item').last().scrollIntoViewIfNeeded();
  await expect.poll(() => phone.requests(prices)[1]).toMatchObject({ pageindex: '1' });
  await results.locator('.order-item').click();
  // A new order must start over at the first page instead of going on from the page reached by
  // scrolling.
  await expect.poll(() => phone.requests(prices).find(({ order_by }) => order_by === '1')).toMatchObject({ pageindex: '0' });
});

test('suggestions are those of the text in the box, or none', async ({ phone }) => {
  const page = await phone.open('html/style/style_search', priceSearch);
  const [box, lines] = [page.locator('.ipt'), page.locator('.suggestions .row:visible')];
  await expect(page.getByText('年份')).toBeVisible();
  await box.fill('T恤');
  await expect(lines.first()).toHaveText(/^..T恤$/);
  await expectSent(phone, typeAhead, { brandId: '1', keyword: 'T恤', type: 'name', number: '100' });
  await box.fill('没有这款');
  await expect(lines).toHaveCount(0);

  await box.fill('WTX');
  await expect(lines.first().locator('b')).toHaveText('WTX');
  // Read before the tap, because choosing a suggestion empties the list.
  const id = await lines.first().innerText();
  const results = await phone.opened('html/style/style_search_price', () => lines.first().click());
  await expect(results.locator('.list')).toContainText(id);
  await expect(lines).toHaveCount(0);
  // One request for each of the three texts filled in. fill sets a text in one go, so there are
  // none for single letters, and choosing a suggestion must not ask again.
  expect(phone.requests(typeAhead)).toHaveLength(3);
});

test('suggestions that come after the box was cleared are not shown', async ({ phone }) => {
  // Keeps the answer back until release is called. The request has to be out before the box is
  // cleared, and the answer may come only afterwards; otherwise the late arrival is not tested.
  const release = phone.hold(typeAhead);
  const page = await phone.open('html/style/style_search', priceSearch);
  await expect(page.getByText('年份')).toBeVisible();
  await page.locator('.ipt').fill('WTX');
  await expectSent(phone, typeAhead, { keyword: 'WTX' });
  await page.getByLabel('清空').click();
  release();
  // toBeHidden passes at once on a list that has not appeared yet, so the page must first have had
  // its answer.
  await answered(page);
  await expect(page.locator('.suggestions')).toBeHidden();
});

test('goods of another brand are not taken for sold out', async ({ phone }) => {
  // A style of a brand other than the one the page searches. The result has to name the searched
  // brand and suggest another, rather than say that the goods are gone.
  const { id } = phone.backoffice.db.styles.find(({ brandId }) => brandId === '3')!;
  const page = await phone.open('html/style/style_search', { title: '查库存', params: { type: 'ch_stock' } });
  await expect(page.getByText('年份')).toBeVisible();
  await page.locator('.ipt').fill(id);
  const results = await phone.opened('html/style/style_search_stock', () => page.locator('.ipt').press('Enter'));
  await expect(results.locator('.list')).toHaveText(`沐禾没有找到“${id}”，可换个品牌再查`);
});

test('the cart of a found SKU puts it on the open bill', async ({ phone }) => {
  const { sku } = stocked(phone);
  const { db } = phone.backoffice;
  const page = await phone.open('html/style/style_search_stock', { params: { search_type: '1', search_key: sku.id } });
  await expect(page.locator('.stocks')).toContainText('合计');
  await page.locator('.row').getByLabel('加入收银').click();
  // Polled because the bill changes in the back office some time after the tap. Comparing the
  // whole array means there is one line, with one piece.
  await expect.poll(() => currentBill(db, '101', 0).lines).toMatchObject([{ skuId: sku.id, quantity: 1 }]);
  // The cart lies within the row, and a tap on it must not fold the row's stock away.
  await expect(page.locator('.stocks')).toBeVisible();
});

test('the warehouse figure of a store in the west is that of the page behind it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ storeId, hasLeft }) => !hasLeft && byId(db.stores, storeId)?.regionCode === 'W')!;
  // Takes a SKU of which 192 and 191 hold different numbers. If both held 5, a page that read the
  // wrong one would still pass.
  const { skuId, free } = db.stock.find(
    (shelf) => shelf.storeId === '192' && shelf.free > 0 && shelf.free !== stockOf(db, '191', shelf.skuId).free,
  )!;
  const page = await phone.open('html/style/style_search_price', { user: clerk.code, params: { search_key: skuId } });
  await page.locator('.row').click();
  const figure = page.locator(`[clothing_id="${skuId}"] .bind_kq_stock_nums`);
  await expect(figure).toHaveText(String(free));
  const places = await phone.opened('html/style/clothing_depot_stock', () => figure.click());
  await places.locator('.vektab', { hasText: '仓库' }).click();
  await expect(places.locator('.active .kp-stock')).toHaveText(String(free));
});

test('a typed bar code is searched by its SKU, and an unknown text as it is', async ({ phone }) => {
  const { sku } = stocked(phone);
  const page = await phone.open('html/style/style_search', { title: '查库存', params: { type: 'ch_stock' } });
  // The blanks around the bar code must not keep it from being recognised. 衬衫 is no code and goes
  // out unchanged.
  for (const [typed, cherkName] of [
    [` ${sku.barcode} `, sku.id],
    ['衬衫', '衬衫'],
  ]) {
    await typeIn(page.locator('.ipt'), typed);
    await expectSent(phone, stocks, { cherkName, query_type: '0', order_by: '1' });
    await phone.back();
    // The result window must be closed before the next round types. The box then holds what was
    // really searched, so the SKU's id has replaced the bar code.
    await expect.poll(() => phone.windows()).toEqual(['test']);
    await expect(page.locator('.ipt')).toHaveValue(cherkName);
  }
});

test('what was found opens before more is asked for, and all rows share what they have in common', async ({ phone }) => {
  // While the stock of the rows is held back, all ten must already be open and no second page may
  // have been asked for.
  const goOn = phone.hold('com.kelo.app.service.stock.QueryStycolverStockService');
  const page = await phone.open('html/style/style_search_stock', { params: { search_key: 'W', querys: {} } });
  await expect(page.locator('.style-list-item .slide-ico.dw')).toHaveCount(10);
  expect(phone.requests(stocks)).toHaveLength(1);
  goOn();
  await expect(page.locator('.style-list-item[_stock="1"]')).toHaveCount(10);
  // Ten rows need the same store data and the same setting, yet each is asked for once and shared.
  expect(phone.requests('miraBillsService.archives.QueryDepotInfoServiceService')).toHaveLength(1);
  const warehouses = phone
    .requests('miraBillsService.archives.QuerySysParameterService')
    .filter((one) => one.param_code === '5065');
  expect(warehouses).toHaveLength(1);
  await page.locator('.load-more').scrollIntoViewIfNeeded();
  await expect.poll(() => phone.requests(stocks).length).toBe(2);
});

test('without a key the rows stay shut; a stock that fails says so, and comes with a retry', async ({ phone }) => {
  const mend = phone.refuse('com.kelo.app.service.stock.QueryStycolverStockService');
  const page = await phone.open('html/style/style_search_stock', { params: { querys: { brand_id: '1' } } });
  await page.locator('.order-item').click();
  await expectSent(phone, stocks, { order_by: '0' });
  // One request for the list as it opened and one after the new order.
  await expect.poll(() => phone.requests('com.kelo.app.service.stock.QueryDepotStocksNumsService')).toHaveLength(2);
  await page.locator('.style-list-item .row-title').first().click();
  // The array makes this check that a single row is open as well as that it offers the retry.
  await expect(page.locator('.stocks:visible')).toHaveText([/重试/]);
  mend();
  await page.getByText('重试').click();
  await expect(page.locator('.stocks:visible')).toContainText('合计');
  await expect(page.getByText('重试')).toHaveCount(0);
});

// One test per setting. '2.3' counts 3 years and says so in the hint; '999' and an empty setting
// both count 999 years and leave the hint empty. In 2024 the first day would have to begin with
// 2021 or, for 999, with 1025.
for (const [setting, years, hint] of [
  ['2.3', 3, '商品销售数量只统计近3年数据'],
  ['999', 999, ''],
  ['', 999, ''],
] as const) {
  test(`edition vuq counts the sales of ${years} years when its setting is "${setting}"`, async ({ phone }) => {
    phone.setParameter('6008', setting);
    const params = { search_key: stocked(phone).sku.styleColorId };
    const page = await phone.open('html/style/style_search_stock', { edition: 'vuq', params });
    await expectSent(phone, 'mira-service-mobile/api/mobile/goods/power/stock', {
      begDate: expect.stringMatching(`^${Number(day().slice(0, 4)) - years}-`),
      endDate: day(),
    });
    await expect(page.locator('.hint')).toHaveText(hint);
  });
}

for (const [name, service] of [
  ['clothing_area_stock', 'keloBrelService.clothing.QueryClothingAreaStockService'],
  ['clothing_depot_stock', 'mira-service-mobile/api/mobile/stock/query/bing/nums'],
]) {
  test(`${name} loads the warehouses when they are first shown, and keeps nothing of an earlier search`, async ({ phone }) => {
    const { sku } = stocked(phone);
    const params = { clothing_id: sku.id, size_id: sku.sizeId, style_id: sku.styleColorId };
    const page = await phone.open(`html/style/${name}`, { params });
    // A locator is looked up anew at each use, so after a tap on a tab this means the pane that is
    // active then.
    const pane = page.locator('.vektabcontent.active');
    await expect(pane.locator('.list .common-list-item')).toHaveCount(3);
    // The array has one entry, so it also proves that nothing was asked for the warehouses before
    // their tab was opened.
    expect(phone.requests(service)).toMatchObject([{ type: '11' }]);
    await page.locator('.vektab', { hasText: '仓库' }).click();
    await expect(pane.locator('.list .common-list-item')).toHaveText([/华东总仓/]);
    await expect(pane.locator('.kp-stock')).toHaveText(/\d/);
    await typeIn(pane.locator('.ipt'), '没有');
    await expect(pane.locator('.list')).toHaveText('暂无数据');
    // A search without a hit must clear the figure too, or the number of the earlier result would
    // stand over an empty list.
    await expect(pane.locator('.kp-stock')).toHaveText('');
    await page.locator('.vektab', { hasText: '店铺' }).click();
    await expect(pane.locator('.list .common-list-item')).toHaveCount(3);
  });
}

test('the stores are found again where they were left', async ({ phone }) => {
  // Enough stores to make the page scroll, while the other tab gets none and is too short to keep
  // the position.
  const stores = Array.from({ length: 30 }, (_, at) => ({ department_name: `店${at}` }));
  phone.answer('keloBrelService.clothing.QueryClothingAreaStockService', (ask) => (ask.text('type') === '11' ? stores : []));
  const page = await phone.open('html/style/clothing_area_stock', { params: { clothing_id: stocked(phone).sku.id } });
  await expect(page.getByText('店29')).toBeAttached();
  // The listener is added before scrolling, and the step ends with the scroll event, so the
  // position is set before the tab changes.
  await page.evaluate(() => new Promise((done) => (addEventListener('scroll', done), scrollTo(0, 400))));
  // A real click would first scroll the tab into view and spoil the position of 400; a dispatched
  // event leaves it alone.
  await page.locator('.vektab', { hasText: '仓库' }).dispatchEvent('click');
  await expect(page.getByText('暂无数据')).toBeVisible();
  await page.locator('.vektab', { hasText: '店铺' }).click();
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(400);
});
