import type { ServerRecord } from 'core';
import { number } from 'kit';

/** The figures of a clerk's month, in the words that follow "应出勤". */
export function countsText(clerk: ServerRecord | undefined, decimals = 2): string {
  const [days, shifts, missing, madeUp, abnormal] = [
    'clockDayNum',
    'clockShiftNum',
    'absenceNum',
    'attendanceNum',
    'unNormalNum',
  ].map((name) => number(clerk, name, decimals));
  return `${days}天、${shifts}班，缺卡${missing}次，补打${madeUp}次，异常${abnormal}次`;
}
