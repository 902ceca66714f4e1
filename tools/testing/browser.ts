import type { LaunchOptions } from '@playwright/test';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell comes first: it opens no window for each test's page, which halves the time of a run.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The phone and the back office must have the same date, in whatever time zone this machine is. */
export const timezoneId = (process.env.TZ = 'Asia/Shanghai');

/** The browser for tests and pictures: the one named in CHROMIUM, one from the path, or else the installed Chrome. */
export function browser(): Pick<LaunchOptions, 'executablePath' | 'channel'> {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const found = names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
  const executablePath = process.env.CHROMIUM || found;
  return executablePath ? { executablePath } : { channel: 'chrome' };
}
