import { $, createRows, definePage, VekApi, VekApiUI } from 'core';
import { pageOrExcuse } from '../_params';
import { showSubTitle, showTitle } from '../_title';
import { badgeText, onContentResize, placeOfContent } from '../_window';
import { menus } from './_menus';

export interface TabItem {
  name: string;
  icon: string;
  /** The icon while the tab is the current one. */
  iconActive: string;
  frameName: string;
  url: string;
  /** The header's texts while the tab is the current one; used only with `changeTitle`. */
  title?: string;
  subTitle?: string;
  changeTitle?: boolean;
}

const groupName = 'index';
const tabMarkup = '<button type="button" class="tabbar-item" tap="onTabClick"><i></i>${name}<span class="badge"></span></button>';

let items: TabItem[] = [];
/** The frame of the current tab; empty until the tabs have been opened. */
let current = '';
/** The subtitles that the tabs' pages have set, by frame. */
const subTitles: Record<string, string> = {};

function mark(shown: TabItem): void {
  $('#header').attr('frame', shown.frameName);
  $('.tabbar-item').each((position, element) => {
    const tab = items[position];
    $(element)
      .toggleClass('active', tab === shown)
      .children('i')
      .attr('class', tab === shown ? tab.iconActive : tab.icon);
  });
}

const subTitleOf = (tab: TabItem) => subTitles[tab.frameName] || tab.subTitle;

/** The tabs at the foot of the main window, and their frames. */
export const tabs = definePage({
  getTabItems: (): TabItem[] => [
    { name: '首页', frameName: 'myFrame', url: 'html/index_my', icon: 'icon-e101', iconActive: 'icon-e102' },
    { name: '消息', frameName: 'msgFrame', url: 'html/index_task', icon: 'icon-f508', iconActive: 'icon-f509' },
    { name: '商品', frameName: 'styleFrame', url: 'html/index_style', icon: 'icon-eb38', iconActive: 'icon-eb39' },
    { name: '会员', frameName: 'vipFrame', url: 'html/index_vip', icon: 'icon-eb40', iconActive: 'icon-ec21' },
  ],

  findTab: (frameName: string) => items.find((tab) => tab.frameName === frameName),
  currentFrame: () => current,

  setFootTabHtml() {
    items = tabs.getTabItems();
    $('<div class="tabbar">').append(createRows(tabMarkup, items)).appendTo('#footer');
    mark(items[0]);
  },

  /** Opens the tabs. `onShown` is called for the first tab, and after each change. */
  openTabs(onShown: (isFirst: boolean) => void) {
    const url = items.map((tab) => {
      const page = pageOrExcuse(tab.url);
      return { frameName: tab.frameName, url: page, pageParam: page === tab.url ? {} : { errorIcon: tab.icon } };
    });
    VekApiUI.openPages(
      { name: groupName, url, preload: items.length, scrollEnabled: false, ...placeOfContent() },
      undefined,
      ({ index }) => {
        const isFirst = !current;
        tabs.onTabChange(index);
        onShown(isFirst);
      },
    );
    onContentResize(() => device.windows.setGroup(groupName, { rect: placeOfContent() }));

    $('#content').html('<div class="card loading"></div><div class="card loading"></div>');
    const loading = new Set(items.map((tab) => tab.frameName));
    for (const frame of loading) {
      device.windows.onFrameLoad(
        frame,
        ({ kind }) => kind === 'end' && loading.delete(frame) && !loading.size && tabs.onTabsLoaded(),
      );
    }
  },

  /** Called when every tab has its page: removes the placeholder, and loads the menus, which the user doesn't see yet. */
  onTabsLoaded() {
    $('#content').empty();
    menus.initSlideMenu();
  },

  onTabClick(tab: TabItem) {
    if (!current || current === tab.frameName) return;
    menus.hideMenus();
    device.windows.setGroup(groupName, { index: items.indexOf(tab) });
  },

  onTabChange(index: number) {
    const tab = items[index];
    current = tab.frameName;
    mark(tab);
    if (tab.changeTitle) {
      showTitle(tab.title || VekApi.getLoginUser().COMPANYNAME || '');
      showSubTitle(subTitleOf(tab));
    }
    if (current === 'myFrame') void VekApiUI.callFunction(device.page.window, current, 'onShowed');
    tabs.onCustomTabChange(current);
  },

  /** For editions: called after each change of the tab. */
  onCustomTabChange(_frameName: string) {},

  /**
   * Sets the number on a tab. Called by the tabs' pages, some of which also open in other windows, where there is no
   * such tab.
   */
  changeTabNum(frameName: string, count: number | string) {
    const tab = tabs.findTab(frameName);
    if (tab) $('.tabbar-item').eq(items.indexOf(tab)).children('.badge').text(badgeText(count));
  },

  /** Sets the subtitle of a tab. Called by the tabs' pages. */
  changeSubTitle(frameName: string, text = '') {
    subTitles[frameName] = text;
    if (frameName && frameName === current) showSubTitle(subTitleOf(tabs.findTab(current)!));
  },
});
