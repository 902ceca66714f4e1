/*
 * Drives the article pages on a simulated phone and checks three things against each other: what
 * the screen shows, which requests went out, and what the back office's database holds. Several
 * tests first alter a stored article through change, then open a page directly or by tapping
 * through the windows above it. Failures are set up by service name with refuse, lose or hold, and
 * must be in place before the tap that sends the request. Going back is part of many checks,
 * because badges, read marks and searches are renewed when a window shows again.
 */
import { expect, tapAgain, tapBar, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/**
 * Declared for its type alone: the code that uses core runs inside evaluate, in the page, where it
 * is a global, and not in the test's own process.
 */
declare const core: typeof import('core');

const fashion = 'com.kelo.app.brelservice.fashion';
const articleList = `${fashion}.VQQueryFashionService`;
const newestList = `${fashion}.VQQueryFashionAktuellService`;
const content = `${fashion}.VQQueryFashionInfoContentService`;
const log = 'MiraBrelService.Common.AddLogService';
const claim = 'mira-service-mobile/api/mobile/getgoldreward/get';
const clerkId = '3001';

/** Changes an article in the database, and returns it. */
function change({ backoffice: { db } }: TestPhone, title: string, changes: object = {}) {
  // Alters the stored article itself, so the next request of a page already gets the new values,
  // and the returned object stays the live record. A title that is not found makes Object.assign
  // throw, so a misspelt title fails at once. Without changes this is a plain lookup.
  return Object.assign(
    db.articles.find((one) => one.title === title)!,
    changes,
  );
}

test('a clerk reads an article with its file and claims the gold, and the badges fall', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The gold must be set before the article is opened, since the page offers the button for what
  // it has loaded. The same 5 comes back as the booked change below.
  const article = change(phone, '把沉睡会员请回来', { gold: 5 });
  const home = await phone.open('html/index_my');
  const badge = home.locator('[menu_id="C1CC0001"] .menu-num');
  await expect(badge).toHaveText('2');

  const grid = await phone.opened('html/article/articles', () => home.locator('[menu_id="C1CC0001"]').click());
  const tile = grid.locator('.vek-grid-item', { hasText: '会员经营' });
  await expect(tile.locator('.menu-num')).toHaveText('1');
  const list = await phone.opened('html/article/articles_detail', () => tile.click());
  const row = list.locator('.row', { hasText: article.title });
  await expect(row).toContainText('未读');
  // Counted before the tap, because opening the article adds a log of kind 0 itself. The page must
  // then show one reader more than this.
  const before = db.contentLogs.filter(({ targetId, kind }) => targetId === article.id && kind === '0').length;
  const page = await phone.opened('html/article/index', () => row.click());
  await expect(page.locator('.reads')).toHaveText(`阅读人数(${before + 1})`);

  await expect(page.getByText(/^附件列表\(\d个\)$/)).toBeVisible();
  await page.getByText('下载', { exact: true }).first().click();
  await page.getByText('打开文件').first().click();
  await expect(phone.top.getByText(`${article.title}.pdf`)).toBeVisible();
  await phone.top.getByRole('button', { name: '取消' }).click();

  const gold = page.getByRole('button', { name: /金币/ });
  // Just the first claim is refused. The button must survive that, as the second claim is made
  // with the same one.
  phone.refuse(claim, '系统繁忙', 1);
  await gold.click();
  await phone.expectToast('系统繁忙');
  // The second claim stays unanswered until late is called, which leaves time to press back in the
  // middle of it.
  const late = phone.hold(claim);
  await tapAgain(gold);
  // The window stays open until the gold is claimed: otherwise the clerk would not see what she has earned.
  await phone.back();
  await phone.expectToast('正在提交，请稍候');
  late();
  await expect(phone.top.locator('iframe[src*="gold_award"]')).toBeVisible();
  await expect(gold).toHaveText('已领取金币');
  await expect(gold).toBeDisabled();
  // An array matches only at equal length, so this also proves that the refused claim booked
  // nothing and that the clerk got the gold once.
  expect(db.gold.filter(({ userId, refId }) => userId === clerkId && refId === article.id)).toMatchObject([{ change: 5 }]);
  // The award lies in a frame above the article and is closed first, so that the back presses
  // below walk up the windows one by one.
  await (await phone.page('html/common/gold_award')).evaluate(() => device.windows.closeFrame());

  // Each step back checks one level: the row turns to read, the section's count goes from 1 to
  // nothing, and the home badge falls from 2 to 1.
  await phone.back();
  await expect(row).toContainText('已读');
  await phone.back();
  await expect(tile.locator('.menu-num')).toHaveText('');
  await phone.back();
  await expect(badge).toHaveText('1');
  // A fresh window has no memory of the claim, so the disabled button must come from what the
  // server answers.
  const again = await phone.open('html/article/index', { title: '', params: { new_id: article.id } });
  await expect(again.getByRole('button', { name: '已领取金币' })).toBeDisabled();
});

test('an article that is read from the newest ones no longer counts in its section', async ({ phone }) => {
  const grid = await phone.open('html/article/articles', { title: '学习园地', params: { tab_type: 2 } });
  const count = grid.locator('.vek-grid-item', { hasText: '会员经营' }).locator('.menu-num');
  await expect(count).toHaveText('1');
  const page = await phone.opened('html/article/index', () => grid.getByText('把沉睡会员请回来').click());
  // Waits until the article has loaded. Going back sooner could ask for the counts before the
  // reading is noted.
  await expect(page.locator('.reads')).toBeVisible();
  await phone.back();
  await expect(count).toHaveText('');
});

test('a late count of unread articles is not written over a newer one', async ({ phone }) => {
  const counts = 'mira-service-mobile/api/mobile/fashion/query/userFashionUnreadnum';
  // The condition is true for the first request alone. The count asked for on opening therefore
  // waits for release, while the one asked for after coming back overtakes it. The two answers
  // differ, so the tile tells which was written last.
  let asked = 0;
  const answers = [1, 9];
  const release = phone.hold(
    counts,
    () => ++asked === 1,
    () => [{ property_field: '6021', unreadnum: answers.shift() }],
  );
  const grid = await phone.open('html/article/articles', { title: '学习园地', params: { tab_type: 2 } });
  const tile = grid.locator('.vek-grid-item', { hasText: '服务技巧' });
  const openList = () => phone.opened('html/article/articles_detail', () => tapAgain(tile));
  await openList();
  await phone.back();
  await expect(tile.locator('.menu-num')).toHaveText('1');
  release();
  // The tile already shows 1, so a check right after release would pass before the late answer
  // arrives. Opening the list once more gives that answer time to do its harm.
  await openList();
  await expect(tile.locator('.menu-num')).toHaveText('1');
});

test('the gold of an article that was claimed elsewhere can be claimed no more', async ({ phone }) => {
  const { id } = change(phone, '一条丝巾的五种系法', { gold: 5 });
  const page = await phone.open('html/article/index', { title: '', params: { new_id: id } });
  const gold = page.getByRole('button', { name: '领取金币' });
  await expect(gold).toBeEnabled();
  // The claim reaches the server and is booked, but the page never hears of it. This stands for a
  // claim that was made elsewhere.
  phone.lose(claim, 'answer');
  await gold.click();
  await expect.poll(() => phone.requests(claim).length).toBe(1);
  // Without an answer the page cannot know whether the gold was given, so the button must be
  // usable again. The second tap then learns the truth and disables it.
  await expect(gold).toBeEnabled();
  await tapAgain(gold);
  await phone.expectToast('已领取过奖励，无法再次领取');
  await expect(page.getByRole('button', { name: '已领取金币' })).toBeDisabled();
});

test('files of one title stay apart on the phone, and none leaves its folder', async ({ phone }) => {
  const article = change(phone, '一条丝巾的五种系法');
  const [file] = article.files;
  // The four files cover two equal titles that try to climb out of the folder, a missing title
  // with no size and no file ending, and a full web address with a query and a dot in the title.
  article.files = [
    { ...file!, id: '1', title: '../../说明' },
    { ...file!, id: '2', title: '../../说明', path: '2026/b.pdf', size: 819_199 },
    { ...file!, id: '3', title: '', path: 'code7', size: 0 },
    { ...file!, id: '4', title: '价格表2.0', path: 'https://files.example/a%20b.pdf?key=1' },
  ];
  const { db } = phone.backoffice;
  // Gives the second and third file some content to download. The first keeps the path it had, and
  // the fourth is never really fetched.
  for (const path of ['2026/b.pdf', 'code7'])
    db.files.set(`Attachment/${path}`, { type: 'application/pdf', content: Buffer.from(path) });
  const page = await phone.open('html/article/index', { title: '', params: { new_id: article.id } });
  const rows = page.locator('.attachment');
  await expect(rows).toHaveCount(4);
  // 819,199 bytes divided by 1024 are 799.999, which rounds to 800.00 and stays in K.
  await expect(rows.nth(1)).toContainText('(800.00K)');
  // With no title the name is taken from the path, and a size of 0 is not shown: nothing but space
  // may stand between the name and the button.
  await expect(rows.nth(2)).toHaveText(/^\s*code7\s*下载/);
  for (const at of [0, 1, 2]) await rows.nth(at).getByText('下载', { exact: true }).click();
  // Counts visible buttons only, so that one which is present but hidden in a row does not pass
  // for a finished download.
  await expect(page.getByText('打开文件').locator('visible=true')).toHaveCount(3);
  const paths = await rows.evaluateAll((all) => all.slice(0, 3).map((row) => row.getAttribute('filepath')!));
  expect(new Set(paths).size).toBe(3);
  // The folder of 32 hexadecimal digits keeps the equal titles apart. The last part may hold no
  // slash and no dot before the ending, so nothing of ../../ can survive in it. The third file is
  // left out because it has no title to look for.
  for (const path of paths.slice(0, 2)) expect(path).toMatch(/\/downloads\/files\/[\da-f]{32}\/[^/.]*说明\.pdf$/);
  // The path code7 has no ending, so the file can be downloaded but the app finds no way to show
  // it.
  await rows.nth(2).getByText('打开文件').click();
  await phone.expectToast('暂时只支持pdf、视频、图片文件');
  await phone.top.getByRole('button', { name: '确定' }).click();

  const elsewhere = await page.evaluate(
    () =>
      new Promise((done) => {
        device.http.download = async ({ url, to }) => {
          done({ url, to });
          return { ok: false, error: '' };
        };
        core.$('[tap="downloadAttach"]').last().trigger('click');
      }),
  );
  // The address must go out unchanged: encoding it again would turn %20 into %2520. The dot in 2.0
  // becomes an underscore, and the ending comes from the path in front of the question mark.
  expect(elsewhere).toEqual({
    url: 'https://files.example/a%20b.pdf?key=1',
    to: expect.stringMatching(/\/价格表2_0\.pdf$/),
  });
});

test('an article that cannot be read says so, and is read again without a second log', async ({ phone }) => {
  const { id } = change(phone, '一条丝巾的五种系法');
  phone.refuse(content, '', 1);
  const page = await phone.open('html/article/index', { title: '', params: { new_id: id } });
  await expect(page.getByText('查询详细内容失败')).toBeVisible();
  // Set before the retry, so that the content arrives this time but the summary does not. The page
  // must then show the article with a dash for the number of readers.
  phone.refuse('MiraBrelService.Common.QueryCommonSummaryService', '', 1);
  await page.getByText('重试').click();
  await expect(page.locator('.reads')).toHaveText('阅读人数(-)');
  // The article was asked for twice, yet the list must hold exactly one log.
  expect(phone.requests(log)).toMatchObject([{ ref_id: id, log_type: '0', type: '2', user_id: clerkId }]);
});

test('ruvo: an article from a list is shared by a link that keeps every name whole', async ({ phone }) => {
  // The new title holds characters that have a meaning in a query. Unencoded, the & would end the
  // title after its first word and start another name.
  const { id, title } = change(phone, '早春色彩：雾蓝与奶油白', { title: '雾蓝 & 白?' });
  // new_info is what marks the article as opened from a list; without it the page's share button
  // does nothing.
  const opening = { edition: 'ruvo', title, params: { new_id: id, new_info: { newId: id } } };
  await phone.open('html/article/index', opening);
  await tapBar(phone);
  const choices = await phone.page('html/UI/share_type');
  const { contentUrl, thumb } = await choices.evaluate(() => device.page.params.shareObj);
  const address = new URL(contentUrl);
  expect(address.pathname).toMatch(/\/public\/Article\.html$/);
  // Compares all names at once, so a title that was cut in two would show up as a changed value
  // and as an extra name.
  expect(Object.fromEntries(address.searchParams)).toEqual({
    new_id: id,
    clerk_id: clerkId,
    user_code: 'clerk',
    user_name: '林静怡',
    title,
  });
  expect(thumb).toContain('DepotDisplay/48x60');
  await choices.getByText('微信好友').click();
  await phone.top.getByText('已发送').click();
  await phone.expectToast('分享成功');
  // Polled because the page shows the toast first and sends the log of type 2 after it. The 0 in
  // front is from opening the article.
  await expect.poll(() => phone.requests(log).map(({ log_type }) => log_type)).toEqual(['0', '2']);

  // Articles that must stay inside the company have no share button.
  change(phone, title, { shareable: false });
  // A text for the button is passed on purpose: the button must be missing because of the article,
  // not because nobody asked for one.
  await phone.open('html/article/index', { ...opening, params: { ...opening.params, rightBtnText: '更多' } });
  await expect((await phone.page('base')).locator('.rig-btn')).toHaveCount(0);
});

test('tkw: the readers are called otherwise, and gold is for company notices', async ({ phone }) => {
  // The article does carry gold, so a missing button can only be due to the edition.
  const { id } = change(phone, '一条丝巾的五种系法', { gold: 5 });
  const page = await phone.open('html/article/index', { edition: 'tkw', title: '', params: { new_id: id } });
  await expect(page.locator('.reads')).toHaveText(/^阅读次数\(\d+\)$/);
  await expect(page.getByRole('button', { name: /金币/ })).toHaveCount(0);
});

test('articles are searched in capitals, and some are links', async ({ phone }) => {
  const grid = await phone.open('html/article/articles', { title: '时尚资讯', params: { tab_type: 1 } });
  // The spaces and small letters must be gone both from the box and from the request.
  await grid.locator('#searchKey').fill(' abc ');
  await grid.locator('.search-ico').click();
  await expect(grid.getByText('暂无数据')).toBeVisible();
  await expect(grid.locator('#searchKey')).toHaveValue('ABC');
  // Takes the last request, since opening the page has already sent one without a search. The page
  // passes 1 and 10 as numbers, and they arrive as text.
  expect(phone.requests(newestList).at(-1)).toEqual({
    pageindex: '1',
    pagesize: '10',
    user_id: clerkId,
    isBoss: '0',
    depot_id: '101',
    querySearch: 'ABC',
    property_field: '1',
  });

  const link = change(phone, '早春系列在上海发布');
  const list = await phone.open('html/article/articles_detail', {
    title: '品牌动态',
    params: { section_id: link.sectionId, tab_type: 1 },
  });
  const row = list.locator('.row', { hasText: link.title });
  await expect(row).toBeVisible();
  // The row on the screen still holds the old record, so the list is pulled down and its second
  // request awaited before the tap.
  change(phone, link.title, { url: 'ftp://brand.example' });
  await phone.pull();
  await expect.poll(() => phone.requests(articleList).length).toBe(2);
  await row.click();
  await phone.expectToast('无法打开链接：ftp://brand.example');
  // An address that cannot be opened must not count as read.
  expect(phone.requests(log)).toEqual([]);
  change(phone, link.title, { url: 'brand.example' });
  // Clears the logs so that the row starts as unread. The choice of a tab below then loads the
  // list again, with the new address.
  phone.backoffice.db.contentLogs = [];
  await list.getByText('女装').click();
  await expect(row).toContainText('未读');
  // The first log fails. The link must open all the same, but the row has to stay unread, as the
  // server knows of no reading.
  phone.refuse(log, '', 1);
  await phone.opened('base', () => tapAgain(row));
  await phone.back();
  await expect(row).toContainText('未读');
  const web = await phone.opened('base', () => tapAgain(row));
  expect(await web.evaluate(() => device.page.params)).toMatchObject({
    content: 'http://brand.example',
    keyBackCall: false,
  });
  expect(phone.requests(log).at(-1)).toMatchObject({ ref_id: link.id, log_type: '0' });
  await phone.back();
  await expect(row).toContainText('已读');
  // Three requests: the first load, the pull and the tab. Coming back from the link adds none, so
  // the row was turned to read on the phone itself.
  expect(phone.requests(articleList).map(({ type_id, group_id }) => [type_id, group_id])).toEqual([
    [link.sectionId, '-2'],
    [link.sectionId, '-2'],
    [link.sectionId, link.groupId],
  ]);
});

test('tarvon and wum file articles by groups', async ({ phone }) => {
  const open = (edition: string, tab_type: number) =>
    phone.open('html/article/articles', { edition, title: '陈列指导', params: { tab_type } });
  const tarvon = await open('tarvon', 3);
  await expect(tarvon.getByText('案例分享')).toBeVisible();
  await expect(tarvon.getByText('最新')).toBeHidden();
  // The page must not even ask for the newest articles here; hiding an empty list would not be
  // enough.
  expect(phone.requests(newestList)).toEqual([]);
  const list = await phone.opened('html/article/articles_detail', () => tarvon.getByText('案例分享').click());
  await expect(list.locator('.vektab')).toHaveText(['橱窗', '店内陈列', '道具与灯光']);
  await expect(list.locator('.row').first()).toBeVisible();
  // There is no tab for everything in this edition, so the first request already names the first
  // tab's section, 6031, beside the group 6132 that was tapped.
  expect(phone.requests(articleList)).toMatchObject([{ type_id: '6031', group_id: '6132' }]);

  const wum = await open('wum', 3);
  await expect(wum.locator('.vek-grid-item', { hasText: '当季标准' }).locator('.menu-num')).toHaveText('1');
  await expect(wum.locator('.newest .row')).toHaveCount(10);
  expect(phone.requests('mira-service-mobile/api/mobile/fashion/query/userFashionGroupUnreadnum').at(-1)).toMatchObject({
    depot_id: '101',
    isBoss: '0',
    property_field: 'SETCTION_ID3',
  });
});

test('the older lists page from 0, and count what is unread on their tabs', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [model] = db.articles.filter(({ sectionId }) => sectionId === '6011');
  // Fourteen copies and their model make at least 15 articles, enough to fill the first page and
  // give the list a reason to ask for another. Their ids, 70 to 713, keep them apart.
  db.articles.push(...Array.from({ length: 14 }, (_, at) => ({ ...model!, id: `7${at}`, title: `第${at}篇` })));
  const legacy = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_FashionInfo';
  const fashionNews = await phone.open('html/article/fashion', { title: '时尚资讯' });
  await expect(fashionNews.locator('.row')).toHaveCount(15);
  // Bringing the end of the list into view is what loads the next page, numbered 1 because the
  // first was 0.
  await fashionNews.locator('.load-more').scrollIntoViewIfNeeded();
  await expect.poll(() => phone.requests(legacy).map(({ pageindex }) => pageindex)).toEqual(['0', '1']);

  const study = await phone.open('html/article/shop_study', { title: '货品学习', params: { tab_type: 6 } });
  await expect(study.locator('.vektab .tab-num').first()).toHaveText('1');
  await study.locator('#searchKey').fill('大衣');
  await study.locator('.search-ico').click();
  await expect(study.locator('.row')).toHaveCount(1);
  // After reading an article that was found by a search, the clerk comes back to the whole list.
  await expect((await phone.opened('html/article/index', () => study.locator('.row').click())).locator('.reads')).toBeVisible();
  await phone.back();
  await expect(study.locator('.row')).not.toHaveCount(1);
  await expect(study.locator('#searchKey')).toHaveValue('');
  await study.locator('#searchKey').fill('大衣');
  await study.locator('.search-ico').click();
  await expect(study.locator('.row')).toHaveCount(1);
  // Choosing a tab must drop the search too. Otherwise the new tab would show only the articles
  // that match the old word.
  await study.getByText('面料工艺').click();
  await expect(study.locator('#searchKey')).toHaveValue('');
  await expect(study.locator('.row')).toHaveCount(3);
});

test('sections that could not be read are asked for again', async ({ phone }) => {
  // The refusal is used up when the page opens, so the retry gets a real answer and must bring
  // both the tabs and the rows.
  phone.refuse('keloBrelService.service.fashion.QueryFashionDictNameListService', '', 1);
  const list = await phone.open('html/companyNotice/list', { title: '资讯发布', params: { group_id: '6101' } });
  await expect(list.getByText('加载筛选列表失败')).toBeVisible();
  await list.getByText('重试').click();
  await expect(list.locator('.vektab.active')).toHaveText('运营通知');
  await expect(list.locator('.row').first()).toBeVisible();
});

test("a display guide shows its films and booklets, from the file server's own address", async ({ phone }) => {
  const guide = change(phone, '早春橱窗执行手册');
  // The keys are half encoded, with %2F for the slash but a bare space. The doc file has no button
  // of its own, so two of the three files are shown.
  const files = ['mp4', 'pdf', 'doc'].map((extension) => ({ attachUrl: `films%2Fa b.${extension}`, extension }));
  phone.answer(content, () => ({ newId: guide.id, newTitle: guide.title, newContent: '', attachList: files }));
  const list = await phone.open('html/article/display_guide', { title: '陈列指导' });
  await list.getByText(guide.title).click();
  const page = await phone.page('html/article/display_detail');
  await expect(page.locator('.guides > *')).toHaveCount(2);
  // Both ways out of the page are replaced by functions that only note the address, so no viewer
  // opens and no film is fetched.
  const opened = await page.evaluate(async () => {
    const addresses: string[] = [];
    device.documents.open = async (address) => {
      addresses.push(address);
      return { ok: true };
    };
    device.http.download = async ({ url }) => {
      addresses.push(url);
      return { ok: false, error: '' };
    };
    core.$('[tap="viewPDF"]').trigger('click');
    // The tapped handler waits for the same address before it goes on. Waiting for it here lets
    // that handler finish first, which keeps the two notes in order.
    await core.getFileServerURL();
    core.$('[tap="playVideo"]').trigger('click');
    await core.getFileServerURL();
    return addresses;
  });
  // The booklet's key is decoded and then encoded once as a whole, with a single slash before
  // Download. The film's key is used as a plain path.
  expect(opened).toEqual([
    expect.stringMatching(/[^/]\/Download\?type=14&code=films%2Fa%20b\.pdf$/),
    expect.stringMatching(/\/UploadFiles\/Attachment\/films\/a b\.mp4$/),
  ]);
});
