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

test('who taps on while a window closes doesn’t hit what lay below', async ({ page: top }) => {
  const cover = '<div style="height: 600px" tap="hit">';
  const below = `let hits = 0; core.definePage({ hit: () => hits++, count: () => hits })`;
  const site = await serveCore({ 'html/below': { markup: cover, script: below }, 'html/above': {} });
  const lower = await openAlone(top, site, 'html/below');
  const count = () => lower.evaluate(() => core.Vek.eval('count')());
  await lower.evaluate(() => core.VekApiUI.openWindow('html/above', 'above'));
  const upper = await pageAt(top, 'html/above', 'above');
  await upper.evaluate(() => core.VekApiUI.loader.show('保存中'));
  const { x, y, width, height } = (await upper.getByRole('status').boundingBox())!;
  const tap = () => top.mouse.click(x + width / 2, y + height / 2);
  const now = Date.now();
  await top.clock.setFixedTime(now);
  await tap();
  await upper.evaluate(() => device.windows.close());
  await expect.poll(() => upper.isDetached()).toBe(true);
  await tap();
  expect(await count()).toBe(0);
  await top.clock.setFixedTime(now + 1000);
  await tap();
  expect(await count()).toBe(1);
  site.close();
});
