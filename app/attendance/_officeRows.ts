// The clocks of a user's day at an office, and his visits to stores.
import { html, type Markup, type ServerRecord } from 'core';
import { number, text } from 'kit';

/** In metres. Farther away from the office than this, a clock needs a reason. */
export const _distance_ = 100;

type OfficeClockRecord = ServerRecord;

/** One clock. Its fields are named without the record's "start_" or "end_". */
export interface OfficeClock {
  name: string;
  time: string;
  /** "-1" not clocked, "0" clocked, "2" clocked abnormally. */
  state: string;
  location: string;
  deviation: string;
  reason: string;
}

/** The clocks for the start and the end of a day. Each is taken from the first record that has its time. */
export const clocksIn = (records: OfficeClockRecord[]): OfficeClock[] =>
  Object.entries({ start: '上班', end: '下班' }).map(([side, name]) => {
    const found = records.find((record) => text(record, `${side}_sign_time`));
    const [time, state, location, deviation, reason] = ['sign_time', 'state', 'location', 'deviation', 'reason'].map((field) =>
      text(found, `${side}_${field}`),
    );
    return { name, time, state: found ? state : '-1', location, deviation, reason };
  });

const row = (name: string, content: Markup) =>
  html`<div class="row clock top"><span class="clock-name">${name}</span><div class="row-main">${content}</div></div>`;

/** A clock in any state but "-1" counts as made. With `hasPosition` the row also shows where it was made. */
export function clockRow({ name, time, state, location, deviation, reason }: OfficeClock, hasPosition: boolean): Markup {
  const made = html`${state === '2' && html`<i class="tag danger">异</i>`}<span>已打卡</span><b class="figure">${time}</b>`;
  const metres = html`<span class="${Number(deviation) > _distance_ && 'text-danger'}">${deviation}</span>`;
  const position =
    hasPosition && html`<div class="row-line whole">打卡位置:${location} <span class="deviation">偏差${metres}米</span></div>`;
  const why = reason && html`<div class="row-line whole">打卡原因:${reason}</div>`;
  return row(
    name,
    html`<div class="clock-state">${state === '-1' ? html`<span class="text-3">未打卡</span>` : made}</div>${position}${why}`,
  );
}

/** Empty for a day without visits. The line never breaks between a name and its figure. */
export const visitRow = (day: ServerRecord | undefined, line: string): Markup =>
  number(day, 'check_num') > 0
    ? row('巡店', html`<div class="row-line whole visits">${line.replaceAll(': ', ':\u00a0')}</div>`)
    : html``;

/** The figures of a user's month in one line. `joint` stands between the clocks and the visits. */
export function monthText(month: ServerRecord, joint: string): string {
  const of = (name: string) => number(month, name);
  const visits = `${joint}巡店${of('check_day')}天,共巡${of('check_nums')}家${of('check_numbers')}次`;
  return `当月打卡${of('sign_day')}天,共打${of('sign_nums')}次${of('check_nums') > 0 ? visits : ''}`;
}

/** The marks of a day besides its dot. */
export const officeMarks = (day: ServerRecord | undefined) => ({
  isAbnormal: text(day, 'sign_state') === '2',
  note: number(day, 'check_num') > 0 ? '巡' : '',
});

export const byDateTime = (rows: ServerRecord[]): Record<string, ServerRecord> =>
  Object.fromEntries(rows.map((day) => [text(day, 'date_time'), day]));
