/*
 * Plays the message and to-do pages on a simulated phone, against a back office whose records the
 * tests read and change directly through `phone.backoffice.db`. A test starts the app or opens a
 * single page, taps as a user would, and then checks texts, windows or the requests that the phone
 * has noted. Failures are staged per service with `refuse`, `lose` and `hold`; calling what
 * `refuse` or `hold` returned ends them. The pages work asynchronously, so many checks poll, and a
 * check that something is absent first waits for a sign that the page is ready.
 */
import type { Frame } from '@playwright/test';
import { notify } from '../../backoffice/messages/tables/notifications';
import { day, now } from '../../backoffice/server/days';
import { addPhoto, expect, tapAgain, tapBar, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

const notices = 'mira-service-mobile/api/mobile/msgnotify';

/**
 * Without `exact`, "学习任务" would also match a longer text such as "最新的学习任务".
 */
const tile = (page: Frame, name: string) => page.locator('.menu-item', { has: page.getByText(name, { exact: true }) });
/**
 * An empty badge reads as 0, because `Number('')` is 0. A badge such as "99+" or "-" would give
 * NaN, so this suits plain counts only.
 */
const numberOf = async (page: Frame, name: string) => Number(await tile(page, name).locator('.msg-num').innerText());

/** Starts the app and opens the main window's tab with the to-dos. */
async function openTab(phone: TestPhone, user: string) {
  await phone.start({ user });
  const main = await phone.page('index');
  const tab = main.getByRole('button', { name: '消息' });
  const page = await phone.page('html/index_task');
  await tab.click();
  // `sum` reads the label anew at each call: "消息12" gives 12, and a bare "消息" gives 0.
  return { page, tab, sum: async () => Number((await tab.innerText()).replace('消息', '')) };
}

test('what is done from its tile is missing in the counts of tile and tab', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Without any reports of his own, the clerk still has task cards to do, which the check for a
  // count above 0 needs.
  db.taskReports = db.taskReports.filter(({ userId }) => userId !== '3001');
  const { page, tab, sum } = await openTab(phone, 'clerk');
  // Waits for the tab to bear a number, as the counts read on the next line mean nothing before
  // they have arrived.
  await expect(tab).toHaveText(/消息\d+/);
  const [cards, all] = [await numberOf(page, '1分钟任务卡'), await sum()];
  expect(cards).toBeGreaterThan(0);
  const shown = await page.locator('.msg-num').allInnerTexts();
  // Tiles with an empty badge add 0, so the tab has to equal the plain sum of all badges.
  expect(all).toBe(shown.reduce((total, count) => total + Number(count), 0));

  const list = await phone.opened('html/task/task_card', () => tile(page, '1分钟任务卡').click());
  const detail = await phone.opened('html/task/task_card_detail', () => list.getByText('待完成').first().click());
  const editor = await phone.opened('html/task/task_card_add', () => detail.getByText('反馈任务').click());
  await editor.locator('textarea').fill('橱窗已整理');
  await addPhoto(phone, editor);
  await tapBar(phone, '提交');
  await expect.poll(() => editor.isDetached()).toBe(true);
  // Goes back as often as needed, without assuming which windows have closed by themselves after
  // the feedback was sent.
  while ((await phone.windows()).length > 2) await phone.back();
  await expect.poll(sum).toBe(all - 1);
  // A count that falls to 0 leaves the badge empty instead of showing "0". From 3 cards the tile
  // goes to "2", from 1 card to no text.
  await expect(tile(page, '1分钟任务卡').locator('.msg-num')).toHaveText(cards > 1 ? String(cards - 1) : '');

  // With the user's list of types refused, the event makes the page load again. It has to offer a
  // retry, and the tab has to drop its old number, which would no longer be backed by any tile.
  phone.refuse('MiraBrelService.Common.QueryUserTaskMenuService');
  await page.evaluate(() => core.VekApiUI.sendEvent('onMsgMenuStateChange'));
  await expect(page.getByText('重试')).toBeVisible();
  await expect(tab).toHaveText('消息');
});

test('everybody has the tiles of his own work, and a count that fails is no zero', async ({ phone }) => {
  const learning = 'MiraBrelService.background.learning.QueryLearningPendingTaskNumService';
  const mend = phone.refuse(learning);
  // 150 is beyond what a badge spells out, so the tile of the task cards has to show "99+" in
  // every case below.
  phone.answer('mira-service-mobile/api/mobile/usertask/app/query/unfinishedtask', () => '150');
  // The clerk has switched off type 1017.
  const cases = [
    ['clerk', 'base', '1010 1003 1006 1012 1018 1020 1013 1015 1016 1002 1008 1019'],
    ['manager', 'base', '1010 1003 1006 1007 1009 1017 1012 1018 1020 1013 1015 1016 1002 1008 1019'],
    ['office', 'base', '1010 1012 1018 1020 1014 1015 1016'],
    ['factory', 'base', '1010 1003 1017 1012 1018 1020 1014 1015 1016 1002 1008 1019'],
    ['manager', 'tkw', '1010 1011 1012 1018 1020 1013 1015 1016'],
    ['clerk', 'wum', '1010 1003 1006 1012 1018 1020 1013 1015 1016 1002 1008 1019'],
  ] as const;
  // The rows follow from the rules in `MsgMenu`: the clerk lacks 1007 and 1009, which need a
  // manager, and in wum also 1011, which is hidden from store staff who don't manage. A change to
  // `hiddenFrom` or to an edition's table has to be matched here.
  for (const [user, edition, types] of cases) {
    const page = await phone.open('html/index_task', { user, edition, title: '任务' });
    const ids = () => page.locator('.menu-item').evaluateAll((tiles) => tiles.map((one) => one.getAttribute('msg_type_id')));
    // The string fixes the order as well as the set. For the clerk it runs through the groups:
    // 1010 1003 1006 for members, 1012 1018 1020 for growth, 1013 1015 1016 for inspections, then
    // 1002 1008 1019 for the rest.
    await expect.poll(async () => (await ids()).join(' '), `${user} in ${edition}`).toBe(types);
    await expect(tile(page, '学习任务').locator('.msg-num')).toHaveText('-');
    await expect(tile(page, '1分钟任务卡').locator('.msg-num')).toHaveText('99+');
  }
  // The refusal has to end before the prepared answer can show. That answer holds the number as
  // the text "2" inside JSON.
  mend();
  phone.answer(learning, () => JSON.stringify({ PENDING: '2' }));
  const page = await phone.open('html/index_task', { title: '任务', edition: 'vuq' });
  await expect(tile(page, '学习任务').locator('.msg-num')).toHaveText('2');
  await expect(tile(page, '365服务会员').locator('.msg-num')).toHaveText(/^\d+$/);
  // Type 1006 has a counter of its own in the vuq edition, and its request has to ask for this
  // status.
  expect(phone.requests('mira-service-mobile/api/mobile/vip365/index/count')[0]).toMatchObject({ whStatus: '0' });

  // If the user's role can't be read, the tiles that everybody has are still there.
  phone.refuse('keloBrelService.service.menu.PeopleRoleQueryService');
  await expect(tile(await phone.open('html/index_task', { title: '任务' }), '学习任务')).toBeVisible();
  await phone.expectToast('没有读到您的职位，部分操作暂时不显示');
});

test("the tile of birthdays lists this month's, until its type is switched off", async ({ phone }) => {
  const { db } = phone.backoffice;
  // Picks a member of the clerk whose birthday lies in another month, so that the member's place
  // in the list can only come from the change made below.
  const member = db.members.find(({ clerkId, birthday }) => clerkId === '3001' && birthday.slice(5, 7) !== day().slice(5, 7))!;
  const { page } = await openTab(phone, 'clerk');
  // The 15th exists in every month, so the date is valid whenever the test runs.
  member.birthday = `1990-${day().slice(5, 7)}-15`;
  const list = await phone.opened('html/index_vip', () => tile(page, '本月生日会员').click());
  await expect(list.getByText(member.name).first()).toBeVisible();
  // No month is longer than 31 days, so a day 31 days ahead never falls into the current month.
  const [month, next] = [day(), day(31)].map((date) => date.slice(5, 7));
  const asked = phone.requests('keloBrelService.service.vip.VipNewHomePageQueryService').at(-1);
  expect(asked).toMatchObject({ query_type: '5', birthday_beg: `${month}-01` });
  await phone.back();
  // The month ends while the app is open.
  await phone.top.clock.setFixedTime(new Date(`${day(31)}T12:00:00`));
  // Holds only if the bounds are worked out when the type is read. A value fixed at registration
  // would still name the old month.
  expect(await page.evaluate(() => core.Brel.MsgMenu.getInfo('1003')!.attr.birthday_beg)).toBe(`${next}-01`);

  const settings = await phone.open('html/user/msg_menu_setting', { title: '消息设置' });
  await settings.getByRole('switch', { name: '本月生日会员' }).click();
  // The to-do page was open all along and isn't reloaded by the test, so it has to react to the
  // switch by itself.
  await expect(tile(page, '本月生日会员')).toHaveCount(0);
  // After a restart the tile can only stay away if the choice was stored outside the running app.
  await phone.restart();
  const again = await phone.page('html/index_task');
  // Waits for a tile that must be there first. On a page that is still empty, the next check would
  // pass without proving anything.
  await expect(tile(again, '365服务会员')).toBeVisible();
  await expect(tile(again, '本月生日会员')).toHaveCount(0);
});

test('an application is reviewed from its notice, which then leads to what was decided', async ({ phone }) => {
  const { db } = phone.backoffice;
  await phone.start({ user: 'manager', edition: 'tkw' });
  const bell = (await phone.page('index')).locator('#bell');
  // The manager is user 3002, and the bell has to count his unread notices alone.
  const isUnread = ({ userId, read }: { userId: string; read: boolean }) => userId === '3002' && !read;
  await expect(bell).toHaveText(String(db.notifications.filter(isUnread).length));
  const page = await phone.opened('html/user/medal/msg_remind', () => bell.click());
  // The buttons "管理" and "完成" stand in the header of the surrounding `base` window, so they are
  // tapped there and not in the list's own frame.
  const head = await phone.page('base');
  const row = page.locator('.row', { hasText: '叶芷若申请加入本店' });
  await expect(row.locator('.dot')).toBeVisible();
  const review = await phone.opened('html/user/user_register_check', () => row.click());
  await expect(review.getByText('叶芷若')).toBeVisible();
  // The dot goes while the review is still open, so the notice is marked by the tap itself and not
  // by the return to the list.
  await expect(row.locator('.dot')).toHaveCount(0);
  const application = db.applications.find(({ name }) => name === '叶芷若')!;
  // The decision goes straight into the records, as if made on another device. The second tap on
  // the same notice has to load the application again, find a state other than "0" and open the
  // details instead of the review.
  application.review = { isAgreed: false, remark: '不是本店员工', byUserId: '3002', at: now(), roleIds: [] };
  await phone.back();
  await phone.opened('html/user/user_apply_detail', () => row.click());
  await phone.back();

  await expect(page.locator('.tick').first()).toBeHidden();
  await head.getByText('管理').click();
  await page.getByText('删除').click();
  await phone.expectToast('请选择消息');
  // With nothing ticked, the toast has to replace the request, not accompany it.
  expect(phone.requests(`${notices}/delete`)).toEqual([]);
  await row.locator('.tick').click();
  // A tap on another row concerns that row alone.
  const ids = () => phone.requests(`${notices}/read`).map(({ msg_ids }) => msg_ids);
  // Kind 10009 has no route, so this tap opens no window and just marks the notice as read.
  const plain = page.locator('.row', { hasText: '暂停服务' });
  await plain.click();
  await expect
    .poll(() => ids().at(-1))
    .toBe(db.notifications.find(({ userId, kind }) => userId === '3002' && kind === '10009')!.id);
  // The list is read anew after that, but the tick stays.
  await expect(plain.locator('.dot')).toHaveCount(0);
  // The bar deletes what is ticked, so the row that was merely tapped has to survive.
  await page.getByText('删除').click();
  await expect(row).toHaveCount(0);
  await expect(plain).toBeVisible();

  // When the list is empty, the bar for choosing messages is hidden.
  await tapAgain(head.getByText('管理'));
  await page.getByText('全选').click();
  // The phone never gets the answer to this deletion. The page declares the request repeatable,
  // and the list still has to end up empty.
  phone.lose(`${notices}/delete`, 'answer');
  await tapAgain(page.getByText('删除'));
  await expect(page.getByText('暂无数据')).toBeVisible();
  await expect(page.locator('.foot-bar')).toBeHidden();
});

test('when all notices fit on the first page, no second page is asked for', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.notifications = db.notifications.filter(({ userId }) => userId !== '3001');
  // 15 notices fill the page size of the list exactly. This is the edge case in which a full page
  // could be mistaken for a sign that more will follow.
  for (let at = 0; at < 15; at++)
    notify(db, '3001', { kind: '10012', kindName: '公司公告', title: `公告${at}`, refId: String(at), at: now() });
  const page = await phone.open('html/user/medal/msg_remind', { title: '消息提醒' });
  await expect(page.locator('.row')).toHaveCount(15);
  await page.locator('.row').last().scrollIntoViewIfNeeded();
  // A needless request would take a moment to go out, so counting at once could miss it.
  await page.waitForTimeout(200);
  expect(phone.requests(`${notices}/query`)).toHaveLength(1);
});

test('the next notice can be read before the server has noted the last one', async ({ phone }) => {
  const page = await phone.open('html/user/medal/msg_remind', { user: 'manager', title: '消息提醒' });
  // Answers to `read` are held back until `release` is called, so the first mark is still pending
  // when the second row is tapped.
  const release = phone.hold(`${notices}/read`);
  const plain = page.locator('.row', { hasText: '暂停服务' });
  await plain.click();
  await expect.poll(() => phone.requests(`${notices}/read`)).toHaveLength(1);
  await phone.opened('html/user/user_register_check', () => page.getByText('叶芷若申请加入本店').click());
  // The second request has to go out although the first has no answer yet. If the page waited for
  // one mark before allowing the next, this would stay at 1.
  await expect.poll(() => phone.requests(`${notices}/read`)).toHaveLength(2);
  release();
  await expect(plain.locator('.dot')).toHaveCount(0);
});

test('nothing lies over the page behind a notice when the mark as read gets no answer', async ({ phone }) => {
  const page = await phone.open('html/user/medal/msg_remind', { user: 'manager', title: '消息提醒' });
  phone.lose(`${notices}/read`, 'answer');
  await phone.opened('html/user/user_register_check', () => page.getByText('叶芷若申请加入本店').click());
  await phone.back();
  const plain = page.locator('.row', { hasText: '暂停服务' });
  await plain.click();
  await expect(plain.locator('.dot')).toHaveCount(0);
  // Checked last, so that a toast arriving late for the lost mark would be caught too.
  expect(await phone.toasts()).toEqual([]);
});

test('every kind of notice leads to its own page', async ({ phone }) => {
  const page = await phone.open('html/user/medal/msg_remind', { title: '消息提醒' });
  const extras = { ref_id: '5', send_id: '8', beg_date: '2026-01-01 08:30:00', end_date: '2026-01-02 09:30:00' };
  // A case names the notice, the window expected for it and the parameters to look for. Without a
  // window, nothing may open.
  const cases: [notice: Record<string, unknown>, window?: string, params?: Record<string, unknown>][] = [
    [{ push_type_code: 10000, ref_id: 3 }, 'growth_path_info', { path_id: '3' }],
    [{ push_type_code: 10009 }],
    [{ push_type_code: 10012, push_sub_type: '4', type_name: '文章' }, 'user_apply_detail', { title: '公司公告' }],
    [{ push_type_code: 10012, push_sub_type: 7, type_name: '文章' }, 'user_apply_detail', { title: '文章' }],
    [{ push_type_code: 10013, push_sub_type: 2 }, 'wait_answer_list', { content: 'html/green_channel/wait_answer_list' }],
    [{ push_type_code: 10013, push_sub_type: 1 }, 'massage_list', { content: 'html/green_channel/massage_list' }],
    [{ push_type_code: 10014, ref_id: 3 }, 'task_info_details', { info_id: '3', is_set_top: 0 }],
    [{ push_type_code: 10015, extras }, 'study_online_answer', { schemeId: '5', recordState: '1', sendId: '8' }],
    [{ push_type_code: 10016, extras }, 'task_card_detail', { date: `${extras.beg_date}~${extras.end_date}` }],
    [{ push_type_code: 10017, EXTRAS: JSON.stringify(extras) }, 'activity_pk_info', { question_id: '5', item_state: 2 }],
    [{ push_type_code: 10017, ref_id: 3 }, 'activity_pk_info', { question_id: '3', item_state: 1 }],
    [{ push_type_code: 10018 }, 'growth_path_info', { my_path: 0 }],
  ];
  for (const [notice, window, params = {}] of cases) {
    const opened = await page.evaluate(async (one) => {
      const calls: unknown[][] = [];
      // Replaced inside the page, so the calls are collected and no window really opens. That lets
      // all cases run one after the other on the same page.
      core.VekApiUI.openWindow = (...call: unknown[]) => void calls.push(call);
      await core.Vek.eval('prcNotifyClick')(one);
      return calls;
    }, notice);
    // `objectContaining` lets the call carry further parameters, but the outer array allows
    // exactly one call. The notice serves as the message, because it tells which case failed.
    expect(opened, JSON.stringify(notice)).toEqual(window ? [['base', window, expect.objectContaining(params)]] : []);
  }
});

test('an urgent notice covers the main window until it is read, and for nobody else', async ({ phone }) => {
  const { db } = phone.backoffice;
  const news = { kind: '10012', subKind: '4', kindName: '公司公告', at: now(), isUrgent: true };
  // The empty title is deliberate: the card then has to be headed by the name of the kind, "公司公告",
  // while the second notice shows its own title.
  notify(db, '3001', { ...news, refId: '6201', title: '', text: '元旦照常营业' });
  notify(db, '3001', { kind: '10016', kindName: '任务卡', title: '整理橱窗', refId: '77', at: now(), isUrgent: true });
  await phone.start();
  const card = await phone.page('html/browsers/homeNotifyMsg');
  await expect(card.locator('.vek-comfirm-title')).toHaveText('公司公告');
  await expect(card.locator('.place')).toHaveText('1/2');
  // Just one refusal is staged: the first tap has to report the failure and keep the card, and the
  // second one goes through without anything being mended.
  phone.refuse(`${notices}/read`, '', 1);
  await card.getByText('立即查看').click();
  await phone.expectToast('操作失败，请重试');
  await tapAgain(card.getByText('立即查看'));
  await expect.poll(() => phone.windows()).toContain('user_apply_detail');
  await phone.back();
  // Once the first notice is read, the card moves on to the next one by itself.
  await expect(card.locator('.vek-comfirm-title')).toHaveText('整理橱窗');
  const target = await phone.opened('html/task/task_card_detail', () => tapAgain(card.getByText('立即查看')));
  expect(await target.evaluate(() => device.page.params.task_id)).toBe('77');

  await phone.restart();
  await phone.page('html/index_my');
  // Waits until the app has asked for urgent notices again. Before that, a missing card would
  // prove nothing.
  await expect.poll(() => phone.requests(`${notices}/query/index`).length).toBeGreaterThan(1);
  expect(phone.top.frames().some((frame) => frame.url().includes('homeNotifyMsg'))).toBe(false);
});

test('a member writes, and the inbox tells it at its next look', async ({ phone }) => {
  const { db } = phone.backoffice;
  // With every message read, the tab starts without a number, so the "消息1" further down stems from
  // the new message alone.
  for (const message of db.chatMessages) message.read = true;
  await phone.start({ edition: 'hux' });
  const main = await phone.page('index');
  const page = await phone.page('html/index_msg');
  const tab = main.getByRole('button', { name: '消息' });
  await tab.click();
  await expect(page.locator('.vip-msg').first()).toBeVisible();
  await expect(tab).toHaveText('消息');
  const { memberId } = db.chatMessages.find(({ clerkId, fromMember }) => clerkId === '3001' && fromMember)!;
  const { name } = db.members.find(({ id }) => id === memberId)!;
  const message = { clerkId: '3001', memberId, fromMember: true, kind: '0', createdAt: now(), read: false };
  // The message is put directly into the records and nothing tells the phone of it. The inbox
  // finds it at its next look, hence the longer timeouts here and below.
  db.chatMessages.push({ ...message, id: db.newId(), content: '今天几点关门？' });
  const row = page.locator('.vip-msg', { hasText: name });
  await expect(row).toContainText('今天几点关门？', { timeout: 8000 });
  await expect(tab).toHaveText('消息1');
  await expect(phone.top.locator('.notice')).toHaveText([`${name}[1条]今天几点关门？`]);

  // While the service fails, the inbox has to keep the row that it already shows instead of
  // clearing it. After `mend`, the next look finds the message read and the number goes.
  const mend = phone.refuse('MiraBrelService.clerk_assistant.QueryMessageService');
  await phone.opened('html/vip/customService/chatrom', () => row.click());
  await expect(row).toContainText('今天几点关门？');
  mend();
  await expect(tab).toHaveText('消息', { timeout: 8000 });
});

test("a store's messages lead to their bills, one after the other", async ({ phone }) => {
  // The index gives the ids: m0 has bill type 15, m1 has 100 and m2 has 7.
  const msgs = ['15', '100', '7'].map((bill_type, at) => ({
    msg_id: `m${at}`,
    msg_content: `消息${at}`,
    msg_type: 0,
    bill_type,
    bill_id: 5,
  }));
  const opener = await phone.open('html/trial/hello');
  const card = await phone.opened('html/browsers/msgs', () =>
    opener.evaluate((list) => core.VekApiUI.openPopover('html/browsers/msgs', 'browsers_msgs', { msgs: list }, 0, 0), msgs),
  );
  await expect(card.getByText('上一条')).toBeDisabled();
  // Starting from the second message leaves one unread on either side, so the order in which the
  // card goes on can be seen.
  await card.getByText('下一条').click();
  await expect(card.locator('.words')).toHaveText('消息1');
  await expect(card.getByText('上一条')).toBeEnabled();
  await card.getByText('查看', { exact: true }).click();
  await expect.poll(() => phone.windows()).toContain('full_order_detail');
  await phone.back();
  await expect(card.locator('.words')).toHaveText('消息2');
  await tapAgain(card.getByText('查看', { exact: true }));
  // m1 and m2 are done by now, so from the end of the list the card has to return to m0, the one
  // left over.
  await expect(card.locator('.words')).toHaveText('消息0');
  await tapAgain(card.getByText('查看', { exact: true }));
  await expect.poll(() => phone.windows()).toContain('order_allocation_notify_list');
  // With no message left, the card closes by itself.
  await expect.poll(() => card.isDetached()).toBe(true);
  // The ids are noted in the order of viewing, not of the list, and each of them once.
  expect(phone.requests('BC62').map(({ msg_id }) => msg_id)).toEqual(['m1', 'm2', 'm0']);
});
