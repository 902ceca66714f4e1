import { $, Brel, definePage, Vek, VekApi, VekApiUI, type AppConfig } from 'core';
import { createCopy } from './_copy';

/** As the update server offers it. */
interface Patch {
  id: string;
  md5: string;
  /** The archive's path on that server. */
  patch: string;
}

const startFrame = 'start_popover';
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** A patch becomes part of the app, so it has to come from a server that proves who it is, or from this machine. */
const isProven = (server = '') => /^(https:\/\/|http:\/\/(localhost|127(\.\d+){3}|\[::1\])(:\d+)?(\/|$))/.test(server);

let config: AppConfig;
let copy: ReturnType<typeof createCopy>;
/** From the question for a patch until the app runs with it. Nobody asks for another meanwhile. */
let patchUpdateStatus = true;

/** Nothing is open above the main window. */
const isIdle = () => ['index', device.page.window].includes(device.windows.names().at(-1)!);

/** Packages of this kind are for whoever tries a patch out: they tell each step, and only show its files. */
const isTrial = () => String(config.debug) === '2';

/** The first page. It stays below all others as long as the app runs, and keeps the app up to date. */
export const page = definePage({
  async ready() {
    window.addEventListener('error', ({ lineno, message }) => page.toast(`${lineno}:${message}`));
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    page.askPermissions();
    try {
      config = JSON.parse(device.files.readNow('widget://res/config.json') ?? '');
      $('#name').text(config.appname ?? '');
      copy = createCopy(config);
      await copy.forgetOthers();
      device.events.on('resume', () => void page.checkPatchUpdate());
      await page.readyDone();
    } catch (error) {
      page.toast(`${(error as Error).name}  ${(error as Error).message}`);
    }
  },

  askPermissions() {
    const missing = Brel.hasPermission(['camera', 'location', 'storage', 'phone']).filter(({ granted }) => !granted);
    if (missing.length) void Brel.requestPermission(missing.map(({ name }) => name));
  },

  /** Opens the start page from where the app is whole, after a patch that waits has become part of it. */
  async readyDone() {
    if (!copy.startPage) return device.dialogs.alert({ text: `路径${config.root}无效！` });
    if (!config.packageid || (await copy.isBehind())) await page.doFixUpdate();
    page.gotoPopover(copy.chooseRoot() + copy.startPage, startFrame);
    patchUpdateStatus = false;
    void page.checkPatchUpdate();
  },

  /** Until the frame has something to show, this page is seen through it. */
  gotoPopover(url: string, name: string) {
    device.windows.openFrame({
      name,
      url,
      background: 'transparent',
      bounces: false,
      zoom: false,
      keyboard: 'pan',
      reload: true,
    });
  },

  async doFixUpdate() {
    page.initState(0);
    page.stateText('正在检查应用文件，可能耗时会比较长，请耐心等候......');
    const error = await copy.update(page.pecerntText);
    page.showWaiting();
    // The app starts all the same, as it was before, and a later start tries again.
    if (error) page.toast(`更新失败：${error}`);
  },

  async checkPatchUpdate() {
    if (patchUpdateStatus || !config.packageid || !isProven(config.update_url)) return;
    patchUpdateStatus = true;
    const patch = await page.askForPatch();
    // Every file of the app may have to be copied. The person goes on with her work meanwhile.
    const isReady = patch && (await page.download(patch)) && (await page.unzip(patch)) && !(await copy.prepare());
    if (isReady) await page.offerPatch();
    else patchUpdateStatus = false;
  },

  /** The patch on offer, unless this phone has it already. */
  async askForPatch(): Promise<Patch | undefined> {
    page.log('check update..');
    const url = `${config.update_url}/ajax.php?act=getpatch&id=${encodeURIComponent(config.packageid!)}`;
    const answer = await device.http.request({ url, timeout: 30_000 });
    const { status, data } = answer.ok ? Vek.getJson(answer.body) : {};
    // The digest becomes the name of a file.
    const md5 = String(data?.md5).toLowerCase();
    return String(status) === '1' && /^[0-9a-f]{32}$/.test(md5) && !copy.knows(md5) ? { ...data, md5 } : undefined;
  },

  async download({ patch, md5 }: Patch): Promise<boolean> {
    page.log(`download:${patch}`);
    const isLoaded = await copy.download(`${config.update_url}/${patch}`, md5);
    if (!isLoaded) page.toast('下载增量更新包失败');
    return isLoaded;
  },

  /** True when the patch waits to become part of the app. */
  async unzip(patch: Patch): Promise<boolean> {
    page.log(`unarchive:${JSON.stringify(patch)}`);
    const folder = await copy.unzip();
    if (!folder) return false;
    if (isTrial()) device.documents.browseFiles(folder);
    else if (await copy.takePatch()) page.update_success(patch);
    else return false;
    await copy.keepArchive(patch.md5);
    return !isTrial();
  },

  update_success({ id, md5 }: Patch) {
    void device.http.request({ url: `${config.update_url}/ajax.php?act=update_event`, method: 'post', values: { id, md5 } });
  },

  /**
   * Asks until the person agrees; whoever never does gets the patch with the next start. An update closes all windows, so
   * nobody is asked over a payment or a form.
   */
  async offerPatch() {
    const question = { title: '应用更新', text: '更新已准备完毕，是否更新？', buttons: ['马上更新', '10s后再提醒'] };
    while (!isIdle() || (await device.dialogs.confirm(question)) !== 1) await wait(10_000);
    page.stateText('更新已准备完毕');
    device.windows.closeFrame(startFrame);
    device.windows.closeAbove(device.page.window);
    await page.readyDone();
  },

  initState: (percent: number) => page.pecerntText(percent, '应用初始化'),

  pecerntText(percent: number, text: string) {
    $('#bar').css('width', `${percent}%`).parent().removeClass('loading');
    page.stateText(`${text}${percent}%`);
  },

  stateText: (text: string) => void $('#state').text(text),

  /** The bar only tells that the app is at work; the line below it is left to the start page. */
  showWaiting() {
    $('#bar').css('width', '').parent().addClass('loading');
    page.stateText('');
  },

  toast: (text: string) => void VekApiUI.showToast(text, null, 6000, 'bottom', true),

  log(text: string) {
    if (isTrial()) page.toast(text);
  },
});
VekApi.on('log', page.log);
