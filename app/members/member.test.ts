/*
 * Plays a store clerk's work from end to end: finding a member, calling and writing to her,
 * enrolling a new one and doing care tasks. The tests follow the windows that open and close, then
 * compare `db` and the noted requests with what was done. Later tests break the network or single
 * answers at chosen moments, to show that work is kept, repeated on request and not doubled. A
 * call goes through `talk`, and `takeAward` then clears away the award that may follow it.
 */
import '../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day } from '../../backoffice/server/days';
import { asked, dismiss, expect, reply, tapAgain, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

const archives = 'miraBillsVipService.vip.archives';

/** Makes a call on the page that a tap on "打电话" has opened. */
async function talk(phone: TestPhone) {
  await (await phone.page('html/vip/choose_sms_template')).getByText('打电话').click();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  // Waits until the window has closed, so that a second call in the same test doesn't get hold of
  // the former page.
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');
}

async function takeAward(phone: TestPhone) {
  // The wait is long because this also runs on the slow network, where the award comes late.
  await expect.poll(() => phone.top.frames().some((frame) => frame.url().includes('gold_award')), { timeout: 15_000 }).toBe(true);
  const award = await phone.page('html/common/gold_award');
  await expect(award.getByText('恭喜获得5金币')).toBeVisible();
  await dismiss(award);
}

test('a clerk finds a member among thousands, calls and writes to her, and enrols a new one', async ({ phone }) => {
  const { db } = phone.backoffice;
  // With all members in this clerk's store and care, the list must count the full 5000.
  for (const member of db.members) Object.assign(member, { storeId: '101', clerkId: '3001' });
  // Number 4321 lies far beyond the first rows, so she has to be found by filter and search. She
  // starts without followers, so that the first tap on 关注 follows her.
  const her = Object.assign(db.members[4321]!, { name: '苏晚晴', mobile: '13900001111', cardTypeId: '55', followerIds: [] });

  const list = await phone.open('html/index_vip', { title: '会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  const find = async (text: string) => {
    await typeIn(search, text);
  };
  await expect(list.locator('.total')).toHaveText('5000 位会员');

  await list.getByText('筛选').click();
  const panel = await phone.page('html/vip/vip_filter');
  await panel.getByText('黑金卡').click();
  await panel.getByText('确定').click();
  await expect(list.locator('.total')).toHaveText(`${db.members.filter(({ cardTypeId }) => cardTypeId === '55').length} 位会员`);
  // Tries a part of the name, the end of the mobile with spaces around it, and the whole card
  // number. Each must leave just her.
  for (const part of ['晚晴', ' 0001111 ', her.cardNo]) {
    await find(part);
    await expect(list.locator('.row-title b')).toHaveText(['苏晚晴']);
  }

  await list.getByLabel('打电话').click();
  await talk(phone);
  await takeAward(phone);

  await list.getByText('苏晚晴').click();
  const detail = await phone.page('html/vip/index');
  await expect(detail.locator('.record')).toContainText('13900001111');
  await detail.getByText('关注', { exact: true }).click();
  await expect(detail.getByText('取消关注')).toBeVisible();
  expect(her.followerIds).toEqual(['3001']);
  await detail.getByText('发短信').click();
  const message = await phone.page('html/vip/choose_sms_template');
  await expect(message.getByText('苏晚晴 13900001111')).toBeVisible();
  await message.getByText('连衣裙补货了').click();
  await message.getByText('发送', { exact: true }).click();
  await reply(phone, '是否确认发送？', '发送');
  await expect(phone.top.locator('.banner', { hasText: '13900001111' })).toContainText('连衣裙补货了');
  await expect.poll(() => phone.windows()).not.toContain('choose_sms_template');
  // She may have older records, so only today's are compared: first the call, then the SMS.
  expect(db.careRecords.filter(({ memberId, doneAt }) => memberId === her.id && doneAt.startsWith(day()))).toMatchObject([
    { way: '3', clerkId: '3001' },
    { way: '1', content: expect.stringContaining('连衣裙补货了') },
  ]);
  await phone.back();
  // The list's own menu must know that she was followed on the detail page.
  await list.getByLabel('更多').click();
  await expect(list.getByText('取消关注')).toBeVisible();

  await list.getByText('筛选').click();
  await (await phone.page('html/vip/vip_filter')).getByText('重置').click();
  await (await phone.page('html/vip/vip_filter')).getByText('确定').click();
  await find('19912345678');
  let giveCard: ((card: object) => void) | undefined;
  // Holds back the answer with the card number. `giveCard` is set once the form has asked, and
  // calling it lets the answer go.
  phone.answer(`${archives}.GetVipCardId`, () => new Promise((resolve) => (giveCard = resolve)));
  await expect(list.getByText('暂无数据')).toBeVisible();
  const adding = { title: '新建会员', content: 'html/vip/add' };
  const form = await phone.opened(adding.content, () =>
    list.evaluate((params) => core.VekApiUI.openWindow('base', 'vip_add', params), adding),
  );
  await form.getByLabel('手机号').fill('19912345678');
  await form.getByLabel('姓名').fill('欧阳静');
  await form.getByText('女', { exact: true }).click();
  await form.getByText('生日').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  await form.getByText('保存').click();
  await expect.poll(() => giveCard).toBeDefined();
  // The card's number comes late. The member is then saved without a second tap.
  giveCard!({ card_id: '81999999' });
  await expect.poll(() => phone.windows()).not.toContain('vip_add');
  await find('19912345678');
  await expect(list.locator('.row')).toContainText(['欧阳静']);
  // The birthday is the date that the picker offers when it is confirmed untouched.
  expect(db.members.at(-1)).toMatchObject({
    mobile: '19912345678',
    sex: '2',
    clerkId: '3001',
    birthday: '1990-01-01',
    cardTypeId: '51',
  });
});

test('on a network that is lost and comes back slowly at each step, nothing is lost and nothing is done twice', async ({
  phone,
}) => {
  test.setTimeout(120_000);
  // Each step on the slow network gets 15 seconds, and the test as a whole two minutes.
  const patiently = expect.configure({ timeout: 15_000 });
  const { db } = phone.backoffice;
  const her = Object.assign(
    db.members.find(({ clerkId }) => clerkId === '3001')!,
    { name: '苏晚晴', mobile: '13900001111' },
  );
  const before = { members: db.members.length, records: db.careRecords.length };
  const lost = '网络异常,请求中断';
  // Switches from lost to slow just before the tap, so the repeated request does get through, but
  // late. Only a visible button counts, as a page may hold hidden ones.
  const retry = async (page: Frame) => {
    const button = page.getByText('重试', { exact: true }).filter({ visible: true });
    await button.waitFor();
    await phone.network('slow');
    await button.click();
  };

  const list = await phone.open('html/index_vip', { title: '会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  await expect(list.locator('.total')).toContainText('位会员');
  await phone.network('lost');
  await list.getByText('筛选').click();
  const panel = await phone.page('html/vip/vip_filter');
  await panel.getByText('有效', { exact: true }).click();
  await panel.getByText('确定').click();
  await expect(list.getByText(lost)).toBeVisible();
  // Typed while the filtered list has failed to load. The retry must therefore carry both: the
  // search leaves only her, and the last request still has the `vip_state` of the filter.
  await typeIn(search, '晚晴');
  await expect(list.getByText(lost)).toBeVisible();
  await retry(list);
  await patiently(list.locator('.row-title b')).toHaveText(['苏晚晴']);
  expect(phone.requests('keloBrelService.service.vip.VipNewHomePageQueryService').at(-1)).toMatchObject({ vip_state: '1' });

  await phone.network('lost');
  await list.getByText('苏晚晴').click();
  const detail = await phone.page('html/vip/index');
  await retry(detail);
  await patiently(detail.locator('.record')).toContainText('13900001111');

  for (const way of ['打电话', '发短信']) {
    await phone.network('lost');
    await detail.getByText(way).click();
    const contact = await phone.page('html/vip/choose_sms_template');
    if (way === '发短信') await contact.getByLabel('内容').fill('您的裙子到了');
    await contact.locator('.foot-bar .btn').click();
    if (way === '发短信') await reply(phone, '是否确认发送？', '发送');
    else for (const step of ['对方接听', '挂断']) await phone.top.getByText(step).click();
    // The network is lost when the contact is made, so the page asks whether to try again. Its
    // window may close only after the retry has succeeded.
    await retry(await asked(phone, '是否重试？'));
    await patiently.poll(() => phone.windows()).not.toContain('choose_sms_template');
    if (way === '打电话') await takeAward(phone);
  }
  // `toMatchObject` also compares the length of arrays, so a record that was written twice would
  // fail here.
  expect(db.careRecords.slice(before.records)).toMatchObject([
    { memberId: her.id, way: '3' },
    { memberId: her.id, content: '您的裙子到了' },
  ]);

  await phone.network('lost');
  const form = await phone.open('html/vip/add', { title: '新建会员' });
  await form.getByLabel('手机号').fill('19912345678');
  await form.getByLabel('姓名').fill('欧阳静');
  await form.getByText('生日').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  // The form is opened without a network and must say so. What was filled in meanwhile has to last
  // until the saving.
  await expect(form.getByRole('alert')).toHaveText(lost);
  await phone.network('slow');
  // The server enrols the member, and its answer is lost on the way.
  let hasFailed = false;
  await phone.top.context().route(
    /AddVip/,
    async (route) => {
      // `fetch` carries the request to the server and `abort` then drops the answer. With `times:
      // 1` this happens to the first request only.
      await route.fetch();
      await route.abort();
      hasFailed = true;
    },
    { times: 1 },
  );
  // A double tap must send one request. With the one that is confirmed later, this makes the two
  // counted at the end.
  await form.getByText('保存').dblclick();
  await patiently.poll(() => hasFailed).toBe(true);
  // While the first attempt is loading, another tap would not count as a new one, so its end is
  // awaited.
  await patiently(form.locator('[data-type="zy_toast_loading"]')).toBeHidden();
  await tapAgain(form.getByText('保存'));
  await reply(phone, '仍要再提交一次吗');
  // The second request reaches a server that already has this mobile, so it is refused with the
  // member's name and `db` gains one member, not two.
  await phone.expectToast('该手机号已是会员：欧阳静');
  expect(phone.requests(`${archives}.AddVip`)).toHaveLength(2);
  expect(db.members.slice(before.members)).toMatchObject([{ name: '欧阳静', mobile: '19912345678' }]);
});

/** One of the clerk's members whom he still has to look after for a task. */
function undone({ members, taskMembers }: TestPhone['backoffice']['db']) {
  // Task rows name a member but no clerk, so the clerk's members are gathered first. The result is
  // asserted to exist: the data must hold such a row.
  const own = new Set(members.filter(({ clerkId }) => clerkId === '3001').map(({ id }) => id));
  return taskMembers.find(({ memberId, state }) => own.has(memberId) && state !== '2')!;
}

test('a contact in a care task is recorded for it, and the first one does it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const row = undone(db);
  const before = db.careRecords.length;
  const page = await phone.open('html/vip/index', { params: { vip_id: row.memberId, task_id: row.taskId, task_canwh: '1' } });
  // Listens before the first call, since an event that has passed can't be caught later. It is
  // deliberately not awaited here but after the loop.
  const done = page.evaluate(
    (id) => new Promise((resolve) => device.events.on(`onVipWh_${id}`, () => resolve(true))),
    row.memberId,
  );
  // The first call is recorded for the task, brings the award and marks the member. The second is
  // an ordinary contact: its `taskId` is empty, and no further request to mark her goes out.
  for (const count of [1, 2]) {
    await tapAgain(page.getByText('打电话'));
    await talk(phone);
    await expect.poll(() => db.careRecords.length).toBe(before + count);
    if (count === 1) await takeAward(phone);
  }
  expect(await done).toBe(true);
  expect(db.careRecords.slice(before)).toMatchObject([
    { taskId: row.taskId, way: '3' },
    { taskId: '', way: '3' },
  ]);
  expect(phone.requests('MiraBrelService.Task.UpdateTaskStateService')).toHaveLength(1);
});

test('a record that was not saved is tried again, and a member who was not marked is marked by the next contact', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const row = undone(db);
  const before = db.careRecords.length;
  const marking = 'MiraBrelService.Task.UpdateTaskStateService';
  // Marking the member fails throughout this test, while the care record itself can be saved once
  // the network is back.
  phone.answer(marking, () => new Response('', { status: 502 }));
  const page = await phone.open('html/vip/index', { params: { vip_id: row.memberId, task_id: row.taskId, task_canwh: '1' } });
  await page.getByText('打电话').click();
  // Lost before the call is made, so that its record can't be saved at first.
  await phone.network('lost');
  await talk(phone);
  await asked(phone, '添加电话关怀维护记录失败');
  await phone.network('good');
  await reply(phone, '添加电话关怀维护记录失败', '重试');
  await phone.expectToast('没有收到答复，请核对维护状态');

  await page.getByText('打电话').click();
  await talk(phone);
  // Since the member is still unmarked, the second call tries to mark her again, and its record
  // carries the task too, unlike a call after a task that is done.
  await expect.poll(() => phone.requests(marking)).toHaveLength(2);
  expect(db.careRecords.slice(before)).toMatchObject([{ taskId: row.taskId }, { taskId: row.taskId }]);
});
