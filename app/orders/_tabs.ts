import { $, type RequestResult } from 'core';
import { number, recordOf } from 'kit';

/**
 * A strip of tabs with a count each, from the names and the fields that hold the counts. `onTap` is told the tab's number,
 * from 1: at once for the first, and at every tap. Answers what shows the counts of a reply.
 */
export function countedTabs(fields: Record<string, string>, onTap: (type: string) => void): (result: RequestResult) => void {
  const tabs = Object.entries(fields).map(([label, field], at) => ({
    label,
    field,
    name: `${label}(0)`,
    attr: { index: at + 1 },
  }));
  $('.tabs').createVekTab({ borderBottom: true, tabs, onTabClick: (tab) => onTap(tab.getAttribute('index')!) });
  // A count that didn't come must not read as nothing to do.
  return ({ success, data }) =>
    void $('.vektabname').text((at) => `${tabs[at].label}(${success ? number(recordOf(data), tabs[at].field) : '-'})`);
}
