/*
 * Drives the forum pages on a test phone and checks what the user sees, which requests went out
 * and what `db` holds afterwards. Failures and delays are staged with `phone.refuse`,
 * `phone.lose`, `phone.hold` and `phone.answer`, which must be set up before the tap that sends
 * the request. Where a test counts posts, comments or requests, it first narrows the data or fixes
 * the number of taps, so the expected figures depend on those steps.
 */
import { Refusal } from '../../../backoffice';
import { addPhoto, dismiss, expect, reply, tapAgain, tapBar, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

const savePost = 'MiraBrelService.forum.SaveForumPostService';
const saveComment = 'MiraBrelService.common.comment.SaveCommentService';
const queryPosts = 'MiraBrelService.forum.QueryForumPostService';

/**
 * The buttons of the header lie in the page `base`, so a locator of the forum's own page doesn't
 * find them.
 */
const header = async (phone: TestPhone) => phone.page('base');
const publish = (phone: TestPhone) => tapBar(phone, '发布');
const openForum = (phone: TestPhone, user = 'clerk', edition = 'base') =>
  phone.open('html/forum/list', { user, edition, title: '论坛管理' });

test('a post earns gold; a colleague praises and comments, and its author answers from the message', async ({ phone }) => {
  const { db } = phone.backoffice;
  // Without older comments the header starts with no number, and the 2 expected further down is
  // exactly one praise and one comment.
  db.comments = [];
  const forum = await openForum(phone);
  await expect((await header(phone)).locator('[val="message"] .num')).toBeEmpty();
  const editor = await phone.opened('html/forum/add', async () => (await header(phone)).locator('[val="insert"]').click());
  // Nothing is written yet, so the page itself must stop the post: a toast appears and no save
  // request goes out.
  await publish(phone);
  await phone.expectToast('请输入文本或选择图片、视频上传');
  expect(phone.requests(savePost)).toEqual([]);
  // The text has markup, a line break and a percent sign, to show that it is sent unchanged and
  // displayed as plain text instead of as bold type.
  await editor.locator('#content').fill('<b>橱窗</b> 换好了\n100%');
  await addPhoto(phone, editor);
  await expect(editor.locator('.types .vek-op')).toHaveCount(8);
  // The last of the eight types is chosen, which is why the request carries `forum_type` 8.
  await editor.locator('.types .vek-op').last().click();
  await publish(phone);
  await dismiss(await phone.page('html/common/gold_award'));
  expect(phone.requests(savePost)).toEqual([
    expect.objectContaining({ content: '<b>橱窗</b> 换好了\n100%', post_type: '0', forum_type: '8', nature_type: '0' }),
  ]);
  const [{ id }] = db.posts;
  // The closing tag is part of the text searched for, so the post is found only if the markup is
  // shown literally.
  const own = forum.locator('.post', { hasText: '橱窗</b>' });
  await expect(own.locator('.photo')).toHaveCount(1);
  await expect(own.getByLabel('删除')).toBeVisible();

  // Now a colleague looks at the same post. She can praise it, but gets no button to delete it,
  // unlike its author above.
  const other = await openForum(phone, 'manager');
  const seen = other.locator('.post', { hasText: '橱窗</b>' });
  await seen.getByLabel('赞').click();
  await expect(seen.getByLabel('赞')).toHaveClass(/active/);
  await expect(seen.getByLabel('赞')).toHaveText('1');
  await expect(seen.getByLabel('删除')).toHaveCount(0);
  const detail = await phone.opened('html/forum/info', () => seen.locator('.post-text').click());
  // The line break adds no character to the text of the element, so the two lines adjoin here.
  await expect(detail.locator('.rich')).toHaveText('<b>橱窗</b> 换好了100%');
  await expect(detail.locator('.reads')).toHaveText(/^阅读人数 [1-9]/);
  const comment = await phone.opened('html/common/add_comment', () => detail.getByRole('button', { name: '评论' }).click());
  await comment.locator('#content').fill('真好看');
  await tapBar(phone, '发表');
  await expect(detail.locator('.comments .row-text')).toHaveText('真好看');
  // The manager has earned gold too. If this message stayed open, it would be taken for the clerk's message below.
  await dismiss(await phone.page('html/common/gold_award'));
  await expect(seen.getByLabel('评论')).toHaveText('1');
  // The comment must reach the author of the post as a notification that refers to the post, not
  // to the comment.
  expect(db.notifications.at(-1)).toMatchObject({ userId: '3001', kind: '10002', refId: id });

  await openForum(phone);
  // The praise and the comment of the manager make 2 in the header, and the next page splits them
  // into 1 and 1.
  await expect((await header(phone)).locator('[val="message"] .num')).toHaveText('2');
  const messages = await phone.opened('html/forum/unread_nums', async () =>
    (await header(phone)).locator('[val="message"]').click(),
  );
  await expect(messages.locator('.badge')).toHaveText(['1', '1']);
  const comments = await phone.opened('html/forum/unread_comments', () => messages.getByText('评论').click());
  await expect(comments.locator('.about-post')).toContainText('<b>橱窗</b>');
  await comments.getByRole('button', { name: '回复' }).click();
  const line = comments.getByPlaceholder('回复　沈佳慧');
  await line.fill('谢谢');
  // Only the first attempt is refused, and without a reason. The typed answer must stay in the
  // line, so that the second tap can send it again.
  phone.refuse(saveComment, '', 1);
  await comments.getByText('发布').click();
  await phone.expectToast('回复失败');
  await expect(line).toHaveValue('谢谢');
  await tapAgain(comments.getByText('发布'));
  await phone.expectToast('回复成功');
  const said = db.comments.find(({ text }) => text === '真好看')!;
  expect(said).toMatchObject({ targetKind: '3', targetId: id });
  // The message is about the post itself, so the answer begins a conversation: `ref_id` is the id
  // of the comment and `reply_comment_id` is empty.
  expect(phone.requests(saveComment).at(-1)).toMatchObject({ type: '1', ref_id: said.id, reply_comment_id: '' });
  await dismiss(await phone.page('html/common/gold_award'));

  await (await header(phone)).getByText('一键已阅').click();
  // The tap doesn't wait for the request, so the record is polled. The row must remain afterwards,
  // as marking messages as read doesn't remove them from the screen.
  await expect.poll(() => said.read).toBe(true);
  await expect(comments.locator('.row')).toHaveCount(1);
  await phone.back();
  // Only the comments were marked, because the list sends its own `comment_type`. The praise still
  // counts as unread.
  await expect(messages.locator('.badge')).toHaveText(['', '1']);
});

test('an answer within a conversation stays there and names who said what', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [clerk, manager] = db.users;
  // The post belongs to neither of the two. If it were the clerk's, the first comment would be a
  // message for her as well, and the list would have more than one row.
  const post = db.posts.find(({ userId }) => userId !== clerk!.id && userId !== manager!.id)!;
  const common = { kind: '0', files: [], read: false, createdAt: post.createdAt };
  // Comment 1 is on the post, 2 answers 1, and 3 answers 2. Entry 4 is a praise for comment 2. For
  // the clerk, who wrote comment 2, that leaves one comment and one praise as messages.
  db.comments = [
    { ...common, id: '1', targetKind: '3', targetId: post.id, userId: manager!.id, text: '第一句', replyToId: '' },
    { ...common, id: '2', targetKind: '1', targetId: '1', userId: clerk!.id, text: '第二句', replyToId: '1' },
    { ...common, id: '3', targetKind: '1', targetId: '1', userId: manager!.id, text: '第三句', replyToId: '2' },
    { ...common, id: '4', kind: '1', targetKind: '1', targetId: '2', userId: manager!.id, text: '', replyToId: '' },
  ];
  const praises = await phone.open('html/forum/unread_comments', { title: '点赞', params: { comment_type: '1' } });
  // The praise is for a comment and not for the post, so the words must name the comment.
  await expect(praises.locator('.row-text')).toHaveText('赞了我的评论');
  const page = await phone.open('html/forum/unread_comments', { title: '评论', params: { comment_type: '0' } });
  await expect(page.locator('.row')).toHaveCount(1);
  await expect(page.locator('.message-quote')).toHaveText(`我回复${manager!.name}：第二句`);
  await page.getByRole('button', { name: '回复' }).click();
  await typeIn(page.locator('.reply-text'), '第四句');
  await phone.expectToast('回复成功');
  // The message is comment 3, which lies in the conversation of comment 1. The answer therefore
  // keeps `ref_id` 1 and names 3 as the comment it replies to.
  expect(phone.requests(saveComment)).toEqual([expect.objectContaining({ ref_id: '1', reply_comment_id: '3', type: '1' })]);
});

test('media keep the order of the screen after a second try; nothing chosen is type 0', async ({ phone }) => {
  let uploads = 0;
  // The result of an upload is its running number. The photo fails as number 1, the video gets 2,
  // and the photo gets 3 when it is tried again.
  phone.answer('UploadFile', () => (++uploads === 1 ? Promise.reject(new Refusal('文件太大')) : `${uploads}`));
  const editor = await phone.open('html/forum/add', { title: '发帖', params: { rightBtnText: '发布', eventName: 'onAddForum' } });
  await addPhoto(phone, editor);
  await addPhoto(phone, editor, '视频 1', '录视频');
  await publish(phone);
  // Declining keeps the post from being sent without its photo, so the save requests counted below
  // start with the next attempt.
  await reply(phone, '有图片上传失败，是否继续提交？', '取消');
  // This refusal comes after the uploads have succeeded. Publishing once more must send the post
  // without uploading the files again, which the total of 3 uploads proves.
  phone.refuse(savePost, '繁忙', 1);
  await publish(phone);
  await phone.expectToast('发帖失败：繁忙');
  await expect(editor.locator('#media .photo')).toHaveCount(2);
  await publish(phone);
  // The editor was opened without the forum beneath it, so no window is left once it closes itself
  // after the save.
  await expect.poll(() => phone.windows()).toEqual([]);
  expect(uploads).toBe(3);
  // The request at index 0 was the refused one; index 1 is the one that succeeded.
  const sent = phone.requests(savePost)[1]!;
  expect(sent).toMatchObject({ forum_type: '0', content: '', post_type: '0' });
  // The photo finished last but stands first on the screen, so it must have `order_index` 0.
  expect(JSON.parse(sent.attachList)).toEqual([
    { url: '3', media_type: '0', order_index: 0 },
    { url: '2', media_type: '1', order_index: 1 },
  ]);
});

test('a post without an answer stays in the editor, and isn’t sent twice without a question', async ({ phone }) => {
  const { db } = phone.backoffice;
  // With no other posts, the single post at the end proves that the first attempt was stored and
  // not repeated.
  db.posts = [];
  const forum = await openForum(phone);
  const editor = await phone.opened('html/forum/add', async () => (await header(phone)).locator('[val="insert"]').click());
  await addPhoto(phone, editor);
  // The post is saved, but its answer gets lost. The page can't tell this from a failure, so it
  // must keep the editor open and ask before it sends again.
  phone.lose(savePost, 'answer');
  await publish(phone);
  await phone.expectToast('没有收到答复，可能已经成功');
  await publish(phone);
  await reply(phone, '仍要再提交一次吗', '取消');
  await expect(editor.locator('#media .photo')).toHaveCount(1);
  await phone.back();
  await expect(forum.locator('.post')).toHaveCount(1);
  expect(db.posts).toHaveLength(1);
});

test('who leaves a post half written is asked first', async ({ phone }) => {
  const forum = await openForum(phone);
  // The editor is opened twice in this test, first to be left empty and then to be left with text.
  const write = () => phone.opened('html/forum/add', async () => tapAgain((await header(phone)).locator('[val="insert"]')));
  await write();
  await phone.back();
  // An empty editor closes without a question, and only the window of the forum remains.
  await expect.poll(() => phone.windows()).toEqual(['test']);
  const editor = await write();
  await editor.locator('#content').fill('今天换橱窗');
  await phone.back();
  // Cancelling must keep both the editor and its text. The second time the question is accepted,
  // and the editor closes.
  await reply(phone, '返回后填写的内容会丢失', '取消');
  await expect(editor.locator('#content')).toHaveValue('今天换橱窗');
  await phone.back();
  await reply(phone, '返回后填写的内容会丢失');
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await expect(forum.locator('.post').first()).toBeVisible();
});

test('tabs go by nature, a tap on the chosen one asks again, and a deleted post goes', async ({ phone }) => {
  const forum = await openForum(phone);
  const natures = () => phone.requests(queryPosts).map(({ nature_type }) => nature_type);
  await expect(forum.locator('.post').first()).toBeVisible();
  await forum.getByText('我的', { exact: true }).click();
  await expect(forum.locator('.post').first()).toContainText('林静怡');
  await tapAgain(forum.getByText('我的', { exact: true }));
  // The empty nature is the first load, the first 0 is the change of tab, and the second 0 is the
  // repeated tap on the chosen tab.
  await expect.poll(natures).toEqual(['', '0', '0']);
  await expect(forum.locator('.post').first()).toBeVisible();

  const { db } = phone.backoffice;
  const own = db.posts.filter(({ userId }) => userId === db.users[0]!.id);
  // Keeps the posts of others and just the first of the user's own, so that deleting one post
  // empties her tab.
  db.posts = db.posts.filter((post) => !own.slice(1).includes(post));
  await tapAgain(forum.getByText('我的', { exact: true }));
  await expect(forum.locator('.post')).toHaveCount(1);
  const remove = async () => {
    await tapAgain(forum.getByLabel('删除'));
    await reply(phone, '确定要删除吗？');
  };
  // The first deletion is refused, and the card must stay. The second succeeds and leaves the
  // notice for an empty list.
  phone.refuse('MiraBrelService.forum.DeleteForumPostService', '繁忙', 1);
  await remove();
  await phone.expectToast('删除失败：繁忙');
  await expect(forum.locator('.post')).toHaveCount(1);
  await remove();
  await expect(forum.locator('.nodata')).toHaveText('暂无数据');
});

test('a card shows what its kind asks for, and the detail has the pictures of the older form too', async ({ phone }) => {
  // A lone percent sign is no valid URL escape and would make `decodeURIComponent` throw, so it
  // shows that such text survives. `IMGS` is the older form of the pictures.
  const post = { post_date: '2024-01-01 10:00:00', content: '%', IMGS: 'a.jpg,b.jpg' };
  const cases = [
    { ...post, post_id: '1', POST_TYPE: '0' },
    { ...post, post_id: '2', POST_TYPE: '0', ATTACHLIST: [] },
    { ...post, post_id: '3', POST_TYPE: '1', COVER_IMG: 'c.jpg' },
    { ...post, post_id: '4', POST_TYPE: '2', title: '题', content: '长\n'.repeat(9) },
    { ...post, post_id: '5', POST_TYPE: '2', content: '长\n'.repeat(9), IS_SET_TOP: 1 },
  ];
  phone.answer(queryPosts, () => ({ data: cases, total: 5 }));
  const forum = await openForum(phone);
  const cards = forum.locator('.post');
  await expect(cards).toHaveCount(5);
  const counts = (selector: string) => Promise.all(cases.map((_, at) => cards.nth(at).locator(selector).count()));
  // The first card falls back on `IMGS`, as it has no `ATTACHLIST`. The second has an empty one,
  // which counts as no pictures in the list. The article shows its cover instead.
  expect(await counts('.photo')).toEqual([2, 0, 0, 0, 0]);
  expect(await counts('[loadsrc="c.jpg"]')).toEqual([0, 0, 1, 0, 0]);
  await expect(cards.nth(3).locator('.post-text')).toHaveText('题');
  // Two posts have long text, but the one with a title shows the title instead. Only the last card
  // has something to unfold.
  await expect(forum.getByText('全文').filter({ visible: true })).toHaveCount(1);
  await expect(cards.last().getByText('置顶')).toBeVisible();

  // The same record that shows no pictures as a card must show both of its `IMGS` in the detail.
  phone.answer('MiraBrelService.forum.QueryForumPostDetailService', () => cases[1]);
  const detail = await phone.open('html/forum/info', { title: '帖子详情', params: { post_id: '2' } });
  await expect(detail.locator('article .photo')).toHaveCount(2);
  await expect(detail.locator('.rich')).toHaveText('%');
});

test('in jov tabs go by type, the row below by nature, and the button to write can be moved away', async ({ phone }) => {
  // The types fail once, so the page starts with a single tab. The pull then finds only that tab
  // and asks for the types again.
  phone.refuse('MiraBrelService.forum.QueryFilterVqForumTypeService', '', 1);
  const forum = await openForum(phone, 'clerk', 'jov');
  await expect(forum.locator('.post').first()).toBeVisible();
  await phone.pull();
  await forum.getByText('销售技巧').click();
  await forum.locator('.natures').getByText('最热').click();
  const asked = () => phone.requests(queryPosts).map(({ forum_type, nature_type }) => [forum_type, nature_type]);
  // The pairs come from the first load, the pull, the tap on a type and the tap on a nature. The
  // last keeps type 2, as both choices apply together.
  await expect.poll(asked).toEqual([
    ['', ''],
    ['', ''],
    ['2', ''],
    ['2', '2'],
  ]);
  const button = forum.getByLabel('发帖');
  const before = (await button.boundingBox())!;
  await button.hover();
  await phone.top.mouse.down();
  // The button is dragged 100 pixels up. It must end more than 60 higher, and letting go must not
  // count as a tap that opens the editor.
  await phone.top.mouse.move(before.x - 60, before.y - 100, { steps: 4 });
  await phone.top.mouse.up();
  expect((await button.boundingBox())!.y).toBeLessThan(before.y - 60);
  expect(await phone.windows()).not.toContain('forum_add');
  await phone.opened('html/forum/add', () => tapAgain(button));
});

test('a second tap on a tab whose posts are on their way doesn’t begin the wait anew', async ({ phone }) => {
  const release = phone.hold(queryPosts);
  const forum = await openForum(phone);
  const kinds = () => phone.requests(queryPosts).map(({ nature_type }) => nature_type);
  await expect.poll(kinds).toHaveLength(1);
  await forum.getByText('全部', { exact: true }).click();
  await forum.getByText('最热', { exact: true }).click();
  await tapAgain(forum.getByText('最热', { exact: true }));
  release();
  await expect(forum.locator('.post').first()).toBeVisible();
  // One request is the first load and one is the change to another tab. The taps on the tab that
  // was already loading add none.
  expect(kinds()).toHaveLength(2);
});
