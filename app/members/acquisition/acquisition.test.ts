/*
 * Tests the acquisition pages on a simulated phone whose back office can refuse, replace or hold
 * the answers of a service. The tests about one scheme start in the list through openScheme and
 * follow the clerk to sharing and to the ranking; those about the analysis page open it directly
 * and feed it small rankings made by clerk. Expected values come from figures read off another
 * page, from recorded requests, or from rows made up in the test.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../backoffice/server/days';
import { choose, expect, test, typeIn } from '../../../tools/testing';
import { tapAgain, type TestPhone } from '../../../tools/testing/phone';

const path = 'mira-service-bills/api/bills/vip/expand/coupon/app';
const share = `${path}/save/share/wechat`;
const shop = 'keloBrelService.service.wechatshop.QueryDepotVipUrlService';
const all = `${path}/page/query/analysis/rank/all`;

/** Opens a scheme from the list. */
async function openScheme(phone: TestPhone, name = '新季上新 邀新有礼'): Promise<{ list: Frame; detail: Frame }> {
  // The detail page ignores a tap on sharing until its scheme has been read, so callers get the
  // frame only after the name is shown.
  const list = await phone.open('html/vip/pull/vip_new', { title: '会员拉新' });
  const detail = await phone.opened('html/vip/pull/vip_new_detail', () => list.getByText(name).click());
  await expect(detail.locator('.scheme .card-title')).toHaveText(name);
  return { list, detail };
}

/**
 * textContent reads once and doesn't wait for a value, so the figures must be visible before this
 * is called.
 */
const figure = (detail: Frame, name: string) =>
  detail.locator('.results .figures > div', { hasText: name }).locator('.figure').textContent();

test('a clerk shares a scheme, and finds her results in the ranking', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { detail } = await openScheme(phone);
  await expect(detail.locator('.results .figures')).toBeVisible();
  const [rank, sold, bills] = [
    await figure(detail, '店内排名'),
    await figure(detail, '销售额'),
    await figure(detail, '销售单数'),
  ];
  const ranking = await phone.opened('html/vip/pull/vip_sort', () => detail.getByText('拉新排名').click());
  const own = ranking.locator('.list .common-list-item', { hasText: '林静怡' });
  // The clerk stands in the list twice: her own place is put before the first page of rows, and
  // the server's rows contain her as well. Both must show the same rank, sales and bills.
  await expect(own).toHaveCount(2);
  for (const row of await own.all()) {
    await expect(row.locator('.rank')).toHaveText(rank!);
    await expect(row.locator('> .common-list-item-col:not(.left-col)')).toHaveText([sold!, bills!]);
  }
  await expect(own.first()).toContainText('自己');
  await ranking.getByText('全国排行').click();
  await expect(own.first().locator('.rank')).toHaveText((await figure(detail, '全国排名'))!);
  await expect(own.first().locator('.row-line')).toHaveCount(0);
  await expect(ranking.locator('.list .row-line').first()).toBeVisible();
  await phone.back();

  // Counted before the share, so that the test proves exactly one new entry whatever the records
  // held at the start.
  const before = db.schemeShares.length;
  const chooser = await phone.opened('html/UI/share_type', () => detail.getByText('分享到微信').click());
  // The detail page shares with hideCopy, so the chooser must not offer copying.
  await expect(chooser.getByText('复制')).toHaveCount(0);
  const { shareObj } = await chooser.evaluate(() => device.page.params);
  expect(shareObj).toMatchObject({ title: '林静怡的分享', description: '好友入会即送30元券，新品到店先试先得' });
  // The parameters are matched in the order in which the page builds its query, so reordering them
  // there fails here.
  expect(shareObj.contentUrl).toMatch(
    /\/shop\/app\/index\.php\?appid=gh_\d+&c=entry&m=mycard&do=mobile&r=member\.kelocoupon\.share&scheme_id=8801&depot_id=101&clerk_id=3001$/,
  );
  await chooser.getByText('微信好友').click();
  await phone.top.getByText('已发送').click();
  await phone.expectToast('分享成功');
  await expect.poll(() => db.schemeShares.length).toBe(before + 1);
  expect(db.schemeShares.at(-1)).toMatchObject({ schemeId: '8801', clerkId: '3001', storeId: '101', sharedOn: day() });
  // A share that was counted closes the detail page and sends 'refresh'. The list then asks again,
  // which makes two page requests: one on opening, one after the share.
  await expect.poll(() => phone.windows()).not.toContain('vip_new_detail');
  await expect.poll(() => phone.backoffice.requests.filter(({ name }) => name.startsWith(`${path}/query/page/`)).length).toBe(2);
});

test('a share that was not counted leaves the scheme open, and a store without a shop shares nothing', async ({ phone }) => {
  phone.refuse(share, '方案已停用');
  const { detail } = await openScheme(phone);
  const chooser = await phone.opened('html/UI/share_type', () => detail.getByText('分享到微信').click());
  await chooser.getByText('微信好友').click();
  await phone.top.getByText('已发送').click();
  await phone.expectToast('方案已停用');
  // The window closes only after a successful save, so a refusal must leave it in place.
  expect(await phone.windows()).toContain('vip_new_detail');

  // An empty answer yields no shop address. The page then explains this in a toast and stops
  // before the chooser opens, so the windows stay as they were.
  phone.answer(shop, () => []);
  const windows = await phone.windows();
  await tapAgain(detail.getByText('分享到微信'));
  await phone.expectToast('当前店铺尚未配置店铺分组，或所在店铺分组尚未配置关注渠道，或尚未配置公众号档案（微会员地址）');
  expect(await phone.windows()).toEqual(windows);
});

test('schemes are found by name, and nobody searches for nothing', async ({ phone }) => {
  const list = await phone.open('html/vip/pull/vip_new', { title: '会员拉新' });
  const cards = list.locator('.list .card');
  const box = list.locator('.ipt');
  await expect(cards).toHaveCount(4);
  await expect(cards.locator('.tag')).toHaveText(['进行中', '进行中', '已结束', '已结束']);
  // The box is still empty here, so Enter brings only the toast and the four cards remain.
  await box.press('Enter');
  await phone.expectToast('请输入有效的关键词');
  await expect(cards).toHaveCount(4);
  // The spaces around the word check that the search text is trimmed before it is sent.
  await typeIn(box, ' 周年庆 ');
  await expect(cards).toHaveCount(1);
  await list.getByLabel('清空').click();
  await expect(cards).toHaveCount(4);
});

test('rules that are no encoded text are shown as they came, and run nothing', async ({ phone }) => {
  // The "%" before "<" starts no valid escape, so decoding the whole text strictly would fail. The
  // valid escapes at the end must still become 现金, and the image must vanish: if its onerror ran,
  // the body would be gone and the next check would find nothing.
  phone.answer(`${path}/query/8801`, () => ({
    scheme_id: '8801',
    scheme_name: '新季上新 邀新有礼',
    award_desc: '奖励50%<img src="x" onerror="document.body.remove()">%E7%8E%B0%E9%87%91',
  }));
  const { detail } = await openScheme(phone);
  await expect(detail.locator('.award')).toHaveText('奖励50%现金');
  // The answer has no scheme_state, and whatever isn't '1' is shown as 已结束.
  await expect(detail.locator('.scheme .tag')).toHaveText('已结束');
});

/**
 * newVipNum repeats the rank. saleSums is unknown so that a test can also pass '-', as a server
 * may send for no figure.
 */
const clerk = (rankId: number, clerkName: string, saleSums: unknown = 100) => ({
  rankId,
  clerkName,
  saleSums,
  newVipNum: rankId,
});

test('podium and header belong to what was asked last', async ({ phone }) => {
  // Two clerks share rank 2, so nobody has rank 3. The podium is drawn in the order 2, 1, 3: it
  // takes 乙 as the first with rank 2 and leaves the third place without a name.
  const clerks = [clerk(1, '甲', 300), clerk(2, '乙', 200), clerk(2, '丙', 200), clerk(4, '丁', '-')];
  phone.answer(all, () => ({ data: clerks, total: 4, summary: clerks[1] }));
  const page = await phone.open('html/vip/pull/vip_new_analysis', { title: '会员拉新分析' });
  const [places, own] = [page.locator('.podium .place-name'), page.locator('.results .main .figure')];
  await expect(places).toHaveText(['乙', '甲', '']);
  await expect(own).toHaveText('¥200');
  // The first tag is on the added own row, the second on 乙 among the server's rows. 丙 has the same
  // rank but another name, so she gets none.
  await expect(page.locator('.list .tag')).toHaveText(['自己', '我的名次']);

  // Only 丙 and 丁 are left. With fewer than three clerks just the first place is drawn, and as
  // nobody has rank 1 its name is empty.
  phone.answer(all, () => ({ data: clerks.slice(2), total: 2, summary: clerks[3] }));
  await page.getByText('本周').click();
  await expect(places).toHaveText(['']);
  await expect(own).toHaveText('-');
  phone.answer(all, () => ({ data: [], total: 0 }));
  await page.getByText('本月').click();
  await expect(page.getByText('暂无数据')).toBeVisible();
  await expect(places).toHaveCount(0);
  await expect(own).toHaveText('-');
});

test('nothing of another period stands beside the ranking, whether its answer is late or never comes', async ({ phone }) => {
  const ofDay = [clerk(1, '甲', 300), clerk(2, '乙', 200), clerk(3, '丙', 100)];
  const ofMonth = [clerk(1, '丁', 8066)];
  // Tells a longer period from a single day, whose start and end are equal. Only requests for
  // longer periods are held back.
  const isLong = ({ text }: { text: (name: string) => string }) => text('startTime') !== text('endTime');
  const release = phone.hold(all, isLong, (ask) => {
    const clerks = isLong(ask) ? ofMonth : ofDay;
    return { data: clerks, total: clerks.length, summary: clerks[0] };
  });
  const page = await phone.open('html/vip/pull/vip_new_analysis', { title: '会员拉新分析' });
  const [places, own] = [page.locator('.podium .place-name'), page.locator('.results .main .figure')];
  await expect(own).toHaveText('¥300');
  await page.getByText('本月').click();
  // While the month's answer is held, the figure of the day must already be gone.
  await expect(own).toHaveText('-');
  await page.getByText('今日').click();
  await expect(own).toHaveText('¥300');
  // The wait starts before release, or the late answer could arrive unnoticed. Once it has
  // finished, the day's list and ¥300 must still stand, not the month's 8066.
  const late = phone.top.waitForResponse((response) => /microservice/i.test(response.url()));
  release();
  await (await late).finished();
  await expect(page.locator('.list')).toContainText('甲');
  await expect(own).toHaveText('¥300');

  phone.refuse(all, '统计繁忙');
  await page.getByText('本周').click();
  await expect(page.getByText('统计繁忙')).toBeVisible();
  await expect(places).toHaveCount(0);
  // Seven figures: the six counts and the sales.
  await expect(page.locator('.results .figure')).toHaveText(Array(7).fill('-'));
});

test('a kind and a scheme choose the ranking', async ({ phone }) => {
  const page = await phone.open('html/vip/pull/vip_new_analysis', { title: '会员拉新分析' });
  // Writes each request as type and scheme, so '0,' means sales for all schemes and '1,8803' new
  // members for one scheme.
  const asked = () => phone.requests(all).map(({ type, schemeId }) => [type, schemeId].join());
  await expect(page.locator('.list .common-list-item').first()).toBeVisible();
  const kind = page.locator('.kinds').getByText('新会员');
  await kind.click();
  await expect(page.locator('.common-list-header')).toContainText('新会员');
  // A tap on the kind that is already active asks again, hence the second '1,' below.
  await tapAgain(kind);
  await expect.poll(asked).toEqual(['0,', '1,', '1,']);
  await page.getByText('筛选').click();
  await choose(phone, '换季招新');
  await expect(page.locator('.scheme-name')).toHaveText('换季招新');
  await expect.poll(asked).toEqual(['0,', '1,', '1,', '1,8803']);
  expect(phone.requests(all).at(-1)).toMatchObject({ startTime: day(), endTime: day(), depotId: '101', userId: '3001' });
});
