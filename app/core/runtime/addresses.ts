const belowRoot = (pathname: string) => pathname.split('widget/').slice(1).join('widget/');

/** The page's path below the app's root, as "html/clerk/list.html". */
export const pagePath = belowRoot(location.pathname);
const folder = pagePath.slice(0, pagePath.lastIndexOf('/') + 1);
const isCopy = location.pathname.includes('/fs/widget/');
const packageRoot = isCopy ? 'fs://widget/' : 'widget://';

/** Prefix from the page to the app's root: "../" once per folder. */
export const rootUrl = folder.replace(/[^/]+\//g, '../');

/** The pictures for members and staff, goods, stores and anything else that has no picture of its own. */
export const nouserpic = `${rootUrl}css/images/nouserpic2.png`;
export const nouserpic2 = nouserpic;
export const nostyleimg = `${rootUrl}css/images/no_style3.png`;
export const nodepoticon = `${rootUrl}css/images/no_depot2.png`;
export const nopicture = `${rootUrl}css/images/no_style1.png`;

/** The page's own style sheet or script, in the folder beside it. */
export const ownFile = (kind: 'css' | 'script'): string =>
  `${folder}${kind}/${pagePath.slice(folder.length).replace('.html', kind === 'css' ? '.css' : '.js')}`;

/** Whether a path is an address. All other paths begin at the app's root. */
const isAddress = (path: string) => /https?:\/\/|file:\/\/\/|\.\.?\//.test(path);

/** The address from which a page loads a file. It contains the date, so that the phone caches the file for a day at most. */
export function urlOf(path: string): string {
  const url = isAddress(path) ? path : rootUrl + path.replace(/^\//, '');
  const day = new Date();
  const stamp = `_t_=${day.getFullYear()}${day.getMonth() + 1}${day.getDate()}`;
  return url + (url.includes('?') ? '&' : '?') + stamp;
}

function ownPath(path: string): string {
  if (!isAddress(path)) return path.replace(/^\/|\?.*/g, '');
  const { origin, pathname } = new URL(path, location.href);
  return origin === location.origin ? belowRoot(pathname) : '';
}

/** False if the package surely doesn't hold the file, which saves a vain request for an add-on. */
export function mayExist(path: string): boolean {
  if (!globalThis.device) return true;
  const own = ownPath(path);
  return !own || device.files.kind(packageRoot + own) === 'file';
}

/** True if the file is surely the one that the build made. In the writable copy of the app any file may have been replaced. */
export const isAsBuilt = (path: string): boolean => !!globalThis.device && !isCopy && mayExist(path);
