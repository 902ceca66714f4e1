/*
 * Drives the `tkw` edition of the member list in a browser, on a simulated phone whose backoffice
 * keeps its data in `db`. Each test opens the list, works it mostly by taps, and then checks the
 * screen, the requests noted by `phone` or the records in `db`. Batch tests go through `tick`,
 * `batch` and `send` in that order: choose rows, pick an action, send a template. Several tests
 * change `db` before or after the rows are loaded, and that moment decides what the page knows.
 */
import '../../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../../../backoffice/server/days';
import { findService } from '../../../../backoffice/server/service';
import { expect, reply, tapAgain, tapBar, test } from '../../../../tools/testing';
import type { Opening, TestPhone } from '../../../../tools/testing/phone';
import { answerSparingly, filterBy, giveTo, idsIn } from '../fixture';

const service = 'MiraBrelService.Vip.QueryVipListService';
const counts = 'MiraBrelService.Vip.QueryVipCountService';
const filter = 'html/main/index_vip_filter';

/**
 * `opening` is spread last, so a test can replace the title or the edition as well as add a user
 * or params.
 */
const open = (phone: TestPhone, opening?: Opening) => phone.open('html/index_vip', { title: '会员', edition: 'tkw', ...opening });

/**
 * Turns on the choice of several members, then taps the rows. With no IDs it only turns the choice
 * on, which is what the tests of 全选 need.
 */
async function tick(list: Frame, ids: string[]): Promise<void> {
  await list.getByText('多选').click();
  for (const id of ids) await list.locator(`.row[vip_id="${id}"]`).click();
}

/**
 * The frames from before the tap are handed to `phone.page`, so that a second batch in the same
 * test gets its new popover and not the one left from the first.
 */
async function batch(phone: TestPhone, list: Frame, action: string): Promise<void> {
  const former = phone.top.frames();
  await list.getByText('批量操作').click();
  await (await phone.page('html/popover/vip_index_batch', former)).getByText(action).click();
}

/**
 * Ends only when the template window has closed and "test" is the one window left, so the caller
 * can go on tapping in the list.
 */
async function send(phone: TestPhone, templates: string): Promise<void> {
  await (await phone.page(`html/main/${templates}`)).getByText('生日祝福').click();
  await tapBar(phone, '确定');
  await expect.poll(() => phone.windows()).toEqual(['test']);
}

test('head office gives members of a store to a clerk, who finds them and writes to them', async ({ phone }) => {
  const { db } = phone.backoffice;
  const list = await open(phone, { user: 'office' });
  await expect(list.getByText('还没有选择店铺')).toBeVisible();
  // The first check for a store is silent. It is the tap on 筛选 that comes second and brings the
  // toast.
  expect(await phone.toasts()).toEqual([]);
  await list.getByText('筛选').click();
  await phone.expectToast('请选择店铺');
  expect([phone.requests(service), phone.requests(counts)]).toEqual([[], []]);

  await list.getByText('店铺', { exact: true }).click();
  await (await phone.page('html/UI/depot_selected_v2')).locator('.row:visible', { hasText: '杭州湖滨路店' }).click();
  await tapBar(phone, '确定');
  await expect(list.locator('.row')).toHaveCount(30);
  await expect((await phone.page('base')).getByText('杭州湖滨路店')).toBeVisible();
  const shown = await idsIn(list);
  // The three must be on screen, belong to another clerk and have both card and mobile. Otherwise
  // the change of clerk would prove nothing, or the SMS would miss someone for a second reason.
  const three = db.members
    .filter(({ id, clerkId, cardNo, mobile }) => shown.includes(id) && clerkId !== '3001' && cardNo && mobile)
    .slice(0, 3);
  const ids = three.map(({ id }) => id);
  // A clerk can also look after a member who has no card.
  three[2]!.cardNo = '';
  // Searches again, so that the rows come from the changed data and the third member is ticked as
  // one without a card.
  await list.locator('.ipt').press('Enter');
  await tick(list, ids);
  await batch(phone, list, '修改专属导购');
  await giveTo(phone, '林静怡');
  await expect(list.locator('.foot-bar')).toBeHidden();

  const own = await open(phone);
  await expect(own.getByText('店铺', { exact: true })).toBeHidden();
  // For store staff, this filter makes `getScope` add the clerk's own ID. The list and the counts
  // both build on it, so both requests must carry 3001.
  await filterBy(phone, own, filter, { 我的会员: '是' });
  await expect.poll(() => idsIn(own)).toEqual(expect.arrayContaining(ids));
  for (const name of [service, counts])
    await expect.poll(() => phone.requests(name).at(-1)).toMatchObject({ vip_extend_id: '3001', depot_ids: '101' });
  // Care records are compared from this length on, because `db` may hold earlier ones.
  const before = db.careRecords.length;
  await tick(own, ids);
  await batch(phone, own, '发短信');
  await send(phone, 'tmpl_sms');
  // Three members are ticked but only two get a record: `receivers` drops the one without a card.
  // The button below still counts all three.
  await expect
    .poll(() =>
      db.careRecords
        .slice(before)
        .map(({ memberId, way }) => `${memberId} ${way}`)
        .sort(),
    )
    .toEqual([`${ids[0]} 1`, `${ids[1]} 1`]);
  await expect(own.getByText('批量操作（3人）')).toBeVisible();
});

test('a WeChat message is recorded for those from whom the platform has taken it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const list = await open(phone);
  await expect(list.locator('.row')).toHaveCount(30);
  const shown = await idsIn(list);
  const [on, gone] = db.members.filter(({ id, openId }) => shown.includes(id) && openId);
  const off = db.members.find(({ id, openId }) => shown.includes(id) && !openId);
  // Changed after the rows were loaded, so the page still sends the old open ID, which no longer
  // fits any member. `off` is left out earlier, by the page itself, for having no open ID. Only
  // `on` remains to be recorded.
  gone!.openId = 'another by now';
  const before = db.careRecords.length;
  await tick(list, [off!.id, gone!.id, on!.id]);
  await batch(phone, list, '发微信');
  await send(phone, 'tmpl_wxmsg');
  await expect.poll(() => db.careRecords.slice(before)).toMatchObject([{ memberId: on!.id, way: '2' }]);
});

test('who got no answer is asked before she writes to the same members again', async ({ phone }) => {
  const { db } = phone.backoffice;
  const list = await open(phone);
  await expect(list.locator('.row')).toHaveCount(30);
  const shown = await idsIn(list);
  // She needs an open ID, a mobile and a card, since the loop writes to her both by SMS and by
  // WeChat.
  const her = db.members.find(({ id, openId, mobile, cardNo }) => shown.includes(id) && openId && mobile && cardNo)!;
  const before = db.careRecords.length;
  await tick(list, [her.id]);
  for (const [action, templates, name] of [
    ['发短信', 'tmpl_sms', 'sendSMSByMembers'],
    ['发微信', 'tmpl_wxmsg', 'sendTemplateMessage'],
  ] as const) {
    const platform = 'MiraBrelService.PlatformService';
    const sent = () => phone.requests(platform).filter((one) => one.action === name);
    // The real handler runs first and only its answer is replaced by a 502. The platform has thus
    // taken the message while the page can't know it, which is why a second attempt must ask
    // first.
    phone.answer(platform, async (ask) => {
      const answer = await findService(platform)!.handler(ask);
      return ask.text('action') === name ? new Response('', { status: 502 }) : answer;
    });
    await batch(phone, list, action);
    await send(phone, templates);
    await phone.expectToast('没有收到答复，可能已经发送。再次发送，会员可能重复收到');
    await batch(phone, list, action);
    await send(phone, templates);
    await reply(phone, '仍要再提交一次吗', '取消');
    // After 取消 there is still just the one request from the first attempt.
    expect(sent()).toHaveLength(1);
  }
  // Without an answer that confirms the sending, no care record is written for either way.
  expect(db.careRecords).toHaveLength(before);
});

test('all are the whole list: a message carries its query, a new clerk gets the members that are there, and the mark outlives it', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  // Puts all members into store 101, the store that the manager's list asks for.
  for (const member of db.members) member.storeId = '101';
  const ids = answerSparingly(phone, service, 523);
  const list = await open(phone, { user: 'manager' });
  const before = db.careRecords.length;
  await tick(list, []);
  await list.getByText('全选').click();
  // Once all are chosen, a tap on a row doesn't take it out: the count stays at 523. The tap also
  // scrolls to the end of the list, where a further page could be asked for; the check on the
  // number of requests shows that none is.
  await list.locator('.row').last().click();
  await expect(list.getByText('批量操作（523人）')).toBeVisible();
  await batch(phone, list, '发微信');
  await send(phone, 'tmpl_wxmsg');
  // The loaded rows yield no open IDs, so `open_id` is empty and the receivers are given by
  // `isallvip` and the list's query, here `depot_ids`.
  await expect
    .poll(() => phone.requests('MiraBrelService.PlatformService').at(-1))
    .toMatchObject({ action: 'sendTemplateMessage', isallvip: '1', depot_ids: '101', open_id: '' });
  expect(db.careRecords).toHaveLength(before);
  expect(phone.requests(service), 'no page comes while members are chosen').toHaveLength(1);

  await batch(phone, list, '修改专属导购');
  // 30 rows are loaded out of 523, so the hand-off tells the user how far the change goes, and the
  // request below names just these 30.
  await phone.expectToast('只修改已显示的 30 位会员');
  await giveTo(phone, '林静怡');
  expect(phone.requests('MiraBrelService.Vip.UpdateVipExtendClerkService')).toMatchObject([{ vip_ids: ids.slice(0, 30).join() }]);
  // The change of clerk has reloaded the list. When the choice is turned on again, the whole list
  // is still marked, with each loaded row ticked.
  await list.getByText('多选').click();
  await expect(list.getByText('批量操作（523人）')).toBeVisible();
  await expect(list.locator('.row .tick:not(.checked)')).toHaveCount(0);
});

test('an SMS to all reaches the whole list that was asked for, beyond the loaded rows', async ({ phone }) => {
  // The filter 微信会员 leaves members with an open ID, and an SMS needs a mobile. These are the
  // numbers the platform must report, in the order of `db`.
  const reachable = phone.backoffice.db.members.filter(({ storeId, openId, mobile }) => storeId === '101' && openId && mobile);
  const list = await open(phone);
  await filterBy(phone, list, filter, { 微信会员: '是' });
  await tick(list, []);
  await list.getByText('全选').click();
  await batch(phone, list, '发短信');
  // The wait starts before the sending, or a quick answer could be missed.
  const sent = phone.top.waitForResponse((reply) => /sendSMSByMembers/.test(reply.request().postData() ?? ''));
  await send(phone, 'tmpl_sms');
  expect((await (await sent).text()).match(/1\d{10}/g)).toEqual(reachable.map(({ mobile }) => mobile));
});

test('without a store a pull comes to rest, and a new login forgets the store', async ({ phone }) => {
  const list = await open(phone, { user: 'office' });
  const subTitle = (await phone.page('base')).locator('[data-type="sub-title"]');
  await list.getByText('选择店铺', { exact: true }).waitFor();
  await phone.pull();
  await phone.expectToast('请选择店铺');
  // No request goes out without a store, yet the pull must still end and hide its mark.
  await expect(phone.top.locator('.pull.shown')).toHaveCount(0);

  await list.getByText('选择店铺', { exact: true }).click();
  await (await phone.page('html/UI/depot_selected_v2')).locator('.row:visible', { hasText: '杭州湖滨路店' }).click();
  await tapBar(phone, '确定');
  await expect(subTitle).toHaveText('杭州湖滨路店');
  // A login clears the store and its name, and makes the next check for a store silent again, so
  // no toast appears.
  await list.evaluate(() => core.VekApiUI.sendEvent('onLogin', {}));
  await expect(list.getByText('还没有选择店铺')).toBeVisible();
  await expect(subTitle).toHaveText('');
  expect(await phone.toasts()).toEqual([]);
});

test('the birthdays of this month are asked for by their days, without shortcuts', async ({ phone }) => {
  const list = await open(phone, { params: { filter_condition: '5' } });
  await expect(list.locator('.row').first()).toContainText(`生日:${Number(day().slice(5, 7))}-`);
  // `day()` has the form yyyy-MM-dd, so eight characters keep the year, the month and the last
  // hyphen: "2025-03-" and "01" give the first day. The end is only checked for its month, as its
  // day varies.
  const month = day().slice(0, 8);
  expect(phone.requests(service)[0]).toMatchObject({ birth_beg: `${month}01`, birth_end: expect.stringContaining(month) });
  await expect(list.locator('.views')).toBeHidden();
  expect(phone.requests(counts)).toEqual([]);
});

test('a shortcut lists as many as it counts, with the filter that was set', async ({ phone }) => {
  const list = await open(phone, { user: 'office', params: { depot_id: '101' } });
  await filterBy(phone, list, filter, { 活跃度: '一年内有消费' });
  const cell = list.locator('.kind', { hasText: '生日会员' });
  await expect(cell.locator('.figure')).toHaveText(/\d/);
  // The same filter reaches two services in two forms: `getListScope` adds the hours for the list,
  // while the counts get the bare days.
  expect(phone.requests(service).at(-1)).toMatchObject({ active_beg: `${day(-365)} 00:00:00`, active_end: `${day()} 23:59:59` });
  expect(phone.requests(counts).at(-1)).toMatchObject({ active_beg: day(-365), active_end: day() });
  await cell.click();
  // The shortcut opens the same page path again, so the first list is passed to be left out of the
  // search.
  const birthdays = await phone.page('html/index_vip', [list]);
  await expect(birthdays.locator('.total')).toContainText(`${await cell.locator('.figure').textContent()} 位会员`);
  await expect(birthdays.locator('.views')).toBeHidden();
  await birthdays.getByText('筛选').click();
  const panel = await phone.page(filter);
  await expect(panel.getByLabel('活跃度')).toBeVisible();
  // The list of birthday members still offers the other filters, but not the one for birthdays.
  await expect(panel.getByLabel('生日')).toHaveCount(0);
});

test('a row has its marks, takes a new photo, and runs its buttons for its member', async ({ phone }) => {
  // The first row has no notices and mixed marks, the second has its own notice beside a birthday.
  // Together they cover both branches of `noticesIn` and the different ways a mark can be set.
  phone.answer(service, (ask) =>
    ask.page([
      {
        vip_id: '70001',
        vip_name: '苏',
        birthday: '1990-03-07',
        isWechatVip: '否',
        vip_openid: 'wx',
        isTMailVip: '天猫会员',
        vip_lastbuy_date: '2025-01-02 10:00:00',
      },
      { vip_id: '70013', vip_name: '周', birthday: '1990-03-07', VIP_NOTICES: ['久未到店'] },
    ]),
  );
  const list = await open(phone, { user: 'manager' });
  await expect(list.locator('.notices')).toHaveText(['生日:3-7', '久未到店']);
  await expect(list.locator('.row').first()).toHaveText(/消费 2025-01-02微信天猫/);
  const fileUrl = await list.evaluate(() => core.VekApi.getImage('VIP/70004.svg', 'vip'));
  // Names only the second member, whose row must then show the new photo.
  await list.evaluate((url) => core.VekApiUI.sendEvent('onVipHeadPhotoChange', { vip_id: '70013', fileUrl: url }), fileUrl);
  await expect(list.locator('.row img').last()).toHaveAttribute('src', fileUrl);

  await list.getByLabel('更多').last().click();
  await list.getByText('修改专属导购').click();
  await giveTo(phone, '林静怡');
  expect(phone.requests('MiraBrelService.Vip.UpdateVipExtendClerkService')).toMatchObject([{ vip_ids: '70013' }]);
  // The second request is the reload that follows a change of clerk.
  await expect.poll(() => phone.requests(service)).toHaveLength(2);
});

test('a manager whose roles cannot be read is told so, and has her buttons once they can', async ({ phone }) => {
  // Makes the query for roles fail until the returned function is called.
  const mend = phone.refuse('keloBrelService.service.menu.PeopleRoleQueryService');
  const list = await open(phone, { user: 'manager' });
  const more = list.getByLabel('更多').first();
  await more.click();
  await phone.expectToast('没有读到您的职位，部分操作暂时不显示');
  await expect(list.getByText('打标签')).toBeVisible();
  await expect(list.getByText('修改专属导购')).toBeHidden();
  mend();
  // The first tap closes the open menu and the second opens it anew, now with the roles that can
  // be read.
  await tapAgain(more);
  await tapAgain(more);
  await expect(list.getByText('修改专属导购')).toBeVisible();
});
