import { getJson } from './records';
import { isObject } from './values';
import type { LoginUser } from './types';

/** The fields of the object on which these functions are called. */
interface Keeper {
  _d_?: Record<string | number, any>;
  loginUser?: LoginUser | null;
  _loginUser_?: LoginUser;
}

/** Keeps a value until the page closes, or reads it back. */
export function data(this: Keeper, key: string | number, value?: any, store?: Record<string | number, any>): any {
  if (typeof key !== 'number' && (typeof key !== 'string' || !key)) return undefined;
  const kept = isObject(store) ? store : (this._d_ ??= {});
  if (value !== undefined) kept[key] = value;
  return kept[key];
}

/**
 * Keeps a text for all pages and later starts of the app, or reads it back; null when there is none. Keeping returns
 * false when the phone has no room: the text is then lost when the app closes.
 */
export function storage(key: string): string | null;
export function storage(key: string, value: string | number | boolean | null): boolean;
export function storage(key: string, value?: unknown): string | null | boolean | undefined {
  if (!key || typeof key !== 'string') return undefined;
  if (value === undefined) return globalThis.device?.store.get(key) ?? null;
  return globalThis.device?.store.set(key, String(value)) ?? false;
}

export function removeStorage(key: string): void {
  if (key && typeof key === 'string') globalThis.device?.store.remove(key);
}

const isSession = (user: unknown): user is LoginUser => isObject(user) && Boolean(user.SESSIONKEY);

/**
 * The logged-in user; an empty record when nobody is logged in. A given user, or the JSON text of one, becomes the
 * logged-in user; true removes the stored one.
 */
export function getLoginUser(this: Keeper, user?: LoginUser | string | boolean | null): LoginUser {
  if (user === true) {
    storage('userinfo', '');
    return {};
  }
  const given = typeof user === 'string' ? getJson(user) : user;
  if (isSession(given)) {
    storage('userinfo', JSON.stringify(given));
    return (this.loginUser = given);
  }
  if (typeof user === 'string') return {};
  if (isSession(this._loginUser_)) return this._loginUser_;
  const stored = getJson(storage('userinfo'));
  if (isSession(stored)) this.loginUser = stored;
  return isSession(this.loginUser) ? this.loginUser : {};
}
