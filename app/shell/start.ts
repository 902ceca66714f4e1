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
import { startCarousel, today } from 'kit';
import { findSlideTarget } from '../home/shared/slideTargets';

/** How long the start waits for the server, in milliseconds. Then the app opens as it was left, and signs in meanwhile. */
const patience = 5000;
const soon = <T>(answer: Promise<T>): Promise<T | undefined> =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, patience))]);

/** Pages that editions had once. Left in the writable copy, they would take the place of the common ones. */
const formerPages: Record<string, string[]> = {
  vuq: ['html/index_vip_vuq', 'index_vuq'],
  dral: ['html/index_vip_dral', 'index_dral'],
  tkw: ['html/index_task_tkw', 'index_msg_tkw'],
  wum: ['index_wum'],
};

const read = (record: unknown, name: string) => VekApi.getVal(record, name, '1') ?? '';
const isMainOpen = () => device.windows.names().includes('index');
/** The person has gone on from the slides already. */
let isLeft = false;

/** Covers the start: signs the user in again, shows the company's slides, and then opens the main window. */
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

  /** Goes on with the user who signed in last; without one the login window opens, and its login leads on. */
  async setStup() {
    if (!checkLogin()) return;
    page.forgetChoice();
    // Most sessions outlast the night: with the kept one the slides can be asked for while it is renewed.
    const slides = page.askSlides();
    const isRenewed = await soon(page.renewSession());
    // Whoever has waited so long sees no slides.
    if (isRenewed !== false) page.setBrowser(isRenewed && (await slides));
  },

  /** Whoever helps out in another store has chosen it for that day. */
  forgetChoice() {
    const user = VekApi.getLoginUser();
    const { DEPARTID, _ownStore = DEPARTID, _chosenOn } = user;
    if (DEPARTID !== _ownStore && _chosenOn !== today())
      VekApi.getLoginUser({ ...user, DEPARTID: _ownStore, DEPOTINF: undefined });
  },

  /** After a login by hand. */
  async onUserlog() {
    if (!isMainOpen()) page.setBrowser(await page.askSlides());
  },

  /** False when the server refuses the kept password; she is asked to sign in by hand then. */
  async renewSession(): Promise<boolean> {
    $('#state').text('正在登录中...');
    const result = await VekApi.renewSession();
    $('#state').text('');
    // Without a kept password or an answer the old session has to do.
    if (!result || result.unanswered) return true;
    if (!result.success) {
      // With the tabs open the person is asked there, and only once.
      if (isMainOpen()) VekApiUI.sendEvent('userLogInvalid');
      else void device.dialogs.alert({ text: result.msg || '登录验证失败' }).then(() => checkLogin(false, null, true));
      return false;
    }
    // The tabs have not waited. They go on as after any other renewal.
    if (isMainOpen()) return true;
    // What is kept of her store is read anew at each start.
    VekApi.getLoginUser({ ...result.data, DEPOTINF: undefined });
    VekApi.storage('PosBillID', '');
    void getWXShopUrl('', true);
    void getFileServerURL(true);
    return true;
  },

  askSlides: () => soon(VekApi.microservice('mira-service-mobile/api/mobile/settinglogin/app/query')),

  /** Shows the company's slides for as long as it says. */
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

  /** A slide names what it is about by kind and id; -1 stands for nothing. */
  async openSlide(slide: ServerRecord) {
    const [type, refId] = [String(read(slide, 'type')), String(read(slide, 'refId'))];
    if (type === '-1' || ['', '-1'].includes(refId)) return;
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
