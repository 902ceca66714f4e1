import { isArray, isFunction, isObject, isPlainObject } from './values';

/** Refuses a value by returning false. */
type Accept = (key: string, target: any, source: any) => unknown;

interface Rules {
  /** Whether a record is merged into the target's own. Lists are then merged too; without `opens` both are shared. */
  opens?: (value: unknown) => boolean;
  accept?: Accept;
  lowerKeys?: boolean;
  /** The rules for nested records and lists, where they differ. */
  inside?: Rules;
}

function merge(target: any, source: any, rules: Rules): any {
  const { opens, accept, lowerKeys, inside = rules } = rules;
  for (const key of Object.keys(source ?? {})) {
    const name = lowerKeys === true ? key.toLowerCase() : key;
    // Parsed JSON may contain this key. Writing to it would change every object of the page.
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
 * Copies the source's fields into the target and returns the target. Only if `deep` is exactly true, nested records and
 * lists are merged; otherwise they are shared. `accept` and `lowerKeys` apply to the source's own keys, not to nested
 * ones.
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

/** Like `Vek.extend`, but instances of classes stay shared, and `accept` applies at every depth. */
export function extendPlain<T extends object, S>(
  this: unknown,
  target: T,
  source: S,
  deep?: boolean | Accept,
  accept?: Accept,
): T & S {
  return merge(target, source, rulesOf(this, isPlainObject, deep, accept));
}
