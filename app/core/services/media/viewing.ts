import { answer } from '../../runtime/callbacks';
import type { JsonRecord } from '../../../../device/contract';
import { registry } from '../../runtime/page';
import { nostyleimg } from '../../runtime/start';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { stopEvent } from '../page/values';
import { getFileServerURL } from '../settings/parameters';

interface Downloaded {
  savePath: string;
  /** The size in bytes. */
  fileSize: number;
}

type OnDownloaded = ((file: Downloaded | false, msg?: string) => unknown) | null;

/** Downloads a file. `onprogress` gets the percentage. An empty file counts as a failure. */
export async function doDownloadFile(
  url: string,
  savepath: string,
  call?: OnDownloaded,
  onprogress?: ((percent: number) => unknown) | null,
): Promise<Downloaded | false | undefined> {
  if (!url || !savepath) return undefined;
  const onProgress = (percent: number) => void (percent > 0 && answer(onprogress, VekApi.getFloatValue(percent)));
  const loaded = await device.http.download({ url, to: savepath, resume: true, onProgress });
  const size = loaded.ok ? await device.files.size(loaded.path) : loaded;
  if (loaded.ok && size.ok && size.bytes > 0) {
    const file = { savePath: loaded.path, fileSize: size.bytes };
    answer(call, file);
    return file;
  }
  answer(call, false, size.ok ? '' : size.error);
  return false;
}

const isLocal = (path: string) => /^((file|fs|cache|widget|album):\/)?\//.test(path);

/** The address of a video. `code` is an address, a path below the attachments, or the video's code. */
async function addressOf(code: string): Promise<string> {
  if (/^https?:\/\//.test(code)) return code;
  const root = ((await getFileServerURL()) ?? '').replace(/\/$/, '');
  return code.includes('/') ? VekApi.getImage(code, 'attachment') : `${root}/Download?type=14&code=${encodeURIComponent(code)}`;
}

/** The local file for a video. Every part of the code is escaped, so that the path can't leave the folder. */
const videoFile = (code: string) => {
  const parts = code.split('/').filter((part) => !['', '.', '..'].includes(part));
  return `fs://downloads/video/${parts.map(encodeURIComponent).join('/')}`;
};

/** Plays a local video, or downloads one from the server and plays it. */
export async function doPlayVideo(code: string, islocal?: boolean): Promise<void> {
  stopEvent(window.event);
  if (!code) return void VekApiUI.showToast('播放视频失败，找不到文件');
  if (islocal === true || isLocal(code)) return device.media.playVideo({ url: code });
  VekApiUI.loader.show('正在下载视频......');
  const onProgress = (percent: number) => VekApiUI.loader.show(`正在下载视频${percent}%`);
  let failure = '';
  const file = await doDownloadFile(await addressOf(code), videoFile(code), (_, msg = '') => (failure = msg), onProgress);
  VekApiUI.loader.hide(0);
  if (!file) return void VekApiUI.showToast(`下载视频失败:${failure}`);
  return device.media.playVideo({ url: file.savePath });
}

interface PhotoBrowserOptions extends JsonRecord {
  images?: string[];
  /** Another name for `images`. */
  imageUrls?: string[];
  /** The index of the picture that shows first. */
  activeIndex?: number;
  showShare?: boolean;
  showSave?: boolean;
}

/** Turns a relative address into a full one, because another page in another folder shows the pictures. */
const shownElsewhere = (address: string) =>
  !address || address.startsWith('../') ? new URL(address || nostyleimg, location.href).href : address;

/** Shows pictures on the whole screen. A page's own `getCustomPhotoBrowserSettings` takes precedence over the edition's. */
export function doPhotoBrowser(op: PhotoBrowserOptions): void {
  const { images, imageUrls, showShare, showSave, ...options } = op;
  const settings = { ...(registry.getCustomPhotoBrowserSettings ?? globalThis.getCustomPhotoBrowserSettings)?.() };
  VekApiUI.openWindow('html/UI/photo_browser', 'photo_browser', {
    ...VekApi.extend(settings, { showShare, showSave }),
    browser_op: {
      zoomEnabled: true,
      placeholderImg: '',
      bgColor: '#000',
      activeIndex: 0,
      mode: 2,
      showList: true,
      tapClose: false,
      ...options,
      images: (images ?? imageUrls ?? []).map(shownElsewhere),
    },
  });
}

/** Lets the user crop a picture. The answer is the path of the new picture. */
export async function doImageClip(url: string, callback?: ((path: string) => unknown) | null): Promise<string | undefined> {
  const isPicture = typeof url === 'string' && url !== '';
  const question = { url: 'html/UI/imageClip', name: 'imageClip', eventName: 'onSaveClipImage', params: { imgUrl: url } };
  const path = isPicture ? await ask<string>(question) : url;
  if (!isPicture || path !== undefined) answer(callback, path);
  return path;
}
