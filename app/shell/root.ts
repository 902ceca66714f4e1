import { $, Brel, definePage, Vek, VekApiUI, type AppConfig } from 'core';
import { createCopy } from './_copy';

const startFrame = 'start_popover';
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** A patch becomes part of the app, so it has to come from a server that proves who it is, or from this machine. */
function isProven(server: string): boolean {
  const { protocol, hostname } = new URL(server);
  return protocol === 'https:' || /^(localhost|127(\.\d+){3}|\[::1\])$/.test(hostname);
}

const readConfig = (): AppConfig => JSON.parse(device.files.readNow('widget://res/config.json') ?? '');
let config: AppConfig;
let copy: ReturnType<typeof createCopy>;
/** While a patch is looked for, loaded or laid over the copy. */
let isBusy = false;
let isAsking = false;

/** The first page. It stays below all others as long as the app runs, and keeps the app up to date. */
export const page = definePage({
  async ready() {
    window.addEventListener('error', ({ lineno, message }) => page.toast(`${lineno}: ${message}`));
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    try {
      config = readConfig();
    } catch (error) {
      page.toast(`${(error as Error).name}  ${(error as Error).message}`);
      return;
    }
    $('#name').text(config.appname ?? '');
    copy = createCopy(config);
    device.events.on('resume', () => void page.checkPatchUpdate());
    page.askPermissions();
    await copy.forgetOthers();
    await page.start();
  },

  askPermissions() {
    const missing = Brel.hasPermission(['camera', 'location', 'storage', 'phone']).filter(({ granted }) => !granted);
    if (missing.length) void Brel.requestPermission(missing.map(({ name }) => name));
  },

  /** Opens the start page from where the app is whole, after a patch that waits has become part of it. */
  async start() {
    const startPage = /^widget:\/\/(\w+\.html)$/.exec(config.root ?? '')?.[1];
    if (!startPage) {
      await device.dialogs.alert({ text: `路径${config.root}无效！` });
      return;
    }
    if (!config.packageid || copy.isPatchWaiting()) await page.makeCopy();
    // Until it has something to show, this page is seen through it.
    device.windows.openFrame({
      name: startFrame,
      url: copy.root(startPage) + startPage,
      background: 'transparent',
      bounces: false,
      zoom: false,
      keyboard: 'pan',
      reload: true,
    });
    void page.checkPatchUpdate();
  },

  async makeCopy() {
    isBusy = true;
    page.showProgress('应用初始化', 0);
    const error = await copy.make(page.showProgress);
    page.showProgress();
    isBusy = false;
    // The app starts all the same, as it was packaged, and the next start tries again.
    if (error) page.toast(`更新失败：${error}`);
  },

  async checkPatchUpdate() {
    const { update_url: server, packageid } = config;
    if (isBusy || !server || !packageid || !isProven(server)) return;
    isBusy = true;
    page.log('check update..');
    const answer = await device.http.request({ url: `${server}/ajax.php?act=getpatch&id=${encodeURIComponent(packageid)}` });
    const { status, data } = answer.ok ? Vek.getJson(answer.body) : {};
    const md5 = String(data?.md5).toLowerCase();
    const isOffered = String(status) === '1' && /^[0-9a-f]{32}$/.test(md5) && !copy.knows(md5);
    const isReady = isOffered && (await page.fetchPatch({ ...data, md5 }));
    isBusy = false;
    if (isReady) await page.offerPatch();
  },

  async fetchPatch({ id, md5, patch }: { id: string; md5: string; patch: string }): Promise<boolean> {
    const server = config.update_url;
    page.log(`download: ${patch}`);
    const fault = await copy.fetch(`${server}/${patch}`, md5);
    if (fault === 'download') page.toast('下载增量更新包失败');
    if (fault) return false;
    page.log(`unarchive: ${patch}`);
    void device.http.request({ url: `${server}/ajax.php?act=update_event`, method: 'post', values: { id, md5 } });
    return true;
  },

  /** Asks until the person agrees; whoever never does gets the patch with the next start. */
  async offerPatch() {
    if (isAsking) return;
    isAsking = true;
    const question = { title: '应用更新', text: '更新已准备完毕，是否更新？', buttons: ['马上更新', '10s后再提醒'] };
    while ((await device.dialogs.confirm(question)) !== 1) await wait(10_000);
    isAsking = false;
    device.windows.closeFrame(startFrame);
    device.windows.closeAbove(device.page.window);
    await page.start();
  },

  /** Without a percentage the bar only tells that the app is at work. */
  showProgress(text = '', percent?: number) {
    const width = percent === undefined ? '' : `${percent}%`;
    $('#bar').css('width', width).parent().toggleClass('loading', !width);
    $('#state').text(text + width);
  },

  toast: (text: string) => void VekApiUI.showToast(text, null, 6000, 'bottom', true),

  /** In test packages, the steps of an update are shown. */
  log(text: string) {
    if (String(config.debug) === '2') page.toast(text);
  },
});
