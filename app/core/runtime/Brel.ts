import type { AppConfig } from './types';
import { callFunction, getType, is, isArray, isArrayContains, isFunction, isNumber, isObject, isPlainObject } from './values';

type Ready = (config: AppConfig) => void;

/** Patterns for a whole text. */
export const regBox = {
  email: /^[a-z0-9_.-]+@[0-9a-z.-]+\.[a-z.]{2,6}$/,
  name: /^[a-z0-9_-]{3,16}$/,
  mobile: /^0?1[3-9]\d{9}$/,
  tel: /^0\d{2,3}-\d{7,8}$/,
  identity: /^([1-9]\d{14}|[1-9]\d{16}[\dxX])$/,
};

/** What shared code calls on a page that has set it. */
export interface PageHooks {
  onCommonTabClick?: (this: HTMLElement, val: string, changed: boolean, tab: JQuery) => void;
  onOrderClick?: (this: HTMLElement, raise: string, item: JQuery) => void;
  onHeaderInit?: () => void;
  onFooterInit?: () => void;
  onCommonCommentListRefresh?: (counts: any) => void;
  doSearch?: (value?: string) => void;
  resetInput?: (icon: HTMLElement) => void;
}

const queue: Ready[] = [];
let started: AppConfig | null = null;

const names = (permission: string | string[]) =>
  typeof permission === 'string' ? [permission] : isArray(permission) ? permission : [];

const page = {
  isNumber, getType, isFunction, isObject, isArray, isArrayContains, is, callFunction,

  /** Runs the callback when the page has started, or at once when it has. */
  ready(callback: Ready): void {
    if (typeof callback !== 'function') return;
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
  on(name: string, callback: (...args: any[]) => void): void {
    if (typeof name === 'string' && typeof callback === 'function') {
      (page as Record<string, unknown>)[`on${name}`] = callback;
    }
  },

  /** Copies members that are not absent; `accept` may refuse one by answering false. */
  extend(target: any, source: any, deep?: any, accept?: (key: string, target: any, source: any) => unknown): any {
    if (typeof deep === 'function') return page.extend(target, source, false, deep);
    for (const key in source) {
      if (key === '__proto__') continue;
      const value = source[key];
      if (deep === true && (isPlainObject(value) || isArray(value))) {
        const same = isArray(value) ? isArray(target[key]) : isPlainObject(target[key]);
        if (!same) target[key] = isArray(value) ? [] : {};
        page.extend(target[key], value, true, accept);
      } else if (accept?.call(page, key, target, source) !== false && value !== undefined) {
        target[key] = value;
      }
    }
    return target;
  },

  isValidMobile: (text?: string) => !!text && regBox.mobile.test(text),
  isValidTel: (text?: string) => !!text && regBox.tel.test(text),

  /** One record a permission, in the order asked. */
  hasPermission: (permission: string | string[]) => globalThis.device?.permissions.check(names(permission)) ?? [],

  requestPermission: (permission: string | string[]) =>
    globalThis.device?.permissions.request(names(permission), 10001),
};

/** The page object as the runtime knows it. Pages get it from `core` with the business members added. */
export const pageObject = page as typeof page & PageHooks;
