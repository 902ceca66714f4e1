import type { ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

const pauseMilliseconds = 15_000;

/** Whether no window is open above the main window, or above the page that asks. */
export const isIdle = (): boolean => ['index', device.page.window].includes(device.windows.names().at(-1)!);

type Told = ((offered: ServerRecord, installed: string | undefined, isAnswered: boolean) => unknown) | null;

/**
 * Asks the update server for the app's version, and offers the download if it differs from the installed one and would
 * cover nobody's work. Otherwise the question is repeated every 15 seconds, unless `repeat` is false. The callback can
 * end all this by returning false.
 */
export async function checkUpdate(callback?: Told, repeat?: boolean): Promise<void> {
  const { channel, appid, type, version, debug, update_url: server } = VekApi.appConfig(null, false);
  if (!channel || !appid || !server) return;
  const fields = { channel, appid, type: type || globalThis.device?.facts.system };
  const { success, data, unanswered } = await VekApi.post(`${server}/ajax.php?act=version`, fields, null, null, null, 'json');
  const offered = success ? VekApi.getJson(data) : {};
  if (callback?.(offered, version, !unanswered) === false) return;
  const isNew = offered.version && offered.id && String(offered.version) !== String(version);
  if (!isNew || !isIdle()) {
    if (repeat !== false) setTimeout(checkUpdate, pauseMilliseconds);
    return;
  }
  const isTest = ['1', '3'].includes(String(debug));
  const question = { title: '更新提示', text: offered.describe || '有新版本下载', buttons: ['取消', '去下载'] };
  if (isTest && (await device.dialogs.confirm(question)) !== 2) return;
  VekApiUI.openWindow('base', 'appUpdate', {
    title: '下载新版本',
    fixedTitle: '下载新版本',
    content: `${server}/down.php?id=${encodeURIComponent(offered.id)}`,
    keyBack: false,
    keyBackCall: false,
  });
}
