/*
 * Checks that taps made out of impatience or by accident don't reach what has just come under the
 * finger. The taps are real mouse clicks, because the code ignores events that a script makes.
 * Both tests control the page's clock, so that the limits between two taps don't depend on the
 * speed of the machine.
 */
import { expect, test } from '../../../tools/testing';
import { openAlone, pageAt, serveCore } from './fixture';

test('a user who taps on while a window closes doesn’t hit what lay below, until she sees it or taps elsewhere', async ({
  page: top,
}) => {
  // Covers the heights from 0 to 600, so a tap at 30 hits it and one at 700 falls beside it.
  const cover = '<div style="height: 600px" tap="hit">';
  const below = `let hits = 0; core.definePage({ hit: () => hits++, count: () => hits })`;
  const site = await serveCore({ 'html/below': { markup: cover, script: below }, 'html/above': {} });
  const lower = await openAlone(top, site, 'html/below');
  const count = () => lower.evaluate(() => core.Vek.eval('count')());
  const [start, spot] = [Date.now(), 30];
  const tap = (y = spot) => top.mouse.click(180, y);
  // In the first round the user waits 1000 ms, longer than the 500 ms of reaction time. In the
  // second 400 ms would be too short, but the tap at 700 has ended the series before.
  for (const [at, { elsewhere, seen }] of [{ seen: 1000 }, { elsewhere: 700, seen: 400 }].entries()) {
    // The rounds lie 10 seconds apart, more than the 2500 ms of a series, so the first can't
    // influence the second.
    const now = start + at * 10_000;
    await lower.evaluate(() => core.VekApiUI.openWindow('html/above', 'above'));
    const upper = await pageAt(top, 'html/above', 'above');
    await upper.evaluate(() => core.VekApiUI.loader.show('保存中'));
    await expect(upper.getByRole('status')).toBeVisible();
    await top.clock.setFixedTime(now);
    // Lands on the loading overlay and is remembered as the start of the series. Without it the
    // tap after closing would count.
    await tap();
    await upper.evaluate(() => device.windows.close());
    await expect.poll(() => upper.isDetached()).toBe(true);
    await tap();
    expect(await count()).toBe(at);
    if (elsewhere) await tap(elsewhere);
    await top.clock.setFixedTime(now + seen);
    await tap();
    expect(await count()).toBe(at + 1);
  }
  site.close();
});

test('a double tap on a row spares the next one, which has moved up under the finger', async ({ page: top }) => {
  const rows = [1, 2, 3, 4].map((nth) => `<div style="height: 60px" tap="drop">${nth}</div>`);
  const script = 'core.definePage({ drop: (_record, row) => row.remove() })';
  const site = await serveCore({ 'html/rows': { markup: rows.join(''), script } });
  const page = await openAlone(top, site, 'html/rows');
  const left = page.locator('[tap]');
  await top.clock.install();
  // From here time stands still until `runFor`, so both clicks of the double tap fall into the
  // same moment.
  await top.clock.pauseAt(Date.now() + 1000);
  await top.mouse.click(180, 30, { clickCount: 2 });
  await expect(left).toHaveText(['2', '3', '4']);
  // Taps at another place, or after a pause, are meant.
  await top.mouse.click(180, 90);
  await expect(left).toHaveText(['2', '4']);
  await top.clock.runFor(300);
  await top.mouse.click(180, 90);
  await expect(left).toHaveText(['2']);
  site.close();
});
