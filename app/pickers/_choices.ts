import { $, getTemplateHtml, Vek } from 'core';

export interface Choice {
  index: number;
  /** As the opener gave it, and as it gets it back. */
  item: unknown;
  value: string;
  text: string;
  /** Whether the opener means this one: the number 5 and the text "5" are the same. */
  is(value: unknown): boolean;
}

/** The fields of an item that hold its value and its text. */
interface Fields {
  valueName?: string;
  valueTextName?: string;
}

const textOf = (value: unknown): string => (Vek.isNullOrEmpty(value) ? '' : String(value));

/** Reads a list of texts, numbers or records. */
export function readChoices(items: unknown, { valueName, valueTextName }: Fields = {}): Choice[] {
  const list = Array.isArray(items) ? items : [];
  return list.map((item, index) => {
    const read = (name: string) => (Vek.isObject(item) ? Vek.getVal(item, name, '1') : item);
    const text = textOf(read(valueTextName || 'valueText'));
    // An empty value is a value: "all" often has it.
    const value = textOf(read(valueName || 'value') ?? text);
    return { index, item, value, text: text || value, is: (other) => value === textOf(other) };
  });
}

/**
 * Draws choices, each a `choice` that calls the page's `choose` with its element. Up and Down go through them. With
 * ticks it shows that several may be chosen.
 */
export function drawChoices(list: JQuery, choices: Choice[], chosen: Choice[] = [], hasTicks = false): void {
  const tick = hasTicks ? '<i class="tick-mark"></i>' : '';
  list.html(getTemplateHtml(`<div class="choice" role="option" tap="choose" repeat>${tick}\${text}</div>`, choices));
  markChoices(list, chosen);
  $(document).off('keydown.choices').on('keydown.choices', (event) => {
    const forward = event.key === 'ArrowDown';
    if (!forward && event.key !== 'ArrowUp') return;
    event.preventDefault();
    const rows = list.children(':not(.dn)');
    const now = rows.index(document.activeElement!);
    $(rows[Math.max(0, Math.min(rows.length - 1, now + (forward ? 1 : -1)))]).attr('tabindex', 0).trigger('focus');
  });
}

export function markChoices(list: JQuery, chosen: Choice[]): void {
  const rows = list.children().removeClass('checked').removeAttr('aria-selected');
  for (const { index } of chosen) rows.eq(index).addClass('checked').attr('aria-selected', 'true');
}
