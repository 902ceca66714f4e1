// Fields in the lines of a bill. Each field saves itself when it is left.
import { $, type ServerRecord } from 'core';
import { sendText, sendUnsaved } from './changes';

const lines = new WeakMap<Element, ServerRecord>();

/**
 * The record of the line or cell in which a field stands. It is remembered, because the list may have been drawn anew since: what
 * was entered before is still sent, and needs the keys of its record.
 */
export function lineOf(field: Element): ServerRecord {
  for (let row: Element | null = field; row; row = row.parentElement) {
    const record = $.data(row, 'record');
    if (record === undefined) continue;
    lines.set(field, record);
    break;
  }
  return lines.get(field) ?? {};
}

document.addEventListener('focusin', ({ target }) => void lineOf(target as Element));

/**
 * Makes the text fields of a class work in a place, also those that are drawn later. A text that can't be saved stays in its
 * field. It is sent again when the field is left once more, and before the bill goes out or the window closes.
 */
export function bindTexts(
  place: string,
  fields: string,
  save: (text: string, line: ServerRecord, field: HTMLInputElement) => Promise<boolean>,
): void {
  $(place)
    .on('keyup', fields, ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()))
    .on('focusout', fields, ({ currentTarget: field }) => {
      const typed = field.value.trim();
      if (typed === field.defaultValue) return;
      const saving = save(typed, lineOf(field), field).then((isSaved) => {
        if (isSaved) field.defaultValue = typed;
        return isSaved;
      });
      sendText(field, saving);
    });
}

/** Runs this when nobody is typing in the place: a field would be lost when its line is drawn anew. */
export function whenLeft(place: string, act: () => void): void {
  const field = $(place).find('input:focus, textarea:focus');
  if (!field.length) {
    sendUnsaved();
    return act();
  }
  // The field first saves itself.
  field.off('.whenLeft').one('focusout.whenLeft', () => setTimeout(() => whenLeft(place, act)));
}
