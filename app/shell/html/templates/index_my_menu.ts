import { $, definePage, Vek } from 'core';
import { isOn } from '../../_params';

const badgeOf = (menuId: unknown, kind: 'point' | 'num') =>
  $('[menu_id]')
    .filter((_, tile) => !!menuId && tile.getAttribute('menu_id') === menuId)
    .find(`.menu-${kind}`);

/** The badges on the tiles of menus, for the pages that draw these tiles. */
export const menu = definePage({
  showMenuPoint: (menuId: string, isHidden?: unknown) => void badgeOf(menuId, 'point').toggle(!isOn(isHidden)),
  showMenuNum: (menuId: string, num: number | string, isHidden?: unknown) =>
    void badgeOf(menuId, 'num').text(Vek.getFloatValue(num)).toggle(!isOn(isHidden)),
});
