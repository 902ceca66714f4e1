/*
 * Takes the base list of tabs and leaves out `msgFrame`.
 */
import { basePage, changePage } from 'core';
import type { MainWindow } from './index';

const base = basePage<MainWindow>();

changePage<MainWindow>({
  getTabItems: () => base.getTabItems().filter((tab) => tab.frameName !== 'msgFrame'),
});
