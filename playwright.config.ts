import { defineConfig } from '@playwright/test';
import { browser, timezoneId } from './tools/testing/browser';

export default defineConfig({
  testDir: '.',
  testMatch: '**/*.test.ts',
  testIgnore: ['**/node_modules/**', 'dist/**'],
  fullyParallel: true,
  // Each worker keeps a browser busy too, which takes the remaining cores.
  workers: '75%',
  forbidOnly: !!process.env.CI,
  // A developer sees every failure. What is handed in is held up only by one that comes again; the report names the other.
  retries: process.env.CI ? 1 : 0,
  // Wide enough for a slow and busy machine; only a test that fails waits so long.
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  use: {
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId,
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: 10_000,
    launchOptions: {
      executablePath: browser(),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
  },
});
