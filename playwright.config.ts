import { defineConfig } from '@playwright/test';
import { ahead, browser, moveClock, timezoneId } from './tools/testing/browser';

// Before the tests load, as some work out their days then.
if (ahead) moveClock(ahead);

export default defineConfig({
  testDir: '.',
  testMatch: '**/*.test.ts',
  testIgnore: ['**/node_modules/**', 'dist/**'],
  fullyParallel: true,
  // Each worker keeps a browser busy too, which takes the remaining cores.
  workers: '75%',
  forbidOnly: !!process.env.CI,
  // Only a failure that comes again holds anybody up; the report names the other test as flaky. --retries=0 tries none again.
  retries: 1,
  // Wide enough for a slow and busy machine; only a test that fails waits so long.
  timeout: 120_000,
  expect: { timeout: 20_000, toPass: { timeout: 20_000 } },
  reporter: [['list']],
  use: {
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId,
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: 20_000,
    launchOptions: {
      ...browser(),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
  },
});
