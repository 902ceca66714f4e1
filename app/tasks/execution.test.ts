/*
 * Follows care tasks through the pages of clerk, manager and office: confirming, contacting
 * members, drilling down and reading the bills. Where a test needs a task, `runningTask` picks one
 * with an unfinished member in store 101, and changes to its rows are made before the page opens.
 * Results are checked in the windows that stay open behind, in the requests sent, or in the `db`
 * itself.
 */
import { day } from '../../backoffice/server/days';
import { expect, reply, tapAgain, tapBar, test } from '../../tools/testing';
import { call, runningTask, takeAward, tasks } from './fixture';

const footer = { footer_file: 'html/templates/foot_commit_btn' };

test('a clerk confirms a task and calls a member, whom the manager then finds done under that clerk', async ({ phone }) => {
  const { task, members } = runningTask(phone);
  const own = members.filter(({ member }) => member.clerkId === '3001');
  // State 0 makes the clerk's members unconfirmed, so the list marks the task, and the number
  // gives the later call something to dial.
  for (const { row, member } of own) [row.state, member.mobile] = ['0', '13900000000'];

  const list = await phone.open('html/task/list', { title: '会员维护任务' });
  const row = list.locator('.row', { hasText: task.title });
  await expect(row.getByLabel('待确认')).toBeVisible();
  const info = await phone.opened('html/task/info', () => row.click());
  await expect(info.getByText(`${task.begin} ~ ${task.end}`)).toBeVisible();
  const button = (await phone.page('base')).locator('#footer .btn');
  await expect(button).toHaveText('确认任务');
  await button.click();
  await expect(button).toHaveText('执行情况');
  await expect(row.getByLabel('待确认')).toHaveCount(0);
  // One tap on the button confirms all the clerk's own members in the task, from 0 to 1.
  expect(own.map((one) => one.row.state)).toEqual(own.map(() => '1'));

  const execution = await phone.opened('html/task/detail', () => tapAgain(button));
  await expect(execution.getByText('导购明细')).toBeHidden();
  const all = await phone.opened('html/task/vip_list', () => execution.getByText('维护总量').click());
  // Before the call each of his members is listed as confirmed; afterwards exactly one has moved
  // on to done.
  await expect(all.locator('.row', { hasText: '已确认' })).toHaveCount(own.length);
  await call(phone, all);
  await takeAward(phone);
  await expect(all.locator('.row', { hasText: '已维护' })).toHaveCount(1);
  // The execution page was opened earlier and lies behind the list, so its figure changes only if
  // it hears of the call and asks again.
  await expect(execution.locator('.counter', { hasText: '已维护会员' })).toContainText('1人');

  const store = await phone.open('html/task/detail', {
    user: 'manager',
    title: '执行情况',
    params: { task_id: task.id, depot_ids: '101', task_canwh: '1' },
  });
  const cells = store.locator('.list .common-list-item', { hasText: '林静怡' }).locator('.common-list-item-col');
  // Counted from 0, column 1 is the number of his members and column 2 how many of them are done.
  await expect(cells.nth(1)).toHaveText(String(own.length));
  await expect(cells.nth(2)).toHaveText('1');
});

test('a record that a clerk writes on a member’s page shows in all the pages through which he came', async ({ phone }) => {
  const { task, members } = runningTask(phone);
  const own = members.filter(({ member }) => member.clerkId === '3001');
  // Confirmed but not yet looked after, so all of them appear under 待维护会员.
  for (const { row } of own) row.state = '1';

  const params = { task_id: task.id, ...footer };
  const info = await phone.open('html/task/info', { edition: 'tkw', title: '任务详情', params });
  const execution = await phone.opened('html/task/detail', async () => (await phone.page('base')).getByText('执行情况').click());
  const waiting = await phone.opened('html/task/vip_list', () => execution.getByText('待维护会员').click());
  await expect(waiting.locator('.row')).toHaveCount(own.length);
  const member = await phone.opened('html/vip/index', () => waiting.locator('.row').first().click());
  const form = await phone.opened('html/vip/concern/add', () => member.getByText('添加关怀记录').click());
  await form.locator('.ways').getByText('电话').click();
  await tapBar(phone, '提交');
  await reply(phone, '确定提交关怀记录吗？');

  // The member drops out of the waiting list. With 4 members, 3 rows remain and the task page says
  // `1/4 已维护`.
  await expect(waiting.locator('.row')).toHaveCount(own.length - 1);
  await expect(execution.locator('.counter', { hasText: '已维护会员' })).toContainText('1人');
  await expect(info.getByText(`1/${own.length} 已维护`)).toBeVisible();
});

test('from a notification the button waits for the task; a failure can be tried again', async ({ phone }) => {
  const { task } = runningTask(phone);
  // Held back so that the tap on the button comes while the task is still loading.
  const release = phone.hold(`${tasks}.QueryTaskVipNums`);
  const info = await phone.open('html/task/info', {
    user: 'manager',
    title: '任务详情',
    params: { task_id: task.id, ...footer },
  });
  const button = (await phone.page('base')).locator('#footer .btn');
  await button.click();
  // Refused once, so the retry further down gets its answer.
  phone.refuse(`${tasks}.QueryTaskDetailService`, '', 1);
  release();
  await expect(info.getByText('获取任务信息失败')).toBeVisible();
  await expect(button).toBeHidden();
  // The early tap must not open the execution page later, when the task has failed to load.
  expect(await phone.windows()).toEqual(['test']);
  await info.getByRole('button', { name: '重试' }).click();
  await expect(info.getByText(task.title)).toBeVisible();
  await expect(button).toBeVisible();
});

test('who asks for tasks gets those of his clerks, his store, or all', async ({ phone }) => {
  const scopes = [
    ['clerk', { user_id: '3001', depot_ids: '101', clerk_ids: '3001' }],
    ['manager', { user_id: '3002', depot_ids: '101' }],
    ['office', { user_id: '3004' }],
  ] as const;
  // The home tab also hands on the dates of its own figures.
  const params = { select_type: '2', dateType: '5', begDate: '2020-01-01', endDate: '2020-12-31' };
  for (const [user, scope] of scopes) {
    const page = await phone.open('html/task/list', { user, title: '会员维护任务', params });
    await expect(page.locator('.vektab.active')).toHaveText('已完成');
    // The user id differs in each round, so waiting for it makes sure that the request read next
    // belongs to this user.
    await expect.poll(() => phone.requests(`${tasks}.QueryTaskListService`).at(-1)?.user_id).toBe(scope.user_id);
    const sent = phone.requests(`${tasks}.QueryTaskListService`).at(-1)!;
    // Keeps just the names that were sent. A manager's request that also carried `clerk_ids` would
    // fail the comparison, and so would an office request with `depot_ids`.
    const names = ['user_id', 'depot_ids', 'clerk_ids'].filter((name) => name in sent);
    expect(Object.fromEntries(names.map((name) => [name, sent[name]]))).toEqual(scope);
    // Today's first and last second are sent, not the days of 2020 from `params`.
    expect(sent).toMatchObject({ select_type: '2', beg_date: `${day()} 00:00:00`, end_date: `${day()} 23:59:59` });
  }
});

test('the drill-down goes from companies to the clerks of a store, and starts anew without dates', async ({ phone }) => {
  const { task } = runningTask(phone);
  const task_info = { beg_date: task.begin, end_date: task.end };
  let page = await phone.open('html/task/detail', {
    user: 'office',
    title: '执行情况',
    params: { task_id: task.id, user_id: '3004', task_canwh: '1', task_info },
  });
  const sent = () => phone.requests(`${tasks}.QueryTaskExecuteDetailService`).at(-1)!;
  const statusSent = () => phone.requests(`${tasks}.QueryTaskExecuteStatusService`).at(-1)!;

  await page.locator('.period[name="wh"]').getByText('自定义').click();
  // Confirming the dialog untouched takes the days it starts with, which are the task's own from
  // `task_info`.
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await expect(page.getByText(`${task.begin} ~ ${task.end}`)).toBeVisible();
  const period = { wh_beg_date: `${task.begin} 00:00:00`, wh_end_date: `${task.end} 23:59:59`, rebuy_beg_date: '' };
  await expect.poll(sent).toMatchObject(period);
  await expect.poll(statusSent).toMatchObject(period);

  // The company's page keeps `user_id` from the page before; the store's page gets neither that
  // nor `dealer_ids`. The days chosen above are gone in the first step already.
  const steps = [
    ['杭州沐禾服饰有限公司', { dealer_ids: '11', user_id: '3004', depot_ids: '', wh_beg_date: '' }],
    ['杭州湖滨路店', { dealer_ids: '', user_id: '', depot_ids: '101' }],
  ] as const;
  for (const [name, scope] of steps) {
    page = await phone.opened('html/task/detail', () => page.getByText(name).click());
    await expect(page.locator('.heading')).toHaveText(name);
    await expect.poll(sent).toMatchObject(scope);
  }
  await expect(page.getByText('导购明细')).toBeVisible();
  // Members without a clerk open as a list at once, from a service of their own, with the store
  // but an empty `clerk_ids`.
  const free = await phone.opened('html/task/vip_list', () => page.getByText('未分配').click());
  await expect(free.getByText('平均分配')).toBeVisible();
  expect(phone.requests(`${tasks}.QueryVipListWithNoClerkService`).at(-1)).toMatchObject({ depot_ids: '101', clerk_ids: '' });
});

test('one edition goes from its stores straight to the members', async ({ phone }) => {
  const { task } = runningTask(phone);
  const params = { task_id: task.id, user_id: '3004', task_canwh: '1' };
  const page = await phone.open('html/task/detail', { user: 'office', edition: 'vuq', title: '执行情况', params });
  const members = await phone.opened('html/task/vip_list', () => page.getByText('杭州湖滨路店').click());
  await expect(members.locator('.counter.active')).toContainText('待维护会员');
  // The first request already carries the filter: `queryType` 1 is the kind of the active counter
  // 待维护会员.
  expect(phone.requests('mira-service-mobile/api/mobile/vipwh/list')[0]).toMatchObject({ depot_ids: '101', queryType: '1' });
});

test('a bill with which a member bought again leads to its goods, in the store that sold them', async ({ phone }) => {
  const { task } = runningTask(phone);
  const params = { task_id: task.id, depot_ids: '101' };
  const page = await phone.open('html/task/rebuy_order', { user: 'manager', title: '回购单据', params });
  const style = await phone.opened('html/style/style', () => page.locator('.row').first().click());
  const opened = await style.evaluate(() => device.page.params);
  expect(opened).toMatchObject({ depot_id: '101' });
  // The joined id keeps the order `style_id`, `color_id`, `stylever_id`: `12`, `3` and `4` would
  // give `1234`.
  expect(opened.stycolver_id).toBe(opened.style_id + opened.color_id + opened.stylever_id);
  expect(phone.backoffice.db.styleColors.map(({ id }) => id)).toContain(opened.stycolver_id);
});
