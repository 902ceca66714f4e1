/*
 * Drives the brand, ranking and commission pages in a browser and checks both the texts they show
 * and the parameters they send. The service names below select the recorded requests of one
 * service, and `at(-1)` takes the latest. Checks on requests that follow a tap or a new day mostly
 * poll, because the page sends them some time later.
 */
import { choose, expect, tapAgain, tapBar, test, typeIn, wakeUp } from '../../../tools/testing';
import { sellOnce } from '../fixture';

const shares = 'mira-service-mobile/api/mobile/brandsale/query/brand/sale';
const ranking = 'mira-service-mobile/api/mobile/clerksale/page/query/rank';
const commission = 'com.kelo.app.service.mycommission.QueryMycommissionService';

test('a sale stands under its brand, in the ranking and in the commission, which opens it', async ({ phone }) => {
  // The expected figures follow from this sale: 61,728 counted twice is 123,456, shown as 12.35万.
  // The user's 75% of it is 92,592, or 9.26万, and the remaining 30,864 is the colleague's 3.09万.
  const bill = sellOnce(phone, 61_728, 75);
  const brands = await phone.open('html/brand/sale', { title: '品牌销售' });
  await expect(brands.getByText('总销售额：12.35万元')).toBeVisible();
  await expect(brands.locator('.brands .common-list-item')).toHaveCount(2);
  await expect(brands.locator('.brands .total')).toContainText('100%');

  const rank = await phone.open('html/clerk/sales_rank', { title: '导购销售排行' });
  const rows = rank.locator('.list .row');
  // Pieces are shared like the amount, so 75% of 2 gives 1.5, while the average per bill stays at
  // the full 12.3万. The `s` flag lets the dots match across line breaks.
  await expect(rows.nth(0)).toContainText(/1.*9\.26万.*自己.*件数 1\.5.*连带率 2.*客单价 12\.3万/s);
  await expect(rows.nth(1)).not.toContainText('自己');
  // The ranking includes everybody who has sold something, whatever her role: the rows add up to the store's total.
  await expect(rows.nth(2)).toContainText(/沈佳慧.*3\.09万/s);

  const wages = await phone.open('html/clerk/performance', { title: '我的提成' });
  await wages.getByText('销售提成', { exact: true }).first().click();
  await expect(wages.locator('.list')).toContainText('925.92');
  // `opened` takes the tap as a callback and gives back the page that the tap opens.
  const order = await phone.opened('html/order/retail/detail', () => wages.getByText(bill.code).click());
  expect(await order.evaluate(() => device.page.params)).toMatchObject({ order_id: bill.id, order_code: bill.code });
});

test('figures of one choice never stand under the name of another', async ({ phone }) => {
  const wages = await phone.open('html/clerk/performance', { title: '我的提成' });
  const sums = wages.locator('.kinds .figure');
  await expect(sums).toHaveText([/\d元/, /\d元/]);
  // Kept from before the refusal, so that the later check compares with the very same texts.
  const ofMonth = await sums.allTextContents();
  // From here on the commission service fails, until the returned function is called.
  const allow = phone.refuse(commission);
  // The sums are the same for both kinds: they stay while the lines of the other kind are missing.
  await wages.getByText('销售提成', { exact: true }).first().click();
  await expect(wages.locator('.list')).toContainText('重试');
  await expect(wages.locator('.kinds .active')).toContainText('销售提成');
  await expect(sums).toHaveText(ofMonth);
  await tapAgain(wages.getByText('VIP提成'));
  await wages.getByText('上月').click();
  // Another month makes the old sums wrong, so they give way to dashes even though the new request
  // fails.
  await expect(sums).toHaveText(['-元', '-元']);
  await expect(wages.locator('.list')).toContainText('重试');
  allow();
  await wages.getByText('重试').click();
  await expect(sums).toHaveText([/\d元/, /\d元/]);
  // In January the month index becomes -1, which `Date` turns into December of the year before.
  // The Swedish locale writes dates as 2026-12-01, so the first seven characters are the month in
  // the form the service gets.
  const lastMonth = new Date(new Date().getFullYear(), new Date().getMonth() - 1, 1).toLocaleDateString('sv').slice(0, 7);
  expect(phone.requests(commission).at(-1)).toEqual({ date: lastMonth, state: '2', user_id: '3001' });

  const brands = await phone.open('html/brand/sale', { title: '品牌销售' });
  await expect(brands.locator('.brands')).toBeVisible();
  // Counted before the tap, so that the next check proves that the tap led to one more request.
  const count = phone.requests(shares).length;
  await brands.getByText('今日', { exact: true }).click();
  await expect.poll(() => phone.requests(shares).length).toBe(count + 1);
  phone.refuse(shares, '', 1);
  await brands.getByText('昨日').click();
  await expect(brands.locator('.record')).toHaveText(/获取图形数据失败/);
  await brands.getByText('重试').click();
  await brands.getByText('销售占比').click();
  await expect.poll(() => phone.requests(shares).at(-1)!.orderType).toBe('0');
});

test('pages that were left open over the end of the year go on with the new one, under its name', async ({ phone }) => {
  // The clock must stand still before the page is opened, since the page takes its month from it.
  // The offset in the time pins the moment, whatever zone the test machine uses.
  await phone.top.clock.setFixedTime(new Date('2026-12-31T20:00:00+08:00'));
  const wages = await phone.open('html/clerk/performance', { title: '我的提成' });
  await expect(wages.locator('.month')).toHaveText('12月');
  await wakeUp(phone, '2027-01-01T09:00:00+08:00');
  await expect(wages.locator('.month')).toHaveText('1月');
  await expect.poll(() => phone.requests(commission).at(-1)!.date).toBe('2027-01');

  const rank = await phone.open('html/clerk/sales_rank', { title: '导购销售排行' });
  const menu = await phone.opened('html/UI/choose_menu_pop', () => tapBar(phone, '今日'));
  await expect(menu.locator('body')).toHaveText(/今日\s*本周\s*本月\s*本年\s*自定义/);
  await choose(phone, '本年');
  await expect.poll(() => phone.requests(ranking).at(-1)).toMatchObject({ begDate: '2027-01-01 00:00:00' });
  await expect(rank.locator('.list .row').first()).toBeVisible();
  // The chosen preset has to be worked out again on the new day. A page that had stored the dates
  // themselves would still ask from 2027-01-01.
  await wakeUp(phone, '2028-01-01T09:00:00+08:00');
  await expect.poll(() => phone.requests(ranking).at(-1)).toMatchObject({ begDate: '2028-01-01 00:00:00' });
});

test('the ranking sorts by the chosen head in its own direction, among the stores of the tab', async ({ phone }) => {
  const rank = await phone.open('html/clerk/sales_rank', { title: '导购销售排行' });
  await expect(rank.locator('.list .row').first()).toBeVisible();
  await rank.getByText('件数', { exact: true }).click();
  await tapAgain(rank.getByText('件数', { exact: true }));
  await rank.getByText('全国').click();
  // The recorded parameters are strings, also the page index, and `toMatchObject` would not accept
  // the number 1. The index must be back at the first page after the sort and the tab have
  // changed.
  await expect
    .poll(() => phone.requests(ranking).at(-1))
    .toMatchObject({ orderColumn: 'bill_num', orderType: '1', depotType: '2', pageIndex: '1', keyword: '' });
  // The order is reversed: the clerk with the lowest sales comes first, with the number of the last place.
  await expect(rank.locator('.list .row:not(.own) .rank').first()).not.toHaveText('1');
  // Nobody has this name, so the one row that is left can only be the user's own.
  await typeIn(rank.locator('.ipt'), '无此人');
  // The user's own place stays at the top, whatever the search text is.
  await expect(rank.locator('.list .row')).toHaveCount(1);
});
