/*
 * Plays a clerk's answer to a task card, from list or notification through detail and editor to
 * the saved report. The tests set `db.taskReports` first, because a report that is already there
 * closes the card to a second one. They then check what the pages show, which requests went out
 * and which windows stay open.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../backoffice';
import { day } from '../../backoffice/server/days';
import { addPhoto, expect, reply, tapAgain, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import '../core/ui/fixture';

const saving = 'mira-service-mobile/api/mobile/usertask/app/report/save';

/** Opens a page in the window that it has in the app. */
async function openAs(phone: TestPhone, name: string, content: string, params: object): Promise<Frame> {
  const opener = await phone.open('html/trial/hello');
  // Runs inside the opener's page, so it can use nothing from this module; what it needs comes in
  // as the one argument that `evaluate` passes, a tuple.
  const open = ([window, page, more]: [string, string, object]) =>
    core.VekApiUI.openWindow('base', window, { title: '任务', content: page, ...more });
  return phone.opened(content, () => opener.evaluate(open, [name, content, params] as [string, string, object]));
}

test('a clerk answers a card with text, photo and video, and finds the report in it', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.taskReports = db.taskReports.filter(({ userId }) => userId !== '3001');
  const list = await openAs(phone, 'msg_task_card', 'html/task/task_card', {});
  const card = list.locator('.row').first();
  await expect(card).toContainText('待完成');
  const detail = await phone.opened('html/task/task_card_detail', () => card.click());
  const editor = await phone.opened('html/task/task_card_add', () => detail.getByText('反馈任务').click());
  const submit = (await phone.page('base')).getByText('提交');

  await addPhoto(phone, editor);
  await addPhoto(phone, editor, '视频 1', '录视频');
  await submit.click();
  await phone.expectToast('分享你的真实观点或经验');
  // Without text the report is turned away in the page, before any request to save.
  expect(phone.requests(saving)).toEqual([]);
  // The files are uploaded by now. The count must stay the same through the later attempts, so a
  // repeated submit reuses what was sent.
  const uploads = phone.requests('UploadFile').length;

  await editor.locator('textarea').fill('  橱窗已整理  ');
  phone.refuse(saving, '', 1);
  await tapAgain(submit);
  await phone.expectToast('提交失败');
  await expect(editor.locator('textarea')).toHaveValue('  橱窗已整理  ');
  // With no answer the page can't know whether the report was saved, so the next tap has to ask
  // before it sends again.
  phone.lose(saving, 'request');
  await tapAgain(submit);
  await phone.expectToast('没有收到答复，可能已经成功');
  await tapAgain(submit);
  await reply(phone, '仍要再提交一次吗？');
  await expect(card).toContainText('已完成');
  expect(phone.requests('UploadFile')).toHaveLength(uploads);
  expect(db.taskReports.at(-1)).toMatchObject({ userId: '3001', text: '  橱窗已整理  ', media: [{ type: '0' }, { type: '1' }] });

  // Detail and editor close after the success, and the list stays.
  await expect.poll(() => phone.windows()).toEqual(['test', 'msg_task_card']);
  const done = await phone.opened('html/task/task_card_detail', () => card.click());
  await expect(done.getByText('橱窗已整理')).toBeVisible();
  await expect(done.locator('.photo')).toHaveCount(2);
  await expect(done.getByText('反馈任务')).toBeHidden();
});

test('a notification about a card that is answered, or over, leads to no second report', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Days are compared as texts; a card that ends today still counts as current.
  const [over, current] = [db.taskCards.find(({ end }) => end < day())!, db.taskCards.find(({ end }) => end >= day())!];
  db.taskReports = [{ cardId: current.id, userId: '3001', text: '橱窗已整理', date: day(), media: [] }];
  for (const [{ id, begin, end }, shown] of [
    [current, '橱窗已整理'],
    [over, over.title],
  ] as const) {
    // `state_code` 1 says still to do for both cards, so the button must be hidden because of the
    // report or the end date, not the parameter.
    const params = { task_id: id, state_code: 1, p_state: '', date: `${begin}~${end}` };
    const detail = await phone.open('html/task/task_card_detail', { title: '任务详情', params });
    await expect(detail.getByText(shown)).toBeVisible();
    await expect(detail.getByText('反馈任务')).toBeHidden();
  }
});

test('a card from a notification is answered too; a file that fails is left out only when the person says so', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  db.taskReports = [];
  phone.answer('UploadFile', () => Promise.reject(new Refusal('文件太大')));
  const params = { task_id: db.taskCards.at(-2)!.id, state_code: 1, p_state: '' };
  const detail = await openAs(phone, 'task_card_detail', 'html/task/task_card_detail', params);
  const editor = await phone.opened('html/task/task_card_add', () => detail.getByText('反馈任务').click());
  const submit = (await phone.page('base')).getByText('提交');
  await editor.locator('textarea').fill('已完成');
  await addPhoto(phone, editor);
  await submit.click();
  // Cancelling saves nothing and keeps the editor usable; going on saves the text with an empty
  // `media`.
  await reply(phone, '有图片/视频上传失败，是否继续提交？', '取消');
  expect(phone.requests(saving)).toEqual([]);
  await tapAgain(submit);
  await reply(phone, '有图片/视频上传失败，是否继续提交？', '继续提交');
  await expect.poll(() => db.taskReports).toMatchObject([{ text: '已完成', media: [] }]);
  await expect.poll(() => phone.windows()).toEqual(['test']);
});
