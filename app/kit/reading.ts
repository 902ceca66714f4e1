import { recordOf, rowsOf, type ServerRecord, Vek } from 'core';

export { recordOf, rowsOf };

/** Like `rowsOf`, also for a service that answers a single row without a list around it. */
export const oneOrMany = (data: unknown): ServerRecord[] => (rowsOf(data).length ? rowsOf(data) : [recordOf(data) ?? []].flat());

/**
 * The server spells the same field in small, capital or mixed letters. The usual spellings are tried first, as they are
 * found quickest.
 */
function valueOf(record: unknown, names: string[]): unknown {
  for (const name of names) {
    const value = Vek.getVal(record, name, '1') ?? Vek.getVal(record, name, true);
    if (value !== undefined && value !== null && value !== '') return value;
  }
  return '';
}

/**
 * A field of a server record, in any letter case. Of several names the first one with a value counts. Empty when none
 * has a value.
 */
export const text = (record: unknown, ...names: string[]): string => String(valueOf(record, names));

/** A field as a number, rounded to two decimals unless told otherwise; 0 when the field is missing. */
export const number = (record: unknown, name: string, decimals = 2): number => Vek.getFloatValue(text(record, name), decimals);

/** Whether a field says yes: true, 1, "1", "true" or "Y". */
export const flag = (record: unknown, name: string): boolean => /^(1|true|y)$/i.test(text(record, name));

/**
 * An amount as the app writes it: "¥1,280", "¥1,611.5", "-¥20". An unknown amount is "-", as "¥0" would mean that there
 * is nothing to pay.
 */
export function money(amount: unknown): string {
  if (!Vek.isNumber(amount)) return '-';
  const rounded = Vek.getFloatValue(amount);
  return `${rounded < 0 ? '-' : ''}¥${figure(Math.abs(rounded))}`;
}

/**
 * Writes a number with commas between the thousands, for counts and tables: "1,176", "89,674.2". Other texts stay as
 * they are.
 */
export const figure = (value: unknown): string =>
  String(value ?? '').replace(/^-?\d+(?=$|\.\d+$)/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','));
