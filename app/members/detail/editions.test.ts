/*
 * Opens the member page in several editions against a test phone and checks what is shown, which
 * windows open and which requests are sent. The records come from the backoffice tables that the
 * phone carries, and the tests change these tables directly to create a case. The request lists
 * grow during a test, so the expected counts and ids depend on the order of the taps before them.
 */
import type { Frame } from '@playwright/test';
import '../../core/ui/fixture';
import { expect, test } from '../../../tools/testing';
import { expectChart, opened, regular, thisYear } from './fixture';

const address = 'html/vip/index';
const brands = 'com.kelo.app.service.tag.GetBrandCompanyService';
const tags = 'com.kelo.app.service.vip.QeryVipLableListService';
const tab = (page: Frame, name: string) => page.locator('.vektab').getByText(name).click();
const tiles = (page: Frame) => page.locator('.options .vek-grid-item-text:visible');

test('ruvo: everybody has all operations, points are plain, and the balance is hidden', async ({ phone }) => {
  // Object.assign writes into the record found in the backoffice table, so the empty phone number
  // and the points have to be set before the page opens.
  const her = Object.assign(regular(phone), { mobile: '', points: 12345.678 });
  const page = await phone.open(address, { edition: 'ruvo', user: 'office', params: { vip_id: her.id } });
  await expect(tiles(page)).toHaveCount(11);
  // The points are shown without separators or a unit, and 12345.678 is rounded to 12345.68.
  await expect(page.locator('.figure.vip_score')).toHaveText('12345.68');
  await expect(page.locator('.vip-extend-title')).toHaveText('专属茶艺师:');
  await expect(page.getByText('会员钱包')).toBeVisible();
  await expect(page.locator('.vip-wallet')).toBeHidden();
  // The entry can be tapped although the member has no phone number, because this edition allows
  // it without one. The number comes from the window's parameters, which hold no vip_phone here,
  // so an empty one is passed on.
  await page.locator('.year-care').click();
  expect(await opened(phone, '365ServiceWin')).toMatchObject({ vip_phone: '' });
});

test('dral: each row of chips keeps its own choice, and leaving tells the list', async ({ phone }) => {
  const vip_id = regular(phone).id;
  const list = await phone.open('html/trial/openers', { edition: 'dral', user: 'office' });
  // Listening starts before the member window opens, and the promise is awaited only after that
  // window is left. Awaiting it here would block the test.
  const told = list.evaluate(() => new Promise((resolve) => core.VekApiUI.addEventCallback('upImg', resolve)));
  await list.evaluate(
    (id) => core.VekApiUI.openWindow('base', 'vip_detail', { content: 'html/vip/index', vip_id: id, editable: '0' }),
    vip_id,
  );
  const page = await phone.page(address);
  const pane = page.locator('.vektabcontent.active');
  await expect(tiles(page)).toHaveCount(11);
  await expect(page.locator('.entries')).toBeHidden();
  await page.locator('.figure.vip_score').click();
  // The query holds the member's id without a depot_id. The tap on the points before it opens no
  // window, as the list of windows near the end confirms.
  expect(phone.requests('keloBrelService.service.vip.QueryVipDetailMessageService')).toEqual([{ vip_id }]);

  // Empties the table but keeps its rows, so that the same companies can be put back for the
  // second visit to the tab.
  const companies = phone.backoffice.db.brandCompanies.splice(0);
  await tab(page, '标签');
  await expect(pane).toHaveText('无数据');
  expect(phone.requests(tags)).toEqual([]);
  phone.backoffice.db.brandCompanies.push(...companies);
  await tab(page, '标签');
  await expect(pane).toContainText('穿衣风格');
  await pane.getByText(companies[1]!.name).click();
  await expect(pane).toContainText('偏好面料');
  await tab(page, '维护纪录');
  await expect(pane.locator('.checked')).toHaveText('日常维护');
  await tab(page, '标签');
  await expect(pane).toContainText('偏好面料');
  // The first company, 41, is asked for when the tab opens with companies, 42 after the tap on the
  // second one, and 42 again on return. The choice thus outlives a visit to the care tab, whose
  // own chip stays on its first entry.
  expect(phone.requests(tags).map(({ dict_group_id }) => dict_group_id)).toEqual(['41', '42', '42']);
  // There are three visits to the tab but two requests: the empty answer is asked for again, the
  // filled one is reused.
  expect(phone.requests(brands)).toHaveLength(2);
  expect(phone.requests('MiraBrelService.vip_purse.QueryVipPurseService')).toEqual([]);

  expect(await phone.windows()).toEqual(['test', 'vip_detail']);
  await phone.back();
  expect(await told).toEqual({ vip_id });
});

test('the earlier page counts its wardrobe from 0, and all its tabs ask with the chosen brand', async ({ phone }) => {
  const wardrobe = 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_VipWardrobe';
  phone.answer('keloBrelService.contribution.MamberContributionService', () => []);
  const page = await phone.open('html/vip/manage', { params: { vip_id: regular(phone).id, concern: '0' } });
  // An array makes this check the number and the order of the tiles as well as their texts.
  await expect(tiles(page)).toHaveText([
    '打电话',
    '发短信',
    '发微信',
    '取消关注',
    '积分换劵',
    '返单计划',
    '感动计划',
    '专属档案',
  ]);
  await expect(page.locator('.figure.vip_retail_sums')).toHaveText(/^[\d.]+$/);
  await expect(page.locator('.months-title')).toHaveText(`月消费（${thisYear}）`);
  // The pattern fixes January and December at 0 and leaves the months between them unchecked.
  await expectChart(page, '.months', /^一月 0，.*十二月 0$/);
  await expect(page.locator('#tab0 .row').first()).toBeVisible();
  // No brand has been chosen yet, so dict_group_id is empty.
  expect(phone.requests(wardrobe)[0]).toMatchObject({ pageIndex: '0', dict_group_id: '' });
  await tab(page, '标签');
  await page.getByText('北巷品牌公司').click();
  await tab(page, '备注');
  await expect(page.locator('#tab3 .row')).toHaveCount(2);
  // The brand was chosen in the tags tab, yet the remarks tab asks with its id, 42. The array also
  // demands exactly one request.
  expect(phone.requests('keloBrelService.service.vip.QueryVipRemarksService')).toMatchObject([{ dict_group_id: '42' }]);
  expect(phone.requests('keloBrelService.service.vip.QueryVipDetailMessageService')).toEqual([]);
});
