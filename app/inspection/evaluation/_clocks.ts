import type { ServerRecord } from 'core';
import { text } from 'kit';
import { hourOf } from '../shared/hours';

/** When the inspector clocked at the store. */
export const clocksOf = (report: ServerRecord) => ({
  arrived: hourOf(text(report, 'in_date'), '--'),
  left: hourOf(text(report, 'out_date'), '--'),
});
