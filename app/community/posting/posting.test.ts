/*
 * Drives the pages for posting photos, choosing goods, filtering stores and picking promotions,
 * and checks what reaches the back office or the opener. The tests open a page on `phone`, act as
 * the user would, and then compare toasts, requests, stored records or the window's answer.
 * `phone.refuse`, `phone.lose` and `phone.answer` change how a service replies, so they have to be
 * called before the step that sends the request. Checks on the newest request are mostly polled,
 * because a tap returns before the request is out.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { day } from '../../../backoffice/server/days';
import { addPhoto, choose, expect, reply, tapAgain, test, typeIn } from '../../../tools/testing';

const saving = 'keloBrelService.service.photoShow.SavePCPhotoShowService';
const goodsList = 'keloBrelService.service.clothing.ClothingDecaliListQueryService';
const storeList = 'com.kelo.app.service.comment.FilterDeptByCityService';
const posting = { title: '上传美照', params: { rightBtnText: '预览' } };

const save = (page: Frame) => tapAgain(page.getByRole('button', { name: '保存' }));

// Saving is tried with the text missing and then with the photo missing, so the order of the two
// toasts is part of what is checked.
test('a clerk looks at her post, and publishes it', async ({ phone }) => {
  const page = await phone.open('html/user/photoshow_add', posting);
  await expect(page.locator('.vek-op.checked:visible')).toHaveText('配饰');
  await page.getByText('女装').click();
  await save(page);
  await phone.expectToast('说点什么吧');
  // The blanks around the text must be gone in the preview's record: ' 橱窗新款 ' is stored and sent
  // as '橱窗新款'.
  await page.getByLabel('内容').fill(' 橱窗新款 ');
  await save(page);
  await phone.expectToast('请选择图片');
  await addPhoto(phone, page, '照片 1');

  const header = await phone.page('base');
  const preview = await phone.opened('html/user/photoshow', () => header.getByText('预览').click());
  await expect(preview.getByText('橱窗新款')).toBeVisible();
  // A preview must not upload anything; photos go up only when the post is saved.
  expect(phone.requests('UploadFile')).toEqual([]);
  await phone.back();

  // The refusal has no message, so the page has to fall back on its own wording. It holds for one
  // request, which lets the second save succeed.
  phone.refuse(saving, '', 1);
  await save(page);
  await phone.expectToast('新增美照晒晒失败');
  await save(page);
  await phone.expectToast('保存成功');
  // The page closes itself some time after the toast, hence the polling.
  await expect.poll(() => page.isDetached()).toBe(true);
  // Two saves need just one upload: the path from the refused attempt is used again.
  expect(phone.requests('UploadFile')).toHaveLength(1);
  const show = phone.backoffice.db.photoShows.at(-1)!;
  expect(show).toMatchObject({ userId: '3001', text: '橱窗新款', official: false, styleColorIds: [] });
  // `toEqual` compares the whole request, so an additional or missing field fails the test too.
  expect(phone.requests(saving).at(-1)).toEqual({
    title: ' ',
    content: '橱窗新款',
    status: '1',
    type: '1',
    brandGroupCode: 'W',
    stycolverIds: '',
    imgUrls: show.photos[0],
    user_id: '3001',
    departmentId: '101',
    source: '1',
  });
});

// The first save never reaches the server, so nothing is stored and the page can only say that it
// may have worked. The second is stored but its answer is lost, and the page must then find the
// post by itself.
test('a post whose answer is lost is found among the own ones, and not sent twice', async ({ phone }) => {
  const posts = () => phone.backoffice.db.photoShows.filter(({ text }) => text === '橱窗新款').length;
  const page = await phone.open('html/user/photoshow_add', posting);
  await page.getByLabel('内容').fill('橱窗新款');
  await addPhoto(phone, page, '照片 1');
  phone.lose(saving, 'request');
  await save(page);
  await phone.expectToast('没有收到答复，可能已经成功');
  phone.lose(saving, 'answer');
  await save(page);
  // After a doubtful save the page asks before it sends again. The reply here agrees.
  await reply(phone, '仍要再提交一次吗');
  await phone.expectToast('保存成功');
  await expect.poll(() => page.isDetached()).toBe(true);
  // One post proves both halves: the lost request left none, and the lost answer didn't lead to
  // another sending.
  expect(posts()).toBe(1);
});

// The brand groups fail to load once, so there is nothing to choose and saving is held back.
// Tapping the failure text loads them, and only then can the post go out.
test('head office publishes officially, once its brand groups have come', async ({ phone }) => {
  phone.refuse('com.kelo.kav.app.service.menu.QueryBrandGroupCodeService', '系统繁忙', 1);
  const page = await phone.open('html/user/photoshow_add', { ...posting, user: 'office' });
  await page.getByLabel('内容').fill('官方搭配');
  await save(page);
  await phone.expectToast('请选择品牌集合');
  await page.getByText('系统繁忙，点击重新获取').click();
  await page.getByText('男装').click();
  await page.getByText('官方').click();
  await addPhoto(phone, page, '照片 1');
  await save(page);
  await phone.expectToast('保存成功');
  expect(phone.backoffice.db.photoShows.at(-1)).toMatchObject({ text: '官方搭配', official: true });
});

test('photos keep their order when one goes up later, or go without it', async ({ phone }) => {
  let uploads = 0;
  // These are numbers of upload calls, not of photos. Call 1 is photo 1 and fails, call 2 is photo
  // 2 and succeeds; call 3 is photo 1 again and fails, call 4 brings it through.
  const failing = [1, 3];
  phone.answer('UploadFile', () =>
    failing.includes(++uploads) ? Promise.reject(new Refusal('文件太大')) : `Style/${uploads}.jpg`,
  );
  // Each save is refused, which keeps the page open for another try with the same photos.
  phone.answer(saving, () => Promise.reject(new Refusal('稍后再试')));
  const page = await phone.open('html/user/photoshow_add', posting);
  await page.getByLabel('内容').fill('两张照片');
  for (const name of ['照片 1', '照片 2']) await addPhoto(phone, page, name);
  await save(page);
  await reply(phone, '有图片上传失败，是否继续提交？', '继续提交');
  await phone.expectToast('稍后再试');
  await save(page);
  await reply(phone, '有图片上传失败，是否继续提交？', '重新上传');
  await phone.expectToast('稍后再试');
  // The first save goes without photo 1 and sends only 'Style/2.jpg'. In the second, photo 1 has
  // become 'Style/4.jpg' and stands first again, although it was uploaded last.
  expect(phone.requests(saving).map(({ imgUrls }) => imgUrls)).toEqual(['Style/2.jpg', 'Style/4.jpg,Style/2.jpg']);
});

// The page is opened from a share, with one item already linked. Once that is deleted, a post
// without goods is turned down, so the clerk has to choose some.
test('shared goods are linked to the post, with others that the clerk chooses', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [given, other] = db.styleColors;
  const params = { ...posting.params, enterType: 'share_shop', stycolver_id: given!.id };
  const page = await phone.open('html/user/photoshow_add', { ...posting, params });
  await expect(page.locator('.styles .row')).toHaveCount(1);
  await page.getByLabel('内容').fill('分享好物');
  await page.locator('.styles').getByLabel('删除').click();
  await save(page);
  await phone.expectToast('请先关联商品');

  await page.getByText('女装').click();
  const chooser = await phone.opened('html/user/photoshow_style', () => page.getByText('选择商品').click());
  // Finds a row by its position in the back office's data, so the list must show the goods in that
  // same order.
  const row = (id: string) => chooser.locator('.list .row').nth(db.styleColors.findIndex((one) => one.id === id));
  for (const { id } of [given!, other!]) await row(id).click();
  await chooser.getByText('筛选').click();
  // If no brand group is chosen, the goods can be chosen all the same.
  await expect(chooser.locator('.brands .checked')).toHaveText('女装');
  // Clearing the tick makes the chooser hand back an empty brand group. The posting page must keep
  // its own choice, 女装, all the same.
  await chooser.locator('.brands .checked').click();
  await phone.back();
  await expect(page.locator('.styles .row')).toHaveCount(2);
  await expect(page.locator('.brands .checked')).toHaveText('女装');

  const again = await phone.opened('html/user/photoshow_style', () => tapAgain(page.getByText('选择商品')));
  // Both goods come back ticked because the posting page passes its choice on to the chooser.
  await expect(again.locator('.list .row.checked')).toHaveCount(2);
  // The first ticked row is `given`, as it precedes `other` in the data. This leaves `other` as
  // the one that is stored below.
  await again.locator('.list .row.checked').first().click();
  await phone.back();
  await expect(page.locator('.styles .row')).toHaveCount(1);
  await addPhoto(phone, page, '照片 1');
  await save(page);
  await phone.expectToast('保存成功');
  expect(db.photoShows.at(-1)!.styleColorIds).toEqual([other!.id]);
});

test('goods are found by brand group, kind, order, text and code', async ({ phone }) => {
  const page = await phone.open('html/user/photoshow_style', { title: '选择商品', params: { brand_group: 'M' } });
  // Waits until the newest request for goods holds the wanted values. Fields that aren't named are
  // ignored.
  const sent = (wanted: Record<string, string>) => expect.poll(() => phone.requests(goodsList).at(-1)).toMatchObject(wanted);
  await expect(page.locator('.list .row').first()).toBeVisible();
  // The page passes numbers, but the requests hold them as strings, so the expected values are
  // strings too.
  const first = { pageindex: '1', pagesize: '10', brand_id: 'M', query_type: '0', order_by: '4', order_type: '1', styname: '' };
  expect(phone.requests(goodsList)[0]).toMatchObject(first);
  await page.getByText('价格').click();
  await sent({ order_by: '2', order_type: '1' });
  // The chosen order is also kept on the phone, under the name that the page gives to its sort
  // bar.
  expect(await phone.top.evaluate(() => window.phone!.store.get('index_style_order'))).toBe('{"order_by":"2","order_type":"1"}');
  await page.getByText('筛选').click();
  await page.getByText('有库存的商品').click();
  await page.getByText('女装').click();
  await page.getByRole('button', { name: '确定' }).click();
  // M comes ticked from the page's parameters and the tap adds W, which makes 'M,W'. Nothing is
  // sent until the panel is confirmed.
  await sent({ brand_id: 'M,W', query_type: '2' });
  await typeIn(page.locator('.ipt'), 'wtx');
  // The typed text goes out in capitals, and a text search leaves kind and order alone.
  await sent({ styname: 'WTX', query_type: '2', order_by: '2' });
  const sku = phone.backoffice.db.skus[0]!;
  await page.getByLabel('扫码').click();
  await phone.showCode(sku.barcode);
  // The barcode is turned into a style's id before the search, and the kind falls back from 2 to
  // 0.
  await sent({ styname: sku.styleId, query_type: '0' });
  await expect(page.locator('.list .row').first()).toContainText(sku.styleId);
});

// With no chips to read, the page must not take the empty panel for an empty choice: 'M' from the
// parameters is still sent.
test('the given brand group counts although the server offers none to choose from', async ({ phone }) => {
  phone.answer('keloBrelService.service.clothing.DepotByBrandGroupQueryService', () => []);
  const page = await phone.open('html/user/photoshow_style', { title: '选择商品', params: { brand_group: 'M' } });
  await expect(page.locator('.list .row').first()).toBeVisible();
  await page.getByText('筛选').click();
  await page.getByText('有库存的商品').click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect.poll(() => phone.requests(goodsList).at(-1)).toMatchObject({ query_type: '2', brand_id: 'M' });
});

// Three rounds tell the answers apart: all stores of a city, no store after a new search, and
// every store there is. The last two both have empty `ids`, so `filter_type` alone separates them,
// with 1 for none and 0 for every one.
test('a filter answers the stores that are ticked, or that all are meant', async ({ phone }) => {
  const { db } = phone.backoffice;
  const city = db.cities.find(({ name }) => name === '杭州')!;
  const wanted = db.stores.filter(({ kind, cityCode }) => kind === 'store' && cityCode === city.code);
  const opener = await phone.open('html/trial/openers');
  async function ask() {
    // The frames that exist already are noted, so that the lookups below find the new window and
    // not one from an earlier round.
    const former = phone.top.frames();
    // Not awaited, because the promise settles only when the filter is confirmed. It is returned
    // inside an object for the same reason: an async function that returned it bare would wait for
    // it.
    const answer = opener.evaluate(() => {
      const footer_file = 'html/templates/photoshow_filter_footer';
      const params = { title: '筛选', content: 'html/user/photoshow_filter', footer_file };
      return core.VekApiUI.ask({ url: 'base', name: 'filter', inWindow: true, eventName: 'doDepotSelected', params });
    });
    const page = await phone.page('html/user/photoshow_filter', former);
    const footer = await phone.page('base', former);
    const tap = (button: string) => footer.getByText(button, { exact: true }).click();
    return { answer, page, footer, tap };
  }

  const ofCity = await ask();
  await ofCity.page.getByText('全部城市').click();
  await choose(phone, '杭州');
  await expect.poll(() => phone.requests(storeList).at(-1)).toMatchObject({ city_code: city.code });
  await ofCity.tap('全选');
  await expect(ofCity.page.locator('.vek-op').first()).toHaveClass(/checked/);
  // This text is only typed: no search for it has run, so it doesn't change the choice.
  await ofCity.page.locator('.ipt').fill('静安');
  await ofCity.tap('确定');
  // Each id is followed by a comma, the last one too: '101' and '102' would give '101,102,'.
  const ids = wanted.map(({ id }) => `${id},`).join('');
  expect(await ofCity.answer).toEqual({ ids, filter_type: 1, city_code: city.code });

  // Unticking one store ends "all", and the footer's tick must go with it. The search then draws
  // its store without a tick, so nothing is left to hand over.
  const single = await ask();
  await single.tap('全选');
  await single.page.locator('.vek-op').first().click();
  await expect(single.footer.locator('.foot-bar .tick')).not.toHaveClass(/checked/);
  await typeIn(single.page.locator('.ipt'), '静安');
  await expect(single.page.locator('.vek-op')).toHaveText(['上海静安店']);
  await single.tap('确定');
  expect(await single.answer).toEqual({ ids: '', filter_type: 1, city_code: '' });

  const every = await ask();
  await every.tap('全选');
  await every.tap('确定');
  expect(await every.answer).toEqual({ ids: '', filter_type: 0, city_code: '' });
});

// The picker is opened with the promotions that the back office returns for store 101, then
// confirmed, declined and cancelled in turn.
test('a share carries the promotions that run in the store today', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await phone.open('html/trial/openers');
  const ask = () =>
    page.evaluate(async (photoshow_id) => {
      // This function runs in the page and can't see the test's variables, so the id of the photo
      // show is passed in as an argument.
      const service = 'keloBrelService.salespromotionservice.QueryDepotSalesPromotionsService';
      const { data: sales } = await core.VekApi.invoke(service, { depot_id: '101', photoshow_id });
      return core.VekApiUI.ask({ url: 'html/user/pro_list', params: { sales } });
    }, db.photoShows[0]!.id);
  // A promotion without an end date runs on, and one that ends today still counts.
  const running = db.promotions.filter(({ begin, end }) => begin <= day() && (!end || end >= day()));

  const chosen = ask();
  const picker = await phone.page('html/user/pro_list');
  await expect(picker.locator('.filter-title b')).toHaveText(running.map(({ name }) => name));
  await picker.getByRole('button', { name: '确定' }).click();
  await phone.expectToast('请选择促销活动');
  for (const mode of ['满额减', '第二件半价']) await picker.getByText(mode).click();
  await tapAgain(picker.getByRole('button', { name: '确定' }));
  // Saying no to the question leaves the picker open with both modes ticked, so the next tap can
  // confirm the same choice.
  await reply(phone, '您确定要执行所选的促销活动吗?', '取消');
  await tapAgain(picker.getByRole('button', { name: '确定' }));
  await reply(phone, '您确定要执行所选的促销活动吗?');
  expect(await chosen).toEqual([
    { p0742_id: '74201', promotions_id: '7301', mode_id: '1000' },
    { p0742_id: '74203', promotions_id: '7302', mode_id: '1301' },
  ]);

  // An empty list means sharing without promotions, while `undefined` means that the share is
  // called off.
  for (const [button, answer] of [
    ['不参加促销', []],
    ['关闭', undefined],
  ] as const) {
    const given = phone.top.frames();
    const declined = ask();
    const next = await phone.page('html/user/pro_list', given);
    // A tap beside the dialog must not close it; the button that is clicked next would otherwise
    // be gone.
    await next.locator('.dialog-mask').click({ position: { x: 5, y: 5 } });
    await next.getByRole('button', { name: button }).click();
    expect(await declined).toEqual(answer);
  }
});
