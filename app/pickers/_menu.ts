import { $, definePage, Vek } from 'core';
import { text } from 'kit';
import { drawChoices, readChoices, type Choice } from './_choices';
import { restyle } from './_look';
import { answer, answersAs, close, leave, openPopUp } from './_opener';

const places: Record<string, JQuery.PlainObject<string>> = {
  topLeft: { alignItems: 'start', justifyContent: 'start' },
  topCenter: { alignItems: 'start' },
  topRight: { alignItems: 'start', justifyContent: 'end' },
};

/** Puts the page's menu at the top of the window, so many pixels from its edges, or in the middle if `place` is unknown. */
export function hangMenu(place: string, { top = 0, left = 0, right = 0 }: Record<string, unknown> = {}): void {
  const sides = [top, right, 0, left].map((side) => `${Vek.getFloatValue(side)}px`);
  if (place in places) $('.dialog-mask').css({ ...places[place], padding: sides.join(' ') });
}

/** Makes a page the menu under the header's left or right end. */
export function defineSlideMenu(side: 'Left' | 'Right') {
  const { eventName, menus, textName, value_text, bgColor, color, activeBgColor, activeColor } = device.page.params.op ?? {};
  answersAs(eventName || `on${side}SlideMenuItemClick`);
  const entries = readChoices(menus, { valueTextName: value_text || textName || 'MENU_TEXT' });
  return definePage({
    ready() {
      if (!entries.length) return close();
      openPopUp();
      hangMenu(`top${side}`);
      restyle({
        '.choice': { 'background-color': bgColor, color },
        '.choice.pressed': { 'background-color': activeBgColor, color: activeColor },
        '.choice > i': { padding: '0.4rem', 'border-radius': 'var(--round-s)' },
      });
      drawChoices(entries, [], ({ item }) => ({
        icon: text(item, 'MENU_ICO'),
        color: text(item, 'MENU_COLOR'),
        fill: text(item, 'MENU_BGCOLOR'),
      }));
    },
    leave,
    choose: ({ index, item }: Choice) => answer({ index, value: item }),
  });
}
