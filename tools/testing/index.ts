import { test as base, expect, type Page } from '@playwright/test';
import { type Backoffice, createBackoffice } from '../../backoffice';
import { serve, type Site } from '../serve';
import { startClock } from './browser';
import { TestPhone } from './phone';

export { expect };
export * from './hands';
export { type Loss, tapAgain, TestPhone } from './phone';

interface Fixtures {
  office: { backoffice: Backoffice; site: Site };
  phone: TestPhone;
  /**
   * A second phone with the same back office, for tests in which two people work at the same time. It starts only in
   * tests that name it.
   */
  colleague: TestPhone;
}

async function usePhone(
  page: Page,
  { backoffice, site }: Fixtures['office'],
  use: (phone: TestPhone) => Promise<void>,
): Promise<void> {
  await startClock(page.context());
  const failures: string[] = [];
  page.on('pageerror', (error) => failures.push(error.stack ?? error.message));
  await use(new TestPhone(page, backoffice, site));
  await page.close();
  expect(failures, 'errors that no page caught').toEqual([]);
}

export const test = base.extend<Fixtures>({
  // The test runner reads from this pattern which fixtures are needed.
  // oxlint-disable-next-line no-empty-pattern
  office: async ({}, use) => {
    const backoffice = createBackoffice({ log: () => undefined });
    const site = await serve(backoffice);
    await use({ backoffice, site });
    await site.close();
    // A test that causes such a fault on purpose removes it by `phone.backoffice.faults.splice(0)`.
    expect(backoffice.faults, 'calls that the server would not understand').toEqual([]);
  },
  phone: ({ page, office }, use) => usePhone(page, office, use),
  colleague: async ({ browser, office }, use) => {
    const context = await browser.newContext();
    await usePhone(await context.newPage(), office, use);
    await context.close();
  },
});
