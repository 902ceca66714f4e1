/*
 * These tests check how members are chosen from the pool or from a clerk's list and given to
 * another clerk. They compare three things: what the page shows, what it sends, and who is the
 * clerk of a member in `phone.backoffice.db` afterwards. Many expected numbers are computed from
 * those records before the action, because the action itself changes `clerkId`. The tests also
 * disturb the course, by refusing, holding or losing an answer or by changing a record behind the
 * page, to see that the choice never outlives the list it was made from. The editions vuq and tkw
 * have tests of their own, since they ask other services or offer less.
 */
import { day } from '../../../backoffice/server/days';
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import { filterBy } from '../list/fixture';
import { idsIn, openAllocation, rowIn } from './fixture';

const vip = 'keloBrelService.service.vip';
const common = 'mira-service-mobile/api/mobile/vipcommon';

test('all of the pool are chosen, also whom nobody has scrolled to, until the list is another', async ({ phone }) => {
  const service = `${vip}.VipCommonPoolQueryDepoterService`;
  const page = await openAllocation(phone);
  const [first] = await idsIn(page, '#pool');
  // The pool of a store is its members without a clerk. Counting them in the records gives a
  // number that doesn't depend on how many rows the page has loaded.
  const total = phone.backoffice.db.members.filter(({ storeId, clerkId }) => storeId === '101' && !clerkId).length;

  // The refusal lasts until `mend` is called, so the same tap can be tried again afterwards.
  const mend = phone.refuse(service, '会员库维护中');
  await page.getByText('全选').click();
  await phone.expectToast('会员库维护中');
  // A failed request for all members must not leave the loaded rows ticked as if it had worked.
  await expect(page.locator('.tick.checked')).toHaveCount(0);
  mend();

  // Text that is still being typed changes neither the list nor the members that the manager gives away.
  await page.locator('.ipt').fill('没有这个人');
  await tapAgain(page.getByText('全选'));
  // The button counts the whole pool although the box holds a name that nobody has, because the
  // list keeps to the text it was last searched for.
  await expect(page.getByText(`下一步（${total}）`)).toBeVisible();
  await page.locator('#pool .row').last().scrollIntoViewIfNeeded();
  // Rows come ten to a page, so index 14 exists only once the second page is there. This wait must
  // stand before the next check, which would otherwise pass on the first page alone.
  await expect(page.locator('#pool .row .tick.checked').nth(14)).toBeAttached();
  await expect(page.locator('#pool .row .tick:not(.checked)')).toHaveCount(0);
  await rowIn(page, first!).click();
  await expect(page.getByText(`下一步（${total - 1}）`)).toBeVisible();
  // With one member unticked the choice no longer equals the total, so the tick for "all" goes out
  // while the others stay chosen.
  await expect(page.locator('.foot-bar .tick')).not.toHaveClass(/checked/);

  // The choice stays after a look at the clerks, but not after another condition.
  await page.getByText('已分配会员').click();
  await page.getByText('公共池会员').click();
  await expect(rowIn(page, first!)).toBeVisible();
  await expect(page.getByText(`下一步（${total - 1}）`)).toBeVisible();
  await page.locator('.ipt').fill('');
  await page.getByText('筛选').click();
  // The level chips can be tapped only after 会员等级, which keeps the panel open for them.
  for (const name of ['会员等级', '普卡', '银卡'])
    await page.locator('.filter').locator('.vek-op', { hasText: name }).first().click();
  // The query follows the tap with some delay, hence the poll. Both levels are joined to "51,52",
  // and `query_type` 10 is the app's own condition for levels.
  await expect
    .poll(() => phone.requests(service).at(-1))
    .toMatchObject({ query_type: '10', viptype_id: '51,52', vip_state: '', order_type: '1', pagesize: '10' });
  // Another condition makes another list, so the choice is dropped and the button loses its
  // number. `exact` makes sure that no number is left.
  await expect(page.getByText('下一步', { exact: true })).toHaveClass(/disabled/);
  await page.locator('.filter').getByText('失效').click();
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject({ query_type: '10', vip_state: '0' });
  // A tap on a state closes the panel even while the level condition is still set.
  await expect(page.locator('.filter')).toBeHidden();
});

test('without card levels the conditions stay away, and are asked for again the next time', async ({ phone }) => {
  const page = await openAllocation(phone);
  // `splice(0)` empties the array in place and returns what was in it, so the back office sees no
  // levels until they are pushed back.
  const levels = phone.backoffice.db.cardTypes.splice(0);
  const filter = page.getByText('筛选');
  await filter.click();
  await phone.expectToast('获取会员等级列表失败');
  // The levels are asked for first, and when there are none the conditions aren't requested at
  // all.
  expect(phone.requests('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond')).toEqual([]);
  phone.backoffice.db.cardTypes.push(...levels);
  // The panel has to be closed first, because it asks again only when it opens. The position is
  // meant to hit the mask below the panel.
  await page.locator('.vek-slide-con-mask').click({ position: { x: 100, y: 500 } });
  await filter.click();
  await expect(page.getByText('近30天生日')).toBeVisible();
});

test('members are given once, also to a clerk further down than the first ten', async ({ phone }) => {
  const { db } = phone.backoffice;
  const model = db.users.find(({ code }) => code === 'clerk')!;
  // Adds 19 clerks with the ids 991 to 9919, so that the last one can't be among the first ten
  // rows.
  for (let at = 1; at < 20; at++) db.users.push({ ...model, id: `99${at}`, code: `new${at}`, name: `新导购${at}号` });
  const member = db.members.find(({ storeId, clerkId }) => storeId === '101' && !clerkId)!;
  const page = await phone.open('html/vip/vip_fpdg', {
    user: 'manager',
    title: '分配给导购',
    params: { length: 1, vip_id: member.id },
  });
  const last = page.locator('.row', { hasText: '新导购19号' });
  // One scroll may load just one further page, so scrolling is repeated until the row is there.
  // The short timeout keeps each round brief.
  await expect(async () => {
    await page.locator('.row').last().scrollIntoViewIfNeeded();
    await expect(last).toBeVisible({ timeout: 200 });
  }).toPass();
  const service = `${vip}.VipCommonPoolByDepoterUpdateService`;
  const mend = phone.refuse(service);
  await last.click();
  await phone.expectToast('分配失败');
  mend();
  // The answer is held back so that the next tap falls into the time when the first request is
  // still under way.
  const release = phone.hold(service);
  await tapAgain(last);
  // The click is raised on the element itself, since Playwright's own click would wait if
  // something lay over the row.
  await page
    .locator('.row')
    .first()
    .evaluate((row: HTMLElement) => row.click());
  release();
  await expect.poll(() => member.clerkId).toBe('9919');
  // The two requests are the refused one and the held one. The tap on the first row must have sent
  // nothing, or the members would have been given twice.
  expect(phone.requests(service)).toHaveLength(2);
});

test('who was told to choose anew finds the pool without those who have got a clerk', async ({ phone }) => {
  const page = await openAllocation(phone);
  const [first, second] = await idsIn(page, '#pool');
  for (const id of [first!, second!]) await rowIn(page, id).click();
  const clerks = await phone.opened('html/vip/vip_fpdg', () => page.getByText('下一步（2）').click());
  // Changed behind the page's back, as if somebody else had given this member away while the
  // clerks were being shown.
  phone.backoffice.db.members.find(({ id }) => id === first)!.clerkId = '3002';
  await clerks.locator('.row', { hasText: '林静怡' }).click();
  await phone.expectToast('所选会员中有人已不在公共池，请重新选择');
  await phone.back();
  // Back in the pool the choice is compared with a fresh list: of the two chosen members the one
  // with a clerk falls out, and the other stays chosen.
  await expect(page.getByText('下一步（1）')).toBeVisible();
  await expect(rowIn(page, first!)).toHaveCount(0);
});

test('a lost answer leaves nobody chosen who may have a clerk by now', async ({ phone }) => {
  const service = `${vip}.VipCommonPoolByDepoterUpdateService`;
  const page = await openAllocation(phone);
  const [first] = await idsIn(page, '#pool');
  await rowIn(page, first!).click();
  const clerks = await phone.opened('html/vip/vip_fpdg', () => page.getByText('下一步（1）').click());
  // The request arrives and is carried out, but the page never learns of it. It can't tell success
  // from failure, so the toast says that it may have worked.
  phone.lose(service, 'answer');
  await clerks.locator('.row', { hasText: '林静怡' }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.back();
  // The pool is read again after the doubtful result, and as the member is no longer in it, nobody
  // is left to give.
  await expect(page.getByText('下一步', { exact: true })).toHaveClass(/disabled/);
  await expect(rowIn(page, first!)).toHaveCount(0);
});

test('members get another clerk only from who leads their store, and one of its own', async ({ phone }) => {
  const { members } = phone.backoffice.db;
  // One member without a clerk from each store. 101 is the manager's store, and clerk 3001 belongs
  // to it as well.
  const [own, other] = ['101', '102'].map((store) => members.find(({ storeId, clerkId }) => storeId === store && !clerkId)!);
  const give = async (user: string, vip_ids: string) => {
    // Any page will do here. It logs the user in and provides `core`, through which the service is
    // called directly, past the checks of the pages.
    const page = await phone.open('html/trial/hello', { user });
    return page.evaluate(
      async (params) => (await core.VekApi.invoke('MiraBrelService.Vip.UpdateVipExtendClerkService', params)).msg,
      { vip_ids, clerk_id: '3001' },
    );
  };
  expect(await give('clerk', own!.id)).toBe('没有权限');
  expect(await give('manager', other!.id)).toBe('没有权限');
  // The office may act for both stores, so the refusal is about the clerk: one member of another
  // store is enough to reject the whole request.
  expect(await give('office', `${own!.id},${other!.id}`)).toBe('所选会员中有人不属于该导购的店铺');
  // Also the member who would have been allowed in the mixed request has no clerk, so a refused
  // request changes nobody.
  expect([own!.clerkId, other!.clerkId]).toEqual(['', '']);
  await give('manager', own!.id);
  expect(own!.clerkId).toBe('3001');
});

test('all of a clerk’s members change hands as the list shows them', async ({ phone }) => {
  const { db } = phone.backoffice;
  const service = `${vip}.VipCommonPoolByclerkerUpdateService`;
  // Reads `clerkId` at the time of the call, so the same filter gives fewer members after each
  // move.
  const isOwn = ({ clerkId }: { clerkId: string }) => clerkId === '3001';
  const params = { vip_extend_id: '3001', isVipTranslate: '1' };
  const page = await phone.open('html/vip/vip_fenpei_detail', { user: 'manager', title: '转移会员列表', params });

  // Moves all members that the list stands for to 沈佳慧, whose id is 3002. The search and the
  // condition must be set before, because they decide who is meant.
  async function moveAll(): Promise<void> {
    await page.getByText('全选').click();
    const clerks = await phone.opened('html/main/choose_clerk_list', () => page.getByText('转移（').click());
    await clerks.locator('.row', { hasText: '沈佳慧' }).click();
    await reply(phone, '的专属导购更改为沈佳慧', '立刻转移');
    await phone.expectToast('会员转移成功');
  }

  // Under a condition the members are sent by their ids, because the server can't be told the condition.
  await idsIn(page, '.list');
  await page.getByText('筛选').click();
  await expect(page.getByText('排序', { exact: true })).toBeVisible();
  await page.getByText('90天未消费').click();
  await expect(page.locator('.filter')).toBeHidden();
  // Counted before the move, so that the difference afterwards can be compared with the number of
  // ids sent.
  const before = db.members.filter(isOwn).length;
  await moveAll();
  const idle = phone.requests(service)[0]!.vip_id.split(',').length;
  // With a single id the test couldn't tell a whole choice from one ticked row.
  expect(idle).toBeGreaterThan(1);
  expect(db.members.filter(isOwn)).toHaveLength(before - idle);

  // Without a condition the server takes all members that the search has found, whatever is being typed.
  await page.getByText('筛选').click();
  await page.getByText('全部会员').click();
  // Taken from a member who is still with the clerk after the first move, so the search finds at
  // least one.
  const digits = db.members.find((member) => isOwn(member) && member.mobile)!.mobile.slice(0, 3);
  await typeIn(page.locator('.ipt'), digits);
  // The search looks at the mobile number and the card number. The members are gathered before the
  // move, because afterwards `isOwn` would find none of them, and the last check needs these
  // records.
  const found = db.members.filter(
    (member) => isOwn(member) && [member.mobile, member.cardNo].some((one) => one.includes(digits)),
  );
  // The first page has at most ten rows, however many were found. Waiting for them makes sure that
  // the search is done before the box is changed.
  await expect(page.locator('.list .row')).toHaveCount(Math.min(found.length, 10));
  await page.locator('.ipt').fill('别的');
  await moveAll();
  // This time no ids are listed. The server gets the text that was searched for, not 别的, which is
  // still being typed.
  expect(phone.requests(service)[1]).toMatchObject({ vip_id: '', search_key: digits });
  expect(found.map(({ clerkId }) => clerkId)).toEqual(found.map(() => '3002'));
});

test('vuq: a clerk’s members are chosen and counted by group and side filter', async ({ phone }) => {
  const { db } = phone.backoffice;
  const params = { vip_extend_id: '3001', isVipTranslate: '1', hide_birth: '1' };
  const opening = { user: 'manager', edition: 'vuq', title: '转移会员列表', params };
  const page = await phone.open('html/vip/vip_fenpei_detail', opening);
  const total = db.members.filter(({ clerkId }) => clerkId === '3001').length;
  await expect(page.locator('.kind .figure').first()).toHaveText(String(total));
  const [first] = await idsIn(page, '.list');
  // This text is never searched for, so it must not narrow what 全选 chooses.
  await page.locator('.ipt').fill('还没搜');
  await page.getByText('全选').click();
  // This edition shows the chosen and the total. Unticking one row lowers the first number and
  // leaves the second.
  await expect(page.getByText(`转移（${total}/${total}）`)).toBeVisible();
  await rowIn(page, first!).click();
  await expect(page.getByText(`转移（${total - 1}/${total}）`)).toBeVisible();
  await page.locator('.ipt').fill('');

  // The filter gives 银卡 as type 52 and "no purchase within three months" as the 90 days up to
  // today.
  await filterBy(phone, page, 'html/vip/vip_fenpei_filter', { 活跃度: '三个月内无消费', 会员等级: '银卡' });
  const service = `${common}/allocated/detail`;
  const asked = {
    lastconsume_beg: day(-90),
    lastconsume_end: day(),
    isNotBuy: '0',
    vipTypeIds: '52',
    queryType: '',
    searchContent: '',
  };
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject(asked);
  // The filter has cleared the choice. The total behind the slash is left open, as it depends on
  // whom the filter finds.
  await expect(page.getByText('转移（0/')).toHaveClass(/disabled/);
  await page.getByText('往年消费').click();
  // Tapping a group adds its `queryType` to the side filter and doesn't replace it, so all other
  // values must be the same as before.
  await expect.poll(() => phone.requests(service).at(-1)).toMatchObject({ ...asked, queryType: '2', vipExtendId: '3001' });

  const panel = await phone.opened('html/vip/vip_fenpei_filter', () => page.getByText('筛选').click());
  // The panel is given the current filter when it opens again, so it shows the earlier choice.
  await expect(panel.locator('.vek-op.checked', { hasText: '三个月内' })).toHaveText('三个月内无消费');
  // `hide_birth` in the page's parameters takes the birthday group out of the panel.
  await expect(panel.getByLabel('生日')).toHaveCount(0);
});

test('vuq: whom a side filter no longer lists isn’t given away', async ({ phone }) => {
  const page = await openAllocation(phone, 'vuq');
  const [first] = await idsIn(page, '#pool');
  await rowIn(page, first!).click();
  await expect(page.getByText('下一步（1）')).toBeVisible();
  // The chosen member isn't looked up in the new list: a change of the filter empties the choice
  // as a whole.
  await filterBy(phone, page, 'html/vip/vip_fenpei_filter', { 会员等级: '黑金卡' });
  await expect(page.getByText('下一步', { exact: true })).toHaveClass(/disabled/);
});

test('tkw offers neither applications nor the conditions that it doesn’t know', async ({ phone }) => {
  // The index serves as the id, so 全部会员 is 0 and 本月生日 is 3. The two in between are the ones that
  // this edition must leave out.
  phone.answer('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQueryCond', () =>
    ['全部会员', '我关注的会员', '返单计划会员(未审核)', '本月生日'].map((ITEM_VALUE, ITEM_ID) => ({ ITEM_ID, ITEM_VALUE })),
  );
  await expect((await openAllocation(phone, 'tkw')).locator('.vektab')).toHaveText(['公共池会员', '已分配会员']);
  // `filter_condition` 3 is the id of 本月生日, which must therefore be ticked as soon as the panel is
  // filled.
  const params = { vip_extend_id: '3001', filter_condition: '3' };
  const page = await phone.open('html/vip/vip_fenpei_detail', {
    user: 'manager',
    edition: 'tkw',
    title: '已分配会员详情',
    params,
  });
  await page.getByText('筛选').click();
  await expect(page.getByLabel('会员', { exact: true }).locator('.vek-op')).toHaveText(['全部会员', '本月生日']);
  await expect(page.getByLabel('会员', { exact: true }).locator('.checked')).toHaveText('本月生日');
});

test('the members who changed their store stand under their days, across pages', async ({ phone }) => {
  const service = 'mira-service-mobile/api/mobile/transfer/query';
  // Two rows are from today, at 10:00 and 11:00, and twelve from yesterday. The times differ
  // within a day, so the headings must go by the date alone.
  const rows = Array.from({ length: 14 }, (_, at) => ({
    vip_name: `会员${at}`,
    CREATE_DATE: at < 2 ? `${day()} 1${at}:00:00` : day(-1),
    OLD_DEPARTMENT_USER_ID: 'HZ02',
    OLD_DEPARTMENT_NAME: '城西店',
    VIP_BIRTHDAY: at === 0 ? '今天生日' : '',
  }));
  phone.answer(service, (ask) => ask.page(rows));
  const page = await phone.open('html/vip/vip_transfer', { title: '会员归属店铺转移记录' });
  await expect(page.locator('.list-title')).toHaveText([day(), day(-1)]);
  // Only the first day is unfolded at the start, and the rows of the other day are hidden until
  // its heading is tapped.
  await expect(page.locator('.row:visible')).toHaveCount(2);
  await expect(page.locator('.row:visible').first()).toContainText('原店铺 [HZ02]城西店');
  await expect(page.locator('.row .tag')).toHaveText(['今天生日']);
  await page.locator('.list-title').last().click();
  // All twelve rows stand under one heading, also those that came with a later page.
  await expect(page.locator('.slide_par').last().locator('.row')).toHaveCount(12);
  await page.getByText('转出记录').click();
  // The other tab asks with type 1 and for the same store, over the span from seven days ago until
  // today.
  await expect
    .poll(() => phone.requests(service).at(-1))
    .toMatchObject({ type: '1', date: `${day(-7)},${day()}`, depotId: '101' });
});
