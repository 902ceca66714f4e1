/*
 * Drives the pages on a simulated phone with a simulated back office, and checks both what the
 * pages show and which requests they send. The first test follows one problem through the people
 * who take part, from the report to the history. The others take up single rules and failures: who
 * may mend or delete, what a refused or lost request leads to, and what a filter sends. Several of
 * them look up a problem by handler and state, so the prepared data must contain one that fits.
 */
import type { Frame } from '@playwright/test';
import { addPhoto, choose, expect, reply, test, typeIn } from '../../../tools/testing';
import { type TestPhone, tapAgain } from '../../../tools/testing/phone';
import { inspectorId } from '../fixture';

const patrol = 'MiraBrelService.patrol';
const saveQuestion = `${patrol}.SavePatrolQuestionFeedbackService`;
const saveResult = `${patrol}.SavePatrolQuestionRectifyService`;
const sms = 'MiraBrelService.service.sms.CreateOutgoingSmsService';
const user = 'supervisor';

/** Finds people in the chooser by their names, and taps each. */
async function chooseClerks(phone: TestPhone, form: Frame, row: string, ...names: string[]): Promise<void> {
  // The tap lands near the row's upper left corner, because a tap on a chip would take that person
  // away instead of opening the chooser.
  await form
    .locator('.form-row', { hasText: row })
    .first()
    .click({ position: { x: 20, y: 20 } });
  const chooser = await phone.page('html/main/choose_user_list');
  await chooser.locator('.common-tab', { hasText: '全部' }).click();
  for (const name of names) {
    await typeIn(chooser.locator('.ipt'), name);
    await chooser.locator('.row', { hasText: name }).first().click();
  }
  // One handler is enough, so that chooser closes by itself and the test waits until it is gone.
  // The other rows take several people, and their chooser stays open until the test goes back.
  if (row === '处理人') await expect.poll(() => chooser.isDetached()).toBe(true);
  else await phone.back();
}

/**
 * Asks a service for a count as the given user. `ask` isn't called here: its source text is put
 * into the expression and runs in the opened page, where `core` exists. It can therefore use
 * nothing from this file except what is passed as its argument.
 */
const countOf = async (phone: TestPhone, service: string, code: string) => {
  const page = await phone.open('html/trial/hello', { user: code });
  const ask = (name: string) => core.VekApi.invoke(name, { user_id: core.VekApi.getLoginUser().USERID });
  return page.evaluate(`(${ask})('${patrol}.${service}').then(({ data }) => data)`);
};

test('a free question reaches its handler and who is copied, and its result the history', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Without earlier problems, the counts of 1 further down can come only from the problem reported
  // here.
  db.patrolQuestions = [];
  const params = { department_id: '101', depot_info: { DEPARTMENT_NAME: '湖滨路店(HZ01)', DEPARTMENT_USER_ID: 'HZ01' } };
  const items = await phone.open('html/check_depot/colligation_check', { user, title: '自由巡店', params });
  await items.locator('.ipt').fill('试衣');
  await items.locator('.search-ico').click();
  await expect(items.locator('.row')).toHaveCount(1);
  const item = await phone.opened('html/check_depot/colligation_check_detail', () => items.getByText('试衣间').click());
  // The code in brackets is left out of the heading: 湖滨路店(HZ01) shows as 湖滨路店.
  await expect(item.locator('.store-name')).toHaveText('湖滨路店');
  const header = (await phone.page('base')).getByText('问题反馈');
  const form = await phone.opened('html/check_depot/inspect_question_add', () => header.click());
  const submit = form.getByText('提交', { exact: true });
  // The form is submitted empty and then with one more entry each time, which fixes the order of
  // the messages: description, photo, handler.
  await submit.click();
  await phone.expectToast('请输入问题描述');
  await form.locator('textarea').fill('二号门锁坏了');
  await tapAgain(submit);
  await phone.expectToast('请上传图片');
  await addPhoto(phone, form.locator('.photo-box'));
  await tapAgain(submit);
  await phone.expectToast('请选择处理人');
  await chooseClerks(phone, form, '处理人', '沈佳慧');
  await chooseClerks(phone, form, '抄送人', '林静怡', '许文博');
  await expect(form.locator('#handler > *')).toHaveText(['沈佳慧']);
  // A double tap takes away one of them.
  await form.locator('#copied').getByText('林静怡').dblclick();

  // The service refuses until `mend` is called. The toast must join the page's own words with the
  // server's reason.
  const mend = phone.refuse(saveQuestion, '内部错误');
  await tapAgain(submit);
  await reply(phone, '是否确定提交？');
  await phone.expectToast('提交失败：内部错误');
  mend();
  // This time the request is lost on its way, so nothing is saved. The page can't know that, and
  // asks once more before the next attempt is sent.
  phone.lose(saveQuestion, 'request');
  await tapAgain(submit);
  await reply(phone, '是否确定提交？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(submit);
  await reply(phone, '是否确定提交？');
  await reply(phone, '仍要再提交一次吗？');
  await phone.expectToast('发送短信提醒成功');
  await expect(item.locator('.row', { hasText: '二号门锁坏了' })).toContainText('待整改');
  // The three attempts share one upload: a photo that has been sent isn't sent again.
  expect(phone.requests('UploadFile')).toHaveLength(1);
  // Index 2 is the third attempt, after the refused one and the lost one. 林静怡 was tapped away, so
  // 3004 is the only id left in send_user_id, and the second tap of the double tap took nobody
  // else.
  const sent = phone.requests(saveQuestion)[2];
  expect(sent).toMatchObject({ proc_user_id: '3002', send_user_id: '3004', video_urls: '', ch_item_id: '653' });
  // The arrays must have the same length, so this also proves that the two failed attempts sent no
  // SMS.
  expect(phone.requests(sms)).toMatchObject([
    { phone: db.users[1].mobile, sms: '巡店检查提醒：你有个"试衣间"问题需要处理，请及时登录APP处理' },
  ]);

  const told = () => db.notifications.slice(-2).map(({ userId, kind, text }) => `${userId} ${kind} ${text}`);
  expect(told()).toEqual(['3002 10007 二号门锁坏了', '3004 10008 二号门锁坏了']);

  // The count drops when the message is opened: it is 1 here and 0 after the page with the problem
  // has been shown.
  expect(await countOf(phone, 'QueryQuestionCountBySendUserService', 'office')).toBe(1);
  const messages = await phone.open('html/check_depot/inspect_list', {
    user: 'office',
    title: '消息',
    params: { query_type: '1' },
  });
  const message = await phone.opened('html/check_depot/inspect_question_info', () => messages.getByText('问题反馈').click());
  await expect(message.getByText('二号门锁坏了')).toBeVisible();
  expect(await countOf(phone, 'QueryQuestionCountBySendUserService', 'office')).toBe(0);

  expect(await countOf(phone, 'QueryQuestionCountByProcUserService', 'manager')).toBe(1);
  const list = await phone.open('html/check_depot/inspect_list', { user: 'manager', title: '整改', params: { query_type: '0' } });
  const question = await phone.opened('html/check_depot/inspect_question_info', () => list.locator('.row').click());
  await question.locator('textarea').fill('已换新锁');
  await addPhoto(phone, question.locator('.photo-box'));
  // The result goes to the inspector unless somebody else is chosen.
  await expect(question.locator('#receivers > *')).toHaveText(['周明辉']);
  // The preset inspector isn't ticked in the chooser, so choosing somebody replaces him in the row
  // instead of adding to him.
  await chooseClerks(phone, question, '发送人', '许文博');
  await expect(question.locator('#receivers > *')).toHaveText(['许文博']);
  await question.getByText('提交', { exact: true }).click();
  await phone.expectToast('保存成功');
  // The list behind has to follow by itself: the mended problem leaves the first tab and is found
  // under 已完成.
  await expect(list.getByText('暂无数据')).toBeVisible();
  await list.getByText('已完成').click();
  await expect(list.locator('.row')).toContainText('整改完成');
  // The receiver and the creator are separate fields. Choosing another receiver leaves
  // create_user_id with the inspector.
  expect(phone.requests(saveResult)).toMatchObject([{ rect_user_id: '3004', create_user_id: inspectorId }]);
  expect(told().at(-1)).toBe('3004 10008 已换新锁');

  const history = await phone.open('html/check_depot/inspect_question_history', { user, title: '反馈历史', params });
  // The s flag lets each dot match line breaks too, so one pattern checks the order of the texts
  // over the whole card.
  await expect(history.locator('.card')).toContainText(/试衣间.*整改完成.*二号门锁坏了.*整改结果.*已换新锁.*许文博/s);
});

test('only the handler of an open question can report its result', async ({ phone }) => {
  const { db } = phone.backoffice;
  const open = db.patrolQuestions.find((one) => one.handlerId === '3002' && one.state === '0')!;
  const mended = db.patrolQuestions.find((one) => one.handlerId === '3002' && one.state === '1')!;
  // Each case names the user, the problem, both types and the one part that may be visible, or an
  // empty text for none. The second case repeats the first with query_type as a number, which must
  // make no difference.
  for (const [code, id, question_type, query_type, shows] of [
    ['manager', open.id, '0', '0', 'form'],
    ['manager', open.id, '0', 0, 'form'],
    ['manager', open.id, '1', '1', ''],
    ['manager', open.id, '0', '1', ''],
    ['manager', mended.id, '0', '0', '.result'],
    ['manager', mended.id, '0', '1', ''],
    ['supervisor', open.id, '0', '-1', ''],
    ['supervisor', mended.id, '1', '1', '.result'],
  ] as const) {
    const params = { question_id: id, question_type, query_type };
    const page = await phone.open('html/check_depot/inspect_question_info', { user: code, title: '问题详情', params });
    await expect(page.getByText('巡查问题')).toBeVisible();
    // Collecting every visible part, rather than looking for the expected one, makes a case fail
    // as well when the form and the result show together.
    const visible = await page.locator('form:visible, .result:visible').evaluateAll((all) => all.map(({ tagName }) => tagName));
    expect(visible, JSON.stringify([code, params])).toEqual(shows ? [shows === 'form' ? 'FORM' : 'DIV'] : []);
  }
});

test('a question without a result is asked for again, and what was typed outlives a refresh', async ({ phone }) => {
  const question = phone.backoffice.db.patrolQuestions.find((one) => one.handlerId === '3002' && one.state === '0')!;
  // The test pulls the page down with a mouse, which would drag a photo away instead.
  question.photos = '';
  const service = `${patrol}.QueryPatrolQuestionDetailService`;
  // The last argument limits the refusal to one request, so the tap on 重试 gets the problem.
  phone.refuse(service, '', 1);
  const params = { question_id: question.id, question_type: 0, query_type: 0 };
  const page = await phone.open('html/check_depot/inspect_question_info', { user: 'manager', title: '问题详情', params });
  await expect(page.getByText('获取问题详情失败')).toBeVisible();
  await page.getByText('重试').click();
  await page.locator('textarea').fill('正在处理');
  await page.evaluate(() => scrollTo(0, 0));
  await phone.pull();
  // The three requests are the refused one, the retry and the one after the pull. Without this
  // wait, the text could be checked before the new load had a chance to overwrite it.
  await expect.poll(() => phone.requests(service).length).toBe(3);
  await expect(page.locator('textarea')).toHaveValue('正在处理');
  // With the preset receiver gone and the description and photo in place, the missing receiver is
  // all that can stop the form.
  await page.locator('#receivers').getByText('周明辉').click();
  await addPhoto(phone, page.locator('.photo-box'));
  await page.getByText('提交', { exact: true }).click();
  await phone.expectToast('请选择发送人');
});

test('a record can be deleted by who made it, as long as the store has done nothing', async ({ phone }) => {
  const row = { REPORT_ID: '1', USER_ID: inspectorId, STATE_VALUE: '待整改', rech_count: '0', SCORE: 8, TOTAL_SCORE: 10 };
  const question = { ...row, REPORT_ID: '', QUESTION_ID: '5' };
  // Each case changes the inspector's own open report a little and says whether it can be deleted.
  // A rech_count of "1" forbids it for a report in state 待整改, but not for a problem or in state
  // 无需整改. A record of somebody else needs DELETABLE.
  const cases = [
    [row, true],
    [{ ...row, rech_count: '2' }, true],
    [{ ...row, rech_count: '1' }, false],
    [{ ...question, rech_count: '1' }, true],
    [{ ...row, STATE_VALUE: '无需整改', rech_count: '1' }, true],
    [{ ...row, STATE_VALUE: '整改完成' }, false],
    [{ ...row, USER_ID: '1' }, false],
    [{ ...row, USER_ID: '1', DELETABLE: '1' }, true],
  ] as const;
  const history = `${patrol}.PageQueryCheckHistoryByDepotService`;
  phone.answer(history, () => ({ data: cases.map(([record]) => record), total: cases.length }));
  phone.answer(`${patrol}.DeletePatrolHistoryService`, () => undefined);
  const params = { ch_item_id: '653', department_id: '101' };
  const page = await phone.open('html/check_depot/colligation_check_detail', { user, title: '自由巡店', params });
  // Waits until all rows are there, because `evaluateAll` takes the rows it finds at that moment
  // and doesn't wait for more.
  await expect(page.locator('.row[tap]')).toHaveCount(cases.length);
  const shown = await page
    .locator('.row[tap]')
    .evaluateAll((rows) => rows.map((one) => Boolean(one.querySelector('.icon-delete'))));
  expect(shown).toEqual(cases.map(([, isShown]) => isShown));
  // Only rows that can be deleted have the icon: those at 0, 1, 3, 4 and 7. The third icon
  // therefore belongs to row 3, the problem, which is why the request below carries question_id 5.
  await page.locator('.icon-delete').nth(2).click();
  await reply(phone, '确定删除该问题反馈?');
  await expect.poll(() => phone.requests(history).length).toBe(2);
  expect(phone.requests(`${patrol}.DeletePatrolHistoryService`)).toEqual([{ delete_type: '2', report_id: '', question_id: '5' }]);

  // The store is missing from the parameters, so the page must show its alert without asking for a
  // history. The number of requests stays at 2.
  const none = await phone.launch('html/check_depot/colligation_check_detail', {
    user,
    title: '巡店',
    params: { ch_item_id: '653' },
  });
  const alert = await phone.page('html/UI/transparent_pop', none);
  await expect(alert.getByText('获取巡店类型失败')).toBeVisible();
  expect(phone.requests(history)).toHaveLength(2);
});

test('messages are narrowed by item, and the history by what was typed', async ({ phone }) => {
  const service = `${patrol}.PageQueryPatrolQuestionListBySendUserService`;
  const messages = await phone.open('html/check_depot/inspect_list', {
    user: 'office',
    title: '消息',
    params: { query_type: '1' },
  });
  // Goes to one item and back to all, to show that the filter can be lifted again. The requests
  // carry no item, then 654, then no item, and the menu's own id for all of them isn't sent.
  for (const name of ['收银台', '全部']) {
    await tapAgain(messages.locator('.item'));
    await choose(phone, name);
    await expect(messages.locator('.item')).toHaveText(name === '全部' ? '项目' : name);
  }
  await expect.poll(() => phone.requests(service).map((sent) => sent.ch_item_id)).toEqual(['', '654', '']);

  const params = { department_id: '101' };
  const history = await phone.open('html/check_depot/inspect_question_history', { user, title: '反馈历史', params });
  // The search trims the text and puts it in capitals, both in the field and in the request: " m码
  // " becomes "M码".
  await history.locator('.ipt').fill(' m码 ');
  await history.locator('.search-ico').click();
  await expect(history.locator('.ipt')).toHaveValue('M码');
  const asked = () =>
    phone.requests('mira-service-mobile/api/mobile/checkdepot/page/query/question').map(({ keyword }) => keyword);
  await expect.poll(asked).toEqual(['', 'M码']);
});

test('the earlier home asks for the position once, and leads to an item’s questions', async ({ phone }) => {
  const home = await phone.open('html/check_depot/inspect', { user, title: '巡店管理' });
  await expect(home.locator('.stores .tag').first()).toHaveText(/^距离\d+(\.\d+)?米$/);
  // Setting up the tabs mustn't load the stores a second time.
  expect(phone.requests(`${patrol}.PageQueryPatrolDepotListService`)).toHaveLength(1);
  const items = await phone.opened('html/check_depot/inspect_items', () => home.locator('.stores .row').first().click());
  const questions = await phone.opened('html/check_depot/inspect_questions', () => items.getByText('价签').click());
  await expect(questions.locator('.item-name')).toHaveText('巡店项目：价签');
  const header = (await phone.page('base')).getByText('问题反馈');
  const form = await phone.opened('html/check_depot/inspect_question_add', () => header.click());
  // No handler has been chosen yet, so there is no mobile number and the choice about the SMS
  // stays hidden.
  await expect(form.locator('.sms')).toBeHidden();
});

test('a result whose answer is lost shows in the question', async ({ phone }) => {
  const { db } = phone.backoffice;
  const found = db.patrolQuestions.find((one) => one.handlerId === '3002' && one.state === '0')!;
  // With a single problem left, `.row` can mean no other, and the list must be empty once it is
  // mended.
  db.patrolQuestions = [found];
  const list = await phone.open('html/check_depot/inspect_list', { user: 'manager', title: '整改', params: { query_type: '0' } });
  const question = await phone.opened('html/check_depot/inspect_question_info', () => list.locator('.row').click());
  await question.locator('textarea').fill('已换新锁');
  await addPhoto(phone, question.locator('.photo-box'));
  // Here the answer is lost, not the request, so the result is stored although the page hears
  // nothing of it. The page then has to show that result in place of the form.
  phone.lose(saveResult, 'answer');
  await question.getByText('提交', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(question.locator('.result')).toContainText('已换新锁');
  await expect(question.locator('form')).toBeHidden();
  await phone.back();
  await expect(list.getByText('暂无数据')).toBeVisible();
});
