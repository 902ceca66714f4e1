import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { display, item, leaveTask, pageOf, unfold } from './fixture';

/** The demo store's report on the only task, as its own page has begun it. */
async function begin(phone: TestPhone) {
  const task_id = leaveTask(phone);
  await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await expect.poll(() => phone.backoffice.db.displayReports.length).toBe(1);
  return { task_id, report: phone.backoffice.db.displayReports[0]! };
}

async function openReview(phone: TestPhone) {
  const { task_id, report } = await begin(phone);
  submit(report, `${day()} 10:00:00`);
  const params = { task_id, report_id: report.id, department_id: '101', reviewType: '0' };
  const page = await phone.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  return { page, report, room: await unfold(page, '试衣间') };
}

test('a report can be changed by its store until it is handed in or its task has ended, and again once rejected', async ({
  phone,
}) => {
  const { task_id, report } = await begin(phone);
  const { db } = phone.backoffice;
  const [first] = report.items;
  const handedIn = { at: `${day()} 10:00:00`, effects: [], reviews: [] };
  const cases: [name: string, user: string, recheck: boolean, change: object, ends: number, can: boolean, mark: string][] = [
    ['its last day', 'clerk', false, {}, 0, true, '待上传'],
    ['the day after', 'clerk', false, {}, -1, false, '待上传'],
    ['handed in', 'clerk', false, { rounds: [handedIn] }, 0, false, '待审核'],
    ['rejected', 'clerk', false, { rounds: [handedIn], state: '2', rejections: 1 }, -1, false, '审核不通过'],
    ['rejected, to be mended', 'clerk', true, { rounds: [handedIn], state: '2', rejections: 1 }, -1, true, '审核不通过'],
    ['handed in once more', 'clerk', true, { rounds: [handedIn], state: '0', rejections: 1 }, 0, false, '待审核'],
  ];
  for (const [name, user, recheck, change, ends, can, mark] of cases) {
    Object.assign(report, { state: '0', rejections: 0, rounds: [] }, change);
    first!.state = report.rejections ? '2' : '0';
    db.displayTasks[0]!.end = day(ends);
    const params = { task_id, ...(recheck && { recheck_task: 1 }) };
    const page = await phone.open(pageOf('display_task_detail'), { user, title: '任务详情', params });
    await expect(item(page, '橱窗').locator('.item-mark'), name).toHaveText(mark);
    await expect(page.locator('.foot-bar'), name).toBeVisible({ visible: can });
    await expect(page.locator('.photo-add'), name).toHaveCount(can ? 2 : 0);
  }
});

test('a report that could not be begun is asked for again', async ({ phone }) => {
  const task_id = leaveTask(phone);
  phone.refuse(display('savereport'), '内部错误', 1);
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await reply(phone, '获取陈列任务数据失败，是否重试');
  await expect(page.locator('.display-item')).toHaveCount(2);
  phone.refuse(display('savereport'), '内部错误');
  phone.backoffice.db.displayReports = [];
  await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await reply(phone, '获取陈列任务数据失败，是否重试', '返回');
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('a photo that could not be uploaded is not saved, whatever the store answers', async ({ phone }) => {
  const { task_id } = await begin(phone);
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  const shop = await unfold(page, '橱窗');
  phone.refuse('UploadFile', '文件太大');
  await tapAgain(shop.locator('.photo-add'));
  await pickPhoto(phone);
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await expect(shop.locator('.effects .photo')).toHaveCount(0);
  await expect(shop.locator('.item-mark')).toHaveText('待上传');
  expect(phone.requests(display('savereporteft'))).toEqual([]);
});

test("a reviewer's file that the server lacks is marked, and a tap on the mark frees its place", async ({ phone }) => {
  const { room, report } = await openReview(phone);
  phone.refuse(display('checkingTaskItemSubImgOrVideo'), '内部错误', 1);
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  await phone.expectToast('内部错误');
  const failed = room.locator('.review .photo.failed');
  await expect(failed).toHaveCount(1);
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await phone.expectToast('上传成功');
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await expect(room.locator('.photo-add')).toBeHidden();
  await failed.click();
  await expect(room.locator('.photo-add')).toBeVisible();
  await expect(room.locator('.review .photo')).toHaveCount(2);
  await room.locator('.photo-del').first().click();
  await phone.expectToast('删除成功');
  await expect(room.locator('.review .photo')).toHaveCount(1);
  expect(report.rounds[0]!.reviews[0]!.media).toHaveLength(1);
});

test('a remark is saved before its page closes, or the reviewer is asked', async ({ phone }) => {
  const { room, report, page } = await openReview(phone);
  const mend = phone.refuse(display('checkingTaskItemSubComment'), '内部错误');
  await room.locator('textarea').fill('光线太暗');
  await phone.back();
  await reply(phone, '评语未能保存，确定要返回吗？', '取消');
  await expect(room.locator('textarea')).toHaveValue('光线太暗');
  mend();
  await room.locator('textarea').fill('光线太暗，请重拍');
  await phone.back();
  await expect.poll(() => page.isDetached()).toBe(true);
  expect(report.rounds[0]!.reviews).toMatchObject([{ itemId: '2', remark: '光线太暗，请重拍' }]);
});

test('what is approved is final, and only who is awaited can judge', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  submit(report, `${day()} 10:00:00`);
  report.items[0]!.state = '3';
  const open = (user: string, reviewType: string) =>
    phone.open(pageOf('display_list_detail'), {
      user,
      title: '任务审核',
      params: { task_id, report_id: report.id, department_id: '101', reviewType },
    });
  const audit = await open('supervisor', '0');
  await expect(item(audit, '试衣间').locator('.review')).toHaveCount(1);
  await expect(item(audit, '橱窗').locator('.review')).toHaveCount(0);
  const approval = await open('office', '1');
  await expect(approval.locator('.display-item')).toHaveCount(2);
  await expect(approval.locator('.review')).toHaveCount(0);
  await expect(approval.locator('.foot-bar')).toBeHidden();
});

test('a log without entries differs from one that could not be loaded', async ({ phone }) => {
  const { report } = await begin(phone);
  phone.refuse(display('checkingRecordItemSub'), '', 1);
  const params = { report_id: report.id, item_id: '1', item_name: '橱窗', item_index: 0 };
  const log = await phone.open(pageOf('display_audit'), { user: 'manager', title: '审核记录', params });
  await expect(log.getByText('获取审核记录失败，点击重新获取')).toBeVisible();
  await log.getByText('重试').click();
  await expect(log.getByText('暂无数据')).toBeVisible();
  await expect(log.locator('.item-name .badge')).toHaveText('1');
});

test('files of one name from different folders keep apart, and what no viewer shows says where it lies', async ({ phone }) => {
  const task_id = leaveTask(phone);
  const { db } = phone.backoffice;
  const paths = ['guides/shopfront/陈列手册.pdf', 'guides/safety/陈列手册.pdf', 'A7801'];
  db.files.set('Attachment/A7801', { type: 'application/octet-stream', content: Buffer.from('x') });
  db.displayTasks[0]!.attachments = paths.map((path, at) => ({ id: String(at), path: encodeURIComponent(path) }));
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  const rows = page.locator('.attachment');
  await expect(rows.locator('.row-title')).toHaveText(['陈列手册.pdf', '陈列手册.pdf', 'A7801']);
  for (const row of await rows.all()) {
    await row.getByText('下载').click();
    await expect(row).toHaveAttribute('state', '1');
  }
  const saved = await rows.evaluateAll((all) => all.map((row) => row.getAttribute('filepath')!));
  expect(new Set(saved).size).toBe(3);
  expect(saved[0]).toMatch(/^fs:\/\/downloads\/files\/.+\.pdf$/);
  await rows.last().getByText('打开文件').click();
  await phone.expectToast('暂时只支持pdf、视频、图片文件');
  await expect(phone.top.getByText(`文件路径：${saved[2]}`)).toBeVisible();
});

test('a reviewer narrows his tasks, and a change of the tab shows all dates again', async ({ phone }) => {
  const tasks = await phone.open(pageOf('display_task_approval'), { user: 'supervisor', title: '陈列任务审核' });
  const sent = () => phone.requests(display('displayTaskCheck')).at(-1);
  const year = new Date().getFullYear();
  const all = `${year - 5}-01-01,${year}-12-31`;
  await expect.poll(sent).toMatchObject({ type: '0', date: all, pageIndex: '1', pageSize: '15' });
  await tasks.getByText('上月').click();
  const first = new Date(year, new Date().getMonth() - 1, 1);
  const month = `${first.getFullYear()}-${String(first.getMonth() + 1).padStart(2, '0')}`;
  await expect.poll(sent).toMatchObject({ date: expect.stringMatching(`^${month}-01,${month}-(28|29|30|31)$`) });
  await expect(tasks.locator('.date-types-txt')).toContainText(`${month.replace('-', '/')}/01`);
  await tasks.getByText('含待审核').click();
  await expect.poll(sent).toMatchObject({ type: '1', date: all });
  await expect(tasks.locator('.vek-op.checked')).toHaveText('全部');
  await tasks.locator('input').fill(' 橱窗 ');
  await tasks.locator('.search-ico').click();
  await expect.poll(sent).toMatchObject({ searchKey: '橱窗' });
  await expect(tasks.locator('input')).toHaveValue('橱窗');
  expect(phone.requests(display('displayTaskCheck'))).toHaveLength(4);
});

test('the counts of the tabs are read from wherever the reply holds them', async ({ phone }) => {
  const counts = JSON.stringify({ WAITCHANGE: 4, WAITCHECK: 5 });
  phone.answer(display('waittingForPassTask'), () =>
    Response.json({ success: true, data: { data: [], total: 0 }, head: { head: [counts] } }),
  );
  const reports = await phone.open(pageOf('display_list'), { user: 'office', title: '陈列任务审批', params: { taskid: '7801' } });
  await expect(reports.locator('.vektab')).toHaveText(['待整改(4)', '待审核(5)', '待审批(0)', '已通过(0)', '待反馈(0)']);
  await tapAgain(reports.locator('.vektab').last());
  await expect.poll(() => phone.requests(display('waittingForPassTask')).at(-1)).toMatchObject({ type: '5', taskId: '7801' });
});
