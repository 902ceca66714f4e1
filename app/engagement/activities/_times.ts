/*
 * Turns date texts from the server into the texts the pages show, and tells how far a contest has
 * come. The formatters and `countdown` both parse with `Dates.getDate`. A text that gives no date
 * becomes an empty string in the formatters, so that `periodOf` can drop it.
 */
import { Dates, Vek } from 'core';

const formatted = (pattern: string) => (time: string) => {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, pattern) : '';
};

export const timeOf = formatted('yyyy-MM-dd HH:mm:ss');
export const deadlineOf = formatted('yyyy-MM-dd   HH:mm');
const dayOf = formatted('yyyy/MM/dd');

/** The first and last day of a contest. */
export const periodOf = (begin: string, end: string): string => [dayOf(begin), dayOf(end)].filter(Boolean).join('~');

interface Countdown {
  state: 'waiting' | 'running' | 'over';
  label: string;
  time: string;
}

/** The time until a contest begins or ends. Undefined without both dates. */
export function countdown(beginText: string, endText: string, now = new Date()): Countdown | undefined {
  const [begin, end] = [beginText, endText].map((one) => Dates.getDate(one)?.getTime());
  if (begin === undefined || end === undefined) return undefined;
  const time = now.getTime();
  // Both bounds belong to the contest: at exactly `begin` or `end` neither comparison holds, and
  // the state is running.
  if (time > end) return { state: 'over', label: '已结束', time: '' };
  if (begin > time) return { state: 'waiting', label: '开始倒计时：', time: Vek.getTimesDayStr(begin - time) };
  return { state: 'running', label: '结束倒计时：', time: Vek.getTimesDayStr(end - time) };
}
