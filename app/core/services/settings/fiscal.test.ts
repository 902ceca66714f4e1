/*
 * Checks the calendar ranges and the list of years from inside an opened page, with the server's
 * answers replaced by fixed ones. The answers are set before the page opens, the calls run through
 * `core` in the page, and the recorded requests then show what was loaded and what was shared.
 */
import { expect, test } from '../../../../tools/testing';

const service = 'MiraBrelService.background.fiscalYear.QueryFiscalYearSettingService';

test('periods are those of the calendar where the company has no books of its own', async ({ phone }) => {
  phone.answer(service, () => []);
  const page = await phone.open('html/trial/hello');
  const ranges = await page.evaluate(async () => {
    const { date } = core.Brel;
    // Both spellings of January give the key "2 2024-01-01", so they share one request, and the
    // later call for that month gets the kept promise.
    await Promise.all([date.getMonthRange('2024-01-01'), date.getMonthRange('2024-01')]);
    return Promise.all([
      date.getWeekRange('2024-05-15'),
      date.getMonthRange('2024-01'),
      date.getYearRange(2024),
      date.getInfos({ date: '2024', type: 3 }),
      date.getDateInfo('20240301'),
    ]);
  });
  expect(ranges).toEqual([
    { is_fiscal: '0', start: '2024-05-12', end: '2024-05-18', weekNum: 20 },
    { is_fiscal: '0', start: '2024-01-01', end: '2024-01-31', days: 31 },
    { is_fiscal: '0', start: '2024-01-01', end: '2024-12-31', days: 366 },
    { is_fiscal: '0', start: '2024-01-01', end: '2024-12-31', days: 366 },
    { is_fiscal: '0', start: '2024-03-01', end: '2024-03-01', days: 1 },
  ]);
  // Seven calls make four requests, because `getYearRange(2024)` and `getInfos` also share a key.
  // A day and a week both ask with query type 2.
  expect(
    phone
      .requests(service)
      .map(({ query_type, query_date }) => `${query_type} ${query_date}`)
      .sort(),
  ).toEqual(['0 2024', '1 2024-01', '2 2024-03-01', '2 2024-05-15']);
});

test('a fiscal month names its weeks once, also those that reach into the next', async ({ phone }) => {
  const row = (date: string, week: string[], month: string[]) => ({
    year_date: date,
    week_num: week[0],
    week_beg: week[1],
    week_end: week[2],
    month_num: month[0],
    month_beg: month[1],
    month_end: month[2],
  });
  const [first, second] = [
    ['18', '2024-04-28', '2024-05-04'],
    ['19', '2024-05-05', '2024-05-11'],
  ];
  const may = ['5', '2024-04-28', '2024-05-25'];
  phone.answer(service, () => [row('2024-05-03', first, may), row('2024-05-04', first, may), row('2024-05-05', second, may)]);
  const page = await phone.open('html/trial/hello');
  const [month, week] = await page.evaluate(() =>
    Promise.all([core.Brel.date.getMonthRange('2024-05'), core.Brel.date.getWeekRange('2024-05-05')]),
  );
  // `days` counts the three rows, but the days of a week or month come from its own bounds: 28
  // April to 25 May is a difference of 27, plus one.
  expect(month).toMatchObject({
    is_fiscal: '1',
    date: '2024-05',
    start: '2024-05-03',
    end: '2024-05-05',
    days: 3,
    weeks: [
      { week_num: '18', start: '2024-04-28', end: '2024-05-04', days: 7 },
      { week_num: '19', days: 7 },
    ],
    monthes: [{ month_num: '5', start: '2024-04-28', end: '2024-05-25', days: 28 }],
  });
  // A week takes its bounds from the last row, here week 19, although the same answer begins with
  // week 18.
  expect(week).toMatchObject({ start: '2024-05-05', end: '2024-05-11' });
});

test('days and years are counted from today', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2024-03-01T10:00:00+08:00'));
  phone.answer('mira-service-mobile/api/mobile/vip/date', () => 3);
  const page = await phone.open('html/trial/hello');
  // 2024 is a leap year, so the day before 1 March is 29 February. The first year is 2024 less the
  // answered 3.
  expect(await page.evaluate(async () => [core.GetDateStr(-1), await core.getYearsRange(), await core.getYearsRange()])).toEqual([
    '2024-02-29',
    [2021, 2024],
    [2021, 2024],
  ]);
  expect(await page.evaluate(() => core.VekApi._year_range_str)).toBe('2021,2024');
  expect(phone.requests('mira-service-mobile/api/mobile/vip/date')).toHaveLength(1);
});
