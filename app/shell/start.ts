import {
  $,
  checkLogin,
  checkUpdate,
  createRows,
  definePage,
  getFileServerURL,
  getWXShopUrl,
  loadImageUrl,
  VekApi,
  VekApiUI,
  type AppConfig,
  type RequestResult,
  type ServerRecord,
} from 'core';
import { inTime, startCarousel } from 'kit';
import { findSlideTarget } from '../home/shared/slideTargets';

/** How long the start waits for the server. Then the app opens with the old session, and the login goes on in the background. */
const patienceMilliseconds = 5000;

/** Pages that editions had in earlier versions. If they stayed in the writable copy, they would replace the common pages. */
const formerPages: Record<string, string[]> = {
  vuq: ['html/index_vip_vuq', 'index_vuq'],
  dral: ['html/index_vip_dral', 'index_dral'],
  tkw: ['html/index_task_tkw', 'index_msg_tkw'],
  wum: ['index_wum'],
};

const read = (record: unknown, name: string) => VekApi.getVal(record, name, '1') ?? '';
const isMainOpen = () => device.windows.names().includes('index');
/** Whether the user has already left the slides. */
let isLeft = false;

/** The start page: logs the user in again, shows the company's slides, and then opens the main window. */
export const page = definePage({
  ready(config: AppConfig) {
    page.doStartInit(config).catch((error: Error) => device.dialogs.alert({ text: error.message }));
  },

  async doStartInit(config: AppConfig) {
    document.body.style.setProperty('--safe-top', `${device.facts.safeArea().top}px`);
    page.setDebug(config);
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ initHead: true, initStatusBarStyle: false });
    VekApiUI.setKeyBack();
    VekApi.invokeHistory(true);
    void device.app.clearCache(1);
    for (const former of formerPages[config.channel ?? ''] ?? []) void device.files.remove(`fs://widget/${former}.html`);
    setTimeout(page.tidyUp, 3000);
    setTimeout(checkUpdate, 15_000);
    await page.setStup();
  },

  setDebug({ debug }: AppConfig) {
    if (device.facts.system === 'android' && ['1', '2', '3'].includes(String(debug))) device.app.setRemoteDebugging(true);
  },

  onKeyBack() {},

  tidyUp() {
    void device.files.remove('fs://downloads');
    void device.files.remove('fs://picture');
    VekApiUI.uploadAppLog();
  },

  /**
   * Starts with the user who was logged in last. If there is none, the login window opens, and `onUserlog` goes on
   * after the login.
   */
  async setStup() {
    if (!checkLogin()) return;
    // If the login isn't renewed, the app goes on with the stored user.
    VekApi.getLoginUser(VekApi.inTodaysStore(VekApi.getLoginUser()));
    // Most sessions are still valid the next day, so the slides are requested with the old one while the login is renewed.
    const slides = page.askSlides();
    const isRenewed = await inTime(page.renewSession(), patienceMilliseconds);
    // If the login took too long, the slides are left out.
    if (isRenewed !== false) page.setBrowser(isRenewed && (await slides));
  },

  /** Called after a login by hand. */
  async onUserlog() {
    if (!isMainOpen()) page.setBrowser(await page.askSlides());
  },

  /** Logs the user in with the kept password. False if the server refuses; the user is then asked to log in by hand. */
  async renewSession(): Promise<boolean> {
    $('#state').text('正在登录中...');
    const result = await VekApi.renewSession();
    $('#state').text('');
    // Without a kept password or an answer the app goes on with the old session.
    if (!result || result.unanswered) return true;
    if (!result.success) {
      // If the main window is open, it asks the user, so that she is asked only once.
      if (isMainOpen()) VekApiUI.sendEvent('userLogInvalid', result.msg);
      else void device.dialogs.alert({ text: result.msg || '登录验证失败' }).then(() => checkLogin(false, null, true));
      return false;
    }
    // The main window has opened before the answer. Its pages go on as after any other renewal.
    if (isMainOpen()) return true;
    // The details of the user's store are read anew at each start.
    VekApi.getLoginUser({ ...result.data, DEPOTINF: undefined });
    VekApi.storage('PosBillID', '');
    void getWXShopUrl('', true);
    void getFileServerURL(true);
    return true;
  },

  askSlides: () => inTime(VekApi.microservice('mira-service-mobile/api/mobile/settinglogin/app/query'), patienceMilliseconds),

  /** Shows the company's slides for as long as its settings say. */
  setBrowser(answer?: RequestResult) {
    const setting = VekApi.getJson(answer?.data);
    const slides: ServerRecord[] = VekApi.getJson(read(setting, 'subList'));
    if (!read(setting, 'settingId') || !Array.isArray(slides) || !slides.length) return page.openMain();

    const seconds = VekApi.getFloatValue(read(setting, 'countSeconds'));
    $('#slides').removeClass('dn');
    startCarousel(
      '#slides',
      createRows(VekApiUI.getTemplateByID('slide'), slides),
      seconds > 0 ? (seconds * 1000) / slides.length : 2000,
    );
    loadImageUrl('#slides');
    $('#counter').toggleClass('dn', String(read(setting, 'canCount')) !== '1');
    $('#skip').toggleClass('dn', String(read(setting, 'canSkip')) !== '1');
    page.doCounter(seconds);
  },

  doCounter(seconds: number) {
    if (isLeft) return;
    if (seconds <= 0) return page.skip();
    $('#counter').text(`${seconds}s后关闭`);
    setTimeout(() => page.doCounter(seconds - 1), 1000);
  },

  skip() {
    isLeft = true;
    $('#counter').addClass('dn');
    page.openMain();
  },

  /** Opens the page that belongs to a slide. The slide names it by type and id; -1 stands for none. */
  async openSlide(slide: ServerRecord) {
    const [type, refId] = [String(read(slide, 'type')), String(read(slide, 'refId'))];
    if (type === '-1' || ['', '-1'].includes(refId)) return;
    page.skip();
    const target = await findSlideTarget(type, refId);
    if (!target) return;
    const [window, title, content, params] = target;
    // The main window must open first, as the user returns to it from this page.
    setTimeout(() => VekApiUI.openWindow('base', window, { title, content, ...params }), 1000);
  },

  /** Opens the main window, which then stays open, also when another user logs in. */
  openMain() {
    if (isMainOpen()) return;
    device.windows.open({
      name: 'index',
      url: VekApiUI.getChannelFile('widget://index.html'),
      bounces: false,
      zoom: false,
      swipeBack: false,
      transition: 'fade',
      // The window becomes visible only after its header and tabs have been drawn.
      delay: 1000,
    });
  },
});
