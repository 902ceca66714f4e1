/*
 * Fills the side menu with the entries and colours that its opener passes in `op`, or with the
 * usual ones, and then starts it.
 */
import { $, createRows, definePage, VekApiUI } from 'core';
import { sideMenu } from '../_sideMenu';

/** The entries of the menu when the main window passes none. */
const usual = [
  {
    MENU_TEXT: '批量补货',
    WIN_NAME: 'skuApplyAdd',
    MENU_URL: 'html/sku/apply_add',
    MENU_ICO: 'icon-f511',
    MENU_COLOR: '#F7615F',
  },
  {
    MENU_TEXT: '批量退货',
    WIN_NAME: 'skuApplyReturn',
    MENU_URL: 'html/sku/apply_return',
    MENU_ICO: 'icon-f511',
    MENU_COLOR: '#FF9822',
  },
  { MENU_TEXT: '设置', WIN_NAME: 'settings', MENU_URL: 'html/settings', MENU_ICO: 'icon-f610', MENU_COLOR: '#27B0FF' },
];

definePage({
  ready() {
    // The defaults replace undefined values only, so an empty `menus` list gives an empty menu.
    const { menus = usual, activeBgColor = '#E4E4E4', activeColor = '' } = device.page.params.op ?? {};
    $('.slide-menu')
      .css({ '--active-ground': activeBgColor, '--active-text': activeColor })
      .append(createRows(VekApiUI.getTemplateByID('menu_tmpl'), menus, ({ MENU_COLOR }) => ({ MENU_COLOR })));
    // Comes last, so the rows are in place when the menu starts.
    sideMenu.startMenu('start');
  },
});
