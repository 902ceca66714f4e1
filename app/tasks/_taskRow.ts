// The row of a task, for `list({ fields: describeTask })`. A tap runs the page's `openTask`.
import { $, type ServerRecord } from 'core';
import { dayOf, number, text } from 'kit';
import markup from './_taskRow.html';

$(document.body).append(markup);

/** The first and the last day of a task, or the server's own text where these are no days. */
export function timeOf(task: ServerRecord): string {
  const [begin, end] = [dayOf(text(task, 'beg_date')), dayOf(text(task, 'end_date'))];
  return begin && end ? `${begin} ~ ${end}` : text(task, 'task_time');
}

export function describeTask(task: ServerRecord): ServerRecord {
  const all = number(task, 'wh_num');
  return {
    point: text(task, 'state') === '0',
    task_time: timeOf(task),
    percent: all ? (number(task, 'iswh_num') * 100) / all : 0,
    doneName: '已维护',
  };
}
