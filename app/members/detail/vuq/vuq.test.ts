/*
 * Drives the `vuq` edition of the member page on a test phone. A test changes the backoffice's
 * data or the services' answers, opens the page, then checks the texts on the screen and often the
 * requests that the page has sent. Answers that the page needs while it loads have to be set
 * before `open`.
 */
import '../../../core/ui/fixture';
import { day } from '../../../../backoffice/server/days';
import { expect, tapAgain, test, wakeUp } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';
import { expectChart, newcomer, opened, regular, sell, thisYear } from '../fixture';

/**
 * The same text as `path` in `_years.ts`; the two have to change together.
 */
const path = 'mira-service-mobile/api/mobile/vip/sub';
const range = 'mira-service-mobile/api/mobile/vip/date';
const open = (phone: TestPhone, vip_id: string) => phone.open('html/vip/index', { edition: 'vuq', params: { vip_id } });

test('a sale shows in the history, the recent sales, the charts and the wardrobe', async ({ phone }) => {
  const { id } = newcomer(phone);
  let page = await open(phone, id);
  await expect(page.locator('.history .figure')).toHaveText(['0', '0', '0', '-']);
  await expect(page.locator('.figure.bill_fsums')).toHaveText('-');
  await expect(page.locator('#tab0')).toHaveText('无数据');

  sell(phone, id);
  // The first page was loaded before the sale, so the member is opened anew.
  page = await open(phone, id);
  await expect(page.locator('.history .figure')).toHaveText(['600', '1', '2', '0.75']);
  await expect(page.locator('.recent .row-side')).toHaveText('600元2件');
  // In 2026 this reads "2023 0，2024 0，2025 0，2026 600": the oldest year comes first, and a year
  // without a sale is drawn as 0.
  await expectChart(page, '.years', [3, 2, 1, 0].map((back) => `${thisYear - back} ${back ? 0 : 600}`).join('，'));
  await expectChart(page, '.months', /月 600$/);
  // Exactly one entry: a second one would bring another space, which `\S+` doesn't match.
  await expectChart(page, '.structure', /^\S+ 2$/);
  await expect(page.locator('#tab0 .row')).toHaveCount(2);
  expect(phone.requests('MiraBrelService.vip_purse.QueryVipPurseService')).toEqual([]);

  await page
    .locator('.wardrobe-years')
    .getByText(`${thisYear - 1}`)
    .click();
  await expect(page.locator('#tab0')).toHaveText('无数据');
  // Tapping the tab's name drops the chosen year, so both rows return.
  await page.getByText('衣橱').click();
  await expect(page.locator('#tab0 .row')).toHaveCount(2);

  await page.locator('.periods').getByText('去年').click();
  await expect(page.locator('.history .figure').first()).toHaveText('0');
  await page.getByText('购买记录').click();
  expect(await opened(phone, /^ordersFrame\d+$/)).toMatchObject({ year: '3', vip_id: id });
});

// The two ends: no earlier year at all, and more years than the chart takes. `count` below is
// min(5, 0 + 1) = 1 for the first and min(5, 7 + 1) = 5 for the second.
for (const [back, periods, chips, growth_rate, trend] of [
  [0, 1, 2, -0.125, 'down'],
  [7, 3, 4, 0.125, 'up'],
] as const) {
  test(`a store that looks ${back} years back`, async ({ phone }) => {
    phone.answer(range, () => back);
    phone.answer(`${path}/contrast`, () => [{ bill_fsums: 12345.4, avg_discount: '0', growth_rate }, { bill_fsums: 1 }]);
    const page = await open(phone, '70001');
    await expect(page.locator('.periods > *')).toHaveCount(periods);
    await expect(page.locator('.wardrobe-years > *')).toHaveCount(chips);
    const count = Math.min(5, back + 1);
    await expect(page.locator('.years-title')).toHaveText(`近${count}年消费`);
    // With one year the text is just that year and its sum, so the middle group is optional. With
    // five it starts four years ago and still has to end with this year.
    await expectChart(page, '.years', new RegExp(`^${thisYear - count + 1} (.*${thisYear} )?\\d+$`));
    // The sign of the rate shows in the class alone: -0.125 and 0.125 both read 12.5%.
    await expect(page.locator(`.trend.${trend}`)).toHaveText('12.5%');
    await expect(page.locator('.contrast .figure')).toHaveText(['12,345', '1']);
  });
}

test('without the years the wardrobe still shows, and the analysis can be asked for again', async ({ phone }) => {
  phone.refuse(range, '参数未配置');
  const page = await open(phone, regular(phone).id);
  await expect(page.locator('#tab0 .row').first()).toBeVisible();
  // `yearsOfStore` gives undefined after the refusal, and the request then leaves `date` out.
  expect(phone.requests(`${path}/wardrobe`)[0]).not.toHaveProperty('date');
  phone.answer(range, () => 2);
  await page.locator('.analysis').getByText('重试').click();
  await expect(page.locator('.years-title')).toHaveText('近3年消费');
});

test('one filter serves both tabs of goods, and a dismissed panel changes nothing', async ({ phone }) => {
  const page = await open(phone, regular(phone).id);
  // Plays the filter panel's part: sends the event that carries the panel's answer, then closes
  // its frame. The poll keeps the event from being sent before the page has opened the panel.
  const filter = async (name: string, answer: unknown) => {
    await tapAgain(page.locator('.vektabcontent.active').getByText('筛选'));
    await expect.poll(() => page.evaluate(() => device.windows.frameNames())).toContain(name);
    await page.evaluate(
      ([frame, data]) => {
        core.VekApiUI.sendEvent(`on${frame}Choosed`, data);
        device.windows.closeFrame(frame);
      },
      [name, answer] as const,
    );
  };
  await filter('clothesSearchFilter', { classCode: 'none' });
  await expect(page.locator('#tab0')).toHaveText('无数据');
  await page.getByText('为TA推荐').click();
  await expect(page.locator('#tab1')).toHaveText('无数据');
  // -1 is the answer of a panel that was closed without a choice.
  await filter('clothesCommandSearchFilter', -1);
  await page.getByText('衣橱').click();
  await expect(page.locator('#tab0')).toHaveText('无数据');
  // Matching an array compares its length too, so there was one request in all: the filter chosen
  // in the wardrobe also served the recommendations, and the dismissed panel sent nothing.
  expect(phone.requests(`${path}/choosed`)).toMatchObject([{ classCode: 'none' }]);
});

test('care records go by dates and show their remarks; the 365 tile counts what is open', async ({ phone }) => {
  const her = regular(phone);
  const { db } = phone.backoffice;
  db.careRecords = [];
  const recent = db.yearCareRecords.filter(({ memberId }) => memberId === her.id)[1]!;
  Object.assign(recent, { clerkId: '3001', laterRemarks: Array.from({ length: 10 }, () => '好') });
  // `find` gives her first record, thus another one than `recent`, which is her second.
  db.yearCareRecords.find(({ memberId }) => memberId === her.id)!.clerkId = '3002';
  const page = await open(phone, her.id);
  await expect(page.locator('[type="full_service"] .menu-num')).toHaveText('2');

  await page.getByText('维护纪录').click();
  const rows = page.locator('#tab3 .row');
  await expect(rows).toHaveText([/【备注09】好【备注10】好/]);
  await page.locator('.vektabcontent.active').getByText('全部').click();
  await expect(rows).toHaveCount(2);
  const [month, all] = phone.requests(`${path}/task`);
  expect(month).toMatchObject({ endDate: `${day()} 23:59:59` });
  expect(all).not.toHaveProperty('begDate');

  // A click fails when several elements match, so just one of the two rows may have a button. The
  // id below shows that it is the row of `recent`; the other record has another clerk.
  await rows.getByRole('button').click();
  expect(await opened(phone, 'vipConcernRemark')).toMatchObject({ record: { wh_id: recent.id } });
  recent.laterRemarks.push('再约');
  await page.evaluate(() => core.VekApiUI.sendEvent('onvipConcernRemarkEdit'));
  await expect(rows.first()).toContainText('【备注11】再约');

  await phone.back();
  await page.locator('.vektabcontent.active').getByText('近一月').click();
  await wakeUp(phone, `${day(1)}T09:00:00`);
  await expect.poll(() => phone.requests(`${path}/task`).at(-1)).toMatchObject({ endDate: `${day(1)} 23:59:59` });

  // A count that can't be read shows as "?", whereas a count of nothing open leaves the tile
  // empty, as the next test checks.
  phone.refuse('mira-service-mobile/api/mobile/vip365/index/vip/count');
  await expect((await open(phone, her.id)).locator('[type="full_service"] .menu-num')).toHaveText('?');
});

test('who comes back to a member sees what she has spent and what is still open', async ({ phone }) => {
  const her = regular(phone);
  const page = await open(phone, her.id);
  const points = page.locator('.figure.vip_score');
  const open365 = page.locator('[type="full_service"] .menu-num');
  await expect(points).toHaveText(/\d/);
  // Both numbers have to be on the screen before the page is left, or the changes below wouldn't
  // prove that it reads them again on return.
  await expect(open365).toHaveText(/\d/);
  await page.getByText('维护纪录').click();

  await phone.opened('html/vip/infos', () => page.getByText('专属档案').click());
  her.points = 0;
  her.mobile = '13900000042';
  phone.backoffice.db.yearCareRecords = [];
  phone.backoffice.db.yearCareTasks = [];
  await phone.back();
  await expect(points).toHaveText('0');
  await expect(open365).toHaveText('');
  // The tab opened before leaving is still active, so coming back renews the numbers without
  // starting the page over.
  await expect(page.locator('.vektab.active')).toHaveText('维护纪录');
  const message = await phone.opened('html/vip/choose_sms_template', () => page.getByText('发短信').click());
  await expect(message.getByText(her.mobile)).toBeVisible();
});
