/*
 * Runs the care pages on a test phone against a simulated backoffice, and checks both what the
 * screens show and what was requested or stored. Each test takes its member from `waiting`, which
 * reads the database instead of fixed names. The tests cover the whole path of a step, contacts
 * and records that fail, the search with its filters, and the edition 'vuq'.
 */
import '../../../core/ui/fixture';
import { day } from '../../../../backoffice/server/days';
import { asked, choose, dismiss, expect, reply, tapAgain, tapBar, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

/**
 * The service that saves a contact. Its requests show whether a step was recorded, and refusing it
 * simulates a failed save.
 */
const update = 'keloBrelService.service.vip.VipMaintenanceUpdateService';

/** A member of the signed-in clerk who waits for one step. */
function waiting({ backoffice: { db } }: TestPhone) {
  const open = db.yearCareRecords.filter(({ clerkId, done }) => clerkId === '3001' && !done);
  // Her only open step is needed: once it is done, she must leave the waiting tab. If one member
  // has two open steps and another has one, the second is taken. Without such a member the next
  // line throws.
  const step = open.find(({ memberId }) => open.filter((one) => one.memberId === memberId).length === 1)!;
  return { step, her: db.members.find(({ id }) => id === step.memberId)! };
}

// Follows one step through the list, the service window and the form, then back through the same
// windows and on to the member's details.
test('a clerk takes a member from the list, writes to her, and she is cared for everywhere', async ({ phone }) => {
  const { step, her } = waiting(phone);
  const list = await phone.open('html/msg/365vip_content', { title: '365服务会员' });
  // A locator is looked up anew at each use, so this one also finds her later in the other tab.
  const row = list.locator('.row', { hasText: her.mobile });
  const care = await phone.opened('html/365Service/index', () => row.getByText('待关怀').click());
  const records = care.locator('#records .row');
  // This count is the base for the four expected after sending.
  await expect(records).toHaveCount(3);
  const form = await phone.opened('html/365Service/sms', () => care.getByText('关怀', { exact: true }).click());
  // The spaces around the text are there to show that it is trimmed before it is sent and stored.
  await form.getByLabel('内容').first().fill(' 周六来试新款吗？ ');
  await form.getByText('发短信').first().click();
  await reply(phone, '将要使用当前手机发送短信，是否确认发送？', '发送');
  await expect(phone.top.locator('.banner', { hasText: her.mobile })).toContainText('周六来试新款吗？');

  await expect(records).toHaveCount(4);
  await expect(records.first()).toContainText('周六来试新款吗？');
  await expect(care.locator('#tasks')).toHaveText('暂无数据');
  // `step` is the object from the database itself, not a copy, so it shows what the save has
  // changed.
  expect(step).toMatchObject({ done: true, way: '1', content: '周六来试新款吗？', clerkId: '3001' });
  const award = await phone.page('html/common/gold_award');
  await dismiss(award);
  // The reward page has to be gone before the windows beneath it are checked.
  await expect.poll(() => award.isDetached()).toBe(true);
  expect(phone.requests('mira-service-mobile/api/mobile/getgoldreward/get')).toMatchObject([{ ref_id: her.id, type: '1010' }]);

  // The form closes itself half a second after its answer, so the window on top must be polled.
  await expect.poll(async () => (await phone.windows()).at(-1)).toMatch(/^365ServiceWin_/);
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['test']);
  // Nobody reloads by hand here: the return to the list refreshes it, and she no longer waits.
  await expect(row).toHaveCount(0);
  await list.getByText('已关怀').click();
  await expect(row.getByText('维护记录')).toBeVisible();
  const again = await phone.opened('html/365Service/index', () => row.getByText('维护记录').click());
  await expect(again.getByText('待维护任务')).toBeHidden();

  const detail = await phone.open('html/vip/index', { title: '会员详情', params: { vip_id: her.id } });
  await detail.getByText('维护纪录').click();
  await detail.getByText('365维护').click();
  await expect(detail.locator('.row:visible', { hasText: '周六来试新款吗？' })).toBeVisible();
});

// Tries the three ways in turn: a refused text message, a WeChat message that was not sent, and a
// call whose record fails at first.
test('what was not sent completes nothing, and a record that was not saved is saved alone', async ({ phone }) => {
  const { step, her } = waiting(phone);
  // The opener may not know the member's phone number, but the step does.
  const care = await phone.open('html/365Service/index', { title: '365服务', params: { vip_id: her.id, vip_phone: '' } });
  const form = await phone.opened('html/365Service/sms', () => care.getByText('关怀', { exact: true }).click());
  // Without the permission the sending fails after the clerk has confirmed it, so `finish` must
  // not be reached.
  await phone.top.evaluate(() => window.phone!.simulated.permissions(['sms'], false));
  await form.getByText('发短信').first().click();
  await reply(phone, '将要使用当前手机发送短信，是否确认发送？', '发送');
  await phone.expectToast('没有允许使用短信');
  await form.getByText('发微信').first().click();
  await phone.top.getByText('没有发送').click();
  // Neither of the two failed contacts may have asked for a record.
  expect(phone.requests(update)).toEqual([]);

  // The service refuses until `recover` is called, which happens while the question about the
  // retry is open.
  const recover = phone.refuse(update, '系统繁忙');
  await form.getByText('打电话').click();
  await expect(phone.top.getByText(her.mobile)).toBeVisible();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  await asked(phone, '系统繁忙，是否重新保存？');
  // The call has taken place, but the step stays open until its record is saved.
  expect(step.done).toBe(false);
  recover();
  await reply(phone, '系统繁忙，是否重新保存？', '重试');
  await expect(care.locator('#records .row').first()).toContainText(/已电话怀，通话时长\d+秒/);
  // One refused request and one retry make two. The call itself was made only once.
  expect(phone.requests(update)).toHaveLength(2);
});

test('the list is searched and filtered by task, and its count is the one of the to-dos', async ({ phone }) => {
  const service = 'com.kelo.app.service.service365';
  const { her, step } = waiting(phone);
  const list = await phone.open('html/msg/365vip_content', { title: '365服务会员' });
  const search = list.getByPlaceholder('姓名、手机号或卡号');
  await typeIn(search, ` ${her.mobile} `);
  await expect(list.locator('.row')).toHaveCount(1);
  // The box shows the trimmed search, not what was typed.
  await expect(search).toHaveValue(her.mobile);
  await list.getByText('筛选').click();
  const task = phone.backoffice.db.yearCareTasks.find(({ id }) => id === step.taskId)!;
  await list.locator('.tasks').getByText(task.name).click();
  await expect
    .poll(() => phone.requests(`${service}.Query365VipListByUserService`).at(-1))
    .toMatchObject({ task_id: task.id, conditions: her.mobile, wh_status: '0' });

  // Asks another service than the list does, so that two independent answers are compared.
  const count = await list.evaluate(() =>
    core.VekApi.invoke('keloBrelService.service.service365.Check365VipNumsService', {
      depot_id: '101',
      user_id: '3001',
      index: 0,
    }),
  );
  await search.fill('');
  await list.getByText('筛选').click();
  // Emptying the box alone proves nothing yet: the tap on this chip runs the search again, now
  // without text or task.
  await list.locator('.tasks').getByText('全部').click();
  await expect(list.locator('.row')).toHaveCount(count.data);
});

test('one edition filters by tab, and lists contacts of all kinds for a period', async ({ phone }) => {
  const { her } = waiting(phone);
  const path = 'mira-service-mobile/api/mobile';
  const list = await phone.open('html/msg/365vip_content', { edition: 'vuq', title: '365服务会员' });
  // A digit from 1 to 9 is required, so neither an empty tab nor the "?" of a failed count passes.
  await expect(list.locator('.tab-num')).toHaveText(/[1-9]/);
  await expect(list.locator('.row .coupons').first()).toHaveText(/^优惠券 \d+$/);
  await list.getByText('已关怀').click();
  await list.getByText('今年').click();
  const year = new Date().getFullYear();
  await expect
    .poll(() => phone.requests(`${path}/vip365/list`).at(-1))
    .toMatchObject({ whStatus: '1', begWhTime: `${year}-01-01 00:00:00`, endWhTime: `${year}-12-31 23:59:59` });
  // In the tab of finished members the period replaces the filters by task and state.
  expect(phone.requests(`${path}/vip365/list`).at(-1)).not.toHaveProperty('taskId');

  const [record, other] = phone.backoffice.db.yearCareRecords.filter(({ memberId, done }) => memberId === her.id && done);
  // Twelve remarks show that the numbers have two digits: the ninth must read 09 beside 12.
  record!.laterRemarks = Array.from({ length: 12 }, (_, at) => `第${at + 1}次`);
  // Given to another clerk, this record must not offer the button for a remark.
  other!.clerkId = '3002';
  const care = await phone.open('html/365Service/index', { edition: 'vuq', title: '365服务', params: { vip_id: her.id } });
  // The row is found by its twelfth remark, which stays when the thirteenth is added.
  const row = care.locator('#records .row', { hasText: '【备注12】第12次' });
  await expect(row).toContainText('【备注09】第9次');
  const others = care.locator('#records .row', { hasText: other!.content });
  await expect(others.getByText('添加备注')).toHaveCount(0);

  const remark = await phone.opened('html/vip/concern/edit_remark', () => row.getByText('添加备注').click());
  await remark.getByLabel('备注').fill('喜欢素色');
  await tapBar(phone, '确定');
  await expect(row).toContainText('【备注13】喜欢素色');

  await care.getByText('近一年').click();
  await choose(phone, '去年');
  await expect
    .poll(() => phone.requests(`${path}/vip/sub/task`).at(-1))
    .toMatchObject({ begDate: `${year - 1}-01-01 00:00:00`, endDate: `${year - 1}-12-31 23:59:59` });
  // The first request shows the period at the start, which ends with today, before any choice was
  // made.
  expect(phone.requests(`${path}/vip/sub/task`)[0]).toMatchObject({ endDate: `${day()} 23:59:59` });
  await tapAgain(care.getByText('去年'));
  await choose(phone, '全部');
  // The choice of all periods must leave out the start altogether, not send an empty one.
  await expect.poll(() => phone.requests(`${path}/vip/sub/task`).at(-1)).not.toHaveProperty('begDate');
});
