/*
 * Opens the member's page on a test phone and compares its charts, wallet and yearly care with
 * what the test back office holds. Some tests make real sales there. Others replace the answer of
 * a single service, to fix its values, delay it or let it fail, and put the service's own handler
 * back when a retry should succeed. Answers are replaced before the step that asks for them.
 */
import { findService } from '../../../backoffice/server/service';
import { expect, test } from '../../../tools/testing';
import { goods, PatientClerk } from '../../cashier/fixture';
import { expectChart, newcomer, opened, regular, sell, thisYear } from './fixture';

const address = 'html/vip/index';
const topic = 'keloBrelService.service.vip';
const years = 'keloBrelService.contribution.MamberContributionYearService';
const details = `${topic}.QueryVipDetailMessageService`;

test('a sale shows in the months, the years and the ring', async ({ phone }) => {
  const params = { vip_id: newcomer(phone).id };
  let page = await phone.open(address, { params });
  // Without sales `yearColumns` gives five labelled years with empty values, so only the labels
  // are told, the earliest first.
  await expectChart(page, '.years', [4, 3, 2, 1, 0].map((back) => `${thisYear - back}年`).join('，'));
  // The months differ from the years: the server sends all twelve, each with a sum of 0.
  await expectChart(page, '.months', /^(\S+月 0，?){12}$/);
  await expect(page.locator('.structure')).toHaveText('暂无数据');

  sell(phone, params.vip_id);
  // Opened again, because the first page made its requests before the sale.
  page = await phone.open(address, { params });
  // The four columns that fill up the chart have no label, so they are left out of its name.
  await expectChart(page, '.years', `${thisYear}年 600`);
  await expectChart(page, '.months', /月 600$/);
  // One slice with both pieces; split by colour below, the same pieces make two slices of 1.
  await expectChart(page, '.structure', /^\S+ 2$/);
  // She has bought a single brand, so the brand can't be tapped.
  await expect(page.locator('.brand')).not.toHaveAttribute('tap');
  await page.locator('.query-types').getByText('颜色').click();
  await expectChart(page, '.structure', /^\S+ 1，\S+ 1$/);
  // Years, months, scores and ring. A section without data would have a text in place of its
  // canvas.
  await expect(page.locator('canvas')).toHaveCount(4);
});

test('what the cashier has sold her shows on her page, in edition vuq too', async ({ phone }) => {
  test.slow();
  const [her, sku] = [newcomer(phone), goods(phone)[0]!];
  await new PatientClerk(phone, { code: sku.barcode, member: her.mobile }).sell();
  // The expected sum comes from the bill's first payment, not from the price of the goods.
  const { amount } = phone.backoffice.db.bills.find(({ memberId }) => memberId === her.id)!.payments[0]!;
  const params = { vip_id: her.id };
  let page = await phone.open(address, { params });
  await expectChart(page, '.years', `${thisYear}年 ${amount}`);
  await expectChart(page, '.months', new RegExp(`月 ${amount}$`));
  await expectChart(page, '.structure', /^\S+ 1$/);

  // The same member in another edition, whose page shows the sale as a figure and a recent
  // purchase.
  page = await phone.open(address, { params, edition: 'vuq' });
  await expect(page.locator('.history .figure').nth(1)).toHaveText('1');
  await expect(page.locator('.recent .row-side')).toContainText('1件');
  await page.locator('#tab0 .row', { hasText: sku.styleId }).click();
  await expect((await phone.page('html/style/style')).getByText(sku.styleId).first()).toBeVisible();
});

test('years rise, scores stand in their order, and the ring is that of the last choice', async ({ phone }) => {
  // The later year comes first, to show that the columns get sorted. The field is in capitals, yet
  // the page reads it as `year`.
  phone.answer(years, () => [2024, 2022].map((year) => ({ YEAR: String(year), history_sale_sum: 10.005 })));
  // `vip_f` is 0 and must be told as a bare "F", and the fields stand in another order than the
  // axes.
  phone.answer(`${topic}.VipRfimService`, () => [{ vip_r: 3, vip_f: 0, vip_i: 4.5, vip_m: 2 }]);
  phone.answer(`${topic}.QueryVipConsumptionBrandService`, () =>
    ['甲', '乙'].map((name) => ({ brand_id: name, brand_name: name })),
  );
  // Replaced by the promise's `resolve` once the request for 甲 arrives; calling it lets that
  // answer go.
  let answerLate = () => {};
  phone.answer(`${topic}.QueryVipConsumptionService`, async ({ text }) => {
    // 甲 is the first brand, so the page asks for it unbidden. Its answer waits while 乙 is answered
    // at once.
    if (text('brandId') === '甲') await new Promise<void>((resolve) => (answerLate = resolve));
    return [{ name: text('brandId'), subNums: 12, proportion: 100 }];
  });
  const page = await phone.open(address, { params: { vip_id: '70001' } });
  await expectChart(page, '.years', '2022年 10.01，2024年 10.01');
  await expectChart(page, '.rfim', 'F，R 3，M 2，I 4.5');
  await page.locator('.brand').click();
  await page.locator('.brands').getByText('乙').click();
  await expectChart(page, '.structure', '乙 12');
  // The wait starts before the answer is let go, or the response could pass unnoticed.
  const late = phone.top.waitForResponse(/QueryVipConsumptionService/);
  answerLate();
  await late;
  await expect(page.locator('.brands')).toBeHidden();
  // The answer for 甲 has arrived by now, but 乙 was asked for later and must stay.
  await expectChart(page, '.structure', '乙 12');
});

test('a chart or a balance that failed says so and can be asked for again', async ({ phone }) => {
  const balance = 'MiraBrelService.vip_purse.QueryVipPurseService';
  for (const name of [years, balance]) phone.refuse(name);
  const page = await phone.open(address, { params: { vip_id: newcomer(phone).id } });
  await expect(page.locator('.years')).toContainText('查询会员年消费信息失败');
  await expect(page.locator('.vip-wallet')).toContainText('余额查询失败');
  // The services work again from here on, so the retries below can succeed.
  for (const name of [years, balance]) phone.answer(name, findService(name)!.handler);
  await page.locator('.years').getByText('重试').click();
  await expectChart(page, '.years', /年/);
  await page.locator('.vip-wallet').click();
  await expect(page.locator('.vip-wallet')).toHaveText('0元');
});

test('the wallet waits for her card type, and the 365 care needs her number', async ({ phone }) => {
  const her = regular(phone);
  // Stays undefined until the page has asked for the details, which the poll below waits for.
  let tell: (() => void) | undefined;
  phone.answer(details, () => new Promise((resolve) => (tell = () => resolve([{ viptype_id: '99', care_state: 1 }]))));
  let page = await phone.open(address, { params: { vip_id: her.id, department_id: '102' } });
  await page.getByText('会员钱包').click();
  await expect.poll(() => tell).toBeDefined();
  // The tap came before the card type was known, so no further window is open yet.
  expect(await phone.windows()).toEqual(['test']);
  tell!();
  expect(await opened(phone, 'vip_waill')).toMatchObject({ viptype_id: '99', department_id: '102', rightBtnText: '明细' });
  await phone.back();
  await page.locator('.year-care').click();
  expect(await opened(phone, '365ServiceWin')).toMatchObject({ vip_id: her.id, vip_phone: her.mobile });

  her.mobile = '';
  phone.answer(details, findService(details)!.handler);
  page = await phone.open(address, { params: { vip_id: her.id } });
  // Waits until the figures are there. Before that, a hidden care entry would prove nothing.
  await expect(page.locator('.figure.kdj')).not.toHaveText('-');
  await expect(page.locator('.year-care')).toBeHidden();
});
