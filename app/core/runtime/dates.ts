/** Dates in the phone's time zone. A day is the text "yyyy-MM-dd", as the server and the pickers write it. */
import { isNumber } from './values';

export interface DayRange {
  start: string;
  end: string;
}

const weekdays = '日一二三四五六';

/**
 * Writes a date by a pattern: y year, M month, d day, H hour, h hour of 12, m minute, s second, S milliseconds,
 * q quarter, E weekday (五, 周五, 星期五). A doubled letter fills with zeros; each letter counts once.
 */
export function format(date: Date, pattern: string): string {
  const done = new Set<string>();
  return pattern.replace(/y+|E+|M+|d+|h+|H+|m+|s+|q+|S/g, (run) => {
    const letter = run[0]!;
    if (done.has(letter)) return run;
    done.add(letter);
    if (letter === 'y') return String(date.getFullYear()).padStart(4, '0').slice(-run.length);
    if (letter === 'E') return ['', '周', '星期'][Math.min(run.length, 3) - 1] + weekdays[date.getDay()]!;
    return String(fields[letter]!(date)).padStart(run.length > 1 ? 2 : 1, '0');
  });
}

const fields: Record<string, (date: Date) => number> = {
  M: (date) => date.getMonth() + 1,
  d: (date) => date.getDate(),
  h: (date) => date.getHours() % 12 || 12,
  H: (date) => date.getHours(),
  m: (date) => date.getMinutes(),
  s: (date) => date.getSeconds(),
  q: (date) => Math.floor(date.getMonth() / 3) + 1,
  S: (date) => date.getMilliseconds(),
};

const day = (date: Date) => format(date, 'yyyy-MM-dd');
const isDate = (value: unknown): value is Date => value instanceof Date;

/** Midnight of the day n days later. */
export const addDays = (date: Date, n: number): Date => new Date(date.getFullYear(), date.getMonth(), date.getDate() + n);

export const addWeeks = (date: Date, n: number): Date => addDays(date, 7 * n);

/** Midnight of the same day n months later, or of the last day if that month is too short. */
export function addMonths(date: Date, n: number): Date {
  const last = new Date(date.getFullYear(), date.getMonth() + n + 1, 0);
  last.setDate(Math.min(date.getDate(), last.getDate()));
  return last;
}

export const addYears = (date: Date, n: number): Date => addMonths(date, 12 * n);

/** Days since the week began, on Sunday or on Monday. */
const weekday = (date: Date, mondayFirst?: boolean) => (date.getDay() + (mondayFirst === true ? 6 : 0)) % 7;
const weekStart = (date: Date, mondayFirst?: boolean) => addDays(date, -weekday(date, mondayFirst));

/** The week that contains the date, from Sunday or from Monday on, with its number in the year. */
export function getCurWeekRange(date: Date, mondayFirst?: boolean, fullFirstWeek?: boolean): DayRange & { weekNum: number } {
  const start = weekStart(date, mondayFirst);
  return { start: day(start), end: day(addDays(start, 6)), weekNum: getWeekNum(date, mondayFirst, fullFirstWeek) };
}

/**
 * The number of the date's week. Week 1 contains 1 January. With `fullFirstWeek`, week 1 is the first week that begins
 * in the year, and the days before it belong to the last week of the old year.
 */
export function getWeekNum(date: Date, mondayFirst?: boolean, fullFirstWeek?: boolean): number {
  const start = weekStart(date, mondayFirst);
  const end = addDays(start, 6);
  const counted = fullFirstWeek === true || end.getFullYear() > date.getFullYear() ? start : end;
  const newYear = new Date(counted.getFullYear(), 0, 1);
  const offset = weekday(newYear, mondayFirst);
  const week = Math.ceil((diffDate(counted, newYear)! + 1 + offset) / 7);
  return fullFirstWeek === true && offset ? week - 1 : week;
}

/** The weeks of the date's year. Week n has the index n - 1. */
export function getYearWeeks(date: Date, mondayFirst?: boolean, fullFirstWeek?: boolean) {
  const newYear = new Date(date.getFullYear(), 0, 1);
  const late = fullFirstWeek === true && weekday(newYear, mondayFirst) > 0;
  let next = late ? addWeeks(weekStart(newYear, mondayFirst), 1) : newYear;
  const weeks = [];
  while (next.getFullYear() === date.getFullYear()) {
    weeks.push(getCurWeekRange(next, mondayFirst, fullFirstWeek));
    next = addWeeks(weekStart(next, mondayFirst), 1);
  }
  return weeks;
}

export function getCurMonthRange(date: Date): DayRange & { days: number } {
  const last = new Date(date.getFullYear(), date.getMonth() + 1, 0);
  return { start: format(date, 'yyyy-MM-01'), end: day(last), days: last.getDate() };
}

export function getCurYearRange(date: Date): DayRange & { days: number } {
  const days = diffDate(new Date(date.getFullYear() + 1, 0, 1), new Date(date.getFullYear(), 0, 1))!;
  return { start: format(date, 'yyyy-01-01'), end: format(date, 'yyyy-12-31'), days };
}

const same =
  (pattern: string) =>
  (date: Date, other: unknown): boolean =>
    isDate(other) && format(date, pattern) === format(other, pattern);

export const isCurYear = same('yyyy');
export const isCurMonth = same('yyyy-MM');
export const isCurDay = same('yyyy-MM-dd');

/** Whether the other date lies in the same week. */
export const isCurWeek = (date: Date, other: unknown, mondayFirst?: boolean): boolean =>
  isDate(other) && day(weekStart(date, mondayFirst)) === day(weekStart(other, mondayFirst));

/** The number of calendar days from the other date to this one, regardless of the time of day. */
export function diffDate(date: Date, other: unknown): number | undefined {
  if (!isDate(other)) return undefined;
  const [a, b] = [date, other].map((each) => Date.UTC(each.getFullYear(), each.getMonth(), each.getDate()));
  return (a! - b!) / 86_400_000;
}

/** Milliseconds from the other date to this one. */
export const diffTime = (date: Date, other: unknown): number | undefined =>
  isDate(other) ? date.getTime() - other.getTime() : undefined;

/**
 * Reads the dates that the server and the pickers write: "2024-01-05 10:30", "2024/1/5", "2024-01", "20240105",
 * milliseconds, and "2024-01-05T10:30:00Z". Null when the value is no date.
 */
export function getDate(value: unknown): Date | null {
  if (isDate(value)) return value;
  if (typeof value !== 'string' && typeof value !== 'number') return null;
  const text = String(value).trim();
  const plain = /^([1-9]\d{3})([01]\d)([0-3]\d)$/.exec(text);
  if (plain) return moment(plain.slice(1));
  if (isNumber(text)) return valid(new Date(Number(text)));
  if (/^\d{4}-\d\d-\d\dT/.test(text)) return valid(new Date(text));
  const parts = text.replace(/(:\d+)\.\d+$|\.0+$/, '$1').split(/[-/.:]|\s+/);
  return parts.length <= 6 && parts.every((part) => /^\d+$/.test(part)) ? moment(parts) : null;
}

const valid = (date: Date) => (Number.isNaN(date.getTime()) ? null : date);

/** Null for a day that doesn't exist, as 30 February. */
function moment(parts: string[]): Date | null {
  const [year = 0, month = 1, dayOfMonth = 1, hour = 0, minute = 0, second = 0] = parts.map(Number);
  const date = new Date(year, month - 1, dayOfMonth, hour, minute, second);
  const kept = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === dayOfMonth;
  return kept && hour < 24 && minute < 60 && second < 60 ? date : null;
}

/**
 * The day of a date text as "今日", "昨日", "前日" or a date; with the time also "刚刚" and "5分钟前". A text that is no date
 * comes back unchanged.
 */
export function getFormatDateString(text: string, withTime?: boolean): string {
  const date = getDate(text);
  if (!date) return text;
  const now = new Date();
  const time = withTime === true ? ' HH:mm' : '';
  const ago = now.getTime() - date.getTime();
  if (time && ago > 0 && ago < 3_600_000) return ago < 60_000 ? '刚刚' : `${Math.floor(ago / 60_000)}分钟前`;
  if (ago <= 0 || !isCurYear(date, now)) return format(date, `yyyy-MM-dd${time}`);
  const name = isCurMonth(date, now) ? ['今日', '昨日', '前日'][now.getDate() - date.getDate()] : undefined;
  return name ? name + format(date, time) : format(date, `MM-dd${time}`);
}
