/*
 * Tests the points record page in two editions, `base` and `vuq`, which ask different services.
 * The tests put changes into the phone's backoffice database or replace a service's answer, then
 * open the page and check its figures and the requests it made. Where the editions differ, a test
 * branches on `edition`: for field names, the shape of the answer, the type of the page index and
 * the tab with all changes.
 */
import { pointsRecord } from '../../../backoffice/promotions/points';
import { day } from '../../../backoffice/server/days';
import { Refusal } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';
import type { Records } from '../../../tools/tour';

const address = 'html/coupon/present';
const services = {
  base: 'miraBillsVipService.vip.archives.QueryPageVipScoreRecordByVip',
  vuq: 'mira-service-mobile/api/mobile/vip/sub/score',
};

/**
 * A member who never bought anything. For each number in `daysAgo` she has one change, made that many days ago and worth as
 * many points.
 */
function memberWith(db: Records, daysAgo: number[]) {
  // Her own `points` stays 0 whatever is added, so tests with this member can't compare it with
  // the sum of her record.
  const { id: memberId, storeId } = db.members.find(({ points }) => points === 0)!;
  for (const ago of daysAgo)
    db.pointsChanges.push({ id: db.newId(), memberId, storeId, billId: '', points: ago, date: day(-ago), reason: '活动赠送' });
  return { title: '目前积分', params: { vip_id: memberId } };
}

for (const [edition, service] of Object.entries(services)) {
  test(`${edition}: a tap on a member's points opens the record that adds up to them`, async ({ phone }) => {
    const { db } = phone.backoffice;
    // Fewer than 15 changes fit on the first page, so no scrolling is needed before adding up. At
    // least one deduction makes the sum depend on the signs.
    const member = db.members.find(({ id, points }) => {
      const changes = pointsRecord(db, id);
      return points > 0 && changes.length < 15 && changes.some((change) => change.points < 0);
    })!;
    const detail = await phone.open('html/vip/index', { edition, params: { vip_id: member.id } });
    await detail.locator('[tap="onScoreClick"]').click();
    const page = await phone.page(address);
    expect(await phone.windows()).toContain('present');
    // This edition opens on the last half year, which may leave out part of the sum.
    if (edition === 'vuq') await page.getByText('全部记录').click();
    const figures = page.locator('.row .figure');
    await expect(figures).toHaveCount(pointsRecord(db, member.id).length);
    // `Number` reads the plus sign but not a thousands comma: '+1,234' becomes '+1234', then 1234.
    expect((await figures.allTextContents()).reduce((sum, points) => sum + Number(points.replace(',', '')), 0)).toBe(
      member.points,
    );
    await expect(page.locator('.list')).toContainText(db.bills.find(({ memberId }) => memberId === member.id)!.code);
  });

  test(`${edition}: points are signed, and only deductions are red`, async ({ phone }) => {
    const field = edition === 'vuq' ? 'VIP_SCORE' : 'vip_score';
    // Zero counts as an addition, as a number or a string, while null leaves the figure empty
    // instead of '+0'.
    const rows = [120, 0, '0', -20, '-0.5', null].map((points) => ({ [field]: points }));
    phone.answer(service, () => (edition === 'vuq' ? { data: rows } : { v1: rows }));
    const page = await phone.open(address, { edition, params: { vip_id: '70001' } });
    await expect(page.locator('.row .figure')).toHaveText(['+120', '+0', '+0', '-20', '-0.5', '']);
    await expect(page.locator('.sp-ye-red')).toHaveText(['-20', '-0.5']);
  });

  test(`${edition}: the sixteenth change comes on scrolling, and nothing is asked after it`, async ({ phone }) => {
    // Points of 1 to 16 make each figure unique and newest first, and all 16 days lie within the
    // last half year, so the first tab of `vuq` shows them too.
    const days = Array.from({ length: 16 }, (_, at) => at + 1);
    const page = await phone.open(address, { edition, ...memberWith(phone.backoffice.db, days) });
    await page.getByText('+15', { exact: true }).scrollIntoViewIfNeeded();
    await expect(page.locator('.row .figure')).toHaveText(days.map((points) => `+${points}`));
    await page.getByText('+16', { exact: true }).scrollIntoViewIfNeeded();
    // Gives an unwanted third request time to go out. The array below must match in length, so
    // such a request would fail the test.
    await page.evaluate(() => new Promise((done) => setTimeout(done, 200)));
    expect(phone.requests(service)).toMatchObject(
      [1, 2].map((pageIndex) => ({ pageIndex: edition === 'vuq' ? `${pageIndex}` : pageIndex })),
    );
  });

  test(`${edition}: a failure is not taken for an empty record`, async ({ phone }) => {
    const opening = { edition, ...memberWith(phone.backoffice.db, []) };
    await expect((await phone.open(address, opening)).locator('.list')).toHaveText('暂无数据');
    // The opening stays the same as above; only the service's answer changes, so the two outcomes
    // can be told apart.
    phone.answer(service, () => {
      throw new Refusal('积分系统维护中');
    });
    await expect((await phone.open(address, opening)).locator('.nodata.failed')).toContainText('积分系统维护中');
  });
}

test('vuq: the last half year comes first, and all changes on the second tab', async ({ phone }) => {
  // 170 days lie within half a year and 200 days outside it.
  const page = await phone.open(address, { edition: 'vuq', ...memberWith(phone.backoffice.db, [200, 170]) });
  await expect(page.locator('.row .figure')).toHaveText(['+170']);
  await page.getByText('全部记录').click();
  await expect(page.locator('.row .figure')).toHaveText(['+170', '+200']);
  // The first tab asks with type 0 and the second with type 1, each from page 1.
  expect(phone.requests(services.vuq).map(({ type, pageIndex }) => `${type} ${pageIndex}`)).toEqual(['0 1', '1 1']);
  expect(phone.requests(services.base)).toEqual([]);
});
