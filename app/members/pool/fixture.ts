import type { Frame } from '@playwright/test';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/** Opens the page where a manager gives members to clerks, in the window whose name other pages use to call it. */
export async function openAllocation(phone: TestPhone, edition = 'base'): Promise<Frame> {
  const home = await phone.open('html/trial/hello', { user: 'manager', edition });
  return phone.opened('html/vip/vip_fenpei', () =>
    home.evaluate(() =>
      core.VekApiUI.openWindow('base', 'vip_distribution', { title: '会员分配', content: 'html/vip/vip_fenpei' }),
    ),
  );
}

export const rowIn = (page: Frame, id: string) => page.locator(`.row[vip_id="${id}"]`);

/** The ids of the members in a list, once it has some. */
export async function idsIn(page: Frame, list: string): Promise<string[]> {
  const rows = page.locator(`${list} .row[vip_id]`);
  await expect(rows.first()).toBeVisible();
  return rows.evaluateAll((all) => all.map((row) => row.getAttribute('vip_id')!));
}
