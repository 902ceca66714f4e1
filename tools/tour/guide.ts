import type { Browser, BrowserContextOptions, Page, Request } from '@playwright/test';
import { buildSync } from 'esbuild';
import type { Opening } from '.';
import { createBackoffice } from '../../backoffice';
import { serve } from '../serve';
import { timezoneId } from '../testing/browser';
import { TestPhone } from '../testing/phone';
import type {} from './probe';
import { handleAltered, type Alter } from './replies';
import { emptied, marked, withMarkedWords, type Way } from './ways';

/** Wide enough for a busy machine; only a page that fails waits so long. */
const patience = 30_000;
/** An overlay may outlast its request by a second. */
const overlayTime = 3000;
/** Without a user and the system's settings no page comes as far as its own lists. */
const groundwork = /^login$|\.QuerySysParameterService$/;
/** The browser reports a lost request, and a handler in markup even where a cleaner only reads it to take it out. */
const noFault = /^Failed to load resource|inline event handler/;

export type Guide = Awaited<ReturnType<typeof createGuide>>;

/** The phone's page in a context of its own, with the probe in every page. */
export async function openPhone(browser: Browser, options: BrowserContextOptions = {}) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId,
    reducedMotion: 'reduce',
    ...options,
  });
  await context.addInitScript(
    buildSync({ entryPoints: ['tools/tour/probe.ts'], bundle: true, write: false }).outputFiles[0].text,
  );
  return { context, top: await context.newPage() };
}

/** Tells each script error of the phone's pages. */
export function listenForErrors(top: Page, tell: (fault: string) => void): void {
  top.on('pageerror', (error) => tell(`script error: ${error.stack ?? error.message}`));
  top.on('console', (message) => {
    if (message.type() === 'error' && !noFault.test(message.text())) tell(`script error: ${message.text()}`);
  });
}

/**
 * Opens one page after the other. Browser, server and the cache of files serve them all, for these take longest to start;
 * the phone, what it has stored and the back office's records are new each time.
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
    // The line on which the server pushes messages stays open.
    if (!request.url().startsWith(site.origin) || request.resourceType() === 'eventsource') return;
    asked.push(request.url());
    flying.add(request);
  });
  top.on('requestfinished', (request) => flying.delete(request));
  top.on('requestfailed', (request) => flying.delete(request));
  top.on('framedetached', (frame) => flying.forEach((request) => request.frame() === frame && flying.delete(request)));

  async function rest(): Promise<void> {
    for (const end = Date.now() + patience; Date.now() < end;) {
      const before = flying.size ? -1 : asked.length;
      if ((await top.evaluate(() => window.probe.isAtRest())) && asked.length === before) return;
    }
    faults.push(`never comes to rest ${[...flying].map((request) => request.url()).join(' ')}`);
  }

  /** Taps in the newest page that shows it. False when none does. */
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
    // The former pages end first, or they might still write and ask.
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

  /** What went wrong since the start, or since this was last asked, and what is wrong with the pages that are open now. */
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

    /** The back office's records as they are now. */
    records: () => backoffice.db,

    /** A phone whose storage and back office are new, for those who find their own way through the app. */
    startAnew: () => startAnew('demo', []),

    /** Opens the page, leaves it on the screen, and answers what is wrong with it. */
    async visit(address: string, opening: Opening, way: Way = 'demo'): Promise<string[]> {
      const { user, edition, title, from = address, run, taps = [], keep = [] } = opening;
      const phone = await startAnew(way, keep);
      const params = typeof opening.params === 'function' ? opening.params(backoffice.db) : (opening.params ?? {});
      const given = way === 'markup' ? withMarkedWords({ title, params }) : { title, params };
      await phone.launch(from, { user, edition, ...given });
      await rest();
      if (run) {
        const page = await phone.page(from);
        // Not awaited: what opens a pop-up ends with the pop-up's answer.
        // `__name` is what tsx wraps around the functions within it.
        await page.evaluate(`void ((__name) => ${run.toString()})((inner) => inner)(${JSON.stringify(given.params)})`);
        await rest();
      }
      for (const what of taps) {
        // The other ways may rightly have nothing to tap.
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
      for (const end = Date.now() + overlayTime; Date.now() < end && (await hasOverlay());) await rest();
      if (await hasOverlay()) faults.push('an overlay stays');
      return takeFaults(way);
    },

    async close(): Promise<void> {
      await context.close();
      await site.close();
    },
  };
}
