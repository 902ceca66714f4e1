/*
 * Keeps the base tabs and their order, but gives `vipFrame` another page.
 */
import { basePage, changePage } from 'core';
import type { MainWindow } from './index';

const base = basePage<MainWindow>();

changePage<MainWindow>({
  getTabItems: () =>
    base.getTabItems().map((tab) => (tab.frameName === 'vipFrame' ? { ...tab, url: 'html/vip/vip_manage' } : tab)),
});
