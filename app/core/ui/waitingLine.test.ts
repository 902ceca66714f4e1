/*
 * Holds back one answer while a page opens, and checks that the class `awaits` comes and goes with
 * the loader.
 */
import { expect, test } from '../../../tools/testing';

const late = 'miraBillsVipService.vip.archives.QueryVipManageTypeService';

test('a page says that an answer is late, unless something on it does so already', async ({ phone }) => {
  const release = phone.hold(late);
  const page = await phone.open('html/vip/add', { title: '新建会员' });
  const sign = page.locator('html.awaits');
  await expect(sign).toHaveCount(1);
  await page.evaluate(() => core.VekApiUI.loader.show());
  await expect(sign).toHaveCount(0);
  // The hidden loader stays in the document, so this shows that only a visible sign counts.
  await page.evaluate(() => core.$('[data-type="zy_toast_loading"]').hide());
  await expect(sign).toHaveCount(1);
  release();
  await expect(sign).toHaveCount(0);
});
