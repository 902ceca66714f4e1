/*
 * Drives the analysis page and the lists behind it in a browser, as a store user, as head office
 * and in three other editions. A test either lets the backoffice answer from its own data or
 * replaces the answer of one service to get exact numbers. It then checks the texts on the page
 * and the parameters of the latest request, so both what is shown and what is asked are covered.
 * Many checks wait for the page to catch up, so the answer has to be replaced before the tap that
 * asks for it.
 */
import '../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { choose, expect, test, typeIn } from '../../../tools/testing';
import { tapAgain, type Opening, type TestPhone } from '../../../tools/testing/phone';
import { enrolAndSell } from './fixture';

/**
 * The tests use these names to find requests and to replace answers. `breakdown` feeds the pie and
 * its list, `numbers` the overview, `details` the members behind a card type, `grade` and `growth`
 * the two tables of clerks, and `sub` the members behind a clerk's count.
 */
const breakdown = 'keloBrelService.service.vipCard.QueryPosVipCardTypeSaleZBService';
const numbers = 'keloBrelService.service.vipCard.QueryPosVipCardDataAnalysisService';
const details = 'keloBrelService.service.vipCard.QueryPosVipAnalysisService';
const grade = 'mira-service-mobile/api/mobile/analyse/query/grade';
const growth = 'mira-service-mobile/api/mobile/analyse/query/netgrowth';
const sub = 'mira-service-mobile/api/mobile/analyse/query/sub';

/**
 * `opening` is spread last, so a test can add a user or an edition, or replace the title.
 */
const open = (phone: TestPhone, opening: Opening = {}) => phone.open('html/vip/vip_analysis', { title: 'VIP分析', ...opening });

const typeTab = (page: Frame, name: string) => page.locator('.types').getByText(name, { exact: true });
/**
 * `hasText` also matches part of a text: "卡1" would find "卡19" as well.
 */
const cardRow = (page: Frame, name: string, at = '.breakdown') =>
  page.locator(`${at} .card-type-rows .common-list-item`, { hasText: name });

/** The numbers that a text shows. */
const numbersIn = (text: string | null) => (text ?? '').match(/-?[\d.]+/g)?.map(Number) ?? [];

test('who is enrolled and buys something today shows in the store, with her clerk and at head office', async ({ phone }) => {
  const before = await open(phone);
  await typeTab(before, '新增').click();
  await expect(before.locator('.pie-figure')).toContainText('VIP新开卡人数');
  // Reading the count first and expecting one more later keeps the test independent of how many
  // members the backoffice starts with.
  const [cards] = numbersIn(await before.locator('.pie-figure b').textContent());
  // 12345 is above 10,000, the point from which `amount` writes 万元, as the row of 普卡 must show
  // below.
  const member = enrolAndSell(phone, '3001', 12345);

  const page = await open(phone);
  await expect(cardRow(page, '普卡')).toContainText('万元');
  // Kept to compare with what head office sees for the same store.
  const sold = await cardRow(page, '普卡').textContent();
  await typeTab(page, '新增').click();
  await expect(page.locator('.pie-figure')).toHaveText(`VIP新开卡人数：${cards! + 1}人`);
  const list = await phone.opened('html/vip/vip_analysis_details', () => cardRow(page, '普卡').click());
  await expect(list.locator('.row', { hasText: member.name })).toBeVisible();
  // 新增 is `data_type` 5, and 51 is the card type of the tapped row.
  expect(phone.requests(details).at(-1)).toMatchObject({
    data_type: '5',
    vip_type: '',
    vip_type_id: '51',
    depot_id: '101',
    order_by: '0',
    order_type: '1',
  });
  await phone.back();

  const clerk = page.locator('.growth .table-row', { hasText: '林静怡' });
  const created = clerk.locator('[figure="CREATECOUNT"]');
  // The cell and the list it opens are filled by different services, so their agreement is worth a
  // check.
  const count = Number(await created.textContent());
  const ofClerk = await phone.opened('html/vip/vip_analysis_list', () => created.click());
  await expect(ofClerk.locator('.row', { hasText: member.name })).toBeVisible();
  await expect(ofClerk.locator('.total')).toHaveText(`${count} 位会员`);
  // No period was chosen, so the page is still on today, and `dateOf` joins the same day twice.
  expect(phone.requests(sub).at(-1)).toMatchObject({ clerkId: '3001', qryName: 'CREATECOUNT', date: `${day()},${day()}` });

  // Noted before head office opens the page. The same number further down proves that its hidden
  // tables of clerks ask for nothing.
  const asked = phone.requests(grade).length;
  const office = await open(phone, { user: 'office' });
  await office.getByText('店铺', { exact: true }).click();
  await choose(phone, phone.backoffice.db.stores.find(({ id }) => id === '101')!.name);
  await expect(cardRow(office, '普卡')).toHaveText(sold!);
  expect(phone.requests(breakdown).at(-1)).toMatchObject({ depot_id: '101', is_boss: '1' });
  await expect(office.locator('.of-clerks')).toHaveCount(2);
  await expect(office.locator('.of-clerks').first()).toBeHidden();
  expect(phone.requests(grade)).toHaveLength(asked);
  // `listOf` sets `opens` to false for head office, so the tap on the row must leave the windows
  // as they are. They are compared at the end of the test, which gives a wrongly opened window
  // time to appear.
  const windows = await phone.windows();
  await cardRow(office, '普卡').click();
  await typeTab(office, '升级').click();
  // 升级 counts members rather than money, so for head office `listOf` cuts the third head, which
  // would only lead to the members.
  await expect(office.locator('.breakdown .common-list-header')).toHaveText(/^\s*卡类型升级人数升级比例\s*$/);
  expect(await phone.windows()).toEqual(windows);
});

/**
 * One card type with all sums at 0. `more` is spread last, so a test names just the fields that
 * matter to it.
 */
const reply = (more: object) => ({
  sum_data: 0,
  sum_people_num: 3,
  vip_billsum_fsums: 0,
  billsum_fsums: 0,
  cardTypeZB_list: [{ viptype_id: '51', viptype_name: '普卡', card_num: 1, card_zb: 100, people_num: 3 }],
  ...more,
});

test('amounts and rates are told as they are due', async ({ phone }) => {
  // The total of 200 is the whole for the share of lost members: 5 * 100 / 200 gives 2.5.
  phone.answer(numbers, () => ({ total: 200, total_valid: 190, total_invalid: 10, scale: 12.345, new_num: 1 }));
  const page = await open(phone);
  // The cases sit around the limit of 10,000: 9999.994 stays in 元, while exactly 10000 becomes 1万.
  // A whole of 0 gives a rate of 0, and 10000 of 30000 gives 33.33. 升级 has no rate, so its place
  // stays empty.
  for (const [tab, more, figure, rate] of [
    ['回购', { sum_data: 12345.678 }, 'VIP回购金额：1.23万元', '回购率：0%'],
    ['消费', { sum_data: 9999.994, billsum_fsums: 19999.98 }, 'VIP消费金额：9999.99元', '消费占比：50%'],
    ['回购', { sum_data: 10000, vip_billsum_fsums: 30000 }, 'VIP回购金额：1万元', '回购率：33.33%'],
    ['流失', { sum_data: 5 }, 'VIP流失人数：5人', '流失率：2.5%'],
    ['升级', { sum_data: 5 }, '升级人数：5人', ''],
  ] as const) {
    phone.answer(breakdown, () => reply(more));
    await typeTab(page, tab).click();
    await expect(page.locator('.pie-figure')).toHaveText(figure);
    await expect(page.locator('.pie-rate')).toHaveText(rate);
  }
  // The scale of 12.345 is rounded here, whereas the edition dral shows it as it comes.
  await expect(page.locator('.overview')).toContainText('12.35%');

  // A reply without a list of card types replaces the whole content of the panel, so the ring of
  // the previous tab goes too.
  phone.answer(breakdown, () => ({ sum_data: 0 }));
  await typeTab(page, '激活').click();
  await expect(page.locator('.breakdown .nodata')).toHaveText('暂无数据');
  await expect(page.locator('.with-ring')).toHaveCount(0);
});

test('the share of lost members waits for the number of all members', async ({ phone }) => {
  phone.answer(breakdown, () => reply({ sum_data: 5 }));
  // The answer is held back until `release` is called, so the breakdown arrives first.
  const release = phone.hold(
    numbers,
    () => true,
    () => ({ total: 200 }),
  );
  const page = await open(phone);
  await typeTab(page, '流失').click();
  await expect(page.locator('.pie-figure')).toHaveText('VIP流失人数：5人');
  // No number of members has been noted for this store and period, so `rateOf` gives "-". The
  // percent sign belongs to the template and stays.
  await expect(page.locator('.pie-rate')).toHaveText('流失率：-%');
  release();
  // The rate is drawn anew once the number arrives, without another tap: `noteMembers` runs the
  // function kept for each place.
  await expect(page.locator('.pie-rate')).toHaveText('流失率：2.5%');
});

test('a slice has the colour of its mark, also where the server gives it and after many cards', async ({ phone }) => {
  // Twenty cards put the palette to the test, and the second one alone brings its own colour.
  const cards = Array.from({ length: 20 }, (_, at) => ({
    viptype_id: `${at}`,
    viptype_name: `卡${at}`,
    card_num: 1,
    card_zb: 5,
    ...(at === 1 && { mark_color: '#123456' }),
  }));
  phone.answer(breakdown, () => reply({ cardTypeZB_list: cards }));
  const page = await open(phone);
  await expect(cardRow(page, '卡19')).toBeVisible();
  const slices = await page.evaluate(async () => {
    // The library has to be loaded before its `init` can be replaced, and the original is still
    // needed to make the chart.
    const { init } = await core.VekApiUI.initEchart();
    const drawn: any[] = [];
    globalThis.echarts.init = (element) => {
      const chart = init(element);
      const { setOption } = chart;
      chart.setOption = (option: any) => {
        // Notes the colours that the chart is given, since they can't be read from a canvas.
        drawn.push(...option.series[0].data.map((slice: any) => slice.itemStyle?.color));
        setOption.call(chart, option);
      };
      return chart;
    };
    // The first pie was drawn before `init` was replaced, so the data is asked for again.
    core.registry.getPieData();
    while (!drawn.length) await new Promise((resolve) => setTimeout(resolve, 20));
    // The browser writes a colour that is set on a style in its own form, so "#123456" reads back
    // as "rgb(18, 52, 86)" and can be compared with the marks.
    return drawn.map((color) => Object.assign(document.createElement('i').style, { color }).color);
  });
  const marks = await page
    .locator('.breakdown .card-mark')
    .evaluateAll((all) => all.map((mark) => (mark as HTMLElement).style.backgroundColor));
  // The last mark has no slice of its own, so it is left out.
  expect(marks.slice(0, -1)).toEqual(slices);
  expect(marks[1]).toBe('rgb(18, 52, 86)');
  // A set drops duplicates, so a size of 20 means that no two slices share a colour.
  expect(new Set(slices).size).toBe(20);
});

test('the table of cards is sorted by a tap on its heads, until another period is chosen', async ({ phone }) => {
  const page = await open(phone);
  // The pattern binds just the beginning of the name, so a head may hold more than its title.
  const head = (name: string) => page.locator('.levels').getByRole('button', { name: new RegExp(`^\\s*${name}`) });
  const last = () => {
    const { orderBy, isDesc } = phone.requests(grade).at(-1)!;
    return [orderBy, isDesc];
  };
  await expect(head('普卡')).toHaveClass(/active/);
  // The first head is marked, yet the request carries no order, because the server decides until a
  // tap.
  expect(last()).toEqual([undefined, undefined]);
  await head('金卡').click();
  await expect.poll(last).toEqual(['53', '1']);
  // The fourth child is the cell of 金卡. The total row is left out because it stays at the end, and
  // a blank cell becomes 0, which is the count it stands for.
  const counts = async () => {
    const texts = await page.locator('.levels .table-body .table-row:not(.total) > :nth-child(4)').allTextContents();
    return texts.map(Number);
  };
  // The expected side sorts whatever is shown at that moment, so it is right even if the sorted
  // rows haven't arrived yet.
  await expect.poll(async () => String(await counts())).toBe(String((await counts()).sort((a, b) => b - a)));
  await tapAgain(head('金卡'));
  await expect.poll(last).toEqual(['53', '0']);
  await page.getByText('本周').click();
  // The new period has dropped the order by 金卡.
  await expect.poll(last).toEqual([undefined, undefined]);
  await expect(head('普卡')).toHaveClass(/active/);
  await head('普卡').click();
  // 普卡 is already marked as the sorted column, so its first tap turns the direction to "0", while
  // 金卡 began with "1".
  await expect.poll(last).toEqual(['51', '0']);
});

test('totals lead to the members of all clerks, and blanks to nobody', async ({ phone }) => {
  // With every count at 0, the clerk's row shows nothing but the name.
  const clerk = {
    USER_NAME: '林静怡',
    CLERKID: '3001',
    SUMMARYCOUNT: 0,
    CREATECOUNT: 0,
    ACTIVATIONCOUNT: 0,
    LOSECOUNT: 0,
    NETGROWTH: 0,
  };
  const summary = { SUMMARYTOTAL: 3, CREATETOTAL: 0, ACTIVATIONTOTAL: 0, LOSETOTAL: 2, NETGROWTHTOTAL: -2 };
  // The whole response is given, because `asking` takes the totals from `summary`, which stands
  // beside `data`.
  phone.answer(growth, () => Response.json({ success: true, data: [clerk], total: 1, summary }));
  const page = await open(phone);
  const rows = page.locator('.growth .table-body .table-row');
  await expect(rows).toHaveText([/^\s*林静怡\s*$/, /^\s*合计\s*3\s*2\s*-2\s*$/]);
  const windows = await phone.windows();
  // Index 0 is the name, so this taps the first of the blank cells.
  await rows.first().locator('> div').nth(1).click();
  expect(await phone.windows()).toEqual(windows);
  // The match is exact, as "2" would otherwise also find "-2".
  await phone.opened('html/vip/vip_analysis_list', () => rows.last().getByText('2', { exact: true }).click());
  await expect((await phone.page('base')).getByText('合计失效会员')).toBeVisible();
  // The total row has no clerk, which `onReportClick` turns into "-2".
  expect(phone.requests(sub).at(-1)).toMatchObject({ clerkId: '-2', qryName: 'LOSECOUNT', depotId: '101' });
});

test('a failure is told with its reason, and the rest of the page stays', async ({ phone }) => {
  const mend = phone.refuse(breakdown);
  const page = await open(phone);
  const failed = page.locator('.breakdown .failed');
  await expect(failed).toContainText('获取图形数据失败');
  await expect(page.locator('.overview .main .figure')).toBeVisible();
  // The refusal has to end before the retry, or the retry would fail as well.
  mend();
  await failed.getByText('重试').click();
  await expect(page.locator('.breakdown .card-types')).toBeVisible();

  const office = await open(phone, { user: 'office' });
  const stores = 'keloBrelService.service.VqCheckDepotByDateQueryFilterService';
  phone.refuse(stores, '', 1);
  await office.getByText('店铺', { exact: true }).click();
  await phone.expectToast('获取店铺列表失败');
  // The second tap has to ask again and open the menu, so a failed request must not be taken for
  // an empty list of stores.
  await phone.opened('html/UI/modal_menu_middle', () => tapAgain(office.getByText('店铺', { exact: true })));
});

test('a list follows for the clerk of the member, and looks for a trimmed text', async ({ phone }) => {
  const { db } = phone.backoffice;
  const member = db.members.find(({ storeId, clerkId, active }) => storeId === '101' && clerkId === '3002' && active)!;
  // The clerk of the member is the sole follower, so the row starts with `concern` "0" and the
  // request further down has to name 3002.
  member.followerIds = ['3002'];
  // The period reaches far back so that members who joined long ago are listed too.
  const params = { clerkId: '-2', date: `${day(-1500)},${day()}`, qryName: 'SUMMARYCOUNT' };
  const list = await phone.open('html/vip/vip_analysis_list', { title: '有效会员', params });
  // The spaces around the number must be gone both from the field and from the request.
  await typeIn(list.locator('.ipt'), ` ${member.cardNo} `);
  const row = list.locator('.list .row');
  await expect(row).toHaveCount(1);
  await expect(list.locator('.ipt')).toHaveValue(member.cardNo);
  expect(phone.requests(sub).at(-1)).toMatchObject({ search: member.cardNo });
  await expect(row).toHaveAttribute('concern', '0');
  await row.getByLabel('更多').click();
  await list.getByText('取消关注').click();
  await phone.expectToast('取消关注会员成功');
  expect(phone.requests('keloBrelService.service_collection.UpdateAttentionService')).toMatchObject([
    { vip_id: member.id, user_id: '3002', data_state: '1' },
  ]);
  await expect(row).toHaveAttribute('concern', '-1');
  // The detail page receives `concern` from the row, so the row must already carry the new value
  // "-1" at the tap.
  const detail = await phone.opened('html/vip/index', () => row.locator('.row-title').click());
  expect(await detail.evaluate(() => device.page.params)).toMatchObject({ vip_id: member.id, concern: '-1' });
});

test('nolva tells new from old members in what was bought only', async ({ phone }) => {
  const page = await open(phone, { edition: 'nolva' });
  const last = () => phone.requests(breakdown).at(-1)!;
  const kinds = page.locator('.member-kinds');
  const row = page.locator('.breakdown .common-list-item.total');
  // The sale comes before the tap on 新会员, so there is something bought by a new member to show.
  enrolAndSell(phone, '3001', 500);
  await kinds.getByText('新会员').click();
  await expect(row).toBeVisible();
  expect(last()).toMatchObject({ data_type: '4', vip_type: '1' });
  const count = phone.requests(breakdown).length;
  await tapAgain(kinds.getByText('新会员'));
  // A tap on the kind that is already chosen asks once more and keeps the choice.
  await expect.poll(() => phone.requests(breakdown).length).toBe(count + 1);
  await expect(row).toBeVisible();
  await phone.opened('html/vip/vip_analysis_details', () => row.click());
  // The total row has no card type, so the list is asked for with an empty `vip_type_id`, but
  // still for new members.
  await expect.poll(() => phone.requests(details).at(-1)).toMatchObject({ vip_type: '1', vip_type_id: '' });
  await phone.back();

  await typeTab(page, '新增').click();
  await expect(kinds).toBeHidden();
  await expect(page.locator('.pie-figure')).toContainText('VIP新开卡人数');
  // Outside what was bought, the breakdown is asked with "-2" in place of a kind, and the list of
  // members with an empty one.
  expect(last()).toMatchObject({ data_type: '5', vip_type: '-2' });
  await phone.opened('html/vip/vip_analysis_details', () => row.click());
  await expect.poll(() => phone.requests(details).at(-1)).toMatchObject({ data_type: '5', vip_type: '' });
  await phone.back();
  await typeTab(page, '消费').click();
  // The choice of 新会员 outlasts the visit to a tab that hides it, and counts again for the next
  // request.
  await expect(kinds.getByText('新会员')).toHaveClass(/active/);
  await expect.poll(() => last().vip_type).toBe('1');
});

test('tarvon adds what members bought in the month of their birthday', async ({ phone }) => {
  // Both panels ask the same service, so the answer is chosen by the `data_type` of the request.
  phone.answer(breakdown, ({ text }) =>
    text('data_type') === '7' ? reply({ sum_data: 10000, vip_birthday_num: 12 }) : reply({ sum_data: 5 }),
  );
  const page = await open(phone, { edition: 'tarvon' });
  const panel = page.locator('.birthdays');
  await expect(panel.locator('.pie-figure')).toHaveText('回店消费金额：1万元');
  // The rate compares people, not money: 3 who bought of 12 with a birthday is 25%.
  await expect(panel.locator('.pie-rate')).toHaveText('回店消费率：25%');
  const asked = () => phone.requests(breakdown).filter(({ data_type }) => data_type === '7').length;
  await typeTab(page, '升级').click();
  await expect(page.locator('.breakdown .pie-figure')).toHaveText('升级人数：5人');
  // Changing the tab asks for the upper breakdown alone.
  expect(asked()).toBe(1);
  // Two pies of one name would take each other's place, so both canvases must be there.
  await expect(page.locator('.ring-chart canvas')).toHaveCount(2);
  await phone.opened('html/vip/vip_analysis_details', () => cardRow(page, '普卡', '.birthdays').click());
  await expect.poll(() => phone.requests(details).at(-1)).toMatchObject({ data_type: '7', vip_type_id: '51' });
});

test('dral shows less, as the server tells it, and asks for all stores without one', async ({ phone }) => {
  phone.answer(numbers, () => ({ total: 200, scale: 12.345, new_num: 1 }));
  const page = await open(phone, { edition: 'dral', user: 'office' });
  await expect(page.locator('.overview')).toContainText('12.345%');
  await expect(typeTab(page, '激活')).toHaveCount(0);
  await page.getByText('店铺', { exact: true }).click();
  await choose(phone, '全部');
  // 全部 stands for no particular store and is sent as an empty `depot_id`.
  await expect.poll(() => phone.requests(breakdown).at(-1)!.depot_id).toBe('');
  expect(phone.requests(numbers).at(-1)!.depot_id).toBe('');
  const store = await open(phone, { edition: 'dral' });
  await expect(store.locator('.breakdown .card-types')).toBeVisible();
  // In this edition the tables of clerks are missing altogether, not just hidden, so neither of
  // the two users has asked for them.
  await expect(store.locator('.of-clerks')).toHaveCount(0);
  expect(phone.requests(grade)).toEqual([]);
});
