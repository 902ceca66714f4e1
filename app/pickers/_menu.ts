import { $, definePage, Vek } from 'core';
import { drawChoices, readChoices, type Choice } from './_choices';
import { answer, close, leave, openPopUp } from './_opener';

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
      drawChoices(entries, [], ({ item }) => ({ icon: Vek.getVal(item, 'MENU_ICO', '1') }));
    },
    leave,
    choose: ({ index, item }: Choice) => answer({ index, value: item }),
  });
}
