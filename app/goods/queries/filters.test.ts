/*
 * Drives the goods filter and the seller page in a test phone, and checks both what is shown and
 * which parameters reach the server. The goods filter is opened through `askGoodsFilter` and hands
 * its answer to the page that opened it; the seller page opens its own filter panel and turns the
 * choices into requests. `expectSent` waits for the latest request to match, so a check has to
 * come before the action that sends the next one.
 */
import { day } from '../../../backoffice/server/days';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { chip, expectSent } from './fixture';

const kinds = 'keloBrelService.clothing.QueryKindClassFilterService';
const sellers = 'com.kelo.app.service.market.QueryGoodMarketService';

async function askGoodsFilter(phone: TestPhone, filters: object) {
  const opener = await phone.open('html/trial/hello');
  // Not awaited, because the answer comes only when the panel is confirmed. It is returned inside
  // an object for the same reason: an async function that returned the bare promise would wait for
  // it, and the test could never reach the panel.
  const answer = opener.evaluate((given) => core.VekApiUI.ask({ url: 'html/style/search_filter', params: given }), { filters });
  return { panel: await phone.page('html/style/search_filter'), answer };
}

test('the kinds of the goods filter follow its brands, and are answered by name', async ({ phone }) => {
  const { panel, answer } = await askGoodsFilter(phone, { stock_query: '1', month: '9' });
  await chip(panel, '大类', '配饰').click();
  await chip(panel, '品牌', '织野').click();
  await chip(panel, '品牌', '沐禾').click();
  await expectSent(phone, kinds, { depot_id: '101', brand_ids: '1,2' });
  await chip(panel, '大类', '外套').click();
  await expect(chip(panel, '大类', '配饰')).toHaveCount(0);
  // The panel was opened with `stock_query` '1', so this tap takes the choice back and the answer
  // holds ''.
  await chip(panel, '库存', '有库存商品').click();
  await panel.getByText('确定').click();
  const chosen = await answer;
  expect(chosen).toMatchObject({ stock_query: '', brandGroupSub: '1,2', styleClass: '外套', month: '' });
  // `toMatchObject` ignores further keys, so their number is checked separately: filters without a
  // choice are answered too.
  expect(Object.keys(chosen)).toHaveLength(12);
});

test('a reset brings back the kinds of all brands', async ({ phone }) => {
  const { panel, answer } = await askGoodsFilter(phone, { brandGroupSub: '1', styleClass: '外套' });
  await expect(chip(panel, '大类', '外套')).toHaveClass(/checked/);
  await panel.getByText('重置').click();
  await expect(chip(panel, '大类', '配饰')).toBeVisible();
  await expect(chip(panel, '品牌', '织野')).not.toHaveClass(/checked/);
  // One request came from opening the panel, the other from the reset.
  expect(phone.requests('keloBrelService.clothing.QueryClothingStyleFilterService')).toHaveLength(2);
  await panel.getByText('确定').click();
  // The joined text is empty only if no filter has kept a value.
  expect(Object.values(await answer).join('')).toBe('');
});

test('the filters of a block that has failed stay in force', async ({ phone }) => {
  // Refused before the panel opens, so that its first request for the kinds already fails.
  phone.refuse(kinds);
  const { panel, answer } = await askGoodsFilter(phone, { styleClass: '外套' });
  await expect(panel.getByText('重试')).toBeVisible();
  await chip(panel, '品类', '通勤').click();
  await panel.getByText('确定').click();
  expect(await answer).toMatchObject({ styleClass: '外套', category: '1' });
});

test('sellers are asked for by area, kind, discount and period; a discount above 1 is refused', async ({ phone }) => {
  const page = await phone.open('html/style/smooth_unsalable', { title: '畅平销' });
  // Both ends count: from 13 days ago until today makes 14 days.
  await expectSent(phone, sellers, { depot_type: '0', sale_type: '0', hideDateCustom: '0', date_beg: day(-13), date_end: day() });
  for (const [name, depot_type] of Object.entries({ 杭州: '1', 华东区: '3', 全国: '2' })) {
    await page.locator('.vektab', { hasText: name }).click();
    await expectSent(phone, sellers, { depot_type });
  }
  await page.getByText('平销款').click();
  const panel = await phone.opened('html/style/smooth_filter', () => page.getByText('筛选').click());
  // The first range is accepted and 0.456 is rounded to 0.46. The second is refused because of the
  // 8, so the panel must still show 0.46 ~ 0.9 after both rounds.
  for (const range of [
    ['0.456', '0.9'],
    ['0.5', '8'],
  ]) {
    // The lookahead passes over "自定义时间段", which begins with the same word but belongs to the
    // period.
    const dialog = await phone.opened('html/UI/modal_dialog_input', () => panel.getByText(/^自定义(?!时)/).click());
    for (const [at, rate] of range.entries()) await dialog.locator('.ipt').nth(at).fill(rate);
    await dialog.getByText('确定').click();
    await expect(panel.locator('.said b')).toHaveText('0.46 ~ 0.9');
  }
  await phone.expectToast('请输入0到1之间的数字');
  await chip(panel, '销售周期', '近30天').click();
  await panel.getByText('确定').click();
  await expectSent(phone, sellers, { sale_type: '1', discount_beg: '0.46', discount_text: '自定义', date_beg: day(-29) });
  await expect(page.locator('.filter-line')).toHaveText('0.46-0.9折，近30天');
});

test('a period with a name ends today, also on a page that was left open over night', async ({ phone }) => {
  const service = 'com.kelo.app.service.market.QueryGoodMarketService';
  // Fixes what the page reads as the current time, while its timers go on running. The offset
  // makes the moment independent of the time zone of the machine that runs the test.
  const at = (time: string) => phone.top.clock.setFixedTime(new Date(`${time}+08:00`));
  await at('2025-03-31T20:00:00');
  const page = await phone.open('html/style/smooth_unsalable', { title: '畅平销' });
  await expectSent(phone, service, { date_beg: '2025-03-18', date_end: '2025-03-31' });
  await at('2025-04-01T08:00:00');
  // The page isn't opened again, so this request has the new dates only if they are worked out
  // when it is sent: 13 days before April 1 is March 19.
  await page.getByText('平销款').click();
  await expectSent(phone, service, { date_beg: '2025-03-19', date_end: '2025-04-01' });
  const panel = await phone.opened('html/style/smooth_filter', () => page.getByText('筛选').click());
  await expect(chip(panel, '销售周期', '近14天')).toHaveClass(/checked/);
});

test('edition vuq offers neither the nation nor a period of one’s own, also after a reset', async ({ phone }) => {
  const page = await phone.open('html/style/smooth_unsalable', { title: '畅平销', edition: 'vuq' });
  await expect(page.locator('.vektab')).toHaveText(['本店', '杭州', '华东区']);
  const panel = await phone.opened('html/style/smooth_filter', () => page.getByText('筛选').click());
  await chip(panel, '销售周期', '近90天').click();
  await expect(panel.getByText('自定义时间段')).toHaveCount(0);
  await panel.getByText('重置').click();
  await panel.getByText('确定').click();
  // The 90 days chosen above must be gone: the reset leads back to the 14 days.
  await expectSent(phone, sellers, { hideDateCustom: '1', discount_text: '0.8-1', date_text: '近14天', date_beg: day(-13) });
});

test('areas that could not be had are asked for again, and the chosen tab stays chosen', async ({ phone }) => {
  // The returned function ends the refusal.
  const mend = phone.refuse('keloBrelService.depotsale.QueryCityDownService');
  const page = await phone.open('html/style/smooth_unsalable', { title: '畅平销' });
  await expect(page.locator('.vektab')).toHaveText(['本店', '全国']);
  await page.getByText('全国').click();
  await expectSent(phone, sellers, { depot_type: '2' });
  mend();
  await page.locator('.areas-failed').getByText('重试').click();
  await expect(page.locator('.vektab')).toHaveText(['本店', '杭州', '华东区', '全国']);
  await expect(page.locator('.vektab.active')).toHaveText('全国');
  await expect(page.locator('.list .row').first()).toBeVisible();
  await expect(page.getByText('重试')).toHaveCount(0);
  // One request each for the opening, the tap on "全国" and the retry. A '0' at the end would mean
  // that redrawing the tabs had lost the choice.
  expect(phone.requests(sellers).map(({ depot_type }) => depot_type)).toEqual(['0', '2', '2']);
});
