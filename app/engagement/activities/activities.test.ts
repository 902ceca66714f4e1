/*
 * Drives the contest and activity pages in a test phone. Some tests use the demo backoffice and
 * change its data first, so that the expected numbers are exact. Others replace the answers of
 * single services, to reach unusual rows, late answers and a contest that ends. Checks of what was
 * sent read the requests that the phone recorded.
 */
import { day, now } from '../../../backoffice/server/days';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const ranking = 'MiraBrelService.pkactivity.QueryVqPkActivityResultService';
const own = 'MiraBrelService.pkactivity.QueryVqPkActivityMyResultService';
const detail = 'MiraBrelService.pkactivity.QueryPkActivityDetailService';

/** Adds a sale of this clerk in the demo store, made just now. */
function sell(phone: TestPhone, clerkId: string, price: number): void {
  const { db } = phone.backoffice;
  // The copy keeps the demo bill itself unchanged. It needs at least one settled bill with a line
  // in store 101.
  const bill = structuredClone(db.bills.find(({ state, storeId }) => state === 'settled' && storeId === '101')!);
  bill.lines = [{ ...bill.lines[0]!, quantity: 1, price, isGift: false }];
  // The clerk holds the full share of a single unit, so the sale adds exactly `price` to her
  // result.
  db.bills.push({ ...bill, id: db.newId(), soldAt: now(), clerkShares: [{ clerkId, percent: 100 }] });
}

test('a clerk joins a contest, and her sales count in the ranking', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Bills in which clerk 3001 has any share go first. Her result then starts at 0, and the later
  // sale of 888 is also her total.
  db.bills = db.bills.filter(({ clerkShares }) => clerkShares.every(({ clerkId }) => clerkId !== '3001'));
  const contests = await phone.open('html/activity/pk_list', { title: 'PK活动' });
  const row = contests.locator('.row', { hasText: '本月销售之星' });
  await expect(row).toContainText('未报名');
  const page = await phone.opened('html/activity/pk_info', () => row.click());
  await expect(page.locator('.ranks .row').first()).toBeVisible();
  // Before she joins, there is no own row at all, rather than one with 0.
  await expect(page.locator('.own .row')).toHaveCount(0);
  await page.getByText('参加比赛').click();
  await expect(page.getByRole('button', { name: '已参赛' })).toBeDisabled();
  await expect(page.locator('.own')).toContainText('自己');
  await expect(page.locator('.own .value')).toHaveText('0');
  await phone.back();
  // The list is still the window opened at the start, so this also checks that joining reached it
  // from the details window.
  await expect(row).toContainText('已参赛');

  // The contest is opened again after the sale, because a ranking that is already open doesn't
  // reload by itself.
  sell(phone, '3001', 888);
  const again = await phone.opened('html/activity/pk_info', () => row.click());
  await expect(again.locator('.own .value')).toHaveText('888');
  await again.getByText('展开').click();
  await expect(again.locator('.ranks .row', { hasText: '林静怡' }).locator('.value')).toHaveText('888');

  const office = await phone.open('html/activity/pk_info', {
    user: 'office',
    title: 'PK活动详情',
    params: { comp_act_id: db.contests[0]!.id },
  });
  await expect(office.locator('.ranks .row').first()).toBeVisible();
  // Someone who isn't a clerk gets neither an own row nor a visible join button.
  await expect(office.locator('.own .row, .join:visible')).toHaveCount(0);
  // The office page has been opened by now, so a request for an own result from there would show
  // up here with another `user_id`.
  expect(phone.requests(own).every(({ user_id }) => user_id === '3001')).toBe(true);
});

test('each measure has its own columns, and a late answer of another one is dropped', async ({ phone }) => {
  // The keys are the ids of measures, which the pages send as `order_column`. Each row holds only
  // the fields of its own measure.
  const rows: Record<string, object> = {
    0: { sale_sum: 123456 },
    3: { finish_rate: '12.345' },
    4: { tb_rate: '0%' },
    7: { zg_bill: 'B9', high_bill_id: 'B9', high_sum: 900 },
    8: { zg_login: 5, login_sum: 5 },
  };
  // `comp_type` is out of order and contains 9, which no measure has. The tabs must still come as
  // 0, 3, 4, 7, 8.
  phone.answer(detail, () => ({
    title: '比赛',
    comp_obj_type: '1',
    comp_type: '8,0,4,3,7,9',
    beg_date: day(-1),
    end_date: day(1),
  }));
  const row = (code: string) => ({ rid: 4, depot_id: '102', depot_name: '城西店', ...rows[code] });
  // An empty own result belongs to nobody, so it adds no row to the page.
  phone.answer(own, () => ({}));
  // The second row has an empty `depot_id` and must disappear. The third is a real store without
  // values, so it gives one dash per column: one for most measures, two for 最高单.
  phone.answer(ranking, ({ text }) => [row(text('order_column')), { rid: 5, depot_id: '' }, { rid: 6, depot_id: '103' }]);
  const page = await phone.open('html/activity/pk_info', { title: 'PK活动详情', params: { comp_act_id: '1' } });
  await expect(page.locator('.measures .vektab')).toHaveText(['销售额', '完成率', '同比增长', '最高单', '登录次数']);
  await expect(page.getByRole('button', { name: '参加比赛' })).toBeHidden();
  // The first row is formatted by measure: 123456 becomes 12.3万, 12.345 becomes 12.35%, and a rate
  // of 0% becomes a dash.
  for (const [name, heads, values] of [
    ['销售额', ['销售额'], ['12.3万', '-']],
    ['完成率', ['完成率'], ['12.35%', '-']],
    ['同比增长', ['同比增长'], ['-', '-']],
    ['最高单', ['销售单号', '销售额'], ['B9', '900', '-', '-']],
    ['登录次数', ['登录次数'], ['5', '-']],
  ] as const) {
    await page.locator('.measures').getByText(name).click();
    await expect(page.locator('.ranks-head .value')).toHaveText([...heads]);
    await expect(page.locator('.ranks .value')).toHaveText([...values]);
  }

  // Only the answer for measure 0 is held back. It is released after the tab has moved on to 完成率,
  // so it arrives for a measure that is no longer chosen.
  const release = phone.hold(
    ranking,
    ({ text }) => text('order_column') === '0',
    () => [row('0')],
  );
  await page.locator('.measures').getByText('销售额').click();
  await page.locator('.measures').getByText('完成率').click();
  release();
  await expect(page.locator('.ranks')).toContainText('-');
  // The late row would read 12.3万, so this character would betray that it had replaced the newer
  // ranking.
  await expect(page.locator('.ranks')).not.toContainText('万');
});

test('a contest ends while it is looked at, and its long ranking unfolds', async ({ phone }) => {
  // The clock is replaced before the page opens, so that the page's timer and its dates follow it.
  // Noon lies between the start at 08:00 and the end at 12:30.
  await phone.top.clock.install({ time: new Date(`${day()}T12:00:00`) });
  phone.answer(detail, () => ({
    title: '比赛',
    comp_obj_type: '2',
    comp_type: '0',
    beg_date: `${day()} 08:00:00`,
    end_date: `${day()} 12:30:00`,
  }));
  phone.answer(ranking, () =>
    Array.from({ length: 12 }, (_, at) => ({ rid: at + 1, dealer_id: at + 1, dealer_name: `公司${at + 1}`, sale_sum: 9 })),
  );
  const page = await phone.open('html/activity/pk_info', { user: 'office', title: 'PK活动详情', params: { comp_act_id: '1' } });
  await expect(page.locator('.countdown')).toContainText('结束倒计时：');
  await expect(page.locator('.ranks .rank').nth(3)).toHaveText('4');
  // The first three places have no number as text; the fourth above is the first that does.
  await expect(page.locator('.ranks .rank').first()).toHaveText('');
  const shown = page.locator('.ranks .row:visible');
  await expect(shown).toHaveCount(10);
  await page.getByText('展开').click();
  await expect(shown).toHaveCount(12);
  await page.getByText('收起').click();
  await expect(shown).toHaveCount(10);
  // 31 minutes after noon is past the end at 12:30, so the next tick finds the contest over.
  await phone.top.clock.fastForward('31:00');
  await expect(page.locator('.countdown')).toHaveText('已结束');
});

test('an activity counts its readers and praises', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Without earlier comments and logs the counts start from nothing, and the first reader is
  // number 1.
  [db.comments, db.contentLogs] = [[], []];
  const open = (user: string) =>
    phone.open('html/activity/info', { user, title: '活动详情', params: { activity_id: db.activities[0]!.id } });
  const first = await open('clerk');
  await expect(first.locator('.reads')).toHaveText('阅读人数 1');
  await first.locator('.counts').getByLabel('赞').click();
  await expect(first.locator('.counts').getByLabel('赞')).toHaveText('1');
  await expect(first.locator('.vektabname').nth(1)).toHaveText('赞 1');
  await expect((await open('manager')).locator('.reads')).toHaveText('阅读人数 2');
  // The manager opens the activity a second time and the number stays 2: it counts readers, not
  // visits.
  await expect((await open('manager')).locator('.reads')).toHaveText('阅读人数 2');
});

test('activities are listed by state, and all of them by date', async ({ phone }) => {
  const service = 'MiraBrelService.activity.QueryActivityListService';
  const page = await phone.open('html/activity/list', { title: '活动列表', params: { dateType: '5' } });
  await page.getByText('全部', { exact: true }).click();
  // One request comes from the tab shown at first and one from the tap on 全部. The comparison below
  // needs both, in this order.
  await expect.poll(() => phone.requests(service).length).toBe(2);
  const year = new Date().getFullYear();
  expect(phone.requests(service)).toMatchObject([
    { select_type: '1', beg_date: '', end_date: '', depot_id: '101' },
    { select_type: '3', beg_date: `${year}-01-01 00:00:00`, end_date: `${year}-12-31 23:59:59` },
  ]);
});
