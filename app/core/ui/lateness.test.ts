/*
 * Checks what a page does while an answer is late: it shows the `awaits` sign on its root element,
 * and it ignores impatient taps that go on after a window has closed. The second test fixes the
 * clock, so a slow machine can't change which taps form a series.
 */
import { expect, test } from '../../../tools/testing';
import { openAlone, pageAt, serveCore } from './fixture';

const late = 'miraBillsVipService.vip.archives.QueryVipManageTypeService';

test('a page says that an answer is late, unless something on it does so already', async ({ phone }) => {
  const release = phone.hold(late);
  const page = await phone.open('html/vip/add', { title: '新建会员' });
  const sign = page.locator('html.awaits');
  await expect(sign).toHaveCount(1);
  await page.evaluate(() => core.VekApiUI.loader.show());
  await expect(sign).toHaveCount(0);
  await page.evaluate(() => core.$('[data-type="zy_toast_loading"]').hide());
  await expect(sign).toHaveCount(1);
  release();
  await expect(sign).toHaveCount(0);
});

test('who taps on while a window closes doesn’t hit what lay below, until she sees it or taps elsewhere', async ({
  page: top,
}) => {
  const cover = '<div style="height: 600px" tap="hit">';
  const below = `let hits = 0; core.definePage({ hit: () => hits++, count: () => hits })`;
  const site = await serveCore({ 'html/below': { markup: cover, script: below }, 'html/above': {} });
  const lower = await openAlone(top, site, 'html/below');
  const count = () => lower.evaluate(() => core.Vek.eval('count')());
  const [start, spot] = [Date.now(), 30];
  const tap = (y = spot) => top.mouse.click(180, y);
  // The first round waits 1000 ms, longer than the 500 that a user needs to notice the new page.
  // The second waits just 400, but its tap at y = 700, below the cover of 600 pixels, ends the
  // series before.
  for (const [at, { elsewhere, seen }] of [{ seen: 1000 }, { elsewhere: 700, seen: 400 }].entries()) {
    // Ten seconds between the rounds exceed the 2500 ms of a series, so no tap carries over.
    const now = start + at * 10_000;
    await lower.evaluate(() => core.VekApiUI.openWindow('html/above', 'above'));
    const upper = await pageAt(top, 'html/above', 'above');
    await upper.evaluate(() => core.VekApiUI.loader.show('保存中'));
    await expect(upper.getByRole('status')).toBeVisible();
    await top.clock.setFixedTime(now);
    await tap();
    await upper.evaluate(() => device.windows.close());
    await expect.poll(() => upper.isDetached()).toBe(true);
    await tap();
    // The tap right after the closing must not count, so there are only the hits of earlier
    // rounds: 0, then 1.
    expect(await count()).toBe(at);
    if (elsewhere) await tap(elsewhere);
    await top.clock.setFixedTime(now + seen);
    await tap();
    expect(await count()).toBe(at + 1);
  }
  site.close();
});
