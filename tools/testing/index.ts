import { test as base, expect } from '@playwright/test';
import { createBackoffice } from '../../backoffice';
import { serve } from '../serve';
import { TestPhone } from './phone';

export { expect };
export { type Loss, tapAgain, TestPhone } from './phone';

export const test = base.extend<{ phone: TestPhone }>({
  phone: async ({ page }, use) => {
    const backoffice = createBackoffice({ log: () => undefined });
    const site = await serve(backoffice);
    const failures: string[] = [];
    page.on('pageerror', (error) => failures.push(error.stack ?? error.message));
    await use(new TestPhone(page, backoffice, site));
    await page.close();
    await site.close();
    expect(failures, 'errors that no page caught').toEqual([]);
    // A test that provokes one takes it out: `phone.backoffice.faults.splice(0)`.
    expect(backoffice.faults, 'calls that the server would not understand').toEqual([]);
  },
});
