/*
 * Checks the member tab as a clerk uses it: searching, sorting, categories with their counts,
 * choosing members for a message, and coming back from another page. Some tests compare the list
 * with the records of the simulated back office; others replace a service's answer to force
 * failures, short answers or a certain order of events. What the page asked for is read from the
 * latest request for a first page, since scrolling sends requests for further pages in between.
 */
import '../../core/ui/fixture';
import { Refusal } from '../../../backoffice/server/service';
import { day } from '../../../backoffice/server/days';
import { purchases } from '../../../backoffice/reports/figures';
import { expect, tapAgain, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { answerSparingly, filterBy, openedBy } from './fixture';

const service = 'keloBrelService.service.vip.VipNewHomePageQueryService';
const lastFirstPage = (phone: TestPhone) =>
  phone
    .requests(service)
    .filter(({ pageindex }) => pageindex === '1')
    .at(-1);

/** The clerk's members who have bought something within `days` days, of one card type or of any. */
function buyers({ backoffice: { db } }: TestPhone, days: number, type?: string): string[] {
  // A member without purchases gets the empty string, which sorts before every date and so leaves
  // her out. The dates are compared as text, which works because they begin with the year.
  const bought = purchases(db.bills);
  return db.members
    .filter(
      ({ id, clerkId, cardTypeId }) =>
        clerkId === '3001' && (!type || cardTypeId === type) && (bought.get(id)?.last ?? '') >= day(-days),
    )
    .map(({ id }) => id)
    .sort();
}

/** An answer can wait for `opened`, until the test calls `open`. */
function gate() {
  // The function given to a promise runs at once, so `open` is set before the object is returned.
  let open!: () => void;
  return { opened: new Promise<void>((resolve) => (open = resolve)), open };
}

// Starts with two pages loaded, so that a change of order has to begin again at page 1.
test('search, order and category make one request, and the order is kept', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  await list.locator('.row').nth(9).scrollIntoViewIfNeeded();
  await expect(list.locator('.row').nth(19)).toBeAttached();
  // Typed without submitting; the tap on the order below sends this text along, without its
  // spaces.
  await search.fill(' 13 ');
  // The first tap on an order gives `order_type` 1, and the second tap on the same one turns it to
  // 0.
  for (const order_type of ['1', '0']) {
    await list.locator('.order-item', { hasText: '优惠券' }).click();
    await expect
      .poll(() => lastFirstPage(phone))
      .toMatchObject({
        pagesize: '10',
        paramName: '13',
        vip_extend_id: '3001',
        depot_id: '101',
        order_by: '2',
        order_type,
        query_type: '0',
        have_coupon: '',
      });
  }
  await expect(search).toHaveValue('13');

  await list.locator('.views').getByText('更多').click();
  await list.getByText('返单计划会员').click();
  // The plans open in another frame of the same page, so the first one is passed along to tell
  // them apart.
  const plans = await phone.page('html/index_vip', [list]);
  const waiting = phone.backoffice.db.returnPlans.filter(({ clerkId, state }) => clerkId === '3001' && state === '待审批');
  await expect(plans.locator('.row')).toHaveCount(waiting.length);
  for (const [name, query_type] of [
    ['待总结', '7'],
    ['待审批', '6'],
  ]) {
    await plans.getByText(name!).click();
    // The search text starts empty on the new page, while the order chosen on the former one is
    // kept.
    await expect
      .poll(() => lastFirstPage(phone))
      .toMatchObject({ query_type, query_type_sub: '0', paramName: '', order_by: '2', order_type: '0' });
  }
});

// The answer mixes upper-case and lower-case keys, and the rows must read both. The notice with
// `<b>` must appear as typed, not as markup.
test('a row tells what the server knows of the member, as text', async ({ phone }) => {
  phone.answer(service, (ask) =>
    ask.page([
      {
        VIP_ID: '1',
        VIP_NAME: '苏',
        VIP_SCORE: 12.5,
        VIP_RETAIL_SUMS: 1234.567,
        VIP_STATE: 0,
        VIP_NOTICES: ['<b>久未到店', '即将生日'],
      },
      { vip_id: '2', vip_name: '周', birMsg: '今天生日', VIP_NOTICES: ['久未到店'] },
    ]),
  );
  const list = await phone.open('html/index_vip', { title: '会员' });
  // The sum 1234.567 is shown as 1,234.57 and the score 12.5 as 13. State 0 reads as expired, and
  // a missing state as valid.
  await expect(list.locator('.row')).toHaveText([/从未消费\s*失效累计 ¥1,234.57积分 13/, /有效/]);
  // The second member has both `birMsg` and a notice, and only `birMsg` is shown.
  await expect(list.locator('.notices .tag')).toHaveText(['<b>久未到店', '即将生日', '今天生日']);

  await list.getByText('多选').click();
  await list.getByText('发短信').click();
  await phone.expectToast('请先选择会员');
  for (const name of ['苏', '周']) await list.getByText(name, { exact: true }).click();
  // Ticking every row by hand also ticks the box for all.
  await expect(list.getByText('全选')).toHaveClass(/checked/);
  await list.getByText('发短信（2）').click();
  // Neither member has a phone number, so there is nobody to write to.
  await phone.expectToast('所选会员无手机号码信息');
});

// A row gives the filter parameters, the view to tap, its number of days and the card type, if
// limited. From days and type `buyers` works out who has to be reached.
for (const [what, filters, view, days, type] of [
  ['a category', {}, '近30天消费', 30, undefined],
  ['a sub-category', {}, '近半年消费', 180, undefined],
  ['a side filter', { vip_type_ids: '52' }, '近30天消费', 30, '52'],
] as const) {
  test(`a group message to the list of ${what} reaches all of its members and nobody else`, async ({ phone }) => {
    // Taken from the bills and not from the page, so a wrong list and a wrong message can't agree
    // by chance.
    const ids = buyers(phone, days, type);
    const list = await phone.open('html/index_vip', {
      title: '消费会员',
      params: { filter_condition: '3', rightBtnText: '更多', ...filters },
    });
    await list.getByText(view).click();
    await expect(list.locator('.total')).toHaveText(`${ids.length} 位会员`);
    // The typed text hasn't been searched for yet, so it doesn't limit the list.
    await list.getByPlaceholder('姓名、手机号或卡号').fill('苏');
    await tapBar(phone, '更多');
    await (await phone.page('html/UI/slide_menu_right')).getByText('群发短信').click();
    await phone.expectToast('当前列表会员加入待发列表成功');
    // Both sides are sorted, so the order of the receivers doesn't matter, but one too many or too
    // few fails.
    expect(phone.backoffice.db.groupMessages.at(-1)!.memberIds.sort()).toEqual(ids);
    await expect.poll(() => phone.windows()).toContain('sms_template');
  });
}

// Choosing all counts for the whole list, also for rows not yet loaded.
test('who chooses all writes to all who have a number, scrolled to or not', async ({ phone }) => {
  const own = phone.backoffice.db.members.filter(({ clerkId, storeId }) => clerkId === '3001' && storeId === '101');
  // One member loses her number, so the count and the list of receivers must differ by her.
  own[0]!.mobile = '';
  const list = await phone.open('html/index_vip', { title: '会员' });
  const shell = await phone.page('base');
  await expect(list.locator('.total')).toHaveText(`${own.length} 位会员`);
  await list.getByText('多选').click();
  await list.getByText('全选').click();
  // With all chosen, a tap on a row doesn't take that member out: the button still shows the full
  // number.
  await list.locator('.row').first().click();
  await list.getByText(`发短信（${own.length}）`).click();
  const params = await (await phone.page('base', [shell])).evaluate(() => device.page.params);
  // `selectAllNum` counts everyone, the member without a number included, while `vips` names those
  // who can be reached.
  expect(params).toMatchObject({
    selectAll: '1',
    selectAllNum: String(own.length),
    is_index_vip: '1',
    index_vip_filter: { query_type: '0' },
  });
  expect(params.vips.split(',').sort()).toEqual(
    own
      .filter(({ mobile }) => mobile)
      .map(({ id }) => id)
      .sort(),
  );
});

test('all are all also where the server gives a hundred at a time, and too few are told', async ({ phone }) => {
  // The service speaks of 523 members but gives 300, so the page must tell this instead of writing
  // to a part of them.
  answerSparingly(phone, service, 523, 300);
  const list = await phone.open('html/index_vip', { title: '会员' });
  await list.getByText('多选').click();
  await list.getByText('全选').click();
  await list.getByText('发短信（523）').click();
  await phone.expectToast('只读到 523 位会员中的 300 位，请重试');

  // Now all 523 can be read, and a second tap on the same button gets through without choosing
  // again.
  const ids = answerSparingly(phone, service, 523);
  expect(await openedBy(phone, () => tapAgain(list.getByText('发短信（523）')))).toMatchObject({
    vips: ids.join(),
    selectAllNum: '523',
  });
});

test('the operations of a row stay open for who comes back from one, beside what the list has anew', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '会员' });
  const row = list.locator('.row').nth(7);
  const id = await row.getAttribute('vip_id');
  // Puts the row at the lower edge, where its operations would open out of sight unless the list
  // scrolls to them.
  await row.evaluate((last) => last.scrollIntoView({ block: 'end' }));
  await row.getByLabel('更多').click();
  await expect(list.getByText('打标签')).toBeInViewport();
  await phone.opened('html/vip/mark', () => list.getByText('打标签').click());
  // Changed while the other page is open, so the new number can be there only if the list has
  // asked again.
  phone.backoffice.db.members.find((member) => member.id === id)!.points = 123456;
  await phone.back();
  await expect(list.locator(`.row[vip_id="${id}"]`)).toContainText('123,456');
  // The `+` demands that the operations still stand directly below this member's row after the
  // refresh.
  await expect(list.locator(`.row[vip_id="${id}"] + .options`).getByText('打标签')).toBeVisible();
});

test('the sort bar works whatever the server calls its fields, and comes after a failure', async ({ phone }) => {
  const sorts = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort';
  // The refusal has no message of its own, so the page's own text is expected.
  phone.answer(sorts, () => Promise.reject(new Refusal('')));
  const list = await phone.open('html/index_vip', { title: '会员' });
  await phone.expectToast('加载排序条件列表失败');
  phone.answer(sorts, () => ['最近消费', 'RFIM'].map((ITEM_VALUE, at) => ({ ITEM_ID: String(at), ITEM_VALUE })));
  // Searching loads the list anew, and the sort bar that failed before comes with it.
  await list.locator('.ipt').press('Enter');
  await expect(list.locator('.order-item')).toHaveText(['最近消费', 'RFIM']);
  await list.getByText('RFIM').click();
  // The second entry has the id 1, which is sent as `order_by`; a first tap gives `order_type` 1.
  await expect.poll(() => lastFirstPage(phone)).toMatchObject({ order_by: '1', order_type: '1' });
});

test('each edition has its cards, and a count that fails is told and leaves them as they were', async ({ phone }) => {
  const counts = 'keloBrelService.service.vip.QueryVipHomePageNumsService';
  // Answers with ten times the asked type, so a figure tells which type its card asked for: 30
  // comes from type 3.
  phone.answer(counts, ({ text }) => Number(text('query_type')) * 10);
  for (const [edition, figures] of [
    ['vuq', ['30', '40', '20', '10']],
    ['dral', ['30', '40', '20', '10', '70']],
    ['base', ['30', '40', '20', '10', '70', '90']],
  ] as const) {
    const list = await phone.open('html/index_vip', { title: '会员', edition });
    await expect(list.locator('.kind .figure')).toHaveText([...figures]);
    // Four cards fit without a button; an edition with more gets one to unfold the rest.
    await expect(list.locator('.views-btn')).toHaveCount(figures.length > 4 ? 1 : 0);
  }
  // This is the page of `base`, the last edition opened by the loop.
  const list = await phone.page('html/index_vip');
  await expect(list.locator('.kind:visible')).toHaveCount(4);
  await list.locator('.views').getByText('更多').click();
  // One card holds two numbers, from the types 6 and 7.
  await expect(list.locator('.kind', { hasText: '返单计划会员' })).toContainText('待审批 60待总结 70');
  await list.getByText('收起').click();
  await expect(list.getByText('返单计划会员')).toBeHidden();
  expect(phone.requests(counts).at(-1)).toEqual({
    depot_id: '101',
    vip_extend_id: '3001',
    menu_type: '0',
    query_type: '9',
    query_type_sub: '',
  });

  const before = phone.requests(counts).length;
  phone.answer(counts, () => Promise.reject(new Refusal('正在结算')));
  await list.locator('.ipt').press('Enter');
  await phone.expectToast('正在结算');
  // Exactly one more request: after the first failure the other cards aren't asked for.
  expect(phone.requests(counts)).toHaveLength(before + 1);
  await expect(list.locator('.kind .figure').first()).toHaveText('30');
});

// Forces an awkward order of events: a view is tapped while the counts are pending, and the counts
// arrive while the list of that view is still loading.
test('the views of a kind get their numbers also when one is tapped while they are counted', async ({ phone }) => {
  const counts = 'keloBrelService.service.vip.QueryVipHomePageNumsService';
  const [counted, listed] = [gate(), gate()];
  // The number is the sub-type plus 5, so the first view must show 5 and the second 6.
  phone.answer(counts, ({ number }) => counted.opened.then(() => number('query_type_sub') + 5));
  phone.answer(service, async (ask) => {
    // Holds back the list of the tapped view and lets the first one through.
    if (ask.text('query_type_sub') === '1') await listed.opened;
    return ask.page([]);
  });
  const list = await phone.open('html/index_vip', { title: '关注会员', params: { filter_condition: '1' } });
  await expect.poll(() => phone.requests(counts)).toHaveLength(1);
  await list.getByText('未关注').click();
  // Starts listening before the gate opens, or the answer could pass unnoticed. A body that can't
  // be read counts as empty.
  const lastCount = phone.top.waitForResponse(async (reply) => /"data":6\b/.test(await reply.text().catch(() => '')));
  counted.open();
  await lastCount;
  listed.open();
  await expect(list.locator('.common-tab')).toHaveText(['已关注5', '未关注6']);
  // Two views, two counts: the tap doesn't start the counting again.
  expect(phone.requests(counts)).toHaveLength(2);
});

test('a clerk follows her best customers, and one less after a tap', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '关注会员', params: { filter_condition: '1' } });
  // Counts afresh from the records on each call, so it can be compared before and after the tap.
  const followed = () => phone.backoffice.db.members.filter(({ followerIds }) => followerIds.includes('3001')).length;
  const before = followed();
  await expect(list.locator('.common-tab').first()).toHaveText(`已关注${before}`);
  await list.getByLabel('更多').first().click();
  await list.getByText('取消关注').click();
  // The row's button now offers to follow again, which shows that the page has taken in the
  // change.
  await expect(list.getByText('关注', { exact: true })).toBeVisible();
  expect(followed()).toBe(before - 1);
});

// Edition dral tells the list on every way back that the member may have changed.
for (const edition of ['base', 'dral'] as const)
  test(`who comes back from a member sees what has changed at her place in the list: ${edition}`, async ({ phone }) => {
    const list = await phone.open('html/index_vip', { title: '会员', edition });
    // Loads the second page, because the row looked at is the fifteenth; a refresh of the first
    // page alone would lose it.
    await list.locator('.row').nth(9).scrollIntoViewIfNeeded();
    const row = list.locator('.row').nth(14);
    const name = await row.locator('.row-title').innerText();
    const id = await row.getAttribute('vip_id');
    await phone.opened('html/vip/index', () => row.click());
    // The change happens while the member's page is open, so that the list has something new to
    // show on the way back.
    phone.backoffice.db.members.find((member) => member.id === id)!.points = 98_765;
    await phone.back();
    await expect(row).toContainText('积分 98,765');
    await expect(row).toContainText(name.split('\n')[0]!);
    await expect(row).toBeInViewport();
  });

test('the side filter offers the levels of the own store, and its week begins on Sunday', async ({ phone }) => {
  const list = await phone.open('html/index_vip', { title: '会员' });
  await filterBy(phone, list, 'html/vip/vip_filter', { 会员等级: '银卡', 生效日期: '本周' });
  // `getDay` counts from Sunday as 0. On a Wednesday this is -3, so the week runs from three days
  // ago to three days ahead; on a Sunday it begins today.
  const sunday = -new Date().getDay();
  expect(lastFirstPage(phone)).toMatchObject({
    vip_type_ids: '52',
    activation_date_beg: day(sunday),
    activation_date_end: day(sunday + 6),
  });
  // One request, for the clerk's own store, fetches the levels on offer.
  expect(phone.requests('MiraBrelService.Vip.QueryCardTypeService')).toMatchObject([{ depot_ids: '101' }]);
});

test('a grid leaves out the operations that an edition lacks', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { edition: 'vuq' });
  await page.evaluate(
    () => void core.$('<div>').appendTo(document.body).createVekGride({ col: 5, items: core.Brel.VipOpts.getVipOptions2() }),
  );
  // `getVipOptions2` returns eight places, of which two are empty in this edition; the grid must
  // show the other six.
  await expect(page.locator('.vek-grid-item[type]')).toHaveCount(6);
});

// The filter has to keep the choice made, such as today or this month, and not the dates worked
// out from it.
test("who asked for today's birthdays sees those of today on the next morning", async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-03-31T20:00:00+08:00'));
  const list = await phone.open('html/index_vip', { title: '会员' });
  await filterBy(phone, list, 'html/vip/vip_filter', { 生日: '今日生日', 活跃度: '三个月内有消费', 失效日期: '本月' });
  // Three months before 31 March is 31 December, the last day of that month.
  const asked = { birthday_beg: '03-31', birthday_end: '03-31', lastconsume_beg: '2024-12-31', vip_lose_date_beg: '2025-03-01' };
  await expect.poll(() => lastFirstPage(phone)).toMatchObject(asked);
  await phone.top.clock.setFixedTime(new Date('2025-04-01T08:00:00+08:00'));
  // Stands for the app coming back to the front the next morning; the list must then ask again
  // without a tap.
  await phone.top.evaluate(() => window.phone!.events.raise('resume'));
  await expect
    .poll(() => lastFirstPage(phone))
    .toMatchObject({
      birthday_beg: '04-01',
      birthday_end: '04-01',
      lastconsume_beg: '2025-01-01',
      lastconsume_end: '2025-04-01',
      vip_lose_date_beg: '2025-04-01',
      vip_lose_date_end: '2025-04-30',
    });
});
