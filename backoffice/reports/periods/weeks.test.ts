import { expect, test } from '@playwright/test';
import { getYearWeeks } from '../../../app/core/runtime/dates';
import { weeksOf } from './weeks';

test('the weeks of a year are those that the app counts', () => {
  // These years begin on every day of the week, and leap years are among them.
  for (let year = 2018; year < 2032; year++) {
    const counted = getYearWeeks(new Date(year, 0, 1), true).map(({ start, end }) => [start, end]);
    expect(weeksOf(year).map(({ begin, end }) => [begin, end])).toEqual(counted);
  }
});
