import { escapePattern } from './patterns';

const toString = Object.prototype.toString;

/** The kind of a value: "[object Array]", "[object Date]" and so on. */
export const getType = (value: unknown): string => toString.call(value);

export const isFunction = (value: unknown): value is (...args: any[]) => any => typeof value === 'function';

export const isArray = (value: unknown): value is any[] => Array.isArray(value);

/** Whether the value is a record; a list, a date or null is none. */
export function isObject(value: unknown): value is Record<string, any> {
  if (typeof value !== 'object' || value === null) return false;
  return Object.getPrototypeOf(value) === Object.prototype || toString.call(value) === '[object Object]';
}

/** Whether the value is a literal or parsed JSON, not an instance of a class. */
export function isPlainObject(value: unknown): value is Record<string, any> {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** Also true for the texts "undefined", "null" and "NULL", which the server sends for empty fields. */
export const isNullOrEmpty = (value: unknown): value is null | undefined | '' =>
  value === undefined || value === null || value === '' || value === 'undefined' || value === 'null' || value === 'NULL';

const numberText = /^\s*[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?\s*$/i;

/** Whether the value is a finite number, or a text that is one number as a whole: "12.5" but not "12px" or "1,000". */
export const isNumber = (value: unknown): boolean =>
  typeof value === 'number' ? Number.isFinite(value) : typeof value === 'string' && numberText.test(value);

export const isDomElement = (value: unknown): value is Element =>
  typeof value === 'object' && value !== null && (value as Node).nodeType === 1;

/** Tests a value's kind by name: `is(value, 'date')`. An instance of a class has the name of its class. */
export function is(value: unknown, name: string, ignoreCase = true): boolean {
  if (typeof name !== 'string') return false;
  const kind = isObject(value)
    ? (Object.getPrototypeOf(value)?.constructor.name ?? 'Object')
    : getType(value).slice('[object '.length, -1);
  return ignoreCase === false ? kind === name : kind.toLowerCase() === name.toLowerCase();
}

/** Whether the list contains the value as a whole word: "12,34" contains 34 but not 3. Undefined when `list` is no list. */
export function isArrayContains(list: unknown, value: unknown): boolean | undefined {
  if (!isArray(list)) return undefined;
  return new RegExp(`(^|[^\\p{L}\\p{N}_])${escapePattern(String(value))}(?![\\p{L}\\p{N}_])`, 'u').test(list.join());
}

/** Calls a callback if it is a function, with the same `this`. */
export function callFunction(this: unknown, callback: unknown, ...args: unknown[]): any {
  return isFunction(callback) ? callback.apply(this, args) : undefined;
}
