import type { LaunchOptions } from '@playwright/test';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell builds no window around each test's page, which halves the time of a run.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The phone and the back office have to agree on what day it is, wherever this machine stands. */
export const timezoneId = (process.env.TZ = 'Asia/Shanghai');

/** The browser that tests and pictures drive: named in CHROMIUM or found on the path, or else the Chrome that is installed. */
export function browser(): Pick<LaunchOptions, 'executablePath' | 'channel'> {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const found = names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
  const executablePath = process.env.CHROMIUM || found;
  return executablePath ? { executablePath } : { channel: 'chrome' };
}
