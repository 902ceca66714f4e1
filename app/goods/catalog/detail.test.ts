/*
 * Drives the detail of a style colour, the pages for writing about it and the list of matching
 * styles, as a user would. The checks look at three things: what the page shows, what it requested
 * and what the backoffice has stored. A test that needs trouble tells the phone to refuse, hold or
 * lose a request before the step that sends it. Records are likewise changed before the page that
 * reads them is opened.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { addPhoto, asked, expect, reply, tapAgain, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { answered, demoGoods, procedures, search } from './fixture';

const family = 'com.kelo.app.service_style.';
const heads = `${procedures}Mobile_Output_StyleColorListDetail`;

/**
 * Only the id of the style colour is given, so the page has to find out the rest itself.
 */
const openDetail = (phone: TestPhone, user = 'clerk') =>
  phone.open('html/style/style', { title: '商品详情', user, params: { stycolver_id: demoGoods(phone).carried.id } });

async function submitHighlight(phone: TestPhone, page: Frame): Promise<void> {
  // Taps in quick succession count as one.
  await page.getByText('提交').click({ delay: 300 });
  // The question appears outside the page's frame, hence `phone.top`. `exact` leaves out buttons
  // whose name merely contains the word.
  await phone.top.getByRole('button', { name: '提交', exact: true }).click();
}

/**
 * The class `dw` marks the open list of colours. Waiting until it is gone keeps the tap from
 * closing a list still open after the last switch; waiting until it is back makes sure that the
 * colour can be tapped.
 */
async function switchTo(page: Frame, color: string): Promise<void> {
  await expect(page.locator('.product-head .slide-ico')).not.toHaveClass(/dw/);
  await page.getByText('其他颜色').click();
  await expect(page.locator('.product-head .slide-ico')).toHaveClass(/dw/);
  await page.locator('.color', { hasText: color }).click();
}

test('what a clerk writes, a colleague sees and praises; only the author can delete it', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { style, carried } = demoGoods(phone);
  db.highlights = [];
  // One review with score 5, by somebody who is neither the clerk nor the manager. The averages
  // and the delete buttons further down depend on it.
  db.reviews = [{ ...db.reviews[0], styleId: style.id, colorId: carried.colorId, userId: '3005', score: 5, labelIds: [] }];

  let detail = await openDetail(phone);
  await detail.getByText('找亮点').click();
  const highlight = await phone.page('html/style/add_strength');
  // Only the second item is filled, so that the submit is refused and the focus moves to the one
  // that is missing.
  await highlight.getByLabel('搭配').fill('配短靴');
  await highlight.getByText('提交').click();
  await phone.expectToast('请先填写该项内容');
  await expect(highlight.getByLabel('面料')).toBeFocused();
  // The tags must survive as plain characters, both in the request and on the page.
  await highlight.getByLabel('面料').fill('很<b>软</b>');
  await addPhoto(phone, highlight);
  await submitHighlight(phone, highlight);
  // The items keep their own order, although 搭配 was filled in first.
  await expect(detail.locator('.notes .fact')).toHaveText(['面料很<b>软</b>', '搭配配短靴']);
  // The texts travel as one JSON string of pairs, item id and text. The picture is sent as the
  // path of its upload.
  expect(phone.requests(`${family}AddStyleEvaluateService`)).toMatchObject([
    {
      color_id: carried.colorId,
      content_Array: '[["11","很<b>软</b>"],["13","配短靴"]]',
      img: expect.stringMatching(/^Style\//),
    },
  ]);

  await detail.getByText('写评价').click();
  const review = await phone.page('html/style/add_comment');
  await review.getByText('提交').click();
  await phone.expectToast('请先评分');
  await review.getByLabel('2星').click();
  for (const label of ['尺码不准', '版型好']) await review.getByText(label).click();
  await review.getByLabel('评价').fill('腰围偏小');
  await review.getByText('提交').click();
  // The window closes after the submit, so waiting for that makes sure the request is there to be
  // read.
  await expect.poll(() => phone.windows()).not.toContain('addComment');
  // The ids of both labels go as one string, joined by a comma.
  expect(phone.requests(`${family}AddClothingCommentService`)).toMatchObject([{ score: '2', label_id: '21,26' }]);

  detail = await openDetail(phone, 'manager');
  await expect(detail.locator('.notes .photo img')).toHaveCount(1);
  await detail.getByText('商品评价').click();
  // Scores 5 and 2 average 3.5, of which the stars show three.
  await expect(detail.locator('.review-summary .figure')).toHaveText('3.5');
  await expect(detail.locator('.review-summary .icon-star-on')).toHaveCount(3);
  const praise = detail.locator('.notes .row', { hasText: '腰围偏小' }).getByLabel('赞');
  // Each tap turns the praise over. Three taps leave it at 1, which the clerk has to find further
  // down.
  for (const count of ['1', '0', '1']) {
    await tapAgain(praise);
    await expect(praise).toHaveText(count);
  }
  // Neither review is the manager's, so no delete button may appear.
  await expect(detail.getByText('删除')).toHaveCount(0);

  detail = await openDetail(phone);
  await detail.getByText('商品评价').click();
  await expect(detail.locator('.notes .row', { hasText: '腰围偏小' }).getByLabel('赞')).toHaveText('1');
  // The click needs exactly one match, so it also proves that the other person's review has no
  // such button.
  await detail.getByText('删除').click();
  await reply(phone, '是否确定删除该商品评价?', '删除');
  // Without the 2 only the 5 is left, so the summary has to be fetched again along with the list.
  await expect(detail.locator('.review-summary .figure')).toHaveText('5');
});

test('a review whose answer is lost shows in the detail, and is stored once', async ({ phone }) => {
  const { db } = phone.backoffice;
  db.reviews = [];
  const detail = await openDetail(phone);
  await detail.getByText('商品评价').click();
  await detail.getByText('写评价').click();
  const review = await phone.page('html/style/add_comment');
  await review.getByLabel('5星').click();
  // The review is stored and only the answer goes missing, which the page can't tell from a
  // request that never arrived.
  phone.lose(`${family}AddClothingCommentService`, 'answer');
  await review.getByText('提交').click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await review.getByText('提交').click({ delay: 300 });
  // Submitting again leads to a question first. Cancelling it must send nothing, which the single
  // stored review confirms at the end.
  await reply(phone, '上一次没有收到答复，可能已经成功', '取消');
  await phone.back();
  // The list shows the review although the page never learned that it was saved.
  await expect(detail.locator('.notes .row')).toHaveCount(1);
  expect(db.reviews).toHaveLength(1);
});

test('a photo that fails goes up again or is left out, and a failed save uploads nothing twice', async ({ phone }) => {
  const { style, carried } = demoGoods(phone);
  let uploads = 0;
  // The first upload is refused and the second gives Style/2.jpg; `uploads` counts both.
  phone.answer('UploadFile', () => (++uploads === 1 ? Promise.reject(new Refusal('文件太大')) : `Style/${uploads}.jpg`));
  // Refused without a reason, so the toast is the bare 提交失败. The refusal lasts until `mend` is
  // called.
  const mend = phone.refuse(`${family}AddStyleEvaluateService`, '');
  const params = { stycolver_id: carried.id, style_id: style.id, color_id: carried.colorId };
  const page = await phone.open('html/style/add_strength', { title: '找亮点', params });
  await page.getByLabel('面料').fill('软');
  await addPhoto(phone, page);
  await submitHighlight(phone, page);
  await asked(phone, '有图片上传失败，是否继续提交？');
  // Nothing may be saved while the user is still being asked about the photo.
  expect(phone.requests(`${family}AddStyleEvaluateService`)).toEqual([]);
  await reply(phone, '有图片上传失败', '重新上传');
  await phone.expectToast('提交失败');
  mend();
  await submitHighlight(phone, page);
  await phone.expectToast('提交成功');
  // One failed upload and one good one: the second submit reuses the path that it already has.
  expect(uploads).toBe(2);
  expect(phone.backoffice.db.highlights.at(-1)).toMatchObject({ texts: [['11', '软']], pictures: ['Style/2.jpg'] });
});

test('a tenth photo is refused until one has been taken away', async ({ phone }) => {
  // Gives the test three times the usual time, as ten photos are added one by one.
  test.slow();
  const page = await phone.open('html/style/add_strength', {
    title: '找亮点',
    params: { stycolver_id: demoGoods(phone).carried.id },
  });
  for (let count = 0; count < 9; count++) await addPhoto(phone, page);
  await page.locator('.photo-add').click();
  await phone.expectToast('最多只能选择9张');
  await page.locator('.photo-del').first().click();
  // There is no check after this: that the photo can be added at all is the proof that a place is
  // free again.
  await addPhoto(phone, page);
});

// Both pages switch colours alike but ask for the matches through different services, so one test
// runs for each.
for (const [address, matches] of [
  ['html/style/style', `${family}QueryStycolverAllotService`],
  ['html/style/style_allots', `${family}QueryStycolverAllotPageService`],
]) {
  test(`${address} stays wholly on its colour when another can't be loaded`, async ({ phone }) => {
    const { carried, other } = demoGoods(phone);
    const page = await phone.open(address, { title: '商品', params: { stycolver_id: carried.id } });
    // The colours whose matches were requested, in order. Inside this test the name hides the
    // imported `asked`.
    const asked = () => phone.requests(matches).map(({ stycolver_id }) => stycolver_id);
    await expect(page.locator('.head-goods')).toContainText(carried.id);
    // Refused only after the first colour is shown, so that just the switch fails.
    const mend = phone.refuse(heads, '服务器忙');
    await switchTo(page, other.name);
    await phone.expectToast('服务器忙');
    await expect(page.locator('.head-goods')).toContainText(carried.id);
    // Matches of the new colour must not be requested when its goods can't be loaded, or the page
    // would mix two colours.
    expect(asked()).toEqual([carried.id]);

    mend();
    for (const { id, name } of [other, carried]) {
      await switchTo(page, name);
      await expect(page.locator('.head-goods')).toContainText(id);
    }
    // Coming back to the first colour asks for its matches again.
    await expect.poll(asked).toEqual([carried.id, other.id, carried.id]);
    expect(phone.requests(heads)).toHaveLength(3);
    // The colours belong to the style, so switching between them must not fetch the list again.
    expect(phone.requests(`${procedures}Mobile_Output_ColorListByStyle`)).toHaveLength(1);
  });
}

test("the former colour's matches come too late", async ({ phone }) => {
  const { carried, other } = demoGoods(phone);
  // Holds back the matches of the first colour alone; those of the other colour are answered as
  // usual.
  const release = phone.hold(`${family}QueryStycolverAllotService`, ({ text }) => text('stycolver_id') === carried.id);
  const detail = await openDetail(phone);
  await switchTo(detail, other.name);
  const first = detail.locator('.match img').first();
  // The picture's address contains the colour's id, which tells whose matches are drawn.
  await expect(first).toHaveAttribute('loadsrc', new RegExp(`${other.colorId}\\d\\.svg`));
  // The late answer comes in only now, when the other colour's matches are already on the page.
  release();
  await answered(detail);
  await detail.locator('.match').first().click();
  // The window's name has eight characters before the colour's id. It shows that a tap, too, still
  // leads to the new colour.
  await expect.poll(() => phone.windows()).toContainEqual(expect.stringMatching(`^style_detail_.{8}${other.colorId}`));
});

test('while the goods are on their way the page says so', async ({ phone }) => {
  // Held before the page opens, so that the overlay stays long enough to be seen.
  const release = phone.hold(heads);
  const detail = await openDetail(phone);
  const overlay = detail.locator('[data-type="zy_toast_loading"]');
  await expect(overlay).toBeVisible();
  release();
  await expect(detail.locator('.head-goods')).toContainText(demoGoods(phone).carried.id);
  await expect(overlay).toBeHidden();
});

test('goods that nobody knows close the window', async ({ phone }) => {
  await phone.open('html/style/style', { title: '商品详情', params: { stycolver_id: 'NONE' } });
  await phone.expectToast('获取商品信息失败');
  // `test` is the name of the window that `phone.open` made.
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('notes are read in every shape that the server gives them', async ({ phone }) => {
  // User 9 is not the one logged in, so a delete button on these notes can only come from
  // `IS_DEL`.
  const note = { user_id: '9', CRDATE: '2019-03-05 10:00:00' };
  // The first note has its texts as a list and one picture as a string. The second has no texts, a
  // date that can't be read and its pictures in an array.
  phone.answer(`${family}QueryStyleEvaluateService`, () => [
    { ...note, CONTENT_MAP: [{ name: '面料', content: '软' }], PIC_PATH: 'a.jpg', IS_DEL: '1' },
    { ...note, CRDATE: '很久以前', CONTENT_MAP: '', PIC_PATH: ['a.jpg', 'b.jpg'] },
  ]);
  // The scores go past both ends: 7 fills five stars and -1 none. 3.9 is cut to three, while 4.996
  // comes out as five.
  phone.answer(`${family}QueryStyleCommentService`, () =>
    [7, -1, 3.9, 4.996].map((SCORE) => ({ ...note, SCORE, avgscore: 4.666 })),
  );
  const detail = await openDetail(phone);
  const rows = detail.locator('.notes .row');
  // Counts the matches row by row. The selector is handed over as an argument because the inner
  // function runs in the page and can't see this scope.
  const count = (selector: string) => rows.evaluateAll((all, of) => all.map((row) => row.querySelectorAll(of).length), selector);
  await expect(rows).toContainText([/2019年3月5日\s*面料软[^]*删除/, '很久以前']);
  expect(await count('.photo')).toEqual([1, 2]);
  await detail.getByText('商品评价').click();
  await expect(detail.locator('.review-summary .figure')).toHaveText('4.67');
  expect(await count('.icon-star-on')).toEqual([5, 0, 3, 5]);
});

test('in a description nothing acts but a link into the web; pictures and video open', async ({ phone }) => {
  const web = 'https://shop.invalid/a';
  // A telephone link, a web link and an element with a `tap` attribute. Only the web link may do
  // anything.
  phone.backoffice.db.styleSheets[4].sellingPoints = `<a href="tel:110">来电</a> <a href="${web}">官网</a><b tap="addToBill">看看</b>`;
  const detail = await openDetail(phone);
  await detail.getByText('来电').click();
  await expect(detail.getByText('看看')).not.toHaveAttribute('tap');
  const opens = async (tapped: string, window: string) => {
    await detail.locator(tapped).click();
    // The whole list of windows is compared, so one opened by the telephone link would show up
    // here as well.
    await expect.poll(() => phone.windows()).toEqual(['test', window]);
    // Closed again so that the next call finds only its own window. The parameter hides the global
    // `window`, hence `globalThis`.
    await phone.top.evaluate((name) => globalThis.window.phone!.windows.close(name), window);
  };
  await opens('text=官网', web);
  await opens('text=商品视频', 'videowin');
  await opens('.head-goods .row-pic', 'photo_browser');
});

test('matching styles are searched, and a tap beside the picture opens the detail', async ({ phone }) => {
  const { carried, other } = demoGoods(phone);
  const page = await phone.open('html/style/style_allots', { title: '搭配款式', params: { stycolver_id: other.id } });
  const code = await page.locator('.match .row-line > span').first().innerText();
  // The spaces around the code must be cut off before the search, as the field's value shows
  // afterwards.
  await search(page, ` ${code} `);
  await expect(page.locator('.match')).toHaveCount(1);
  await expect(page.locator('.ipt')).toHaveValue(code);
  // A SKU of the same style in the colour that the page shows, so that scanning leads to the same
  // match.
  const { id, barcode } = phone.backoffice.db.skus.find(({ styleId, colorId }) => styleId === code && colorId === other.colorId)!;
  await phone.showCode(barcode);
  await page.getByLabel('扫码').click();
  // The field receives the SKU's id, not the barcode that was scanned.
  await expect(page.locator('.ipt')).toHaveValue(id);
  await expect(page.locator('.match')).toContainText(code);
  await page.locator('.match .row-title').click();
  await expect((await phone.page('html/style/style')).locator('.head-goods')).toContainText(code);
  await phone.back();
  await switchTo(page, carried.name);
  // A search belongs to the colour it was made for, so switching clears the field.
  await expect(page.locator('.ipt')).toHaveValue('');
});
