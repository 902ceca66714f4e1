import { $, checkLogin, definePage, onLoginListener, openScanner, VekApi, VekApiUI } from 'core';
import { onTitleDoubleTap } from './_title';
import { leaveEdges } from './_window';
import { cart } from './main/_cart';
import { heading } from './main/_heading';
import { menus } from './main/_menus';
import { notify } from './main/_msg_handle';
import { tabs } from './main/_tabs';

/** All functions of the main window that an edition may replace. */
export type MainWindow = typeof page & typeof cart & typeof heading & typeof menus & typeof notify & typeof tabs;

const own = device.page.window;
/** Whether the user is being told that the session has ended. */
let isTellingInvalid = false;

/** The main window, which stays open as long as the app runs. All other windows open above it. */
export const page = definePage({
  ready() {
    leaveEdges();
    tabs.setFootTabHtml();
    cart.showControls();
    $('#scan').toggleClass('dn', !tabs.findTab('styleFrame'));
    onTitleDoubleTap(tabs.currentFrame);
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    VekApiUI.setKeyBack();
    onLoginListener();
    notify.initMsgListener();
    VekApiUI.addEventCallback('posNums', cart.onPosNums);
    VekApiUI.addEventCallback('closeToIndexWin', () => device.windows.closeAbove(own));
    VekApiUI.addEventCallback('userLogInvalid', page.onLogInvalid);
    VekApiUI.addEventCallback('menu_click', menus.onMenuClick);
    void heading.setTitle();
    checkLogin();
    VekApiUI.onWindowShow(page.onShown);
    tabs.openTabs((isFirst) => {
      setTimeout(checkLogin, 1000);
      if (isFirst) page.onFirstShown();
    });
  },

  /** A page that was closed from outside may have left the screen turned, or the user logged out. */
  onShown() {
    device.screen.fullScreen(false);
    device.screen.orientation('portrait');
    checkLogin();
  },

  /** Work that waits until the user sees the app. */
  onFirstShown() {
    if (VekApi.getLoginUser().SESSIONKEY) {
      page.checkPass();
      void notify.getHomeMsg();
    }
    for (const [event, hook] of [
      ['viewappear', page.onIndexAppear],
      ['resume', page.onIndexResume],
    ] as const) {
      device.events.on(event, () => {
        void notify.getHomeMsg();
        hook();
      });
    }
    cart.resumePayment();
  },

  /** For editions: called when the user comes back from another window, or from another app. */
  onIndexAppear() {},
  onIndexResume() {},

  /** Only the server can check the password, so without a connection the check waits. */
  checkPass() {
    if (device.facts.connection() !== 'none') return void VekApi.checkPass();
    const stop = device.events.on('online', () => {
      stop();
      page.checkPass();
    });
  },

  onKeyBack() {
    if (!menus.hideMenus()) void VekApiUI.exit();
  },

  scan: () => void openScanner(page.onScannCall),

  /** The goods page handles scanned codes. */
  onScannCall(code: string, kind: string | number) {
    const goods = tabs.findTab('styleFrame');
    if (!goods) return;
    tabs.onTabClick(goods);
    setTimeout(() => VekApiUI.callFunction(own, goods.frameName, 'getScanner', [code, kind]), 500);
  },

  /** Called after every login, and after the user has chosen another store. */
  onUserlog() {
    notify.initMsgListener();
    void heading.setTitle();
    VekApi.storage('posNums', '0');
    VekApi.storage('PosBillID', '');
    page.showUserNews();
    page.checkPass();
    cart.resumePayment();
  },

  /** Shows the numbers and messages of the new user. */
  showUserNews() {
    void cart.setPosNum();
    void notify.getHomeMsg();
  },

  /**
   * Lets the user log in again. The other windows stay open, so that she can go on with her work. `reason` tells why the
   * server has refused the kept password.
   */
  async onLogInvalid(reason = '') {
    if (isTellingInvalid || device.windows.names().includes('login')) return;
    isTellingInvalid = true;
    await device.dialogs.alert({ text: `登录信息已失效，请重新登录！${reason}`, button: '马上登录' });
    checkLogin(false, null, true);
    isTellingInvalid = false;
  },
});
