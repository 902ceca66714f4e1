// Measures how fast the app feels to its users. Each figure is the median of several runs.
import { statSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { createBackoffice } from '../backoffice';
import { measureFeatures } from './bench/features';
import { type Figure, median, print } from './bench/figures';
import { measureRows } from './bench/rows';
import { measureWindows } from './bench/windows';
import { buildApart, createBuilder, dist } from './build';
import { serve } from './serve';
import { browser } from './testing/browser';
import { TestPhone } from './testing/phone';

/** Builds in the same way as `npm start` does after a file was saved. */
async function measureBuilds(): Promise<Figure[]> {
  const build = createBuilder({ development: true, sourceMaps: true });
  const timed = async () => {
    const start = performance.now();
    await build();
    return performance.now() - start;
  };
  const full = await timed();
  const saved: number[] = [];
  for (let run = 0; run < 5; run++) {
    // A file that is as new as the last build may count as unchanged.
    await wait(100);
    utimesSync('app/trial/html/trial/speed.ts', new Date(), new Date());
    saved.push(await timed());
  }
  return [
    { name: 'the full build', value: full },
    { name: 'a build after one page was saved', value: median(saved), goal: 1000 },
  ];
}

await buildApart();
const core = statSync(join(dist, 'widget/script/entrance.js')).size / 1000;
print({ name: 'the script that every page parses', value: core, unit: 'KB', goal: 259 });

const backoffice = createBackoffice();
const site = await serve(backoffice, { keep: true });
const program = await chromium.launch(browser());
const context = await program.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true });
const phone = new TestPhone(await context.newPage(), backoffice, site);
(await measureWindows(phone)).forEach(print);
(await measureRows(phone)).forEach(print);
await context.close();

(await measureFeatures(program)).forEach(print);
await program.close();
(await measureBuilds()).forEach(print);
process.exit();
