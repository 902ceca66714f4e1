import { $, Brel, basePage, changePage, loadImageUrl, VekApi, VekApiUI } from 'core';
import type { page, TabItem } from './index';

const pause = 10_000;

const tab = (name: string, frameName: string, url: string, icon: string, iconActive = icon, title = name): TabItem =>
  ({ name, frameName, url, icon, iconActive, title, changeTitle: true });

async function showUnread(): Promise<void> {
  const { USERID: user_id } = VekApi.getLoginUser();
  const result = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/count', { user_id }, null, false);
  // This number stands beside the reply's data.
  const total = result.success ? VekApi.getFloatValue(VekApi.getVal(result._s_ ?? result.data, 'total', '1')) : 0;
  $('#bell').text(total < 1 ? '' : total > 99 ? '99+' : total);
}

async function watchUnread(): Promise<void> {
  await showUnread();
  setTimeout(watchUnread, pause);
}

async function showUser(): Promise<void> {
  const { SESSIONKEY, USERID, USERNAME, USERCODE, USERTYPE, USERPHOTO = '', USER_SEX = '' } = VekApi.getLoginUser();
  if (!SESSIONKEY) return;
  $('#username').text(USERNAME || '');
  $('#usercode').text(String(USERTYPE) === '2' ? `工号 ${USERCODE}` : '');
  loadImageUrl($('#photo').attr({ isload: '0', loadsrc: USERPHOTO, sex: USER_SEX }));
  const extended = await Brel.user.getUserExtendInfos(USERID);
  const grade = VekApi.getVal(extended, 'GRADE_NAME', '1');
  $('#gold').text(VekApi.getFloatValue(VekApi.getVal(extended, 'REWARD_SUM', '1')));
  $('#grade').text(grade || '').toggleClass('dn', !grade);
}

/** This edition has the user in the header, and neither side menus nor a cashier there. */
const base = basePage<typeof page & { openUser(): void; onRightBtn(): void; openFindPopover(): void }>();

changePage<typeof base>({
  ready() {
    base.ready();
    void watchUnread();
    // Sent by pages on which gold or grade may have changed.
    VekApiUI.addEventCallback('backGole', showUser);
  },

  getTabItems: () => [
    tab('首页', 'myFrame', 'html/index_my', 'icon-ee49', 'icon-ee49', ' '),
    tab('商品', 'styleFrame', 'html/index_style', 'icon-ee51'),
    tab('任务', 'taskFrame', 'html/index_task', 'icon-ee29', 'icon-ee30'),
    tab('会员', 'vipFrame', 'html/index_vip', 'icon-ee53'),
    tab('我的', 'settingFrame', 'html/user/settings', 'icon-ee54'),
  ],

  setTitle: async () => {},
  initSlideMenu: () => {},
  hidePos: () => {},
  setPosNum: async () => {},

  onTabShown(shown) {
    base.onTabShown(shown);
    if (shown.name === 'myFrame') void showUser();
    if (shown.name === 'styleFrame') void VekApiUI.callFunction(device.page.window, shown.name, 'onStyleFrameShow');
  },

  onUserlog() {
    base.onUserlog();
    void showUser();
    void showUnread();
  },

  openUser: () => VekApiUI.openWindow('base', 'user_settings', { title: '个人信息', content: 'html/user/settings' }),
  onRightBtn: () => VekApiUI.openWindow('base', 'msg_remind', { title: '消息提醒', content: 'html/user/medal/msg_remind' }),

  /** Called by other pages: tiles for tasks and for what colleagues share. */
  openFindPopover: () => void VekApiUI.ask({ url: 'html/UI/find_popover', name: `${device.page.window}_find` }),
});
