/*
 * Drives the contact pages on a simulated phone and checks what the clerk sees, what the opening
 * page is answered and what the back office has stored. The helper contact starts a contact from
 * an opener window and hands back the contact page together with done, which waits for the answer.
 * The tests then tap through calls, SMS and WeChat, with permissions refused, requests or answers
 * lost, or an edition changed. Stored records are compared with a count taken beforehand, so a
 * test does not depend on what the back office already holds.
 */
import '../../core/ui/fixture';
import { day } from '../../../backoffice/server/days';
import { asked, choose, expect, reply, tapAgain, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

type Kind = 'Phone' | 'Sms' | 'Wx';

/** Opens the page as the app does. `done` answers the contact, or undefined when the page was left without one. */
async function contact(phone: TestPhone, kind: Kind, count = 1, { edition = 'base', ...extras }: Record<string, string> = {}) {
  // Members without a number are left out, because the page refuses to send an SMS or to call when
  // a number is missing. Ids and numbers come from the same slice, so they stay in the same order.
  const members = phone.backoffice.db.members.filter(({ clerkId, mobile }) => clerkId === '3001' && mobile).slice(0, count);
  const [ids, numbers] = [members.map(({ id }) => id), members.map(({ mobile }) => mobile)];
  const opener = await phone.open('html/trial/hello', { edition });
  await opener.evaluate(
    ([name, vips, vip_ps, more]) => {
      // The promise is parked on the window instead of being returned. Evaluate would wait for a
      // returned promise, and this one settles after the test has worked through the contact page.
      Object.assign(window, { contact: core[`sendVip${name}`](vips, vip_ps, null, more) });
    },
    [kind, ids.join(), numbers.join(), extras] as const,
  );
  // Evaluate waits for the parked promise, so call this after the steps that end the contact or
  // leave the page; earlier it would block the test.
  const done = (): Promise<Record<string, any> | undefined> => opener.evaluate(() => (window as any).contact);
  return { ids, numbers, done, page: await phone.page('html/vip/choose_sms_template') };
}

/**
 * The clerk's records of today. The filter runs anew at each call, so a count has to be taken
 * before the contact and compared with one taken after it.
 */
const records = ({ backoffice }: TestPhone) =>
  backoffice.db.careRecords.filter(({ clerkId, doneAt }) => clerkId === '3001' && doneAt.startsWith(day()));

test('what was not made or sent is no contact, and the text is still there', async ({ phone }) => {
  const call = await contact(phone, 'Phone');
  await call.page.getByText('打电话').click();
  // Hanging up before the other side has answered makes no contact. The page stays open, and the
  // clerk has to leave it herself, which answers the opener with undefined.
  await phone.top.getByText('挂断').click();
  await phone.back();
  expect(await call.done()).toBeUndefined();

  const allow = (granted: boolean) =>
    phone.top.evaluate((isGranted) => window.phone!.simulated.permissions(['sms'], isGranted), granted);
  for (const kind of ['Sms', 'Wx'] as const) {
    const before = records(phone).length;
    const { page, done } = await contact(phone, kind);
    const text = page.getByLabel('内容');
    const send = page.getByText('发送', { exact: true });
    // With an empty message nothing is sent, and the page asks for a text before it asks for any
    // confirmation.
    await send.click();
    await expect(phone.top.getByText('请输入发送内容')).toBeVisible();
    await text.fill('您的裙子到了');
    // An SMS has a question to confirm before it goes out, while WeChat is handed the text at
    // once.
    const sendIt = async () => {
      await tapAgain(send);
      if (kind === 'Sms') await reply(phone, '将要使用当前手机给所选1位会员发送短信，是否确认发送？', '发送');
    };
    // The refused permission stops the SMS. WeChat does not depend on it, so there the failure
    // comes from the answer 没有发送.
    await allow(false);
    await sendIt();
    if (kind === 'Sms') await phone.expectToast('没有允许使用短信');
    else await phone.top.getByText('没有发送').click();
    // After a failure three things must hold: the text is kept, the page is still open, and no
    // record was added. The clerk can then simply send again.
    await expect(text).toHaveValue('您的裙子到了');
    expect(await phone.windows()).toContain('choose_sms_template');
    expect(records(phone)).toHaveLength(before);
    await allow(true);
    await sendIt();
    if (kind === 'Wx') await phone.top.getByText('已发送').click();
    // For a message the opener is answered with the log itself, so the text comes back as
    // maintain_content.
    expect(await done()).toMatchObject({ maintain_content: '您的裙子到了' });
    expect(records(phone)).toHaveLength(before + 1);
  }
});

test('a contact whose record could not be saved is saved again, and one in a care task leaves none', async ({ phone }) => {
  const log = 'keloBrelService.vipMaintain.SaveVipMaintainLogService';
  const { page, done } = await contact(phone, 'Phone');
  await page.getByText('打电话').click();
  await phone.top.getByText('对方接听').click();
  // The network goes after the call was answered but before it ends, so the call counts and just
  // the saving of its record fails.
  await phone.network('lost');
  await phone.top.getByText('挂断').click();
  // The question is awaited here without being answered, because the network must be back before
  // the retry is tapped.
  await asked(phone, '是否重试？');
  await phone.network('good');
  await reply(phone, '是否重试？', '重试');
  // A call answers with its duration, in seconds and in times, and not with the log that was
  // saved.
  expect(await done()).toMatchObject({ seconds: expect.any(Number), times: expect.any(Number) });
  // One request is listed although saving was tried twice: the try made without a network is not
  // among them.
  expect(phone.requests(log)).toMatchObject([{ type: '3', maintain_content: expect.stringMatching(/^通话时长\d+秒$/) }]);

  // The task_id makes isLogged false, so the opener still gets the log as its answer, but no save
  // request goes out. The count of requests therefore stays at the one from the call above.
  const inTask = await contact(phone, 'Wx', 1, { task_id: '7201' });
  await inTask.page.getByText('生日快乐！给您留了').click();
  await inTask.page.getByText('发送', { exact: true }).click();
  await phone.top.getByText('已发送').click();
  expect(await inTask.done()).toMatchObject({ type: 2 });
  expect(phone.requests(log)).toHaveLength(1);
});

test('who hears nothing of a contact’s record decides whether it goes out again', async ({ phone }) => {
  // With a lost answer the record is already stored, so the clerk cancels. With a lost request
  // nothing was stored, so she tries again. Both ways must end with exactly one more record.
  for (const [loss, answer] of [
    ['answer', '取消'],
    ['request', '重试'],
  ] as const) {
    const before = records(phone).length;
    phone.lose('keloBrelService.vipMaintain.SaveVipMaintainLogService', loss);
    const { page, done } = await contact(phone, 'Phone');
    await page.getByText('打电话').click();
    await phone.top.getByText('对方接听').click();
    await phone.top.getByText('挂断').click();
    // The question is the same in both cases, since the phone can't tell a lost request from a
    // lost answer.
    await reply(phone, '维护纪录可能已经保存，是否重试？', answer);
    expect(await done()).toMatchObject({ seconds: expect.any(Number) });
    expect(records(phone)).toHaveLength(before + 1);
  }
});

test('a message to several members needs all of their numbers', async ({ phone }) => {
  const { page, numbers, ids, done } = await contact(phone, 'Sms', 3);
  await page.getByText('大衣已经到店').click();
  // The phone's sms is wrapped so that it hangs until the test calls window.send, and then runs
  // the original. This holds the page in the middle of sending for as long as the checks below
  // need.
  await page.evaluate(() => {
    const { sms } = device.phone;
    device.phone.sms = async (message) => {
      await new Promise((resolve) => Object.assign(window, { send: resolve }));
      return sms(message);
    };
  });
  await page.getByText('发送', { exact: true }).click();
  await reply(phone, '将要使用当前手机给所选3位会员发送短信，是否确认发送？', '发送');
  await expect(page.getByRole('status')).toBeVisible();
  // A phone takes a while for several messages. Whoever left meanwhile would leave no record of them.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  await page.evaluate(() => (window as any).send());
  await expect(phone.top.locator('.banner', { hasText: numbers.join('、') })).toContainText('大衣已经到店');
  // Ids and numbers are paired by position, so a shift in either list would record a contact under
  // the wrong member.
  expect(JSON.parse((await done())!.vip_array)).toEqual(ids.map((vip_id, at) => ({ vip_id, vip_mobile: numbers[at] })));

  // Two ids with one number leave 2 - 1 = 1 missing, and the page names that count instead of
  // sending.
  const silent = await phone.open('html/vip/choose_sms_template', {
    title: '话术模版',
    params: { type: 'sms', vips: '1,2', vip_ps: '13800001111' },
  });
  await silent.getByText('发送', { exact: true }).click();
  await expect(phone.top.getByText('选择的vip有1无手机号,请重新选择')).toBeVisible();
});

test('a clerk keeps texts of his own', async ({ phone }) => {
  const { page } = await contact(phone, 'Sms');
  const text = page.getByLabel('内容');
  await page.getByText('大衣已经到店').click();
  await expect(text).toHaveValue(/大衣已经到店/);
  // The message still equals the template that was tapped, so changing the tab empties it. The
  // text typed next differs from it and has to survive the later tab change.
  await page.getByText('个人', { exact: true }).click();
  await expect(text).toHaveValue('');
  await text.fill('苏姐您好');

  await page.getByText('新建模版').click();
  const form = await phone.page('html/vip/choose_sms_add');
  // The commit button belongs to the footer of the surrounding base window, not to the form's own
  // page.
  const save = (await phone.page('base')).getByText('确定');
  await save.click();
  await expect(phone.top.getByText('消息类型不能为空！')).toBeVisible();
  // Tapping a type fills the title, whose absence the toast above complained about.
  await form.getByText('售后回访').click();
  await form.getByLabel('内容').fill('裤脚改好了');
  await tapAgain(save);
  const row = page.locator('.row:visible', { hasText: '裤脚改好了' });
  await expect(row).toBeVisible();
  await expect(text).toHaveValue('苏姐您好');

  await page.getByText('不限').click();
  await choose(phone, '售后回访');
  await expect(page.locator('.row:visible')).toHaveCount(2);
  await row.getByLabel('删除').click();
  await phone.top.getByText('确定', { exact: true }).click();
  await expect(row).toBeHidden();
  // The chosen type applies to both tabs, so the company's list is narrowed to 售后回访 as well, and
  // its texts offer no delete button.
  await page.getByText('官方').click();
  await expect(page.locator('.list-title:visible')).toHaveText(['售后回访']);
  await expect(page.getByLabel('删除')).toBeHidden();
});

test('a clerk looks up whom he has called', async ({ phone }) => {
  const { page, numbers } = await contact(phone, 'Phone');
  await page.getByText('打电话').click();
  await phone.top.getByText('对方接听').click();
  await phone.top.getByText('挂断').click();
  // The record is saved after the hang-up without the test waiting for it, so the test polls until
  // it is stored before it opens the history.
  await expect.poll(() => records(phone).filter(({ way }) => way === '3')).not.toEqual([]);
  await contact(phone, 'Phone');
  await tapBar(phone, '维护纪录');
  const history = await phone.page('html/vip/choose_sms_history');
  // The history opens on the tab of the contact page it was called from, here calls.
  await expect(history.locator('.common-tab.active').first()).toHaveText('电话');
  await expect(history.locator('.row').first()).toContainText('通话时长');
  await expect(history.locator('.row').first()).toContainText(numbers[0]!);
  await history.getByText('微信').click();
  await expect(history.getByText('通话时长')).toHaveCount(0);
});

test('the records open with all types when the server does not offer the one they are opened for', async ({ phone }) => {
  // The server offers type 1 alone, while phone stands for 3. No chip matches, so the page falls
  // back to 全部 and queries with an empty type.
  phone.answer('keloBrelService.vipMaintain.QueryClerkMaintainRecordFilterService', () => [{ type: 1, type_discribe: '短信' }]);
  const page = await phone.open('html/vip/choose_sms_history', { params: { type: 'phone' } });
  await expect(page.locator('.types .active')).toHaveText('全部');
  await expect
    .poll(() => phone.requests('keloBrelService.vipMaintain.QueryClerkMaintainRecordListService'))
    .toMatchObject([{ query_type: '' }]);
});

test('editions: one sends by its own number, one shows the history of the member', async ({ phone }) => {
  // These extras describe a whole filtered list of five members, of which the phone passes two.
  // The filter is an object, and the cast merely gets it past the string type of the extras.
  const query = {
    is_index_vip: '1',
    selectAll: '1',
    selectAllNum: '5',
    index_vip_filter: {
      ...Object.fromEntries('pageindex pagesize order_by order_type timetype'.split(' ').map((key) => [key, '1'])),
      ...Object.fromEntries('query_type query_type_sub menu_type'.split(' ').map((key) => [key, '0'])),
      vip_extend_id: '',
      depot_id: '101',
      paramName: '苏',
    } as unknown as string,
  };
  const { page, ids, done } = await contact(phone, 'Sms', 2, { edition: 'ruvo', ...query });
  await page.getByText('大衣已经到店').click();
  await page.getByText('发送', { exact: true }).click();
  // The request is lost, so the page can't know whether the messages went out. It warns the clerk,
  // and the same message sent again needs a further confirmation.
  phone.lose('mira-service-mobile/api/mobile/vipsms/send/message', 'request');
  await reply(phone, '将要使用短信平台给所选5位会员发送短信，是否确认发送？', '发送');
  await reply(phone, '短信可能已经发出');
  await tapAgain(page.getByText('发送', { exact: true }));
  await reply(phone, '仍要再提交一次吗');
  // Sending by the platform answers with the batch, meaning the filter plus the ids, and not with
  // the log.
  expect(await done()).toMatchObject({ paramName: '苏', selectAll: '1', vipIds: ids.join() });
  // The message goes to all members of the list, not only to those that the phone has loaded.
  const { db } = phone.backoffice;
  const found = db.members.filter(({ clerkId, name }) => clerkId === '3001' && name.includes('苏'));
  expect(db.groupMessages.at(-1)).toMatchObject({ memberIds: found.map(({ id }) => id) });

  // The button in the header is shown for one number and left out for two.
  for (const [count, shown] of [
    [1, 1],
    [2, 0],
  ] as const) {
    await contact(phone, 'Sms', count, { edition: 'vuq' });
    await expect((await phone.page('base')).getByText('维护纪录')).toHaveCount(shown);
  }
});

test('null rows among the templates are passed over', async ({ phone }) => {
  // Null stands in three places here: as a group, as an entry in a group, and as a group's whole
  // list.
  const templates = [null, { msg_title: '问候', list: [null, { id: '1', msg_content: '节日快乐' }] }, { list: null }];
  phone.answer('keloBrelService.vipMaintain.QueryPosVipMaintainTemplateListService', () => ({ data: templates, total: 3 }));
  const { page } = await contact(phone, 'Sms');
  await page.locator('#official').getByText('节日快乐').click();
  await expect(page.locator('#text')).toHaveValue('节日快乐');

  const data = [null, { id: '1', msg_title: '问候', msg_content: '节日快乐' }];
  phone.answer('MiraBrelService.Message.QueryMessageTemplateService', () => ({ data, total: 2 }));
  const picker = await phone.open('html/main/tmpl_sms', { title: '短信模版' });
  await expect(picker.getByText('节日快乐')).toBeVisible();
});

test('head office looks up what a member was sent today', async ({ phone }) => {
  const service = 'mira-service-bills/api/bills/vip/report/sms/records';
  const { db } = phone.backoffice;
  const her = db.members.find(({ mobile }) => mobile)!;
  const [model] = db.careRecords;
  const sent = { ...model!, memberId: her.id, way: '1', content: '裙子到了' };
  // The first record lies one second after midnight today and the second on the day before, so the
  // query for today must find just the first.
  db.careRecords = [
    { ...sent, id: '1', doneAt: `${day()} 00:00:01` },
    { ...sent, id: '2', doneAt: `${day(-1)} 10:00:00` },
  ];
  const page = await phone.open('html/vip/sms/query', { edition: 'wum', user: 'office', title: '会员短信查询' });
  // Opening the page must not query anything; the request goes out when 查询 is tapped.
  expect(phone.requests(service)).toEqual([]);
  await page.getByPlaceholder('会员手机号').fill(` ${her.mobile} `);
  await page.getByText('查询', { exact: true }).click();
  await expect(page.locator('.row')).toHaveText([new RegExp(`00:00\\s*${her.mobile}.*裙子到了`, 's')]);
  // The number was typed with spaces around it and must reach the server without them.
  expect(phone.requests(service)).toMatchObject([{ phone: her.mobile, startDate: day(), endDate: day() }]);
});
