import { escapePattern } from './patterns';
import { isArray, isFunction, isNumber, isObject } from './values';

export { extend } from './merging';

/** A field's name in lower and in upper case. Lists read the same few names for every row, so both forms are kept. */
const forms = new Map<string, { lower: string; upper: string }>();

function formsOf(key: string) {
  let found = forms.get(key);
  if (!found) forms.set(key, (found = { lower: key.toLowerCase(), upper: key.toUpperCase() }));
  return found;
}

/**
 * Reads a field of a server record, whose names may be in upper or lower case. Mode '1' tries the name as given, then
 * in lower, then in upper case. Mode true takes the first name that is equal regardless of its case.
 */
export function getVal(record: unknown, key: string, mode?: '1' | true): any {
  if (!key || typeof key !== 'string' || !isObject(record)) return '';
  if (mode === '1') {
    const value = record[key];
    if (value !== undefined && value !== null) return value;
    const { lower, upper } = formsOf(key);
    return record[lower] ?? record[upper];
  }
  if (mode !== true) return record[key];
  const found = findKey(record, key, true);
  return found === undefined ? '' : record[found];
}

function findKey(record: object, key: string, ignoreCase: boolean): string | undefined {
  if (!ignoreCase) return Object.keys(record).find((name) => name === key);
  const lower = key.toLowerCase();
  return Object.keys(record).find((name) => name.toLowerCase() === lower);
}

/** Whether a record has the key; '1' ignores the letter case. The callback gets the key as the record writes it. */
export function isObjectContain(
  this: unknown,
  record: unknown,
  key: string,
  ignoreCase?: unknown,
  callback?: (found: { res: boolean; key?: string; obj: any }) => void,
): boolean {
  if (!key || typeof key !== 'string' || !isObject(record)) return false;
  const found = findKey(record, key, ignoreCase === true || String(ignoreCase) === '1');
  callback?.call(this, { res: found !== undefined, key: found, obj: record });
  return found !== undefined;
}

/**
 * Calls the callback for each item of a list with (index, item, count), or for each field of a record with (key,
 * value), until it returns false.
 */
export function each<T>(
  list: ArrayLike<T> | null | undefined,
  callback: (index: number, item: T, count: number) => unknown,
  reverse?: boolean,
): void;
export function each<T>(record: Record<string, T>, callback: (key: string, value: T) => unknown): void;
export function each(collection: any, callback: (...args: any[]) => unknown, reverse?: boolean): void {
  if (typeof collection !== 'object' || collection === null || !isFunction(callback)) return;
  if (!isListLike(collection)) {
    if (!isObject(collection)) return;
    for (const key of Object.keys(collection)) if (callback(key, collection[key]) === false) return;
    return;
  }
  const count = Number(collection.length);
  for (let step = 0; step < count; step++) {
    const index = reverse === true ? count - 1 - step : step;
    if (callback(index, collection[index], count) === false) return;
  }
}

/** Whether a value is a list. A record that merely has a field "length", as a garment may, is none. */
const isListLike = (value: any): boolean =>
  isArray(value) || (isNumber(value.length) && (Number(value.length) === 0 || Number(value.length) - 1 in value));

type NoJson = (text: string, error: unknown) => void;

function parse(text: string, failed?: unknown): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    if (isFunction(failed)) failed(text, error);
    return undefined;
  }
}

/**
 * Reads a text as JSON; records and lists come back as they are. Anything else gives an empty record. With `mode` false
 * numbers, true and texts come back too, and a text that is no JSON gives undefined. A function as `mode` is called
 * when the text is no JSON.
 */
export function getJson(value: unknown, mode?: false | NoJson): any {
  if (isObject(value) || isArray(value)) return value;
  const parsed = typeof value === 'string' ? parse(value, mode) : undefined;
  if (parsed === undefined) return mode === false ? undefined : {};
  return typeof parsed === 'object' || mode === false ? parsed || {} : {};
}

/** Writes the result of `getJson` as JSON text; a value that is no record or list gives "{}". */
export function getJsonString(
  value: unknown,
  filter?: ((key: string, value: any) => any) | (string | number)[] | null,
  indent?: string | number,
): string {
  try {
    return JSON.stringify(getJson(value), filter as null, indent);
  } catch {
    return '{}';
  }
}

/** Whether the value is a record, a list, or a text that holds one as JSON. */
export function isJson(value: unknown): boolean {
  const read = typeof value === 'string' ? parse(value) : value;
  return isObject(read) || isArray(read);
}

/** Whether a record, list or text is empty. */
export const isJSONNull = (value: unknown): boolean => !value || Object.keys(Object(value)).length === 0;

export const isJsonEmpty = (value: unknown): boolean => getJsonString(value) === '{}';

/** Writes the texts and numbers of a record as "a=1&b=2", without encoding them. Keys that `exclusions` contains are left out. */
export function toQueryString(record: unknown, exclusions?: string | null): string {
  if (!isObject(record) && !isArray(record)) return '';
  return Object.entries(record)
    .filter(([key, value]) => !exclusions?.includes(key) && (typeof value === 'string' || typeof value === 'number'))
    .map(([key, value]) => `${key}=${value}`)
    .join('&');
}

/** A parameter of an address, by default of the page's own; null when it is missing. Without a name: all parameters. */
export function getQueryString(name: string, address?: string): string | null;
export function getQueryString(name?: undefined, address?: string): Record<string, string>;
export function getQueryString(name?: string, address = globalThis.location?.search): any {
  if (typeof address !== 'string') return null;
  const query = address.slice(address.indexOf('?') + 1);
  if (name) {
    const found = new RegExp(`(?:^|[&?])${escapePattern(name)}=([^&]*)`).exec(query);
    return found && decode(found[1]!);
  }
  const pairs = query.split('&').map((pair) => /^([^=]+)=(.+)$/s.exec(pair) ?? []);
  return Object.fromEntries(pairs.filter(([whole]) => whole).map(([, key, value]) => [key, decode(value!)]));
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
