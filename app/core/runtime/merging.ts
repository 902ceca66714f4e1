import { isArray, isFunction, isObject, isPlainObject } from './values';

/** May refuse a value by answering false. */
type Accept = (key: string, target: any, source: any) => unknown;

interface Rules {
  /** Which records are merged, as lists then are, instead of shared. */
  opens?: (value: unknown) => boolean;
  accept?: Accept;
  lowerKeys?: boolean;
  /** The rules for what is opened, where they differ. */
  inside?: Rules;
}

function merge(target: any, source: any, rules: Rules): any {
  const { opens, accept, lowerKeys, inside = rules } = rules;
  for (const key of Object.keys(source ?? {})) {
    const name = lowerKeys === true ? key.toLowerCase() : key;
    // Parsed JSON may hold this name, and writing to it would change every record of the page.
    if (name === '__proto__') continue;
    const value = source[key];
    if (opens && (isArray(value) || opens(value))) {
      if (!(isArray(value) ? isArray : opens)(target[name])) target[name] = isArray(value) ? [] : {};
      merge(target[name], value, inside);
    } else if (accept?.(key, target, source) !== false && value !== undefined) {
      target[name] = value;
    }
  }
  return target;
}

function rulesOf(subject: unknown, opens: Rules['opens'], deep?: boolean | Accept, accept?: Accept | null): Rules {
  return { opens: deep === true ? opens : undefined, accept: (isFunction(deep) ? deep : accept)?.bind(subject) };
}

/**
 * Copies what the source has into the target and returns the target. Deep only with exactly true: records and lists
 * are then merged instead of shared. `accept` and `lowerKeys` count for the source's own keys, not for nested ones.
 */
export function extend<T extends object, S>(
  this: unknown,
  target: T,
  source: S,
  deep?: boolean | Accept,
  accept?: Accept | null,
  lowerKeys?: boolean,
): T & S {
  return merge(target, source, { ...rulesOf(this, isObject, deep, accept), lowerKeys, inside: { opens: isObject } });
}

/** As `Vek.extend`, but what a class has made stays shared, and `accept` is asked at every depth. */
export function extendPlain<T extends object, S>(
  this: unknown,
  target: T,
  source: S,
  deep?: boolean | Accept,
  accept?: Accept,
): T & S {
  return merge(target, source, rulesOf(this, isPlainObject, deep, accept));
}
