// npm run wander [-- --edition tkw --user manager --taps 500 --seed 7]
// Taps at random through the app, on a network that loses, empties and delays replies, and tells what breaks.
import { chromium } from '@playwright/test';
import { parseArgs } from 'node:util';
import { createBackoffice } from '../../backoffice';
import { buildApart } from '../build';
import { serve } from '../serve';
import { browser as executablePath } from '../testing/browser';
import { TestPhone } from '../testing/phone';
import { listenForErrors, openPhone } from './guide';
import type {} from './probe';
import { handleAltered } from './replies';
import { emptied } from './ways';

const { values } = parseArgs({
  options: {
    edition: { type: 'string', default: 'base' },
    user: { type: 'string', default: 'clerk' },
    taps: { type: 'string', default: '300' },
    /** The same seed taps at the same places, as far as the replies come in the same order. */
    seed: { type: 'string', default: '1' },
  },
});
const { edition, user } = values;

let state = Number(values.seed) * 7919;
/** Below 1, and the same row for the same seed. */
function chance(): number {
  state = (state * 1103515245 + 12345) % 2 ** 31;
  return state / 2 ** 31;
}
const among = <T>(choices: T[]): T => choices[Math.floor(chance() * choices.length)];

await buildApart({ development: true });
const backoffice = createBackoffice({ log: () => {} });
let isMeddling = false;
const site = await serve({
  ...backoffice,
  async handle(request, response) {
    const luck = isMeddling && request.url?.startsWith('/mobile/') ? Math.random() : 1;
    if (luck < 0.06) return !!request.socket.destroy();
    if (luck < 0.12) return handleAltered(backoffice, emptied, request, response);
    if (luck < 0.25) await new Promise((resolve) => setTimeout(resolve, 3000 * Math.random()));
    return backoffice.handle(request, response);
  },
});
const browser = await chromium.launch({ executablePath: executablePath() });
const { top } = await openPhone(browser);
const phone = new TestPhone(top, backoffice, site);

const trail: string[] = [];
const told = new Set<string>();
function tell(fault: string): void {
  const [gist] = fault.split('\n');
  if (told.has(gist)) return;
  told.add(gist);
  console.log(`\n${fault}\n  after: ${trail.slice(-6).join(' → ')}`);
}
listenForErrors(top, tell);

async function startAnew(): Promise<void> {
  isMeddling = false;
  await phone.start({ user, edition });
  await phone.page('html/index_my').catch(() => tell('the app does not start'));
  isMeddling = true;
}

/** What stands at a point: the page, and the text that a person would say he has tapped. */
const whatIsAt = (point: { x: number; y: number }) =>
  top.evaluate(({ x, y }) => {
    let [page, left, down] = [document, x, y];
    for (;;) {
      const found = page.elementFromPoint(left, down);
      if (!(found instanceof page.defaultView!.HTMLIFrameElement) || !found.contentDocument) {
        const place = page.location.pathname.split('widget/')[1] ?? 'phone';
        return `${place} "${(found as HTMLElement | null)?.innerText?.trim().slice(0, 12).replace(/\s+/g, ' ') ?? ''}"`;
      }
      const frame = found.getBoundingClientRect();
      [page, left, down] = [found.contentDocument, left - frame.left, down - frame.top];
    }
  }, point);

async function step(): Promise<void> {
  const luck = chance();
  if (luck < 0.12) {
    trail.push('back');
    await phone.back();
  } else if (luck < 0.2) {
    await top.mouse.wheel(0, among([400, 1200, -600]));
  } else if (luck < 0.24) {
    await top.keyboard.type(among(['1', '13800000001', '测试', '0', '-5', '<b>']));
    await top.keyboard.press('Enter');
  } else {
    const point = { x: 8 + chance() * 360, y: 30 + chance() * 775 };
    trail.push(await whatIsAt(point));
    await top.mouse.click(point.x, point.y);
  }
  await top.waitForTimeout(among([20, 150, 400, 900]));
}

await startAnew();
for (let taps = 0; taps < Number(values.taps); taps++) {
  try {
    await step();
    for (const fault of await top.evaluate(() => window.probe.faults())) tell(fault);
    backoffice.faults.splice(0).forEach(tell);
    const names = await phone.windows();
    // At the login or the home screen there is nothing left to find.
    if (!names.length || names.includes('login') || taps % 60 === 59) await startAnew();
  } catch (error) {
    tell(`the phone hangs: ${(error as Error).message}`);
    await startAnew();
  }
}
console.log(`\n${edition}, ${user}: ${values.taps} steps, ${told.size} faults`);
await browser.close();
await site.close();
process.exit(told.size ? 1 : 0);
