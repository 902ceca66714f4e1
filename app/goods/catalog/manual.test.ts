/*
 * Checks the product manual, the pop-up with a SKU's stock and the list of other stores. The tests
 * open pages on a simulated phone, tap as a user would, and compare what is shown with the back
 * office's data or with the requests sent. Some hold back, refuse or replace a service's answers,
 * to try late, failed and odd ones. `hold` and `refuse` return the function that ends their
 * effect.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { stockOf } from '../../../backoffice/goods/shelves';
import { expect, reply, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { answered, demoGoods, usual } from './fixture';

const platform = 'MiraBrelService.PlatformService';
const styles = 'MiraBrelService.clothing.QueryClothingDetailService';
const stocks = 'MiraBrelService.clothing.QueryClothingStockByStyleOrClothingService';

const figure = (page: Frame, name: string) => page.locator(`[name="${name}"]`);
/**
 * Picks the log entries of one platform action. Logs are requests too and may come later than what
 * is seen on the page, so the tests poll for them.
 */
const logs = (phone: TestPhone, action: string) =>
  phone.requests('MiraBrelService.Common.AddRequestLogService').filter(({ service_sub_code }) => service_sub_code === action);

/**
 * Gives a store but no colour or size, so the tests choose these themselves.
 */
function openPopUp(phone: TestPhone, edition: string) {
  const params = { style_id: demoGoods(phone).style.id, depot_id: '101', department_user_id: 'HZ01' };
  return phone.open('html/popover/choose_sku', { edition, params });
}

test("a printed code opens the manual and its SKU's stock, which leads to the company's other stores", async ({ phone }) => {
  const { db } = phone.backoffice;
  const { style, carried, sku, stock, sizeName } = demoGoods(phone);
  const tab = await phone.open('html/index_style', { title: '商品', edition: 'tkw' });
  // Eight more digits follow the SKU's id, as on a printed label, and the SKU must be found all
  // the same.
  await tab.locator('.ipt').pressSequentially(`${sku.id}00000042`);
  await expect(figure(await phone.page('html/style/style'), 'style_name')).toHaveText(style.name + style.id);
  await expect(tab.locator('.ipt')).toHaveValue('');

  const popUp = await phone.page('html/popover/choose_sku');
  await expect(popUp.locator('.filter .checked:visible')).toHaveText([carried.name, sizeName]);
  await expect(figure(popUp, 'nation_stock')).toHaveText(/^\d+$/);
  await expect(figure(popUp, 'nation_stock_text')).toHaveText('O2O');
  await expect(figure(popUp, 'depot_stock')).toHaveText(String(stock.free));
  await expect(popUp.locator('#colors > :not(.sold-out)')).toHaveText([carried.name]);
  // Read before the tap, to be compared with the sum over the stores below.
  const company = Number(await figure(popUp, 'company_stock').innerText());

  await figure(popUp, 'company_stock').click();
  const stores = await phone.page('html/popover/dealer_depot_stock');
  // A store without free stock isn't expected in the list, as 0 counts as false here.
  const others = db.stores.filter(({ id, companyId }) => id !== '101' && companyId === '11' && stockOf(db, id, sku.id).free);
  await expect(stores.locator('.list .row')).toHaveCount(others.length);
  const counts = await stores.locator('.list .figure').allInnerTexts();
  // The sum starts with the own store's free stock, since the list leaves that store out: 3 of its
  // own and 2 and 4 elsewhere must make a company figure of 9.
  expect(counts.reduce((sum, count) => sum + Number(count), stock.free)).toBe(company);
  // The list must match in length too, so each action has to be logged exactly once.
  for (const action of ['getSKUByBarcodes', 'getO2OStock', 'getQarnCropStoreStock'])
    await expect.poll(() => logs(phone, action)).toMatchObject([{ state: '1', req_data: expect.stringContaining(action) }]);
});

test("the home tab's scan opens the manual alone, and unknown codes are told and logged", async ({ phone }) => {
  const tab = await phone.open('html/index_style', { title: '商品', edition: 'tkw' });
  // Calls the handler that the page has registered, in place of a real scan.
  const scan = (code: string) => tab.evaluate((one) => (window as any).core.registry.getPrintCode(one, true), code);
  await scan('1234567890');
  await phone.expectToast('系统无此条码信息');
  await expect(tab.locator('.ipt')).toHaveValue('');
  const mend = phone.refuse(platform, '服务器忙');
  await scan('9'.repeat(22));
  await phone.expectToast('查询条码信息失败');
  mend();
  await scan('9'.repeat(22));
  // Three codes have been scanned by now, but exactly two entries are expected, both with state 0.
  await expect.poll(() => logs(phone, 'getSKUByBarcodes')).toMatchObject([{ state: '0' }, { state: '0' }]);

  await scan(`${demoGoods(phone).sku.id}00000042`);
  const manual = await phone.page('html/style/style');
  await expect(manual.getByText('基本信息')).toBeVisible();
  await expect(manual.locator('.figures:visible, .by-sku:visible')).toHaveCount(0);
  // It isn't enough that the figures are hidden: the stock mustn't have been asked for at all.
  expect(phone.requests(stocks)).toEqual([]);
});

for (const user of ['clerk', 'office']) {
  test(`the home tab's tile opens the manual of a scanned label, for the ${user}`, async ({ phone }) => {
    const { style, sku } = demoGoods(phone);
    await phone.start({ user, edition: 'tkw' });
    // The goods tab reads the code, although it is out of sight.
    await phone.page('html/index_style');
    await (await phone.page('html/index_my')).getByText('产品手册').click();
    await phone.showCode(`${sku.id}00000042`);
    await expect(figure(await phone.page('html/style/style'), 'style_name')).toHaveText(style.name + style.id);
  });
}

test('the manual shows codes as they are, asks again after a failure, and finds the code of its store', async ({ phone }) => {
  const { style } = demoGoods(phone);
  // Values that careless formatting would spoil: leading zeros, a third decimal, several kinds of
  // line break, and a blank and a repeated picture.
  const sent = {
    style_origin: '0012',
    style_jprice: '3.456',
    mianliao: '棉\r\n麻↵丝\n毛\n绒\n绸',
    imgList: 'a.jpg,,a.jpg,b.jpg',
  };
  let calls = 0;
  // The first answer holds no style, which brings up the question about a retry. The second is the
  // usual one with the values above laid over it.
  phone.answer(styles, (ask) => (calls++ ? { ...(usual(styles, ask) as object), ...sent } : {}));
  const mend = phone.refuse(stocks, '服务器忙');
  // Without a size the pop-up doesn't open by itself, and without a store code the page has to
  // look that up.
  const params = { style_id: style.id, color_id: '004', depot_id: '102' };
  const manual = await phone.open('html/style/style', { title: '商品详情', edition: 'tkw', params });
  await reply(phone, '获取商品信息失败，是否重试?', '重试');
  await expect(figure(manual, 'style_origin')).toHaveText('产地0012');
  await expect(figure(manual, 'style_jprice')).toHaveText('¥3.46');
  // Both \r\n and the sign ↵ must come out as a single line break.
  expect(await figure(manual, 'mianliao').locator('b').innerText()).toBe('棉\n麻\n丝\n毛\n绒\n绸');
  await expect(manual.locator('.slide')).toHaveCount(2);
  await manual.locator('button:visible', { hasText: '展开全部' }).click();
  await expect(manual.getByText('收起')).toBeVisible();

  // A failed request shows a dash, which can't be mistaken for a stock of 0.
  await expect(figure(manual, 'depot_stock')).toHaveText('-');
  mend();
  await manual.getByText('重试').click();
  await expect(figure(manual, 'depot_stock')).toHaveText(/^\d+$/);
  await manual.locator('.by-sku').click();
  // HZ02 can only come from the lookup, as the parameters name nothing but store 102.
  await expect.poll(() => phone.requests(platform)[0]).toMatchObject({ action: 'getQarnStock', storeNo: 'HZ02' });
  expect(calls).toBe(2);
});

test("what is tapped before the style's stock arrives stays chosen", async ({ phone }) => {
  const { carried } = demoGoods(phone);
  // Holds back the stock of the whole style, which is asked for without a colour. Requests for a
  // chosen colour pass.
  const release = phone.hold(platform, ({ text }) => text('action') === 'getQarnStock' && !text('colorNo'));
  const popUp = await openPopUp(phone, 'tkw');
  for (const name of [carried.name, 'XL']) await popUp.getByText(name, { exact: true }).click();
  // Makes sure that the choice was made before the style's stock came. Otherwise the test would
  // prove nothing.
  await expect(popUp.locator('.sold-out')).toHaveCount(0);
  release();
  await expect(popUp.locator('#colors .sold-out')).toHaveCount(2);
  await expect(popUp.locator('.filter .checked:visible')).toHaveText([carried.name, 'XL']);
});

test("nothing is marked sold out where stock per colour isn't known, and a former size's figures come too late", async ({
  phone,
}) => {
  const { carried, sku, stock, sizeName } = demoGoods(phone);
  // Answers for anything but the final SKU are held, so they arrive after the newer one.
  const release = phone.hold(stocks, ({ text }) => text('clothing_id') !== sku.id);
  const popUp = await openPopUp(phone, 'base');
  for (const name of [carried.name, sizeName]) await popUp.getByText(name, { exact: true }).click();
  await expect(figure(popUp, 'nation_stock')).toHaveText(/^\d+$/);
  release();
  await answered(popUp);
  // This edition's figure is compared with what is on hand, whereas the tkw edition's above is
  // compared with the free stock.
  await expect(figure(popUp, 'depot_stock')).toHaveText(String(stock.onHand));
  await expect(popUp.locator('.sold-out')).toHaveCount(0);
});

test('a platform that fails is not taken for an empty shelf', async ({ phone }) => {
  phone.answer(platform, () => Promise.reject(new Refusal('平台维护中')));
  const popUp = await openPopUp(phone, 'tkw');
  // Declining the retry must leave a message and a dash, with no colour or size marked as sold
  // out.
  await reply(phone, '获取库存信息失败，是否重试?', '取消');
  await expect(popUp.getByText('获取库存或销量失败')).toBeVisible();
  await expect(figure(popUp, 'depot_stock')).toHaveText('-');
  await expect(popUp.locator('.sold-out')).toHaveCount(0);
});

test("the company's stores need a position, and may come as one record or one whole list", async ({ phone }) => {
  const store = { storeName: '武汉店', storeNo: 'WH01', availableNum: 1.256, distance: 0 };
  const open = () => phone.open('html/popover/dealer_depot_stock', { title: '库存', edition: 'tkw', params: { style_id: 'A' } });
  // One bare record instead of a list. Its 1.256 is shown as 1.26.
  phone.answer(platform, () => store);
  await expect((await open()).locator('.list')).toHaveText(/^\s*武汉店（WH01）\s*1.26可用库存\s*$/);

  phone.answer(platform, () => Array.from({ length: 15 }, () => store));
  const whole = await open();
  await expect(whole.locator('.list .row')).toHaveCount(15);
  // With the whole list in one answer, no notice about further rows may remain.
  await expect(whole.locator('.load-more')).toHaveCount(0);

  await phone.top.evaluate(() => window.phone!.simulated.position(null));
  await expect((await open()).getByText('获取位置信息失败')).toBeVisible();
  // One request for each of the first two openings. The third had no position and so must not have
  // asked.
  expect(phone.requests(platform)).toHaveLength(2);
});
