/*
 * Plays journeys that cross several pages of the app, and compares what the pages show with the
 * data of the test back office. The tests prepare that data directly, by emptying lists or adding
 * bills, and then act through the phone as a clerk or a manager. Many expectations are exact
 * counts, so each test first removes what would disturb them. The helpers cover the steps that
 * come before the real checks: a single sale today, a scan on the stock search, and a style
 * featured for the month.
 */
import type { Frame } from '@playwright/test';
import { stockOf } from '../../../backoffice/goods/shelves';
import { day } from '../../../backoffice/server/days';
import { expect, reply, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { PatientClerk } from '../../cashier/fixture';
import { search } from '../catalog/fixture';
import { stocked } from './fixture';

/** Sells these goods, and nothing else today. */
async function sellOnly(phone: TestPhone, code: string): Promise<void> {
  const { db } = phone.backoffice;
  // Keeps the bills of former days and drops today's, so that the sale below is the only one and a
  // page can be expected to show exactly 1.
  db.bills = db.bills.filter(({ soldAt }) => soldAt < day());
  await new PatientClerk(phone, { code }).sell();
}

async function scanStock(phone: TestPhone, barcode: string, user = 'clerk'): Promise<Frame> {
  const page = await phone.open('html/style/style_search', { title: '查库存', params: { type: 'ch_stock' }, user });
  // The criteria are drawn only after the brand is known. A scan before that would open the
  // results without them.
  await expect(page.getByText('年份')).toBeVisible();
  await phone.showCode(barcode);
  return phone.opened('html/style/style_search_stock', () => page.getByLabel('扫码').click());
}

/**
 * Has the manager feature one style for this month and assign it to the named clerk.
 */
async function featureForMonth(phone: TestPhone, styleId: string, clerk: string): Promise<void> {
  const tab = await phone.open('html/index_style', { title: '商品', edition: 'tkw', user: 'manager' });
  await search(tab, styleId);
  // Waits until the search has narrowed the list. The tap on the row below needs a locator that
  // matches a single element.
  await expect(tab.locator('.list .row')).toHaveCount(1);
  await tab.getByText('批量设置').click();
  await tab.locator('.list .row').click();
  const actions = await phone.opened('html/popover/style_index_batch', () => tab.locator('.foot-bar .btn').click());
  await actions.getByText('本月主推款').click();
  const clerks = await phone.opened('html/main/choose_clerk_list', () => reply(phone, '确定要将所选商品设置为本月主推款?'));
  await clerks.getByText(clerk).click();
  await tapBar(phone, '确定');
  // Keeps the caller from going on while the batch is still being set.
  await expect(tab.locator('.foot-bar')).toBeHidden();
}

test('a sold piece is missing from the stock, and the city figure shows what a neighbour has', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  const { sku } = stocked(phone);
  // Read before the sale, which lowers it.
  const before = stockOf(db, '101', sku.id).onHand;
  const ofStyle = db.skus.filter(({ styleId }) => styleId === sku.styleId);
  // All colours and sizes of the style count, because a scan searches for the whole style. With 3
  // and 5 pieces the total is 8, and 7 after the sale.
  const total = ofStyle.reduce((sum, { id }) => sum + stockOf(db, '101', id).onHand, 0);
  // Takes the page, since the same cells are read for two users. Counted from 0, cell 3 is the
  // store's own stock and cell 5 the figure for the city.
  const size = (page: Frame) => page.locator(`[is_scancolor="1"] .stock-item[clothing_id="${sku.id}"] > *`);
  await sellOnly(phone, sku.barcode);

  const results = await scanStock(phone, sku.barcode);
  // Of the colours found, only the scanned one may be marked.
  await expect(results.locator('[is_scancolor="1"]')).toHaveCount(1);
  await expect(size(results).nth(3)).toHaveText(String(before - 1));
  await expect(results.locator('.STOCK_NUM')).toHaveText(String(total - 1));

  const cityFigure = await size(results).nth(5).innerText();
  const city = await phone.opened('html/style/clothing_area_stock', () => size(results).nth(5).click());
  await expect(city.locator('.active .kp-stock')).toHaveText(cityFigure);
  const neighbour = await city.locator('.common-list-item', { hasText: '杭州城西店' }).locator('> *').last().innerText();
  // Also fails for an empty cell, which becomes 0, and for a text that is no number.
  expect(Number(neighbour)).toBeGreaterThan(0);
  await phone.back();
  // The next step back must wait until this window has gone.
  await expect.poll(() => phone.windows()).not.toContain('clothing_area_stock');
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('style_search_result');
  // What the first store saw as the neighbour's stock has to be what HZ0201 sees as its own.
  await expect(size(await scanStock(phone, sku.barcode, 'HZ0201')).nth(3)).toHaveText(neighbour);
});

test('a sale shows in the ranking, and in the sell-through from the brand down to its colour', async ({ phone }) => {
  test.slow();
  const { sku } = stocked(phone);
  await sellOnly(phone, sku.barcode);

  const ranking = await phone.open('html/style/style_sales_rank', { title: '销售排行' });
  // The array demands exactly one row, and [^]* also matches across line breaks.
  await expect(ranking.locator('.style-list-item')).toHaveText([new RegExp(`${sku.styleColorId}[^]*1销量`)]);
  await expect(ranking.locator('.rank.first')).toHaveText('1');

  const brand = await phone.open('html/rates/rate_stock_sale', { title: '库存消化率' });
  await expect(brand.locator('.summary')).toContainText('销量1件');
  // The exact match keeps a figure such as 销量 10 from being taken for 销量 1. Tapping the figure
  // leads one level down, here and on the next page.
  const subclass = await phone.opened('html/rates/rate_class_sale', () => brand.getByText('销量 1', { exact: true }).click());
  await expect(subclass.locator('.summary')).toContainText('销量1件');
  const goods = await phone.opened('html/rates/rate_style_sale', () => subclass.getByText('销量 1', { exact: true }).click());
  await expect(goods.locator('.infos')).toContainText(sku.styleColorId);
  // The one sale of today makes up the whole, so its share is 100%.
  await expect(goods.locator('.infos')).toContainText('销售占比100%');
  await expect(goods.locator('.list .row').first()).toContainText(/杭州湖滨路店[^]*100%/);
  await expect(goods.locator('.chart canvas')).toBeVisible();
});

test('a clerk follows a new arrival and collects it for a member; a manager asks for its promotion', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  const { id } = db.styleColors[0];
  // Emptied so that the comparison with an empty list further down proves that the collection was
  // undone.
  db.collected = [];
  db.promotionRequests = [];
  const openRow = (page: Frame) => page.locator('.style-list-item > .row', { hasText: id }).click();

  const arrivals = await phone.open('html/style/style_new', { title: '新品' });
  await openRow(arrivals);
  await arrivals.getByText('关注', { exact: true }).click();
  await expect(arrivals.getByText('取消关注')).toBeVisible();
  // The clerk isn't offered this button; the manager is, further down.
  await expect(arrivals.getByText('进销存')).toHaveCount(0);
  const members = await phone.opened('html/style/vip_collection', () => arrivals.getByText('为TA收藏').click());
  // Nobody has collected anything yet, so the second button belongs to the second row.
  await members.getByRole('button', { name: '收藏' }).nth(1).click();
  await expect(members.locator('.row').nth(1)).toContainText('已收藏');
  await phone.back();
  await expect.poll(() => phone.windows()).not.toContain('vip_collection');

  const recommended = await phone.open('html/msg/new_tj', { title: '新品推荐' });
  await recommended.getByText('筛选').click();
  await recommended.getByText('我关注过的商品').click();
  // Only the style colour followed above may be left.
  await expect(recommended.locator('.style-list-item')).toHaveCount(1);
  await openRow(recommended);
  const again = await phone.opened('html/style/vip_collection', () => recommended.getByText('为TA收藏').click());
  // Opened from another page, the window must show the same member as collected, so the state has
  // to come from the back office.
  await expect(again.locator('.row').nth(1)).toContainText('已收藏');
  await again.getByText('已收藏').click();
  await expect(again.getByText('已收藏')).toHaveCount(0);
  // Checks the data too, as the page alone could show a state that wasn't saved.
  expect(db.collected).toEqual([]);

  const managed = await phone.open('html/style/style_new', { title: '新品', user: 'manager' });
  await openRow(managed);
  // The array fixes the number and the order of the visible buttons.
  await expect(managed.locator('.vek-grid-item-text:visible')).toHaveText(['关注', '分享', '进销存', '查看详情']);
  const position = await phone.opened('html/style/style_stock_manage', () => managed.getByText('进销存').click());
  await position.getByText('申请促销').click();
  // Polled, because the request may arrive some time after the tap. Further fields of the request
  // are ignored.
  await expect.poll(() => db.promotionRequests).toMatchObject([{ styleColorIds: [id], storeId: '101', userId: '3002' }]);
});

test('of a featured style a clerk sees her own sales, and the manager those of the store', async ({ phone }) => {
  test.slow();
  const { db } = phone.backoffice;
  const { sku } = stocked(phone);
  db.featured = [];
  await featureForMonth(phone, sku.styleId, '林静怡');
  await sellOnly(phone, sku.barcode);
  // Finds the sale just made, as sellOnly has left no other bill of today.
  const sale = db.bills.find(({ soldAt, state }) => state === 'settled' && soldAt >= day())!;
  const colleague = db.users.find(({ code }) => code === 'HZ0101')!;
  // Gives the whole sale to one clerk. The copy below has its own ID and belongs to a colleague,
  // so the store has sold 2 and each of them 1.
  sale.clerkShares = [{ clerkId: '3001', percent: 100 }];
  db.bills.push({ ...sale, id: db.newId(), clerkShares: [{ clerkId: colleague.id, percent: 100 }] });

  for (const [user, sold] of [
    ['clerk', '销量 1'],
    ['manager', '销量 2'],
  ]) {
    const styles = await phone.open('html/shop/shop_analysis_list', { title: '商品主推分析', edition: 'tkw', user });
    const detail = await phone.opened('html/shop/shop_analysis', () => styles.getByText(sold).click());
    await expect(detail.locator('.stores')).toContainText(sold);
    await expect(detail.locator('.clerks')).toContainText('林静怡');
    // The manager sees the colleague's name, the clerk doesn't.
    await expect(detail.getByText(colleague.name)).toHaveCount(user === 'manager' ? 1 : 0);
    await phone.back();
    // The window's name is written differently from the page's path. It has to be closed before
    // the next user begins.
    await expect.poll(() => phone.windows()).not.toContain('shopAnalysis');
  }
});
