import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell builds no window around each test's page, which halves the time of a run.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The phone and the back office have to agree on what day it is, wherever this machine stands. */
export const timezoneId = (process.env.TZ = 'Asia/Shanghai');

/** The browser on this machine that tests and screenshots drive: named in CHROMIUM, or found on the path. */
export function browser(): string {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const found = names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
  const file = process.env.CHROMIUM || found;
  if (!file) throw new Error('No Chromium or Chrome found: run "node tools/setup.mjs --browser", or name its file in CHROMIUM.');
  return file;
}
