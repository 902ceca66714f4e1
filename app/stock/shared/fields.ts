// Fields in the lines of a bill. Each saves itself when it is left.
import { $, type ServerRecord } from 'core';
import { sendText, sendUnsaved } from './changes';

const lines = new WeakMap<Element, ServerRecord>();

/**
 * The record of the line, or of the cell, in which a field stands. It is known even when the list has been drawn anew
 * meanwhile: what was entered before still goes out, and must not go out without its keys.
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
 * Makes the text fields of a class work in a place, also those that are drawn later. What can't be saved stays in its
 * field, and goes out when that is left again, and before the bill goes out or the window closes.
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

/** Does this when nobody is typing there: lines that are drawn anew would take the field out of the person's hands. */
export function whenLeft(place: string, act: () => void): void {
  const field = $(place).find('input:focus, textarea:focus');
  if (!field.length) {
    sendUnsaved();
    return act();
  }
  // The field first saves itself.
  field.off('.whenLeft').one('focusout.whenLeft', () => setTimeout(() => whenLeft(place, act)));
}
