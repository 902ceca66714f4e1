/*
 * Operates the date strip, the sort headers and the search icons of a trial page by taps, then
 * compares the dates that the strip has kept and the calls that the page has noted. Where the
 * expected ranges depend on today, the clock is fixed first.
 */
import type { Frame } from '@playwright/test';
import { expect, test } from '../../../tools/testing';

const address = 'html/trial/widgets';
const choiceOf = (page: Frame) =>
  page.evaluate(() => {
    const { _d_chooseDateType: type, _d_begdate: start, _d_enddate: end } = core.VekApiUI;
    return [type, start, end];
  });
const notesOf = (page: Frame) => page.evaluate(() => core.Vek.eval('notes'));
const strip = (page: Frame) => page.locator('.common-date-types-con');

test('the tabs of the date strip stand for ranges, which may have to end today', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-03-31T08:00:00+08:00'));
  // 31 March 2025 is a Monday, so the week begins today and runs into April. Single days are shown
  // with slashes, whole periods with hyphens.
  const whole = [
    ['昨日', '2025-03-30', '2025-03-30', '2025/03/30'],
    ['今日', '2025-03-31', '2025-03-31', '2025/03/31'],
    ['本周', '2025-03-31', '2025-04-06', '2025-03-31 ~ 2025-04-06'],
    ['本月', '2025-03-01', '2025-03-31', '2025-03-01 ~ 2025-03-31'],
    ['本年', '2025-01-01', '2025-12-31', '2025-01-01 ~ 2025-12-31'],
  ];
  // Here the week's end, 2025-04-06, is cut to 2025-03-31. Such a range no longer counts as a
  // whole period, so its text has slashes.
  const cut = [
    ['本周', '2025-03-31', '2025-03-31', '2025/03/31 ~ 2025/03/31'],
    ['本年', '2025-01-01', '2025-03-31', '2025/01/01 ~ 2025/03/31'],
  ];
  const page = await phone.open(address);
  for (const [endToday, cases] of [
    ['1', cut],
    ['', whole],
  ] as const) {
    // The strip reads the attribute at each tap, so one open page serves both lists.
    await page.locator('.common-tabs').evaluate((row, value) => row.setAttribute('endToday', value), endToday);
    for (const [tab, start, end, text] of cases) {
      await strip(page).getByText(tab, { exact: true }).click();
      expect((await choiceOf(page)).slice(1), tab).toEqual([start, end]);
      await expect(strip(page).locator('.date-types-txt')).toHaveText(text);
    }
  }
});

test('one edition counts its years from April', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-03-31T23:59:00+08:00'));
  const page = await phone.open(address, { edition: 'tkw' });
  // If the strip had to end today, the second year would stop at 2025-04-01 instead of 2026-03-31.
  await page.locator('.common-tabs').evaluate((row) => row.removeAttribute('endToday'));
  await strip(page).getByText('本年').click();
  expect(await choiceOf(page)).toEqual(['5', '2024-04-01', '2025-03-31']);
  await phone.top.clock.setFixedTime(new Date('2025-04-01T00:00:01+08:00'));
  await strip(page).getByText('本年').click();
  expect(await choiceOf(page)).toEqual(['5', '2025-04-01', '2026-03-31']);
});

test('the last tab asks for a range, and gives way again when none is chosen', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-06-12T08:00:00+08:00'));
  const page = await phone.open(address);
  const custom = strip(page).getByLabel('选择日期');
  await strip(page).getByText('本月').click();
  // The month ends on the 12th, not the 30th, because this strip has to end today.
  const month = ['3', '2025-06-01', '2025-06-12'];

  await custom.click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('取消').click();
  // The tap had already moved the active mark to the last tab. Cancelling moves it back, and the
  // kept dates were never touched.
  await expect(strip(page).getByText('本月')).toHaveClass(/active/);
  expect(await choiceOf(page)).toEqual(month);

  await custom.click();
  const picker = await phone.page('html/UI/datechoose_pop');
  expect(await picker.evaluate(() => device.page.params)).toMatchObject({
    range_start: month[1],
    range_end: month[2],
    enddate: '2025-06-12',
  });
  await picker.getByText('10日').click();
  await expect(picker.locator('.range')).toContainText('2025-06-10');
  await picker.getByText('确定').click();
  await expect(strip(page).locator('.date-types-txt')).toHaveText('2025/06/10 ~ 2025/06/12');
  expect(await choiceOf(page)).toEqual(['4', '2025-06-10', '2025-06-12']);
  // The `true` means that the tab wasn't active before the tap; the cancelled attempt had made the
  // month active again.
  expect((await notesOf(page)).at(-1)).toEqual(['4', true]);
});

test('a page opens on the dates that it was given', async ({ phone }) => {
  // At the start, type 4 keeps the given dates and opens no picker. The range lies in the past, so
  // ending today can't cut it and no fixed clock is needed.
  const page = await phone.open(address, { params: { dateType: '4', begDate: '2025-01-02', endDate: '2025-01-05' } });
  expect(await choiceOf(page)).toEqual(['4', '2025-01-02', '2025-01-05']);
  await expect(strip(page).locator('.date-types-txt')).toHaveText('2025/01/02 ~ 2025/01/05');
  expect(await notesOf(page)).toEqual([['4', true]]);
});

test('sort headers turn round at the second tap; icons hand over the text', async ({ phone }) => {
  const page = await phone.open(address);
  // Drops the call that the date strip made when the page opened.
  await page.evaluate(() => void core.Vek.eval('notes').splice(0));
  for (const name of ['金额', '金额', '销量', '销量']) await page.locator('.order-item', { hasText: name }).click();
  // 销量 isn't active at its first tap, which therefore reports its direction as it stands, 1. The
  // second tap turns it to 0.
  expect(await notesOf(page)).toEqual([['0'], ['1'], ['1'], ['0']]);

  await page.evaluate(() => {
    core.Vek.eval('notes').splice(0);
    core.Brel.on('OrderClick', core.Vek.eval('note'));
    // The icons work although they are drawn late, because the document listens for the taps. With
    // "false" as its function, 停用 calls neither a function nor the hook.
    core.$('<i class="custom-order">价格</i><i class="custom-order" onOrderClick="false">停用</i>').appendTo(document.body);
  });
  for (const name of ['价格', '停用', '价格']) await page.getByText(name, { exact: true }).click();
  await page.getByPlaceholder('款号').fill('A25');
  await page.locator('.search-ico').click();
  // 价格 has no direction at first, so it begins with 0 and turns to 1. The tap on 停用 between them
  // leaves no note.
  expect(await notesOf(page)).toEqual([['0'], ['1'], ['A25']]);
  await page.locator('.delete-ico').click();
  await expect(page.getByPlaceholder('款号')).toHaveValue('');
});
