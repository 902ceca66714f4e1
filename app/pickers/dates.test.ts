import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** Opens a pop-up as a page of the app does. The answer is awaited later, because the test has to choose first. */
async function ask(phone: TestPhone, member: string, options: object, address: string, edition?: string) {
  const opener = await phone.open('html/trial/openers', { title: '试用', edition });
  const answer = opener.evaluate(([name, given]) => (window as any).core.VekApiUI[name](given), [member, options] as const);
  return { opener, answer, popUp: await phone.page(`html/UI/${address}`) };
}

const askDate = (phone: TestPhone, options: object) => ask(phone, 'showDateChoose', options, 'datechoose_pop');
const wheel = (page: Frame, name: string) => page.getByRole('listbox', { name });
const chosen = (page: Frame, name: string) => wheel(page, name).locator('[aria-selected=true]');

async function turn(page: Frame, name: string, text: string): Promise<void> {
  await wheel(page, name).getByRole('option', { name: text }).click();
  await expect(chosen(page, name)).toHaveText(text);
}

test('the chosen day stays when month and year are turned; where there is none, the last one shows', async ({ phone }) => {
  const { answer, popUp } = await askDate(phone, { date: '2025-01-31', enddate: '2026-03-30' });
  for (const [name, text, day] of [
    ['月', '02月', '28日'],
    ['月', '03月', '31日'],
    ['年', '2026年', '30日'],
    ['日', '03日', '03日'],
    ['月', '02月', '03日'],
    ['年', '1991年', '03日'],
  ] as const) {
    await turn(popUp, name, text);
    await expect(chosen(popUp, '日')).toHaveText(day);
  }
  await popUp.getByText('确定').click();
  expect(await answer).toMatchObject({ date: '1991-02-03', year: '1991', month: '02', day: '03' });
});

test('at the end of a year, pages that plan ahead offer days of the next one', async ({ phone }) => {
  await phone.top.clock.setFixedTime('2025-12-29T12:00:00+08:00');
  for (const [address, field, shown] of [
    ['html/vip/addplan', '执行时间', '2026-12-29'],
    ['html/clerk/quit', '离职日期', '2026-12-29'],
    ['html/order/allocation/add', '发货日期', '2026-12-29'],
    ['html/depot/depot_arrange', '2025年12月', '2026年12月'],
    ['html/target/year', '2025年', '2026年'],
  ] as const) {
    const page = await phone.open(address, { user: 'manager', params: { vip_id: '5001', clerk: { CLERK_ID: '3001' } } });
    const picker = await phone.opened('html/UI/datechoose_pop', () => page.getByText(field, { exact: true }).click());
    await turn(picker, '年', '2026年');
    await picker.getByText('确定').click();
    await expect(page.getByText(shown, { exact: true }), address).toBeVisible();
  }
});

test('a range has two ends, and the end is not the earlier one', async ({ phone }) => {
  const { answer, popUp } = await askDate(phone, { range: '1', must: '1', range_start: '2025-03-05', enddate: '2025-12-31' });
  await popUp.getByText('确定').click();
  await expect(phone.top.getByText('结束日期不能为空')).toBeVisible();
  await turn(popUp, '月', '02月');
  await popUp.getByText('确定').click();
  await expect(phone.top.getByText('结束日期不能小于开始日期')).toBeVisible();
  await turn(popUp, '月', '04月');
  await popUp.getByText('确定').click();
  expect(await answer).toMatchObject({ start: '2025-03-05', end: '2025-04-05', date: '' });
});

test('a part of a date comes back with the parts that had no wheel', async ({ phone }) => {
  for (const [options, part, text, date] of [
    [{ type: 'year_mon', date: '2025-03-31' }, '月', '02月', '2025-02-28'],
    [{ type: 'year', date: '2025-03-31' }, '年', '2024年', '2024-03-31'],
    [{ type: 'date_day', range: 0, month: 3, day: 29 }, '月', '02月', '02-29'],
    [{ type: 'datetime', date: '2025-03-31 09:05' }, '分', '06分', '2025-03-31 09:06'],
  ] as const) {
    const { answer, popUp } = await askDate(phone, options);
    await turn(popUp, part, text);
    await popUp.getByText('确定').click();
    expect.soft((await answer).date).toBe(date);
  }
});

test('a period that goes on into the next year ends on the last day that can be chosen', async ({ phone }) => {
  await phone.top.clock.setFixedTime('2026-12-28T12:00:00+08:00');
  const options = { range: 1, range_start: '2026-12-28', range_end: '2027-01-03', range_end_selected: 1, enddate: '2026-12-28' };
  const { answer, popUp } = await askDate(phone, options);
  await popUp.getByText('确定').click();
  expect(await answer).toMatchObject({ start: '2026-12-28', end: '2026-12-28' });
});

test('the wheels offer what the opener allows', async ({ phone }) => {
  await phone.top.clock.setFixedTime('2025-12-30T12:00:00+08:00');
  for (const [options, part, ends] of [
    [{}, '年', ['1900年', '2025年']],
    [{ beginyear: 2020, date: '2027-01-01' }, '年', ['2020年', '2027年']],
    [{ range: 1, range_start: '2025-12-29', range_end: '2026-01-04' }, '年', ['1900年', '2026年']],
    [{ begdate: '2025-03-15', date: '2025-03-20' }, '日', ['15日', '31日']],
    [{ type: 'date_day', date: '2025-02-10' }, '日', ['01日', '29日']],
    [{ type: 'datetime', beginhour: 9, endhour: '21' }, '时', ['09时', '21时']],
  ] as const) {
    const { answer, popUp } = await askDate(phone, options);
    const texts = await wheel(popUp, part).getByRole('option').allTextContents();
    expect.soft([texts[0], texts.at(-1)], JSON.stringify(options)).toEqual(ends);
    await popUp.getByText('取消').click();
    expect(await answer).toBeUndefined();
  }
});

test("an opener's own button answers its word in place of a date", async ({ phone }) => {
  const buttons = [
    { text: '不限', onclick: 'any' },
    { text: '选好了', onclick: 'getdate' },
  ];
  for (const [text, answered] of [
    ['不限', { val: 'any', date: '' }],
    ['选好了', { date: '2025-03-05' }],
  ] as const) {
    const { answer, popUp } = await askDate(phone, { date: '2025-03-05', buttons });
    await expect(popUp.getByRole('button')).toHaveText(['不限', '选好了']);
    await popUp.getByText(text).click();
    expect(await answer).toMatchObject(answered);
  }
});

const presets = (items: object[], more = {}) => ({ isDteType: true, range: '1', items, ...more });

test('a date preset answers its days', async ({ phone }) => {
  for (const [now, type, more, answered, edition] of [
    ['2024-03-05', '9', {}, { start: '2024-02-28', end: '2024-03-05' }],
    ['2024-03-31', '8', {}, { start: '2024-02-01', end: '2024-02-29' }],
    ['2024-03-31', '8', { range: '0' }, { date: '2024-02-29' }],
    ['2024-03-31', '2', {}, { start: '2024-03-25', end: '2024-03-31' }],
    ['2024-05-10', '3', { endToday: '1' }, { start: '2024-05-01', end: '2024-05-10' }],
    ['2025-03-15', '5', {}, { start: '2025-01-01', end: '2025-12-31' }],
    ['2025-03-15', '0', { endToday: '1' }, {}],
    ['2025-03-15', '5', {}, { start: '2024-04-01', end: '2025-03-31' }, 'tkw'],
    ['2025-04-01', '5', {}, { start: '2025-04-01', end: '2026-03-31' }, 'tkw'],
  ] as const) {
    await phone.top.clock.setFixedTime(`${now}T12:00:00+08:00`);
    const options = presets([{ type, value: 'x', name: '预设' }], more);
    const { answer, popUp } = await ask(phone, 'showChooseMenuPop', options, 'choose_menu_pop', edition);
    await popUp.getByText('预设').click();
    expect.soft(await answer, `${type} on ${now}`).toMatchObject({ type, value: 'x', name: '预设', ...answered });
  }
});

test("a preset of one's own asks for the dates, and a way back leads to the presets", async ({ phone }) => {
  const items = [
    { type: '4', value: '4', name: '自定义' },
    { type: '7', value: '7', name: '某一天' },
    { type: 'x', name: '未知' },
  ];
  const { answer, popUp } = await ask(phone, 'chooseDateType', { range: '1', items }, 'choose_menu_pop');
  await popUp.getByText('未知').click();
  await popUp.getByText('某一天').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('取消').click();
  await popUp.getByText('自定义').click();
  await (await phone.page('html/UI/datechoose_pop')).getByText('确定').click();
  expect((await answer).name).toMatch(/^(\d\d\/\d\d) - \1$/);
});

test('wheels answer what they were given', async ({ phone }) => {
  const cities = [
    { value: '', valueText: '不限' },
    { value: '1', valueText: '广州' },
  ];
  const items = [
    { name: 'hour', value: '08', items: ['07', '08', '09'] },
    { name: 'city', items: cities },
    { name: 'none', items: [] },
  ];
  const { answer, popUp } = await ask(phone, 'showBottomChooseMenuPop', { items }, 'choose_select_pop');
  await turn(popUp, 'city', '广州');
  await wheel(popUp, 'hour').press('ArrowDown');
  await expect(chosen(popUp, 'hour')).toHaveText('09');
  await popUp.getByText('确定').click();
  expect(await answer).toEqual({ hour: '09', city: cities[1] });
});

test('a month is gone through day by day and by its name', async ({ phone }) => {
  const page = await phone.open('html/UI/datepick_pop', { params: { date: '2015-03-31' } });
  await page.getByLabel('上个月').click();
  // This February fills exactly four weeks.
  await expect(page.locator('.day')).toHaveCount(28);
  await expect(page.locator('.day.active')).toHaveText('28');
  await page.getByText('2015年2月').click();
  const picker = await phone.page('html/UI/datechoose_pop');
  await turn(picker, '月', '05月');
  await picker.getByText('确定').click();
  await expect(page.getByText('2015年5月')).toBeVisible();
  await expect(page.locator('.day.disabled')).toHaveCount(5 + 6);
  await page.getByText('15', { exact: true }).click();
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2015-05-15');
  await page.locator('.day').last().click();
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2015-06-06');
  // The arrows go on from the month that was chosen, and mark the day that was first marked in it.
  await page.getByLabel('上个月').click();
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2015-04-28');
});
