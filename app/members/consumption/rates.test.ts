/*
 * Follows a count of the six rates into its list of members and through the filter that changes
 * it. The main check is agreement: the number that was tapped, or chosen in the filter, must be
 * the total that the list shows. Other tests replace or refuse the server's answers to see how
 * zeros, empty replies and failures are drawn. The requests that were recorded show which count,
 * card type, period and order were asked for.
 */
import '../../core/ui/fixture';
import { expect, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const data = 'com.kelo.app.service.vipLdv.VipLdvDataQueryService';
const top = 'com.kelo.app.service.vipLdv.VipLdvTopQueryService';
const members = 'keloBrelService.service.vip.VipHomePageQueryService';
const list = 'html/vip/six_vip';

const last = (phone: TestPhone) => phone.requests(members).at(-1)!;

test('a count opens a list of that many members, to a clerk of the own ones', async ({ phone }) => {
  // One of the clerk's members with a silver card has bought nothing.
  const { members: all, bills } = phone.backoffice.db;
  const quiet = all.find(({ clerkId, cardTypeId }) => clerkId === '3001' && cardTypeId === '52')!;
  // Taking this member off the bills ensures that somebody with a silver card counts as not having
  // bought, for the clerk as well as for the manager.
  for (const bill of bills) if (bill.memberId === quiet.id) bill.memberId = '';
  const counts = [];
  for (const [user, role_id] of [
    ['manager', '2001'],
    ['clerk', '2002'],
  ] as const) {
    const page = await phone.open('html/vip/six_rate', { title: 'VIP六大率', user });
    const cells = page.locator('.table-body .table-row', { hasText: '银卡' }).locator('[tap]');
    await page.getByText('本年').click();
    await expect.poll(() => phone.requests(data).at(-1)).toMatchObject({ timetype: '3', role_id, depot_id: '101' });
    // The cells stand in the order of these codes, so the index of a code is also the index of its
    // cell.
    for (const [at, query_type] of ['10', '11', '12'].entries()) {
      // Zeros can't be tapped, so three cells with a tap mean that none of the counts is 0.
      await expect(cells).toHaveCount(3);
      const count = await cells.nth(at).textContent();
      const found = await phone.opened(list, () => cells.nth(at).click());
      await expect(found.locator('.total')).toHaveText(`${count} 位会员`);
      expect(last(phone)).toMatchObject({
        query_type,
        vip_card_id: '52',
        timetype: '3',
        role_id,
        order_by: '0',
        order_type: '1',
      });
      counts.push(Number(count));
      // The list must be closed first, because the next cell is on the page beneath it.
      await phone.back();
    }
  }
  // The manager's three counts come first and the clerk's follow. Indexes 2 and 5 are thus the
  // same count, "12", which must be larger for the whole store than for the clerk's own members.
  expect(counts[2]).toBeGreaterThan(counts[5]!);
});

test('nobody is behind a 0, and the report fails part by part', async ({ phone }) => {
  // Only the summary is refused. The table below it must still be drawn.
  phone.refuse(top, '没有权限');
  phone.answer(data, () => [{ viptype_id: '51', chu_vipcount: 0, not_180: '', mo_vipcount: 5, baoliu: '12.345%', zeng: '-' }]);
  const page = await phone.open('html/vip/six_rate', { title: 'VIP六大率' });
  await expect(page.locator('.top .failed')).toContainText('没有权限');
  // The first cell is empty because the row has no card type name. Both 0 and an empty count are
  // shown as they are but without a tap, which leaves 5 as the only one to open.
  await expect(page.locator('.table-body .table-row > div')).toHaveText(['', '0', '', '5', '12.345%', '-']);
  await expect(page.locator('.table-body [tap]')).toHaveText(['5']);
});

test('the filter counts anew for each kind of count, and holds once it is confirmed', async ({ phone }) => {
  const params = { filter_condition: '12', dateFilter: '1', card_id: '52', role_id: '2001' };
  const page = await phone.open(list, { title: '会员列表', user: 'manager', params });
  await expect(page.locator('.row').first()).toBeVisible();
  const panel = await phone.opened('html/vip/six_filter', () => page.getByText('筛选').click());
  const cards = panel.getByLabel('卡类型');
  await cards.getByText('普卡').click();
  // The text has to be taken before the other count is chosen, because the change in the chips'
  // numbers is the sign that they were drawn anew.
  const before = await cards.textContent();
  await panel.getByText('365天未购买人数').click();
  await expect.poll(() => cards.textContent()).not.toBe(before);
  await expect(cards.locator('.checked')).toHaveText(/普卡\(\d+\)/);
  const [count] = (await cards.locator('.checked').textContent())!.match(/\d+/)!;
  // The reply already holds the numbers for each kind of count, so the panel asks once and picks
  // another field when the kind changes.
  expect(phone.requests(data)).toHaveLength(1);
  // Until the choice is confirmed, the list behind the panel must go on asking for "12".
  expect(phone.requests(members).filter(({ query_type }) => query_type !== '12')).toEqual([]);
  await panel.getByText('确定').click();
  await expect(page.locator('.total')).toHaveText(`${count} 位会员`);
  expect(last(phone)).toMatchObject({ query_type: '11', vip_card_id: '51' });

  // With no card types, the panel offers a single chip that carries the card type chosen before.
  // Confirming it therefore changes the count to "10" and keeps "51".
  phone.answer(data, () => []);
  const empty = await phone.opened('html/vip/six_filter', () => page.getByText('筛选').click());
  await expect(empty.getByLabel('卡类型')).toHaveText('暂无数据');
  await empty.getByText('期初总人数').click();
  await empty.getByText('确定').click();
  await expect.poll(() => last(phone)).toMatchObject({ query_type: '10', vip_card_id: '51' });
});

test('a search is sent in capitals, an order turns, and who has no number is not called', async ({ phone }) => {
  const { db } = phone.backoffice;
  const member = db.members.find(({ storeId, cardTypeId }) => storeId === '101' && cardTypeId === '52')!;
  Object.assign(member, { mobile: '', cardNo: 'VIP00A', followerIds: ['3002'] });
  const params = { filter_condition: '12', dateFilter: '1', card_id: '52', role_id: '2001' };
  const page = await phone.open(list, { title: '会员列表', user: 'manager', params });
  await expect(page.locator('.row').first()).toBeVisible();
  // The small letters and the trailing space are deliberate: the box and the request must both end
  // up with "VIP00A".
  await typeIn(page.locator('.ipt'), 'vip00a ');
  await expect(page.locator('.row')).toHaveCount(1);
  await expect(page.locator('.ipt')).toHaveValue('VIP00A');
  expect(last(phone).paramName).toBe('VIP00A');
  await page.getByLabel('打电话').click();
  await phone.expectToast('操作失败,该会员暂无手机号');
  // No further window has opened, so the missing number led to the toast alone.
  expect(await phone.windows()).toEqual(['test']);

  const head = page.getByRole('button', { name: '最近消费' });
  await head.click();
  // Turning the order searches again with the text in the box, so the search term must still be in
  // the request.
  await expect.poll(() => last(phone)).toMatchObject({ order_by: '0', order_type: '0', paramName: 'VIP00A' });
  await page.getByRole('button', { name: '开卡日期' }).click();
  await expect.poll(() => last(phone)).toMatchObject({ order_by: '2', order_type: '1' });

  const detail = await phone.opened('html/vip/index', () => page.locator('.row-title').click());
  expect(await detail.evaluate(() => device.page.params)).toMatchObject({ vip_id: member.id, concern: '0', isShowBtns: false });
});
