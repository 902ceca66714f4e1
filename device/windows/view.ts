import type { FrameReport, JsonRecord, Opening, PageLook } from '../contract';
import { Client, type PageWindow } from './client';
import { h, later } from '../screen/dom';
import { kindOf } from '../files/files';
import { addressOf, placeOf, webAddress } from '../files/paths';
import type { PhoneWindow } from './windows';
import { workerFor } from '../files/writable';

const views = new WeakMap<Element, View>();

/** The view that contains a page, found by the page's frame element. */
export const viewOf = (frame: Element | null): View | undefined => (frame ? views.get(frame) : undefined);

interface PageRequest extends PageLook, Opening {
  url: string;
  params?: JsonRecord;
}

/** A place in a window that shows one page after another: the window's own page, or one of its frames. */
export class View {
  readonly element = h('div', { className: 'view' });
  client: Client | null = null;
  look: PageLook = {};
  /** The page's parameters as text, so that every page reads its own copy. */
  params = '{}';
  url = '';
  /** The number of pages of other sites that this view has shown, including the first. */
  steps = 0;
  private frame: HTMLIFrameElement | null = null;
  private onClosed: (() => void) | undefined;

  constructor(
    readonly window: PhoneWindow,
    readonly name = '',
    readonly group = '',
  ) {
    this.element.dataset.frame = name;
  }

  /** Loads a page in place of the current one. */
  show(request: PageRequest): void {
    this.end();
    this.close();
    // Only copies are kept. An object of the opener would keep the opener's whole page in memory.
    const { params, onClosed, ...look } = request;
    this.onClosed = onClosed;
    this.url = request.url;
    this.look = look;
    this.params = JSON.stringify(params ?? {});
    this.steps = 0;
    this.element.style.background = request.background ?? '';
    this.report({ kind: 'start' });

    const place = placeOf(request.url);
    if (!place) {
      this.load(request.url, false);
    } else if (kindOf(place) !== 'file') {
      this.fail('没有找到这个页面', addressOf(place));
    } else {
      const address = webAddress(place, /[?#].*$/.exec(request.url)?.[0]);
      if (place.root === 'widget') this.load(address, true);
      else void this.loadWritten(address, place.root);
    }
  }

  private async loadWritten(address: string, root: 'fs' | 'cache' | 'album'): Promise<void> {
    const url = this.url;
    const ready = await workerFor(root);
    if (this.url !== url) return;
    if (ready) this.load(address, true);
    else this.fail('这个浏览器不能运行更新后的页面', this.url);
  }

  private load(address: string, own: boolean): void {
    const frame = h('iframe', { src: address });
    // A page of another site must not be able to replace the phone's page in the browser.
    if (!own) frame.sandbox.value = 'allow-scripts allow-same-origin allow-forms allow-popups allow-modals';
    frame.addEventListener('load', () => this.loaded(frame, own));
    views.set(frame, this);
    this.frame = frame;
    this.element.append(frame);
  }

  private loaded(frame: HTMLIFrameElement, own: boolean): void {
    if (frame !== this.frame) return;
    this.steps++;
    const page = frame.contentDocument;
    const connected = !!page && this.client?.document === page;
    if (own && !connected) {
      this.fail('页面打不开，请检查网络后重试', this.url);
      return;
    }
    if (!connected) this.client?.end();
    this.report({ kind: 'progress', value: 100 });
    this.report({ kind: 'end' });
    this.report({ kind: 'address', value: page?.URL ?? this.url });
    if (!page) return;
    this.report({ kind: 'title', value: page.title });
    const title = page.querySelector('title');
    if (title) new MutationObserver(() => this.report({ kind: 'title', value: page.title })).observe(title, { childList: true });
  }

  /** Loads the page again. For its opener the page counts as open all the time. */
  private retry(): void {
    const { url, look, params, onClosed } = this;
    this.onClosed = undefined;
    this.show({ ...look, url, params: JSON.parse(params), onClosed });
  }

  private report(report: FrameReport): void {
    later(() => this.window.loads.tell(this.name, report));
  }

  /** Shows that the page can't be loaded, with buttons to try again and to go back. */
  private fail(message: string, address: string): void {
    this.close();
    this.report({ kind: 'end', error: message });
    const leave = this.group ? null : h('button', { type: 'button', onclick: () => this.window.leave(this) }, '返回');
    const again = h('button', { type: 'button', onclick: () => this.retry() }, '重试');
    this.element.append(
      h(
        'div',
        { className: 'failed', role: 'alert' },
        h('div', { className: 'failed-mark', 'aria-hidden': 'true' }),
        h('h1', {}, message),
        h('p', {}, address),
        again,
        leave,
      ),
    );
  }

  /** Registers the page that now runs in this view; the former one is ended. */
  connect(window: PageWindow): Client {
    this.client?.end();
    const client = new Client(window, this);
    this.client = client;
    window.addEventListener('pagehide', (event) => event.persisted || client.end());
    return client;
  }

  /** Ends the page for good, and tells its opener. The page's last events still arrive before that. */
  end(): void {
    this.client?.end();
    if (this.onClosed) later(this.onClosed);
    this.onClosed = undefined;
  }

  /** Ends the page. Its frame is removed a moment later, because the page itself may have called this. */
  close(): void {
    this.client?.end();
    this.client = null;
    this.frame = null;
    const old = [...this.element.childNodes];
    if (old.length) later(() => old.forEach((node) => node.remove()));
  }
}
