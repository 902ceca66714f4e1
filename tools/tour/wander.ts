// Usage: npm run wander [-- --edition tkw --user manager --taps 500 --seed 7]. Taps at random through the app, and
// reports what breaks. Meanwhile the network loses, empties and delays replies or sends only a message, logins expire,
// and sometimes the phone is left overnight. Half of the walks begin at a page from the tour.
import { chromium } from '@playwright/test';
import { parseArgs } from 'node:util';
import { createBackoffice, demoLogins } from '../../backoffice';
import { buildApart } from '../build';
import { serve } from '../serve';
import { ahead, browser as installed, moveClock } from '../testing/browser';
import { TestPhone } from '../testing/phone';
import { entriesOf, requestFor } from './catalogue';
import { listenForErrors, openPhone } from './guide';
import type {} from './probe';
import { handleAltered } from './replies';
import { readPlan } from './stops';
import { emptied } from './ways';

const { values } = parseArgs({
  options: {
    edition: { type: 'string', default: 'base' },
    user: { type: 'string', default: 'clerk' },
    taps: { type: 'string', default: '300' },
    /** With the same seed the taps are the same, as long as the replies come in the same order. */
    seed: { type: 'string', default: '1' },
    /** A folder for a picture of every tenth step. */
    shots: { type: 'string' },
  },
});
const { edition, user } = values;

let state = Number(values.seed) * 7919;
/** A random number from 0 to below 1. The same seed gives the same numbers. */
function chance(): number {
  state = (state * 1103515245 + 12345) % 2 ** 31;
  return state / 2 ** 31;
}
const among = <T>(choices: T[]): T => choices[Math.floor(chance() * choices.length)];

await buildApart({ development: true });
const backoffice = createBackoffice({ log: () => {} });
let isMeddling = false;
const site = await serve(
  {
    ...backoffice,
    async handle(request, response) {
      const luck = isMeddling && request.url?.startsWith('/mobile/') ? Math.random() : 1;
      if (luck < 0.04) return !!request.socket.destroy();
      // The server carries out the request, and only its answer is lost.
      if (luck < 0.07) Object.assign(response, { end: () => request.socket.destroy() });
      else if (luck < 0.12) return handleAltered(backoffice, emptied, request, response);
      else if (luck < 0.15) return handleAltered(backoffice, () => ({ msg: '系统繁忙' }), request, response);
      else if (luck < 0.28) await new Promise((resolve) => setTimeout(resolve, 1200 * Math.random()));
      return backoffice.handle(request, response);
    },
  },
  { keep: true },
);
const browser = await chromium.launch(installed());
const { top } = await openPhone(browser);
const phone = new TestPhone(top, backoffice, site);
top.setDefaultTimeout(5000);

/**
 * The pages that users open in a window of their own; only pop-ups have no title. The excluded page can't be reached in
 * the app.
 */
const entries = entriesOf((await readPlan()).stops, edition).filter(
  ({ address, opening }) =>
    opening.title !== undefined && !opening.run && (opening.user ?? user) === user && address !== 'html/vip/send_sms',
);

const trail: string[] = [];
const told = new Set<string>();
function tell(fault: string): void {
  const [gist] = fault.split('\n');
  if (told.has(gist)) return;
  told.add(gist);
  console.log(`\n${fault}\n  after: ${trail.slice(-6).join(' → ')}`);
}
listenForErrors(top, tell);

const reached = new Set<string>();
top.on('framenavigated', (frame) => {
  const page = /widget\/(html\/.+)\.html/.exec(frame.url())?.[1];
  if (page) reached.add(page);
});

async function scroll(distance: number): Promise<void> {
  await top.mouse.move(180, 500);
  await top.mouse.wheel(0, distance);
}

/** On a busy machine the picture may fail. */
const takePicture = (steps: number) =>
  top.screenshot({ path: `${values.shots}/${user}-${values.seed}-${steps}.png` }).catch(() => {});

async function startAnew(): Promise<void> {
  isMeddling = false;
  await phone.start({ user, edition });
  // On a busy machine one wait may be too short.
  const home = () => phone.page('html/index_my');
  await home()
    .catch(home)
    .catch(() => tell('the app does not start'));
  // Each walk begins at another part of the home tab, or at another page.
  await top.waitForTimeout(500);
  if (chance() < 0.5) await scroll(among([0, 500, 1000, 1500, 2000]));
  else await openAny();
  isMeddling = true;
}

async function openAny(): Promise<void> {
  const entry = among(entries);
  trail.push(`opens ${entry.label}`);
  await top.evaluate((request) => window.phone!.open({ name: 'walk', ...request }), requestFor(entry, backoffice.db));
}

interface Spot {
  x: number;
  y: number;
  /** The page at this place, and the text under the finger. */
  name: string;
  /** The page, and the function that a tap there calls. */
  deed: string;
  isField: boolean;
  answers: boolean;
}

const lookAt = (points: { x: number; y: number }[]): Promise<Spot[]> =>
  top.evaluate(
    (all) =>
      all.map(({ x, y }) => {
        let [page, left, down] = [document, x, y];
        for (;;) {
          const found = page.elementFromPoint(left, down) as HTMLElement | null;
          if (!(found instanceof page.defaultView!.HTMLIFrameElement) || !found.contentDocument) {
            const place = page.location.pathname.split('widget/')[1] ?? 'phone';
            const target = found?.closest<HTMLElement>('[tap], button') ?? found;
            const text = target?.innerText?.trim().slice(0, 12).replace(/\s+/g, ' ') ?? '';
            const does = target?.getAttribute('tap') ?? target?.className;
            const isField = !!found?.matches('input, textarea');
            const answers = isField || (!!found && getComputedStyle(found).cursor === 'pointer');
            return { x, y, name: `${place} "${text}"`, deed: `${place} ${does}`, isField, answers };
          }
          const frame = found.getBoundingClientRect();
          [page, left, down] = [found.contentDocument, left - frame.left, down - frame.top];
        }
      }),
    points,
  );

/** How often each spot was tapped. New ones come first, so that the walk doesn't stay on the nearest pages. */
const taps = new Map<string, number>();
const count = (what: string) => taps.get(what) ?? 0;
const staleness = ({ name, deed, answers }: Spot) => count(name) + count(deed) / 8 + (answers ? 0 : 2);

/** Taps a spot; false if everything visible has been tapped before. */
async function tap(): Promise<boolean> {
  const spots = await lookAt(Array.from({ length: 60 }, () => ({ x: 8 + chance() * 360, y: 30 + chance() * 775 })));
  const spot = spots.reduce((best, one) => (staleness(one) < staleness(best) ? one : best));
  const isNew = staleness(spot) < 2;
  for (const what of [spot.name, spot.deed]) taps.set(what, count(what) + 1);
  trail.push(spot.name);
  await top.mouse.click(spot.x, spot.y);
  if (!spot.isField) return isNew;
  await top.keyboard.type(among(['1', '3', '13800000001', '测试', '0', '-5', '<b>']));
  if (chance() < 0.5) await top.keyboard.press('Enter');
  return isNew;
}

async function goBack(): Promise<void> {
  await inspect();
  trail.push('back');
  await phone.back();
}

let time = ahead;
/** Leaves the phone overnight with its pages open. */
async function sleep(): Promise<void> {
  trail.push('the next day');
  time += 86_400_000;
  moveClock(time);
  await top.addInitScript(moveClock, time);
  // A page may close at this moment.
  for (const frame of top.frames()) await frame.evaluate(moveClock, time).catch(() => {});
  await top.evaluate(() => window.phone!.events.raise('resume'));
}

function endSessions(): void {
  trail.push('the login expires');
  backoffice.db.sessionSecret += '+';
}

async function signIn(): Promise<void> {
  trail.push('sign in');
  const page = await phone.page('html/login/index');
  await page.locator('#usercode').fill(user);
  await page.locator('#password').fill(demoLogins.find(({ code }) => code === user)!.password);
  await page.locator('#password').press('Enter');
  await top.waitForTimeout(1500);
}

/** Checks the pages when they have come to rest: nothing may still be loading, and the page in front must not be blank. */
async function inspect(): Promise<void> {
  const isDone = () => top.evaluate(() => !window.probe.isWaiting() && window.probe.isAtRest());
  for (let waits = 0; !(await isDone()); waits++) {
    if (waits === 40) return tell(`stays busy: ${(await lookAt([{ x: 180, y: 400 }]))[0].deed}`);
    await top.waitForTimeout(200);
  }
  for (const fault of await top.evaluate(() => window.probe.faults())) tell(fault);
  const blank = () => top.evaluate(() => window.probe.blank());
  if (!(await blank())) return;
  // The page may only show the reason as a toast and then close.
  await top.waitForTimeout(2000);
  const page = await blank();
  if (page) tell(`${page} is blank`);
}

/** Goes back until only the app's first window is open. Questions whether to leave a page are answered with yes. */
async function leaveAll(): Promise<void> {
  let names = await phone.windows();
  for (let keys = 0; names.length && names.at(-1) !== 'index' && names.at(-1) !== 'login'; keys++) {
    if (keys === 40) return tell(`can't be closed: window ${names.at(-1)}`);
    await phone.back();
    await top.waitForTimeout(100);
    const left = await phone.windows();
    if (left.length === names.length) {
      const sure = () => document.querySelector<HTMLElement>('.surebtn')?.click();
      // A page may close at this moment.
      for (const frame of top.frames()) await frame.evaluate(sure).catch(() => {});
    }
    names = await phone.windows();
  }
}

async function step(): Promise<void> {
  const luck = chance();
  if ((await phone.windows()).at(-1) === 'login' && luck < 0.4) {
    // If an earlier login succeeds at this moment, the login page closes while it is being filled in.
    await signIn().catch(() => {});
  } else if (luck < 0.07) {
    await goBack();
  } else if (luck < 0.15) {
    await scroll(among([400, 1200, -600]));
  } else if (luck < 0.165) {
    endSessions();
  } else if (luck < 0.17) {
    await sleep();
  } else if (luck < 0.2 && !(await phone.windows()).some((name) => ['walk', 'login'].includes(name))) {
    await openAny();
  } else if (!(await tap()) && chance() < 0.5) {
    await goBack();
  }
  await top.waitForTimeout(among([10, 50, 100, 300]));
}

await startAnew();
for (let steps = 1; steps <= Number(values.taps); steps++) {
  try {
    await step();
    if (values.shots && steps % 10 === 0) await takePicture(steps);
    backoffice.faults.splice(0).forEach(tell);
    // The app was closed, and the phone shows its home screen.
    if (!(await phone.windows()).length) await startAnew();
    if (steps % 60) continue;
    isMeddling = false;
    await inspect();
    await leaveAll();
    await startAnew();
  } catch (error) {
    tell(`the phone hangs: ${(error as Error).message}`);
    await startAnew();
  }
}
console.log(`\n${edition}, ${user}, seed ${values.seed}: ${values.taps} steps, ${reached.size} pages, ${told.size} faults`);
await browser.close();
await site.close();
process.exit(told.size ? 1 : 0);
