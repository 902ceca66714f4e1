/*
 * Checks the goods tab of edition tkw: how styles are given to clerks and taken back, and how the
 * list is narrowed by store, search and filter. `db.featured` is set before the tab opens and
 * compared at the end, so a test covers both the page and what is stored. Giving a style to a
 * clerk passes through two further windows, so `chooseAction` has to come before `chooseClerk`,
 * and both after the tap that starts it.
 */
import type { Frame } from '@playwright/test';
import { expect, reply, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { search } from './fixture';

const listing = 'MiraBrelService.clothing.QueryClothingListService';

const openTab = (phone: TestPhone, user: string, params = {}) =>
  phone.open('html/index_style', { title: '商品', edition: 'tkw', user, params });
/**
 * The ids in the order shown. This doesn't wait for rows, so call it once they are there, or poll
 * it.
 */
const styleIds = (tab: Frame) => tab.locator('.row').evaluateAll((rows) => rows.map((row) => row.getAttribute('style_id')));

async function chooseAction(phone: TestPhone, action: string): Promise<void> {
  await (await phone.page('html/popover/style_index_batch')).getByText(action).click();
  // The action takes effect only after a further question has been answered.
  await reply(phone, '确定要将所选商品');
}

async function chooseClerk(phone: TestPhone, name: string): Promise<void> {
  await (await phone.page('html/main/choose_clerk_list')).getByText(name).click();
  await tapBar(phone, '确定');
}

test('a manager gives two styles to one clerk for the day, and takes them back', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.featured = [];
  let tab = await openTab(phone, 'manager');
  await tab.getByText('批量设置').click();
  // Nothing is ticked yet, so the button must lead to a hint and not to the popover.
  await tab.locator('.foot-bar .btn').click();
  await phone.expectToast('请先选择商品');
  // Kept for later: the request and the clerk's own list must both have these ids in this order.
  const pushed = (await styleIds(tab)).slice(0, 2);
  for (const at of [0, 1]) await tab.locator('.row').nth(at).click();
  await expect(tab.locator('.count')).toHaveText('2');
  await tab.locator('.foot-bar .btn').click();
  await chooseAction(phone, '本日主推款');
  await chooseClerk(phone, '林静怡');
  // The bar disappears once the change has gone through, which ends the choosing.
  await expect(tab.locator('.foot-bar')).toBeHidden();
  // One request covers both styles, with the ids joined by a comma. Type '0' is the day's kind.
  expect(phone.requests('MiraBrelService.clothing.UpdateMainStyleService')).toEqual([
    { user_ids: '3001', style_ids: pushed.join(), type: '0', status: '0', depot_ids: '101' },
  ]);

  tab = await openTab(phone, 'clerk');
  await tab.getByText('本日主推款').click();
  // Polled because the list is loaded anew after the tap.
  await expect.poll(() => styleIds(tab)).toEqual(pushed);
  expect(phone.requests(listing).at(-1)).toMatchObject({ depot_ids: '101', clerk_id: '3001', type: '0', isGift: '0' });
  await expect(tab.getByText('批量设置')).toBeHidden();
  // Another user, to whom nothing was given, finds the same list empty.
  await expect((await openTab(phone, 'HZ0101', { type: '0' })).locator('.list')).toHaveText('暂无数据');

  tab = await openTab(phone, 'manager', { type: '0' });
  // One text for each of the two rows, so this also checks their number.
  await expect(tab.locator('.clerks')).toHaveText(['主推导购 林静怡', '主推导购 林静怡']);
  await tab.getByText('批量设置').click();
  await tab.getByText('全选').click();
  await tab.locator('.foot-bar .btn').click();
  await chooseAction(phone, '取消主推款设置');
  await expect(tab.locator('.list')).toHaveText('暂无数据');
  expect(db.featured).toEqual([]);
});

test('the list shows what has become of a change whose answer is lost', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.featured = [{ clerkId: '3001', styleId: db.styles[0]!.id, storeId: '101', kind: '0' }];
  const tab = await openTab(phone, 'manager', { type: '0' });
  // The removal is carried out and only its answer is lost. The list must therefore be loaded
  // again even though the page was told of no success.
  phone.lose('MiraBrelService.clothing.DeleteMainStyleService', 'answer');
  await tab.getByLabel('主推设置').click();
  await chooseAction(phone, '取消主推款设置');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(tab.locator('.list')).toHaveText('暂无数据');
});

test('a clerk who has left recommends nothing any more', async ({ phone }) => {
  const { db } = phone.backoffice;
  const left = db.users.find(({ storeId, hasLeft }) => storeId === '101' && hasLeft)!;
  // The first style is recommended only by the clerk who has left, the second also by one who is
  // still there. So one row with one name must remain.
  const [own, common] = db.styles.map(({ id }) => id);
  db.featured = [
    { clerkId: left.id, styleId: own!, storeId: '101', kind: '0' },
    { clerkId: left.id, styleId: common!, storeId: '101', kind: '0' },
    { clerkId: '3001', styleId: common!, storeId: '101', kind: '0' },
  ];
  const tab = await openTab(phone, 'manager', { type: '0' });
  await expect(tab.locator('.clerks')).toHaveText(['主推导购 林静怡']);
});

test("head office first chooses a store, and what it features is filed under the clerk's", async ({ phone }) => {
  const { db } = phone.backoffice;
  db.featured = [];
  const clerk = db.users.find(({ code }) => code === 'HZ0201')!;
  const tab = await openTab(phone, 'office');
  await expect(tab.locator('.store-btn')).toBeVisible();
  // Opening the tab without a store is silent; only pulling the list down brings the hint. Neither
  // may request a list.
  expect(await phone.toasts()).toEqual([]);
  await phone.pull();
  await phone.expectToast('请选择店铺');
  expect(phone.requests(listing)).toEqual([]);

  await tab.getByText('店铺', { exact: true }).click();
  await (await phone.page('html/UI/depot_selected_v2')).getByText('杭州城西店').first().click();
  await tapBar(phone, '确定');
  // This button belongs to a single row and leads to the same popover as the batch.
  await tab.getByLabel('主推设置').first().click();
  // The very first request for the list already names the chosen store and its user.
  expect(phone.requests(listing)[0]).toMatchObject({ depot_ids: '102', depot_user_id: 'HZ02', type: '' });
  await chooseAction(phone, '本月主推款');
  await chooseClerk(phone, clerk.name);
  // Kind '2' is the month's, and the store is the one chosen above, not one of the office's own.
  await expect.poll(() => db.featured).toMatchObject([{ clerkId: clerk.id, storeId: '102', kind: '2' }]);
  await tab.getByText('本月主推款').click();
  await expect(tab.locator('.row')).toHaveCount(1);

  // Refused with a reason this time, which has to appear behind the page's own message.
  phone.refuse('MiraBrelService.clothing.DeleteMainStyleService', '服务器忙');
  await tab.getByLabel('主推设置').click();
  await chooseAction(phone, '取消主推款设置');
  await phone.expectToast('设置失败：服务器忙');
});

test('search and filter narrow the list; the best sellers are one page without a sort', async ({ phone }) => {
  const tab = await openTab(phone, 'clerk');
  // Spaces around the word are cut off, and lower case finds the upper-case codes.
  await search(tab, ' wbq ');
  await tab.getByText('筛选').click();
  const filter = await phone.page('html/main/index_style_filter');
  await filter.getByText('织野').click();
  await filter.getByText('确定').click();
  // The last request must carry the word and the brand together: choosing a filter may not drop
  // the search.
  await expect.poll(() => phone.requests(listing).at(-1)).toMatchObject({ check_name: 'wbq', brandId: '2', isGift: '0' });
  await expect(tab.locator('.row').first()).toContainText('WBQ');

  const hot = await openTab(phone, 'clerk', { type: 'month_sale_hot' });
  // Waits for a row first, since the two checks after it would also pass on a page that is still
  // empty.
  await expect(hot.locator('.row').first()).toBeVisible();
  await expect(hot.locator('.sort-bar')).toBeHidden();
  await expect(hot.locator('.load-more, .vektab')).toHaveCount(0);
});

test('in the main window the chosen store is the subtitle, until somebody logs in', async ({ phone }) => {
  // Starts the whole app, because the subtitle stands in the main window while the list is a page
  // of its own.
  await phone.start({ user: 'office', edition: 'tkw' });
  const main = await phone.page('index');
  await main.locator('#footer').getByText('商品').click();
  const tab = await phone.page('html/index_style');
  await tab.getByText('店铺', { exact: true }).click();
  await (await phone.page('html/UI/depot_selected_v2')).getByText('杭州城西店').first().click();
  await tapBar(phone, '确定');
  await expect(main.getByText('杭州城西店')).toBeVisible();
  await expect(tab.locator('.row').first()).toBeVisible();

  // A login drops the chosen store, so both the rows and the subtitle have to go.
  await phone.top.evaluate(() => window.phone!.events.send('onLogin', { data: {} }));
  await expect(tab.locator('.row')).toHaveCount(0);
  await expect(main.getByText('杭州城西店')).toBeHidden();
});
