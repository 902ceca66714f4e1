/*
 * Compares the results of the number and rank functions with a table of expected values, where
 * `toBe` also tells the number 0 from the text "0".
 */
import { expect, test } from '@playwright/test';
import { getCommonNumber, getCommonRank, getNumberString } from './numbers';

test('numbers are written as lists and reports show them', () => {
  // Rounding comes before `mul`: 0.12345 becomes 0.1235, then 12.35.
  const cases: [unknown, unknown][] = [
    [getNumberString(1234567.891), '1,234,567.89'],
    [getNumberString(-1234.5, '元'), '-1,234.5元'],
    [getNumberString(-0.001), '0'],
    [getNumberString('', '元'), '0元'],
    [getCommonNumber(''), '-'],
    [getCommonNumber('null', '元'), '-'],
    [getCommonNumber(0), 0],
    [getCommonNumber(0, '', 2, 0, 1, '1'), '-'],
    [getCommonNumber(123456, '元', 2, 0, null, true), '12.3万元'],
    [getCommonNumber('0.12345', '%', 4, 0, 100), '12.35%'],
    [getCommonRank(0, 2, 15), 16],
    [getCommonRank('0', '2', '15', 40, '1'), 25],
    [getCommonRank(0, 0, 15), ''],
  ];
  for (const [written, expected] of cases) expect(written).toBe(expected);
});
