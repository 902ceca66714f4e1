/*
 * Tests comments, replies and praises through the pages a user sees, against a simulated back
 * office whose records the tests read and change directly. They cover the way from a contest to a
 * comment's own page and a profile, the order of uploaded media, the limit of nine photos, and
 * what remains on the screen after a refused request or a lost answer. Several count the requests
 * to `save`, to prove that nothing was sent needlessly or twice.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { addPhoto, dismiss, expect, reply, tapAgain, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const save = 'MiraBrelService.common.comment.SaveCommentService';

const publish = (phone: TestPhone) => tapBar(phone, '发表');

/** Opens the first contest, which has no comments but those of the test. */
async function openContest(phone: TestPhone, user = 'clerk'): Promise<Frame> {
  const [{ id }] = phone.backoffice.db.contests;
  return phone.open('html/activity/pk_info', { user, title: 'PK活动详情', params: { comp_act_id: id } });
}

test('a comment with a photo earns gold; a colleague praises it, answers, and looks who wrote it', async ({ phone }) => {
  // Emptied before the page opens, so that the rows and counts below come from this test alone.
  phone.backoffice.db.comments = [];
  const contest = await openContest(phone);
  await expect(contest.locator('.talk')).toContainText('暂无数据');
  const editor = await phone.opened('html/common/add_comment', () => contest.getByRole('button', { name: '评论' }).click());
  await publish(phone);
  await phone.expectToast('请输入文本或选择图片、视频上传');
  // Publishing with neither text nor media must stop at the toast, before any request.
  expect(phone.requests(save)).toEqual([]);

  // The text contains tags on purpose: the row must show them as typed characters, not as bold
  // text.
  await editor.getByPlaceholder('说点什么吧...').fill('<b>冲！</b>');
  await addPhoto(phone, editor, '照片 1');
  await tapBar(phone, '发表');
  const award = await phone.page('html/common/gold_award');
  await expect(award.locator('.award-text')).toHaveText('恭喜获得3金币');
  await dismiss(award);
  expect(phone.requests(save)[0]).toMatchObject({ type: '4', comment_type: '0', content: '<b>冲！</b>' });
  const row = contest.locator('.comments .row');
  await expect(row.locator('.row-text')).toHaveText('<b>冲！</b>');
  await expect(row.locator('.photo')).toHaveCount(1);
  await expect(contest.locator('.vektabname').getByText('评论 1')).toBeVisible();

  // The same contest again, now as a second user, who sees the first user's comment.
  const other = await openContest(phone, 'manager');
  const seen = other.locator('.comments .row');
  await seen.getByLabel('赞').click();
  await expect(seen.getByLabel('赞')).toHaveClass(/active/);
  const detail = await phone.opened('html/common/sub_comment_info', () => seen.locator('.row-text').click());
  // The comment shows as praised on its own page too.
  await expect(detail.locator('.head').getByLabel('赞')).toHaveClass(/active/);
  await detail.getByPlaceholder('回复　林静怡').fill('一起加油');
  await detail.getByText('发布').click();
  // The reply earns an award too, and its window has to go before the page below can be used.
  await dismiss(await phone.page('html/common/gold_award'));
  const reply = detail.locator('.replies .row');
  await expect(reply.locator('.row-text')).toHaveText('一起加油');
  await reply.getByText('一起加油').click();
  await typeIn(detail.getByPlaceholder('回复　沈佳慧'), '再加一句');
  // The newer answer is expected in the first row, introduced by the name of the person it
  // answers.
  await expect(reply.locator('.row-text').first()).toHaveText('回复沈佳慧：再加一句');
  const card = await phone.opened('html/common/user_info', () => detail.locator('.head').getByLabel('个人信息').click());
  await expect(card.getByText('杭州湖滨路店')).toBeVisible();
  // Two steps back: from the profile to the comment's page, then to the contest.
  await phone.back();
  await phone.back();
  // The reply and the answer to it make 2; the contest's row has to learn this without being
  // reloaded by hand.
  await expect(seen.getByLabel('回复')).toHaveText('2');
  await expect(seen.getByLabel('赞')).toHaveText('1');
  await expect(seen.getByLabel('赞')).toHaveClass(/active/);
});

test('media are numbered as they stand on the screen, also after a second try', async ({ phone }) => {
  let uploads = 0;
  // The first upload is refused and the second gives 2.jpg. When the failed photo is tried again,
  // the counter stands at 3, so it becomes 3.jpg.
  phone.answer('UploadFile', () => (++uploads === 1 ? Promise.reject(new Refusal('文件太大')) : `${uploads}.jpg`));
  const params = { rightBtnText: '发表', common_ops: { type: '0', ref_id: '8101' } };
  const editor = await phone.open('html/common/add_comment', { title: '评论', params });
  for (const name of ['照片 1', '照片 2']) await addPhoto(phone, editor, name);
  await publish(phone);
  await reply(phone, '有图片/视频上传失败，是否继续提交？', '取消');
  await expect(editor.locator('.photo.failed')).toHaveCount(1);
  // Refuses one save only, so the next tap goes through with the media already uploaded.
  phone.refuse(save, '繁忙', 1);
  await tapBar(phone, '发表');
  await phone.expectToast('发表评论失败：繁忙');
  await tapBar(phone, '发表');
  await expect.poll(() => phone.requests(save).length).toBe(2);
  // The second request holds 3.jpg before 2.jpg: the order follows the photos on the screen, not
  // the time of their upload.
  expect(JSON.parse(phone.requests(save)[1]!.attach)).toEqual([
    { url: '3.jpg', media_type: '0', order_index: 0 },
    { url: '2.jpg', media_type: '0', order_index: 1 },
  ]);
  // Two uploads at first and one repeat make 3; the refused save caused no further upload.
  expect(uploads).toBe(3);
});

test('at nine photos the tile for adding goes, and comes back when one is deleted', async ({ phone }) => {
  const params = { rightBtnText: '发表', common_ops: { type: '0', ref_id: '8101' } };
  const editor = await phone.open('html/common/add_comment', { title: '评论', params });
  const adder = editor.getByLabel('添加');
  // The tile is checked before each photo is added, so it must still be there with eight.
  for (let count = 1; count <= 9; count++) {
    await expect(adder).toBeVisible();
    await addPhoto(phone, editor);
    await expect(editor.locator('.photo')).toHaveCount(count);
  }
  await expect(adder).toBeHidden();
  await editor.getByLabel('删除').last().click();
  await expect(adder).toBeVisible();
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual([]);
});

test('a comment and a praise whose answers are lost show, and the comment isn’t sent twice without a question', async ({
  phone,
}) => {
  phone.backoffice.db.comments = [];
  const contest = await openContest(phone);
  // The request takes effect and only its answer is lost, which is why the comment appears in the
  // list later.
  phone.lose(save, () => 'answer');
  const editor = await phone.opened('html/common/add_comment', () => contest.getByRole('button', { name: '评论' }).click());
  await editor.getByPlaceholder('说点什么吧...').fill('加油');
  await publish(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await publish(phone);
  // Declining the question must send nothing.
  await reply(phone, '仍要再提交一次吗', '取消');
  await phone.back();
  await expect(contest.locator('.comments .row')).toHaveCount(1);
  const praise = contest.getByRole('button', { name: '点赞' });
  await praise.click();
  await expect(praise).toHaveClass(/active/);
  // One request for the comment and one for the praise; the declined repeat added none.
  expect(phone.requests(save)).toHaveLength(2);
});

test('a praise that was given before shows once the server has refused the second', async ({ phone }) => {
  const contest = await openContest(phone);
  const button = contest.getByRole('button', { name: '点赞' });
  await expect(button).not.toHaveClass(/active/);
  const [{ id: targetId }] = phone.backoffice.db.contests;
  const { comments } = phone.backoffice.db;
  // Added only after the page has shown its button as not praised, so the page doesn't know of it
  // yet. The copied record supplies the remaining fields.
  comments.push({ ...comments[0]!, id: '999', targetKind: '4', targetId, kind: '1', userId: '3001' });
  await button.click();
  await expect(button).toHaveClass(/active/);
});

test('a refused reply keeps its text and whom it answers; the mask lets both go', async ({ phone }) => {
  const { comments, users } = phone.backoffice.db;
  // Looks for a reply to a comment, not a praise: `targetKind` is "1" and `kind` is "0".
  const reply = comments.find(({ targetKind, kind }) => targetKind === '1' && kind === '0')!;
  const author = users.find(({ id }) => id === reply.userId)!.name;
  // The id must equal `ref_id`, or the page closes itself; the name fills the bar's placeholder.
  const info = { comment_id: reply.targetId, comment_user_name: '作者' };
  const page = await phone.open('html/common/sub_comment_info', { title: '评论详情', params: { info, ref_id: reply.targetId } });
  const row = page.locator('.replies .row', { hasText: author }).last();
  await row.locator('.row-text').click();
  const input = page.locator('.reply-text');
  await expect(input).toHaveAttribute('placeholder', `回复　${author}`);
  await input.fill('收到');
  // Refused once and without a message, so the toast has just the page's own words.
  phone.refuse(save, '', 1);
  await page.getByText('发布').click();
  await phone.expectToast('回复失败');
  await expect(input).toHaveValue('收到');
  await tapAgain(page.getByText('发布'));
  await expect(input).toHaveValue('');
  // Both tries carry the id of the answered reply, so the refusal didn't reset the addressee.
  expect(phone.requests(save).map(({ reply_comment_id }) => Boolean(reply_comment_id))).toEqual([true, true]);

  await dismiss(await phone.page('html/common/gold_award'));
  await row.locator('.row-text').click();
  await input.fill('明白');
  // The input moves to the top of the page, where the keyboard doesn't cover it.
  expect((await input.boundingBox())!.y).toBeLessThan((await row.boundingBox())!.y);
  // A tap on the mask drops the text and turns the bar back to the comment's author.
  await page.locator('.reply-mask').click({ position: { x: 100, y: 300 } });
  await expect(input).toHaveAttribute('placeholder', '回复　作者');
  await expect(input).toHaveValue('');
  await input.fill('谢谢');
  await tapAgain(page.getByText('发布'));
  // An empty id means that the reply goes to the comment itself.
  await expect.poll(() => phone.requests(save).at(-1)?.reply_comment_id).toBe('');
});

test('a comment that the page was not opened for closes it', async ({ phone }) => {
  // The ids differ, "1" against "2", so the page shows its toast and then closes its own window.
  await phone.launch('html/common/sub_comment_info', { title: '评论详情', params: { info: { comment_id: '1' }, ref_id: '2' } });
  await phone.expectToast('评论信息不能为空');
  await expect.poll(() => phone.windows()).toEqual([]);
});
