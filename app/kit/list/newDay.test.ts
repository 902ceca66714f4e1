/*
 * Moves the clock past midnight under an open page, and checks the periods that a list then
 * requests and the month that a calendar then draws.
 */
import { expect, test, wakeUp } from '../../../tools/testing';

test('a page that was left open over night shows today', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-03-31T20:00:00+08:00'));
  phone.answer('trial.Rows', () => [{ name: 'A' }]);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(
    () => void kit.list({ service: 'trial.Rows', query: ({ dates }) => ({ days: `${dates.start} ${dates.end}` }) }),
  );
  const asked = () => phone.requests('trial.Rows').map(({ days }) => days);
  await page.getByText('本月').click();
  await expect.poll(asked).toEqual(['2025-03-31 2025-03-31', '2025-03-01 2025-03-31']);

  // It is still 31 March here, so `noteDay` returns false. A request sent now would stand first in
  // `slice(2)` and fail the comparison below.
  await wakeUp(phone, '2025-03-31T23:00:00+08:00');
  await wakeUp(phone, '2025-04-01T08:00:00+08:00');
  // The old period, 1 to 31 March, matches the named month at both ends, so `movePeriod` takes the
  // new month's end, 30 April, and not today.
  await expect.poll(() => asked().slice(2)).toEqual(['2025-04-01 2025-04-30']);
  await expect(page.locator('.date-types-txt')).toHaveText('2025-04-01 ~ 2025-04-30');

  // Midnight passes while the page is open.
  await page.getByText('今日').click();
  await phone.top.clock.setFixedTime(new Date('2025-04-02T00:10:00+08:00'));
  // Nothing wakes the page this time: `pullAll` calls `noteDay` itself, and the list reloads
  // through `newday`.
  await phone.pull();
  await expect.poll(() => asked().at(-1)).toBe('2025-04-02 2025-04-02');
  await expect(page.locator('.date-types-txt')).toHaveText('2025/04/02');
});

test('a calendar that showed today shows the new day, and one that was turned back stays', async ({ phone }) => {
  await phone.top.clock.setFixedTime(new Date('2025-03-31T20:00:00+08:00'));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    const month = kit.createMonth(core.$('#text'), { endsToday: true });
    return month.show(new Date());
  });
  const head = page.locator('.calendar-head b');
  const next = page.getByLabel('下个月');
  await expect(next).toHaveClass(/disabled/);
  await wakeUp(phone, '2025-04-01T08:00:00+08:00');
  await expect(head).toHaveText('2025年4月');
  await expect(page.locator('.day.active')).toHaveAttribute('val', '2025-04-01');

  // Once turned back, the calendar no longer shows the current day, so the next wake-up must leave
  // it on March.
  await page.getByLabel('上个月').click();
  await wakeUp(phone, '2025-04-02T08:00:00+08:00');
  await expect(head).toHaveText('2025年3月');
});
