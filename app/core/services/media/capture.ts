import type { MediaItem } from '../../../../device/contract';
import { answer } from '../../runtime/callbacks';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

interface CaptureOptions {
  title?: string;
  cancelTitle?: string;
  /**
   * The text of a further choice, as to remove the present picture. If the user takes it, the callback is called
   * without a picture.
   */
  destructiveTitle?: string;
  /** Opens the camera or the album at once, without asking which. */
  sourceType?: 'camera' | 'album';
  /** "all": the album also offers videos, if the caller accepts both kinds. */
  flag?: string;
  /** The largest width and height of a picture; larger ones are scaled down. */
  width?: number;
  height?: number;
  quality?: number;
  videoQuality?: 'low' | 'medium' | 'high';
}

/** A picture or video that was taken or chosen. `device.files.address` turns its path into an address that can be shown. */
export interface Captured extends MediaItem {
  mediaType: 'pic' | 'video';
}

/** What can be captured. "0" and "1" are the upload modes of display tasks: with and without the album. */
type CaptureKind = 'pic' | 'video' | 'all' | '0' | '1';
type OnCaptured = (path?: string, item?: Captured) => unknown;
type Source = { text: string; from: 'camera' | 'album'; type: 'picture' | 'video' | 'all' };

const film: Source = { text: '录视频', from: 'camera', type: 'video' };
const photo: Source = { text: '拍 照', from: 'camera', type: 'picture' };
const album = (type: Source['type']): Source => ({ text: '相 册', from: 'album', type });

function sourcesFor(kind: string, flag?: string): Source[] {
  if (kind === 'video') return [film, album('video')];
  if (kind === '1') return [film, photo];
  if (kind === 'all' || kind === '0') return [film, photo, album(flag === 'all' ? 'all' : 'picture')];
  return [photo, album('picture')];
}

const videoEnding = /\.(mp4|rmvb|flv|mpeg|avi|3gp|mov|asf|mkv|wmv|swf)$/i;

const typeOf = (kind?: CaptureKind) => (kind === 'video' || kind === 'all' ? kind : 'picture');

/** Lets the user take a picture or video, or choose one from the album. If the user cancels, the callback isn't called. */
export async function getPhotoOrVideo(
  op?: CaptureOptions | OnCaptured | null,
  call?: OnCaptured | null,
  mediaType?: CaptureKind,
): Promise<Captured | undefined> {
  if (typeof op === 'function') return getPhotoOrVideo({}, op, mediaType);
  const { title = '', cancelTitle = '取消', destructiveTitle, sourceType, flag, width = 1080, height = 1920, quality } = op ?? {};
  let source: Omit<Source, 'text'> | undefined = sourceType && { from: sourceType, type: typeOf(mediaType) };
  if (!source) {
    const sources = sourcesFor(String(mediaType), flag);
    const buttons = sources.map(({ text }) => text);
    const tapped = await device.dialogs.actionSheet({ title, buttons, destructive: destructiveTitle, cancel: cancelTitle });
    if (destructiveTitle && tapped === buttons.length + 1) answer(call);
    source = sources[tapped - 1];
  }
  if (!source) return undefined;
  const picked = await device.media.pick({
    from: source.from,
    type: source.type,
    size: Math.max(width, height),
    quality,
    videoQuality: op?.videoQuality,
  });
  if (!picked.ok) {
    if (!picked.cancelled) void VekApiUI.showToast(picked.error);
    return undefined;
  }
  const [item] = picked.items;
  const captured: Captured = { ...item, mediaType: item.type === 'video' || videoEnding.test(item.path) ? 'video' : 'pic' };
  answer(call, captured.path, captured);
  return captured;
}

const capture = (kind: 'pic' | 'video') => (op?: CaptureOptions | OnCaptured | null, call?: OnCaptured | null) =>
  VekApi.isFunction(op) ? getPhotoOrVideo({}, op, kind) : getPhotoOrVideo(op, call, kind);

export const getPhoto = capture('pic');
export const getVideo = capture('video');
