import { expect, test } from '@playwright/test';
import * as dates from './dates';
import { getFormatDateString, getTimesDayStr } from './times';

const at = (year: number, month: number, day: number, ...time: number[]) => new Date(year, month - 1, day, ...time);
const text = (date: Date | null | undefined) => date && dates.format(date, 'yyyy-MM-dd HH:mm:ss');

test('writes dates by pattern', () => {
  const date = at(2024, 1, 5, 9, 5, 3, 42);
  for (const [pattern, written] of [
    ['yyyy-MM-dd HH:mm:ss', '2024-01-05 09:05:03'],
    ['M/d', '1/5'],
    ['yy年M月', '24年1月'],
    ['E EE', '五 EE'],
    ['EE', '周五'],
    ['EEE', '星期五'],
    ['q S SS', '1 42 SS'],
    ['yyyy-12-31', '2024-12-31'],
    ['hh', '09'],
  ])
    expect.soft(dates.format(date, pattern!), pattern).toBe(written);
  expect(dates.format(at(2024, 12, 1, 0, 30), 'hh q')).toBe('12 4');
  expect(dates.format(at(2024, 12, 1, 13), 'hh')).toBe('01');
});

test('reads the dates of the server and the pickers', () => {
  for (const [written, read] of [
    ['2024-01-05', '2024-01-05 00:00:00'],
    ['2024/1/5', '2024-01-05 00:00:00'],
    ['2024.01.05', '2024-01-05 00:00:00'],
    ['20240105', '2024-01-05 00:00:00'],
    ['2024-01', '2024-01-01 00:00:00'],
    [' 2024-01-05 10:30 ', '2024-01-05 10:30:00'],
    ['2024-01-05 10:30:15.0', '2024-01-05 10:30:15'],
    ['2024-01-05 10:30:15.123', '2024-01-05 10:30:15'],
    ['2024-01-05T10:30:15', '2024-01-05 10:30:15'],
    [String(at(2024, 1, 5, 8).getTime()), '2024-01-05 08:00:00'],
    [at(2024, 1, 5).getTime(), '2024-01-05 00:00:00'],
    ['', null],
    ['明天', null],
    ['2024-13-05', null],
    ['2024-02-30', null],
    ['20241301', null],
    ['2024-01-05 24:00', null],
    [null, null],
    [{}, null],
  ])
    expect.soft(text(dates.getDate(written)), String(written)).toBe(read);
});

test('moves by days, months and years', () => {
  expect(text(dates.addDays(at(2024, 1, 5, 10, 30), 0))).toBe('2024-01-05 00:00:00');
  expect(text(dates.addDays(at(2024, 3, 1), -1))).toBe('2024-02-29 00:00:00');
  expect(text(dates.addMonths(at(2025, 1, 31), 1))).toBe('2025-02-28 00:00:00');
  expect(text(dates.addMonths(at(2024, 3, 31), -1))).toBe('2024-02-29 00:00:00');
  expect(text(dates.addMonths(at(2024, 11, 15), 3))).toBe('2025-02-15 00:00:00');
  expect(text(dates.addYears(at(2024, 2, 29), 1))).toBe('2025-02-28 00:00:00');
  expect(dates.diffDate(at(2024, 1, 5, 0, 10), at(2024, 1, 4, 23, 50))).toBe(1);
  expect(dates.diffDate(at(2024, 1, 5), '2024-01-04')).toBeUndefined();
});

test('numbers weeks', () => {
  const sunday = at(2024, 1, 7);
  expect(dates.getCurWeekRange(sunday, true)).toMatchObject({ start: '2024-01-01', end: '2024-01-07' });
  expect(dates.getCurWeekRange(sunday)).toMatchObject({ start: '2024-01-07', end: '2024-01-13' });
  expect(dates.getWeekNum(at(2024, 12, 31), true)).toBe(53);
  expect(dates.getWeekNum(at(2025, 1, 1), true)).toBe(1);
  expect(dates.getWeekNum(at(2025, 1, 1), true, true)).toBe(53);
  expect(dates.getWeekNum(at(2025, 1, 6), true, true)).toBe(1);
  expect(dates.isCurWeek(at(2024, 1, 3), at(2024, 1, 7, 23), true)).toBe(true);
  expect(dates.isCurWeek(at(2024, 1, 3), at(2024, 1, 7, 23))).toBe(false);

  const full = dates.getYearWeeks(at(2025, 6, 1), true, true);
  expect([full.length, full[0]!.start, full.at(-1)!.end]).toEqual([52, '2025-01-06', '2026-01-04']);
  const all = dates.getYearWeeks(at(2025, 6, 1), true);
  expect([all.length, all[0]!.start, all.at(-1)!.end]).toEqual([53, '2024-12-30', '2026-01-04']);
  // Callers find week n at position n - 1, whatever the year and the form of counting.
  for (let year = 2020; year < 2031; year++) {
    for (const form of [[], [true], [false, true], [true, true]]) {
      const numbers = dates.getYearWeeks(at(year, 6, 1), ...form).map((week) => week.weekNum);
      expect.soft(numbers, `${year} ${form}`).toEqual(numbers.map((_, index) => index + 1));
    }
  }
});

test('gives the ranges of month and year', () => {
  expect(dates.getCurMonthRange(at(2024, 2, 10))).toEqual({ start: '2024-02-01', end: '2024-02-29', days: 29 });
  expect(dates.getCurYearRange(at(2024, 2, 10))).toEqual({ start: '2024-01-01', end: '2024-12-31', days: 366 });
});

test('tells dates relative to now', () => {
  const now = new Date();
  const minutesAgo = (minutes: number) => new Date(now.getTime() - minutes * 60_000);
  expect(getFormatDateString('无', '0')).toBe('无');
  expect(getFormatDateString(now, '0')).toBe('刚刚');
  expect(getFormatDateString(now, '1')).toBe(dates.format(now, 'HH:mm'));
  expect(getFormatDateString(at(2020, 3, 5, 8, 30), '0')).toBe('2020-03-05 08:30');
  const lately = minutesAgo(5);
  if (dates.isCurMonth(now, lately)) expect(getFormatDateString(lately, 0)).toBe('5分钟前');

  const day = (date: Date) => dates.format(date, 'yyyy-MM-dd HH:mm');
  expect(dates.getFormatDateString('无')).toBe('无');
  expect(dates.getFormatDateString('2020-03-05')).toBe('2020-03-05');
  expect(dates.getFormatDateString(dates.format(lately, 'yyyy-MM-dd HH:mm:ss'), true)).toBe('5分钟前');
  expect(dates.getFormatDateString(day(dates.addDays(now, 1)), true)).toBe(day(dates.addDays(now, 1)));
  if (now.getMinutes() > 0) expect(dates.getFormatDateString(day(dates.addDays(now, 0)))).toBe('今日');
});

test('writes durations', () => {
  expect(getTimesDayStr(90_061_000)).toBe('1天1小时1分1秒');
  expect(getTimesDayStr(3_600_000)).toBe('1小时');
  expect(getTimesDayStr(59_999)).toBe('59秒');
  expect(getTimesDayStr(-5000)).toBe('');
});
