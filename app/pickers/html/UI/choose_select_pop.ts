import { $, definePage } from 'core';
import { text } from 'kit';
import { readChoices } from '../../_choices';
import { answer, close, openPopUp } from '../../_opener';

const { title = '', items = [] } = device.page.params;

const columns = (items as Record<string, any>[]).map((column) => {
  const choices = readChoices(column.items, {
    valueName: text(column, 'valueName'),
    valueTextName: text(column, 'valueTextName'),
  });
  return {
    name: text(column, 'name'),
    choices,
    chosen: choices.find((choice) => choice.is(text(column, 'value'))) ?? choices[0],
  };
});

/** Asks for one value of each column. Each column has its own wheel. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.sheet-title').text(title);
    for (const column of columns) {
      const { name, choices, chosen } = column;
      const texts = choices.map(({ text }) => text);
      $('<div class="wheel">')
        .attr('aria-label', name)
        .appendTo('.wheels')
        .wheel(texts, chosen?.index, (index) => (column.chosen = choices[index]));
    }
  },
  close,
  confirm() {
    answer(Object.fromEntries(columns.filter(({ chosen }) => chosen).map(({ name, chosen }) => [name, chosen.item])));
  },
});
