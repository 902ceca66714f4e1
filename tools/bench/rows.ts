import type { TestPhone } from '../testing/phone';
import { type Figure, median } from './figures';

/** Measures how fast the rows of a long list are made, and how fast the list reacts to a tap on a slow phone. */
export async function measureRows(phone: TestPhone): Promise<Figure[]> {
  const rows = phone.backoffice.db.members.slice(0, 1000).map((member) => ({
    vip_name: member.name,
    mobile: member.mobile,
    card_name: '金卡',
    integral: '1280',
  }));
  const page = await phone.open('html/trial/speed');
  const { loop, renderer } = await page.evaluate((list) => (window as any).speed.compare(list), rows);

  await page.evaluate((list) => (window as any).speed.fill(list), rows);
  await page.evaluate(() => {
    (window as any).taps = [];
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) if (entry.name === 'click') (window as any).taps.push(entry.duration);
    }).observe({ type: 'event', durationThreshold: 16, buffered: true } as PerformanceObserverInit);
  });
  const tools = await phone.top.context().newCDPSession(phone.top);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  for (let index = 0; index < 15; index++) {
    await page
      .locator('.row')
      .nth(index % 8)
      .click();
    await phone.top.waitForTimeout(350);
  }
  await tools.detach();
  const taps: number[] = await page.evaluate(() => (window as any).taps);
  return [
    { name: '1,000 rows joined in a plain loop', value: loop },
    { name: '1,000 rows through the row renderer', value: renderer, against: loop, goal: 2 },
    // The browser doesn't report taps that took less than one frame.
    { name: 'a tap on a row to the next picture, cpu/4', value: taps.length ? median(taps) : 16, goal: 100 },
  ];
}
