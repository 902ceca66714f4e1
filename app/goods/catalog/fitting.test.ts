/*
 * Drives the fitting and analysis pages on a test phone and checks both what the screen shows and
 * which requests were sent. Each test prepares the back office's replies first, by answering,
 * holding or refusing a service, then opens a page and acts as a clerk would. Replies that are
 * held and released later put the pages into the overlaps that matter: a second Enter, a second
 * item, or a change of period while an earlier request is still open.
 */
import { day } from '../../../backoffice/server/days';
import { expect, test } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import { demoGoods, procedures, search } from './fixture';

const registering = `${procedures}Mobile_Input_Fitting`;
const curves = 'com.kelo.app.service.dress.IQueryDressCurveService';

const openFittings = (phone: TestPhone, edition?: string) =>
  phone.open('html/style/style_fitting', { title: '试穿登记', edition });
const openAnalysis = (phone: TestPhone) => phone.open('html/style/style_analysis', { title: '试穿分析' });

test("a fitting and its feedback are kept, and count in today's analysis", async ({ phone }) => {
  const { sku } = demoGoods(phone);
  // Opens the analysis anew for each reading, so the number comes from a fresh load. The test
  // compares two readings, which keeps it independent of fittings that the demo data already
  // holds.
  const count = async () => Number(await (await openAnalysis(phone)).locator('[name="fittingnum"]').innerText());
  const before = await count();

  const page = await openFittings(phone);
  await page.getByText('21-24').click();
  // The spaces around the barcode must not matter, and the box must end up with the SKU's id in
  // place of the barcode.
  await search(page, ` ${sku.barcode} `);
  await phone.expectToast('登记成功');
  await expect(page.locator('#searchKey')).toHaveValue(sku.id);
  // The period 21-24 is sent as one moment of today whose hour is 21, 22 or 23.
  const fit_date = expect.stringMatching(`^${day()} 2[123]:`);
  expect(phone.requests(registering)).toEqual([
    { department_id: '101', fit_date, clerk_id: '3001', clothing_id: sku.id, opr_name: '林静怡' },
  ]);

  const row = page.locator(`[fit_id="${phone.backoffice.db.fittings.at(-1)!.id}"]`);
  await row.click();
  const feedback = await phone.page('html/style/style_fitting_feedback');
  // Nothing is checked or written yet, so saving must only show a hint.
  await feedback.getByText('保存').click();
  await phone.expectToast('请选择试穿效果或填写备注');
  await feedback.getByText('颜色不搭').click();
  await feedback.getByLabel('备注').fill('想要浅色');
  // The first save is refused until mend() is called. The page has to stay open with its entries,
  // because the second save builds on them.
  const mend = phone.refuse(`${procedures}Mobile_Update_FitFeedback`, '');
  await feedback.getByText('保存').click();
  await phone.expectToast('修改试穿反馈信息失败');
  mend();
  await feedback.getByText('尺码偏小').click();
  await feedback.getByText('保存').click();
  await expect(row).toContainText('想要浅色');
  await expect.poll(() => feedback.isDetached()).toBe(true);

  await row.click();
  const again = await phone.page('html/style/style_fitting_feedback', [feedback]);
  // The labels were tapped in the opposite order, so this expects the order of the page and not
  // that of the taps.
  await expect(again.locator('.checked')).toHaveText(['尺码偏小', '颜色不搭']);
  await expect(again.getByLabel('备注')).toHaveValue('想要浅色');
  expect(await count()).toBe(before + 1);
});

test('a second Enter registers nothing, and a failure is told in the terms of the edition', async ({ phone }) => {
  let release = () => {};
  // An empty V_STYLE_ID stands for a code the back office doesn't know. The promise runs its
  // function at once, so release is already the real one when it is called below.
  const unknown = new Promise((resolve) => (release = () => resolve({ V_STYLE_ID: '' })));
  phone.answer('B384', () => unknown);
  phone.refuse(registering, '');
  const page = await openFittings(phone, 'ruvo');
  await search(page, ' ab12 ');
  // The lookup from the first Enter is still open here, so this one must cause neither another
  // lookup nor another registration.
  await page.locator('#searchKey').press('Enter');
  release();
  await phone.expectToast('记录试茶信息失败');
  // The unknown code is registered as it was typed, but trimmed and in capitals: ' ab12 ' becomes
  // AB12.
  await expect(page.locator('#searchKey')).toHaveValue('AB12');
  expect(phone.requests('B384')).toHaveLength(1);
  expect(phone.requests(registering)).toMatchObject([{ clothing_id: 'AB12' }]);
});

test('the next goods wait while the first are being registered', async ({ phone }) => {
  const { sku } = demoGoods(phone);
  const other = phone.backoffice.db.skus.find(({ styleId }) => styleId !== sku.styleId)!;
  const page = await openFittings(phone);
  // With the lookup held, both goods are entered before either can be registered. Afterwards they
  // must be registered one by one, in the order of entry.
  const late = phone.hold('B384');
  await search(page, sku.id);
  await search(page, other.id);
  late();
  await expect.poll(() => phone.requests(registering).map(({ clothing_id }) => clothing_id)).toEqual([sku.id, other.id]);
  await expect(page.locator('#searchKey')).toHaveValue(other.id);
});

test('each record of the summary is shown', async ({ phone }) => {
  phone.answer('com.kelo.app.service.dress.IQueryDressInDateService', () => [{ fittingnum: 3 }, { fittingnum: 4 }]);
  await expect((await openAnalysis(phone)).locator('[name="fittingnum"]')).toHaveText(['3', '4']);
});

test("no period shows another's chart, and each curve is asked for once", async ({ phone }) => {
  // Only today's curve, timetype 0, is held. Its reply arrives after the week was chosen, and must
  // not take the week's place.
  const release = phone.hold(curves, ({ text }) => text('timetype') === '0');
  const page = await openAnalysis(phone);
  const chart = page.locator('.chart :is(canvas, svg)');
  const asked = () => phone.requests(curves).map(({ timetype }) => timetype);
  await page.getByText('本周').click();
  release();
  await expect(chart).toBeVisible();
  expect(asked()).toEqual(['0', '1']);

  // From here on a new request would bring an empty curve. The charts of today and the week can
  // thus only come from replies the page has kept, and the list of requests grows just by the
  // month's.
  phone.answer(curves, () => []);
  await page.getByText('本月').click();
  await expect(page.locator('.chart')).toHaveText('暂无数据');
  await expect(chart).toHaveCount(0);
  for (const period of ['今日', '本周']) {
    await page.getByText(period).click();
    await expect(chart).toBeVisible();
  }
  expect(asked()).toEqual(['0', '1', '2']);

  // The week starts on Sunday: on a Wednesday getDay() is 3, so day(-3) is the Sunday before. The
  // slices take month and day out of a date such as 2024-05-12, giving 05 and 12.
  const sunday = day(-new Date().getDay());
  await expect(page.locator('.dates')).toContainText(`${sunday.slice(5, 7)}月${sunday.slice(8)}号~`);
  await page.getByText('销量最高').click();
  await expect
    .poll(() => phone.requests('com.kelo.app.service.dress.FittingTotalService'))
    .toContainEqual({ depot_id: '101', timetype: '1', sorttype: '1', pageindex: '1', pagesize: '10' });
});
