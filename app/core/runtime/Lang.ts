import { each, extend, getVal } from './records';
import { callFunction, getType, is, isArray, isFunction, isNullOrEmpty, isNumber, isObject, isPlainObject } from './values';

const languages = ['zh-cn', 'zh-tw', 'en-us'] as const;
type Language = (typeof languages)[number];
type Term = Partial<Record<Language, string>>;

const terms = new Map<string, Term>();

/** The business words that differ between editions, by key. */
export const Lang = {
  isNullOrEmpty,
  isNumber,
  getType,
  isFunction,
  isObject,
  isArray,
  is,
  each,
  callFunction,
  extend,
  getVal,

  /** Adds words. If a key is known already, only the given languages change. */
  register(table: Record<string, Term>): void {
    if (!isPlainObject(table)) return;
    for (const [key, given] of Object.entries(table)) {
      const texts = languages.filter((language) => typeof given?.[language] === 'string');
      if (!texts.length) continue;
      terms.set(key, { ...terms.get(key), ...Object.fromEntries(texts.map((language) => [language, given[language]])) });
    }
  },

  /** The edition's word for a key; undefined when there is none. */
  get(key: string, language?: Language | ''): string | undefined {
    return terms.get(key)?.[language || 'zh-cn'];
  },

  /** A copy of a key's words in all languages; without a key, of all keys. */
  lang,
};

function lang(key: string): Term | undefined;
function lang(): Record<string, Term>;
function lang(key?: string): unknown {
  return structuredClone(key && typeof key === 'string' ? terms.get(key) : Object.fromEntries(terms));
}
