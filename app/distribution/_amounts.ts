import { Vek } from 'core';

/** What was earned is cut to the cent, never rounded up. */
export const cut = (amount: unknown, decimals = 2): number => Vek.getFloatValue(amount, decimals, '1');

/** An amount as "12.5" or "-3.46". A field that is absent or no number shows nothing, an empty one 0. */
export function amountOf(record: unknown, name: string): string {
  const value = Vek.getVal(record, name, '1');
  if (value === null || value === '') return '0';
  return Vek.isNumber(value) ? String(cut(value)) : '';
}

/** Green for what was taken back, red for what was earned. */
export const colorOf = (amount: unknown): string => (Vek.getFloatValue(amount, 2, '3') < 0 ? '#02BC01' : '#FF002E');
