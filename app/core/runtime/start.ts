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

/** The logged-in user; an empty record when nobody is logged in. Set before the page's `ready` runs. */
export let userInfo: LoginUser | null = null;
VekApi.on('userInfo', (user: LoginUser) => {
  userInfo = user;
});
/** The parameters in the page's own address. */
export let queryParameter: Record<string, string> | null = null;

const sharedStyles = ['css/common_custom', 'css/header'];

/** Steps that run after the last script has loaded and before the page's own `ready`. Widgets and services add theirs here. */
export const startSteps: ((config: AppConfig) => void)[] = [];

/** Runs a step of the start and reports its error, so that the page still opens when a part of it is damaged. */
function attempt<T>(step: () => T): T | undefined {
  try {
    return step();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

/**
 * Loads the page's files. The page's opener can add files by the parameters `csses` and `scripts`, and leave out others
 * by "0" for their option.
 */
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

  // The page's own script names these further files, so they load after it. Still the page's own rules and functions
  // must win over theirs.
  const declared = addStyles(styles(unlessOff('loadPageCss', () => pageObject.getPageCss?.())), placeOfDeclared);
  const functions = { ...registry };
  await loadScript(scripts(unlessOff('loadPageScript', () => pageObject.getPageScript?.())));
  Object.assign(registry, functions);
  // The page must not show before its style sheets have loaded: its layout would jump, and scripts would measure wrong sizes.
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

/** The device calls this when the page has been parsed and the bridge to the phone is ready. */
async function apiready(): Promise<void> {
  if (begun) return;
  begun = true;
  const config = VekApi.appConfig();
  await loadFiles(config);
  onLoadAll(config);
}

/** The members that the start adds to the page object. */
export const pageStart = { apiready, loadCss, loadScript, _loadCss_, _loadScript_ };

Object.assign(window, { apiready });

// Outside the phone nobody calls `apiready`, so the page starts by itself.
window.setTimeout(() => {
  if (!globalThis.device) void apiready();
}, 3000);
