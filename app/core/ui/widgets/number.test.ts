/*
 * Checks number cleaning and rounding during typing, then the stricter final reading, which adds
 * faults for missing or too small numbers.
 */
import { expect, test } from '@playwright/test';
import { readNumber, typedNumber } from './number';

test('a number field takes what may become a number within its bounds', () => {
  const typed = (text: string, rule = {}) => typedNumber(text, rule);
  expect
    .soft(['0005', '0012a.3.4', '-0.5', '--5', '.5', '12。5', '', '-', '1.0', '1.006'].map((text) => typed(text)))
    .toEqual(['5', '12.34', '-0.5', '-5', '0.5', '12.5', '', '-', '1.0', '1.01']);
  expect.soft(typed('2.57', { decimal: 1, decimal_type: '1' })).toBe('2.5');
  // The number of a bank card has more digits than a JavaScript number can hold exactly.
  expect.soft(typed('6222021234567890123')).toBe('6222021234567890123');

  const rule = { min: 10, max: 100, default: 20 };
  // Above the maximum, 150 becomes the default 20. Below the minimum, -3 is replaced at once, but
  // 5 stays because more digits may follow.
  expect.soft(['150', '150.', '-3', '5', '50'].map((text) => typed(text, rule))).toEqual(['20', '20', '20', '5', '50']);
  const read = (text: string, more = {}) => readNumber(text, { ...rule, ...more });
  expect.soft([read('5').fault, read('').fault, read('-').fault]).toEqual(['不能小于10', '请输入数字', '请输入数字']);
  // The final reading drops a trailing dot; mode 4 pads to two decimals.
  expect.soft([read('50.'), read('50', { decimal_type: '4' })]).toEqual([{ value: '50' }, { value: '50.00' }]);
});
