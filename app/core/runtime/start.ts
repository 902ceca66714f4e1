import { pageObject } from './Brel';
import type { AppConfig, LoginUser } from './types';
import { Lang } from './Lang';
import { VekApi } from './VekApi';

/** Prefix from the page to the app's root: "../" once per folder. */
export let rootUrl = '';
export let nouserpic = 'css/images/nouserpic2.png';
export let nouserpic2 = nouserpic;
export let nostyleimg = 'css/images/no_style3.png';
export let nodepoticon = 'css/images/no_depot2.png';
export let nopicture = 'css/images/no_style1.png';
export let userInfo: LoginUser | null = null;
VekApi.on('userInfo', (user: LoginUser) => {
  userInfo = user;
});
export let queryParameter: Record<string, string> | null = null;

type Entry = string | { url: string };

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

const address = new URL(location.href);
const marker = 'widget/';
/** The page's path below the app's root, as "html/clerk/list.html". */
export const pagePath = address.pathname.split(marker).slice(1).join(marker);
const packageRoot = address.pathname.includes('/fs/widget/') ? 'fs://widget/' : 'widget://';

const loaded = new Set<string>();

function urlOf(entry: Entry): string {
  const path = typeof entry === 'string' ? entry : typeof entry?.url === 'string' ? entry.url : '';
  const url = /https?:\/\/|file:\/\/\/|\.\.?\//.test(path) ? path : rootUrl + path.replace(/^\//, '');
  const day = new Date();
  const stamp = `_t_=${day.getFullYear()}${day.getMonth() + 1}${day.getDate()}`;
  return url + (url.includes('?') ? '&' : '?') + stamp;
}

/** False for a file that the package is known not to hold, so that an absent add-on costs nothing. */
function mayExist(url: string): boolean {
  const path = new URL(url, address).pathname.split(marker).slice(1).join(marker);
  return !path || !globalThis.device || device.files.kind(packageRoot + path) === 'file';
}

/** Takes the list's new entries: each file is loaded once in a page. */
function take(list: Entry[]): string[] {
  const urls = (Array.isArray(list) ? list.splice(0) : []).map(urlOf);
  return urls.filter((url) => !loaded.has(url) && loaded.add(url) && mayExist(url));
}

/** Adds style sheets to the page; nobody waits for them. */
export function loadCss(list: Entry[], done?: () => void): void {
  for (const url of take(list)) {
    const link = document.createElement('link');
    link.rel = 'stylesheet';
    link.href = url;
    document.head.append(link);
  }
  done?.();
}

/** Loads scripts side by side and runs them in the order of the list. One that fails is skipped. */
export function loadScript(list: Entry[], done?: () => void): void {
  let waiting = 1;
  const ended = () => {
    if (--waiting === 0) done?.();
  };
  for (const url of take(list)) {
    const script = document.createElement('script');
    script.src = url;
    script.async = false;
    waiting++;
    script.addEventListener('load', ended, { once: true });
    script.addEventListener('error', ended, { once: true });
    document.head.append(script);
  }
  ended();
}

/** Each file is followed by its edition's add-on; an entry that names an add-on is preceded by its base. */
function withAddOns(list: Entry[], channel: string | undefined, extension: '.js' | '.css'): Entry[] {
  if (!channel) return list;
  const suffix = `_${channel}${extension}`;
  return list.flatMap((entry) => {
    const path = typeof entry === 'string' ? entry : entry.url;
    const base = path.replace(suffix, extension);
    return [base, base.replace(extension, suffix)];
  });
}

function ownFile(folder: 'css' | 'script', extension: string): string[] {
  const cut = pagePath.lastIndexOf('/') + 1;
  const name = pagePath.slice(cut).replace('.html', extension);
  return pagePath ? [`${pagePath.slice(0, cut)}${folder}/${name}`] : [];
}

let begun = false;

/** The device calls this when the page is read and the bridge is there. */
export function apiready(): void {
  if (begun) return;
  begun = true;
  rootUrl = '../'.repeat(Math.max(0, pagePath.split('/').length - 1));
  nouserpic = nouserpic2 = rootUrl + nouserpic;
  nostyleimg = rootUrl + nostyleimg;
  nodepoticon = rootUrl + nodepoticon;
  nopicture = rootUrl + nopicture;

  const options = globalThis.device?.page.params ?? {};
  const config = VekApi.appConfig();
  const list = (value: unknown): Entry[] => (Array.isArray(value) ? value : []);
  const styles = [...sharedStyles, ...list(options.csses)];
  const scripts = [...sharedScripts, ...list(options.scripts)];
  if (String(options.loadUrlCss) !== '0') styles.push(...ownFile('css', '.css'));
  if (String(options.loadUrlScript) !== '0') scripts.push(...ownFile('script', '.js'));

  loadCss(withAddOns(styles, config.channel, '.css'));
  loadScript(withAddOns(scripts, config.channel, '.js'), () => begin(config));
}

function begin(config: AppConfig): void {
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
  if (!globalThis.device) apiready();
}, 3000);
