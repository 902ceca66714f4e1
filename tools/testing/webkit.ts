// The phone in WebKit, which is the web view of every iPhone. It is held as a person does, by a pointer and keys: a focus or a click
// by script would hide what goes wrong under a finger.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import type { Readable } from 'node:stream';
import '../../device/harness';
import type { Opening } from './phone';
import { expect, test as base } from '.';

interface IPhone {
  /** Opens a page of the app, and nothing else. */
  open(address: string, opening: Opening): Promise<void>;
  /** Waits until a finger can touch this text or label, and returns where. */
  see(name: string): Promise<number[]>;
  tap(name: string): Promise<void>;
  type(text: string): Promise<void>;
  /** Holds a code in front of the scanner. */
  showCode(code: string): Promise<void>;
}

/** The middle of the newest element with this text or label, if a finger can touch it. Runs in the browser. */
function find(name: string): number[] | undefined {
  const hits: number[][] = [];
  const drawnAt = (page: Document, x: number, y: number): Element[] => {
    const drawn = page.elementsFromPoint(x, y);
    const inner = (drawn[0] as HTMLIFrameElement | undefined)?.contentDocument;
    if (!inner) return drawn;
    const { left, top } = drawn[0]!.getBoundingClientRect();
    return drawnAt(inner, x - left, y - top);
  };
  const search = (page: Document, toRight: number, down: number): void => {
    for (const element of page.querySelectorAll('body *')) {
      const { left, top, width, height } = element.getBoundingClientRect();
      const inner = (element as HTMLIFrameElement).contentDocument;
      if (inner) search(inner, toRight + left, down + top);
      const text = [...element.childNodes].map((node) => (node.nodeType === Node.TEXT_NODE ? node.nodeValue : '')).join('');
      if (![text.trim(), element.getAttribute('placeholder'), element.getAttribute('aria-label')].includes(name)) continue;
      const [x, y] = [Math.round(toRight + left + width / 2), Math.round(down + top + height / 2)];
      const drawn = drawnAt(document, x, y);
      // A button may lie over its own text, but not the loading overlay.
      if (drawn.includes(element) && (element.contains(drawn[0]!) || drawn[0]!.contains(element))) hits.push([x, y]);
    }
  };
  search(document, 0, 0);
  return hits.at(-1);
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0);
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}

const programs = ['/usr/bin/Xvfb', '/usr/bin/WebKitWebDriver'];

export const test = base.extend<{ iPhone: IPhone }>({
  iPhone: async ({ office: { site, backoffice } }, use, info) => {
    const missing = programs.filter((program) => !existsSync(program));
    if (missing.length) console.log(`Skipped, as this machine has no ${missing.join(' and ')}`);
    info.skip(missing.length > 0);

    // Each phone has a screen of its own: the keyboard of a shared one belongs to whoever was last.
    const screen = spawn(programs[0]!, ['-displayfd', '3'], { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
    const [display] = await once(screen.stdio[3] as Readable, 'data');
    const port = await freePort();
    // The browser's sandbox needs rights that containers lack. Only our own pages are opened.
    const env = { ...process.env, DISPLAY: `:${String(display).trim()}`, WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1' };
    const driver = spawn(programs[1]!, [`--port=${port}`], { stdio: 'ignore', env });
    let session = `http://127.0.0.1:${port}/session`;
    const tell = async (command: string, body: object): Promise<any> => {
      const { value } = await (await fetch(session + command, { method: 'POST', body: JSON.stringify(body) })).json();
      if (value?.error) throw new Error(`${value.error}: ${value.message}`);
      return value;
    };
    /** Runs a function in the phone's page. */
    const run = <A extends unknown[], R>(act: (...given: A) => R, ...args: A): Promise<Awaited<R>> =>
      tell('/execute/sync', { script: `return (${act}).apply(null, arguments)`, args });
    const act = (type: string, actions: object[]) => tell('/actions', { actions: [{ type, id: type, actions }] });

    const phone: IPhone = {
      async open(address, { user = 'clerk', title, params }) {
        await run((userinfo) => window.phone!.store.set('userinfo', userinfo), JSON.stringify(backoffice.signIn(user!)));
        const request = { title, content: `widget://${address}.html`, ...params };
        await run((given) => window.phone!.open({ name: 'test', url: 'widget://base.html', params: given }), request);
      },
      async see(name) {
        let [at, before]: (number[] | undefined)[] = [];
        // It must stay where it is, as a dialog still moves when it appears.
        const isThere = async () => {
          [before, at] = [at, await run(find, name)];
          return at && String(at) === String(before);
        };
        await expect.poll(isThere, `"${name}" can be touched`).toBe(true);
        return at!;
      },
      async tap(name) {
        const [x, y] = await phone.see(name);
        const button = 0;
        await act('pointer', [
          { type: 'pointerMove', x, y },
          { type: 'pointerDown', button },
          { type: 'pointerUp', button },
        ]);
      },
      async type(text) {
        for (const value of text)
          await act('key', [
            { type: 'keyDown', value },
            { type: 'keyUp', value },
          ]);
      },
      showCode: (code) => run((shown) => window.phone!.simulated.code(shown), code),
    };

    try {
      await expect(async () => {
        const { sessionId } = await tell('', { capabilities: {} });
        session += `/${sessionId}`;
      }).toPass();
      await tell('/window/rect', { width: 1000, height: 1000 });
      await tell('/url', { url: `${site.origin}/?edition=base&page=` });
      await expect.poll(() => run(() => Boolean(window.phone))).toBe(true);
      await run(() => window.phone!.ready);
      await use(phone);
      await fetch(session, { method: 'DELETE' });
    } finally {
      driver.kill();
      screen.kill();
    }
  },
});
