import { ownFile } from './addresses';
import { pageObject } from './Brel';
import { Lang } from './Lang';
import { _loadCss_, _loadScript_, addStyles, asJoined, loadCss, loadScript, withAddOns } from './loading';
import { registry } from './page';
import { joinedScripts, sharedScripts } from './shared';
import type { AppConfig, LoginUser } from './types';
import { VekApi } from './VekApi';

export { nodepoticon, nopicture, nostyleimg, nouserpic, nouserpic2, pagePath, rootUrl } from './addresses';
export { loadCss, loadScript };

/** Who is logged in, an empty record when nobody is. It is there before the page's `ready` runs. */
export let userInfo: LoginUser | null = null;
VekApi.on('userInfo', (user: LoginUser) => {
  userInfo = user;
});
/** The parameters in the page's own address. */
export let queryParameter: Record<string, string> | null = null;

const sharedStyles = ['css/common_custom', 'css/header'];

/** What runs between the last script and the page's own `ready`; the widgets and services enter theirs. */
export const startSteps: ((config: AppConfig) => void)[] = [];

/** A page whose declarations or shared markup are damaged still has to open. */
function attempt<T>(step: () => T): T | undefined {
  try {
    return step();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

/** An opener adds files by the parameters `csses` and `scripts`, and keeps others out by "0" for their option. */
async function loadFiles({ channel }: AppConfig): Promise<void> {
  const params = globalThis.device?.page.params ?? {};
  const unlessOff = (option: string, list: () => unknown) => (String(params[option]) === '0' ? [] : attempt(list));
  const styles = (...lists: unknown[]) => lists.flatMap((list) => withAddOns(list, '.css', channel));
  const scripts = (...lists: unknown[]) => lists.flatMap((list) => withAddOns(list, '.js', channel));

  const shared = addStyles(styles(sharedStyles));
  const placeOfDeclared = document.head.appendChild(new Comment());
  const own = addStyles(
    styles(
      params.csses,
      unlessOff('loadUrlCss', () => [ownFile('css')]),
    ),
  );
  await loadScript([
    ...asJoined(joinedScripts, scripts(sharedScripts), channel),
    ...scripts(
      params.scripts,
      unlessOff('loadUrlScript', () => [ownFile('script')]),
    ),
  ]);

  // A page declares further files in its own script. They come later so, but its own rules and functions go before theirs.
  const declared = addStyles(styles(unlessOff('loadPageCss', () => pageObject.getPageCss?.())), placeOfDeclared);
  const functions = { ...registry };
  await loadScript(scripts(unlessOff('loadPageScript', () => pageObject.getPageScript?.())));
  Object.assign(registry, functions);
  // A page that is shown before its style sheets jumps, and measures itself wrongly.
  await Promise.all([shared, own, declared]);
}

function onLoadAll(config: AppConfig): void {
  for (const term of document.querySelectorAll('lang')) {
    term.textContent = Lang.get(term.getAttribute('code') ?? '') || term.textContent;
  }
  userInfo = VekApi.getLoginUser();
  queryParameter = VekApi.getQueryString();
  document.documentElement.classList.remove('dn');
  for (const step of startSteps) attempt(() => step(config));
  pageObject.onPageReady(config);
}

let begun = false;

/** The device calls this when the page is read and the bridge is there. */
async function apiready(): Promise<void> {
  if (begun) return;
  begun = true;
  const config = VekApi.appConfig();
  await loadFiles(config);
  onLoadAll(config);
}

/** What the page object has of the start. */
export const pageStart = { apiready, loadCss, loadScript, _loadCss_, _loadScript_ };

Object.assign(window, { apiready });

// A page that opens outside the phone starts all the same.
window.setTimeout(() => {
  if (!globalThis.device) void apiready();
}, 3000);
