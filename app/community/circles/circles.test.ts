/*
 * Drives both circles through a test phone: writing posts, uploading photos, rating, viewing, and
 * choosing a week or a collocation. A test opens a page as a `Frame`, taps through to further
 * windows, and then checks what the user sees as well as the requests that were sent. Answers come
 * from the `backoffice` of the phone unless a test refuses, holds, loses or replaces them. Feeds
 * stay open below the windows they lead to, so later steps can check that they were loaded anew.
 */
import type { Frame } from '@playwright/test';
import { mondayOf, weekNumber } from '../../../backoffice/community/circles/weeks';
import { day } from '../../../backoffice/server/days';
import { addPhoto, expect, pickPhoto, reply, tapAgain, test, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/**
 * The names mix `Display` and `DisPlay`, and a name must be given with exactly the capitals that
 * the page uses, or the request isn't found.
 */
const service = (name: string) => `keloBrelService.service.comment.${name}`;
const pageOf = (name: string) => `html/community/${name}`;
/**
 * The icon passed here is the one that the tests later tap to write a post.
 */
const openFeed = (phone: TestPhone, name: string, user = 'clerk') =>
  phone.open(pageOf(name), { user, title: '圈子', params: { rightBtnIcon: 'icon-f311' } });

/**
 * The header is part of the `base` page, so its icons can't be found in the frame of the page
 * below it.
 */
const tapHeader = async (phone: TestPhone, icon: string) => tapAgain((await phone.page('base')).locator(icon));
/**
 * Reads the captions at once, without waiting for them, so callers wrap it in `expect.poll` where
 * photos may still arrive.
 */
const captions = (page: Frame, place: string) => page.locator(`${place} .photo-name`).allTextContents();

/** Scrolls a pane to one of its photos, as a swipe does. */
async function swipeTo(page: Frame, pane: string, index: number): Promise<void> {
  await page.locator(`${pane} .slide`).nth(index).scrollIntoViewIfNeeded();
  // The position is only rewritten by the scroll event, so waiting for it proves that the pane
  // knows its new photo. The `^` keeps index 1 from matching "12/" where "2/" is meant.
  await expect(page.locator(`${pane} .position`)).toHaveText(new RegExp(`^${index + 1}/`));
}

/** Opens the posting page, and from there the upload window. */
async function openUpload(phone: TestPhone): Promise<{ posting: Frame; upload: Frame }> {
  const posting = await phone.open(pageOf('display_circle_add'), { title: '晒晒我的陈列图' });
  const upload = await phone.opened(pageOf('display_circle_add_upload'), () => posting.locator('.photo-add').click());
  // Both frames are returned because the posting page stays open and receives the photos once the
  // upload window closes.
  return { posting, upload };
}

test('a store shows two places of its display, and a colleague rates them', async ({ phone }) => {
  // The posting page offers the scheme of the current week, so the expected names and ids come
  // from the record with this week's Monday.
  const scheme = phone.backoffice.db.displaySchemes.find(({ monday }) => monday === mondayOf(day()))!;
  const feed = await openFeed(phone, 'display_circle');
  const posting = await phone.opened(pageOf('display_circle_add'), () => tapHeader(phone, '.icon-f311'));
  await expect(posting.locator('.scheme')).toContainText(scheme.name);
  // Nothing is filled in yet, and the missing text is reported before the missing photos. The next
  // attempt has a text, and only then does the demand for a photo appear.
  await posting.getByText('提交', { exact: true }).click();
  await phone.expectToast('请填写内容');
  // The spaces around the text are there to be trimmed; the request further down must hold the
  // text without them.
  await posting.locator('#dcontent').fill(' 橱窗换好了 ');
  await tapAgain(posting.getByText('提交', { exact: true }));
  await phone.expectToast('请至少选择一项上传效果图片');

  const upload = await phone.opened(pageOf('display_circle_add_upload'), () => posting.locator('.photo-add').click());
  // The two texts belong to the two panes, samples first. An empty pane shows "0/0", as its count
  // of 0 is used in place of an index plus one.
  await expect(upload.locator('.position')).toHaveText(['1/4', '0/0']);
  await swipeTo(upload, '#samples', 1);
  for (const count of [1, 2]) {
    await tapHeader(phone, '.icon-f015');
    await pickPhoto(phone);
    // Waits for each photo before the next is picked, so that the two uploads don't overlap.
    await expect(upload.locator('#effects .slide')).toHaveCount(count);
  }
  // The first place gets its photo last. The captions on the posting page must still start with
  // the first place, which shows that they follow the scheme and not the order of upload.
  await swipeTo(upload, '#samples', 0);
  await tapHeader(phone, '.icon-f015');
  await pickPhoto(phone);
  await expect(upload.locator('#effects .position')).toHaveText('3/3');
  await phone.back();
  const [first, second] = scheme.items;
  // A lone photo carries the plain name of its place, and two photos of one place are numbered
  // from 1.
  await expect.poll(() => captions(posting, '#effects')).toEqual([first!.name, `${second!.name}1`, `${second!.name}2`]);
  // The listener has to be in place before the post is submitted, or the event could pass unheard.
  // The promise is awaited only afterwards, as it can't settle before the tap.
  const told = feed.evaluate(() => new Promise((done) => device.events.on('onDisplayCircleAdd', done)));
  await tapAgain(posting.getByText('提交', { exact: true }));
  await phone.expectToast('提交成功');
  expect(await told).toMatchObject({ data: { success: true } });
  const [sent] = phone.requests(service('DisplayInsertService'));
  expect(sent).toMatchObject({ content: '橱窗换好了', scheme_id: scheme.id });
  // `data` is a JSON string with one entry per place. The first pattern allows no comma, so
  // exactly one path; the second demands two paths with a comma between them.
  expect(JSON.parse(sent!.data)).toEqual([
    { display_items_id: first!.id, img: expect.stringMatching(/^[^,]+$/) },
    { display_items_id: second!.id, img: expect.stringMatching(/^[^,]+,[^,]+$/) },
  ]);
  await expect(feed.locator('.post').first()).toContainText('橱窗换好了');

  const others = await openFeed(phone, 'display_circle', 'supervisor');
  const post = others.locator('.post', { hasText: '橱窗换好了' });
  const dialog = await phone.opened(pageOf('display_circle_comment'), () => post.getByText('评论').click());
  await dialog.getByLabel('4星').click();
  await dialog.locator('#dcontent').fill('很整齐');
  // Only the first rating is refused. The dialog must stay open with its text, so that the second
  // tap can send the same rating.
  phone.refuse(service('DisPlayCommentInsertService'), '', 1);
  await dialog.getByText('提交').click();
  await phone.expectToast('评论失败');
  await expect(dialog.locator('#dcontent')).toHaveValue('很整齐');
  await tapAgain(dialog.getByText('提交'));
  await phone.expectToast('评论成功');
  // The feed shows the stars without being reopened, because `toComment` refreshes it once the
  // dialog answers true. The only rating is 4, so the average is 4 too.
  await expect(post.getByLabel('4星')).toBeVisible();
  await expect(post).toContainText('很整齐');
  const detail = await phone.opened(pageOf('display_circle_comments'), () => post.getByText('详情').click());
  await expect(detail.locator('.comments .row')).toContainText('很整齐');
  // One row of stars is the average on the post, the other is the score of the single comment.
  await expect(detail.getByLabel('4星')).toHaveCount(2);

  // The second photo of the second place opens beside the second sample of that place.
  const viewer = await phone.opened(pageOf('display_circle_view_photoes'), () => detail.locator('.photo').nth(2).click());
  // The tapped photo is the second of its place, so its `INDEX` is 1. One sample of the first
  // place comes before those of the second, which makes the matching sample number 3 of 4.
  await expect(viewer.locator('.position')).toHaveText(['3/4', '3/3']);
  await expect(viewer.locator('.photo-del').first()).toBeHidden();
});

test('an outfit is shown after a collocation or without one, and rated', async ({ phone }) => {
  const { db } = phone.backoffice;
  const feed = await openFeed(phone, 'style_collocation');
  const outfit = db.collocations[2]!;
  // The first round follows a collocation and the second doesn't. Both posts then stand in the
  // same feed, where their photos open in different windows.
  for (const follows of [true, false]) {
    const posting = await phone.opened(pageOf('style_collocation_add'), () => tapHeader(phone, '.icon-f311'));
    await expect(posting.locator('.plan')).toContainText(db.collocationPlans[0]!.name);
    if (follows) {
      const chooser = await phone.opened(pageOf('collocation_check'), () => posting.getByText('选择搭配').click());
      await chooser.locator('.outfit', { hasText: outfit.name }).click();
      await expect(posting.locator('.plan')).toContainText(outfit.text);
      await expect.poll(() => captions(posting, '#samples')).toEqual(['外套', '上装', '下装', '配饰']);
    }
    await posting.locator('#dcontent').fill(follows ? '照着搭' : '自己搭');
    await posting.getByText('提交', { exact: true }).click();
    await phone.expectToast('请至少上传一张效果图片');
    for (const count of [1, 2]) {
      await posting.locator('.photo-add').click();
      await pickPhoto(phone);
      // A photo that is still uploading has the class `loading`, so this counts finished ones
      // only.
      await expect(posting.locator('#photos .photo:not(.loading)')).toHaveCount(count);
    }
    await tapAgain(posting.getByText('提交', { exact: true }));
    await phone.expectToast('提交成功');
    // The second round adds its request to that of the first, hence the last one is taken. The
    // pattern asks for a comma after each path, also the last; `pathsOf` drops the empty piece
    // that this leaves.
    expect(phone.requests(service('CollocationringInsertService')).at(-1)).toMatchObject({
      collocation_id: follows ? outfit.id : '123456789',
      img: expect.stringMatching(/^[^,]+,[^,]+,$/),
    });
    await expect(feed.locator('.post').first()).toContainText(follows ? '照着搭' : '自己搭');
  }
  const own = feed.locator('.post', { hasText: '自己搭' });
  await expect(own.locator('.photo-name')).toHaveText(['效果图1', '效果图2']);
  // Without a collocation there are no samples to compare with, so `openPhoto` calls `browse` with
  // the index in the grid: the second photo gives 1.
  const browser = await phone.opened('html/UI/photo_browser', () => own.locator('.photo').nth(1).click());
  expect(await browser.evaluate(() => device.page.params.browser_op)).toMatchObject({ activeIndex: 1 });
  await phone.back();

  const followed = feed.locator('.post', { hasText: '照着搭' });
  await expect(followed.locator('.photo-name')).toHaveText([outfit.name, '效果图1', '效果图2']);
  const viewer = await phone.opened(pageOf('collocation_circle_view_photoes'), () => followed.locator('.photo').nth(2).click());
  // The tapped photo is the second upload. If no sample has its item, `findIndex` gives -1 and
  // `show` turns that into the first sample, so "1/5" stands beside "2/2".
  await expect(viewer.locator('.position')).toHaveText(['1/5', '2/2']);
  await phone.back();

  const dialog = await phone.opened(pageOf('style_collocation_comment'), () => followed.getByText('评论').click());
  await dialog.locator('#dcontent').fill('好看');
  await dialog.getByText('提交').click();
  await phone.expectToast('评论成功');
  const { id } = db.collocationPosts.find(({ text }) => text === '照着搭')!;
  // The array must match in length too, so exactly one rating was sent. No star was tapped, which
  // leaves `score` empty, while `praise` is sent without a tap.
  expect(phone.requests(service('CollocationringCommentInsertService'))).toMatchObject([
    { collocation_id: id, content: '好看', score: '', praise: '1' },
  ]);
  const detail = await phone.opened(pageOf('style_collocation_comments'), () => followed.getByText('详情').click());
  await expect(detail.locator('.comments .row')).toContainText('好看');
});

test('the back key closes the comment dialog and leaves the feed', async ({ phone }) => {
  for (const [name, dialog] of [
    ['display_circle', 'display_circle_comment'],
    ['style_collocation', 'style_collocation_comment'],
  ] as const) {
    const feed = await openFeed(phone, name);
    const opened = await phone.opened(pageOf(dialog), () => feed.locator('[tap="toComment"]').first().click());
    await phone.back();
    // The window closes some time after the key, so the detached state is polled.
    await expect.poll(() => opened.isDetached()).toBe(true);
    await expect(feed.locator('.post').first()).toBeVisible();
  }
  // The display feed was loaded once, when it opened. Leaving the dialog doesn't answer true, so
  // no refresh may follow.
  expect(phone.requests(service('DisplayQueryService'))).toHaveLength(1);
});

test('photos stand by item, with the names and stars that the records give', async ({ phone }) => {
  // Carries the item's id under the field names of both circles, so that one helper serves both
  // feeds.
  const photo = (item: string, img: string, name = item) => ({ display_items_id: item, collocation_items_id: item, img, name });
  const post = {
    id: '1',
    cardate: '2026-01-05 10:30',
    score: 3.94,
    clist: [photo('橱窗', 'a'), photo('入口', 'b,,c'), photo('橱窗', 'd')],
  };
  // The second post has a score above five stars and a record without a path; the third has a
  // negative score and no photos.
  const posts = [post, { ...post, id: '2', score: 7, clist: [photo('中岛', '')] }, { ...post, id: '3', score: -1, clist: [] }];
  phone.answer(service('DisplayQueryService'), () => ({ data: posts, total: 3 }));
  const feed = await openFeed(phone, 'display_circle');
  const [first, second, third] = [0, 1, 2].map((nth) => feed.locator('.post').nth(nth));
  // The two photos of 橱窗 are brought together although another place stands between them. "b,,c"
  // yields two photos, as the empty piece is dropped.
  await expect(first!.locator('.photo-name')).toHaveText(['橱窗1', '橱窗2', '入口1', '入口2']);
  // Four photos make two columns, as two do; three would make three columns.
  await expect(first!.locator('.photoes')).toHaveClass(/col2/);
  // 3.94 is shown with one decimal as 3.9, while the stars are cut to 3 and not rounded up to 4.
  await expect(first!.locator('.row-side')).toHaveText('3.9');
  await expect(first!.getByLabel('3星')).toBeVisible();
  await expect(first!).toContainText('2026-01-05 10:30:00');
  // This circle keeps a record with an empty path, so its name still shows; the collocation circle
  // filters such records out.
  await expect(second!.locator('.photo-name')).toHaveText(['中岛']);
  await expect(second!.locator('.row-side')).toHaveText('7');
  // The number 7 is shown as it is, but the row of stars ends at five.
  await expect(second!.getByLabel('5星')).toBeVisible();
  // A score that isn't above 0 gives neither stars nor a number.
  await expect(third!.locator('.row-side')).toHaveText('');

  // In the collocation circle, an item's first photo moves next to its second one; no other photo moves.
  const outfit = { ...post, collocation_id: '1', clist: [photo('上装', 'a'), photo('下装', 'b'), photo('上装', 'c')] };
  // The added record has no name and ends in a comma, which must give two photos called 效果图 and no
  // third, empty one.
  phone.answer(service('CollocationringQueryService'), () => ({ data: [{ ...outfit, addlist: [{ img: 'x,y,' }] }], total: 1 }));
  const outfits = await openFeed(phone, 'style_collocation');
  // When the second 上装 arrives, the first is taken from before 下装 and put at the end, so 下装 now
  // leads.
  await expect(outfits.locator('.photo-name')).toHaveText(['下装', '上装1', '上装2', '效果图1', '效果图2']);
});

test('another week keeps the photos that its scheme asks for, a failure the former scheme, and no scheme nothing to send', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  // The offsets in days give the schemes of last week and of this week.
  const [former, current] = [-7, 0].map((days) => db.displaySchemes.find(({ monday }) => monday === mondayOf(day(days)))!);
  // Last week's scheme now asks only for the second place of this week. That shared item is what
  // lets one of the two photos survive the change of week.
  former!.items = [current!.items[1]!];
  const { posting, upload } = await openUpload(phone);
  for (const place of [0, 1]) {
    await swipeTo(upload, '#samples', place);
    await tapHeader(phone, '.icon-f015');
    await pickPhoto(phone);
    await expect(upload.locator('#effects .slide')).toHaveCount(place + 1);
  }
  await phone.back();
  await expect(posting.locator('#effects .photo')).toHaveCount(2);

  const goTo = async (monday: string) => {
    const chooser = await phone.opened(pageOf('display_circle_add_choose_week'), () => tapAgain(posting.getByText('选择周次')));
    const year = Number(monday.slice(0, 4));
    // The year is checked before the step back, so that the tap can't come before the calendar is
    // drawn.
    await expect(chooser.locator('.calendar-head b')).toHaveText(String(new Date().getFullYear()));
    // A Monday used here lies at most one year back, so one step is enough. In the first days of
    // January, even the current week's Monday can belong to the old year.
    if (year < new Date().getFullYear()) await chooser.getByLabel('上一年').click();
    await expect(chooser.locator('.calendar-head b')).toHaveText(String(year));
    await chooser.locator(`.week[val="${monday}"]`).click();
  };
  // The first request for another scheme fails, and both the scheme and its two photos must
  // remain. The same choice then succeeds, as only one request is refused.
  phone.refuse(service('DisPlayaddByQueryService'), '', 1);
  await goTo(former!.monday);
  await phone.expectToast('获取陈列方案失败');
  await expect(posting.locator('.scheme')).toContainText(current!.name);
  await expect(posting.locator('#effects .photo')).toHaveCount(2);
  await goTo(former!.monday);
  await expect(posting.locator('.scheme')).toContainText(former!.name);
  await expect.poll(() => captions(posting, '#effects')).toEqual([current!.items[1]!.name]);
  await goTo(current!.monday);
  // Both photos are back, so the one that last week's scheme didn't ask for was only set aside and
  // not lost.
  await expect.poll(() => captions(posting, '#effects')).toEqual(current!.items.slice(0, 2).map(({ name }) => name));
  // An empty answer means that the week has no scheme, which is no failure: the page says so and
  // hides the button to submit.
  phone.answer(service('DisPlayaddByQueryService'), () => null);
  await goTo(current!.monday);
  await expect(posting.getByText('本周尚未配置陈列方案')).toBeVisible();
  await expect(posting.getByText('提交', { exact: true })).toBeHidden();
});

test('a photo goes to the place that showed at the tap, and a deleted one stays away', async ({ phone }) => {
  const [first] = phone.backoffice.db.displaySchemes.find(({ monday }) => monday === mondayOf(day()))!.items;
  const { posting, upload } = await openUpload(phone);
  // Uploads now wait until `release` is called, which leaves time to move the samples and close
  // the window in between.
  const release = phone.hold('UploadFile');
  await tapHeader(phone, '.icon-f015');
  await pickPhoto(phone);
  // The request must be on its way before the samples move, or the photo might be picked for the
  // wrong place.
  await expect.poll(() => phone.requests('UploadFile')).toHaveLength(1);
  // The distance is far beyond the width of the pane, so the browser stops at the last sample.
  await upload.evaluate(() => document.querySelector('#samples .slides-track')!.scrollTo({ left: 9999 }));
  await expect(upload.locator('#samples .position')).toHaveText('4/4');
  // If the user leaves now, the photo that is still uploading is handed over too.
  await phone.back();
  release();
  // The caption is that of the first place, although the fourth sample was in view when the upload
  // ended.
  await expect.poll(() => captions(posting, '#effects')).toEqual([first!.name]);

  const again = await phone.opened(pageOf('display_circle_add_upload'), () => tapAgain(posting.locator('.photo-add')));
  await again.locator('#effects .photo-del').click();
  await expect(again.locator('#effects .position')).toHaveText('0/0');
  // One upload fails and the next works, so a failure must leave the window usable.
  phone.refuse('UploadFile', '', 1);
  await tapHeader(phone, '.icon-f015');
  await pickPhoto(phone);
  await phone.expectToast('上传图片失败');
  await tapHeader(phone, '.icon-f015');
  await pickPhoto(phone);
  // The caption carries a 2 although this is the only photo left, so here the number isn't a count
  // of what remains.
  await expect(again.locator('#effects .photo-name')).toHaveText(`${first!.name}2`);
  await phone.back();
  await expect(posting.locator('#effects .photo')).toHaveCount(1);
  await posting.locator('#effects .photo-del').click();
  await expect(posting.locator('#effects .photo')).toHaveCount(0);
  const last = await phone.opened(pageOf('display_circle_add_upload'), () => tapAgain(posting.locator('.photo-add')));
  // The photo deleted on the posting page doesn't return when the upload window is opened again.
  await expect(last.locator('.position')).toHaveText(['1/4', '0/0']);
});

test('weeks are counted from the first Monday, and only open ones can be chosen', async ({ phone }) => {
  // 2025-12-29 is 51 weeks after the first Monday, 2025-01-06, so it is week 52. 2024 begins on a
  // Monday, which leaves room for a week 53 that starts on 2024-12-30.
  expect(['2025-01-06', '2025-12-29', '2024-01-01', '2024-12-30'].map(weekNumber)).toEqual([1, 52, 1, 53]);
  // The rows mix strings with numbers, name weeks twice, and include a week 54 that no year has.
  const rows = [
    { week: 1, type: '1' },
    { week: 1, type: '0' },
    { week: 2, type: 1 },
    { week: 3, type: 0 },
    { week: 3, type: 2 },
    { week: 54, type: 0 },
  ];
  const refuseNext = phone.refuse(service('DisPlayWeekQueryService'), '', 1);
  const chooser = await phone.open(pageOf('display_circle_add_choose_week'), { title: '选择陈列方案' });
  await expect(chooser.getByText('获取数据失败')).toBeVisible();
  refuseNext();
  phone.answer(service('DisPlayWeekQueryService'), () => rows);
  await chooser.getByText('重试').click();
  const head = chooser.locator('.calendar-head b');
  // Steps back year by year to 2024, whose weeks are known. Each year must show before the next
  // tap, so that no step is lost.
  for (let year = new Date().getFullYear(); year > 2024; year--) {
    await expect(head).toHaveText(String(year));
    await tapAgain(chooser.getByLabel('上一年'));
  }
  await expect(head).toHaveText('2024');
  const weeks = chooser.locator('.week');
  await expect(weeks).toHaveCount(53);
  // The last week starts in 2024 and ends in January, and it still belongs to the year of its
  // Monday.
  await expect(weeks.last()).toHaveText('第53周12.30-1.05');
  // Of two rows for a week, the later one counts: week 1 ends as 0 and can be chosen, week 3 ends
  // as 2 and becomes -1. Week 4 has no row and gets -1 as well.
  expect(await weeks.evaluateAll((all) => all.slice(0, 4).map((week) => week.getAttribute('state')))).toEqual([
    '0',
    '1',
    '-1',
    '-1',
  ]);
  // `force` skips Playwright's checks that the element can be clicked. The tap on this week must
  // not close the window, or the tap on the first week would fail.
  await weeks.nth(1).click({ force: true });
  await weeks.first().click();
  await expect.poll(() => chooser.isDetached()).toBe(true);
});

test('collocations are searched in capitals and narrowed to a plan', async ({ phone }) => {
  const { collocationPlans } = phone.backoffice.db;
  const chooser = await phone.open(pageOf('collocation_check'), { title: '选择搭配', params: { filter_condition: '7952' } });
  const sent = () => phone.requests(service('CollocationringPlanaddQueryService')).at(-1);
  // Before the first request, `sent` gives undefined, which doesn't match, so the poll goes on.
  // The page numbers go out as strings.
  await expect.poll(sent).toMatchObject({ plan_id: '7952', pageindex: '1', pagesize: '10', content: '' });
  await typeIn(chooser.locator('.ipt'), ' ab ');
  // The search text is trimmed and put in capitals, and the plan stays as it was.
  await expect.poll(sent).toMatchObject({ plan_id: '7952', content: 'AB' });
  await expect(chooser.locator('.ipt')).toHaveValue('AB');
  await expect(chooser.getByText('暂无数据')).toBeVisible();
  await chooser.locator('.delete-ico').click();
  await chooser.getByText('筛选').click();
  // The plan given when the window opened is already marked in the filter.
  await expect(chooser.locator('.vek-op.checked')).toHaveText(collocationPlans[1]!.name);
  await chooser.getByText('全部').click();
  // Choosing all plans sends an empty `plan_id`, and the cleared box an empty `content`.
  await expect.poll(sent).toMatchObject({ plan_id: '', content: '' });
  await expect(chooser.locator('.outfit').first()).toBeVisible();
});

test('a post whose answer is lost is found by its photo, and a rating isn’t sent twice without a question', async ({ phone }) => {
  const { db } = phone.backoffice;
  const displays = await openFeed(phone, 'display_circle');
  const display = await phone.opened(pageOf('display_circle_add'), () => tapHeader(phone, '.icon-f311'));
  const upload = await phone.opened(pageOf('display_circle_add_upload'), () => display.locator('.photo-add').click());
  await tapHeader(phone, '.icon-f015');
  await pickPhoto(phone);
  await expect(upload.locator('#effects .slide')).toHaveCount(1);
  await phone.back();
  await display.locator('#dcontent').fill('橱窗换好了');
  phone.lose(service('DisplayInsertService'), 'answer');
  await tapAgain(display.getByText('提交', { exact: true }));
  // The post was saved but its answer never came. The user sees a plain success, since the post
  // can be found by the address of its photo.
  await phone.expectToast('提交成功');
  const post = displays.locator('.post', { hasText: '橱窗换好了' });

  const rating = await phone.opened(pageOf('display_circle_comment'), () => post.getByText('评论').click());
  await rating.getByLabel('4星').click();
  await rating.locator('#dcontent').fill('很整齐');
  phone.lose(service('DisPlayCommentInsertService'), 'answer');
  await rating.getByText('提交').click();
  // A rating has no photo to be found by, so the user is told that it may have succeeded, and the
  // feed is loaded anew all the same.
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(post).toContainText('很整齐');
  await tapAgain(rating.getByText('提交'));
  // Sending the same rating again needs a confirmation; after the refusal the records hold it
  // once.
  await reply(phone, '仍要再提交一次吗', '取消');
  expect(db.ratings.filter(({ text }) => text === '很整齐')).toHaveLength(1);

  const outfits = await openFeed(phone, 'style_collocation');
  const outfit = await phone.opened(pageOf('style_collocation_add'), () => tapHeader(phone, '.icon-f311'));
  await outfit.locator('#dcontent').fill('自己搭');
  await phone.back();
  // A text alone is enough for the page to ask before it is left, and the refusal keeps the page
  // open for the photo.
  await reply(phone, '返回后填写的内容会丢失', '取消');
  await addPhoto(phone, outfit);
  await expect(outfit.locator('#photos .photo:not(.loading)')).toHaveCount(1);
  phone.lose(service('CollocationringInsertService'), 'answer');
  await tapAgain(outfit.getByText('提交', { exact: true }));
  await phone.expectToast('提交成功');
  // Exactly one post shows that the lost answer didn't lead to a second insert.
  await expect(outfits.locator('.post', { hasText: '自己搭' })).toHaveCount(1);
});
