import { expect, type Frame, type Locator, type Page } from '@playwright/test';
import { demoLogins, Refusal, type Backoffice, type Handler } from '../../backoffice';
import { type Ask, findService } from '../../backoffice/server/service';
import '../../device/harness';
import { knownPlaces } from '../../device/services/places';
import { editions } from '../files';
import type { Site } from '../serve';

export interface Opening {
  /** The parameters of the page. */
  params?: Record<string, unknown>;
  /** The login code of a demo user, or null for no user. Default: "clerk". */
  user?: string | null;
  edition?: string;
  /** Shows the page in the standard window with this title, as the app opens most pages. */
  title?: string;
}

/** How the network fails: the request never arrives, or the server carries it out and its answer is lost. */
export type Loss = 'request' | 'answer' | undefined;

declare global {
  interface Window {
    toastsShown: string[];
  }
}

/** Taps again. Without the pause two taps on the same element would count as a double tap, and the second would do nothing. */
export async function tapAgain(target: Locator): Promise<void> {
  await target.page().waitForTimeout(350);
  await target.click();
}

/** Records the toasts. Runs in the browser, before each document. */
function noteToasts(): void {
  if (window !== window.top) return;
  window.toastsShown = [];
  addEventListener('DOMContentLoaded', () => {
    const place = document.getElementById('toasts');
    if (!place) return;
    new MutationObserver((changes) => {
      for (const { addedNodes } of changes) addedNodes.forEach((toast) => window.toastsShown.push(toast.textContent ?? ''));
    }).observe(place, { childList: true });
  });
}

/**
 * The pages that already record their toasts. The tour uses one browser page for hundreds of phones, and would
 * otherwise add the script for each of them.
 */
const noting = new WeakSet<Page>();

/** The phone that a test controls. Each test has its own phone and back office. */
export class TestPhone {
  private edition = '';

  constructor(
    readonly top: Page,
    readonly backoffice: Backoffice,
    private readonly site: Site,
  ) {}

  /** Opens a page of the app, as "html/index_vip", for a logged-in user, and waits until the page has started. */
  async open(address: string, opening?: Opening): Promise<Frame> {
    return this.page(address, await this.launch(address, opening));
  }

  /** Opens a page without waiting for it, and returns the pages that were there before. */
  async launch(address: string, { params = {}, user = 'clerk', edition = 'base', title }: Opening = {}): Promise<Frame[]> {
    if (this.edition !== edition) {
      expect(Object.keys(editions()), 'the editions').toContain(edition);
      if (!noting.has(this.top)) await this.top.addInitScript(noteToasts);
      noting.add(this.top);
      await this.top.goto(`${this.site.origin}/?edition=${edition}&page=`);
      await this.top.waitForFunction(() => window.phone?.ready);
      // A browser in a test has no position, so the phone gets one.
      await this.top.evaluate(
        (at) => window.phone!.simulated.position(at),
        knownPlaces.find(({ city }) => city === '杭州市')!,
      );
      this.edition = edition;
    }
    const login = user === null ? null : this.backoffice.signIn(user);
    const url = `widget://${address}.html`;
    const request =
      title === undefined
        ? { name: 'test', url, params }
        : { name: 'test', url: 'widget://base.html', params: { title, content: url, ...params } };
    // The former window may stay for a moment, with the same page in it.
    const former = this.top.frames();
    await this.top.evaluate(
      ([userinfo, opening]) => {
        if (userinfo) window.phone!.store.set('userinfo', userinfo);
        else window.phone!.store.remove('userinfo');
        window.phone!.open(opening);
      },
      [login && JSON.stringify(login), request] as const,
    );
    return former;
  }

  /** Starts the whole app, as by a tap on its icon. The phone has granted all permissions and keeps this user's password. */
  async start({ user = 'clerk', edition = 'base' }: Pick<Opening, 'user' | 'edition'> = {}): Promise<void> {
    await this.open('error/error', { user, edition });
    for (const { code, password } of demoLogins.filter((login) => login.code === user)) {
      await this.top.evaluate(([name, secret]) => window.phone!.secrets.set(name, secret), [`password:${code}`, password]);
    }
    await this.top.goto(`${this.site.origin}/?edition=${edition}`);
    await this.top.waitForFunction(() => window.phone?.ready);
  }

  /** Ends the app and opens it again, as when the phone needed the memory. */
  async restart(): Promise<void> {
    // Waits until no page is starting. A page that starts is blocked while it reads a file, and if the test also routes
    // requests, the browser could never close it.
    await expect(async () => {
      const starting = this.top.frames().map((frame) => frame.evaluate(() => document.documentElement.classList.contains('dn')));
      expect(await Promise.all(starting)).not.toContain(true);
    }).toPass({ intervals: [20, 50, 100] });
    await this.top.reload();
  }

  /** Waits until the page with this address has started, and returns it. If the app has opened several, this is the newest. */
  async page(address: string, former: Frame[] = []): Promise<Frame> {
    // The name of one page contains brackets.
    const path = new RegExp(`widget/${address.replace(/[()]/g, '\\$&')}(_(${Object.keys(editions()).join('|')}))?\\.html`);
    let found: Frame | undefined;
    await expect(async () => {
      found = this.top
        .frames()
        .reverse()
        .find((frame) => path.test(frame.url()) && !former.includes(frame));
      expect(found, `no page ${address} is open`).toBeTruthy();
      expect(await found!.evaluate(() => document.documentElement.classList.contains('dn'))).toBe(false);
    }).toPass({ intervals: [5, 10, 20, 50, 100] });
    return found!;
  }

  /** Calls `open` and returns the page that it opens, even if an earlier page with this address is still there. */
  async opened(address: string, open: () => Promise<unknown>): Promise<Frame> {
    const former = this.top.frames();
    await open();
    return this.page(address, former);
  }

  /** Lets the test answer the calls of a service. */
  answer(service: string, handler: Handler): void {
    this.backoffice.answer(service, handler);
  }

  /** Makes a service refuse its next calls, by default all until the returned function is called. */
  refuse(service: string, reason = '', times = Infinity): () => void {
    let left = times;
    this.answer(service, (ask) => (left-- > 0 ? Promise.reject(new Refusal(reason)) : findService(service)!.handler(ask)));
    return () => void (left = 0);
  }

  /** Delays calls of a service until the returned function is called. `which` chooses the calls. */
  hold(service: string, which: (ask: Ask) => unknown = () => true, then: Handler = findService(service)!.handler): () => void {
    let release!: () => void;
    const released = new Promise<void>((resolve) => (release = resolve));
    this.answer(service, async (ask) => {
      if (which(ask)) await released;
      return then(ask);
    });
    return release;
  }

  /** Makes the network lose the next call of a service. If `loss` is a function, it decides for each call. */
  lose(service: string, loss: Loss | (() => Loss)): void {
    const next = [loss];
    this.answer(service, async (ask) => {
      const lost = typeof loss === 'function' ? loss() : (next.shift() as Loss);
      const act = async () => findService(service)!.handler(ask);
      if (!lost) return act();
      if (lost === 'answer') await act().catch(() => {});
      return new Response('', { status: 502 });
    });
  }

  /** Sets a parameter of the clerk's store. */
  setParameter(code: string, value: string): void {
    this.backoffice.db.parameters.unshift({ code, scopeId: '101', value });
  }

  /** The parameters of every request that this service got, the oldest first. */
  requests(service: string): Record<string, any>[] {
    return this.backoffice.requests.filter((one) => one.name === service).map((one) => one.params);
  }

  /** The toasts that were shown and that `expectToast` hasn't removed yet, the oldest first. */
  toasts(): Promise<string[]> {
    return this.top.evaluate(() => window.toastsShown);
  }

  /**
   * Waits for a toast. It may have disappeared already, as a busy machine can be late. The toast and all earlier ones
   * are then removed from the list.
   */
  async expectToast(text: string): Promise<void> {
    await expect.poll(() => this.toasts()).toContain(text);
    await this.top.evaluate((one) => window.toastsShown.splice(0, window.toastsShown.indexOf(one) + 1), text);
  }

  /** Holds a code in front of the scanner or camera. */
  showCode(code: string): Promise<void> {
    return this.top.evaluate((text) => window.phone!.simulated.code(text), code);
  }

  /** Presses the phone's back key. */
  back(): Promise<void> {
    return this.top.evaluate(() => window.phone!.back());
  }

  /** Pulls the page in front down, as a user does to refresh it. */
  async pull(): Promise<void> {
    const { mouse } = this.top;
    await mouse.move(180, 200);
    await mouse.down();
    await mouse.move(180, 450, { steps: 5 });
    await mouse.up();
  }

  /** Names of the open windows, the lowest first. */
  windows(): Promise<string[]> {
    return this.top.evaluate(() => window.phone!.windows.names());
  }

  /** Interrupts the network, slows it down, or restores it. */
  async network(state: 'good' | 'slow' | 'lost'): Promise<void> {
    await this.top.context().addCookies([{ name: 'network', value: state, url: this.site.origin }]);
  }
}
