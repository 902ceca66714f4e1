/*
 * Checks the number helpers through tables of calls. Each table becomes one test, which spreads a
 * line's leading values as arguments and compares the result with the line's last value. A random
 * draw has no fixed result, so it is tested by its bounds over many calls instead.
 */
import { expect, test } from '@playwright/test';
import * as numbers from './numbers';

/** Each case lists the arguments and, at its end, the expected result. */
function table(name: string, call: (...args: any[]) => unknown, cases: [...args: unknown[], result: unknown][]) {
  test(name, () => {
    for (const line of cases) {
      const args = line.slice(0, -1);
      // toBe compares like Object.is, so 0 and -0 differ: -0.001 rounds to -0 and passes only
      // because the helper turns that into 0. A soft check lets the remaining lines run after a
      // failure.
      expect.soft(call(...args), JSON.stringify(args)).toBe(line.at(-1));
    }
  });
}

table('reads any value as a number', numbers.getFloatValue, [
  ['¥-3.20', -3.2],
  ['共12件', 12],
  ['1,234.5', 1],
  ['12.5元', 12.5],
  [' 1e3 ', 1000],
  ['.5', 0.5],
  [null, 0],
  [undefined, 0],
  [true, 0],
  [NaN, 0],
  [Infinity, 0],
  ['无', 0],
  ['', 0],
]);

// Halves go towards positive infinity: -0.125 is scaled to -12.5 and rounded to -12, which gives
// -0.12.
table('rounds money', numbers.getFloatValue, [
  [2.675, 2.68],
  [-0.125, -0.12],
  [-0.001, 0],
  [1.25, 1, 1.3],
  [1.25, 1.9, 1.3],
  [1.239, 'x', 1.24],
  [1.239, -1, 1.24],
  [-1.234, 2, 1, -1.24],
  [1.239, 2, '1', 1.23],
  [-1.234, 2, '2', -1.23],
  [1.231, 2, 2, 1.24],
  // Amounts that binary numbers can't hold exactly, straight and as results of arithmetic.
  [0.29, 2, '1', 0.29],
  [1.1, 2, '2', 1.1],
  [1.1 * 3, 2, '2', 3.3],
  [19.9 * 3, 2, '1', 59.7],
  [100000.1 - 100000, 2, '2', 0.1],
  [1.23456, 2, '3', 1.23456],
  [1.239, 2, 5, 1.24],
  [1.239, 2, ' 1', 1.24],
  [12, 2, '4', '12.00'],
  [1.5, 2, 4, '1.50'],
  [1.2345, 2, '4', '1.2345'],
]);

// When neither operand has decimals, 2 places are kept, otherwise the sum of theirs: 1.5 / 4 is
// 0.375 and ends as 0.4.
table('reckons without binary tails', numbers.numOperate, [
  [0.1, 0.2, 0.3],
  [10, 3, '/', 3.33],
  [1.5, 4, '/', 0.4],
  [19.9, 3, '*', 59.7],
  [5.5, 2, '%', 1.5],
  ['12元', '2', '-', 10],
  [1, 0, '/', 0],
  ['', 5, '-', 0],
  [1, 2, '^', undefined],
]);

table('finds the top of an axis', numbers.getRoundNum, [
  [13685, 20000],
  [95, 100],
  [100, 100],
  [7, 7],
  [3500, 10000, 10000],
  [-5, 0],
  [0, 0],
]);

table('shortens large figures', numbers.getFormatNumberString, [
  [123456, '12.3万'],
  [12345, '1.23万'],
  [99999, '10万'],
  [1234.567, '1234.57'],
  [-20000, '-20000'],
  ['', ''],
  ['x', ''],
]);

table('groups thousands', numbers.getThousandString, [
  [1234567.8, '1,234,568'],
  [-123456, '-123,456'],
  [-1234, '-1,234'],
  [999, '999'],
  ['无', '0'],
]);

// The inner zeros of 10010 collapse into one 零, and its last zero is dropped.
table('writes Chinese numbers', numbers.toChineseNum, [
  ['2024', '二零二四'],
  [' 无 ', '无'],
  [105, true, '一百零五'],
  [1000, true, '一千'],
  [12, true, '十二'],
  [10, true, '十'],
  [20, true, '二十'],
  [110, true, '一百一十'],
  [10010, true, '一万零一十'],
  [0, true, ''],
  ['007', true, '七'],
  [100000, true, '一零零零零零'],
]);

test('random numbers stay within the bounds of their type', () => {
  const bounds: [string, number, number][] = [
    ['0', 1, 4],
    ['1', 2, 5],
    ['2', 2, 4],
  ];
  for (const [type, low, high] of bounds) {
    // The bounds are passed in reverse to cover their sorting. With 500 draws from at most four
    // values, missing an extreme is practically impossible.
    const drawn = Array.from({ length: 500 }, () => numbers.getRandomNum(5, 1, type));
    expect([Math.min(...drawn), Math.max(...drawn)], type).toEqual([low, high]);
  }
});
