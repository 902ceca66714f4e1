import {
  $, checkLogin, checkUpdate, createRows, definePage, findSlideTarget, getFileServerURL, getWXShopUrl, loadImageUrl, startCarousel,
  VekApi, VekApiUI, type AppConfig, type RequestResult,
} from 'core';

/** A picture that the company shows while the app starts; a tap on it opens what it is about. */
interface Slide {
  /** -1 or empty: nothing. */
  refId: string | number;
  type: string | number;
  coverImg: string;
}

/** How long the start waits for the server, in milliseconds. Then the app opens as it was left, and signs in meanwhile. */
const patience = 5000;
const soon = <T>(answer: Promise<T>): Promise<T | undefined> =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, patience))]);

const isMainOpen = () => device.windows.names().includes('index');
/** The person has gone on from the slides already. */
let isLeft = false;

/** Covers the start: signs the user in again, shows the company's slides, and then opens the main window. */
export const page = definePage({
  ready({ debug }: AppConfig) {
    document.body.style.setProperty('--safe-top', `${device.facts.safeArea().top}px`);
    if (['1', '2', '3'].includes(String(debug))) device.app.setRemoteDebugging(true);
    VekApiUI.slidBackEnabled(false);
    VekApiUI.initLayout({ initHead: true, initStatusBarStyle: false });
    VekApiUI.setKeyBack(() => {});
    VekApi.invokeHistory(true);
    void device.app.clearCache(1);
    setTimeout(page.tidyUp, 3000);
    setTimeout(checkUpdate, 15_000);
    void page.setStup();
  },

  tidyUp() {
    void device.files.remove('fs://downloads');
    void device.files.remove('fs://picture');
    VekApiUI.uploadAppLog();
  },

  /** Goes on with the user who signed in last; without one the login window opens, and its login leads on. */
  async setStup() {
    if (!checkLogin()) return;
    // Most sessions outlast the night: with the kept one the slides can be asked for while it is renewed.
    const early = page.askSlides();
    if ((await soon(page.renewSession())) === false) return;
    const answer = await early;
    const hadEnded = answer && !answer.success && !answer.unanswered;
    page.showSlides(hadEnded ? await page.askSlides() : answer);
  },

  /** After a login by hand. */
  async onUserlog() {
    if (!isMainOpen()) page.showSlides(await page.askSlides());
  },

  /** False when the server refuses the kept password; the login window is open then. */
  async renewSession(): Promise<boolean> {
    const usercode = VekApi.getLoginUser()._usercode;
    const password = await VekApi.getPassword(usercode);
    if (!usercode || !password) return true;
    const { success, msg, unanswered } = await VekApi.login(usercode, password);
    // Without a connection the old session has to do.
    if (unanswered) return true;
    if (!success) {
      await device.dialogs.alert({ text: msg || '登录验证失败' });
      checkLogin(false, null, true);
      return false;
    }
    VekApi.storage('PosBillID', '');
    void getWXShopUrl('', true);
    void getFileServerURL(true);
    return true;
  },

  askSlides: () => soon(VekApi.microservice('mira-service-mobile/api/mobile/settinglogin/app/query')),

  showSlides(answer?: RequestResult) {
    const setting = VekApi.getJson(answer?.data);
    const read = (name: string) => VekApi.getVal(setting, name, '1');
    const list: Slide[] = VekApi.getJson(read('subList'));
    if (!read('settingId') || !Array.isArray(list) || !list.length) return page.openMain();

    const seconds = VekApi.getFloatValue(read('countSeconds'));
    $('#slides').removeClass('dn');
    startCarousel('#slides', createRows(VekApiUI.getTemplateByID('slide'), list), seconds > 0 ? (seconds * 1000) / list.length : 2000);
    loadImageUrl('#slides');
    $('#counter').toggleClass('dn', String(read('canCount')) !== '1');
    $('#skip').toggleClass('dn', String(read('canSkip')) !== '1');
    page.count(seconds);
  },

  count(seconds: number) {
    if (isLeft) return;
    $('#counter').text(`${seconds}s后关闭`);
    if (seconds > 0) setTimeout(() => page.count(seconds - 1), 1000);
    else page.skip();
  },

  skip() {
    isLeft = true;
    page.openMain();
  },

  async openSlide({ refId, type }: Slide) {
    if (String(type) === '-1' || ['', '-1'].includes(String(refId ?? ''))) return;
    page.skip();
    const target = await findSlideTarget(type, refId);
    if (!target) return;
    const [window, title, content, params] = target;
    // The main window comes first: it is what the person returns to.
    setTimeout(() => VekApiUI.openWindow('base', window, { title, content, ...params }), 1000);
  },

  /** It stays open for good, also when somebody else signs in. */
  openMain() {
    if (isMainOpen()) return;
    device.windows.open({
      name: 'index',
      url: VekApiUI.getChannelFile('widget://index.html'),
      bounces: false,
      zoom: false,
      swipeBack: false,
      transition: 'fade',
      // It comes into sight with its header and tabs drawn.
      delay: 1000,
    });
  },
});
