/*
 * Checks how feedback on notices and study material is written, sent, listed and deleted, with the
 * simulated phone and its back office. The first test follows a notice from the home tab through
 * its quiz to the feedback page and back. The other two break the sending at different points: a
 * lost request, a lost answer, a failed upload and a refused post. In each case the text must stay
 * in the box, and nothing may be sent or stored twice without the user's consent.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { addPhoto, dismiss, expect, reply, tapAgain, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { finish } from '../study/fixture';

const notices = 'mira-service-mobile/api/mobile/info/app';
const photos = (page: Frame) => page.locator('#media .photo');

async function add(phone: TestPhone, page: Frame, ...names: string[]): Promise<void> {
  // Added one after another, so that the order on the screen is the order of the names. A name
  // that starts with 视频 is recorded as a video instead.
  for (const name of names) await addPhoto(phone, page, name, name.startsWith('视频') ? '录视频' : undefined);
}

const post = (phone: TestPhone) => tapBar(phone, '发表');

test('tkw: a clerk opens a notice from the home tab, passes its quiz, and gives and deletes feedback', async ({ phone }) => {
  const home = await phone.open('html/index_my_tkw', { edition: 'tkw' });
  const row = home.locator('.notices .row', { hasText: '新版会员权益说明已上线' });
  await expect(row.locator('.dot')).toBeVisible();
  const notice = await phone.opened('html/companyNotice/detail', () => row.click());
  await expect(notice.locator('.counts')).toContainText(/阅读人数\(\d+\)\s*分享人数\(0\)/);

  const quiz = await phone.opened('html/companyNotice/answer_question', () => notice.getByText('开始答题').click());
  await finish(phone, quiz);
  await dismiss(await phone.page('html/companyNotice/warning_pop'));
  // Polled because windows close with a delay. The last name in the list is the window in front.
  const noticeInFront = () => expect.poll(async () => (await phone.windows()).at(-1)).toBe('new_detail');
  await noticeInFront();

  const open = () => phone.opened('html/companyNotice/feedback', () => tapAgain(notice.getByText('反馈', { exact: true })));
  const page = await open();
  // The outer spaces and the & must reach the server as they were typed.
  await page.locator('textarea').fill(' 已读 & 已传达 ');
  await add(phone, page, '照片 1');
  await post(phone);
  await phone.expectToast('发表成功');
  await expect(photos(page)).toHaveCount(0);
  await expect(page.locator('textarea')).toHaveValue('');
  expect(phone.requests(`${notices}/add/feedback`)).toMatchObject([{ feedback_content: ' 已读 & 已传达 ', post_type: '0' }]);
  // The box was emptied by the success, so no question about lost text holds up the way back.
  await phone.back();

  const again = await open();
  const own = again.locator('.row', { hasText: '已读 & 已传达' });
  await expect(own.locator('.photo')).toHaveCount(1);
  // Users can delete only their own feedback.
  await expect(again.getByRole('button', { name: '删除' })).toHaveCount(1);
  await own.getByRole('button', { name: '删除' }).click();
  await reply(phone, '确定要删除该反馈？');
  await expect(own).toHaveCount(0);
  await phone.back();
  await noticeInFront();
  await phone.back();
  await expect(row.locator('.dot')).toHaveCount(0);
});

test('feedback without an answer stays in the box, shows in the list if it is there, and is not stored twice unasked', async ({
  phone,
}) => {
  const service = 'mira-service-mobile/api/mobile/store/insert/material/feedback';
  const page = await phone.open('html/study/feedback', { title: '反馈', params: { rightBtnText: '发表', info_id: '5402' } });
  await expect(page.locator('.row').first()).toBeVisible();
  const box = page.locator('textarea');
  const own = page.locator('.row', { hasText: '已经学完' });

  // The request never arrives, so nothing is stored. The page cannot tell this from a lost answer
  // and must give the same careful message in both cases.
  phone.lose(service, 'request');
  await box.fill('已经学完');
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失', '取消');
  await post(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(box).toHaveValue('已经学完');
  await expect(own).toHaveCount(0);

  // This time the feedback is stored and only the answer is lost. The list must show it, while the
  // box keeps the text.
  phone.lose(service, 'answer');
  await post(phone);
  await reply(phone, '上一次没有收到答复', '再次提交');
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(own).toHaveCount(1);
  await post(phone);
  // The third attempt is called off at the question, so the database must still hold a single
  // entry.
  await reply(phone, '上一次没有收到答复', '取消');
  await expect(box).toHaveValue('已经学完');
  expect(phone.backoffice.db.readerFeedback.filter(({ text }) => text === '已经学完')).toHaveLength(1);
});

test('photos and videos go out in the order of the screen, and a retry sends only what is missing', async ({ phone }) => {
  const page = await phone.open('html/study/feedback', { title: '反馈', params: { rightBtnText: '发表', info_id: '5402' } });
  const service = 'mira-service-mobile/api/mobile/store/insert/material/feedback';
  await post(phone);
  await phone.expectToast('请输入文本或选择图片、视频上传');
  await add(phone, page, '照片 1', '视频 1', '照片 2');
  await page.locator('textarea').fill('三个角度');
  const kinds: string[] = [];
  phone.answer('UploadFile', ({ text }) => {
    kinds.push(text('type'));
    // Only the very first upload fails, which is photo 1. The number in each returned path is the
    // number of the upload, so the paths tell later which attempt they came from.
    if (kinds.length === 1) throw new Refusal('文件太大');
    return `Attachment/${kinds.length}`;
  });
  await post(phone);
  await reply(phone, '有图片上传失败，是否继续提交？', '取消');
  expect(phone.requests(service)).toEqual([]);
  await expect(page.locator('#media .failed')).toHaveCount(1);

  // Given without a number of times, this refusal lasts until mend is called.
  const mend = phone.refuse(service, '系统繁忙');
  await post(phone);
  await phone.expectToast('发表失败：系统繁忙');
  await expect(page.locator('textarea')).toHaveValue('三个角度');
  await expect(photos(page)).toHaveCount(3);
  mend();
  await post(phone);
  await phone.expectToast('发表成功');
  // The first round sends photo, video and photo, and the second only the photo that failed. The
  // third post needs no upload at all, because the refused post kept the finished ones.
  expect(kinds).toEqual(['0', '14', '0', '0']);
  // The places follow the screen and not the time of upload: photo 1 went up last, as
  // Attachment/4, yet it comes first with index 0.
  expect(JSON.parse(phone.requests(service).at(-1)!.attachList)).toEqual([
    { url: 'Attachment/4', attach_type: '0', order_index: 0 },
    { url: 'Attachment/2', attach_type: '1', order_index: 1 },
    { url: 'Attachment/3', attach_type: '0', order_index: 2 },
  ]);

  await page.locator('textarea').fill('只有文字');
  await post(phone);
  await expect(page.locator('.row').first()).toContainText('只有文字');
  // The list is empty, so the photos of the earlier post were not carried over.
  expect(phone.requests(service).at(-1)).toMatchObject({ info_id: '5402', attachList: '[]', post_type: '2' });
});
