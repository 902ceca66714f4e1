import { isAsBuilt, mayExist, urlOf } from './addresses';
import { answer } from './callbacks';
import { isArray } from './values';

/** A file of the app, as "script/echarts"; the extension may be left out. */
export type FileEntry = string | { url: string };
type Extension = '.js' | '.css';
type Files = Record<string, Promise<unknown>>;

/** The style sheets and the scripts that the page has or is loading, by address. */
export const _loadCss_: Files = {};
export const _loadScript_: Files = {};

/** The paths in a list of files. The list may come from page parameters, so anything that is no path is ignored. */
function pathsOf(list: unknown, extension: Extension): string[] {
  return (isArray(list) ? list : [])
    .map((entry) => entry?.url ?? entry)
    .filter((path) => path && typeof path === 'string')
    .map((path) => (path.endsWith(extension) || /[?:]/.test(path) ? path : path + extension));
}

/** Adds the edition's add-on after each file. If an entry names an add-on itself, its base file is added before it. */
export function withAddOns(list: unknown, extension: Extension, channel?: string): string[] {
  const paths = pathsOf(list, extension);
  if (!channel) return paths;
  const suffix = `_${channel}${extension}`;
  return paths.flatMap((path) => {
    const base = path.replace(suffix, extension);
    return [base, base.replace(extension, suffix)];
  });
}

/** Loads files; the promise settles when each has been loaded or has failed. */
const load = (files: Files, paths: string[], create: (url: string) => HTMLElement, before?: Node) =>
  Promise.all(
    paths.map((path) => {
      const url = urlOf(path);
      return (files[url] ??= new Promise((resolve) => {
        if (!mayExist(path)) return resolve(null);
        const element = create(url);
        for (const end of ['load', 'error']) element.addEventListener(end, resolve, { once: true });
        document.head.insertBefore(element, before ?? null);
      }));
    }),
  );

const styleSheet = (href: string) => Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
const script = (src: string) => Object.assign(document.createElement('script'), { src, async: false });

/** Adds style sheets at the end of the page's head, or before one of its nodes. */
export const addStyles = (list: FileEntry[], before?: Node): Promise<unknown> =>
  load(_loadCss_, pathsOf(list, '.css'), styleSheet, before);

/** Adds style sheets; a page loads each only once. `done` is called without waiting for them. */
export function loadCss(list: FileEntry[], done?: () => void): void {
  void addStyles(list);
  answer(done);
}

/**
 * Loads scripts at the same time and runs them in the order of the list; a page loads each only once. A script that
 * fails is skipped.
 */
export async function loadScript(list: FileEntry[], done?: () => void): Promise<void> {
  await load(_loadScript_, pathsOf(list, '.js'), script);
  answer(done);
}

/**
 * The one file that joins all these scripts, if the build made one, because a page opens faster with it. The single
 * scripts then count as loaded.
 */
export function asJoined(joined: string, paths: string[], channel?: string): string[] {
  const file = [`${joined}_${channel}.js`, `${joined}.js`].find(isAsBuilt);
  if (!file) return paths;
  for (const path of paths) _loadScript_[urlOf(path)] ??= Promise.resolve();
  return [file];
}
