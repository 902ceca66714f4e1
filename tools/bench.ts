// Measures, in one run and side by side, what people feel as speed. Each figure is the median of its runs.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Frame } from '@playwright/test';
import { createBackoffice } from '../backoffice';
import { build as bundle } from 'esbuild';
import { build, buildApart, dist } from './build';
import { serve } from './serve';
import { TestPhone } from './testing/phone';
import { browser } from './testing/browser';

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];
const rounds = 25;

await buildApart();
const built: number[] = [];
for (let run = 0; run < 3; run++) {
  const start = performance.now();
  await build();
  built.push(performance.now() - start);
}

// The yardstick: a frame whose page loads the document library and nothing else.
mkdirSync(join(dist, 'gallery'), { recursive: true });
await bundle({ entryPoints: ['node_modules/jquery/dist/jquery.js'], minify: true, outfile: join(dist, 'gallery/bare.js') });
writeFileSync(join(dist, 'gallery/bare.html'), '<!doctype html><script src="bare.js"></script><p>bare</p>');

const backoffice = createBackoffice();
const site = await serve(backoffice, { keep: true });
const program = await chromium.launch({ executablePath: browser() });
const context = await program.newContext({ viewport: { width: 375, height: 812 }, hasTouch: true });
const top = await context.newPage();
const phone = new TestPhone(top, backoffice, site);
await phone.open('html/trial/speed');

/** From the request for a window to its `ready`; `shell` opens the page inside the window shell. */
const opened = (shell: boolean) =>
  top.evaluate(
    (inShell) =>
      new Promise<number>((done) => {
        const start = performance.timeOrigin + performance.now();
        const stop = window.phone!.events.on('speed', ({ at }) => {
          stop();
          done(at - start);
        });
        const url = 'widget://html/trial/speed.html';
        window.phone!.open({
          name: `speed${start}`,
          transition: 'none',
          ...(inShell ? { url: 'widget://base.html', params: { title: '速度', content: url } } : { url }),
        });
      }),
    shell,
  );
const bare = () =>
  top.evaluate(
    () =>
      new Promise<number>((done) => {
        const start = performance.now();
        const frame = document.createElement('iframe');
        frame.src = '/gallery/bare.html';
        frame.onload = () => {
          done(performance.now() - start);
          frame.remove();
        };
        document.body.append(frame);
      }),
  );

const times = { bare: [] as number[], page: [] as number[], shell: [] as number[] };
for (let round = 0; round < rounds; round++) {
  times.bare.push(await bare());
  times.page.push(await opened(false));
  times.shell.push(await opened(true));
  await top.evaluate(() => window.phone!.windows.closeAbove('test'));
}

const rows = backoffice.db.members.slice(0, 1000).map((member) => ({
  vip_name: member.name,
  mobile: member.mobile,
  card_name: '金卡',
  integral: '1280',
}));
const page: Frame = await phone.open('html/trial/speed');
const renderer = await page.evaluate((list) => (window as any).speed.compare(list), rows);

await page.evaluate((list) => (window as any).speed.fill(list), rows);
await page.evaluate(() => {
  (window as any).taps = [];
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries()) if (entry.name === 'click') (window as any).taps.push(entry.duration);
  }).observe({ type: 'event', durationThreshold: 16, buffered: true } as PerformanceObserverInit);
});
const session = await context.newCDPSession(top);
await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
for (let index = 0; index < 15; index++) {
  await page
    .locator('.row')
    .nth(index % 8)
    .click();
  await top.waitForTimeout(350);
}
const taps: number[] = await page.evaluate(() => (window as any).taps);

const lines: [name: string, ms: number, against: number | null, goal: number][] = [
  ['a bare frame with the document library', median(times.bare), null, 0],
  ['a page, to its ready callbacks', median(times.page), median(times.bare), 2],
  ['a window shell with its content', median(times.shell), median(times.bare), 4],
  ['1,000 rows joined in a plain loop', renderer.loop, null, 0],
  ['1,000 rows through the row renderer', renderer.renderer, renderer.loop, 2],
];
for (const [name, ms, against, goal] of lines) {
  const ratio =
    against === null
      ? ''
      : `${(ms / against).toFixed(1)} times (goal: at most ${goal})${ms / against > goal ? '  TOO SLOW' : ''}`;
  console.log(`${name.padEnd(42)} ${ms.toFixed(1).padStart(7)} ms   ${ratio}`);
}
const tap = taps.length ? median(taps) : 16;
console.log(
  `${'a tap on a row to the next picture, cpu/4'.padEnd(42)} ${tap.toFixed(1).padStart(7)} ms   (goal: at most 100)${tap > 100 ? '  TOO SLOW' : ''}`,
);
console.log(`${'the full build'.padEnd(42)} ${median(built).toFixed(0).padStart(7)} ms`);
await program.close();
process.exit();
