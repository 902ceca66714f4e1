import { $, Brel, definePage, isIdle, Vek, VekApi, VekApiUI, type AppConfig } from 'core';
import { createCopy } from './_copy';
import { createPatches } from './_patches';

/** A patch, as the update server describes it. */
interface Patch {
  id: string;
  md5: string;
  /** The path of the patch's archive on that server. */
  patch: string;
}

const startFrame = 'start_popover';
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/**
 * Whether the update server can be trusted: its identity must be proven by HTTPS, or it must be this machine. A patch
 * becomes part of the app.
 */
const isProven = (server = '') => /^(https:\/\/|http:\/\/(localhost|127(\.\d+){3}|\[::1\])(:\d+)?(\/|$))/.test(server);

let config: AppConfig;
let copy: ReturnType<typeof createCopy>;
let patches: ReturnType<typeof createPatches>;
/** True from the request for a patch until the app runs with it. Meanwhile no other patch is requested. */
let patchUpdateStatus = true;

/** Whether this is a package for testing patches. It reports each step, and only shows the files of a patch. */
const isTrial = () => String(config.debug) === '2';

/** The first page of the app. It stays open below all others as long as the app runs, and keeps the app up to date. */
export const page = definePage({
  async ready() {
    window.addEventListener('error', ({ lineno, message }) => page.toast(`${lineno}:${message}`));
    VekApiUI.initLayout({ statusBarStyle: 'dark' });
    page.askPermissions();
    try {
      config = JSON.parse(device.files.readNow('widget://res/config.json') ?? '');
      $('#name').text(config.appname ?? '');
      copy = createCopy(config);
      patches = createPatches(copy.patches);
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

  /** Applies a waiting patch, and then opens the start page from the copy or the package. */
  async readyDone() {
    if (!copy.startPage) return device.dialogs.alert({ text: `路径${config.root}无效！` });
    if (!config.packageid || (await copy.isBehind())) await page.doFixUpdate();
    page.gotoPopover(copy.chooseRoot() + copy.startPage, startFrame);
    patchUpdateStatus = false;
    void page.checkPatchUpdate();
  },

  /** The frame is transparent, so that this page shows until the frame has loaded. */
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
    // The app still starts, in its former state, and a later start tries the update again.
    if (error) page.toast(`更新失败：${error}`);
  },

  async checkPatchUpdate() {
    if (patchUpdateStatus || !config.packageid || !isProven(config.update_url)) return;
    patchUpdateStatus = true;
    const patch = await page.askForPatch();
    // This may copy every file of the app, while the user goes on working.
    const isReady = patch && (await page.download(patch)) && (await page.unzip(patch)) && !(await copy.prepare());
    if (isReady) await page.offerPatch();
    else patchUpdateStatus = false;
  },

  /** Asks the server for a patch; undefined if there is none or this phone has it already. */
  async askForPatch(): Promise<Patch | undefined> {
    page.log('check update..');
    const url = `${config.update_url}/ajax.php?act=getpatch&id=${encodeURIComponent(config.packageid!)}`;
    const answer = await device.http.request({ url, timeout: 30_000 });
    const { status, data } = answer.ok ? Vek.getJson(answer.body) : {};
    // The digest is used as a file name, so its form must be checked.
    const md5 = String(data?.md5).toLowerCase();
    return String(status) === '1' && /^[0-9a-f]{32}$/.test(md5) && !patches.knows(md5) ? { ...data, md5 } : undefined;
  },

  async download({ patch, md5 }: Patch): Promise<boolean> {
    page.log(`download:${patch}`);
    const isLoaded = await patches.load(`${config.update_url}/${patch}`, md5);
    if (!isLoaded) page.toast('下载增量更新包失败');
    return isLoaded;
  },

  /** Unpacks a patch. True if the patch can now be applied. */
  async unzip(patch: Patch): Promise<boolean> {
    page.log(`unarchive:${JSON.stringify(patch)}`);
    const folder = await patches.unzip();
    if (!folder) return false;
    if (isTrial()) device.documents.browseFiles(folder);
    else if (await copy.takePatch(folder)) page.update_success(patch);
    else {
      await patches.drop();
      return false;
    }
    await patches.keep(patch.md5);
    return !isTrial();
  },

  update_success({ id, md5 }: Patch) {
    void device.http.request({ url: `${config.update_url}/ajax.php?act=update_event`, method: 'post', values: { id, md5 } });
  },

  /**
   * Asks the user again and again until she agrees; if she never does, the next start applies the patch. An update
   * closes all windows, so the question waits while a payment or a form is open.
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

  /** Makes the bar show only that the app is at work. The text below is left to the start page. */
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
