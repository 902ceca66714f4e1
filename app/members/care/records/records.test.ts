/*
 * Plays the care pages on a test phone and checks both what they show and what they send. The
 * helper member first reduces the backoffice data to one member in one open task without care
 * records, so that exact counts and empty lists can be expected. Refused requests, lost answers
 * and held answers then show that nothing is recorded too early or twice. The editions are opened
 * by name where their behaviour differs.
 */
import '../../../core/ui/fixture';
import type { Frame } from '@playwright/test';
import { day, now } from '../../../../backoffice/server/days';
import { choose, expect, reply, tapAgain, tapBar, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const save = 'MiraBrelService.Vip.SaveVipCareRecordService';
const tab = (page: Frame, name: string) => page.locator('.tabs').getByText(name, { exact: true });

/** A member of the signed-in clerk, in one open care task and without records. */
function member({ backoffice: { db } }: TestPhone) {
  // Asks for a phone number and an open id, so that no way of contact is turned down for want of
  // one.
  const her = db.members.find(({ clerkId, mobile, openId }) => clerkId === '3001' && mobile && openId)!;
  // Open means that it began today or earlier and ends today or later.
  const task = db.careTasks.find(({ begin, end, kind }) => kind === '0' && begin <= day() && end >= day())!;
  // Replaces the tables instead of adding to them; other rows would upset the exact counts below.
  db.careRecords = [];
  db.taskMembers = [{ taskId: task.id, memberId: her.id, state: '1' }];
  const vip_info = { vip_id: her.id, vip_mobile: her.mobile, card_id: her.cardNo, vip_openid: her.openId };
  return { her, task, params: { vip_id: her.id, vip_info } };
}

test('a clerk adds a record by hand, remarks on it and links it to a task, which is then done', async ({ phone }) => {
  const { her, task } = member(phone);
  const open = () => phone.open('html/vip/index', { edition: 'tkw', title: '会员详情', params: { vip_id: her.id } });
  const detail = await open();
  // The two figures must have changed places at the end, when the record is linked to the task.
  await expect(detail.locator('.care .figure')).toHaveText(['1', '0']);
  const page = await phone.opened('html/vip/concern/list', () => detail.locator('.care .figures').click());
  await expect(page.locator('#tasks .row')).toContainText(task.title);

  const form = await phone.opened('html/vip/concern/add', async () => (await phone.page('base')).getByText('添加记录').click());
  const submit = (await phone.page('base')).getByText('提交');
  await form.getByLabel('内容').fill('约好周六试穿');
  // No way is chosen yet, so this opens the menu of ways and saves nothing.
  await submit.click();
  await choose(phone, '电话');
  await expect(form.locator('.ways .checked')).toHaveText('电话');
  // Refuses the save until recover is called, so the first try must fail and leave the text in the
  // form.
  const recover = phone.refuse(save);
  await tapAgain(submit);
  await reply(phone, '确定提交关怀记录吗？');
  await phone.expectToast('记录没有保存，请重试');
  recover();
  await expect(form.getByLabel('内容')).toHaveValue('约好周六试穿');
  await tapAgain(submit);
  await reply(phone, '确定提交关怀记录吗？');

  await tab(page, '关怀记录').click();
  const record = page.locator('#records .row');
  await expect(record).toContainText('约好周六试穿');
  // This record has a remark already. A record that was made by a call has none, so the test takes the remark away.
  phone.backoffice.db.careRecords[0]!.remark = '';
  // A click on the tab reloads its list, which then sees the empty remark and offers to add one.
  await tab(page, '关怀记录').click();
  const remark = await phone.opened('html/vip/concern/edit_remark', () => record.getByText('添加备注').click());
  const confirm = (await phone.page('base')).getByText('确定');
  // Spaces alone must bring the message and leave the field empty.
  await remark.getByLabel('备注').fill('  ');
  await confirm.click();
  await phone.expectToast('请填写备注');
  await expect(remark.getByLabel('备注')).toHaveValue('');
  await remark.getByLabel('备注').fill('偏爱素色\n'.repeat(9));
  // The difference is the height of the text out of view. It is 0 only if the field has grown to
  // hold all nine lines.
  expect(await remark.getByLabel('备注').evaluate((area) => area.scrollHeight - area.clientHeight)).toBe(0);
  await remark.getByLabel('备注').fill('偏爱素色');
  await tapAgain(confirm);
  await expect(record).toContainText('【备注01】偏爱素色');

  await record.getByText('关联任务').click();
  await choose(phone, task.title);
  await phone.expectToast('关联任务成功');
  await expect(record).toContainText(`关联任务：${task.title}`);
  // The link is offered only while ref_id is empty, so the button must be gone now.
  await expect(record.getByRole('button', { name: '关联任务' })).toHaveCount(0);
  await tab(page, '待关怀').click();
  await expect(page.locator('#tasks')).toHaveText('暂无数据');
  await expect((await open()).locator('.care .figure')).toHaveText(['0', '1']);
});

test('only what reached her is recorded', async ({ phone }) => {
  const { task, params } = member(phone);
  let taken = false;
  // Set only when the handler below begins to wait. Once it is defined, the request to send has
  // arrived.
  let release!: () => void;
  const platform = 'MiraBrelService.PlatformService';
  phone.answer(platform, async ({ text }) => {
    // Answered at once, even when taken is true, so that only the later requests are held back.
    if (text('action') === 'getAllPrivateTemplate') return { template_list: [{ template_id: '1', title: '会员提醒' }] };
    // Keeps the promise's resolve in release, so the test decides when the answer comes.
    if (taken) await new Promise<void>((resolve) => (release = resolve));
    // An empty list stands for a message that wasn't sent, a list with an id for one that was.
    if (text('action') === 'sendSMSByMembers') return taken ? [{ messageId: '1' }] : [];
    return { list: [] };
  });
  const page = await phone.open('html/vip/concern/list', { edition: 'tkw', title: '会员关怀', params });
  async function write() {
    await page.getByText('关怀', { exact: true }).click();
    await (await phone.page('html/popover/vip_concern')).getByText('发短信').click();
    await (await phone.page('html/main/tmpl_sms')).getByText('生日祝福').click();
    await tapBar(phone, '确定');
  }
  await write();
  await phone.expectToast('发送短信失败');
  // The message failed, so reach gave no Care and no record may have been requested.
  expect(phone.requests(save)).toEqual([]);
  taken = true;
  await write();
  // While the message is on its way, nobody can send it again.
  await expect.poll(() => release).toBeDefined();
  await expect(page.getByRole('status')).toBeVisible();
  release();
  await phone.expectToast('发送短信成功');
  await expect(page.locator('#tasks')).toHaveText('暂无数据');
  // An array must match in length too, so this also proves that the failed first try saved
  // nothing.
  expect(phone.requests(save)).toMatchObject([{ wh_type: '1', wh_status: '1', task_id: task.id }]);
});

test('a record whose answer was lost isn’t written again without a question', async ({ phone }) => {
  // The form is opened by itself here, so its parameters must bring the footer with the button.
  const footer = { footer_file: 'html/templates/foot_confirm_btn', footerSureBtnText: '提交' };
  const params = { ...member(phone).params, ...footer };
  const form = await phone.open('html/vip/concern/add', { title: '添加关怀记录', params });
  await form.locator('.ways').getByText('电话').click();
  await form.getByLabel('内容').fill('约好周六试穿');
  // The backoffice writes the record but the page gets no answer, so the page can't tell whether
  // it was saved.
  phone.lose(save, 'answer');
  await tapBar(phone, '提交');
  await reply(phone, '确定提交关怀记录吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(form.getByLabel('内容')).toHaveValue('约好周六试穿');
  await tapBar(phone, '提交');
  // Declining the second try must leave the one record that the first try wrote.
  await reply(phone, '仍要再提交一次吗', '取消');
  expect(phone.backoffice.db.careRecords).toHaveLength(1);
});

test('elsewhere a task is done by a call, whose length is told, also when the answer to its record was lost', async ({
  phone,
}) => {
  const { her, task, params } = member(phone);
  phone.lose(save, 'answer');
  const page = await phone.open('html/vip/concern/list', { title: '会员关怀', params });
  await page.getByText('关怀', { exact: true }).click();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  // The clerk declines to save again. The task must still leave the list, because the first
  // request did write the record.
  await reply(phone, '记录可能已经保存', '取消');
  await expect(page.locator('#tasks')).toHaveText('暂无数据');
  const { db } = phone.backoffice;
  expect(db.careRecords).toMatchObject([{ way: '3', taskId: task.id, memberId: her.id }]);

  const model = db.careRecords[0]!;
  // 3725 is one hour, two minutes and five seconds. The others try a full minute, a fraction of a
  // second and no length at all.
  const lengths = [3725, 60, 59.5, 0];
  // The last digit of the time runs 9, 8, 7, 6, so a list with the newest first keeps the order of
  // lengths.
  db.careRecords = lengths.map((callSeconds, at) => ({
    ...model,
    id: `${at}`,
    callSeconds,
    doneAt: `${now().slice(0, -1)}${9 - at}`,
  }));
  await tab(page, '关怀足迹').click();
  await expect(page.locator('#footprints .row-line')).toHaveText(
    ['1小时2分5秒', '1分', '59.5秒', ''].map((text) => `通话时长：${text}`),
  );
});

test('one edition wants the text of a record', async ({ phone }) => {
  const { params } = member(phone);
  const form = await phone.open('html/vip/concern/add', {
    edition: 'vuq',
    title: '添加维护记录',
    params: { ...params, vip_info: { ...params.vip_info, ref_id: '7201' }, footer_file: 'html/templates/foot_confirm_btn' },
  });
  // The ref_id in vip_info already names the task, so the form doesn't ask for one.
  await expect(form.getByText('关联任务')).toBeHidden();
  // The way is checked before the text. Without one the menu would open and the message about the
  // text wouldn't come.
  await form.getByText('到店').click();
  const submit = (await phone.page('base')).getByText('确定');
  await submit.click();
  await phone.expectToast('请输入维护内容');
  const box = form.getByLabel('内容');
  const hidden = () => box.evaluate((area) => area.scrollHeight - area.clientHeight);
  await box.fill('试了两套\n'.repeat(9));
  expect(await hidden()).toBe(0);
  // With more text than that the box scrolls, and the line where the clerk writes stays in sight.
  await box.fill('试了两套\n'.repeat(40));
  await box.press('Enter');
  // Forty lines are more than the box may grow to, so it stops at 300 pixels and scrolls.
  expect((await box.boundingBox())!.height).toBe(300);
  // Hidden height less scrollTop is what still lies below the view. Under 30 pixels means that the
  // end of the text is in sight.
  await expect.poll(async () => (await hidden()) - (await box.evaluate((area) => area.scrollTop))).toBeLessThan(30);
  await box.fill('试了两套');
  await tapAgain(submit);
  await reply(phone, '确定提交维护记录吗？');
  // This edition sends the text as wh_content, so wh_remark stays empty, and the task comes from
  // vip_info.
  await expect
    .poll(() => phone.requests(save))
    .toMatchObject([{ wh_type: '5', wh_content: '试了两套', wh_remark: '', ref_id: '7201' }]);
});

test('the history of a member begins with the last year', async ({ phone }) => {
  const { her } = member(phone);
  const page = await phone.open('html/vip/vip_wh_history', { edition: 'vuq', title: '会员维护记录', params: { vip_id: her.id } });
  await expect(page.locator('.list')).toContainText('发了三套搭配图');
  const shell = await phone.page('base');
  await shell.getByText('近一年').click();
  await choose(phone, '前年');
  await expect(shell.getByText('前年')).toBeVisible();
  // 前年 is the year before last: in 2031 the period begins on 2029-01-01.
  const year = new Date().getFullYear() - 2;
  // Looks at the latest request, since opening the page has already sent one for the first period.
  await expect
    .poll(() => phone.requests('mira-service-mobile/api/mobile/vip/sub/task').at(-1))
    .toMatchObject({ begDate: `${year}-01-01 00:00:00`, vipId: her.id });
  await expect(page.locator('.list')).toContainText('暂无数据');
});
