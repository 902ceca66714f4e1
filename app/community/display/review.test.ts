/*
 * Plays a reviewer on a simulated phone, and now and then a colleague on a second one, and
 * compares what the page shows with what the test backoffice stores. Tests mostly begin with
 * openReview, which gives the page, one unfolded entry and the report object. That object is
 * shared with the backoffice: tests read results from it and also change it directly to stand in
 * for the store. Refused, lost or held requests have to be arranged before the tap that sends
 * them, and request counts are taken beforehand as a base for later polls.
 */
import type { Locator } from '@playwright/test';
import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, pickPhoto, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { begin, display, fill, item, openReview, openTask, pageOf, photograph, unfold } from './fixture';

/**
 * From now on each report is answered as it was at the time of the request, but only after the returned function has been
 * called.
 */
function delayReport(phone: TestPhone): () => void {
  // The executor of a Promise runs at once, so release is set before the function returns; the
  // exclamation mark tells the type checker so.
  let release!: () => void;
  const released = new Promise<void>((resolve) => (release = resolve));
  const service = display('querysub');
  // The handler runs when the request arrives, and the clone cuts its result off from objects that
  // a test changes later. Without it a held report could show the newer state. Once released, the
  // promise stays resolved, so later requests pass without waiting.
  phone.answer(service, async (ask) => {
    const then = structuredClone(await findService(service)!.handler(ask));
    await released;
    return then;
  });
  return release;
}

/**
 * Counts the report requests so far, including those still waiting for an answer. Tests therefore
 * compare it with an earlier count and not with a fixed number.
 */
const timesRead = (phone: TestPhone) => phone.requests(display('querysub')).length;

test('the window stays open until a photo is recorded', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // Presses back while the upload is held, so the photo is surely still under way. The count is
  // relative because the helper runs twice in one test, and stored is a function because the
  // number must be read anew at each poll.
  const leave = async (place: Locator, stored: () => unknown) => {
    const before = phone.requests('UploadFile').length;
    const release = phone.hold('UploadFile');
    await photograph(phone, place);
    await expect.poll(() => phone.requests('UploadFile').length).toBe(before + 1);
    await phone.back();
    await phone.expectToast('正在提交，请稍候');
    release();
    await expect.poll(stored).toBe(1);
    // Checked after the photo is recorded, so a back press that was merely put off until then
    // would also be noticed.
    expect(await phone.windows()).toContain('test');
  };
  await leave(room, () => report.rounds[0]!.reviews[0]?.media.length);
  // Without rounds the report counts as not handed in, so the store's page can take photos. The
  // first call counted media in a review; this one counts the report's own effects.
  report.rounds = [];
  const shop = await unfold(await openTask(phone, report.taskId), '橱窗');
  await leave(shop, () => report.effects.length);
});

test('a decision whose answer is lost shows as the server has it', async ({ phone }) => {
  const { page, room, report } = await openReview(phone);
  const chosen = room.locator('.vek-op.checked');
  await room.getByText('不通过').click();
  await expect(chosen).toHaveText('不通过');
  await phone.pull();
  // The reread report must bring back both choices, not just the one that was made.
  await expect(room.locator('.vek-op')).toHaveCount(2);
  // By default getByText finds parts of a text, and “通过” is also part of “不通过”. Without exact the
  // locator would match both choices.
  await expect(room.getByText('通过', { exact: true })).toBeVisible();

  // Only the answer is lost, so the server has already stored the decision. The page can't know
  // this by itself and has to show what the server holds, here “通过” in place of the earlier “不通过”.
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
  // The lost answer did not stop the approval: the state has moved from '0' to '1', which the page
  // shows as “待审批”.
  expect(report.state).toBe('1');
});

test('what was to be said of former photos is not said of the next ones', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // Refused once, the remark is in the field but not on the server. That makes it the kind of text
  // a reread could wrongly carry over to the next photos.
  phone.refuse(display('checkingTaskItemSubComment'), '该报告已被处理，请刷新后再试', 1);
  await room.locator('textarea').fill('光线太暗');
  await room.locator('textarea').blur();
  await phone.expectToast('该报告已被处理，请刷新后再试');
  // Rejects the report directly in the data, then hands it in again, so the page learns of both
  // steps only through the pull.
  Object.assign(report, { state: '2', rejections: 1 });
  submit(report, `${day()} 11:00:00`);
  await phone.pull();
  await expect(room.locator('textarea')).toHaveValue('');
});

test('a reviewer whose colleague was quicker sees what became of the report', async ({ phone, colleague }) => {
  const { page, params } = await openReview(phone);
  const theirs = await colleague.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  await theirs.locator('.foot-bar').getByText('驳回').click();
  await reply(colleague, '确定要驳回吗？');
  // The colleague's window closes once the rejection has gone through. Waiting for that makes sure
  // that the approval below comes second.
  await expect.poll(() => theirs.isDetached()).toBe(true);
  await page.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  // Here the refusal is a dialog that has to be confirmed, not a passing toast. The page then
  // shows the colleague's result and offers no further decision.
  await phone.top.getByText('该报告已被处理，请刷新后再试').waitFor();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await expect(page.locator('.record .tag')).toHaveText('审核不通过');
  await expect(page.locator('.foot-bar')).toBeHidden();
});

test("a reviewer's file that the server lacks is marked, and a tap on the mark frees its place", async ({ phone }) => {
  const { room, report } = await openReview(phone);
  // The file itself is uploaded; what fails, once, is recording it in the review. The photo
  // therefore stays in its place with a mark.
  phone.refuse(display('checkingTaskItemSubImgOrVideo'), '内部错误', 1);
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  await phone.expectToast('内部错误');
  const failed = room.locator('.review .photo.failed');
  await expect(failed).toHaveCount(1);
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  // The earlier failed photo is still there, so the page asks before it saves the next one. The
  // same question comes again for the third.
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  await phone.expectToast('上传成功');
  await tapAgain(room.locator('.photo-add'));
  await pickPhoto(phone);
  await reply(phone, '有图片或视频上传失败，是否继续保存？');
  // One failed and two saved photos take up all three places. Tapping the failed one leaves two
  // and brings the add button back; deleting a saved one then leaves one, on the page as in the
  // report.
  await expect(room.locator('.photo-add')).toBeHidden();
  await failed.click();
  await expect(room.locator('.photo-add')).toBeVisible();
  await expect(room.locator('.review .photo')).toHaveCount(2);
  await room.locator('.photo-del').first().click();
  await phone.expectToast('删除成功');
  await expect(room.locator('.review .photo')).toHaveCount(1);
  expect(report.rounds[0]!.reviews[0]!.media).toHaveLength(1);
});

test('a remark is saved before the report is decided or left, or the reviewer is asked', async ({ phone }) => {
  const { room, report, page } = await openReview(phone);
  // Without a count the refusal lasts until mend is called, so leaving and rejecting both meet an
  // unsaved remark.
  const mend = phone.refuse(display('checkingTaskItemSubComment'), '内部错误');
  await room.locator('textarea').fill('光线太暗');
  await phone.back();
  await reply(phone, '评语未能保存，确定要返回吗？', '取消');
  await expect(room.locator('textarea')).toHaveValue('光线太暗');
  await page.locator('.foot-bar').getByText('驳回').click();
  await reply(phone, '评语未能保存，确定要驳回吗？', '取消');
  // A remark that is back to its saved text needs no saving.
  await room.locator('textarea').fill('');
  await room.locator('textarea').blur();
  await tapAgain(page.locator('.foot-bar').getByText('驳回'));
  // The warning about an unsaved remark ends in the same question. Anchoring the pattern at the
  // start proves that the plain question was asked.
  await reply(phone, /^\s*确定要驳回吗？/, '取消');
  mend();
  await room.locator('textarea').fill('光线太暗，请重拍');
  // The field was not blurred, so leaving has to save the remark itself. The window then closes
  // without a question.
  await phone.back();
  await expect.poll(() => page.isDetached()).toBe(true);
  // The list must hold exactly one review; the refused attempts have left no others behind.
  expect(report.rounds[0]!.reviews).toMatchObject([{ itemId: '2', remark: '光线太暗，请重拍' }]);
});

test('a remark that is taken back while it is being saved stays taken back', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  const comment = display('checkingTaskItemSubComment');
  const answer = phone.hold(comment);
  // The first pass sends “光线太暗”, which stays unanswered. The second empties the field, and the
  // count must still be 1: the next save waits for the first one, so the two can't arrive in the
  // wrong order.
  for (const words of ['光线太暗', '']) {
    await room.locator('textarea').fill(words);
    await room.locator('textarea').blur();
    await expect.poll(() => phone.requests(comment)).toHaveLength(1);
  }
  answer();
  // The empty text has to be sent after the held request is answered, or “光线太暗” would remain
  // stored.
  await expect.poll(() => report.rounds[0]!.reviews[0]?.remark).toBe('');
});

test('what is approved is final, and only who is awaited can judge', async ({ phone }) => {
  const { task_id, report } = await begin(phone);
  submit(report, `${day()} 10:00:00`);
  // State '3' marks the first entry as approved. The auditor can then still judge “试衣间” but no
  // longer “橱窗”.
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
  // Waiting for both entries first matters: on a page that is still empty, the checks for no
  // review and no foot bar would pass at once. The report awaits the audit, so the approver gets
  // neither.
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
  // The badge counts from one, so item_index 0 is shown as 1.
  await expect(log.locator('.item-name .badge')).toHaveText('1');
  await log.getByText('重试').click();
  // The message from the first failure is still in sight, so the second request has to be counted.
  // It is answered, but without entries, as nothing has been handed in yet.
  await expect.poll(() => phone.requests(display('checkingRecordItemSub'))).toHaveLength(2);
  await expect(log.getByText('获取审核记录失败，点击重新获取')).toBeVisible();
  submit(report, `${day()} 10:00:00`);
  await log.getByText('重试').click();
  await expect(log.locator('.card')).toHaveCount(1);
});

test('a report that comes late does not undo what was done meanwhile', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  const reviewed = timesRead(phone);
  const release = delayReport(phone);
  await phone.pull();
  // The report asked for here is fixed before the judgement and is still on its way when “通过” is
  // tapped.
  await expect.poll(() => timesRead(phone)).toBe(reviewed + 1);
  await room.getByText('通过', { exact: true }).click();
  await expect(room.locator('.vek-op.checked')).toHaveText('通过');
  release();
  // One request came from the pull and one follows the release. So the page asks again, and the
  // old report does not wipe out the judgement.
  await expect.poll(() => timesRead(phone)).toBe(reviewed + 2);
  await expect(room.locator('.vek-op')).toHaveCount(2);
  await expect(room.getByText('不通过')).toBeVisible();
  await expect(room.locator('.vek-op.checked')).toHaveText('通过');

  // The second half repeats this on the store's page, where one photo is deleted and another is
  // taken while reports are held back. In the end there must be one photo, not none and not two.
  report.rounds = [];
  fill(phone, report);
  const shop = await unfold(await openTask(phone, report.taskId), '橱窗');
  const releaseAgain = delayReport(phone);
  await shop.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  await photograph(phone, shop);
  await phone.expectToast('上传成功');
  const read = timesRead(phone);
  releaseAgain();
  await expect.poll(() => timesRead(phone)).toBe(read + 1);
  await expect(shop.locator('.effects .photo')).toHaveCount(1);
  await expect(shop.locator('.item-mark')).toHaveText('已上传');
});

test('a judgement stays in sight when the report is read anew while a remark is being saved', async ({ phone }) => {
  const { room } = await openReview(phone);
  const [remark, judgement] = [display('checkingTaskItemSubComment'), display('checkingTaskItemSub')];
  // Two saves overlap: the remark is held first, then the judgement. Releasing the remark makes
  // the page read the report while the judgement is unanswered, and that reading must not clear
  // the choice.
  const releaseRemark = phone.hold(remark);
  await room.locator('textarea').fill('光线太暗');
  await room.locator('textarea').blur();
  await expect.poll(() => phone.requests(remark)).toHaveLength(1);
  await phone.pull();
  const releaseJudgement = phone.hold(judgement);
  await room.getByText('通过', { exact: true }).click();
  await expect.poll(() => phone.requests(judgement)).toHaveLength(1);
  const read = timesRead(phone);
  releaseRemark();
  await expect.poll(() => timesRead(phone)).toBe(read + 1);
  releaseJudgement();
  await expect.poll(() => timesRead(phone)).toBe(read + 2);
  await expect(room.locator('.vek-op.checked')).toHaveText('通过');
});

test('who writes a remark goes on writing while the report is read anew', async ({ phone }) => {
  const { page, room } = await openReview(phone);
  const release = delayReport(phone);
  await phone.pull();
  await room.locator('textarea').click();
  await room.locator('textarea').pressSequentially('光线');
  // The class is set by hand on the element in the page, so it vanishes when the entries are drawn
  // anew. Its absence later proves that the redrawing took place.
  await page
    .locator('.display-item')
    .first()
    .evaluate((one) => one.classList.add('former'));
  release();
  await expect(page.locator('.former')).toHaveCount(0);
  // Types into whatever has the focus, unlike fill, which would focus the field itself. “光线太暗”
  // comes about only if focus and caret have survived the redrawing.
  await phone.top.keyboard.insertText('太暗');
  await expect(room.locator('textarea')).toHaveValue('光线太暗');
  // Redrawing must not count as leaving the field, which would have saved half a remark.
  expect(phone.requests(display('checkingTaskItemSubComment'))).toEqual([]);
});

test("a reviewer replaces a colleague's remark only if he means to", async ({ phone, colleague }) => {
  const { params, report, room } = await openReview(phone);
  const theirs = await colleague.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  const theirRoom = await unfold(theirs, '试衣间');
  const [mine, other] = [room.locator('textarea'), theirRoom.locator('textarea')];
  const stored = () => report.rounds[0]!.reviews[0]?.remark;
  await theirRoom.getByText('不通过').click();
  await expect(theirRoom.locator('.vek-op.checked')).toHaveText('不通过');
  await other.fill('光线太暗');
  await other.blur();
  await expect.poll(stored).toBe('光线太暗');
  // If the reviewer only taps into the field, nothing changes.
  await mine.focus();
  await mine.blur();
  // This page was opened before the colleague wrote, so its field does not build on the stored
  // text. Saving therefore asks first and quotes both versions.
  await mine.fill('光线太暗，挂钩歪了');
  await mine.blur();
  await reply(phone, '“评语”现在是“光线太暗”，要换成“光线太暗，挂钩歪了”吗？', '替换');
  await expect.poll(stored).toBe('光线太暗，挂钩歪了');
  // Replacing the remark leaves the colleague's judgement as it was, and this page now shows it
  // too.
  await expect(room.locator('.vek-op.checked')).toHaveText('不通过');

  await other.fill('请重拍');
  await other.blur();
  await reply(colleague, '“评语”现在是“光线太暗，挂钩歪了”，要换成“请重拍”吗？', '保留');
  await expect(other).toHaveValue('光线太暗，挂钩歪了');
  // Having kept the stored text, the colleague's page knows it. A change that builds on it is
  // saved without a question.
  await other.fill('光线太暗，挂钩歪了，请重拍');
  await other.blur();
  await expect.poll(stored).toBe('光线太暗，挂钩歪了，请重拍');
  await mine.fill('很好');
  await mine.blur();
  await reply(phone, '要换成“很好”吗？', '替换');
  await expect.poll(stored).toBe('很好');
});

test('what was said of a rejected report is not said of the next one', async ({ phone, colleague }) => {
  const { params, report, room } = await openReview(phone);
  await room.getByText('不通过').click();
  await expect(room.locator('.vek-op.checked')).toHaveText('不通过');
  await room.locator('textarea').fill('光线太暗');
  const theirs = await colleague.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  await theirs.locator('.foot-bar').getByText('驳回').click();
  await reply(colleague, '确定要驳回吗？');
  await expect.poll(() => theirs.isDetached()).toBe(true);
  fill(phone, report);
  submit(report, `${day()} 11:00:00`);

  // The first page still shows the former photos.
  await tapAgain(room.getByText('不通过'));
  // The judgement was meant for the rejected round, so the server refuses it and the page turns to
  // the new one, with neither choice nor remark.
  await phone.expectToast('操作失败：该报告已被处理，请刷新后再试');
  await expect(room.locator('.effects .photo')).toHaveCount(1);
  await expect(room.locator('.vek-op.checked')).toHaveCount(0);
  await expect(room.locator('textarea')).toHaveValue('');
  expect(report.rounds[1]!.reviews).toEqual([]);
});

test('an auditor can’t pass photos that the store has replaced meanwhile, and keeps his remarks', async ({ phone }) => {
  const { page, room, report } = await openReview(phone);
  const remark = room.locator('textarea');
  // Reads the latest round, because each submission adds one and the remark has to be found there.
  const stored = () => report.rounds.at(-1)!.reviews[0]?.remark;
  await remark.fill('光线太暗');
  await remark.blur();
  await expect.poll(stored).toBe('光线太暗');
  fill(phone, report);
  submit(report, `${day()} 11:00:00`);
  // The store has handed in again without a rejection, so the page still shows the former photos.
  // Approval is refused and the state stays '0', but the remark is kept, unlike after a rejection.
  await page.locator('.foot-bar').getByText('通过').click();
  await reply(phone, '确定要通过吗？');
  await phone.top.getByText('该报告已被处理，请刷新后再试').waitFor();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await expect(room.locator('.effects .photo')).toHaveCount(1);
  await expect(remark).toHaveValue('光线太暗');
  expect(report.state).toBe('0');

  // What he is writing just then stays too.
  submit(report, `${day()} 12:00:00`);
  await remark.fill('光线太暗，请重拍');
  await remark.blur();
  await phone.expectToast('该报告已被处理，请刷新后再试');
  // The refused remark is still in the field; going back sends it again, and it ends up in the
  // latest round.
  await phone.back();
  await expect.poll(stored).toBe('光线太暗，请重拍');
});

test('a photo that a reviewer took is uploaded again until the server has it, and marked while the review lacks it', async ({
  phone,
}) => {
  const { room, report } = await openReview(phone);
  const question = '有图片或视频上传失败，是否继续保存？';
  const media = () => report.rounds[0]!.reviews[0]?.media.length;
  phone.refuse('UploadFile', '文件太大', 1);
  await photograph(phone, room);
  await reply(phone, question);
  await phone.expectToast('上传成功');
  expect(media()).toBe(1);
  // Here the request itself is lost, so the server has nothing and the photo stays marked until it
  // is tapped. Below only the answer is lost, and the page finds that the photo did arrive.
  phone.lose(display('checkingTaskItemSubImgOrVideo'), 'request');
  await photograph(phone, room);
  await phone.expectToast('没有收到答复，可能已经成功');
  await room.locator('.review .photo.failed').click();
  phone.lose(display('checkingTaskItemSubImgOrVideo'), 'answer');
  await photograph(phone, room);
  await phone.expectToast('上传成功');
  // The review held two photos, the first and the one whose answer was lost; deleting the last
  // leaves one.
  await room.locator('.photo-del').last().click();
  await phone.expectToast('删除成功');
  expect(media()).toBe(1);
});
