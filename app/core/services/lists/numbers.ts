import { Vek } from '../../runtime/Vek';

const { getFloatValue } = Vek;

/** A number as "1,234,567.89", followed by its unit. */
export const getNumberString = (val: unknown, unit = ''): string =>
  (getFloatValue(val) || 0).toLocaleString('en-US', { maximumFractionDigits: 2 }) + unit;

/**
 * A number as reports show it; "-" when there is none. The number is rounded, multiplied by `mul` and rounded again.
 * With `isformat` numbers from 10000 up are written in 万; with "1" a zero is "-" too.
 */
export function getCommonNumber(
  val: unknown,
  unit?: string | null,
  decimal?: number | string,
  decimal_type?: number | string,
  mul?: number | string | null,
  isformat?: boolean | string,
): string | number {
  if (Vek.isNullOrEmpty(val) || val === '-') return '-';
  const round = (value: unknown) => getFloatValue(value, decimal, decimal_type);
  const number = round(Number(round(val)) * (Vek.isNumber(mul) ? Number(mul) : 1));
  if (isformat === '1' && Number(number) === 0) return '-';
  const text = isformat === true || isformat === '1' ? Vek.getFormatNumberString(number) : number;
  return unit ? text + unit : text;
}

/** A row's number in the whole list, counted from 1; with `reverse` "1" counted down to 1. */
export function getCommonRank(
  index: number | string,
  page: number | string,
  pageSize: number | string,
  total?: number | string,
  reverse?: number | string,
): number | '' {
  if (!(getFloatValue(page) > 0)) return '';
  const before = (getFloatValue(page) - 1) * getFloatValue(pageSize) + getFloatValue(index);
  return String(reverse) === '1' ? getFloatValue(total) - before : before + 1;
}
