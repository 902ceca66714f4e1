import type { ServerRecord } from 'core';
import { text } from 'kit';
import { hourOf } from '../shared/hours';

/** When the inspector clocked her arrival at the store and her departure; `none` where she didn't. */
export const clocksOf = (report: ServerRecord, none = '--') => ({
  arrived: hourOf(text(report, 'in_date'), none),
  left: hourOf(text(report, 'out_date'), none),
});
