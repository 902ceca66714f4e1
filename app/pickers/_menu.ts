import { $, definePage, Vek } from 'core';
import { drawChoices, readChoices } from './_choices';
import { answer, close, leave, openPopUp } from './_popup';

const places: Record<string, JQuery.PlainObject<string>> = {
  topLeft: { alignItems: 'start', justifyContent: 'start' },
  topCenter: { alignItems: 'start' },
  topRight: { alignItems: 'start', justifyContent: 'end' },
};

/** Hangs the page's menu at the top of the window, so many pixels from its edges. Without a known place it is in the middle. */
export function hangMenu(place: string, { top = 0, left = 0, right = 0 }: Record<string, unknown> = {}): void {
  const sides = [top, right, 0, left].map((side) => `${Vek.getFloatValue(side)}px`);
  if (place in places) $('.dialog-mask').css({ ...places[place], padding: sides.join(' ') });
}

/** The menus under the header's left and right end are one page. */
export function defineSlideMenu(place: 'topLeft' | 'topRight') {
  const { menus, textName, value_text } = device.page.params.op ?? {};
  const entries = readChoices(menus, { valueTextName: value_text || textName || 'MENU_TEXT' });
  return definePage({
    ready() {
      if (!entries.length) return close();
      openPopUp();
      hangMenu(place);
      const list = $('.choices');
      drawChoices(list, entries);
      for (const { index, item } of entries) {
        const icon = Vek.getVal(item, 'MENU_ICO', '1');
        if (icon) $('<i>').addClass(icon).prependTo(list.children()[index]);
      }
    },
    leave,
    choose(_record: unknown, row: HTMLElement) {
      const { index, item } = entries[$(row).index()];
      answer({ index, value: item });
    },
  });
}
