/*
 * Follows the sales analysis from the home panel to the lists of members behind its figures, for
 * clerks, managers and head office. Some tests make real sales in the fixture's database and
 * compare pages with each other, while others replace, refuse or hold back answers to fix the
 * exact wording and the behaviour on failure. Expectations on recorded requests show whose members
 * and which stores and days were asked for. Many of them poll, because a tap returns before its
 * request has been sent.
 */
import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { expect, tapBar, test } from '../../../tools/testing';
import { tapAgain, type Opening, type TestPhone } from '../../../tools/testing/phone';
import { enrolAndSell } from '../analysis/fixture';
import { filterBy, giveTo, idsIn } from '../list/fixture';

/**
 * Builds the full name of a service: "VipSale" gives
 * "MiraBrelService.vip_analysis.QueryVipSaleService".
 */
const of = (name: string) => `MiraBrelService.vip_analysis.Query${name}Service`;
const list = 'html/analysis/vip_list';
const filter = 'html/main/index_vip_filter';

const open = (phone: TestPhone, opening: Opening = {}) =>
  phone.open('html/analysis/vip_sales', { title: 'VIP分析', edition: 'tkw', ...opening });
/**
 * Opens the list directly, without the analysis page. It covers the last 60 days unless the
 * parameters say otherwise, since they are spread last.
 */
const openList = (phone: TestPhone, params: object, user = 'manager') =>
  phone.open(list, { title: '消费会员', edition: 'tkw', user, params: { beg_date: day(-60), end_date: day(), ...params } });

const tab = (page: Frame, name: string) => page.locator('.views').getByText(name, { exact: true });
const row = (page: Frame, name: string) => page.locator('.card-type-rows .common-list-item', { hasText: name });
const figures = (page: Frame) => page.locator('.view .figures .figure');

test('from the home panel a manager finds who bought, and gives two of them to a clerk', async ({ phone }) => {
  // Both members are enrolled with a purchase, so they are sure to be among this month's buyers.
  const members = [1200, 800].map((amount) => enrolAndSell(phone, '3002', amount));
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw', user: 'manager' });
  await home.getByText('本月', { exact: true }).click();
  const page = await phone.opened('html/analysis/vip_sales', () => home.getByText('VIP分析').click());
  await expect(page.locator('.common-date-types .active')).toHaveText('本月');
  const found = await phone.opened(list, () => row(page, '普卡').click());
  // The last column of a row is its number of people, which has to equal the total of the list
  // behind it.
  const count = await row(page, '普卡').locator('.common-list-item-col').last().textContent();
  await expect(found.locator('.total')).toHaveText(`总数：${count}人`);

  await found.getByText('批量操作').click();
  for (const { id } of members) await found.locator(`.row[vip_id="${id}"]`).click();
  await found.getByText('操作', { exact: true }).click();
  await (await phone.page('html/popover/vip_index_batch')).getByText('修改专属导购').click();
  await giveTo(phone, '林静怡');
  await expect(found.locator('.foot-bar')).toBeHidden();
  // One request came from opening the list and the second from the reload after the members were
  // given away.
  expect(phone.requests(of('VipSaleVipList'))).toHaveLength(2);

  const own = await phone.open('html/index_vip', { title: '会员', edition: 'tkw' });
  await filterBy(phone, own, filter, { 我的会员: '是' });
  await expect.poll(() => idsIn(own)).toEqual(expect.arrayContaining(members.map(({ id }) => id)));
});

test('clerks see their own members, managers their store, and head office the stores that it chooses', async ({ phone }) => {
  // Looks up the latest request at the time of the call, so it can be polled and used again for
  // each user.
  const asked = () => phone.requests(of('VipSaleCardType')).at(-1)!;
  await expect(figures(await open(phone))).toHaveCount(4);
  // `toEqual` also rules out additional fields. A clerk's request carries both the store and the
  // clerk.
  expect(asked()).toEqual({
    beg_date: `${day()} 00:00:00`,
    end_date: `${day()} 23:59:59`,
    date_type: '1',
    depot_ids: '101',
    clerk_ids: '3001',
  });
  const managed = await open(phone, { user: 'manager' });
  await expect(figures(managed)).toHaveCount(4);
  expect(asked().clerk_ids).toBeUndefined();
  await expect(managed.getByText('店铺', { exact: true })).toBeHidden();

  // With this sale, the list behind today's total has at least one row to show.
  enrolAndSell(phone, '3001', 500);
  const page = await open(phone, { user: 'office' });
  const chooser = await phone.opened('html/UI/depot_selected_v2', () => page.getByText('店铺', { exact: true }).click());
  await chooser.locator('.row:visible', { hasText: '杭州湖滨路店' }).click();
  await tapBar(phone, '确定');
  await expect.poll(asked).toMatchObject({ user_id: '3004', depot_ids: '101' });
  // Choosing stores reloads the part about new members too, not just the view below it.
  expect(phone.requests(of('NewVipAnalysis')).at(-1)).toMatchObject({ depot_ids: '101' });
  // The total row has no card type id, so the list must open without that limit instead of sending
  // an empty one.
  const found = await phone.opened(list, () => row(page, '合计').click());
  await expect(found.locator('.row').first()).toBeVisible();
  const query = phone.requests(of('VipSaleVipList')).at(-1)!;
  expect(query).toMatchObject({ depot_ids: '101', date_type: '1', order_column: '1', order_type: '1', pagesize: '30' });
  expect(query.card_type_id).toBeUndefined();
});

test('figures are written short, zeros as dashes, and a comparison shows its direction', async ({ phone }) => {
  const card = (viptype_name: string, viptype_data: number, card_zb: number, people_count: number) => ({
    viptype_id: viptype_name,
    viptype_name,
    viptype_data,
    card_zb,
    people_count,
  });
  phone.answer(of('VipSale'), () => ({
    people_count: 12345,
    return_data: 123456,
    data_zb: 33.333,
    compare_rate: 2.5,
    other_people: 10000,
    other_data: 9999,
  }));
  phone.answer(of('VipSaleCardType'), () => ({
    CARDTYPELIST: [card('甲', 9999, 7.449, 0), card('乙', 12345, 0, 100000), card('丙', 0, 50, 7)],
    data_sum: 10000,
    people_sum: 12345,
    zb_sum: 100,
  }));
  const page = await open(phone);
  // 12345 people become 1.23万 and an amount of 123456 becomes 12.3万. The comparison of 2.5 gets a
  // plus sign, and its class says that it points up.
  await expect(figures(page)).toHaveText(['1.23万', '12.3万', '33.33%', '+2.5%']);
  await expect(figures(page).locator('.trend')).toHaveClass('trend up');
  await expect(page.locator('.remark')).toHaveText('（备注：非本店会员：1万人，消费金额：9999元）');
  const cells = page.locator('.card-type-rows .common-list-item-col:not(.left-col)');
  // Read the cells in threes: amount, share and people for each card type, then the same for the
  // total. A zero among the card types is a dash, as with the people of 甲, the share of 乙 and the
  // amount of 丙.
  await expect(cells).toHaveText('9999 7.5% - 1.23万 - 10万 - 50% 7 1万 100% 12345'.split(' '));

  phone.answer(of('VipLoss'), () => ({ loss_vip: 12345, loss_rate: 1, compare_rate: -1.25 }));
  phone.answer(of('VipLossCardType'), () => ({}));
  await tab(page, '流失').click();
  // The number of lost members is written in full, although the same 12345 was shortened in the
  // first view.
  await expect(figures(page)).toHaveText(['12345', '1%', '-1.25%']);
  await expect(page.locator('.view .nodata')).toHaveText('暂无数据');
  // An empty reply must not leave a total row standing under the message that there is no data.
  await expect(row(page, '合计')).toHaveCount(0);
});

test('half a reply is a failure, and what comes late fills only its own places', async ({ phone }) => {
  enrolAndSell(phone, '3001', 500);
  // The summary would succeed, but the view joins it with the card types, so one refusal must fail
  // both. The ring of new members loads on its own and stays.
  const mend = phone.refuse(of('VipSaleCardType'), '统计服务维护中');
  const page = await open(phone);
  await expect(page.locator('.view .failed')).toContainText('统计服务维护中');
  await expect(page.locator('.ring')).toContainText('新增会员');
  mend();
  await page.getByText('重试').click();
  await expect(row(page, '普卡')).toBeVisible();

  // This service fails just once, so the retry within the remark succeeds without anything being
  // mended.
  phone.refuse(of('VipRebuyOther'), '', 1);
  phone.answer(of('VipRebuyNation'), () => ({ nation_zb: -3 }));
  await tab(page, '复购').click();
  await expect(figures(page)).toHaveCount(4);
  await page.locator('.remark').getByText('重试').click();
  await expect(page.locator('.remark')).toHaveText('（备注：非本店会员：0人，消费金额：0元）');
  // The late comparison has filled its place among the figures that were drawn earlier.
  await expect(figures(page).last()).toHaveText('-3%');

  // Holding this answer back leaves the view drawn with a dash for the comparison, which gives
  // time to change the view before the answer arrives.
  const release = phone.hold(of('VipRebuyNation'));
  await tapAgain(tab(page, '复购'));
  await expect(figures(page).last()).toHaveText('-');
  await tab(page, '流失').click();
  await expect(figures(page)).toHaveCount(3);
  const shown = await figures(page).allTextContents();
  release();
  // The late answer must have been dealt with before the figures are compared. Otherwise the check
  // could pass simply because nothing had arrived yet.
  await expect.poll(() => page.evaluate(() => core.VekApi.isDoneAllTask())).toBe(true);
  // `addRebuys` looked up its elements before it asked, so the answer goes to those of the former
  // view and not to the comparison of this one.
  await expect(figures(page)).toHaveText(shown);
});

test('a list keeps its kind of card, remembers its order, and chooses only whom somebody ticked', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await openList(phone, { query_type: '1', card_type_id: '52' });
  await expect(page.locator('.row').first()).toBeVisible();
  const last = () => phone.requests(of('VipSaleVipList')).at(-1)!;
  const panel = await phone.opened(filter, () => page.getByText('筛选').click());
  await expect(panel.getByLabel('微信会员')).toBeVisible();
  await expect(panel.getByLabel('生日')).toBeVisible();
  // The opener has fixed the card type, so the panel must not offer another one.
  await expect(panel.getByText('银卡')).toHaveCount(0);
  await panel.getByLabel('活跃度').getByText('一年内有消费').click();
  await panel.getByText('确定').click();
  // The activity filter adds its own start, 365 days back, while the period from the opener stays
  // at 60 days.
  await expect
    .poll(last)
    .toMatchObject({ card_type_id: '52', active_beg: `${day(-365)} 00:00:00`, beg_date: `${day(-60)} 00:00:00` });

  await page.getByRole('button', { name: '最近消费' }).click();
  await expect.poll(last).toMatchObject({ order_column: '1', order_type: '0' });
  const kept = () => page.evaluate(() => JSON.parse(device.store.get('index_vip_order')!));
  // The list sends the order as `order_column` but keeps it as `order_by`.
  expect(await kept()).toEqual({ order_by: '1', order_type: '0' });
  await page.getByRole('button', { name: '累计消费' }).click();
  await expect.poll(last).toMatchObject({ order_column: '3', order_type: '1' });

  const all = await openList(phone, { query_type: '1' });
  await expect(all.locator('.row')).toHaveCount(30);
  await all.getByText('批量操作').click();
  for (const one of await all.locator('.row').all()) await one.click();
  await expect(all.getByText('已选：30人')).toBeVisible();
  await all.getByText('取消').click();
  await all.locator('.row').last().scrollIntoViewIfNeeded();
  await expect.poll(() => all.locator('.row').count()).toBeGreaterThan(30);
  // The members loaded after the choice was cancelled must not arrive ticked, though all 30 before
  // them had been.
  await expect(all.locator('.tick.checked')).toHaveCount(0);

  const [id] = await idsIn(all);
  db.members.find((member) => member.id === id)!.cardNo = '';
  // The card number was emptied in the database, so the list has to be loaded again before its row
  // knows of it.
  await all.locator('.ipt').press('Enter');
  await expect(all.locator('.row')).toHaveCount(30);
  await tapAgain(all.getByText('批量操作'));
  await all.locator(`.row[vip_id="${id}"]`).click();
  await all.getByText('操作', { exact: true }).click();
  await (await phone.page('html/popover/vip_index_batch')).getByText('发短信').click();
  // The row without a card number was tapped, yet nobody counts as chosen, so the message has no
  // one to go to.
  await phone.expectToast('请先选择会员');
});

test('a list without a figure asks nobody', async ({ phone }) => {
  // Only requests from here on are counted. Kind "4" has no service, so the list must show its
  // empty state without asking for members.
  const before = phone.backoffice.requests.length;
  const page = await openList(phone, { query_type: '4' });
  await expect(page.locator('.nodata')).toHaveText('暂无数据');
  expect(phone.backoffice.requests.slice(before).filter(({ name }) => /VipList/.test(name))).toEqual([]);
});
