import { $, type ServerRecord } from 'core';
import { latest, number, recordOf, request } from 'kit';

/**
 * Draws tabs with a count each. `fields` has the tabs' names and the fields that hold the counts. `onTap` gets the tab's number,
 * from 1: at once for the first tab, and at every tap. Answers a function that asks the service for the counts.
 */
export function countedTabs(
  service: string,
  fields: Record<string, string>,
  onTap: (type: string) => void,
): (params: ServerRecord) => Promise<void> {
  const labels = Object.keys(fields);
  const tabs = labels.map((name, at) => ({ name, attr: { index: at + 1 } }));
  $('.tabs').createVekTab({ borderBottom: true, tabs, onTabClick: (tab) => onTap(tab.getAttribute('index')!) });
  const show = (countOf: (label: string) => number | string) =>
    void $('.vektabname').text((at) => `${labels[at]}(${countOf(labels[at]!)})`);

  const readCounts = latest((params: ServerRecord) => request(service, params));
  let asked = '';
  return async (params) => {
    const isOther = asked !== (asked = JSON.stringify(params));
    if (isOther) show(() => '…');
    const result = await readCounts(params);
    // A count that could not be read shows "-", because 0 would mean that there is nothing to do.
    if (result) show((label) => (result.success ? number(recordOf(result.data), fields[label]!) : '-'));
  };
}
