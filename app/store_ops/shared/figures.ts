import { html, type Markup, type ServerRecord, toChineseNum, Vek } from 'core';

/** "1.23万元" above ten thousand, "9999.5元" otherwise. Anything that isn't a number is shown as it is. */
export function inTenThousands(value: unknown, unit: string): Markup {
  if (value && !Vek.isNumber(value)) return html`${value}`;
  const amount = Number(value ?? 0);
  const isLarge = amount > 10_000;
  return html`${Vek.getFloatValue(isLarge ? amount / 10_000 : amount)}<span class="unit">${isLarge && '万'}${unit}</span>`;
}

/**
 * Adds units to the figures of a report, for its `fields`: `withUnits({ 元: ['all_money'], 件: ['counts'] })`. All other
 * figures, such as rates, stay as the server sends them. `takesWords` says whether a text may stand in place of an amount;
 * otherwise the cell is empty then.
 */
export const withUnits =
  (units: Record<string, string[]>, takesWords = false) =>
  (figures: ServerRecord): ServerRecord => {
    const worded = (value: unknown, unit: string) =>
      value && !takesWords && !Vek.isNumber(value) ? '' : inTenThousands(value, unit);
    const cells = Object.entries(units).flatMap(([unit, names]) => names.map((name) => ({ name, unit })));
    const known = cells.filter(({ name }) => Vek.isObjectContain(figures, name, '1'));
    return Object.fromEntries(known.map(({ name, unit }) => [name, worded(Vek.getVal(figures, name, '1'), unit)]));
  };

/** A section of a report for chats: its title, such as "一、今日销售", and its numbered rows. */
export const sectionLines = (nth: number, title: string, rows: string[]): string[] => [
  `${toChineseNum(nth)}、${title}`,
  ...rows.map((row, at) => `【${at + 1}】${row}`),
];
