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
  // Where words are kept together, an iPhone breaks the line only at these invisible blanks.
  return `${days}天、${shifts}班，\u200b缺卡${missing}次，\u200b补打${madeUp}次，\u200b异常${abnormal}次`;
}
