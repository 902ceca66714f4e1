import type { Browser, BrowserContextOptions, Page, Request } from '@playwright/test';
import { buildSync } from 'esbuild';
import type { Opening } from '.';
import { createBackoffice } from '../../backoffice';
import { serve } from '../serve';
import { startClock, timezoneId } from '../testing/browser';
import { TestPhone } from '../testing/phone';
import type {} from './probe';
import { handleAltered, type Alter } from './replies';
import { emptied, marked, withMarkedWords, type Way } from './ways';

/** How long a page may take to come to rest. This is enough for a busy machine, and only a failing page takes so long. */
const restMilliseconds = 30_000;
/** How long to wait for the overlay, which may stay for a second after its request. */
const overlayMilliseconds = 3000;
/** Services that always answer in full: without a user and the system's settings no page would load its own lists. */
const groundwork = /^login$|\.QuerySysParameterService$/;
/**
 * Messages of the browser that are no faults of the app. It reports every lost request, and handlers in markup even
 * while they are being removed.
 */
const noFault = /^Failed to load resource|inline event handler/;

export type Guide = Awaited<ReturnType<typeof createGuide>>;

/** Opens a browser page for the phone in a context of its own, with the probe in every page. */
export async function openPhone(browser: Browser, options: BrowserContextOptions = {}) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId,
    reducedMotion: 'reduce',
    ...options,
  });
  // A function that tsx adds around inner functions when they are passed to a page.
  await context.addInitScript('globalThis.__name = (inner) => inner');
  await startClock(context);
  await context.addInitScript(
    buildSync({ entryPoints: ['tools/tour/probe.ts'], bundle: true, write: false }).outputFiles[0].text,
  );
  return { context, top: await context.newPage() };
}

/** Reports all script errors in the phone's pages. */
export function listenForErrors(top: Page, tell: (fault: string) => void): void {
  top.on('pageerror', (error) => tell(`script error: ${error.stack ?? error.message}`));
  top.on('console', (message) => {
    if (message.type() === 'error' && !noFault.test(message.text())) tell(`script error: ${message.text()}`);
  });
}

/**
 * Opens one page after another. Browser, server and the cache of files are kept, because they take longest to start.
 * The phone, its storage and the records of the back office are new each time.
 */
export async function createGuide(browser: Browser, options: BrowserContextOptions = {}) {
  let backoffice = createBackoffice();
  let alter: Alter | undefined;
  const site = await serve(
    { ...backoffice, handle: (...call) => (alter ? handleAltered(backoffice, alter, ...call) : backoffice.handle(...call)) },
    { keep: true },
  );
  const { context, top } = await openPhone(browser, options);
  const tools = await context.newCDPSession(top);

  let faults: string[] = [];
  let asked: string[] = [];
  const flying = new Set<Request>();
  listenForErrors(top, (fault) => faults.push(fault));
  top.on('request', (request) => {
    // The connection for push messages always stays open.
    if (!request.url().startsWith(site.origin) || request.resourceType() === 'eventsource') return;
    asked.push(request.url());
    flying.add(request);
  });
  top.on('requestfinished', (request) => flying.delete(request));
  top.on('requestfailed', (request) => flying.delete(request));
  top.on('framedetached', (frame) => flying.forEach((request) => request.frame() === frame && flying.delete(request)));

  async function rest(): Promise<void> {
    for (const end = Date.now() + restMilliseconds; Date.now() < end;) {
      const before = flying.size ? -1 : asked.length;
      if ((await top.evaluate(() => window.probe.isAtRest())) && asked.length === before) return;
    }
    faults.push(`never comes to rest ${[...flying].map((request) => request.url()).join(' ')}`);
  }

  /** Taps a text or element in the newest page that shows it. False if no page does. */
  async function tap(what: string): Promise<boolean> {
    for (const frame of top.frames().reverse()) {
      const target = (/^[.#[]/.test(what) ? frame.locator(what) : frame.getByText(what)).filter({ visible: true }).first();
      if (!(await target.count().catch(() => 0))) continue;
      await target.dispatchEvent('click');
      return true;
    }
    return false;
  }

  async function startAnew(way: Way, keep: string[]): Promise<TestPhone> {
    // The former pages are closed first, as they could otherwise still write data and send requests.
    await top.goto(`${site.origin}/device/none`);
    await tools.send('Storage.clearDataForOrigin', { origin: site.origin, storageTypes: 'local_storage,indexeddb' });
    backoffice = createBackoffice({ log: () => {} });
    const emptier: Alter = (reply, service) => (keep.includes(service) || groundwork.test(service) ? reply : emptied(reply));
    alter = { demo: undefined, lost: undefined, empty: emptier, markup: marked }[way];
    [faults, asked] = [[], []];
    flying.clear();
    const signIn = (code: string) => (way === 'markup' ? withMarkedWords(backoffice.signIn(code)) : backoffice.signIn(code));
    const phone = new TestPhone(top, { ...backoffice, signIn }, site);
    await phone.network(way === 'lost' ? 'lost' : 'good');
    return phone;
  }

  /** All faults since the start or the last call, and those of the pages that are open now. */
  async function takeFaults(way: Way = 'demo'): Promise<string[]> {
    const onScreen = await top.evaluate(() => window.probe.faults());
    const failures = way === 'demo' ? await top.evaluate(() => window.probe.failures()) : [];
    return [...new Set([...faults.splice(0), ...backoffice.faults.splice(0), ...onScreen, ...failures])];
  }

  return {
    top,
    origin: site.origin,
    rest,
    takeFaults,

    /** The present records of the back office. */
    records: () => backoffice.db,

    /** Starts a new phone with new storage and records, for tests that open the pages themselves. */
    startAnew: () => startAnew('demo', []),

    /** Opens a page, leaves it on the screen, and returns its faults. */
    async visit(address: string, opening: Opening, way: Way = 'demo'): Promise<string[]> {
      const { user, edition, title, from = address, run, taps = [], keep = [] } = opening;
      const phone = await startAnew(way, keep);
      const params = typeof opening.params === 'function' ? opening.params(backoffice.db) : (opening.params ?? {});
      const given = way === 'markup' ? withMarkedWords({ title, params }) : { title, params };
      await phone.launch(from, { user, edition, ...given });
      await rest();
      if (run) {
        const page = await phone.page(from);
        // The call isn't awaited, because code that opens a pop-up ends only with the pop-up's answer.
        await page.evaluate(`void (${run.toString()})(${JSON.stringify(given.params)})`);
        await rest();
      }
      for (const what of taps) {
        // With other records there may be nothing to tap.
        if (await tap(what)) await rest();
        else if (way === 'demo') faults.push(`shows no "${what}" to tap`);
      }
      if (
        way === 'demo' &&
        !asked.some((url) => [address, `${address}_${edition}`].some((one) => url.includes(`widget/${one}.html`)))
      ) {
        faults.push(`the opening doesn't lead to ${address}`);
      }
      const hasOverlay = () => top.evaluate(() => window.probe.hasOverlay());
      for (const end = Date.now() + overlayMilliseconds; Date.now() < end && (await hasOverlay());) await rest();
      if (await hasOverlay()) faults.push('an overlay stays');
      return takeFaults(way);
    },

    async close(): Promise<void> {
      await context.close();
      await site.close();
    },
  };
}
