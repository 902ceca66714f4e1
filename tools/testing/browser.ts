import type { BrowserContext, LaunchOptions } from '@playwright/test';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell comes first: it opens no window for each test's page, which halves the time of a run.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The phone and the back office must have the same date, in whatever time zone this machine is. */
export const timezoneId = (process.env.TZ = 'Asia/Shanghai');

/** How far the clock is put forward, so that a run begins at the time in NOW. */
export const ahead = process.env.NOW ? Date.parse(process.env.NOW) - Date.now() : 0;

/** Puts the clock forward from the real time, in this process or in the page that runs this function. */
export function moveClock(milliseconds: number): void {
  const global = globalThis as typeof globalThis & { realDate?: DateConstructor; realNow?: () => number };
  const real = (global.realNow ??= Date.now);
  global.Date = new Proxy((global.realDate ??= Date), {
    construct: (date, given, made) => Reflect.construct(date, given.length ? given : [real() + milliseconds], made),
  });
  Date.now = () => real() + milliseconds;
}

/** Gives the phone's pages the time in NOW, and this process too. */
export async function startClock(context: BrowserContext): Promise<void> {
  if (!ahead) return;
  moveClock(ahead);
  await context.addInitScript(moveClock, ahead);
}

/** The browser for tests and pictures: the one named in CHROMIUM, one from the path, or else the installed Chrome. */
export function browser(): Pick<LaunchOptions, 'executablePath' | 'channel'> {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const found = names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
  const executablePath = process.env.CHROMIUM || found;
  return executablePath ? { executablePath } : { channel: 'chrome' };
}
