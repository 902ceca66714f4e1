import { format, getDate, isCurMonth, isCurWeek, isCurYear } from './dates';
import { getFloatValue } from './numbers';
import { choice } from './patterns';

export { getDate };

/**
 * The date as feeds and message lists show it. Type "0": "刚刚", "5分钟前", "今日 14:05"; type "1": "14:05" today and "周三
 * 14:05" this week (week start "1" = Monday); else "03-05 14:05". A value that is no date comes back unchanged.
 */
export function getFormatDateString(value: any, type?: string | number, weekStart?: string | number): any {
  const date = getDate(value);
  if (!date) return value;
  const now = new Date();
  if (isCurMonth(now, date)) {
    const days = now.getDate() - date.getDate();
    if (choice(type) === '0') {
      const minutes = Math.floor((now.getTime() - date.getTime()) / 60_000);
      if (minutes < 1) return '刚刚';
      if (minutes < 60) return `${minutes}分钟前`;
      if (days < 3) return format(date, `${['今日', '昨日', '前日'][days]} HH:mm`);
    }
    if (choice(type) === '1') {
      if (days === 0) return format(date, 'HH:mm');
      if (isCurWeek(now, date, choice(weekStart) === '1')) return format(date, 'EE HH:mm');
    }
  }
  return format(date, isCurYear(now, date) ? 'MM-dd HH:mm' : 'yyyy-MM-dd HH:mm');
}

/** Writes a duration as "1天1小时1分1秒", without the parts that are zero. */
export function getTimesDayStr(milliseconds: unknown): string {
  const seconds = Math.floor(getFloatValue(milliseconds) / 1000);
  if (seconds <= 0) return '';
  const parts = [Math.floor(seconds / 86_400), Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part, index) => (part ? part + ['天', '小时', '分', '秒'][index]! : '')).join('');
}

export function isLeapYear(year: unknown): boolean {
  const number = getFloatValue(year);
  return (number % 4 === 0 && number % 100 !== 0) || number % 400 === 0;
}
