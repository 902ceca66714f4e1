import { $, type ServerRecord } from 'core';
import { number, recordOf } from 'kit';
import { latestOf } from './_loading';

/**
 * A strip of tabs with a count each, from the names and the fields that hold the counts. `onTap` is told the tab's number,
 * from 1: at once for the first, and at every tap. Answers what asks the service for the counts.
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

  // A count that didn't come must not read as nothing to do.
  const ask = latestOf(service, ({ success, data }) => show((label) => (success ? number(recordOf(data), fields[label]!) : '-')));
  let asked = '';
  return (params) => {
    const isOther = asked !== (asked = JSON.stringify(params));
    if (isOther) show(() => '…');
    return ask(params);
  };
}
