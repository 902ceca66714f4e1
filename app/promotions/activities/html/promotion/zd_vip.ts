/*
 * Shows which members may use a promotion. The settings come first: `SET_VIP` 1 ticks the named
 * members and loads their list in pages of 20, while any other value ticks everybody, hides the
 * list and saves the request for it.
 */
import { $, definePage, VekApiUI } from 'core';
import { list, number } from 'kit';
import { itemKey, pageKeys, showSettings } from '../../_item';

const checked = (isOn: boolean) => (isOn ? 'checked' : '');

/** The members who may use a promotion: all, or only those in the list. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showSettings(
      (settings) => ({
        named: checked(number(settings, 'SET_VIP') === 1),
        everybody: checked(number(settings, 'SET_VIP') !== 1),
        withDiscount: checked(number(settings, 'SET_VIP_DISCOUNT') === 0),
      }),
      (settings) => page.showMembers(number(settings, 'SET_VIP') === 1),
    );
  },

  showMembers(areNamed: boolean) {
    $('.list').toggleClass('dn', !areNamed);
    if (areNamed) list({ service: 'B8X0', pageSize: 20, query: (asked) => ({ ...pageKeys(asked), ...itemKey() }) });
  },
});
