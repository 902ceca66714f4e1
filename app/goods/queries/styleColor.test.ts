/*
 * Tests the pages about one colour of a style: counting, stock with sales, and the members who
 * collected it. Their common thread is what stays on screen when the colour changes, the list is
 * pulled down or a service fails. otherColor picks a second colour of the same style and
 * chooseColor switches to it, after which the tests compare the figures shown with the requests
 * sent. Failures are switched on with phone.refuse, which still records the request and returns a
 * function that ends them.
 */
import type { Frame } from '@playwright/test';
import { takeStock } from '../../../backoffice/goods/shelves';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { expectSent, stocked } from './fixture';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const sales = 'com.kelo.app.service.sale';

function otherColor(phone: TestPhone): string {
  const { sku } = stocked(phone);
  // The version must match as well as the style. find takes the first hit, so repeated calls in a
  // test name the same colour as long as the records stay the same.
  return phone.backoffice.db.styleColors.find(
    ({ id, styleId, versionId }) => styleId === sku.styleId && versionId === sku.versionId && id !== sku.styleColorId,
  )!.id;
}

/**
 * Needs the list of colours to be folded and leaves it folded, so it can be called again. The wait
 * in between keeps the tap from coming before the list is open.
 */
async function chooseColor(page: Frame, id: string): Promise<void> {
  await page.getByText('其他颜色').click();
  await expect(page.locator('.product-head .slide-ico')).toHaveClass(/dw/);
  await page.locator(`.color[stycolver_id="${id}"]`).click();
  await expect(page.locator('.product-head .slide-ico')).not.toHaveClass(/dw/);
}

test('counts add up, and outlast a look at a colour whose stock fails', async ({ phone }) => {
  const { ids } = stocked(phone);
  const service = `${procedures}/Mobile_Output_StockByStyleColor`;
  const page = await phone.open('html/style/count_num', { params: ids });
  const total = page.locator('.sum-table-sumrow .sku-num');
  await page.locator('input.sku-num').first().fill('2');
  // Three clicks on the second size add 3 to the 2 typed for the first, hence the total of 5.
  await page.getByLabel('增加').nth(1).click({ clickCount: 3 });
  await expect(total).toHaveText('5');

  phone.refuse(service);
  await chooseColor(page, otherColor(phone));
  await expect(page.locator('.head-goods')).toContainText(otherColor(phone));
  // No digit may stand before the retry: the counts of the first colour must not show under the
  // second.
  await expect(page.locator('.skus')).toHaveText(/^[^\d]*重试$/);
  await chooseColor(page, ids.stycolver_id);
  await expect(total).toHaveText('5');
  // Two requests for three looks: the first colour comes back from what the page kept, although
  // the service fails by now. The pull that follows does ask again, and its failure must not cost
  // the counts.
  expect(phone.requests(service)).toEqual(
    [ids.stycolver_id, otherColor(phone)].map((id) => ({ stycolver_id: id, depot_code: '101' })),
  );
  await phone.pull();
  await phone.expectToast('获取库存信息失败');
  await expect(total).toHaveText('5');
});

test('no figure of one colour stands beside another’s, and a promotion is for the one that is shown', async ({ phone }) => {
  const { ids } = stocked(phone);
  const page = await phone.open('html/style/style_stock_manage', { params: ids, user: 'manager' });
  await expect(page.locator('.chart canvas')).toBeAttached();

  const mendHead = phone.refuse(`${procedures}/Mobile_Output_StyleColorListDetail`);
  await chooseColor(page, otherColor(phone));
  // If the head of the new colour cannot be had, the whole change is dropped. The old colour
  // stays, and its blocks are not asked for again, hence the single request below.
  await expect(page.locator('.head-goods')).toContainText(ids.stycolver_id);
  expect(phone.requests(`${sales}.QueryStyCoInfoService`)).toHaveLength(1);

  mendHead();
  const menders = ['QueryStyCoInfoService', 'QuerySalesInfoService', 'QuerySaleAndStockService'].map((name) =>
    phone.refuse(`${sales}.${name}`),
  );
  await chooseColor(page, otherColor(phone));
  await expect(page.locator('.failed')).toHaveCount(3);
  // Once the head has changed, a block that fails must go empty, since its old figures would
  // belong to the other colour.
  await expect(page.locator('.sum-table-sumrow, .situation .figure, .chart')).toHaveCount(0);
  for (const mend of menders) mend();
  await page.locator('.situation').getByText('重试').click();
  await expect(page.locator('.situation')).toContainText('累计销售');
  await page.getByText('申请促销').click();
  await expectSent(phone, `${sales}.AddSalesApplyService`, { stycolver_id: otherColor(phone) });
});

test('the blocks of one page tell of the same stock, also after it was pulled down', async ({ phone }) => {
  const { ids, sku } = stocked(phone);
  const page = await phone.open('html/style/style_stock_manage', { params: ids });
  const stocks = async () => {
    const total = page.locator('.sum-table-sumrow .sum-table-col').nth(1);
    // Reads the same stock from two blocks that are loaded by separate services.
    return Promise.all([total, page.locator('.situation .figure').nth(2)].map((figure) => figure.innerText()));
  };
  const [held, same] = await stocks();
  expect(same).toBe(held);
  // Changes the records behind the page's back. With 7 pieces held, both blocks must read 5 after
  // the pull.
  takeStock(phone.backoffice.db, '101', sku.id, 2);
  await phone.pull();
  const left = String(Number(held) - 2);
  await expect.poll(stocks).toEqual([left, left]);
  for (const name of ['QueryStyCoInfoService', 'QuerySalesInfoService', 'QuerySaleAndStockService'])
    phone.refuse(`${sales}.${name}`);
  // The header of the former pull may still be there.
  await expect(async () => {
    await phone.pull();
    // One toast for each refused service. If the pull did not take, this gives up after three
    // seconds and the block around it pulls again.
    await expect.poll(async () => (await phone.toasts()).length, { timeout: 3000 }).toBe(3);
  }).toPass();
  // Unlike after a change of colour, the old figures may stay here, as they are still those of the
  // colour shown.
  expect(await stocks()).toEqual([left, left]);
  await expect(page.locator('.chart canvas')).toBeAttached();
});

test('a promotion request that the server leaves unanswered is no success', async ({ phone }) => {
  // An empty reply is neither a success nor a refusal, so the message has to leave the outcome
  // open.
  phone.answer(`${sales}.AddSalesApplyService`, () => new Response(''));
  const page = await phone.open('html/style/style_stock_manage', { params: stocked(phone).ids, user: 'manager' });
  await page.getByText('申请促销').click();
  await phone.expectToast('没有收到答复，可能已经成功');
});

test('members show as the server tells them, and a refused collection changes nothing', async ({ phone }) => {
  const services = 'keloBrelService.service_collection';
  // The first member has no flag, so the message decides; the third has one, and its '0' outweighs
  // 已收藏. An empty last visit and 暂无时间信息 both read 未消费, and a notice takes the place of the
  // birthday.
  phone.answer(`${services}.CollectionMyClothingQueryService`, () => [
    { vip_id: '1', msg: '已收藏', birthday: '1990-03-05', lastdayMsg: '' },
    { vip_id: '2', is_collect: '2', vip_notices: '沉睡', lastdayMsg: '3天前' },
    { vip_id: '3', IS_COLLECT: '0', msg: '已收藏', lastdayMsg: '暂无时间信息' },
  ]);
  phone.refuse(`${services}.CollectionMyClothingDelService`);
  const page = await phone.open('html/style/vip_collection', { params: { stycolver_id: 'S1' } });
  await expect(page.locator('.row')).toHaveText([
    /生日03月05日\s+未消费\s+已收藏/,
    /沉睡\s+3天前\s+收藏/,
    /无生日日期\s+未消费\s+收藏/,
  ]);
  await page.getByText('已收藏').click();
  await expectSent(phone, `${services}.CollectionMyClothingDelService`, { vip_id: '1', user_id: '3001', style_id: '' });
  await phone.expectToast('取消收藏失败');
  await page.locator('.ipt').fill(' 王 ');
  await page.getByText('筛选').click();
  // The refused removal must leave the mark as it was.
  await expect(page.getByText('已收藏')).toBeVisible();
  await page.getByText('本月生日').click();
  await expectSent(phone, `${services}.CollectionMyClothingQueryService`, { Iscollection: '5', vip_name: '王' });
});
