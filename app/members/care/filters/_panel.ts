import { type ServerRecord, Vek } from 'core';
import { type FilterGroup, filterPanel, text } from 'kit';

const itemsOf = (group: ServerRecord): ServerRecord[] => {
  const items = Vek.getVal(group, 'items', '1');
  return Array.isArray(items) ? items : [];
};

/** A group about birthdays asks for days without a year. */
function readGroup(group: ServerRecord): FilterGroup {
  const isBirthday = text(group, 'code') === 'birthday';
  const items = itemsOf(group)
    // The server spells an option's name and value in capitals. An entry that has neither isn't an option.
    .filter(({ NAME, VALUE }) => NAME || VALUE)
    .map((item) => (isBirthday && item.valueType === 'date' ? { ...item, valueType: 'date_day' } : item));
  return { ...group, items } as unknown as FilterGroup;
}

/** A side panel whose groups come from the page that opens it. */
export function openersPanel() {
  const { content } = device.page.params;
  return filterPanel(() => (Array.isArray(content) ? content.map(readGroup) : []));
}
