import { Vek } from 'core';

/** Cuts an amount after the cents, because earnings are never rounded up. */
export const cut = (amount: unknown, decimals = 2): number => Vek.getFloatValue(amount, decimals, '1');

/** An amount such as "12.5" or "-3.46". An empty field counts as 0. A field that is missing or holds no number gives "". */
export function amountOf(record: unknown, name: string): string {
  const value = Vek.getVal(record, name, '1');
  if (value === null || value === '') return '0';
  return Vek.isNumber(value) ? String(cut(value)) : '';
}

/** Red for earnings, green for amounts that were taken back. */
export const colorOf = (amount: unknown): string => (Vek.getFloatValue(amount, 2, '3') < 0 ? '#02BC01' : '#FF002E');
