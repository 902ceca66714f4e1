/*
 * Goes through one broadcast with a presenter and a viewer, and leaves screenshots and printed
 * figures to be judged by eye. The few expectations mainly hold the steps in order: the viewer
 * joins once the controls say that the broadcast runs, and the camera is taken away after the
 * presenter has left.
 */
import { expect, test, TestPhone } from '../../../tools/testing';
test('scratch', async ({ phone, browser }) => {
  test.setTimeout(240_000);
  const presenter = await phone.open('html/live/list', { title: '直播' });
  await presenter.locator('.card', { hasText: '一衣多穿' }).getByRole('button', { name: '开始直播' }).click();
  const controls = await phone.page('html/live/publish_mask');
  await phone.top.screenshot({ path: 'shots/live-a.png' });
  await expect(controls.getByText('直播中')).toBeVisible({ timeout: 20_000 });
  await phone.top.screenshot({ path: 'shots/live-b.png' });
  // The second phone is built on the same back office, so that it can find the first one's
  // broadcast.
  const viewer = new TestPhone(await browser.newPage(), phone.backoffice, phone['site']);
  const list = await viewer.open('html/live/list', { title: '直播', user: 'manager' });
  await list.locator('.card', { hasText: '一衣多穿' }).getByRole('button', { name: '观看' }).click();
  const state = () => viewer.top.evaluate(() => {
    const v = document.querySelector<HTMLVideoElement>('.live-view video');
    if (!v) return null;
    // The distance from `now` to the end of the last range shows how far the picture lags behind
    // the data received.
    return { now: v.currentTime, ranges: Array.from({ length: v.buffered.length }, (_, i) => [v.buffered.start(i), v.buffered.end(i)]), frames: v.getVideoPlaybackQuality().totalVideoFrames };
  });
  // Eight samples at intervals of eight seconds cover about a minute, enough to see whether the
  // lag grows.
  for (let i = 0; i < 8; i++) { await viewer.top.waitForTimeout(8000); console.log(JSON.stringify(await state())); }
  await viewer.top.screenshot({ path: 'shots/live-c.png' });
  await controls.getByRole('button', { name: '横竖屏' }).click();
  await phone.top.waitForTimeout(800);
  await phone.top.screenshot({ path: 'shots/live-d.png' });
  // The question opens as a page of its own, so its button is looked up there and not in the
  // controls.
  const q = await phone.opened('html/UI/transparent_pop', () => phone.back());
  await phone.top.screenshot({ path: 'shots/live-e.png' });
  await q.getByRole('button', { name: '退出' }).click();
  await expect((await viewer.page('html/live/play')).locator('.notice')).toContainText('恢复后', { timeout: 20000 });
  await viewer.top.screenshot({ path: 'shots/live-f.png' });
  console.log(phone.backoffice.requests.filter((r) => /Live/.test(r.name)).map((r) => JSON.stringify([r.name, r.params])).join('\n'));
  // Without the camera the room stays open with its notice, which the last screenshot shows.
  await phone.top.evaluate(() => window.phone!.simulated.permissions(['camera'], false));
  await presenter.locator('.card', { hasText: '一衣多穿' }).getByRole('button', { name: '继续直播' }).click();
  await phone.expectToast('初始化失败');
  await phone.top.screenshot({ path: 'shots/live-g.png' });
});
