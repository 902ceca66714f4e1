/*
 * Checks `byId` against a plain search while rows are added and removed, so that the positions it
 * remembers go stale.
 */
import { expect, test } from '@playwright/test';
import { byId } from './lookup';

test('a row is found by its id wherever rows have come and gone', () => {
  const rows = ['a', 'b', 'c'].map((id) => ({ id }));
  const found = () =>
    [...'abcdef'].filter((id) => byId(rows, id) === rows.find((row) => row.id === id) && byId(rows, id)).join('');
  expect(found()).toBe('abc');
  rows.push({ id: 'd' });
  expect(found()).toBe('abcd');
  rows.unshift({ id: 'e' });
  expect(found()).toBe('abcde');
  // Removes "b", which moves "c" and "d" up by one.
  rows.splice(2, 1);
  expect(found()).toBe('acde');
  rows.splice(0, 1);
  rows.push({ id: 'f' });
  expect(found()).toBe('acdf');
});
