/*
 * Runs the store's and the reviewer's display pages in a browser against a simulated back office.
 * The tests change its records directly to stand for other people's work, and they refuse, hold or
 * lose requests to bring about trouble. They then compare what the page shows with what the server
 * has recorded. Several tests go through stages on one page, so the order of their steps matters.
 */
import type { Locator } from '@playwright/test';
import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { addPhoto, asked, choose, expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import { begin, display, fill, item, leaveTask, openReview, openTask, pageOf, photograph, unfold } from './fixture';

/**
 * Only a type for the global that the pages provide. It is used inside `evaluate`, whose functions
 * run in the browser.
 */
declare const core: typeof import('core');

test('a report can be changed by its store until it is handed in or its task has ended, and again once rejected', async ({
  phone,
}) => {
  const { task_id, report } = await begin(phone);
  const { db } = phone.backoffice;
  const [first] = report.items;
  const handedIn = { at: `${day()} 10:00:00`, effects: [], reviews: [] };
  // `ends` counts days from today, so -1 means that the task ended yesterday. `can` says whether
  // the report may be changed, and `mark` is the tag expected on the first item.
  const cases: [name: string, user: string, recheck: boolean, change: object, ends: number, can: boolean, mark: string][] = [
    ['its last day', 'clerk', false, {}, 0, true, '待上传'],
    ['the day after', 'clerk', false, {}, -1, false, '待上传'],
    ['handed in', 'clerk', false, { rounds: [handedIn] }, 0, false, '待审核'],
    ['rejected', 'clerk', false, { rounds: [handedIn], state: '2', rejections: 1 }, -1, false, '审核不通过'],
    ['rejected, to be mended', 'clerk', true, { rounds: [handedIn], state: '2', rejections: 1 }, -1, true, '审核不通过'],
    ['handed in once more', 'clerk', true, { rounds: [handedIn], state: '0', rejections: 1 }, -1, true, '待审核'],
  ];
  for (const [name, user, recheck, change, ends, can, mark] of cases) {
    // The defaults are applied before each change, so that no case inherits the state of the one
    // before.
    Object.assign(report, { state: '0', rejections: 0, rounds: [] }, change);
    first!.state = report.rejections ? '2' : '0';
    db.displayTasks[0]!.end = day(ends);
    const params = { task_id, ...(recheck && { recheck_task: 1 }) };
    const page = await phone.open(pageOf('display_task_detail'), { user, title: '任务详情', params });
    // The name of the case is passed as the message, which shows the case in which an expectation
    // failed.
    await expect(item(page, '橱窗').locator('.item-mark'), name).toHaveText(mark);
    await expect(page.locator('.foot-bar'), name).toBeVisible({ visible: can });
    // Each of the two items has one button for adding photos, and all of them disappear when the
    // report is closed to changes.
    await expect(page.locator('.photo-add'), name).toHaveCount(can ? 2 : 0);
    await expect(page.getByText('请从“陈列任务整改”中打开'), name).toBeVisible({ visible: name === 'rejected' });
  }
});

test('a report that could not be begun is asked for again', async ({ phone }) => {
  const task_id = leaveTask(phone);
  // The refusal holds for a single request, so the second attempt succeeds and the items appear.
  phone.refuse(display('savereport'), '内部错误', 1);
  const page = await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await reply(phone, '获取陈列任务数据失败，是否重试');
  await expect(page.locator('.display-item')).toHaveCount(2);
  phone.refuse(display('savereport'), '内部错误');
  // Without any report on the server the page has to begin one again, and so runs into the
  // refusal. This time it is not limited to one request, and the user chooses to go back, which
  // closes the window.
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
  // The returned function lifts the refusal, and until then each upload fails.
  const mend = phone.refuse('UploadFile', '文件太大');
  await photograph(phone, shop);
  // Declining gives the photo up, and the item still counts as lacking one.
  await reply(phone, question, '取消');
  await expect(shop.locator('.item-mark')).toHaveText('待上传');
  await photograph(phone, shop);
  await reply(phone, question);
  await asked(phone, question);
  // Agreeing has only led to the same question again. Nothing may be recorded in the report as
  // long as the file itself has not arrived.
  expect(phone.requests(display('savereporteft'))).toEqual([]);
  mend();
  await reply(phone, question);
  await phone.expectToast('上传成功');
  await expect(shop.locator('.effects .photo')).toHaveCount(1);

  // The server records the photo, but its answer never reaches the page. The page must find the
  // photo in the report by itself; sending it again would leave three effects instead of two.
  phone.lose(display('savereporteft'), 'answer');
  await photograph(phone, shop);
  await phone.expectToast('上传成功');
  await expect(shop.locator('.effects .photo')).toHaveCount(2);
  expect(report.effects).toHaveLength(2);
});

test('the window stays open until a photo is recorded', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // `stored` reads the number of photos from the server's record, which lets one helper serve both
  // the reviewer's and the store's page.
  const leave = async (place: Locator, stored: () => unknown) => {
    const before = phone.requests('UploadFile').length;
    const release = phone.hold('UploadFile');
    await photograph(phone, place);
    // Going back makes sense here only once the upload is under way, so the test first waits for
    // one more request than before.
    await expect.poll(() => phone.requests('UploadFile').length).toBe(before + 1);
    await phone.back();
    await phone.expectToast('正在提交，请稍候');
    release();
    await expect.poll(stored).toBe(1);
    // The refused attempt to leave must not take effect later, when the photo has been recorded.
    expect(await phone.windows()).toContain('test');
  };
  await leave(room, () => report.rounds[0]!.reviews[0]?.media.length);
  // Without rounds the report counts as not yet handed in, so the store can add photos to it
  // again.
  report.rounds = [];
  const shop = await unfold(await openTask(phone, report.taskId), '橱窗');
  await leave(shop, () => report.effects.length);
});

test('a task that ends while its page is open takes no more photos', async ({ phone }) => {
  const task_id = leaveTask(phone);
  // Today is still within the task, so the page opens with its buttons for adding photos.
  phone.backoffice.db.displayTasks[0]!.end = day();
  const page = await openTask(phone, task_id);
  const shop = await unfold(page, '橱窗');
  await shop.locator('textarea').fill('模特暂缺一个');
  // The clock moves to ten minutes past midnight while the page stays as it was drawn. Only the
  // tap makes it work out the rules again.
  await phone.top.clock.setFixedTime(new Date(`${day(1)}T00:10:00`));
  await tapAgain(shop.locator('.photo-add'));
  await phone.expectToast('陈列任务已结束');
  await expect(page.locator('.photo-add')).toHaveCount(0);
  await expect(page.locator('.foot-bar')).toBeHidden();
});

test('who deletes a photo keeps her place', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  // Both items need photos first, so that there is one to delete.
  fill(phone, report);
  const page = await openTask(phone, task_id);
  await unfold(page, '橱窗');
  const room = await unfold(page, '试衣间');
  await room.locator('textarea').fill('挂钩已补齐');
  // Scrolling is repeated until it reaches 200, as the page may at first be too short for it.
  await expect.poll(() => page.evaluate(() => (scrollTo(0, 200), scrollY))).toBe(200);
  await room.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  // Its place is empty again, so the tag returns to 待上传, while the scroll position and the typed
  // remark must outlast the redraw.
  await expect(room.locator('.item-mark')).toHaveText('待上传');
  expect(await page.evaluate(() => scrollY)).toBe(200);
  await expect(room.locator('textarea')).toHaveValue('挂钩已补齐');
  // A remark that has not been submitted does not hold the store's window open; only uploads do.
  await phone.back();
  await expect.poll(() => page.isDetached()).toBe(true);
});

test('a remark that a colleague’s submission has overtaken stays in sight', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  const page = await openTask(phone, task_id);
  const room = await unfold(page, '试衣间');
  await room.locator('textarea').fill('模特暂缺一个');
  // The colleague's submission is made directly on the server, so the page learns of it only
  // through the pull below.
  submit(report, `${day()} 10:00:00`);
  await phone.pull();
  await expect(room.locator('.item-mark')).toHaveText('待审核');
  await expect(room.locator('.fact')).toHaveText(/备注未提交\s*模特暂缺一个/);
});

test('what a colleague has photographed counts, and a report whose answer is lost shows that it is handed in', async ({
  phone,
}) => {
  const { task_id, report } = await begin(phone);
  const page = await openTask(phone, task_id);
  await expect(page.locator('.item-mark')).toHaveText(['待上传', '待上传']);
  // The photos are added after the page was drawn, so it still believes that both items lack them.
  // Submitting works only because the report is read again first.
  fill(phone, report);
  phone.lose(display('submitreport'), 'answer');
  await page.locator('.foot-bar').getByText('提交').click();
  await reply(phone, '确定要提交吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.foot-bar')).toBeHidden();
  await expect(page.locator('.item-mark')).toHaveText(['待审核', '待审核']);
  // One round proves that the lost answer did not lead to a second submission.
  expect(report.rounds).toHaveLength(1);
});

test('who helps out in another store shows its display, and the menu counts the tasks of that store', async ({ phone }) => {
  const task_id = leaveTask(phone);
  const home = await phone.open('html/index_my');
  await home.getByTitle('换店铺').click();
  await choose(phone, '杭州城西店');
  await expect(home.locator('[part="user"]')).toContainText('杭州城西店');
  // The service name is passed as an argument, since a function that runs in the page cannot see
  // the variables of the test.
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
  // The report must belong to the store that was chosen in the menu, as the detail page takes the
  // store from the current login.
  expect(phone.backoffice.db.displayReports).toMatchObject([{ storeId: '102', effects: [{ itemId: '1' }] }]);
});

test('a decision whose answer is lost shows as the server has it', async ({ phone }) => {
  const { page, room, report } = await openReview(phone);
  const chosen = room.locator('.vek-op.checked');
  await room.getByText('不通过').click();
  await expect(chosen).toHaveText('不通过');
  await phone.pull();
  // After a judgement only the chosen button is left. Reading the report again draws both, so the
  // reviewer can change her mind.
  await expect(room.locator('.vek-op')).toHaveCount(2);
  await expect(room.getByText('通过', { exact: true })).toBeVisible();

  // The server has accepted the new judgement although no answer arrives, so the page must end up
  // showing 通过 and not the earlier 不通过.
  phone.lose(display('checkingTaskItemSub'), 'answer');
  await room.getByText('通过', { exact: true }).click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(chosen).toHaveText('通过');

  phone.lose(display('checkingTaskReport'), 'answer');
  await page.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(page.locator('.record .tag')).toHaveText('待审批');
  await expect(page.locator('.foot-bar')).toBeHidden();
  // The auditor's approval passes the report on to head office, which is why the tag reads 待审批 and
  // the buttons are gone.
  expect(report.state).toBe('1');
});

test('what was to be said of former photos is not said of the next ones', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // The single refusal leaves the remark unsaved, so it exists only in the page when the store
  // hands in its report anew.
  phone.refuse(display('checkingTaskItemSubComment'), '该报告已被处理，请刷新后再试', 1);
  await room.locator('textarea').fill('光线太暗');
  await room.locator('textarea').blur();
  await phone.expectToast('该报告已被处理，请刷新后再试');
  submit(report, `${day()} 11:00:00`);
  await phone.pull();
  // The text was about the earlier photos and must not be carried over to the new round.
  await expect(room.locator('textarea')).toHaveValue('');
});

test('a reviewer whose colleague was quicker sees what became of the report', async ({ phone, colleague }) => {
  const { page, params } = await openReview(phone);
  const theirs = await colleague.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  await theirs.locator('.foot-bar').getByText('驳回').click();
  await reply(colleague, '确定要驳回吗？');
  await expect.poll(() => theirs.isDetached()).toBe(true);
  // This page has not been refreshed and still offers the buttons, so it is the server that turns
  // the second decision down. The reason appears in a dialog, and the page then shows the
  // colleague's decision.
  await page.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  await phone.top.getByText('该报告已被处理，请刷新后再试').waitFor();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await expect(page.locator('.record .tag')).toHaveText('审核不通过');
  await expect(page.locator('.foot-bar')).toBeHidden();
});

test("a reviewer's file that the server lacks is marked, and a tap on the mark frees its place", async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // The file is uploaded, but recording it in the review fails once. Its tile stays on the page
  // and is marked as failed.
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
  // The failed tile takes up a place like the others: together with two recorded photos it hides
  // the button for adding more. Tapping it removes it and leaves two.
  await expect(room.locator('.photo-add')).toBeHidden();
  await failed.click();
  await expect(room.locator('.photo-add')).toBeVisible();
  await expect(room.locator('.review .photo')).toHaveCount(2);
  await room.locator('.photo-del').first().click();
  await phone.expectToast('删除成功');
  await expect(room.locator('.review .photo')).toHaveCount(1);
  // The server never had the failed photo, so one of its two is left after the deletion.
  expect(report.rounds[0]!.reviews[0]!.media).toHaveLength(1);
});

test('a remark is saved before the report is decided or left, or the reviewer is asked', async ({ phone }) => {
  const { room, report, page } = await openReview(phone);
  // The refusal lasts until `mend` is called, so both leaving and deciding meet a remark that
  // cannot be saved.
  const mend = phone.refuse(display('checkingTaskItemSubComment'), '内部错误');
  await room.locator('textarea').fill('光线太暗');
  await phone.back();
  // Declining keeps the window open with the text still in its field.
  await reply(phone, '评语未能保存，确定要返回吗？', '取消');
  await expect(room.locator('textarea')).toHaveValue('光线太暗');
  await page.locator('.foot-bar').getByText('驳回').click();
  await reply(phone, '评语未能保存，确定要驳回吗？', '取消');
  // A remark that is back to its saved text needs no saving.
  await room.locator('textarea').fill('');
  await room.locator('textarea').blur();
  await page.locator('.foot-bar').getByText('驳回').click();
  // The pattern is anchored at the start, so a question that begins with the warning about the
  // unsaved remark would not match.
  await reply(phone, /^\s*确定要驳回吗？/, '取消');
  mend();
  await room.locator('textarea').fill('光线太暗，请重拍');
  await phone.back();
  // With saving possible again, going back stores the remark and closes the window without a
  // question.
  await expect.poll(() => page.isDetached()).toBe(true);
  expect(report.rounds[0]!.reviews).toMatchObject([{ itemId: '2', remark: '光线太暗，请重拍' }]);
});

test('a remark that is taken back while it is being saved stays taken back', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  const comment = display('checkingTaskItemSubComment');
  // The first save gets no answer until `answer` is called, so the field is cleared while that
  // save is still under way.
  const answer = phone.hold(comment);
  for (const words of ['光线太暗', '']) {
    await room.locator('textarea').fill(words);
    await room.locator('textarea').blur();
    // The count stays at one in both passes, as the second text must wait for the first request to
    // end.
    await expect.poll(() => phone.requests(comment)).toHaveLength(1);
  }
  answer();
  // The empty text has to be sent after the first one, or the server would keep the remark that
  // was taken back.
  await expect.poll(() => report.rounds[0]!.reviews[0]?.remark).toBe('');
});

test('what is approved is final, and only who is awaited can judge', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  submit(report, `${day()} 10:00:00`);
  // The first item is approved already, so the auditor can judge only the second.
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
  // The report still waits for the audit. Head office can look at both items, but gets neither
  // review areas nor the buttons for deciding.
  const approval = await open('office', '1');
  await expect(approval.locator('.display-item')).toHaveCount(2);
  await expect(approval.locator('.review')).toHaveCount(0);
  await expect(approval.locator('.foot-bar')).toBeHidden();
});

test('a log that could not be loaded, or has no entries, is asked for again', async ({ phone }) => {
  const { report } = await begin(phone);
  phone.refuse(display('checkingRecordItemSub'), '', 1);
  const params = { report_id: report.id, item_id: '1', item_name: '橱窗', item_index: 0 };
  const log = await phone.open(pageOf('display_audit'), { user: 'manager', title: '审核记录', params });
  await expect(log.getByText('获取审核记录失败，点击重新获取')).toBeVisible();
  // The index passed to the page starts at 0, and the number shown starts at 1.
  await expect(log.locator('.item-name .badge')).toHaveText('1');
  await log.getByText('重试').click();
  // The second request is answered, but a report that was never handed in has no entries. The page
  // offers the same retry as after a failure, and it succeeds once a submission has created an
  // entry.
  await expect.poll(() => phone.requests(display('checkingRecordItemSub'))).toHaveLength(2);
  await expect(log.getByText('获取审核记录失败，点击重新获取')).toBeVisible();
  submit(report, `${day()} 10:00:00`);
  await log.getByText('重试').click();
  await expect(log.locator('.card')).toHaveCount(1);
});

test('files of one name from different folders keep apart, and what no viewer shows says where it lies', async ({ phone }) => {
  const task_id = leaveTask(phone);
  const { db } = phone.backoffice;
  // Two paths end in the same file name, and the third has no extension from which a viewer could
  // be chosen.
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
  // Three different local paths show that the second manual did not overwrite the first.
  expect(new Set(saved).size).toBe(3);
  expect(saved[0]).toMatch(/^fs:\/\/downloads\/files\/.+\.pdf$/);
  await rows.last().getByText('打开文件').click();
  await phone.expectToast('暂时只支持pdf、视频、图片文件');
  // If no viewer fits, the user at least learns where the file was saved.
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
  // The last day depends on the month, so any from 28 to 31 is accepted.
  await expect.poll(sent).toMatchObject({ date: expect.stringMatching(`^${month}-01,${month}-(28|29|30|31)$`) });
  await expect(tasks.locator('.date-types-txt')).toContainText(`${month.replace('-', '/')}/01`);
  await tasks.getByText('含待审核').click();
  await expect.poll(sent).toMatchObject({ type: '1', date: all });
  await expect(tasks.locator('.vek-op.checked')).toHaveText('全部');
  await tasks.locator('input').fill(' 橱窗 ');
  await tasks.locator('.search-ico').click();
  await expect.poll(sent).toMatchObject({ searchKey: '橱窗' });
  await expect(tasks.locator('input')).toHaveValue('橱窗');
  // One request each for opening, month, tab and search; none of the steps may ask twice.
  expect(phone.requests(display('displayTaskCheck'))).toHaveLength(4);

  const days = tasks.locator('.date-types-txt');
  const picker = await phone.opened('html/UI/datechoose_pop', () => tapAgain(tasks.getByText('自定义')));
  await picker.getByText('确定').click();
  await expect(days).toHaveText(/^\d{4}\/\d\d\/\d\d ~/);
  await phone.opened('html/UI/datechoose_pop', () => tapAgain(days.getByRole('button')));
});

test('the counts of the tabs are read from wherever the reply holds them', async ({ phone }) => {
  const counts = JSON.stringify({ WAITCHANGE: 4, WAITCHECK: 5 });
  // The list itself is empty, so the numbers on the tabs can come only from the head of the reply.
  phone.answer(display('waittingForPassTask'), () =>
    Response.json({ success: true, data: { data: [], total: 0 }, head: { head: [counts] } }),
  );
  const reports = await phone.open(pageOf('display_list'), { user: 'office', title: '陈列任务审批', params: { taskid: '7801' } });
  await expect(reports.locator('.vektab')).toHaveText(['待整改(4)', '待审核(5)', '待审批(0)', '已通过(0)', '待反馈(0)']);
  await tapAgain(reports.locator('.vektab').last());
  await expect.poll(() => phone.requests(display('waittingForPassTask')).at(-1)).toMatchObject({ type: '5', taskId: '7801' });
});
