/*
 * Replaces the whole list of tabs, so nothing from the base list carries over. Without a
 * `styleFrame` tab the scan button stays hidden.
 */
import { changePage } from 'core';
import type { MainWindow } from './index';

changePage<MainWindow>({
  getTabItems: () => [
    { name: '首页', frameName: 'myFrame', url: 'html/index_my', icon: 'icon-e101', iconActive: 'icon-e102' },
    { name: '消息', frameName: 'msgFrame', url: 'html/index_msg', icon: 'icon-f508', iconActive: 'icon-f509' },
    { name: '新鲜事', frameName: 'thingsFrame', url: 'html/index_things', icon: 'icon-eb40', iconActive: 'icon-ec21' },
  ],
});
