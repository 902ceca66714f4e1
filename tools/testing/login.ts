import { expect, type Frame, type Page } from '@playwright/test';

/** Finds a page of the app, on a phone that isn't controlled by `TestPhone`. */
async function frameOf(page: Page, address: string): Promise<Frame> {
  const find = () => page.frames().find((frame) => frame.url().includes(address));
  await expect.poll(() => !!find(), { timeout: 20_000 }).toBe(true);
  return find()!;
}

/** Logs the demo clerk in by hand, and returns the page of the home tab, whose address is `home`. */
export async function signIn(page: Page, home: string): Promise<Frame> {
  const login = await frameOf(page, 'html/login/index');
  await login.locator('#usercode').fill('clerk');
  await login.locator('#password').fill('123456');
  await login.locator('#password').press('Enter');
  return frameOf(page, home);
}
