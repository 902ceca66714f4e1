// Runs in every page of the phone before the page's own scripts, and tells the tour how the page is doing.

export interface Probe {
  /** The timers that will end soon. Until then the page isn't complete. */
  readonly timers: Set<number>;
  /** Waits for the next frames, and returns whether all pages have come to rest. */
  isAtRest(): Promise<boolean>;
  hasOverlay(): boolean;
  /** Whether the page in front shows that it is loading, or its window that it is busy. */
  isWaiting(): boolean;
  /** The messages of lists and records that could not be loaded. */
  failures(): string[];
  /** The name of the page in front if it shows nothing at all. */
  blank(): string | undefined;
  faults(): string[];
}

declare global {
  interface Window {
    probe: Probe;
  }
}

const soonMilliseconds = 400;
const timers = new Set<number>();
const { setTimeout: start, clearTimeout: stop } = window as Window;
Object.assign(window, {
  setTimeout(call: TimerHandler, delay = 0, ...given: unknown[]) {
    const id = start(call, delay, ...given);
    if (delay > soonMilliseconds) return id;
    timers.add(id);
    start(() => timers.delete(id), delay);
    return id;
  },
  clearTimeout(id: number) {
    timers.delete(id);
    stop(id);
  },
});

/** This page and all pages in its frames, except those of other sites. */
const within = (page: Document): Document[] => [
  page,
  ...[...page.querySelectorAll('iframe')].flatMap((frame) => (frame.contentDocument ? within(frame.contentDocument) : [])),
];

const shown = <T extends Element>(page: Document, selector: string) =>
  [...page.querySelectorAll<T>(selector)].filter((element) => element.checkVisibility({ visibilityProperty: true }));

/** The page in the middle of the screen. */
function inFront(): Document {
  for (let page = document; ;) {
    const frame = page.elementFromPoint(innerWidth / 2, innerHeight / 2);
    if (!(frame instanceof page.defaultView!.HTMLIFrameElement) || !frame.contentDocument) return page;
    page = frame.contentDocument;
  }
}

/** The pages of the window in front. Windows below it may wait for a login. If the phone shows a dialog, there are none. */
function frontPages(): Document[] {
  const front = document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('[data-window]');
  const frames = [...(front?.querySelectorAll('iframe') ?? [])];
  return frames.flatMap(({ contentDocument }) => (contentDocument ? within(contentDocument) : []));
}

const overlays = (page: Document) => shown(page, '[data-type="zy_toast_loading"], #progress .progress');

/** A page is hidden until its script has run. At the very beginning it has no element at all. */
const isStarting = (page: Document) => page.documentElement?.classList.contains('dn') ?? true;

const isBusy = (page: Document) => page.readyState !== 'complete' || isStarting(page) || !!page.defaultView?.probe?.timers.size;

const nameOf = (page: Document) => page.location.pathname.split('widget/')[1] ?? 'the phone';

function faultsOf(page: Document): string[] {
  const faults: string[] = [];
  const inputs = shown<HTMLInputElement>(page, 'input, textarea').flatMap(({ value, placeholder }) => [value, placeholder]);
  const text = [page.body?.innerText, ...inputs].join('\n');
  const slip = /.{0,20}(undefined|NaN|(?<![a-z])null(?![a-z])|\[object Object]|\$\{).{0,20}/.exec(text);
  if (slip) faults.push(`shows "${slip[1]}": ${slip[0]}`);

  const width = Math.max(page.documentElement?.scrollWidth ?? 0, page.body?.scrollWidth ?? 0);
  if (page !== document && width > innerWidth) faults.push(`is ${width} px wide`);

  // A rich text may show the injected picture, but not the code that came with it.
  const injected = page.querySelector('[injected], [tap="injected"], [onerror], img[src$="injected"]:not(.rich *)');
  if (injected) faults.push(`a text became markup: ${injected.parentElement!.outerHTML.slice(0, 200)}`);
  return faults.map((fault) => `${nameOf(page)} ${fault}`);
}

const failuresOf = (page: Document) =>
  shown<HTMLElement>(page, '.nodata.failed').map(({ innerText }) => `${nameOf(page)} fails with the demo records: ${innerText}`);

window.probe = {
  timers,
  async isAtRest() {
    const wasBusy = within(document).some(isBusy);
    await new Promise((drawn) => requestAnimationFrame(() => start(drawn)));
    return !wasBusy && !within(document).some(isBusy);
  },
  hasOverlay: () => within(document).some((page) => overlays(page).length),
  isWaiting: () => frontPages().some((page) => overlays(page).length) || shown(inFront(), '.loading').length > 0,
  failures: () => within(document).flatMap(failuresOf),
  blank() {
    const page = inFront();
    return page.body?.innerText.trim() || shown(page, 'img, canvas, video, svg, input, iframe').length ? undefined : nameOf(page);
  },
  faults: () =>
    within(document)
      .filter((page) => !isStarting(page))
      .flatMap(faultsOf),
};
