/*
 * Plays the store and its auditor against a simulated back office, from the task list through the
 * task to the record of one item. Tests first cut the data down with `leaveTask`, then work
 * through the pages as a user would, and check toasts, tags, sent requests and the stored rows.
 * Some change the stored rows while a page is open, or make a service refuse, lose its request or
 * lose its answer, to see what the pages keep and what they ask for again.
 */
import type { Locator } from '@playwright/test';
import { addPhoto, expect, reply, test } from '../../../tools/testing';
import { type TestPhone, tapAgain } from '../../../tools/testing/phone';
import { inspection } from '../fixture';

const saveAttempt = `${inspection}.SaveCommitRectifyItemService`;
const saveAudit = `${inspection}.SaveCheckRectifyItemService`;
const itemsService = `${inspection}.QueryRectifyTaskDetailListService`;
const silence = '没有收到答复，可能已经成功';

/** Leaves the demo store only one task, with one item that has this `result`. */
function leaveTask(phone: TestPhone, result = '0'): string {
  const { db } = phone.backoffice;
  const report = db.inspectionReports.find((one) => one.storeId === '101' && one.planId === '601' && one.rectifyBy)!;
  const items = db.inspectionItems.filter(({ planId }) => planId === '601');
  // Taken before the results are replaced below, because it serves as the pattern for the new
  // rows.
  const [first] = db.itemResults;
  db.inspectionReports = [Object.assign(report, { state: '1' })];
  // The first item of the plan gets `result` and the others get 1. With `result` 2 and three items
  // that makes 2, 1, 1, and the task page then lists a single item.
  db.itemResults = items.map(({ id }, at) => ({ ...first, reportId: report.id, itemId: id, result: at ? '1' : result }));
  // Without earlier rectifications or attempts, a test starts from a task that was never handed in
  // or rejected.
  db.rectifications = [];
  db.rectifyRecords = [];
  return report.id;
}

const openTasks = (phone: TestPhone, user: string, check_type: string) =>
  phone.open('html/check_depot/recheck_list', { user, title: '整改', params: { check_type } });
const openTask = (phone: TestPhone, card: Locator) =>
  phone.opened('html/check_depot/recheck_detail', () => card.locator('.card-title').click());

/**
 * Asks a service from within a page opened for `user`, so the request is made as that user. The
 * name and the query travel as one array because `evaluate` hands over a single argument.
 */
async function count(phone: TestPhone, service: string, params: object, user: string): Promise<unknown> {
  const page = await phone.open('html/trial/hello', { user });
  return page.evaluate(async ([name, query]) => (await core.VekApi.invoke(name, query)).data, [
    `${inspection}.${service}`,
    params,
  ] as const);
}

test('a store mends an item, is rejected, tries again and passes', async ({ phone }) => {
  leaveTask(phone);
  expect(await count(phone, 'QueryUnCommitTaskNumService', { depot_id: '101' }, 'manager')).toBe(1);

  /** The store reports what it has done, and hands the task in. */
  async function mend(remark: string, mark = '待整改'): Promise<void> {
    const tasks = await openTasks(phone, 'manager', '0');
    await expect(tasks.locator('.task')).toContainText(mark);
    const task = await openTask(phone, tasks.locator('.task'));
    // Handing in is tried too early on purpose: the item is still to be mended, so `commit` stops
    // at the toast before it asks for confirmation.
    await task.getByText('提交', { exact: true }).click();
    await phone.expectToast('尚有项目未添加整改内容，不允许提交');
    await task.locator('.ch-type-item .row').click();
    const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText('添加整改记录').click());
    // The remark is checked before the photos, so an empty form first complains about the remark.
    // Only once that is filled in does the second tap reach the missing photo.
    await record.getByText('保存').click();
    await phone.expectToast('请输入整改说明');
    await record.locator('textarea').fill(remark);
    await tapAgain(record.getByText('保存'));
    await phone.expectToast('请上传图片');
    await addPhoto(phone, record.locator('.photo-box'));
    await tapAgain(record.getByText('保存'));
    await phone.expectToast('保存成功');
    // The record's window has closed and the task has loaded its items anew. Waiting for the new
    // tag matters, because `commit` refuses as long as the results are unknown or still hold an
    // item to mend.
    await expect(task.locator('.ch-type-item .tag')).toHaveText('待审核');
    await task.getByText('提交', { exact: true }).click();
    await reply(phone, '是否确定提交');
    await phone.expectToast('提交成功');
    await expect(tasks.getByText('暂无数据')).toBeVisible();
  }

  // `verdict` is the choice for the item in the record's form, `button` the decision on the whole
  // task. They have to fit: an item sent back goes with a rejection, a passed item with passing
  // the task.
  async function judge(verdict: '通过' | '待整改', button: '通过' | '驳回'): Promise<void> {
    const tasks = await openTasks(phone, 'supervisor', '1');
    const task = await openTask(phone, tasks.locator('.task'));
    await task.locator('.foot-bar').getByText(button).click();
    // An item in review blocks both decisions, and `faultOf` looks for it first, so either button
    // has its own toast here.
    await phone.expectToast(button === '驳回' ? '存在未审核项，不允许驳回' : '存在未审核项，不允许通过整改');
    await task.locator('.ch-type-item .row').click();
    const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText('审核', { exact: true }).click());
    await record.locator('.vek-op', { hasText: verdict }).click();
    await record.getByText('保存').click();
    await phone.expectToast('保存成功');
    await expect(task.locator('.ch-type-item .tag')).toHaveText(verdict === '通过' ? '已整改' : '待整改');
    await tapAgain(task.locator('.foot-bar').getByText(button));
    await reply(phone, `是否确定${button}`);
    await phone.expectToast(`${button}成功`);
    await expect(tasks.getByText('暂无数据')).toBeVisible();
  }

  await mend('已安排处理');
  await judge('待整改', '驳回');
  expect(phone.backoffice.db.notifications.at(-1)).toMatchObject({ userId: '3002', kind: '10006' });
  // The second round starts from a rejected task, whose card now carries the number of rejections
  // instead of being recognised by its state.
  await mend('射灯已换新', '驳回1次');
  expect(await count(phone, 'QueryUnCheckTaskNumService', { user_id: '3003' }, 'supervisor')).toBe(1);
  await judge('通过', '通过');

  const tasks = await openTasks(phone, 'manager', '0');
  await tasks.getByText('已完成').click();
  // The flag `s` lets the dots match line breaks between the parts of the card. The order is that
  // of `taskFields`: rejections, state, progress.
  await expect(tasks.locator('.task')).toContainText(/驳回1次.*整改完成.*已审核通过1项/s);
  // Both attempts are new records. After the rejection the latest record has result 2, not 0, and
  // the item is to be mended again, so `taskFor` answers `add` and `saveRecord` sends an empty id.
  expect(phone.requests(saveAttempt).map((sent) => sent.re_report_id)).toEqual(['', '']);
});

test('until the task is handed in the store may change its record, and keeps what was in it', async ({ phone }) => {
  // With result 2 the item is in review while the task itself is still with the store. Together
  // with an unjudged record, result 0, this makes `taskFor` answer `change`.
  const report_id = leaveTask(phone, '2');
  const { db } = phone.backoffice;
  const attempt = { id: '1', reportId: report_id, itemId: db.itemResults[0].itemId, result: '0', userId: '3002' };
  const unchecked = { checkText: '', checkPhotos: '', checkVideos: '', checkerId: '', checkedAt: '' };
  const content = { text: '已报修', photos: 'a.svg', videos: 'b.mp4', at: '2024-05-20 10:00:00' };
  db.rectifyRecords = [{ ...attempt, ...content, ...unchecked }];

  async function openRecord(user: string, check_type: string, link: string) {
    const params = { report_id, check_type, query_type: 0 };
    const task = await phone.open('html/check_depot/recheck_detail', { user, title: '整改任务详情', params });
    await task.locator('.ch-type-item .row').click();
    return phone.opened('html/check_depot/recheck_record', () => task.getByText(link, { exact: true }).click());
  }

  const record = await openRecord('manager', '0', '整改记录');
  await expect(record.locator('textarea')).toHaveValue('已报修');
  await record.locator('textarea').fill('已换新');
  await addPhoto(phone, record.locator('.photo-box'));
  // The refusal lasts until the returned function is called, so the same form can be saved twice,
  // first in vain and then with success.
  const mendServer = phone.refuse(saveAttempt, '整改记录已提交审核，不能修改');
  await record.getByText('保存').click();
  await phone.expectToast('整改记录已提交审核，不能修改');
  mendServer();
  await tapAgain(record.getByText('保存'));
  await phone.expectToast('保存成功');
  const [refused, sent] = phone.requests(saveAttempt);
  // A repeated save sends exactly what the refused one did. The photo was uploaded the first time
  // and its path is used again, hence the single `UploadFile` request below.
  expect(sent).toEqual(refused);
  expect(sent).toMatchObject({ re_report_id: '1', commit_remark: '已换新', commit_video_url: 'b.mp4' });
  // Photos are joined by commas, with the one already in the record before the new one.
  expect(sent.commit_imgs).toMatch(/^a\.svg,Style\/Original\/u\d+/);
  expect(phone.requests('UploadFile')).toHaveLength(1);

  // After the task was handed in, the store can only read the record, and the auditor starts from his last verdict.
  db.rectifications = [{ id: report_id, state: '2', rejections: 0 }];
  // The task is now with the auditor, so the store gets `read`: no form, and the auditor's words
  // appear in the record. For the auditor the same record means `judge`, and its result 2
  // preselects 待整改.
  Object.assign(db.rectifyRecords[0], { result: '2', checkText: '照片不清楚' });
  const read = await openRecord('manager', '0', '整改记录');
  await expect(read.getByText('照片不清楚')).toBeVisible();
  await expect(read.locator('form')).toBeHidden();
  const judged = await openRecord('supervisor', '1', '审核');
  await expect(judged.locator('.vek-op.checked')).toHaveText('待整改');
  // An auditor needs neither a remark nor a photo: `openForm` marks the remark as a must only for
  // the store and sets `needsPhoto` likewise.
  await judged.locator('textarea').fill('');
  await judged.getByText('保存').click();
  await phone.expectToast('保存成功');
  expect(phone.requests(saveAudit)).toMatchObject([{ re_report_id: '1', result: '2', remark: '', check_imgs: '' }]);
});

test('nothing is handed in or passed before the items are known', async ({ phone }) => {
  // Result 3 counts as mended, so once the items are known nothing stands in the way of passing
  // the task.
  const report_id = leaveTask(phone, '3');
  const mend = phone.refuse(itemsService, '内部错误');
  const open = (user: string, check_type: string) =>
    phone.open('html/check_depot/recheck_detail', {
      user,
      title: '整改任务详情',
      params: { report_id, check_type, query_type: 0 },
    });
  const store = await open('manager', '0');
  await expect(store.getByText('内部错误')).toBeVisible();
  await store.getByText('提交', { exact: true }).click();
  await phone.expectToast('整改项目尚未加载，请稍后再试');
  // `leaveTask` has emptied this table, so the row exists only because the store's page was opened
  // before. Moving this line ahead of that would fail on undefined.
  phone.backoffice.db.rectifications[0].state = '2';
  const auditor = await open('supervisor', '1');
  await expect(auditor.getByText('内部错误')).toBeVisible();
  await auditor.locator('.foot-bar').getByText('通过').click();
  await phone.expectToast('整改项目尚未加载，请稍后再试');
  mend();
  await auditor.getByText('重试').click();
  // The item must be visible before the next tap, since `judge` answers with the toast above until
  // `loadItems` has set the results.
  await expect(auditor.locator('.ch-type-item')).toHaveCount(1);
  await tapAgain(auditor.locator('.foot-bar').getByText('通过'));
  await reply(phone, '是否确定通过');
  await phone.expectToast('通过成功');
});

test('a task that is gone says so, and one that nobody answered for can be asked for again', async ({ phone }) => {
  const params = { report_id: '1', check_type: '0', query_type: 0 };
  await phone.open('html/check_depot/recheck_detail', { user: 'manager', title: '整改任务详情', params });
  await expect((await phone.page('error/error')).getByText('您访问的内容消失在遥远的外太空了.')).toBeVisible();

  const report_id = leaveTask(phone);
  // Here the request gets no answer, unlike the unknown report above, which was answered without a
  // task. `loadTask` therefore opens no error page and leaves a way to retry.
  phone.lose(`${inspection}.PageQueryRectifyTaskListService`, 'request');
  const task = await phone.open('html/check_depot/recheck_detail', {
    user: 'manager',
    title: '整改',
    params: { ...params, report_id },
  });
  await task.getByText('重试').click();
  await expect(task.locator('.task')).toBeVisible();
  await expect(task.locator('.ch-type-item')).toHaveCount(1);
  // The task is already known, so a failed pull doesn't call `showTask`: the items and the button
  // to hand in stay as they were.
  await phone.network('lost');
  await phone.pull();
  await expect(phone.top.getByText('网络异常')).toBeVisible();
  await expect(task.locator('.ch-type-item')).toHaveCount(1);
  await expect(task.getByText('提交', { exact: true })).toBeVisible();
});

test('after a lost answer the attempt can still be changed, and the task shows that it was handed in', async ({ phone }) => {
  const report_id = leaveTask(phone);
  const tasks = await openTasks(phone, 'manager', '0');
  const task = await openTask(phone, tasks.locator('.task'));
  await task.locator('.ch-type-item .row').click();
  const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText('添加整改记录').click());
  await expect(record.getByText('暂无整改记录，点击重新获取')).toBeVisible();
  await record.locator('textarea').fill('已报修');
  await addPhoto(phone, record.locator('.photo-box'));
  // Only the answer is lost; the attempt itself is stored. The page loads the records, finds the
  // user's own unjudged attempt and switches from `add` to `change`, which is why it appears in
  // `.latest`.
  phone.lose(saveAttempt, 'answer');
  await record.getByText('保存').click();
  await phone.expectToast(silence);
  await expect(record.locator('.latest')).toContainText('提 交 人：沈佳慧');
  await record.locator('textarea').fill('已换新');
  await tapAgain(record.getByText('保存'));
  await phone.expectToast('保存成功');
  const { rectifyRecords, rectifications } = phone.backoffice.db;
  // One row with the second text proves that the second save changed the stored attempt and didn't
  // add another.
  expect(rectifyRecords).toMatchObject([{ text: '已换新' }]);

  await expect(task.locator('.ch-type-item .tag')).toHaveText('待审核');
  phone.lose(`${inspection}.CommitRectifyReportService`, 'answer');
  await tapAgain(task.getByText('提交', { exact: true }));
  await reply(phone, '是否确定提交');
  await phone.expectToast(silence);
  await expect(task.getByText('提交', { exact: true })).toBeHidden();
  // This array was read before the task was handed in, so the check relies on the back office
  // adding to it in place.
  expect(rectifications).toMatchObject([{ id: report_id, state: '2' }]);
  await phone.back();
  await expect(tasks.getByText('暂无数据')).toBeVisible();
});

test('what a colleague has reported meanwhile can’t be written over', async ({ phone }) => {
  const reportId = leaveTask(phone);
  const { db } = phone.backoffice;
  const task = await openTask(phone, (await openTasks(phone, 'manager', '0')).locator('.task'));
  await task.locator('.ch-type-item .row').click();
  const record = await phone.opened('html/check_depot/recheck_record', () => task.getByText('添加整改记录').click());
  await record.locator('textarea').fill('已报修');
  await addPhoto(phone, record.locator('.photo-box'));
  const found = db.itemResults.find(({ result }) => result === '0')!;
  // The open form knows nothing of this change and still means to add an attempt, until the server
  // refuses it and the records are loaded again.
  found.result = '2';
  const unchecked = { result: '0', checkText: '', checkPhotos: '', checkVideos: '', checkerId: '', checkedAt: '' };
  const attempt = { text: '已换新', photos: 'a.svg', videos: '', userId: '3001', at: '2024-05-20 10:00:00' };
  db.rectifyRecords = [{ id: '1', reportId, itemId: found.itemId, ...attempt, ...unchecked }];
  await record.getByText('保存').click();
  await phone.expectToast('该项已添加整改记录');
  // The attempt belongs to another user, so the page doesn't switch to `change`. It lists the
  // record under `.earlier`, hides the bar with the save button and leaves the typed text alone.
  await expect(record.locator('.earlier')).toContainText('已换新');
  await expect(record.getByText('保存')).toBeHidden();
  await expect(record.locator('textarea')).toHaveValue('已报修');
});
