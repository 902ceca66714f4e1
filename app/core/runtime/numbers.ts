import { choice } from './patterns';
import { isNumber } from './values';

/** 0 half up, 1 down, 2 up, 3 not rounded, 4 a text filled with zeros. */
type Rounding = '0' | '1' | '2' | '3' | '4' | 0 | 1 | 2 | 3 | 4;

/**
 * Any value as a number: "¥3.20" is 3.2, and a value without a number is 0. Rounded to 2 decimals unless told
 * otherwise. Modes: "0" half up, "1" down, "2" up, "3" not rounded, "4" a text with at least that many decimals.
 */
export function getFloatValue(value: unknown, decimals: unknown, mode: '4' | 4): string;
export function getFloatValue(value: unknown, decimals?: unknown, mode?: Exclude<Rounding, '4' | 4>): number;
export function getFloatValue(value: unknown, decimals?: unknown, mode?: unknown): any;
export function getFloatValue(value: unknown, decimals?: unknown, mode?: unknown): number | string {
  const number = toNumber(value);
  const places = decimals === undefined || !isNumber(decimals) || Number(decimals) <= -1 ? 2 : Math.trunc(Number(decimals));
  switch (choice(mode)) {
    case '1':
      return scaled(number, places, (product) => Math.floor(withoutTail(product)));
    case '2':
      return scaled(number, places, (product) => Math.ceil(withoutTail(product)));
    case '3':
      return number || 0;
    case '4':
      return fillDecimals(number, places);
    default:
      return scaled(number, places, Math.round);
  }
}

function toNumber(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : 0;
  if (typeof value !== 'string') return 0;
  return Number(isNumber(value) ? value : (/-?(\d+(\.\d+)?|\.\d+)/.exec(value)?.[0] ?? 0));
}

function scaled(number: number, places: number, whole: (product: number) => number): number {
  if (Number.isInteger(number)) return number || 0;
  const scale = 10 ** places;
  return whole(number * scale) / scale || 0;
}

/** 0.29 × 100 gives 28.999999999999996. Rounded down, the amount would be a cent too small. */
function withoutTail(product: number): number {
  const whole = Math.round(product);
  return Math.abs(product - whole) < 1e-6 ? whole : product;
}

function fillDecimals(number: number, places: number): string {
  const text = String(number || 0);
  const decimals = text.split('.')[1]?.length ?? 0;
  if (decimals >= places || text.includes('e')) return text;
  return (decimals ? text : `${text}.`) + '0'.repeat(places - decimals);
}

/** Money arithmetic without binary tails: 0.1 + 0.2 is 0.3. Operators: + - * / and % for the remainder. */
export function numOperate(a: unknown, b: unknown, operator: '+' | '-' | '*' | '/' | '%' | '' = '+'): number | undefined {
  const [x, y] = [a, b].map((each) => Number.parseFloat(String(each))) as [number, number];
  const results = { '+': x + y, '-': x - y, '*': x * y, '/': x / y, '%': x % y };
  const result = results[operator || '+'];
  if (result === undefined) return undefined;
  const places = decimalsOf(x) + decimalsOf(y) || 2;
  const scale = 10 ** places;
  return getFloatValue(getFloatValue(result * scale, places) / scale, places);
}

const decimalsOf = (number: number) => String(number).split('.')[1]?.length ?? 0;

/** The top of a chart's axis: 13685 gives 20000. */
export function getRoundNum(value: unknown, minimum?: unknown): number {
  const top = Math.max(getFloatValue(value, 0), getFloatValue(minimum, 0));
  const scale = 10 ** (String(top).length - 1);
  return Math.ceil(top / scale) * scale || 0;
}

/** Large figures in units of ten thousand: 123456 gives 12.3 and "万". */
export function getFormatNumber(value: unknown): { value: number | ''; unit: '' | '万' } {
  if (!isNumber(value)) return { value: '', unit: '' };
  const number = Number(value);
  if (number < 10_000) return { value: getFloatValue(number), unit: '' };
  return { value: getFloatValue(number / 10_000, number < 100_000 ? 2 : 1), unit: '万' };
}

export function getFormatNumberString(value: unknown): string {
  const { value: number, unit } = getFormatNumber(value);
  return number + unit;
}

/** A whole number with commas: "1,234,568". */
export const getThousandString = (value: unknown): string => getFloatValue(value, 0).toLocaleString('en-US');

const digitNames = '零一二三四五六七八九';
const placeNames = ['', '十', '百', '千', '万'];

/** Writes digits in Chinese: "2024" gives 二零二四. With `asNumber`, 105 gives 一百零五. */
export function toChineseNum<T>(input: T, asNumber?: boolean): T | string {
  if (typeof input !== 'string' && typeof input !== 'number') return input;
  const text = String(input).trim();
  const digits = text.replace(/\D/g, '');
  if (!digits) return text;
  if (asNumber !== true) return names(digits);
  const number = digits.replace(/^0+/, '');
  // A number with more digits than there are place names is read out digit by digit, zeros included.
  if (number.length > placeNames.length) return names(number);
  const written = [...number].map((digit, index) =>
    digit === '0' ? '零' : names(digit) + placeNames[number.length - 1 - index]!,
  );
  return written
    .join('')
    .replace(/零+$/, '')
    .replace(/零+/g, '零')
    .replace(/^一十(?=.?$)/, '十');
}

const names = (digits: string) => digits.replace(/\d/g, (digit) => digitNames[Number(digit)]!);

/** A random whole number between two bounds. Type "0" excludes the upper bound, "1" the lower one, "2" both. */
export function getRandomNum(first: unknown, second: unknown, type?: string | number): number {
  const [low, high] = [getFloatValue(first, 0), getFloatValue(second, 0)].sort((a, b) => a - b) as [number, number];
  const draw = (from: number, to: number) => from + Math.random() * (to - from);
  switch (choice(type)) {
    case '0':
      return Math.floor(draw(low, high));
    case '1':
      return Math.floor(draw(low, high)) + 1;
    case '2':
      return Math.floor(draw(low + 1, high));
    default:
      return Math.ceil(draw(low, high));
  }
}
