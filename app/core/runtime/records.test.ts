/*
 * Checks the helpers that read and merge records, walk lists, parse queries, evaluate the
 * expressions of markup, and classify or rewrite values and texts. Many inputs are edge cases
 * where a near miss would still look plausible, such as null against an empty text. The expression
 * test adds its functions to the shared page registry and leaves them there.
 */
import { expect, test } from '@playwright/test';
import { evaluate } from './expressions';
import { extendPlain } from './merging';
import { registry } from './page';
import * as records from './records';
import * as texts from './texts';
import * as values from './values';

test('reads fields whatever their case', () => {
  const record = { user_id: 1, Name: 'a', NONE: null };
  expect(records.getVal(record, 'USER_ID', '1')).toBe(1);
  // Neither the given name nor its lower form exists, so the upper form is read, and its null
  // comes back as null, not as an empty text.
  expect(records.getVal(record, 'none', '1')).toBe(null);
  expect(records.getVal(record, 'NAME', true)).toBe('a');
  expect(records.getVal(record, 'absent', true)).toBe('');
  expect(records.getVal(record, 'USER_ID')).toBeUndefined();
  for (const nothing of [null, undefined, 'text', [1], new Date()]) expect(records.getVal(nothing, 'length', '1')).toBe('');
});

test('reads JSON', () => {
  // The second column is for the default mode, the third for mode false. 0 and null are valid JSON
  // but falsy, so even mode false turns them into an empty record.
  for (const [text, asRecord, asValue] of [
    ['{"a":1}', { a: 1 }, { a: 1 }],
    ['[1]', [1], [1]],
    ['0', {}, {}],
    ['null', {}, {}],
    ['5', {}, 5],
    ['{a', {}, undefined],
    ['', {}, undefined],
  ]) {
    expect.soft(records.getJson(text), String(text)).toEqual(asRecord);
    expect.soft(records.getJson(text, false), String(text)).toEqual(asValue);
  }
  expect(records.getJsonString('no json')).toBe('{}');
  expect(['{}', '[]', '0', 'null', 'x'].map(records.isJson)).toEqual([true, true, false, false, false]);
});

test('merges records without harming others', () => {
  const target = { a: { Kept: 1 }, list: [1, 2, 3] };
  // JSON.parse creates __proto__ as an own key, which an object literal would not do. Merging into
  // it would reach Object.prototype and show up on the fresh object checked below.
  const source = JSON.parse('{"A":{"New":2},"LIST":[9],"NOTHING":null,"__proto__":{"harmed":true}}');
  expect(records.extend(target, source, true, undefined, true)).toEqual({
    a: { Kept: 1, New: 2 },
    list: [9, 2, 3],
    nothing: null,
  });
  expect(({} as any).harmed).toBeUndefined();
  expect(records.extend({ a: 1 }, { a: undefined, b: 2, c: 3 } as object, (key) => key !== 'c')).toEqual({ a: 1, b: 2 });
  const nested = { inner: { a: 1, c: 3 }, made: new (class Member {})() };
  // With extend the filter stops at the top level, so the inner c survives, and the instance is
  // copied into a new record. extendPlain filters at each depth and shares the instance.
  const [byVek, byPage] = [records.extend, extendPlain].map((extend) => extend({}, nested, true, (key) => key !== 'c'));
  expect([byVek.inner, byVek.made === nested.made]).toEqual([{ a: 1, c: 3 }, false]);
  expect([byPage.inner, byPage.made === nested.made]).toEqual([{ a: 1 }, true]);
});

test('walks lists and records', () => {
  const seen: unknown[] = [];
  records.each(
    ['a', 'b', 'c'],
    (index, item, count) => {
      seen.push(index, item, count);
      return index > 1;
    },
    true,
  );
  expect(seen).toEqual([2, 'c', 3, 1, 'b', 3]);
  const keys: string[] = [];
  // The record has no key 59, so its length of 60 doesn't make it a list.
  const garment: Record<string, unknown> = { length: 60, colour: 'red' };
  records.each(garment, (key) => keys.push(key));
  expect(keys).toEqual(['length', 'colour']);
});

test('reads and writes queries', () => {
  const address = 'widget://a.html?id=%E4%B8%AD&empty=&token=ab==&bad=%E4%B8';
  expect(records.getQueryString('id', address)).toBe('中');
  expect(records.getQueryString('empty', address)).toBe('');
  // A name must follow the start, a ? or a &, so the d that ends id and bad doesn't match.
  expect(records.getQueryString('d', address)).toBe(null);
  // Empty values are dropped here. The cut-off UTF-8 sequence in bad can't be decoded, so it stays
  // as written.
  expect(records.getQueryString(undefined, address)).toEqual({ id: '中', token: 'ab==', bad: '%E4%B8' });
  expect(records.getQueryString(undefined, 'widget://a.html')).toEqual({});
  // Exclusion is a substring test: "user_id" contains "id", so that key is left out too.
  expect(records.toQueryString({ a: 1, b: 'x y', c: {}, id: 2 }, 'user_id')).toBe('a=1&b=x y');
});

test('resolves what markup names, and runs nothing else', () => {
  Object.assign(registry, {
    greet(this: unknown, ...args: unknown[]) {
      return [this, ...args];
    },
    fail() {
      throw new SyntaxError('a fault of the page');
    },
  });
  expect(evaluate('greet')).toBe(registry.greet);
  expect(evaluate(`greet(1, 'it\\'s "so"', "x", true, {a: 'b'})`, 'me')).toEqual(['me', 1, `it's "so"`, 'x', true, { a: 'b' }]);
  expect(evaluate(`{isNotBuy:'1', list: [1, -2.5]}`)).toEqual({ isNotBuy: '1', list: [1, -2.5] });
  // The registry object inherits constructor, and fail() throws from within a registered function;
  // both must still give undefined.
  for (const text of [
    '',
    7,
    'missing',
    'missing()',
    'greet(',
    'greet(location)',
    'alert(1)',
    'constructor',
    'fail()',
    'a.b',
    '1+1',
  ]) {
    expect.soft(evaluate(text), String(text)).toBeUndefined();
  }
});

test('tells kinds of values', () => {
  expect(['null', 'NULL', '', undefined].every(values.isNullOrEmpty)).toBe(true);
  expect(['Null', ' ', 0].some(values.isNullOrEmpty)).toBe(false);
  expect([' 12 ', '1e3', '.5', '-2.', 3].every(values.isNumber)).toBe(true);
  expect(['12px', '', ' ', '1,000', '0x10', NaN, Infinity, true, null].some(values.isNumber)).toBe(false);
  expect(values.is({}, 'object')).toBe(true);
  expect(values.is('a', 'string', false)).toBe(false);
  expect(values.is(new (class Member {})(), 'member')).toBe(true);
  // Items are compared whole and as text: 12 matches '12', but '34' doesn't match '345'.
  expect([
    values.isArrayContains(['12', '345'], 12),
    values.isArrayContains(['12', '345'], '34'),
    values.isArrayContains('12', 12),
  ]).toEqual([true, false, undefined]);
});

test('writes texts in other forms', () => {
  expect(texts.emojiToUnicode('好😀')).toBe('好\\ud83d\\ude00');
  expect(texts.toUnicode('Ab中')).toBe('ab\\u4e2d');
  expect(texts.toUTF8('ab\\u4e2d')).toBe('ab中');
  expect(texts.getStringByteLen('a中^')).toBe(5);
  // A run of underscores counts as one word break.
  expect(texts.trimUnderLine('a__b_cd', true)).toBe('aBCd');
  expect(texts.getRandom(50, '1')).toMatch(/^\d{50}$/);
});
