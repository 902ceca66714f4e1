/*
 * Checks the coupon pages of three editions. `base` and `vuq` run through the same two tests, each
 * with its own services and wording of amounts, while `tkw` has a page and a test of its own. Tabs
 * and counts are checked against the coupons stored in the test back office, wordings against
 * made-up coupons.
 */
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';

const address = 'html/vip/vip_coupons';
const vuq = 'mira-service-mobile/api/mobile/vip/sub/coupon';
const base = 'keloBrelService.service.vip';

for (const [edition, listed, counted, worths] of [
  ['base', `${base}.PageQueryVipCouponListService`, `${base}.QueryVipCouponNumsService`, ['8.55折', '7折', '半价', '50元']],
  ['vuq', `${vuq}/list`, `${vuq}/num`, ['8.55折', '7折', '半价', '￥50']],
] as const) {
  test(`${edition}: each tab counts what it lists, and the first what the member's page says`, async ({ phone }) => {
    const own = phone.backoffice.db.coupons.filter(({ memberId }) => memberId === '70001');
    // Three used coupons, set before any page opens, give the 3 that the second tab must count and
    // list.
    for (const coupon of own.slice(0, 3)) coupon.usedAt = day();
    const detail = await phone.open('html/vip/index', { edition, params: { vip_id: '70001' } });
    // Read from the member's page rather than written down here, so the two pages are compared
    // with each other.
    const usable = await detail.locator('.figure.total').innerText();
    await detail.locator('.figure.total').click();
    const page = await phone.page(address);
    await expect(page.locator('.vektab')).toHaveText([`待使用(${usable})`, '已使用(3)', '已过期(2)']);
    for (const [at, count] of [Number(usable), 3, 2].entries()) {
      await page.locator('.vektab').nth(at).click();
      await expect(page.locator('.coupon')).toHaveCount(count);
      // `at` is 0 for the first tab, where no coupon may look used up; in the other two every one
      // must.
      await expect(page.locator('.coupon.over')).toHaveCount(at ? count : 0);
    }
    // The counts are asked for once, however many tabs are opened.
    expect(phone.requests(counted)).toHaveLength(1);
  });

  test(`${edition}: values and periods are worded, and counts that failed are not 0`, async ({ phone }) => {
    phone.refuse(counted);
    phone.answer(listed, (ask) =>
      ask.page([
        { COUPON_SORT: '折扣券', COUPON_VALUE: 0.855, BEG_DATE: '2024-01-02', END_DATE: '2024-03-04', coupon_code: 'A' },
        { COUPON_SORT: '折扣券', COUPON_VALUE: '0.7', BEG_DATE: '2024-01-02' },
        { COUPON_SORT: '折扣券', COUPON_VALUE: '半价', END_DATE: '2024-03-04' },
        { COUPON_SORT: '现金券', COUPON_VALUE: 50, COUPON_REMARK: '不找零' },
      ]),
    );
    // `coupon_codes` names the coupon that is ticked from the start, and a tap takes the tick
    // away.
    const page = await phone.open(address, { edition, params: { vip_id: '70001', coupon_codes: 'A' } });
    await expect(page.locator('.worth .figure')).toHaveText([...worths]);
    // A period may lack its start, its end or both.
    await expect(page.locator('.row-line')).toHaveText(['2024.01.02 ~ 2024.03.04', '2024.01.02', '~ 2024.03.04', '']);
    await page.locator('.tick.checked').click();
    await expect(page.locator('.checked')).toHaveCount(0);
    if (edition === 'vuq') {
      await page.getByText('使用说明').click();
      await expect(page.getByText('不找零')).toBeVisible();
    }
    await phone.expectToast('获取数值失败');
    phone.answer(counted, findService(counted)!.handler);
    // After a failure the label has "-" for the count, and a tap on the tab brings the real
    // number.
    await page.getByText('已过期(-)').click();
    await expect(page.getByText('已过期(2)')).toBeVisible();
  });
}

test('tkw: the last day alone decides whether a coupon has run out', async ({ phone }) => {
  // Each case pairs a coupon with the text it must show. Thirty days from 2024-01-10 end on
  // 2024-02-09. A coupon without a number of days has no last day and stays unused. One whose
  // deadline is today at 00:00 is still good, and one that was used says so even though its end
  // has passed.
  const cases = [
    [
      { coupon_validate_type: '按有效天数', coupon_issue_date: '2024-01-10', coupon_validity: 30 },
      /已过期\s*2024.01.10至2024.02.09/,
    ],
    [
      { coupon_validate_type: 0, coupon_issue_date: '2024-01-10', coupon_validity: '', coupontype_sort: 2 },
      /折扣券\s*未使用\s*$/,
    ],
    [{ coupon_validate_type: '1', deadline: day(-1) }, /已过期\s*$/],
    [{ coupon_validate_type: '1', deadline: `${day()} 00:00:00`, COUPON_VALUE: 12.346 }, /12.35\s*未使用/],
    [{ coupon_validate_type: '2', coupon_valid_enddate: day(-9), COUPON_STATE: '', COUPON_USED: '1' }, /已使用/],
  ] as const;
  // Only the list of unused coupons gets the cases, so the last tab must come out empty.
  phone.answer('MiraBrelService.Vip.QueryVipDiscountCouponService', (ask) =>
    ask.page(ask.text('coupon_used') === '0' ? cases.map(([coupon]) => coupon) : []),
  );
  const page = await phone.open('html/vip/coupon/list', { edition: 'tkw', params: { vip_id: '70001' } });
  await expect(page.locator('.coupon')).toHaveText(cases.map(([, shown]) => shown));
  await page.locator('.vektab').last().click();
  await expect(page.locator('.list')).toHaveText('暂无数据');
});
