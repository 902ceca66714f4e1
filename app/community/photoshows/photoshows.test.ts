/*
 * Plays through the photo show pages on a simulated phone and checks both what appears and which
 * requests reach the simulated back office. A typical test adds its own post with `post`, opens a
 * page, acts, and then compares `phone.requests(...)` for a service. Refused, held or lost answers
 * are arranged before the action they are meant to hit. Posts go straight into
 * `phone.backoffice.db`, so they must be added before the page that should list them is opened,
 * unless the test is about a change behind the page's back.
 */
import type { Frame } from '@playwright/test';
import { addPhoto, expect, reply, tapBar, test } from '../../../tools/testing';
import { type TestPhone, tapAgain } from '../../../tools/testing/phone';

const feedService = 'com.kelo.app.service.comment.QueryVQ_PhotoShowKAVService';
const goodsService = 'keloBrelService.service.photoshow.QueryPhotoShowWithProService';
const detailService = 'com.kelo.app.service.photoshow.QueryPhotoShowDetailService';
const logService = 'com.kelo.app.service.photoshow.SavePhotoShowLogService';
const deleteService = 'keloBrelService.service.photoShow.DeletePCPhotoShowStatusService';
const promotionService = 'keloBrelService.salespromotionservice.QueryDepotSalesPromotionsService';
const addComment = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddComment';
const addPraise = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddPraise';

/**
 * Matches by part of the text, so posts within one test need texts that don't contain one another.
 */
const postOf = (page: Frame, text: string) => page.locator('.post', { hasText: text });

/** Adds a post at the top of every list, written by the user with this login. */
function post(phone: TestPhone, code: string, text: string, more = {}) {
  const { db } = phone.backoffice;
  // Reading these tables fills them now, so that the new post has no readers and no comments.
  void [db.postComments, db.photoShowLogs];
  // An unknown login makes `find` return undefined, and the destructuring then throws at once
  // instead of creating a post without an author.
  const { id: userId, name } = db.users.find((user) => user.code === code)!;
  const [styleColor] = db.styleColors;
  // Starts from the first existing post so that fields not named here stay plausible. The far
  // future date sorts it before all others, and `more` comes last so that a test can override any
  // default, such as `official: true`.
  const show = {
    ...db.photoShows[0]!,
    id: db.newId(),
    userId,
    text,
    createdAt: '2099-01-01 10:00:00',
    photos: [styleColor!.picture],
    styleColorIds: [styleColor!.id],
    official: false,
    ...more,
  };
  db.photoShows.push(show);
  return { ...show, name };
}

test('a colleague praises a post and comments on it, and the feed tells', async ({ phone }) => {
  const { id } = post(phone, 'manager', '橱窗新款');
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  const shown = postOf(feed, '橱窗新款');
  await shown.getByLabel('赞', { exact: true }).click();
  await expect(shown.locator('.post-praises')).toHaveText('林静怡');
  // The second tap must change nothing: `toEqual` on the whole list fails if another praise was
  // sent.
  await tapAgain(shown.getByLabel('赞', { exact: true }));
  expect(phone.requests(addPraise)).toEqual([{ user_id: '3001', department_id: '101', photoshow_id: id }]);

  const talk = await phone.opened('html/UI/content_pop', () => shown.getByLabel('评论').click());
  await expect(talk.locator('.comments .nodata')).toHaveText('暂无数据');
  // Without comments the button shows no number at all, not a 0.
  await expect(talk.locator('[data-act="comment"]')).toHaveText('');
  await expect(talk.locator('[data-act="praise"]')).toHaveText('1');
  await talk.getByText('写评论').click();
  const input = talk.locator('.talk-input');
  // Blanks alone don't count as a comment: the send button stays disabled, and Enter closes the
  // input without sending.
  await input.fill('   ');
  await expect(talk.getByText('发送')).toBeDisabled();
  await input.press('Enter');
  await expect(input).toBeHidden();

  // The first attempt is refused, so the input has to stay open with its text exactly as typed,
  // spaces included. The retry goes through and sends the trimmed text.
  phone.refuse(addComment, '', 1);
  await tapAgain(talk.getByText('写评论'));
  await input.fill(' 好看 ');
  await talk.getByText('发送').click();
  await phone.expectToast('发表评论失败');
  await expect(input).toHaveValue(' 好看 ');
  await tapAgain(talk.getByText('发送'));
  await expect(talk.locator('.comments .row')).toContainText('好看');
  await expect(input).toBeHidden();
  await expect(talk.locator('.vektabname')).toHaveText(['评论 1', '赞 1']);
  expect(phone.requests(addComment).at(-1)).toMatchObject({ photoshow_id: id, comment_content: '好看', type: '0' });
  // The feed lies behind the talk window and has to pick up the new comment without being
  // reopened.
  await expect(shown.locator('.post-comment')).toHaveText('林静怡:好看');
});

test('the feed asks for what each user may see, and for the stores that were chosen', async ({ phone }) => {
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  await expect(feed.locator('.post').first()).toBeVisible();
  // Numbers arrive as strings, so the expected values are strings too.
  const common = { pageindex: '1', pagesize: '15', checkName: '', depot_state: '0', filter_type: '2' };
  const all = { ...common, cityCodeArray: '[]', depotIdArray: '[]', user_id: '3001' };
  expect(phone.requests(feedService)).toEqual([{ ...all, type: '0', isBoss: '0', depot_id: '101' }]);
  await feed.getByText('我的', { exact: true }).click();
  await expect(feed.getByLabel('删除').first()).toBeVisible();
  // The exact comparison also proves an absence: on the user's own tab neither `isBoss` nor
  // `depot_id` is sent.
  expect(phone.requests(feedService).at(-1)).toEqual({ ...all, type: '2' });

  const filter = await phone.opened('html/UI/depot_selected', () => feed.getByText('筛选').click());
  await filter.getByText('杭州').click();
  // Remembering the count lets the slice below hold just the requests that confirming the filter
  // caused.
  const before = phone.requests(feedService).length;
  await tapBar(phone, '确定');
  await expect(feed.locator('.feed-filter')).toHaveClass(/active/);
  await expect(feed.locator('.post').first()).toBeVisible();
  // One request is expected, with `type` back at 0 although the user's own posts were open before,
  // and the chosen city in its array.
  expect(phone.requests(feedService).slice(before)).toEqual([
    { ...all, type: '0', isBoss: '0', depot_id: '101', filter_type: '4', cityCodeArray: '["0571"]' },
  ]);

  const office = await phone.open('html/user/photoshows', { title: '美照社区', user: 'office' });
  await expect(office.locator('.post').first()).toBeVisible();
  // Office users belong to no store here, so the request has `isBoss` 1 and leaves `depot_id` out,
  // and their posts offer no share icon.
  const asked = phone.requests(feedService).at(-1)!;
  expect(asked).toMatchObject({ type: '0', isBoss: '1' });
  expect(asked).not.toHaveProperty('depot_id');
  await expect(office.locator('.icon-share')).toHaveCount(0);
});

test('an author deletes her own post, and nobody else can', async ({ phone }) => {
  post(phone, 'manager', '店长的');
  const { id } = post(phone, 'clerk', '我自己的');
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  await expect(postOf(feed, '店长的').getByLabel('删除')).toHaveCount(0);
  // Deleting takes two steps, the tap and the answer to the question, and both are needed again
  // after a refusal.
  const remove = async () => {
    await tapAgain(postOf(feed, '我自己的').getByLabel('删除'));
    await reply(phone, '确定要删除该美照晒晒？');
  };
  phone.refuse(deleteService, '', 1);
  await remove();
  await phone.expectToast('删除美照晒晒失败');
  // A refused deletion must leave the post in the list, otherwise the author would believe it
  // gone.
  await expect(postOf(feed, '我自己的')).toBeVisible();
  await remove();
  await expect(postOf(feed, '我自己的')).toHaveCount(0);
  expect(phone.requests(deleteService).at(-1)).toEqual({ photoshowId: id, source: '1' });
});

test('opening a post counts as reading it, before its page and the feed ask anew', async ({ phone }) => {
  const { id } = post(phone, 'manager', '橱窗新款', { official: true });
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  await postOf(feed, '橱窗新款').locator('.post-text').click();
  // Holding the log's answer makes the order visible: as long as it is pending, the page must not
  // have asked for the details. Asked earlier, they would lack this reader in the count.
  const release = phone.hold(logService);
  phone.refuse(detailService, '', 1);
  const detail = await phone.opened('html/user/photoshow', () => tapAgain(postOf(feed, '橱窗新款').locator('.row')));
  await expect.poll(() => phone.requests(logService)).toHaveLength(1);
  expect(phone.requests(detailService)).toEqual([]);
  release();
  await expect(detail.getByText('获取美照详情失败，点击重试')).toBeVisible();
  // The feed counts the reader although the details failed to load, since the event is sent before
  // they are requested.
  await expect(postOf(feed, '橱窗新款')).toContainText('1 次浏览');
  await detail.getByRole('button', { name: '重试' }).click();
  await expect(detail.locator('.show .tag')).toHaveText(['官方', '关联商品']);
  // Still one entry after the retry, so retrying loads the details without counting a second
  // reading. The earlier tap on the post's text wasn't counted either.
  expect(phone.requests(logService)).toEqual([
    { source: '1', photoshowId: id, type: '2', content_type: '0', operator: '林静怡' },
  ]);

  // The stock of the linked goods is loaded only once.
  const style = detail.locator('.styles .row');
  await style.click();
  await expect(detail.locator('.stock-item').first()).toBeVisible();
  // Counts requests with "stock" anywhere in their name, in upper or lower case, so it doesn't
  // depend on which stock service is asked.
  const tables = () => phone.backoffice.requests.filter(({ name }) => /stock/i.test(name)).length;
  const asked = tables();
  await tapAgain(style);
  await expect(detail.locator('.stock-item').first()).toBeHidden();
  await tapAgain(style);
  await expect(detail.locator('.stock-item').first()).toBeVisible();
  expect(tables()).toBe(asked);
});

test('who opens a post far down finds the list as she left it, with the new count', async ({ phone }) => {
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  const posts = feed.locator('.post');
  // Lists load 15 posts at a time. Reaching index 14, the end of the first page, brings the
  // second, and index 29 is the last post of that one.
  await posts.nth(14).scrollIntoViewIfNeeded();
  const last = posts.nth(29);
  await last.scrollIntoViewIfNeeded();
  const facts = last.locator('.post-facts');
  // The text starts with the number of readers, and `parseInt` stops at the first character that
  // isn't a digit.
  const readers = parseInt((await facts.textContent())!);
  const place = () => last.evaluate((shown) => Math.round(shown.getBoundingClientRect().top));
  // Waits for the third page before measuring, so that a late arrival can't shift the list between
  // the two measurements.
  await expect(posts.nth(30)).toBeAttached();
  const before = await place();
  // New posts move the opened one to the next page of the list.
  for (const text of ['橱窗新款', '换季特惠', '新品到店']) post(phone, 'manager', text);
  // Three newer posts push the opened one from index 29 to 32, from the second page to the third.
  // Asking for its old page again would therefore not return it.
  await phone.opened('html/user/photoshow', () => last.locator('.row').click());
  await expect(facts).toContainText(`${readers + 1} 次浏览`);
  expect(await place()).toBe(before);
});

test('a praise is sent once, though the answer names nobody and the post can’t be had anew', async ({ phone }) => {
  const { id } = post(phone, 'manager', '橱窗新款');
  // This answer carries a count but no names, so the page can't recognise the user's praise from
  // it and has to remember it.
  phone.answer(addPraise, () => ({ PRAISE_QTY: 1 }));
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  const praise = postOf(feed, '橱窗新款').getByLabel('赞', { exact: true });
  await praise.click();
  await expect(praise).toHaveClass(/active/);
  await tapAgain(praise);
  expect(phone.requests(addPraise)).toHaveLength(1);

  const detail = await phone.open('html/user/photoshow', { title: '美照详情', params: { photoshow_id: id } });
  await expect(detail.locator('.talk')).toBeVisible();
  // The details are asked once on opening and again after the praise. Holding the second answer
  // leaves the page without fresh data while the button is tapped again.
  const release = phone.hold(detailService);
  await detail.getByLabel('赞', { exact: true }).click();
  await expect.poll(() => phone.requests(detailService)).toHaveLength(2);
  await tapAgain(detail.getByLabel('赞', { exact: true }));
  release();
  await detail.getByText('写评论').click();
  await detail.locator('.talk-input').fill('好看');
  await detail.getByText('发送').click();
  await expect(detail.locator('.comments .row')).toContainText('好看');
  // One praise came from the feed and one from the detail page. By the time the comment has
  // appeared, a repeated praise would have been counted too.
  expect(phone.requests(addPraise)).toHaveLength(2);
});

test('a post that is still being written is shown without a word to the server', async ({ phone }) => {
  // The post is passed whole, without a `photoshow_id`, which makes the page draw it directly
  // instead of reading it. It needs an id of its own, as the page draws nothing for a draft
  // without one.
  const photoshow = { photoshowId: 7, content: '草稿', photoes: [{ imgUrl: 'file:///photo.jpg' }], productList: [] };
  const page = await phone.open('html/user/photoshow', { title: '美照详情', params: { photoshow } });
  await expect(page.getByText('草稿')).toBeVisible();
  await expect(page.locator('.foot-bar')).toHaveCount(0);
  // Checked after the text is visible, so the empty lists show that drawing was possible without a
  // request.
  for (const service of [logService, detailService]) expect(phone.requests(service)).toEqual([]);
});

test('a clerk posts goods, shares them with promotions, and finds them among her shares', async ({ phone }) => {
  const { db } = phone.backoffice;
  const styleColorId = db.styleColors.at(-1)!.id;
  // `isShare` 1 reveals the hint, and the style colour narrows the list. The same id is later
  // handed on to the posting page.
  const params = { stycolver_id: styleColorId, isShare: 1 };
  const page = await phone.open('html/user/share_shop', { title: '分享商品', params });
  await expect(page.locator('.hint')).toBeVisible();
  expect(phone.requests(goodsService)).toEqual([
    { pageindex: '1', pagesize: '15', type: '1', user_id: '3001', depot_id: '101', stycolver_id: styleColorId },
  ]);

  const header = await phone.page('base');
  // The header is a page of its own, `base`, so its button must be looked up there. The posting
  // page then shows one linked row, the style colour it was given.
  const posting = await phone.opened('html/user/photoshow_add', () => header.locator('.rig-icon').click());
  await expect(posting.locator('.styles .row')).toHaveCount(1);
  await posting.getByLabel('内容').fill('橱窗新款');
  await addPhoto(phone, posting, '照片 1');
  await expect(posting.locator('#photos .photo')).toBeVisible();
  await posting.getByRole('button', { name: '保存' }).click();
  // The list behind must show the saved post by itself, since it isn't reopened.
  const share = postOf(page, '橱窗新款').getByLabel('分享');
  await expect(share).toBeVisible();
  const { id } = db.photoShows.at(-1)!;

  // If the promotions can't be asked, sharing stops with a message. Tapping again starts over and
  // this time reaches the picker.
  phone.refuse(promotionService, '', 1);
  await share.click();
  await phone.expectToast('查询促销活动失败');

  const picker = await phone.opened('html/user/pro_list', () => tapAgain(share));
  for (const mode of ['满额减', '第二件半价']) await picker.getByText(mode).click();
  await picker.getByRole('button', { name: '确定' }).click();
  await reply(phone, '您确定要执行所选的促销活动吗?');
  const choices = await phone.page('html/UI/share_type');
  // Reads the share object from the parameters with which the window was opened, before anything
  // is handed to another app.
  const shared = await choices.evaluate(() => device.page.params.shareObj);
  expect(shared).toMatchObject({ title: '林静怡的分享', description: '橱窗新款', shareType: 'webpage' });
  expect(shared.thumb).toContain('/450x600/');
  // The link must end after the two chosen promotions, joined by an escaped `|`. The leading
  // `[^/]` rejects a doubled slash before `public`, and the name has to be encoded.
  expect(shared.contentUrl).toMatch(
    new RegExp(
      `[^/]/public/Photoshow\\.html\\?photoshow_id=${id}&clerk_id=3001&user_code=clerk&user_name=${encodeURIComponent('林静怡')}&depot_id=101&p0742_id=74201\\|74203$`,
    ),
  );
  await choices.getByText('微信好友').click();
  await phone.top.getByText('已发送').click();
  await phone.expectToast('分享成功');
  // The log may arrive after the toast, hence the poll. Type 3 marks a share, where opening a post
  // sends type 2.
  await expect.poll(() => phone.requests(logService)).toMatchObject([{ photoshowId: id, type: '3' }]);
  await expect(postOf(page, '橱窗新款')).toContainText('1 次分享');

  const history = await phone.open('html/shop/shop_share_history', { title: '分享阅读记录' });
  await expect(history.locator('.list .row', { hasText: '橱窗新款' })).toBeVisible();
});

test('a share from the community asks for no promotions, and leads to no store', async ({ phone }) => {
  post(phone, 'manager', '橱窗新款');
  post(phone, 'manager', '换季特惠');
  const page = await phone.open('html/user/photoshows', { title: '美照社区' });
  const choices = await phone.opened('html/UI/share_type', () => postOf(page, '橱窗新款').getByLabel('分享').click());
  const { contentUrl } = await choices.evaluate(() => device.page.params.shareObj);
  // Compare the share from the goods page, whose link carries both the store and the promotions.
  expect(contentUrl).not.toMatch(/depot_id|p0742_id/);
  expect(phone.requests(promotionService)).toEqual([]);

  // The next share needn't wait until the toast has gone.
  await choices.getByText('微信好友').click();
  await phone.top.getByText('已发送').click();
  await phone.expectToast('分享成功');
  const next = await phone.opened('html/UI/share_type', () => tapAgain(postOf(page, '换季特惠').getByLabel('分享')));
  await expect(next.getByText('微信好友')).toBeVisible();
});

test('a praise, a comment and a deletion whose answers are lost show, and are made once', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = post(phone, 'manager', '橱窗新款');
  post(phone, 'clerk', '我自己的');
  // What the back office really stored for this post, whatever the phone believes.
  const said = () => db.postComments.filter(({ targetId }) => targetId === id).map(({ text }) => text);
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  const shown = postOf(feed, '橱窗新款');
  // The back office carries out the praise, but its answer never arrives. The page has to find out
  // by itself that it worked.
  phone.lose(addPraise, 'answer');
  await shown.getByLabel('赞', { exact: true }).click();
  await expect(shown.getByLabel('赞', { exact: true })).toHaveClass(/active/);
  await expect(shown.locator('.post-praises')).toHaveText('林静怡');

  const talk = await phone.opened('html/UI/content_pop', () => tapAgain(shown.getByLabel('评论')));
  await talk.getByText('写评论').click();
  await talk.locator('.talk-input').fill('好看');
  phone.lose(addComment, 'answer');
  await talk.getByText('发送').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(talk.locator('.comments .row')).toContainText('好看');
  // The text stays in the input because the outcome was uncertain when it was sent. Sending it
  // again therefore asks first, and declining must not store a second comment.
  await expect(talk.locator('.talk-input')).toHaveValue('好看');
  await tapAgain(talk.getByText('发送'));
  await reply(phone, '仍要再提交一次吗', '取消');
  // A praise is stored in the same table as a comment with an empty text, so the first entry is
  // the praise from above.
  expect(said()).toEqual(['', '好看']);
  await phone.back();

  phone.lose(deleteService, 'answer');
  await tapAgain(postOf(feed, '我自己的').getByLabel('删除'));
  await reply(phone, '确定要删除该美照晒晒？');
  await expect(postOf(feed, '我自己的')).toHaveCount(0);
});

test('a post that its author has deleted takes no comment, and leaves the feed', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = post(phone, 'manager', '橱窗新款');
  const feed = await phone.open('html/user/photoshows', { title: '美照社区' });
  const detail = await phone.opened('html/user/photoshow', () => postOf(feed, '橱窗新款').locator('.row').click());
  await detail.getByText('写评论').click();
  await detail.locator('.talk-input').fill('好看');
  // Removes the post behind the phone's back, while its page is open and a comment is already
  // typed.
  db.photoShows = db.photoShows.filter((show) => show.id !== id);
  await detail.getByText('发送').click();
  await phone.expectToast('内容不存在或已删除');
  await phone.back();
  // The failed comment is what tells the feed that the post no longer exists.
  await expect(postOf(feed, '橱窗新款')).toHaveCount(0);
});
