/*
 * Plays the staff of a store who photograph their display and hand in the report, and checks when
 * the page lets them and what survives failures, rereading and colleagues. Tests start from begin,
 * which also gives a report object, or from leaveTask, after which the page has to begin the
 * report itself. They then change that object or the backoffice's data directly and compare the
 * page with them. Dates are counted in days from today, so the cases do not depend on the
 * calendar.
 */
import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { addPhoto, asked, choose, expect, reply, tapAgain, test } from '../../../tools/testing';
import { begin, display, fill, item, leaveTask, openTask, pageOf, photograph, unfold } from './fixture';

/**
 * The callbacks given to evaluate run inside the page, where core is a global. This line gives
 * them its types and produces no code.
 */
declare const core: typeof import('core');

test('a report can be changed by its store until it is handed in or its task has ended, and again once rejected', async ({
  phone,
}) => {
  const { task_id, report } = await begin(phone);
  const { db } = phone.backoffice;
  const [first] = report.items;
  const handedIn = { at: `${day()} 10:00:00`, effects: [], reviews: [] };
  // The number is the task's end in days from today: 0 is still open, -1 ended yesterday. A
  // rejected report can be changed past the end, but only when opened for mending, so the same
  // data gives false without recheck and true with it.
  const cases: [name: string, user: string, recheck: boolean, change: object, ends: number, can: boolean, mark: string][] = [
    ['its last day', 'clerk', false, {}, 0, true, '待上传'],
    ['the day after', 'clerk', false, {}, -1, false, '待上传'],
    ['handed in', 'clerk', false, { rounds: [handedIn] }, 0, false, '待审核'],
    ['rejected', 'clerk', false, { rounds: [handedIn], state: '2', rejections: 1 }, -1, false, '审核不通过'],
    ['rejected, to be mended', 'clerk', true, { rounds: [handedIn], state: '2', rejections: 1 }, -1, true, '审核不通过'],
    ['handed in once more', 'clerk', true, { rounds: [handedIn], state: '0', rejections: 1 }, -1, true, '待审核'],
  ];
  for (const [name, user, recheck, change, ends, can, mark] of cases) {
    // All cases share one report, so the defaults come first and the case's own values override
    // them. Otherwise the state and rounds of one case would leak into the next.
    Object.assign(report, { state: '0', rejections: 0, rounds: [] }, change);
    first!.state = report.rejections ? '2' : '0';
    db.displayTasks[0]!.end = day(ends);
    // Spreading false adds nothing, so the parameter is absent, not 0, when the page is opened in
    // the ordinary way.
    const params = { task_id, ...(recheck && { recheck_task: 1 }) };
    const page = await phone.open(pageOf('display_task_detail'), { user, title: '任务详情', params });
    await expect(item(page, '橱窗').locator('.item-mark'), name).toHaveText(mark);
    await expect(page.locator('.foot-bar'), name).toBeVisible({ visible: can });
    await expect(page.locator('.photo-add'), name).toHaveCount(can ? 2 : 0);
    // Only the rejected report that was opened in the ordinary way tells the person where to go
    // instead.
    await expect(page.getByText('请从“陈列任务整改”中打开'), name).toBeVisible({ visible: name === 'rejected' });
  }
});

test('a report that could not be begun is asked for again', async ({ phone }) => {
  const task_id = leaveTask(phone);
  // Refused once, so accepting the retry brings up both entries. The later refusal has no limit,
  // so the person can only go back.
  phone.refuse(display('savereport'), '内部错误', 1);
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await reply(phone, '获取陈列任务数据失败，是否重试');
  await expect(page.locator('.display-item')).toHaveCount(2);
  phone.refuse(display('savereport'), '内部错误');
  // With the earlier report removed, the page has to begin a new one and so meets the refusal.
  phone.backoffice.db.displayReports = [];
  await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await reply(phone, '获取陈列任务数据失败，是否重试', '返回');
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('a photo is kept until the server has it or the person gives it up', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  const page = await openTask(phone, task_id);
  const shop = await unfold(page, '橱窗');
  const question = '有图片或视频上传失败，是否继续保存？';
  const mend = phone.refuse('UploadFile', '文件太大');
  await photograph(phone, shop);
  // Declining gives the photo up, so the entry still counts as lacking one.
  await reply(phone, question, '取消');
  await expect(shop.locator('.item-mark')).toHaveText('待上传');
  await photograph(phone, shop);
  await reply(phone, question);
  // The retry was refused too, so the same question returns. No photo may be recorded in the
  // report before its file has been uploaded.
  await asked(phone, question);
  expect(phone.requests(display('savereporteft'))).toEqual([]);
  mend();
  // Accepting now uploads the photo that was kept all along; it is not taken again.
  await reply(phone, question);
  await phone.expectToast('上传成功');
  await expect(shop.locator('.effects .photo')).toHaveCount(1);

  phone.lose(display('savereporteft'), 'answer');
  await photograph(phone, shop);
  await phone.expectToast('上传成功');
  // Two and not three: the photo whose answer was lost is shown and stored once.
  await expect(shop.locator('.effects .photo')).toHaveCount(2);
  expect(report.effects).toHaveLength(2);
});

test('a task that ends while its page is open takes no more photos', async ({ phone }) => {
  const task_id = leaveTask(phone);
  phone.backoffice.db.displayTasks[0]!.end = day();
  const page = await openTask(phone, task_id);
  const shop = await unfold(page, '橱窗');
  await shop.locator('textarea').fill('模特暂缺一个');
  // Moves the page's clock to ten minutes past midnight on the following day, while the page still
  // shows what it loaded before. The tap has to notice that the task is over.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:10:00`));
  await tapAgain(shop.locator('.photo-add'));
  await phone.expectToast('陈列任务已结束');
  await expect(page.locator('.photo-add')).toHaveCount(0);
  await expect(page.locator('.foot-bar')).toBeHidden();
});

test('who deletes a photo keeps her place', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  fill(phone, report);
  const page = await openTask(phone, task_id);
  await unfold(page, '橱窗');
  const room = await unfold(page, '试衣间');
  await room.locator('textarea').fill('挂钩已补齐');
  // A page that is still too short can't scroll that far, so scrolling is repeated until it
  // reaches 200.
  await expect.poll(() => page.evaluate(() => (scrollTo(0, 200), scrollY))).toBe(200);
  await room.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  await expect(room.locator('.item-mark')).toHaveText('待上传');
  // Deleting changes the entry's mark, yet neither the scroll position nor the unsaved remark may
  // be lost.
  expect(await page.evaluate(() => scrollY)).toBe(200);
  await expect(room.locator('textarea')).toHaveValue('挂钩已补齐');
  await phone.back();
  await expect.poll(() => page.isDetached()).toBe(true);
});

test('a remark that a colleague’s submission has overtaken stays in sight', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  const page = await openTask(phone, task_id);
  const room = await unfold(page, '试衣间');
  await room.locator('textarea').fill('模特暂缺一个');
  submit(report, `${day()} 10:00:00`);
  await phone.pull();
  await expect(room.locator('.item-mark')).toHaveText('待审核');
  // After the submission the remark can no longer be sent with the report, so it is shown as text,
  // labelled as not submitted.
  await expect(room.locator('.fact')).toHaveText(/备注未提交\s*模特暂缺一个/);
});

test('what a colleague has photographed counts, and a report whose answer is lost shows that it is handed in', async ({
  phone,
}) => {
  const { task_id, report } = await begin(phone);
  const page = await openTask(phone, task_id);
  await expect(page.locator('.item-mark')).toHaveText(['待上传', '待上传']);
  // The photos are added behind the page, which still shows both entries as lacking one.
  // Submitting must go by the server's state and not refuse.
  fill(phone, report);
  phone.lose(display('submitreport'), 'answer');
  await page.locator('.foot-bar').getByText('提交').click();
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.foot-bar')).toBeHidden();
  await expect(page.locator('.item-mark')).toHaveText(['待审核', '待审核']);
  // The lost answer must not lead to a second submission.
  expect(report.rounds).toHaveLength(1);
});

test('who helps out in another store shows its display, and the menu counts the tasks of that store', async ({ phone }) => {
  const task_id = leaveTask(phone);
  const home = await phone.open('html/index_my');
  await home.getByTitle('换店铺').click();
  await choose(phone, '杭州城西店');
  // Waits until the switch of store has taken effect; the login data read next must already name
  // the new store.
  await expect(home.locator('[part="user"]')).toContainText('杭州城西店');
  // The callback can't see variables of the test, so the service name is handed over as an
  // argument.
  const counts = await home.evaluate((name) => {
    const { DEPARTID: depotId, USERID: userId } = core.VekApi.getLoginUser();
    return core.VekApi.microservice(name, { depotId, userId });
  }, display('display/count'));
  expect(counts.data[0]).toMatchObject({ TYPE: 1, NUM: 1 });
  const report = await phone.opened(pageOf('display_task_detail'), () =>
    home.evaluate((id) => {
      const content = 'html/community/display/display_task_detail';
      core.VekApiUI.openWindow('base', 'display_task_detail', { title: '任务详情', content, task_id: id });
    }, task_id),
  );
  await addPhoto(phone, await unfold(report, '橱窗'));
  await phone.expectToast('上传成功');
  // The report belongs to store 102, where the person helps out, and holds the photo of the first
  // entry.
  expect(phone.backoffice.db.displayReports).toMatchObject([{ storeId: '102', effects: [{ itemId: '1' }] }]);
});

test('files of one name from different folders keep apart, and what no viewer shows says where it lies', async ({ phone }) => {
  const task_id = leaveTask(phone);
  const { db } = phone.backoffice;
  // Two paths end in the same file name, and the third has no extension.
  const paths = ['guides/shopfront/陈列手册.pdf', 'guides/safety/陈列手册.pdf', 'A7801'];
  db.files.set('Attachment/A7801', { type: 'application/octet-stream', content: Buffer.from('x') });
  // Encoding turns the slashes into %2F as well, so the page has to decode a path before it can
  // show its last part.
  db.displayTasks[0]!.attachments = paths.map((path, at) => ({ id: String(at), path: encodeURIComponent(path) }));
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  const rows = page.locator('.attachment');
  await expect(rows.locator('.row-title')).toHaveText(['陈列手册.pdf', '陈列手册.pdf', 'A7801']);
  for (const row of await rows.all()) {
    await row.getByText('下载').click();
    await expect(row).toHaveAttribute('state', '1');
  }
  const saved = await rows.evaluateAll((all) => all.map((row) => row.getAttribute('filepath')!));
  // Three different places prove that the second manual has not overwritten the first.
  expect(new Set(saved).size).toBe(3);
  expect(saved[0]).toMatch(/^fs:\/\/downloads\/files\/.+\.pdf$/);
  // The file without an extension can't be opened in a viewer, so the page gives the place where
  // it was saved.
  await rows.last().getByText('打开文件').click();
  await phone.expectToast('暂时只支持pdf、视频、图片文件');
  await expect(phone.top.getByText(`文件路径：${saved[2]}`)).toBeVisible();
});
