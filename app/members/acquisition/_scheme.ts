import type { ServerRecord } from 'core';
import { dayOf, text } from 'kit';

/** What is shown of a scheme besides its record. */
export function describeScheme(scheme: ServerRecord): ServerRecord {
  const isRunning = text(scheme, 'scheme_state') === '1';
  const ends = [text(scheme, 'scheme_begdate'), text(scheme, 'scheme_enddate')];
  return {
    DATE: ends.join('~'),
    datePeriod: ends.map(dayOf).join('~'),
    STATE: isRunning ? '进行中' : '已结束',
    stateClass: isRunning ? 'success' : '',
  };
}
