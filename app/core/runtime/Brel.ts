// Pages import `app/core/Brel.ts`, which adds the members of the services to this object.
import type { FileEntry } from './loading';
import { extendPlain } from './merging';
import { getVal } from './records';
import type { AppConfig } from './types';
import { callFunction, getType, is, isArray, isArrayContains, isFunction, isNumber, isObject, isPlainObject } from './values';

type Ready = (config: AppConfig) => void;

/** Patterns that must match a whole text. */
export const regBox = {
  email: /^[a-z0-9_.-]+@[0-9a-z.-]+\.[a-z.]{2,6}$/,
  name: /^[a-z0-9_-]{3,16}$/,
  mobile: /^0?1[3-9]\d{9}$/,
  tel: /^0\d{2,3}-\d{7,8}$/,
  identity: /^([1-9]\d{14}|[1-9]\d{16}[\dxX])$/,
};

/** Functions that a page may set on the page object, and that shared code then calls. */
interface PageHooks {
  /**
   * Further style sheets and scripts, set by the page's script as it loads. They and their add-ons have been loaded
   * when `ready` is called.
   */
  getPageCss?: () => FileEntry[];
  getPageScript?: () => FileEntry[];
  onCommonTabClick?: (this: HTMLElement, val: string, changed: boolean, tab: JQuery) => void;
  onOrderClick?: (this: HTMLElement, raise: string, item: JQuery) => void;
  onHeaderInit?: () => void;
  onFooterInit?: () => void;
  onCommonCommentListRefresh?: (counts: any) => void;
  doSearch?: (value?: string) => void;
  resetInput?: (icon: HTMLElement) => void;
}

type HookNames<Key = keyof PageHooks> = Key extends `on${infer Name}` ? Name : never;

const queue: Ready[] = [];
let started: AppConfig | null = null;

const names = (permission: string | string[]) =>
  typeof permission === 'string' ? [permission] : isArray(permission) ? permission : [];

const page = {
  isNumber,
  getType,
  isFunction,
  isObject,
  isArray,
  isArrayContains,
  is,
  callFunction,
  getVal,
  extend: extendPlain,

  /** Runs the callback once the page has started; at once if it already has. */
  ready(callback: Ready): void {
    if (!isFunction(callback)) return;
    if (started) callback.call(page, started);
    else queue.push(callback);
  },

  /** The page start calls this once; a callback that is added meanwhile runs at once. */
  onPageReady(config: AppConfig): void {
    started = config;
    while (queue.length) queue.shift()!.call(page, config);
  },

  /** Sets one member, or every member of a record. */
  config(key: string | Record<string, unknown>, value?: unknown): void {
    if (isPlainObject(key)) Object.assign(page, key);
    else if (key !== null && key !== undefined) (page as Record<string, unknown>)[key as string] = value;
  },

  /** Sets the hook that shared code calls: `on('OrderClick', …)` sets `onOrderClick`. */
  on<Name extends HookNames>(name: Name, callback: NonNullable<PageHooks[`on${Name}`]>): void {
    if (isFunction(callback)) page.config(`on${name}`, callback);
  },

  isValidMobile: (text?: string) => !!text && regBox.mobile.test(text),
  isValidTel: (text?: string) => !!text && regBox.tel.test(text),

  /** One record for each permission, in the order of the names. */
  hasPermission: (permission: string | string[]) => globalThis.device?.permissions.check(names(permission)) ?? [],

  requestPermission: (permission: string | string[]) => globalThis.device?.permissions.request(names(permission), 10001),
};

/** The page object without the business members. Pages get the complete one from `core`. */
export const pageObject = page as typeof page & PageHooks;
