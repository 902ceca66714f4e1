import {
  $, checkLogin, createRows, definePage, getPosBillID, getStorageSetting, getSystemParameter, onLoginListener, openScanner,
  setStorageSetting, VekApi, VekApiUI, type ServerRecord,
} from 'core';
import { onTitleDoubleTap } from './_doubleTap';
import { leaveEdges } from './_edges';
import { notify } from './_msg_handle';
import { pageOrExcuse } from './_params';

export interface TabItem {
  name: string;
  icon: string;
  /** While the tab is the current one. */
  iconActive: string;
  frameName: string;
  url: string;
  /** The header's texts while the tab is the current one; they count only with `changeTitle`. */
  title?: string;
  subTitle?: string;
  changeTitle?: boolean;
}

const sideMenus = ['index_slide_menu', 'index_add_menu'] as const;
type SideMenu = (typeof sideMenus)[number];

const own = device.page.window;
const groupName = 'index';
const paymentKeys = ['_pay_info_', 'link_info'];
const paymentLasts = 20 * 60 * 1000;
const numberOf = (value: unknown) => VekApi.getFloatValue(value);

let tabs: TabItem[] = [];
/** Frame of the tab that shows; empty until the tabs have been opened. */
let current = '';
const subTitles: Record<string, string> = {};
let openMenu: SideMenu | undefined;
const fillMenu = () => openMenu && void VekApiUI.callFunction(own, openMenu, 'doShow');
/** The person has been told that the session has ended, and has not signed in again. */
let isToldInvalid = false;

const tabOf = (frameName: string) => $('.tabbar-item').eq(tabs.findIndex((tab) => tab.frameName === frameName));
const placeOfTabs = () => {
  const { offsetTop: y, offsetWidth: w, offsetHeight: h } = $('#content')[0];
  return { x: 0, y, w, h };
};

/** The window that stays open as long as the app runs. Every other one opens above it. */
export const page = definePage({
  ready() {
    leaveEdges();
    tabs = page.getTabItems();
    page.drawTabs();
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    VekApiUI.setKeyBack();
    onLoginListener();
    notify.initMsgListener();
    VekApiUI.addEventCallback('posNums', page.onPosNums);
    VekApiUI.addEventCallback('closeToIndexWin', () => device.windows.closeAbove(own));
    VekApiUI.addEventCallback('userLogInvalid', page.onLogInvalid);
    VekApiUI.addEventCallback('menu_click', page.onMenuClick);
    // Who is quick asks for a menu before its page is there.
    for (const menu of sideMenus) device.windows.onFrameLoad(menu, ({ kind }) => kind === 'end' && fillMenu());
    // Until it is known anew, the header looks as it did last.
    page.showTitle(getStorageSetting('mainTitle') ?? '');
    page.showControls(getStorageSetting('canSell') === true);
    void page.setTitle();
    checkLogin();
    page.openTabs();
  },

  getTabItems: (): TabItem[] => [
    { name: '首页', frameName: 'myFrame', url: 'html/index_my', icon: 'icon-e101', iconActive: 'icon-e102' },
    { name: '消息', frameName: 'msgFrame', url: 'html/index_task', icon: 'icon-f508', iconActive: 'icon-f509' },
    { name: '商品', frameName: 'styleFrame', url: 'html/index_style', icon: 'icon-eb38', iconActive: 'icon-eb39' },
    { name: '会员', frameName: 'vipFrame', url: 'html/index_vip', icon: 'icon-eb40', iconActive: 'icon-ec21' },
  ],

  // ------------------------------------------------------------------------------------------------------------- Tabs

  drawTabs() {
    $('.tabbar').append(createRows(VekApiUI.getTemplateByID('tab'), tabs));
    page.markTab(0);
  },

  openTabs() {
    const url = tabs.map((tab) => ({ frameName: tab.frameName, url: pageOrExcuse(tab.url) }));
    VekApiUI.openPages({ name: groupName, url, preload: tabs.length, scrollEnabled: false, ...placeOfTabs() }, undefined, page.onTabShown);
    new ResizeObserver(() => device.windows.setGroup(groupName, { rect: placeOfTabs() })).observe($('#content')[0]);
    const loading = new Set(tabs.map((tab) => tab.frameName));
    for (const frame of loading) {
      device.windows.onFrameLoad(frame, ({ kind }) => kind === 'end' && loading.delete(frame) && !loading.size && page.onTabsLoaded());
    }
  },

  /** Each tab has its page now: what stood in for them goes, and what is not seen yet may take its time. */
  onTabsLoaded() {
    $('#content').empty();
    page.initSlideMenu();
  },

  onTabShown({ index, name }: { index: number; name: string }) {
    const isFirst = !current;
    current = name;
    if (name === 'myFrame') void VekApiUI.callFunction(own, name, 'onShowed');
    page.onTabChange(index);
    setTimeout(checkLogin, 1000);
    if (isFirst) page.onFirstShown();
  },

  /** What has waited until the person sees the app. */
  onFirstShown() {
    if (VekApi.getLoginUser().SESSIONKEY) {
      page.checkPass();
      void notify.getHomeMsg();
    }
    device.events.on('viewappear', page.onIndexAppear);
    device.events.on('resume', page.onIndexResume);
    page.resumePayment();
  },

  /** Whether a password still serves is the server's to say, so without a connection nobody is asked about it. */
  checkPass() {
    if (device.facts.connection() !== 'none') return void VekApi.checkPass();
    const stop = device.events.on('online', () => {
      stop();
      page.checkPass();
    });
  },

  onIndexAppear: () => void notify.getHomeMsg(),
  onIndexResume: () => void notify.getHomeMsg(),

  onTabClick(tab: TabItem) {
    if (!current || current === tab.frameName) return;
    page.hideMenus();
    device.windows.setGroup(groupName, { index: tabs.indexOf(tab) });
  },

  onTabChange(index: number) {
    const { frameName, title, subTitle, changeTitle } = tabs[index];
    page.markTab(index);
    if (!changeTitle) return;
    page.showTitle(title || VekApi.getLoginUser().COMPANYNAME || '');
    page.showSubTitle(subTitles[frameName] || subTitle);
  },

  markTab(index: number) {
    $('#header').attr('frame', tabs[index].frameName);
    $('.tabbar-item').each((position, element) => {
      const isCurrent = position === index;
      $(element).toggleClass('active', isCurrent).children('i').attr('class', tabs[position][isCurrent ? 'iconActive' : 'icon']);
    });
  },

  /** Called by the pages of the tabs. */
  changeTabNum(frameName: string, count: number | string) {
    const num = numberOf(count);
    tabOf(frameName).children('.badge').text(num > 99 ? '99+' : num > 0 ? num : '');
  },

  // ----------------------------------------------------------------------------------------------------------- Header

  showTitle: (title: string) => void $('#header [data-type="title"]').text(title),

  showSubTitle(subTitle = '') {
    $('#header [data-type="sub-title"]').text(subTitle);
    $('.title-con').attr('haveSubTitle', subTitle ? '1' : '0');
  },

  /** Called by the pages of the tabs. */
  changeSubTitle(frameName: string, text = '') {
    subTitles[frameName] = text;
    if (frameName === current) page.showSubTitle(text);
  },

  /** The company chooses what the header names: itself, the store's brands, or a text of its own. */
  async setTitle() {
    const { COMPANYNAME = '', SESSIONKEY } = VekApi.getLoginUser();
    const choice = SESSIONKEY && (await getSystemParameter('1160'));
    if (choice === undefined || !SESSIONKEY) return;
    const kind = numberOf(choice);
    let title: string | undefined = COMPANYNAME;
    if (kind === 2) title = await getSystemParameter('1161');
    else if (kind !== 1) title = (await page.getBrands()) || (kind ? COMPANYNAME : '');
    if (title === undefined || (kind === 1 && !title)) return;
    page.showTitle(title);
    setStorageSetting('mainTitle', title);
  },

  async getBrands(): Promise<string> {
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    const { data } = await VekApi.invoke('com.kelo.app.service.stock.QueryDepotBrandService', { user_id, depot_id });
    const brands: ServerRecord[] = Array.isArray(data) ? data : [];
    return brands.map((brand) => VekApi.getVal(brand, 'brand_name', '1')).filter(Boolean).join('-');
  },

  /** The home page tells whether the user may sell. */
  hidePos(isHidden?: boolean) {
    const canSell = isHidden === false;
    page.showControls(canSell);
    setStorageSetting('canSell', canSell);
    if (canSell) void page.setPosNum();
  },

  showControls(canSell: boolean) {
    $('#r-pos').toggleClass('dn', !canSell);
    $('#r-add').toggleClass('dn', !Number(VekApi.getLoginUser().DEPARTID));
  },

  // ---------------------------------------------------------------------------------------------------------- Cashier

  toShopcart() {
    VekApiUI.openWindow('base', 'shop_cart', { title: '收银', content: 'html/shop/shop_cart_frame', footer_name: 'shop_cart_footer' });
  },

  onPosNums({ num, addNum }: { num?: number; addNum?: number } = {}) {
    if (num !== undefined && num !== null) VekApi.storage('posNums', num);
    if (num !== undefined || addNum !== undefined) void page.setPosNum(num === undefined ? addNum : 0);
  },

  /** The number of pieces in the cart: at once as far as it is known here, then as the server counts them. */
  async setPosNum(added?: number) {
    page.showPosNum(numberOf(VekApi.storage('posNums')) + numberOf(added));
    const bill = await getPosBillID(null, true, '0');
    const lines = bill && VekApi.getJson(await VekApi.Pos.getBillSkus(bill));
    if (!Array.isArray(lines)) return;
    const sum = numberOf(lines.reduce((total, line) => total + numberOf(VekApi.getVal(line, 'BILLSUB_NUMS', true)), 0));
    VekApi.storage('posNums', sum);
    page.showPosNum(sum);
  },

  showPosNum: (num: number) => void $('#r-pos .num').text(num > 0 ? num : ''),

  /** Goes on with a payment that was broken off, if it is this user's and this store's. */
  resumePayment() {
    const { timestamp, ...payment } = VekApi.getJson(VekApi.storage(paymentKeys[0]));
    if (!payment.bill_id) return;
    const age = Date.now() - numberOf(timestamp);
    if (age <= 0 || age > paymentLasts) {
      for (const key of paymentKeys) VekApi.storage(key, '');
      return;
    }
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    if (String(payment.user_id) !== String(USERID) || String(payment.department_id) !== String(DEPARTID)) return;
    VekApiUI.openWindow('base', 'paycode', { title: '付款', content: 'html/shop/shop_paycode', ...payment });
  },

  // ------------------------------------------------------------------------------------------------------------ Menus

  /** The side menus wait beside the screen. Those that are there already stay as they are. */
  initSlideMenu() {
    const { appname } = VekApi.appConfig();
    const { offsetWidth: width } = $('#content')[0];
    const marginTop = $('#header')[0].offsetHeight;
    const menus = [{ MENU_TEXT: '设置', WIN_NAME: 'settings', MENU_URL: 'html/settings', MENU_ICO: 'icon-f610', MENU_COLOR: '#27B0FF' }];
    const download = { MENU_TEXT: 'APP下载二维码', WIN_NAME: 'settings', MENU_URL: 'html/settings/app_download_qr', MENU_ICO: 'icon-f008', MENU_COLOR: '#44aff2' };
    if (appname) menus.push(download);
    VekApiUI.openPopover('html/index_slide_menu', 'index_slide_menu', { op: { menus }, marginTop }, -width, 0, width, 'auto');
    VekApiUI.openPopover('html/index_add_menu', 'index_add_menu', { marginTop }, width, 0, width, 'auto');
  },

  showSliedMenu: () => page.showMenu('index_slide_menu'),
  showAddMenu: () => page.showMenu('index_add_menu'),

  showMenu(menu: SideMenu) {
    page.hideMenus();
    page.initSlideMenu();
    openMenu = menu;
    device.windows.setFrame(menu, { rect: { x: 0 } });
    device.windows.bringFrameToFront(menu);
    fillMenu();
  },

  hideMenus() {
    if (!openMenu) return;
    const { offsetWidth: width } = $('#content')[0];
    void VekApiUI.callFunction(own, openMenu, 'doHide');
    device.windows.setFrame(openMenu, { rect: { x: openMenu === 'index_slide_menu' ? -width : width } });
    openMenu = undefined;
  },

  onMenuClick({ url, text, winName }: { url?: string; text?: string; winName?: string }) {
    page.hideMenus();
    if (url) setTimeout(() => VekApiUI.openWindow('base', winName, { title: text, content: url }), 200);
  },

  onKeyBack() {
    if (openMenu) page.hideMenus();
    else void VekApiUI.exit();
  },

  scan: () => void openScanner(page.onScannCall),

  /** The goods page knows what a code means. */
  onScannCall(code: string, kind: string | number) {
    const goods = tabs.find((tab) => tab.frameName === 'styleFrame');
    if (!goods) return;
    page.onTabClick(goods);
    setTimeout(() => VekApiUI.callFunction(own, goods.frameName, 'getScanner', [code, kind]), 500);
  },

  // ---------------------------------------------------------------------------------------------------------- Session

  /** After every login, and after a change of the store. */
  onUserlog() {
    isToldInvalid = false;
    notify.initMsgListener();
    void page.setTitle();
    VekApi.storage('posNums', '0');
    VekApi.storage('PosBillID', '');
    void page.setPosNum();
    page.checkPass();
    void notify.getHomeMsg();
  },

  async onLogInvalid() {
    if (isToldInvalid) return;
    isToldInvalid = true;
    device.windows.closeAbove(own);
    await VekApiUI.alertPop({ msg: '登录信息已失效，请重新登录！', sureText: '马上登录' });
    checkLogin(false, null, true);
  },
});

onTitleDoubleTap(() => current);
