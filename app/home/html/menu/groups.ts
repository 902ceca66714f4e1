import { definePage, VekApiUI } from 'core';
import { menus } from '../../_menus';
import { fillParts } from '../../_parts';

/** All menus of the user, in their groups. */
definePage({
  ready() {
    fillParts();
    VekApiUI.initLayout();
    void menus.doGetUserMenus();
  },
});
