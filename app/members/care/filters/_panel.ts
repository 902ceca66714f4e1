import { type ServerRecord, Vek } from 'core';
import { type FilterGroup, filterPanel, text } from 'kit';

const itemsOf = (group: ServerRecord): ServerRecord[] => {
  const items = Vek.getVal(group, 'items', '1');
  return Array.isArray(items) ? items : [];
};

/** Days of any year are asked for where the group is about birthdays. */
function readGroup(group: ServerRecord): FilterGroup {
  const isBirthday = text(group, 'code') === 'birthday';
  const items = itemsOf(group)
    // The server spells an option's name and value in capitals; what has neither is none.
    .filter(({ NAME, VALUE }) => NAME || VALUE)
    .map((item) => (isBirthday && item.valueType === 'date' ? { ...item, valueType: 'date_day' } : item));
  return { ...group, items } as unknown as FilterGroup;
}

/** A side panel whose groups come from the page that opens it. */
export function openersPanel() {
  const { content } = device.page.params;
  return filterPanel(() => (Array.isArray(content) ? content.map(readGroup) : []));
}
