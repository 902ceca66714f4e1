import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'esbuild';
import { dist } from '../build';
import type { TestPhone } from '../testing/phone';
import { type Figure, median } from './figures';

/** With only 40 rounds the browser was still warming up in many of them, and two runs on one machine differed by a tenth. */
const rounds = 150;

/** Builds a page for comparison: a frame that loads only the document library. */
async function buildBarePage(): Promise<void> {
  const folder = join(dist, 'gallery');
  mkdirSync(folder, { recursive: true });
  await build({ entryPoints: ['node_modules/jquery/dist/jquery.js'], minify: true, outfile: join(folder, 'bare.js') });
  writeFileSync(join(folder, 'bare.html'), '<!doctype html><script src="bare.js"></script><p>bare</p>');
}

export async function measureWindows(phone: TestPhone): Promise<Figure[]> {
  await buildBarePage();
  await phone.open('html/trial/speed');

  const bare = () =>
    phone.top.evaluate(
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
  /** The time from the request for a window to its `ready`. With `shell` the page opens inside the standard window. */
  const opened = (shell: boolean) =>
    phone.top.evaluate(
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

  const times = { bare: [] as number[], page: [] as number[], shell: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    times.bare.push(await bare());
    times.page.push(await opened(false));
    times.shell.push(await opened(true));
    await phone.top.evaluate(() => window.phone!.windows.closeAbove('test'));
  }
  const against = median(times.bare);
  return [
    { name: 'a bare frame with the document library', value: against },
    { name: 'a page, to its ready callbacks', value: median(times.page), against, goal: 1.5 },
    { name: 'a window shell with its content', value: median(times.shell), against, goal: 3 },
  ];
}
