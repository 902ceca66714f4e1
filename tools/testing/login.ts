import { expect, type Frame, type Page } from '@playwright/test';

/** A page of the app on a phone that no test harness drives. */
async function frameOf(page: Page, address: string): Promise<Frame> {
  const find = () => page.frames().find((frame) => frame.url().includes(address));
  await expect.poll(() => !!find(), { timeout: 20_000 }).toBe(true);
  return find()!;
}

/** Signs the demo clerk in by hand, and answers the home tab, which stands at `home`. */
export async function signIn(page: Page, home: string): Promise<Frame> {
  const login = await frameOf(page, 'html/login/index');
  await login.locator('#usercode').fill('clerk');
  await login.locator('#password').fill('123456');
  await login.locator('#password').press('Enter');
  return frameOf(page, home);
}
