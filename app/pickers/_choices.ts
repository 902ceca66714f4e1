import { $, createRows, Vek } from 'core';
import { moveFocus } from './_arrows';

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

/** How a choice shows: its text if that isn't the item's, an icon with its colours, and with `tick` that several may be chosen. */
type Look = (choice: Choice) => { text?: string; icon?: string; color?: string; fill?: string; tick?: boolean };

const row = `
  <div class="choice" role="option" tap="choose" repeat>
    <i class="tick-mark" if="\${tick}"></i>
    <i class="\${icon}" style="color: \${color}; background-color: \${fill}" if="\${icon}"></i>\${text}
  </div>`;

/** Draws choices. A tap hands one to the page's `choose`, Up and Down go through them, and what is chosen is in sight. */
export function drawChoices(choices: Choice[], chosen: Choice[] = [], look?: Look): void {
  const list = $('.choices')
    .empty()
    .append(createRows(row, choices, look));
  if (!choices.length) list.append('<div class="nodata">暂无数据</div>');
  markChoices(chosen);
  list.children('.checked')[0]?.scrollIntoView();
  $(document)
    .off('keydown.choices')
    .on('keydown.choices', (event) => moveFocus(event, list.children('.choice')));
}

export function markChoices(chosen: Choice[]): void {
  for (const element of $('.choices > .choice').toArray()) {
    const isChosen = chosen.includes($.data(element, 'record'));
    element.classList.toggle('checked', isChosen);
    element.setAttribute('aria-selected', String(isChosen));
  }
}
