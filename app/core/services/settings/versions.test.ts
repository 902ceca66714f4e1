/*
 * Follows the update check through its outcomes: same version, refusal by the callback, a window
 * in the way, and finally the download. The steps share one page, and the list of open windows
 * shows whether the download was opened.
 */
import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('another version leads to its download; until then the app asks again', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { edition: 'vuq' });
  const { version } = await page.evaluate(() => core.VekApi.appConfig());
  phone.backoffice.offerVersion({ id: '5', version: version! });
  const pauses = await page.evaluate(async () => {
    const waits: unknown[] = [];
    // Timers only record their pause and don't run, so the repeated check can be seen without
    // waiting 15 seconds. Other timers of the page are recorded too, hence the filters below.
    window.setTimeout = ((_: unknown, pause: number) => waits.push(pause)) as typeof window.setTimeout;
    await core.checkUpdate();
    // The callback returns undefined, which doesn't end the check; only false does. `repeat` is
    // false, so no second pause of 15 seconds is added.
    await core.checkUpdate((offered, installed) => void waits.push(offered.version === installed), false);
    return waits.filter((wait) => wait !== undefined);
  });
  expect(pauses).toContain(15_000);
  expect(pauses.filter((wait) => wait === 15_000)).toHaveLength(1);
  expect(pauses).toContain(true);

  phone.backoffice.offerVersion({ id: '6', version: '1.0' });
  await page.evaluate(() => core.checkUpdate(() => false));
  expect(await phone.windows()).toEqual(['test']);
  // The download has no way back, so it must not open over a window with somebody's work.
  await page.evaluate(async () => {
    // The topmost window is now "form", neither "index" nor the window of the asking page, so
    // `isIdle` is false.
    core.VekApiUI.openWindow('base', 'form', { title: '表单', content: 'html/trial/hello' });
    await core.checkUpdate(null, false);
  });
  expect(await phone.windows()).toEqual(['test', 'form']);
  await page.evaluate(() => device.windows.close('form'));
  await expect.poll(() => phone.windows()).toEqual(['test']);
  await page.evaluate(() => core.checkUpdate());
  await expect.poll(() => phone.windows()).toEqual(['test', 'appUpdate']);
  await expect(
    phone.top.frameLocator('[data-window=appUpdate] [data-frame=content] iframe').getByText('新版本 1.0'),
  ).toBeVisible();
});
