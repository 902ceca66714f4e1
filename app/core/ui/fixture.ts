// A phone with the real core and small pages that a test defines, for cases that no page of the app shows by itself.
import { type Frame, type Page, expect } from '@playwright/test';
import { build } from 'esbuild';
import { readFileSync } from 'node:fs';
import { servePhone, type Site } from '../../../device/fixture';
import '../../../device/harness';
import { core as coreAsGlobal } from '../../../tools/bundling/bundles';

declare global {
  var core: typeof import('../index');
}

/** Pages by their address, each with the markup of its body and its script. */
export type Pages = Record<string, { markup?: string; script?: string }>;

const bundle = async (file: string, options = {}): Promise<string> =>
  (await build({ entryPoints: [file], bundle: true, write: false, format: 'iife', logLevel: 'error', ...options })).outputFiles[0]
    .text;

export async function serveCore(pages: Pages, config: object = {}, files: Record<string, string> = {}): Promise<Site> {
  const host = readFileSync('app/pickers/html/UI/transparent_pop.html', 'utf8');
  const hostScript = await bundle('app/pickers/html/UI/transparent_pop.ts', {
    plugins: [coreAsGlobal],
  });
  const all: Pages = { 'html/UI/transparent_pop': { markup: host, script: hostScript }, ...pages };
  const served: Record<string, string> = {
    'script/entrance.js': await bundle('app/core/index.ts', { globalName: 'core' }),
    'res/config.json': JSON.stringify(config),
    ...files,
  };
  for (const [address, { markup = '', script }] of Object.entries(all)) {
    const root = '../'.repeat(address.split('/').length - 1);
    served[`${address}.html`] =
      `<!doctype html><html class="dn"><head><script src="${root}script/entrance.js"></script></head><body>${markup}</body></html>`;
    if (script) served[address.replace(/([^/]*)$/, 'script/$1.js')] = script;
  }
  return servePhone(served);
}

/** Waits until the page with this address has started in the window of this name, and returns its frame. */
export async function pageAt(top: Page, address: string, window = 'test'): Promise<Frame> {
  let found: Frame | undefined;
  await expect(async () => {
    for (const frame of top.frames().filter((one) => one.url().includes(`/widget/${address}.html`))) {
      const state = () => !document.documentElement.classList.contains('dn') && device.page.window;
      if ((await frame.evaluate(state).catch(() => null)) === window) found = frame;
    }
    expect(found, `${address} in ${window}`).toBeTruthy();
  }).toPass({ intervals: [5, 10, 20, 50, 100] });
  return found!;
}

export async function openAlone(top: Page, site: Site, address: string, params: object = {}): Promise<Frame> {
  await top.goto(`${site.origin}/?page=${address}&params=${encodeURIComponent(JSON.stringify(params))}`);
  return pageAt(top, address);
}
