/*
 * Checks the mall's activities from the list of notices down to the stock of each size, with a
 * back office whose data the tests change directly. The first test follows one activity from
 * before its approval until it has been read. The second replaces the server's answer to check how
 * facts are written and what an activity without goods groups shows.
 */
import { expect, tapAgain, test, typeIn } from '../../../tools/testing';

const promotion = 'mira-service-bills/api/bills/mall/promotion';

test('the store is told of an approved activity, and reads it down to the stock of a size', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Not approved yet, so the test can first see that the activity is missing from the list.
  const activity = db.mallActivities.find(({ storeId, approvedAt }) => storeId === '101' && !approvedAt)!;
  const list = await phone.open('html/promotion/mall/list', { title: '商场活动通知' });
  // Without waiting for a row, the check that the activity is hidden would also pass on a list
  // that is still loading.
  await expect(list.locator('.row').first()).toBeVisible();
  await expect(list.getByText(activity.name)).toBeHidden();
  // The approval is written straight into the data, and the list learns of it when it is pulled
  // down.
  activity.approvedAt = activity.submittedAt;
  await phone.pull();
  const notice = list.locator('.row', { hasText: activity.name });
  await expect(notice.locator('.dot')).toBeVisible();

  const page = await phone.opened('html/promotion/mall/promotion_detail', () => notice.click());
  const fact = (name: string) => page.locator(`.bill-info [name="${name}"] b`);
  // The code keeps its leading zero.
  await expect(fact('p0320Code')).toHaveText(`0${activity.id}`);
  await expect(fact('cxCaltype')).toHaveText('票扣');
  await expect(page.locator('.promotion-depot')).toBeHidden();
  await expect(page.locator('.attachments .slide')).toHaveCount(3);
  await page.getByText('正价商品').click();
  const stock = page.locator('.stock[have="1"]').first();
  const sizes = await phone.opened('html/promotion/mall/sku_stock', () => stock.click());
  const counts = await sizes.locator('.row .figure').allTextContents();
  // `parseInt` ignores whatever follows the digits. The sizes together must give the figure that
  // the activity's page shows for the colour.
  const sum = counts.reduce((total, text) => total + parseInt(text), 0);
  await expect(stock.locator('.figure')).toHaveText(String(sum));
  await sizes.getByLabel('关闭').click();

  // The goods of a plan are loaded only once.
  await page.getByText('正价商品').click();
  // This tap folds the goods away and the next one unfolds them. The single request below shows
  // that unfolding them again asks the server nothing.
  await expect(stock).toBeHidden();
  await tapAgain(page.getByText('正价商品'));
  await expect(stock).toBeVisible();
  expect(phone.requests(`${promotion}/mall-promotion/skc/getData`)).toMatchObject([{ total: '', pageIndex: '1' }]);

  await phone.back();
  await expect(notice).toBeVisible();
  // Opening the activity recorded it as read, and the list refreshes when its window shows again.
  await expect(notice.locator('.dot')).toBeHidden();

  // The approved activity must also be found by name in the general search for promotions.
  const offers = await phone.open('html/promotion/list', { title: '查促销' });
  await typeIn(offers.getByPlaceholder('促销名称'), activity.name);
  const goods = await phone.opened('html/promotion/s_detail', () => offers.getByText(activity.name).click());
  await expect(goods.locator('.style-list-item').first()).toContainText('T恤');
});

test('an activity for everything has one group and no plans; figures are rounded', async ({ phone }) => {
  const { db } = phone.backoffice;
  const activity = db.mallActivities.find(({ storeId, goodsGroupIds }) => storeId === '101' && !goodsGroupIds.length)!;
  // The visible facts must be exactly the three listed below, in that order: the code keeps its
  // zeros, 2 reads 账扣, and 12.346 is rounded to 12.35. The begin date '0' therefore has to stay
  // out of sight.
  phone.answer(`${promotion}/${activity.id}`, () => ({ p0320Code: '00712', minAmount: 12.346, begDate: '0', cxCaltype: 2 }));
  const page = await phone.open('html/promotion/mall/promotion_detail', { title: '活动详情', params: { p0320_id: activity.id } });
  await expect(page.locator('.goods-groups .vek-op')).toHaveText(['所有款']);
  await expect(page.locator('.bill-info .fact:visible')).toContainText(
    ['00712', '账扣', '12.35'].map((text) => new RegExp(text)),
  );
  // With no goods groups there is nothing to ask plans for, so the request must not be made at
  // all.
  expect(phone.requests(`${promotion}/mall-promotion/goods-plan/list/${activity.id}/-2`)).toEqual([]);
});
