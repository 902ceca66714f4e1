import '../../core/ui/fixture';
import { day } from '../../../backoffice/server/days';
import { choose, expect, test } from '../../../tools/testing';
import { newcomer, sell, thisYear } from '../detail/fixture';

const purchases = 'mira-service-mobile/api/mobile/vip/sub/purchase';

test('a sale stands under today with its goods, and the consumption figures rise', async ({ phone }) => {
  const { id } = newcomer(phone);
  const before = await phone.open('html/vip/infos_consumption', { params: { vip_id: id } });
  await expect(before.locator('.fact', { hasText: '累计消费' })).toHaveText('累计消费¥0');
  sell(phone, id);
  const after = await phone.open('html/vip/infos_consumption', { params: { vip_id: id } });
  await expect(after.locator('.fact', { hasText: '累计消费' })).toHaveText('累计消费¥600');
  const page = await phone.open('html/vip/infos_orders', { title: '购买记录', params: { vip_id: id } });
  await expect(page.locator('.order-group > .list-title')).toHaveText(day().replaceAll('-', '.'));
  await expect(page.locator('.order-group .row')).toHaveCount(2);
  await expect(page.getByText('暂无服务记录')).toBeVisible();
  await page.getByText('返单计划').click();
  await phone.expectToast('当前单号暂无关联返单计划');
});

test('bills of one day share its head across pages, and one with a plan opens it', async ({ phone }) => {
  const bill = (at: number) => ({
    bill_code: `D${at}`,
    bill_create_date: at < 11 ? '2024/3/5 10:00:00' : '2024-03-04',
    plan_id: at ? '' : 77,
  });
  const all = [...Array.from({ length: 12 }, (_, at) => bill(at)), { bill_code: '无日期' }];
  phone.answer('keloBrelService.service.vip.ShoppingRecordQueryService', (ask) => ask.page(all));
  const page = await phone.open('html/vip/infos_orders', { title: '购买记录', params: { vip_id: '70001' } });
  await page.locator('.card').last().scrollIntoViewIfNeeded();
  await expect(page.locator('.order-group > .list-title')).toHaveText(['2024.03.05', '2024.03.04']);
  await expect(page.locator('.order-group').first().locator('.card')).toHaveCount(11);
  await page.getByText('返单计划').first().click();
  await expect.poll(() => phone.windows()).toContain('order_plan');
});

test('vuq: each year keeps its one head when the purchases are read anew at the end of the list', async ({ phone }) => {
  const bills = Array.from({ length: 24 }, (_, at) => ({ bill_code: `D${at}`, bill_year: String(2026 - Math.floor(at / 8)) }));
  phone.answer(purchases, (ask) => ask.page(bills));
  const page = await phone.open('html/vip/infos_orders', { edition: 'vuq', title: '购买记录', params: { vip_id: '70001' } });
  const heads = page.locator('.year:visible');
  for (const code of ['D9', 'D19', 'D23']) await page.getByText(code, { exact: true }).scrollIntoViewIfNeeded();
  await expect(heads).toHaveText(['2026年', '2025年', '2024年']);
  const asked = phone.requests(purchases).length;
  await page.evaluate(() => core.VekApiUI.sendEvent('kitChange', { id: '1', window: device.page.window, isKnown: false }));
  await expect.poll(() => phone.requests(purchases).length).toBeGreaterThan(asked + 1);
  await expect(heads).toHaveText(['2026年', '2025年', '2024年']);
});

test('vuq: a period at a time, a head for each year, and more than two goods folded away', async ({ phone }) => {
  const { id } = newcomer(phone);
  const { bill } = sell(phone, id);
  bill.lines.push({ ...bill.lines[0]!, id: 'more' });
  const open = (year?: string, title = '购买记录') =>
    phone.open('html/vip/infos_orders', { edition: 'vuq', title, params: { vip_id: id, year } });

  const lastYear = await open('3');
  await expect(lastYear.getByText('暂无数据')).toBeVisible();
  const page = await open('2');
  await expect((await phone.page('base')).locator('.rig-btn')).toHaveText('今年');
  await expect(page.locator('.year')).toHaveText(`${thisYear}年`);
  await expect(page.locator('.lines .row:visible')).toHaveCount(2);
  await page.getByText('更多商品').click();
  await expect(page.locator('.lines .row:visible')).toHaveCount(3);
  expect(phone.requests(purchases).at(-1)).toMatchObject({
    begDate: `${thisYear}-01-01`,
    endDate: `${thisYear}-12-31`,
    depotId: '101',
  });

  const shell = await phone.page('base');
  await shell.locator('.rig-btn').click();
  await choose(phone, '去年');
  await expect(page.getByText('暂无数据')).toBeVisible();
  await expect(shell.locator('.rig-btn')).toHaveText('去年');

  await phone.open('html/vip/infos', { edition: 'vuq', title: '会员专属档案', params: { vip_id: id } });
  const archive = await phone.page('html/vip/infos');
  await expect(archive.locator('.vektab')).toHaveText(['会员资料', '性格喜好', '购买记录']);
  await archive.getByText('购买记录').click();
  await expect((await phone.page('html/vip/infos_orders', [page, lastYear])).locator('.card')).toHaveCount(1);
  await expect((await phone.page('base')).locator('.rig-btn')).toHaveCount(0);
});
