/*
 * Drives the member list through an opener and, in one edition, alone. What is tapped and typed is
 * compared with the last request the service received and with the record that comes back. The
 * openers ask for the window 'base' and name the list as its content, so the tests work the list
 * page and not the window around it.
 */
import { expect, test, typeIn } from '../../../../tools/testing';

const service = 'keloBrelService.service.vip.VipHomePageQueryService';

test('a member is found by condition, card type, order and name', async ({ phone }) => {
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ code }) => code === 'clerk')!;
  const own = db.members.filter(({ clerkId, storeId }) => clerkId === clerk.id && storeId === '101');
  // Three of the clerk's own members with card type 52 are marked as followed, so the two filters
  // together must leave exactly three rows.
  const followed = own.filter(({ cardTypeId }) => cardTypeId === '52').slice(0, 3);
  for (const member of followed) member.followerIds = [clerk.id];
  const page = await phone.open('html/trial/openers');
  const answer = page.evaluate(() =>
    core.VekApiUI.ask({
      url: 'base',
      name: 'shop_vip',
      inWindow: true,
      eventName: 'ON_SHOP_VIP_CHOOSE',
      params: { title: '选择VIP', content: 'html/shop/vip_list' },
    }),
  );
  const list = await phone.page('html/shop/vip_list');
  for (const filter of ['我关注的', '银卡']) {
    await list.getByText('筛选').click();
    await list.locator('.filter').getByText(filter).click();
  }
  await expect(list.locator('.row')).toHaveCount(3);
  await list.getByText('RFIM评分').click();
  // The second tap turns the order round; the request below then carries order_type 0, which
  // getOrder gives for a raise of 1.
  await list.getByText('RFIM评分').click();
  await typeIn(list.locator('.ipt'), ` ${followed[1].mobile} `);
  await expect(list.locator('.row')).toHaveCount(1);
  expect(phone.requests(service).at(-1)).toMatchObject({
    pageindex: '1',
    pagesize: '10',
    query_type: '1',
    vip_card_id: '52',
    order_by: '1',
    order_type: '0',
    paramName: followed[1].mobile,
    depot_id: '101',
  });
  // The app's member lists begin with this order too.
  const kept = await page.evaluate(() => device.store.get('index_vip_order'));
  expect(JSON.parse(kept!)).toEqual({ order_by: '1', order_type: '0' });
  await list.locator('.row').click();
  expect(await answer).toMatchObject({ vip_id: followed[1].id, card_id: followed[1].cardNo });
});

test('an opener may take one member after the other', async ({ phone }) => {
  const page = await phone.open('html/trial/openers');
  const answers = page.evaluate(
    () =>
      new Promise((resolve) => {
        // push returns the new length, so the promise settles at the third member. The Set counts
        // different ids, and a size of 3 means that no member was answered twice.
        const members: string[] = [];
        void core.VekApiUI.ask(
          {
            url: 'base',
            name: 'shop_vip',
            inWindow: true,
            eventName: 'ON_SHOP_VIP_CHOOSE',
            params: { title: '选择VIP', content: 'html/presale/vip_list', isClose: '0' },
          },
          ({ vip_id }) => members.push(vip_id) === 3 && resolve(new Set(members).size),
        );
      }),
  );
  const list = await phone.page('html/presale/vip_list');
  for (const at of [0, 1, 2]) await list.locator('.row').nth(at).click();
  expect(await answers).toBe(3);
});

test('one edition lists members by groups and leads to their page', async ({ phone }) => {
  const list = await phone.open('html/shop/vip_list', { edition: 'vuq', title: '选择VIP' });
  await list.getByText('未消费').click();
  await expect(list.locator('.row').first()).toContainText('¥0');
  // Until the list has loaded the total is '--', which Number turns into NaN, and that would fail
  // the next check.
  const total = await list.locator('#total').textContent();
  expect(Number(total)).toBeGreaterThan(0);
  const year = new Date().getFullYear();
  // The dates run from three years back to this year, for example 2021,2024 when the year is 2024.
  expect(phone.requests('mira-service-mobile/api/mobile/vip/list').at(-1)).toMatchObject({
    queryType: '3',
    date: `${year - 3},${year}`,
    orderBy: '0',
    orderType: '1',
  });
  await list.locator('.row').first().getByText('详情').click();
  await expect.poll(() => phone.windows()).toContain('vipDetailWin');
});
