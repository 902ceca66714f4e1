/*
 * Drives the pages for sending coupons on a test phone, and checks both the requests that they
 * make and the coupons that end up in `db`. The first test follows the whole path from the search
 * to the refreshed list. The others cover a missing card, a lost answer and a chooser that stays
 * open between two members.
 */
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';

const issuing = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Input_IssueCouponToVip';

test('a clerk finds a member and sends her a coupon', async ({ phone }) => {
  const { db } = phone.backoffice;
  // She needs a card number, because the sending page refuses members without one.
  const member = db.members.find(({ storeId, cardNo }) => storeId === '101' && cardNo)!;
  const finder = await phone.open('html/coupon/vip_index', { title: '发优惠券' });
  const box = finder.getByPlaceholder('手机号、卡号或姓名');
  await typeIn(box, member.mobile);
  const page = await phone.opened('html/coupon/send_coupons', () => finder.getByText(member.name).click());
  // Typing the number and opening the member may cost one search in all.
  expect(phone.requests('keloBrelService.service.vip.PageQueryVipListWithoutDepotService')).toHaveLength(1);

  await page.getByText('礼品券').click();
  const row = page.locator('.row', { hasText: '到店礼丝巾券' });
  await expect(row).toContainText('截止日期');
  const query = phone.requests('miraBillsVipService.vip.coupon.QueryCouponInfoService').at(-1);
  // 4 is the code of the gift tab, and a change of tab starts again at page 1.
  expect(query).toMatchObject({ coupon_sort: 4, query_value: member.id, pageindex: 1 });
  await row.getByText('发券').click();
  await reply(phone, '是否确定发券?');
  const done = await phone.page('html/coupon/coupon_success');
  expect(db.coupons.at(-1)).toMatchObject({ memberId: member.id, storeId: '101' });

  // Counted before the return, so that the slice below holds only what the return causes: one
  // query, still for the gift tab.
  const asked = phone.requests('miraBillsVipService.vip.coupon.QueryCouponInfoService').length;
  await done.getByText('返回').click();
  await expect
    .poll(() => phone.requests('miraBillsVipService.vip.coupon.QueryCouponInfoService').slice(asked))
    .toMatchObject([{ coupon_sort: 4 }]);
});

test('nobody gets a coupon twice or by mistake', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id: vip_id, cardNo: vip_card } = db.members[0]!;
  const withoutCard = await phone.open('html/coupon/send_coupons', { title: '发优惠券', params: { vip_id, vip_card: '' } });
  await withoutCard.getByText('发券').first().click();
  await phone.expectToast('无卡编号');
  expect(phone.requests(issuing)).toEqual([]);

  const before = db.coupons.length;
  const page = await phone.open('html/coupon/send_coupons', { title: '发优惠券', params: { vip_id, vip_card } });
  // The coupon is stored but the page gets no answer, so it can't tell whether the sending worked.
  phone.lose(issuing, 'answer');
  await page.getByText('发券').first().click();
  await reply(phone, '是否确定发券?');
  const held = await phone.opened('html/vip/vip_coupons', () => reply(phone, '优惠券可能已经发出', '去核对'));
  await expect(held.getByText(db.coupons.at(-1)!.code)).toBeVisible();
  await phone.back();
  // Another tap after the unclear sending must ask first. As the clerk cancels, `db` holds just
  // the one new coupon.
  await tapAgain(page.getByText('发券').first());
  await reply(phone, '仍要再提交一次吗', '取消');
  expect(db.coupons).toHaveLength(before + 1);
});

test('the chooser stays, so that one member is served after the other', async ({ phone }) => {
  const finder = await phone.open('html/coupon/vip_index', { title: '发优惠券' });
  const chooser = await phone.opened('html/shop/vip_list', () => finder.getByText('选会员').click());
  for (const at of [0, 1]) {
    await phone.opened('html/coupon/send_coupons', () => chooser.locator('.row').nth(at).click());
    await phone.back();
    // The sending window must be gone before the next row is tapped, while the chooser's window
    // has to remain.
    await expect.poll(() => phone.windows()).not.toContain('send_coupons');
    expect(await phone.windows()).toContain('shop_vip');
  }
});
