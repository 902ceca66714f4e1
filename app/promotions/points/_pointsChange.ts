import type { ServerRecord } from 'core';
import { figure, shortTime, text } from 'kit';

/** The fields of a row in the points record that the server doesn't send. */
export function changeFields(change: ServerRecord) {
  const points = text(change, 'vip_score');
  const isDeduction = Number(points) < 0;
  return {
    points: points === '' || isDeduction ? figure(points) : `+${figure(points)}`,
    color: isDeduction ? 'sp-ye-red' : '',
    date: shortTime(text(change, 'score_date')),
    reason: text(change, 'remark') || '积分变动',
  };
}
