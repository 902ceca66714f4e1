// Several people work on one report at the same time, with slow connections.
import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { findService } from '../../../backoffice/server/service';
import { expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { display, fill, openReview, openTask, pageOf, photograph, unfold } from './fixture';

/**
 * From now on each report is answered as it was at the time of the request, but only after the returned function has been
 * called.
 */
function delayReport(phone: TestPhone): () => void {
  // The Promise constructor runs its callback at once, so `release` is set before this function
  // returns it; the `!` tells the compiler so.
  let release!: () => void;
  const released = new Promise<void>((resolve) => (release = resolve));
  const service = display('querysub');
  phone.answer(service, async (ask) => {
    // The answer is made and copied before the wait. Without the copy, an answer that shares
    // objects with the server's records would pick up changes made while it is held, and would no
    // longer be outdated.
    const then = structuredClone(await findService(service)!.handler(ask));
    await released;
    return then;
  });
  return release;
}

/**
 * Counts requests as soon as they are made, even while their answers are held back.
 */
const timesRead = (phone: TestPhone) => phone.requests(display('querysub')).length;

test('a report that comes late does not undo what was done meanwhile', async ({ phone }) => {
  const { room, report } = await openReview(phone);
  const reviewed = timesRead(phone);
  const release = delayReport(phone);
  await phone.pull();
  // The read has to reach the server before the tap. Otherwise its answer would already contain
  // the verdict, and the test would prove nothing.
  await expect.poll(() => timesRead(phone)).toBe(reviewed + 1);
  await room.getByText('通过', { exact: true }).click();
  await expect(room.locator('.vek-op.checked')).toHaveText('通过');
  release();
  // One read came from the pull and one more has to follow it: with 1 read at first, the count is
  // 2 while the answer is held and 3 in the end.
  await expect.poll(() => timesRead(phone)).toBe(reviewed + 2);
  await expect(room.locator('.vek-op')).toHaveCount(2);
  await expect(room.getByText('不通过')).toBeVisible();
  await expect(room.locator('.vek-op.checked')).toHaveText('通过');

  // Without rounds the report carries no reviews, so the same record can serve for the store's
  // side.
  report.rounds = [];
  fill(phone, report);
  const shop = await unfold(await openTask(phone, report.taskId), '橱窗');
  const releaseAgain = delayReport(phone);
  await shop.locator('.photo-del').click();
  await phone.expectToast('删除成功');
  await photograph(phone, shop);
  await phone.expectToast('上传成功');
  // Counted after both changes, so however many reads these began, exactly one more has to follow
  // the release.
  const read = timesRead(phone);
  releaseAgain();
  await expect.poll(() => timesRead(phone)).toBe(read + 1);
  // The deletion took the old photo away and the upload brought a new one. An outdated answer
  // could bring back the deleted photo or hide the new one.
  await expect(shop.locator('.effects .photo')).toHaveCount(1);
  await expect(shop.locator('.item-mark')).toHaveText('已上传');
});

test('who writes a remark goes on writing while the report is read anew', async ({ phone }) => {
  const { page, room } = await openReview(phone);
  const release = delayReport(phone);
  await phone.pull();
  await room.locator('textarea').click();
  await room.locator('textarea').pressSequentially('光线');
  // The class exists only on the present element. When it is gone, the late report has been drawn,
  // and the typing below really happens after that.
  await page
    .locator('.display-item')
    .first()
    .evaluate((one) => one.classList.add('former'));
  release();
  await expect(page.locator('.former')).toHaveCount(0);
  // The text goes to whatever has the focus, so it reaches the field only if focus and cursor
  // outlive the redraw. With the cursor at the start, the result would be "太暗光线".
  await phone.top.keyboard.insertText('太暗');
  await expect(room.locator('textarea')).toHaveValue('光线太暗');
  // The remark is sent when the field is left, which hasn't happened yet.
  expect(phone.requests(display('checkingTaskItemSubComment'))).toEqual([]);
});

test("a reviewer replaces a colleague's remark only if he means to", async ({ phone, colleague }) => {
  const { params, report, room } = await openReview(phone);
  const theirs = await colleague.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  const theirRoom = await unfold(theirs, '试衣间');
  const [mine, other] = [room.locator('textarea'), theirRoom.locator('textarea')];
  // Reads the server's record itself. It is undefined until somebody has reviewed the item.
  const stored = () => report.rounds[0]!.reviews[0]?.remark;
  await theirRoom.getByText('不通过').click();
  await expect(theirRoom.locator('.vek-op.checked')).toHaveText('不通过');
  await other.fill('光线太暗');
  await other.blur();
  await expect.poll(stored).toBe('光线太暗');
  // If the reviewer only taps into the field, nothing changes.
  await mine.focus();
  // This page was opened before the colleague wrote. Leaving the untouched field must not store
  // its old text, and the question below proves it by still quoting "光线太暗".
  await mine.blur();
  await mine.fill('光线太暗，挂钩歪了');
  await mine.blur();
  await reply(phone, '“评语”现在是“光线太暗”，要换成“光线太暗，挂钩歪了”吗？', '替换');
  await expect.poll(stored).toBe('光线太暗，挂钩歪了');
  // This reviewer gave no verdict: the colleague's has survived the new remark and now shows here
  // too.
  await expect(room.locator('.vek-op.checked')).toHaveText('不通过');

  await other.fill('请重拍');
  await other.blur();
  await reply(colleague, '“评语”现在是“光线太暗，挂钩歪了”，要换成“请重拍”吗？', '保留');
  await expect(other).toHaveValue('光线太暗，挂钩歪了');
  // The field now holds the stored remark, so this change is saved without a question.
  await other.fill('光线太暗，挂钩歪了，请重拍');
  await other.blur();
  await expect.poll(stored).toBe('光线太暗，挂钩歪了，请重拍');
  // This page last knew "光线太暗，挂钩歪了", which has changed since, so the question comes again.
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
  // The rejection ended the first round. New photos and a new submission begin the second,
  // `rounds[1]`, while the first page still shows the old one.
  fill(phone, report);
  submit(report, `${day()} 11:00:00`);

  // The first page still shows the former photos.
  await tapAgain(room.getByText('不通过'));
  await phone.expectToast('操作失败：该报告已被处理，请刷新后再试');
  await expect(room.locator('.effects .photo')).toHaveCount(1);
  await expect(room.locator('.vek-op.checked')).toHaveCount(0);
  await expect(room.locator('textarea')).toHaveValue('');
  // The refused tap must not leave a verdict in the new round either.
  expect(report.rounds[1]!.reviews).toEqual([]);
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
  // This request never reaches the server, so the review still has 1 photo and the new one is
  // marked as failed.
  phone.lose(display('checkingTaskItemSubImgOrVideo'), 'request');
  await photograph(phone, room);
  await phone.expectToast('没有收到答复，可能已经成功');
  await room.locator('.review .photo.failed').click();
  // Here the server does its work and only the answer is lost, yet the page has to report success.
  phone.lose(display('checkingTaskItemSubImgOrVideo'), 'answer');
  await photograph(phone, room);
  await phone.expectToast('上传成功');
  await room.locator('.photo-del').last().click();
  await phone.expectToast('删除成功');
  // The lost answer must not lead to a second copy: 2 photos less the deleted one leave 1.
  expect(media()).toBe(1);
});
