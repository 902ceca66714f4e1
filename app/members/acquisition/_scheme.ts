import type { ServerRecord } from 'core';
import { dayOf, stateLook, text } from 'kit';

/** What the page shows of a scheme besides the fields of its record. */
export function describeScheme(scheme: ServerRecord): ServerRecord {
  const STATE = text(scheme, 'scheme_state') === '1' ? '进行中' : '已结束';
  const ends = [text(scheme, 'scheme_begdate'), text(scheme, 'scheme_enddate')];
  return {
    DATE: ends.join('~'),
    datePeriod: ends.map(dayOf).join('~'),
    STATE,
    stateClass: stateLook(STATE),
  };
}
