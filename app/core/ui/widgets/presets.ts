import {
  addDays,
  addMonths,
  type DayRange,
  format,
  getCurMonthRange,
  getCurWeekRange,
  getCurYearRange,
} from '../../runtime/dates';
import { VekApi } from '../../runtime/VekApi';

interface Preset {
  range(today: Date): DayRange;
  /** The date of the preset where only one date is needed; today by default. */
  date?(today: Date): Date;
}

const text = (date: Date) => format(date, 'yyyy-MM-dd');
const days = (first: Date, last = first): DayRange => ({ start: text(first), end: text(last) });
const yesterday = (today: Date) => addDays(today, -1);
const sixDaysAgo = (today: Date) => addDays(today, -6);
const monthAgo = (today: Date) => addMonths(today, -1);

function yearOf(today: Date): DayRange {
  if (VekApi.appConfig().channel !== 'tkw') return getCurYearRange(today);
  // The financial year of this edition begins in April.
  const year = today.getFullYear() - Number(today.getMonth() < 3);
  return { start: `${year}-04-01`, end: `${year + 1}-03-31` };
}

/** The periods by their codes: today, this week, this month, this year, yesterday, last month, the last seven days. */
const presets: Record<string, Preset> = {
  1: { range: (today) => days(today) },
  2: { range: (today) => getCurWeekRange(today, true) },
  3: { range: getCurMonthRange },
  5: { range: yearOf },
  6: { range: (today) => days(yesterday(today)), date: yesterday },
  8: { range: (today) => getCurMonthRange(monthAgo(today)), date: monthAgo },
  9: { range: (today) => days(sixDaysAgo(today), today), date: sixDaysAgo },
};

/** The dates of a preset; empty for a code that sets no limit. */
export function datesOf(type: string, isRange: boolean, today = new Date()): { start?: string; end?: string; date?: string } {
  const preset = presets[type];
  if (!preset) return {};
  return isRange ? preset.range(today) : { date: text(preset.date?.(today) ?? today) };
}
