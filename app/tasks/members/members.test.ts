/*
 * Runs the member lists of a care task in a simulated phone and compares what the pages show with
 * the records and requests of a simulated backoffice. A test seeds a task through `runningTask`,
 * changes some of the records it gets back, and then opens a page with its parameters. Those
 * records are the backoffice's own, so a change made before a load shows in the page, and the
 * server's changes can be read from the same objects afterwards. Lost answers, refusals and a
 * second phone cover the cases where page and server disagree.
 */
import { expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { call, runningTask, takeAward, tasks } from '../fixture';

/**
 * Tests count the requests to this service, or lose one, to tell marking in the task from
 * recording the contact itself.
 */
const marking = `${tasks}.UpdateTaskStateService`;

/**
 * Stops once the choice is confirmed, because what follows differs: mostly a question that the
 * caller answers, but a toast when nobody is left to share out. The confirming button belongs to
 * the page `base`, not to the list of clerks.
 */
async function chooseClerks(phone: TestPhone, names: string[], open: () => Promise<unknown>): Promise<void> {
  const clerks = await phone.opened('html/main/choose_clerk_list', open);
  for (const name of names) await clerks.locator('.row', { hasText: name }).click();
  await (await phone.page('base')).locator('#footer').getByText('确定').click();
}

test('a manager spreads all members without a clerk over two, also while a search is on and when the answer is lost', async ({
  phone,
}) => {
  const { task, members } = runningTask(phone);
  const free = members.filter(({ member }) => !member.clerkId);
  // Members without a clerk who aren't in this task. With 12 in the whole database and 8 in the
  // task this is 4, and it must still be 4 after the spreading.
  const others = phone.backoffice.db.members.filter(({ clerkId }) => !clerkId).length - free.length;
  const params = { task_id: task.id, depot_ids: '101', query_type: '-2', task_canwh: '1' };
  const page = await phone.open('html/task/vip_list', { user: 'manager', title: '待维护会员', params });
  await expect(page.locator('.row')).toHaveCount(free.length);
  await typeIn(page.locator('.ipt'), free[0]!.member.name);
  await expect(page.locator('.row')).toHaveCount(1);

  const losses = ['request', 'answer'] as const;
  // Moves on with each call: index 0 loses the request, index 1 loses the answer, and from index 2
  // on the value is undefined, so nothing more is lost.
  let at = 0;
  phone.lose(`${tasks}.AssignVipToClerkService`, () => losses[at++]);
  const spread = async () => {
    await chooseClerks(phone, ['林静怡', '沈佳慧'], () => page.getByText('平均分配').click());
    // The search has left one row, yet the question must name all of the free members, since the
    // total comes from the server and not from the rows on show.
    await reply(phone, `确定要将${free.length}个会员平均分配给林静怡、沈佳慧等2人么`);
  };
  await spread();
  await phone.expectToast('没有收到答复，可能已经成功');
  await spread();
  await reply(phone, '仍要再提交一次吗？');
  await expect(page.getByText('暂无数据')).toBeVisible();

  const shares = ['3001', '3002'].map((id) => free.filter(({ member }) => member.clerkId === id).length);
  expect(shares.reduce((sum, share) => sum + share)).toBe(free.length);
  // Even means a difference of 0 or 1: 7 members give shares of 4 and 3. The sum above makes sure
  // that nobody was left out.
  expect(Math.abs(shares[0]! - shares[1]!)).toBeLessThan(2);
  expect(phone.backoffice.db.members.filter(({ clerkId }) => !clerkId)).toHaveLength(others);
  const own = { ...params, query_type: '-1', clerk_ids: '3001' };
  const share = await phone.open('html/task/vip_list', { title: '维护总量', params: own });
  // Counts from all members of the task, not from `free`, because the clerk may have had some
  // before the spreading.
  const all = members.filter(({ member }) => member.clerkId === '3001');
  await expect(share.locator('.total')).toContainText(`${all.length} 位会员`);
});

test('who wants to share out members that a colleague has given away is told so, and her list follows', async ({
  phone,
  colleague,
}) => {
  const { task } = runningTask(phone);
  const params = { task_id: task.id, depot_ids: '101', query_type: '-2', task_canwh: '1' };
  const opening = { user: 'manager', title: '待维护会员', params };
  // Both lists must be open before the colleague acts, so that the manager's own page still shows
  // members who are already given away.
  const [own, theirs] = [await phone.open('html/task/vip_list', opening), await colleague.open('html/task/vip_list', opening)];
  await expect(own.locator('.row').first()).toBeVisible();
  await chooseClerks(colleague, ['林静怡', '沈佳慧'], () => theirs.getByText('平均分配').click());
  await reply(colleague, '平均分配给');
  await expect(theirs.getByText('暂无数据')).toBeVisible();

  await chooseClerks(phone, ['沈佳慧'], () => own.getByText('平均分配').click());
  await phone.expectToast('没有可分配的会员');
  await expect(own.getByText('暂无数据')).toBeVisible();
  // This one request is the colleague's. On the other phone `spreadMembers` finds a total of 0 and
  // returns before it asks or saves.
  expect(phone.requests(`${tasks}.AssignVipToClerkService`)).toHaveLength(1);
});

test('a row tells the day of the last purchase, and all are chosen once each row is ticked', async ({ phone }) => {
  const { task, members } = runningTask(phone);
  const free = members.filter(({ member }) => !member.clerkId);
  const params = { task_id: task.id, depot_ids: '101', query_type: '-2', task_canwh: '1' };
  const page = await phone.open('html/task/vip_list', { user: 'manager', title: '待维护会员', params });
  const rows = page.locator('.list .row');
  await expect(rows).toHaveCount(free.length);
  await expect(rows.first().locator('.row-line').first()).toHaveText(/\d{4}-\d\d-\d\d消费/);
  await expect(page.getByText('从未消费')).toHaveCount(0);
  await page.getByText('多选').click();
  const all = page.locator('.foot-bar .tick');
  for (let at = 0; at < free.length; at++) {
    // Checked before each tap: with 3 rows the box must be empty after 0, 1 and 2 ticks, and
    // checked only after the third.
    await expect(all).not.toHaveClass(/checked/);
    await rows.nth(at).click();
  }
  await expect(all).toHaveClass(/checked/);
  await rows.first().click();
  await expect(all).not.toHaveClass(/checked/);
});

for (const edition of ['base', 'vuq']) {
  test(`each contact from the list counts for the task (${edition})`, async ({ phone }) => {
    const { task, members } = runningTask(phone);
    // Those already in state 2 are left out, as they aren't in the list of members still to be
    // contacted.
    const own = members.filter(({ row, member }) => member.clerkId === '3001' && row.state !== '2');
    for (const { member } of own) member.mobile = '13900000000';
    const before = phone.backoffice.db.careRecords.length;
    const params = { task_id: task.id, depot_ids: '101', clerk_ids: '3001', query_type: '1', task_canwh: '1' };
    const page = await phone.open('html/task/vip_list', { edition, title: '待维护会员', params });
    for (const done of [1, 2]) {
      await call(phone, page);
      if (done === 1) await takeAward(phone);
      // `done` is also the number of members contacted so far, so 5 rows become 4 and then 3.
      await expect(page.locator('.row')).toHaveCount(own.length - done);
      if (edition === 'vuq') await expect(page.locator('.counter.active .figure')).toHaveText(`${own.length - done}人`);
    }
    // Two contacts, two requests. If `inTask` didn't switch off the marking in `recordCare`, a
    // contact could be marked twice.
    expect(phone.requests(marking)).toHaveLength(2);
    expect(phone.backoffice.db.careRecords.slice(before).map(({ taskId }) => taskId)).toEqual([task.id, task.id]);
  });
}

test('without an answer about the task a call’s outcome shows in the list and in the page behind it', async ({ phone }) => {
  const { task, members } = runningTask(phone);
  const own = members.filter(({ row, member }) => member.clerkId === '3001' && row.state !== '2');
  for (const { member } of own) member.mobile = '13900000000';
  const params = { task_id: task.id, depot_ids: '101', clerk_ids: '3001', task_canwh: '1' };
  const execution = await phone.open('html/task/detail', { title: '执行情况', params });
  const counter = execution.locator('.counter', { hasText: '待维护会员' });
  await expect(counter).toContainText(`${own.length}人`);
  const page = await phone.opened('html/task/vip_list', () => counter.click());
  // Loses the marking alone; the call is still recorded. The list and the counter must
  // nevertheless end up one lower.
  phone.lose(marking, 'request');
  await call(phone, page);
  await takeAward(phone);
  await phone.expectToast('没有收到答复，请核对维护状态');
  await expect(page.locator('.row')).toHaveCount(own.length - 1);
  await phone.back();
  // The page behind was never opened anew, so it must have brought its counter up to date by
  // itself.
  await expect(counter).toContainText(`${own.length - 1}人`);
});

test('after the end of a task a contact is recorded without it', async ({ phone }) => {
  const { task, members } = runningTask(phone);
  for (const { member } of members) member.mobile = '13900000000';
  // With `task_canwh` at 0 `markDone` skips the marking and just refreshes the list, hence the
  // empty list of requests at the end.
  const params = { task_id: task.id, depot_ids: '101', clerk_ids: '3001', query_type: '1', task_canwh: '0' };
  const page = await phone.open('html/task/vip_list', { title: '待维护会员', params });
  await call(phone, page);
  await takeAward(phone);
  expect(phone.backoffice.db.careRecords.at(-1)).toMatchObject({ taskId: '', way: '3' });
  expect(phone.requests(marking)).toEqual([]);
});

test('a leaver’s members get new clerks, one by one, several at once, and all of the rest', async ({ phone }) => {
  const { task, members } = runningTask(phone, '1');
  const open = members.filter(({ row }) => row.state !== '2');
  const params = { task_id: task.id, depot_id: '101' };
  const page = await phone.open('html/task/vip_list_exclerk', { user: 'manager', edition: 'tkw', title: '会员归属修改', params });
  await expect(page.locator('.row').first()).toBeVisible();
  // Spreading is not offered while the list isn't narrowed to the members still to be changed.
  // Further down, under that filter, the same button is tapped.
  await expect(page.getByText('平均分配')).toBeHidden();
  await page.getByText('待修改', { exact: true }).click();
  await expect(page.locator('.total')).toContainText(`${open.length} 位会员`);

  // Unlike in `chooseClerks`, a tap on one clerk leads straight to the question, without a
  // confirming button.
  const giveTo = async (name: string, tap: () => Promise<unknown>) => {
    const clerks = await phone.opened('html/main/choose_clerk_list', tap);
    await clerks.locator('.row', { hasText: name }).click();
    await reply(phone, '确定要将所选会员的专属导购更改为');
  };
  // Read before she is given away, because she then leaves this list and is looked up by name
  // among the changed ones at the end.
  const her = await page.locator('.row b').first().innerText();
  await giveTo('林静怡', () => page.locator('[aria-label="更多"]').first().click());
  await expect(page.locator('.total')).toContainText(`${open.length - 1} 位会员`);

  // The server knows members by their cards, so a member without a card can't be given away.
  const ids = await page.locator('.row').evaluateAll((rows) => rows.slice(0, 3).map((row) => row.getAttribute('vip_id')));
  // Follows the order of `open`, not that of the rows, so `ticked[0]` need not be the first row on
  // the page.
  const ticked = open.filter(({ member }) => ids.includes(member.id));
  ticked[0]!.member.cardNo = '';
  // The page has loaded its members already, so it must load again after the card number was
  // removed.
  await phone.pull();
  await page.getByText('多选').click();
  for (const id of ids) await page.locator(`.row[vip_id="${id}"]`).click();
  // After a refusal the ticks stay.
  const loads = phone.requests(`${tasks}.QueryWhVipListService`).length;
  const mend = phone.refuse('MiraBrelService.Vip.UpdateVipExtendClerkService', '系统繁忙');
  await giveTo('沈佳慧', () => page.getByText('修改专属导购（3人）').click());
  await phone.expectToast('修改会员专属导购失败：系统繁忙');
  mend();
  await phone.back();
  // Waits until the list has loaded again after the refusal; the second try then shows that the
  // ticks outlast a reload.
  await expect.poll(() => phone.requests(`${tasks}.QueryWhVipListService`).length).toBeGreaterThan(loads);
  await giveTo('沈佳慧', () => tapAgain(page.getByText('修改专属导购（3人）')));
  // One was given away singly and two of the three ticked: 10 open members become 9, then 7.
  await expect(page.locator('.total')).toContainText(`${open.length - 3} 位会员`);
  expect(ticked.map(({ member }) => member.clerkId === '3002')).toEqual([false, true, true]);

  await chooseClerks(phone, ['林静怡', '沈佳慧'], () => page.getByText('平均分配').click());
  await reply(phone, '平均分配给');
  await expect(page.getByText('暂无数据')).toBeVisible();
  // Includes the member without a card, who was refused above and is reached by the spreading.
  expect(members.every(({ row, member }) => row.state === '2' && member.clerkId)).toBe(true);

  await page.getByText('已修改', { exact: true }).first().click();
  const row = page.locator('.row', { hasText: her }).first();
  await expect(row).toContainText('已修改');
  const detail = await phone.opened('html/vip/index', () => row.click());
  // The list was opened without `task_canwh`, so the 0 is what the list itself hands on to the
  // member's page.
  expect(await detail.evaluate(() => device.page.params)).toMatchObject({ task_id: task.id, task_canwh: '0' });
  await expect(detail.getByText('林静怡')).toBeVisible();
});

test('the month’s list works on the task that the server names', async ({ phone }) => {
  const { task, members } = runningTask(phone, '2');
  const own = members.filter(({ member }) => member.clerkId === '3001');
  // Opened without a task id. The first request therefore carries an empty one, which leaves the
  // leading space in ' 1'; the request after the change of order must carry the id from the
  // server's answer.
  const page = await phone.open('html/task/vip_month_loss_list', { title: '本月生日', params: { task_type: '2' } });
  await expect(page.locator('.row')).toHaveCount(own.length);
  await page.getByText('可用积分').click();
  const sent = () => phone.requests(`${tasks}.QueryPeriodTaskVipListService`);
  await expect
    .poll(() => sent().map(({ task_id, order_column }) => `${task_id} ${order_column}`))
    .toEqual([' 1', `${task.id} 2`]);
});
