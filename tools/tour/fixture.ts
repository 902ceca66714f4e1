import { test as base } from '@playwright/test';
import { createGuide, type Guide } from './guide';

/** All tests of a worker use the same guide. */
export const test = base.extend<object, { guide: Guide }>({
  guide: [
    async ({ browser }, use) => {
      const guide = await createGuide(browser);
      await use(guide);
      await guide.close();
    },
    { scope: 'worker' },
  ],
});
