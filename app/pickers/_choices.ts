import { $, createRows, Vek } from 'core';
import { moveFocus } from './_arrows';

export interface Choice {
  index: number;
  /** The item as the opener gave it. The answer has it in the same form. */
  item: unknown;
  value: string;
  text: string;
  /** Whether the opener's value means this choice: the number 5 and the text "5" are the same. */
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
    // An empty value counts too: "all" often has one.
    const value = textOf(read(valueName || 'value') ?? text);
    return { index, item, value, text: text || value, is: (other) => value === textOf(other) };
  });
}

/** How a choice is shown: a text if it isn't the item's own, an icon with its colours, and `tick` where several can be chosen. */
type Look = (choice: Choice) => { text?: string; icon?: string; color?: string; fill?: string; tick?: boolean };

const row = `
  <div class="choice" role="option" tap="choose" repeat>
    <i class="tick-mark" if="\${tick}"></i>
    <i class="\${icon}" style="color: \${color}; background-color: \${fill}" if="\${icon}"></i>\${text}
  </div>`;

/** Draws choices, with the chosen one in view. A tap hands a choice to the page's `choose`; Up and Down go through them. */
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
