import { expect, test } from '../../tools/testing';

const figures = 'com.kelo.app.service.quota.QueryClerkQuotaSumService';
const grants = 'mira-service-mobile/api/mobile/menugroup/app/query/menu';
const group = (...codes: string[]) => [{ groupId: '1', groupName: '常用', item: codes.map((storeId) => ({ storeId, storeType: 0, groupId: '1' })) }];

test('a clerk sees who he is, his store and his sales, and opens a menu', async ({ phone }) => {
  const home = await phone.open('html/index_my');
  await expect(home.locator('[part="user"]')).toContainText('林静怡');
  await expect(home.locator('[part="user"]')).toContainText('店员');
  await expect(home.locator('[part="user"]')).toContainText('杭州湖滨路店');
  await expect(home.locator('[part="weather"]')).toContainText('℃');
  await expect(home.locator('.sales')).toContainText('今日销售');

  await home.getByText('本年', { exact: true }).click();
  await home.getByText('本店业绩').click();
  await expect(home.locator('.sales')).toContainText('本年销售');
  expect(phone.requests(figures).at(-1)).toMatchObject({ role_id: '1', date_type: '5', year: String(new Date().getFullYear()), depot_id: '101' });

  await home.getByText('查库存').click();
  await expect(phone.top.locator('body')).toBeAttached();
  expect(await phone.windows()).toContain('style_search_ch_stock');
});

test('sales that could not be read are not shown as none', async ({ phone }) => {
  phone.answer(figures, () => { throw new Error('no answer'); });
  const home = await phone.open('html/index_my', { user: 'manager' });
  await expect(home.getByText('没有读到业绩')).toBeVisible();
  await expect(home.locator('.figure')).toHaveCount(0);

  phone.answer(figures, () => [{ bill_ssum: '1200.5', plan_sums: 1000, percents: 120.05 }]);
  await home.getByText('重试').click();
  await expect(home.locator('.sales:visible')).toContainText('超出 201');
  // A manager sees the store's sales first.
  expect(phone.requests(figures).at(-1)).toMatchObject({ role_id: '1' });
});
