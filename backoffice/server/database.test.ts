/*
 * Checks that sets of demo records are equal when new, independent of each other afterwards, and
 * complete in their files even when a table is read late.
 */
import { expect, test } from '@playwright/test';
import '..';
import { createDatabase, fillDatabase } from './database';

test('each set has the records that are made anew, as its own', () => {
  const [made, one, other] = [fillDatabase(), createDatabase(), createDatabase()];
  for (const table of ['stores', 'users', 'members', 'couponTypes'] as const) expect(one[table]).toEqual(made[table]);

  const [{ id, name }] = other.users;
  // These changes must come before `one.stock` is first read below; otherwise its rows would
  // already exist and the check would prove nothing.
  one.users[0]!.name = '改名';
  one.stores.length = 0;
  one.smsCodes.set('13800000000', '1234');
  // Tables that are made from other tables are made from the original records, not from changed ones.
  expect(one.stock.length).toBe(made.stock.length);
  expect(other.users[0]).toMatchObject({ id, name });
  expect(other.stores).toEqual(made.stores);
  expect(createDatabase().smsCodes.size).toBe(0);
});

test('a set that has shown its files already gets those that come with a later table', () => {
  const sets = [createDatabase(), createDatabase()];
  // Reading `files` makes that table before `prizes`, so the pictures have to be added when
  // `prizes` is read.
  for (const { files } of sets) expect(files.get('none')).toBeUndefined();
  for (const { files, prizes } of sets) {
    expect(prizes.length).toBeGreaterThan(0);
    for (const { picture } of prizes) expect(files.get(picture), picture).toBeTruthy();
  }
});
