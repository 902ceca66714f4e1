/*
 * Fills the header with the user's name, grade and gold, a bell with the number of messages, and
 * the date. `ready` runs the base start-up first, then fills the header and starts the bell's
 * timer. The user is read again after a login, on `backGole` and on the way back to the home tab.
 * Empty overrides switch off the title, the side menu and the cart's count.
 */
import { $, basePage, Brel, changePage, definePage, isStoreUser, loadImageUrl, Vek, VekApi, VekApiUI } from 'core';
import { number, text, today } from 'kit';
import type { MainWindow } from './index';
import type { TabItem } from './main/_tabs';

const pauseMilliseconds = 10_000;

/**
 * Without further arguments the icon also serves as the active one, and the name as the title.
 */
const tab = (name: string, frameName: string, url: string, icon: string, iconActive = icon, title = name): TabItem => ({
  name,
  frameName,
  url,
  icon,
  iconActive,
  title,
  changeTitle: true,
});

/** In this edition the header shows the user, and has neither side menus nor the cashier. */
const header = definePage({
  async msgnum() {
    const { USERID: user_id } = VekApi.getLoginUser();
    const result = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/count', { user_id }, null, false);
    // In this reply the number is beside the `data`.
    const total = result.success ? number(result._s_ ?? result.data, 'total') : 0;
    $('#bell').text(total < 1 ? '' : total);
  },

  // The next pause starts only after the reply, so slow requests can't pile up.
  async cheackMsgNum() {
    await header.msgnum();
    setTimeout(header.cheackMsgNum, pauseMilliseconds);
  },

  async setUserInfos() {
    void header.msgnum();
    const { SESSIONKEY, USERID, USERNAME, USERCODE, USERPHOTO = '', USER_SEX = '' } = VekApi.getLoginUser();
    if (!SESSIONKEY) return;
    $('#username').text(USERNAME || '');
    $('#usercode').text(`工号 ${USERCODE}`).toggleClass('dn', !isStoreUser());
    loadImageUrl($('#photo').attr({ isload: '0', loadsrc: USERPHOTO, sex: USER_SEX }));
    // Tells a reply without data, where the gold shows as --, from a user who really has 0.
    let isKnown = false;
    const extended = await Brel.user.getUserExtendInfos(USERID, (_, all) => (isKnown = !Vek.isJSONNull(all)));
    const grade = text(extended, 'GRADE_NAME');
    $('#gold').text(isKnown ? number(extended, 'REWARD_SUM') : '--');
    $('#grade')
      .text(grade || '')
      .toggleClass('dn', !grade);
  },

  // Also sets the date range kept on `VekApiUI`. It runs again on resume, since an app left open
  // overnight would still show yesterday.
  showToday() {
    const day = today();
    Object.assign(VekApiUI, { _d_chooseDateType: '1', _d_begdate: day, _d_enddate: day });
    $('#date').attr('type', '1').children('b').text('今日').next().text(day.slice(5));
  },

  openUser: () => VekApiUI.openWindow('base', 'user_settings', { title: '个人信息', content: 'html/user/settings' }),
  onRightBtn: () => VekApiUI.openWindow('base', 'msg_remind', { title: '消息提醒', content: 'html/user/medal/msg_remind' }),

  /** Called by other pages: opens tiles for tasks and for posts of colleagues. */
  openFindPopover: () => void VekApiUI.ask({ url: 'html/UI/find_popover', name: `${device.page.window}_find` }),
});

const base = basePage<MainWindow>();

/**
 * Runs after a change of tab, and on return from another window, when the tab stays the same.
 */
function onCustomTabChange(frameName: string): void {
  if (frameName === 'styleFrame') void VekApiUI.callFunction(device.page.window, frameName, 'onStyleFrameShow');
}

changePage<MainWindow>({
  ready() {
    base.ready();
    header.showToday();
    void header.setUserInfos();
    // `setUserInfos` has just read the number too.
    setTimeout(header.cheackMsgNum, pauseMilliseconds);
    // Pages send this event when the user's gold or grade may have changed.
    VekApiUI.addEventCallback('backGole', header.setUserInfos);
  },

  getTabItems: () => [
    tab('首页', 'myFrame', 'html/index_my', 'icon-ee49', 'icon-ee49', ' '),
    tab('商品', 'styleFrame', 'html/index_style', 'icon-ee51'),
    tab('任务', 'taskFrame', 'html/index_task', 'icon-ee29', 'icon-ee30'),
    tab('会员', 'vipFrame', 'html/index_vip', 'icon-ee53'),
    tab('我的', 'settingFrame', 'html/user/settings', 'icon-ee54'),
  ],

  // Base code still calls `setTitle` and `setPosNum`, so they must exist and do nothing.
  setTitle: async () => {},
  initSlideMenu: () => {},
  setPosNum: async () => {},

  // The current tab is compared before the base switches. Afterwards it would already be the
  // tapped one.
  onTabClick(tapped) {
    if (tapped.frameName === 'myFrame' && base.currentFrame() !== 'myFrame') void header.setUserInfos();
    base.onTabClick(tapped);
  },

  onCustomTabChange,
  onIndexAppear: () => onCustomTabChange(base.currentFrame()),
  onIndexResume: header.showToday,

  showUserNews() {
    header.showToday();
    void header.setUserInfos();
  },
});
