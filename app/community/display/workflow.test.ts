/*
 * Plays whole courses of a display task through the pages of the store, the auditor and head
 * office, all on one phone and against one set of server records. The steps of the first test
 * build on each other: each submission or decision moves the report to the next person's list, and
 * the tests check this by badges, tabs and marks. Lists that stay open below a report are checked
 * after it closes, to see that they were read anew. The second test covers a task that only has to
 * be read.
 */
import type { Frame } from '@playwright/test';
import { addPhoto, expect, reply, test } from '../../../tools/testing';
import { type TestPhone, tapAgain } from '../../../tools/testing/phone';
import { display, item, leaveTask, pageOf, unfold } from './fixture';

/**
 * Only a type: `core` is used inside `evaluate`, whose function runs in the page, where this
 * file's imports don't exist.
 */
declare const core: typeof import('core');

const openTasks = (phone: TestPhone, name = 'display_task') => phone.open(pageOf(name), { user: 'manager', title: '陈列任务' });

/** Opens the reviewer's list of reports, and from there the demo store's report, by taps. */
async function openReport(phone: TestPhone, user: 'supervisor' | 'office'): Promise<{ reports: Frame; report: Frame }> {
  const list = user === 'office' ? 'display_task_review' : 'display_task_approval';
  const tasks = await phone.open(pageOf(list), { user, title: '陈列任务审核' });
  // There must be exactly one waiting report. The tap below also needs a single row, as Playwright
  // refuses to click when several elements match.
  await expect(tasks.locator('.list .tag')).toHaveText(user === 'office' ? '1家待审批' : '1家待审核');
  const reports = await phone.opened(pageOf('display_list'), () => tasks.locator('.list .row').click());
  await expect(reports.locator('.vektab.active')).toHaveText(user === 'office' ? '待审批(1)' : '待审核(1)');
  const report = await phone.opened(pageOf('display_list_detail'), () => reports.getByText('杭州湖滨路店').click());
  return { reports, report };
}

/**
 * Asks the server, as this user, for four counts. In the first test the 1 moves with the report:
 * first place for a new task, third for the auditor, second for a rejected report, fourth for head
 * office.
 */
async function badges(phone: TestPhone, user: string): Promise<number[]> {
  const page = await phone.open('html/trial/hello', { user });
  // The service's name is passed as an argument, because the function can't reach variables
  // outside itself once it runs in the page.
  const { data } = await page.evaluate((name) => {
    const { DEPARTID: depotId, USERID: userId } = core.VekApi.getLoginUser();
    return core.VekApi.microservice(name, { depotId, userId });
  }, display('display/count'));
  return data.map(({ NUM }: { NUM: number }) => NUM);
}

test('a store hands in its display, mends what failed, and head office approves', async ({ phone }) => {
  leaveTask(phone);
  expect(await badges(phone, 'manager')).toEqual([1, 0, 0, 0]);
  const tasks = await openTasks(phone);
  await tasks.getByText('待完成', { exact: true }).first().click();
  const report = await phone.opened(pageOf('display_task_detail'), () => tasks.locator('.list .row').click());
  const shop = await unfold(report, '橱窗');
  await addPhoto(phone, shop);
  await phone.expectToast('上传成功');
  await expect(shop.locator('.item-mark')).toHaveText('已上传');
  // Submitting is refused while 试衣间 has no photo.
  await report.getByText('提交', { exact: true }).click();
  await phone.expectToast('请配置完所有陈列项');
  await addPhoto(phone, await unfold(report, '试衣间'));
  await phone.expectToast('上传成功');
  await item(report, '试衣间').locator('textarea').fill('挂钩已补齐');
  await tapAgain(report.getByText('提交', { exact: true }));
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('提交成功');
  await expect(tasks.getByText('暂无数据')).toBeVisible();
  // The remark travels with the submission, and only the item that has one is listed.
  expect(phone.requests(display('submitreport'))).toEqual([
    { reportId: expect.any(String), remarkJson: JSON.stringify([{ itemId: '2', remark: '挂钩已补齐' }]), taskType: '0' },
  ]);
  // Uploads are listed in the order they were made: the one for 橱窗 names its sample photo, the one
  // for 试衣间 has -1.
  expect(phone.requests(display('savereporteft')).map(({ imgId, type }) => [imgId, type])).toEqual([
    [phone.backoffice.db.displayItems[0]!.samples[0]!.id, '0'],
    ['-1', '0'],
  ]);
  expect(await badges(phone, 'manager')).toEqual([0, 0, 0, 0]);
  expect(await badges(phone, 'supervisor')).toEqual([0, 0, 1, 0]);

  // The auditor passes one item and fails the other.
  const audit = await openReport(phone, 'supervisor');
  const window = await unfold(audit.report, '橱窗');
  await expect(window.locator('.effects img')).toHaveAttribute('src', /UploadFiles/);
  await window.getByText('通过', { exact: true }).click();
  await expect(window.getByText('不通过')).toBeHidden();
  const room = await unfold(audit.report, '试衣间');
  await expect(room).toContainText('挂钩已补齐');
  await room.getByText('不通过').click();
  await room.locator('textarea').fill('光线太暗');
  await addPhoto(phone, room);
  await phone.expectToast('上传成功');
  // The same word stands on the items' buttons and in the bar at the foot; the last one is the
  // bar's.
  await audit.report.getByText('通过', { exact: true }).last().click();
  await reply(phone, '确定要通过吗？');
  // One failed item prevents approval even after the confirmation. The report stays open, so that
  // it can be rejected next.
  await phone.top.getByText('存在不通过的陈列项，不能通过').waitFor();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await audit.report.getByText('驳回', { exact: true }).click();
  await reply(phone, '确定要驳回吗？');
  await expect(audit.reports.getByText('暂无数据')).toBeVisible();
  await expect(audit.reports.locator('.vektab').first()).toHaveText('待整改(1)');

  // The store can only change the items that failed.
  expect(await badges(phone, 'manager')).toEqual([0, 1, 0, 0]);
  const rejected = await openTasks(phone, 'display_task_rectify');
  await expect(rejected.locator('.list .row')).toContainText('审核不通过');
  const mended = await phone.opened(pageOf('display_task_detail'), () => rejected.locator('.list .row').click());
  await expect(item(mended, '橱窗').locator('.item-mark')).toHaveText('审核通过');
  // The item is unfolded first, so the controls are missing because it has passed and not because
  // it is closed.
  await expect((await unfold(mended, '橱窗')).locator('.photo-add, .photo-del, textarea')).toHaveCount(0);
  const failed = await unfold(mended, '试衣间');
  await expect(failed).toContainText('驳回1次');
  // Written before the photo is deleted, to check below that the unsaved remark outlives the
  // deletion.
  await failed.locator('textarea').fill('已换灯');
  await failed.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  await expect(failed.locator('.item-mark')).toHaveText('审核不通过');
  await expect(failed.locator('textarea')).toHaveValue('已换灯');
  await mended.getByText('提交', { exact: true }).click();
  await phone.expectToast('请配置完所有陈列项');
  await addPhoto(phone, failed);
  await phone.expectToast('上传成功');
  const log = await phone.opened(pageOf('display_audit'), () => failed.getByText('审核记录').click());
  // The flag `s` lets the dots match line breaks too, as the parts may stand on separate lines.
  await expect(log.locator('.card')).toContainText(/审核结果：\s*不通过.*光线太暗.*周明辉/s);
  await phone.back();
  await tapAgain(mended.getByText('提交', { exact: true }));
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('提交成功');
  await expect(rejected.getByText('暂无数据')).toBeVisible();
  // The first submission had `taskType` "0"; one from the list of rejected reports has none.
  expect(phone.requests(display('submitreport')).at(-1)).not.toHaveProperty('taskType');

  // A rejected report can be changed until it is decided again. The auditor's remarks stay, but not a decision on former photos.
  const begun = await openReport(phone, 'supervisor');
  const judged = await unfold(begun.report, '试衣间');
  await judged.getByText('通过', { exact: true }).click();
  await expect(judged.locator('.vek-op.checked')).toHaveText('通过');
  // The field isn't left explicitly before the page closes. The remark has to be stored all the
  // same, as the next auditor's visit expects it.
  await judged.locator('textarea').fill('灯光合适');
  await phone.back();
  // Waits until the page is really gone before the store goes on with the same report.
  await expect.poll(() => begun.report.isDetached()).toBe(true);
  const mending = await openTasks(phone, 'display_task_rectify');
  await mending.getByText('已整改').click();
  const waiting = await phone.opened(pageOf('display_task_detail'), () => mending.locator('.list .row').click());
  await expect(item(waiting, '试衣间').locator('.item-mark')).toHaveText('待审核');
  await addPhoto(phone, await unfold(waiting, '试衣间'));
  await phone.expectToast('上传成功');
  await tapAgain(waiting.getByText('提交', { exact: true }));
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('提交成功');

  const second = await openReport(phone, 'supervisor');
  // 橱窗 passed in the first round, so it isn't up for review again.
  await expect((await unfold(second.report, '橱窗')).locator('.review')).toHaveCount(0);
  const again = await unfold(second.report, '试衣间');
  await expect(again.locator('textarea')).toHaveValue('灯光合适');
  // The verdict was on the photos before the last upload, so it is gone, while the remark above
  // stays.
  await expect(again.locator('.vek-op.checked')).toHaveCount(0);
  const rounds = await phone.opened(pageOf('display_audit'), () => again.getByText('审核记录').click());
  // The store has submitted three times by now: at first, after the rejection, and after the added
  // photo.
  await expect(rounds.locator('.card')).toHaveCount(3);
  await phone.back();
  // 试衣间 has no verdict in this round. Only a failed item stands in the way of approval, not an
  // undecided one.
  await second.report.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  await expect(second.reports.locator('.vektab').nth(2)).toHaveText('待审批(1)');

  expect(await badges(phone, 'office')).toEqual([0, 0, 0, 1]);
  const approval = await openReport(phone, 'office');
  await approval.report.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  await expect(approval.reports.locator('.vektab').nth(3)).toHaveText('已通过(1)');

  const done = await openTasks(phone);
  const final = await phone.opened(pageOf('display_task_detail'), () => done.locator('.list .row').click());
  await expect(final.locator('.item-mark')).toHaveText(['审批通过', '审批通过']);
  await expect(final.locator('.foot-bar')).toBeHidden();
});

test('a store reads the files of a reading task, and says so', async ({ phone }) => {
  leaveTask(phone, 2);
  const tasks = await openTasks(phone);
  const task = await phone.opened(pageOf('display_task_detail'), () => tasks.locator('.list .row').click());
  await expect(task.getByText('附件列表(1)个')).toBeVisible();
  await task.getByText('下载').click();
  await task.getByText('打开文件').click();
  // The question appears outside the page's frame, so it is looked for at the top of the phone.
  await expect(phone.top.getByText('用这台设备上的程序打开')).toBeVisible();
  await phone.top.getByRole('button', { name: '取消' }).click();
  await task.getByText('已阅').click();
  await phone.expectToast('操作成功');
  await tasks.getByText('已完成', { exact: true }).first().click();
  await expect(tasks.locator('.list .row')).toHaveCount(1);
  // A reading task has no remarks, so the text is empty and not a JSON list. `toMatchObject`
  // ignores the other fields but still demands exactly one request.
  expect(phone.requests(display('submitreport'))).toMatchObject([{ remarkJson: '', taskType: '1' }]);
});
