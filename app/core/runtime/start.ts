import { pageObject } from './Brel';
import type { AppConfig, LoginUser } from './types';
import { Lang } from './Lang';
import { VekApi } from './VekApi';

const address = new URL(location.href);
const belowRoot = (pathname: string) => pathname.split('widget/').slice(1).join('widget/');
/** The page's path below the app's root, as "html/clerk/list.html". */
export const pagePath = belowRoot(address.pathname);
const folder = pagePath.slice(0, pagePath.lastIndexOf('/') + 1);
const packageRoot = address.pathname.includes('/fs/widget/') ? 'fs://widget/' : 'widget://';

/** Prefix from the page to the app's root: "../" once per folder. */
export const rootUrl = folder.replace(/[^/]+\//g, '../');
/** Pictures for what has none of its own: a person, goods, a store, anything else. */
export const nouserpic = `${rootUrl}css/images/nouserpic2.png`;
export const nouserpic2 = nouserpic;
export const nostyleimg = `${rootUrl}css/images/no_style3.png`;
export const nodepoticon = `${rootUrl}css/images/no_depot2.png`;
export const nopicture = `${rootUrl}css/images/no_style1.png`;

/** Who is logged in, an empty record when nobody is. It is there before the page's `ready` runs. */
export let userInfo: LoginUser | null = null;
VekApi.on('userInfo', (user: LoginUser) => {
  userInfo = user;
});
/** The parameters in the page's own address. */
export let queryParameter: Record<string, string> | null = null;

/** Registries, terms and settings that every page has, in the order in which they may build on each other. */
const sharedScripts = [
  'html/vip/script/vip_opts.js',
  'html/style/script/style_opts.js',
  'html/user/script/menus.js',
  'html/script/msg_datas.js',
  'script/common_custom.js',
  'script/language/lang.js',
  'script/settings/setting.js',
];
const sharedStyles = ['css/common_custom.css', 'css/header.css'];

/** What runs between the last script and the page's own `ready`; the widgets and services enter theirs. */
export const startSteps: ((config: AppConfig) => void)[] = [];

/** Each file with the date, so that a phone's cache keeps it for a day at most. */
function urlOf(path: string): string {
  const url = /https?:\/\/|file:\/\/\/|\.\.?\//.test(path) ? path : rootUrl + path.replace(/^\//, '');
  const day = new Date();
  const stamp = `_t_=${day.getFullYear()}${day.getMonth() + 1}${day.getDate()}`;
  return url + (url.includes('?') ? '&' : '?') + stamp;
}

/** False for a file that the package is known not to hold, so that an absent add-on costs nothing. */
function mayExist(url: string): boolean {
  const path = belowRoot(new URL(url, address).pathname);
  return !path || !globalThis.device || device.files.kind(packageRoot + path) === 'file';
}

/** The files that the page has or is loading, by address. */
const files = new Map<string, Promise<unknown>>();

function load(url: string, create: (url: string) => HTMLElement): Promise<unknown> {
  const known = files.get(url);
  if (known) return known;
  const loading = new Promise<unknown>((resolve) => {
    if (!mayExist(url)) return resolve(null);
    const element = create(url);
    for (const end of ['load', 'error']) element.addEventListener(end, resolve, { once: true });
    document.head.append(element);
  });
  files.set(url, loading);
  return loading;
}

const styleSheet = (href: string) => Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
const script = (src: string) => Object.assign(document.createElement('script'), { src, async: false });

/** Adds style sheets to the page, each once; nobody waits for them. */
export function loadCss(paths: string[]): void {
  for (const path of paths) void load(urlOf(path), styleSheet);
}

/** Loads scripts side by side, each once in a page, and runs them in the order of the list. One that fails is skipped. */
export async function loadScript(paths: string[], done?: () => void): Promise<void> {
  await Promise.all(paths.map((path) => load(urlOf(path), script)));
  done?.();
}

/** Each file is followed by its edition's add-on; an entry that names an add-on is preceded by its base. */
function withAddOns(paths: string[], channel: string | undefined, extension: '.js' | '.css'): string[] {
  if (!channel) return paths;
  const suffix = `_${channel}${extension}`;
  return paths.flatMap((path) => {
    const base = path.replace(suffix, extension);
    return [base, base.replace(extension, suffix)];
  });
}

/** The page's own file in the folder beside it. */
const ownFile = (kind: 'css' | 'script', extension: string): string =>
  `${folder}${kind}/${pagePath.slice(folder.length).replace('.html', extension)}`;

let begun = false;

/** The device calls this when the page is read and the bridge is there. */
async function apiready(): Promise<void> {
  if (begun) return;
  begun = true;
  const config = VekApi.appConfig();
  loadCss(withAddOns([...sharedStyles, ownFile('css', '.css')], config.channel, '.css'));
  await loadScript(withAddOns([...sharedScripts, ownFile('script', '.js')], config.channel, '.js'));

  for (const term of document.querySelectorAll('lang')) {
    term.textContent = Lang.get(term.getAttribute('code') ?? '') || term.textContent;
  }
  userInfo = VekApi.getLoginUser();
  queryParameter = VekApi.getQueryString();
  document.documentElement.classList.remove('dn');
  for (const step of startSteps) {
    try {
      step(config);
    } catch (error) {
      // A page whose shared markup is damaged still has to open.
      console.error(error);
    }
  }
  pageObject.onPageReady(config);
}

Object.assign(window, { apiready });

/** A page that opens outside the phone starts all the same. */
window.setTimeout(() => {
  if (!globalThis.device) void apiready();
}, 3000);
