// Photos and videos of stores and reviewers. Pages import `_media.css`.
import { $, html, type ServerRecord, VekApiUI, VekUploader } from 'core';
import { keepOpen, mediaGrid, text } from 'kit';

/** A photo or video of a store, a sample or a reviewer: `type` "0" or nothing is a photo. */
export type DisplayMedia = ServerRecord;

export const isPhoto = (medium: DisplayMedia): boolean => ['', '0'].includes(text(medium, 'type'));
export const isVideo = (medium: DisplayMedia): boolean => text(medium, 'type') === '1';

/**
 * A tile that opens its photo or video on a tap. Its picture loads with `loadImageUrl`. Functions of the tile's elements get
 * the record.
 */
export function mediaTile(medium: DisplayMedia, label = ''): JQuery {
  const media = [{ path: text(medium, 'url', 'imgUrl'), isVideo: !isPhoto(medium) }];
  const tile = $('<div>')
    .html(mediaGrid(media, { kind: 'attachment' }))
    .find('.photo')
    .data('record', medium);
  return label ? tile.append(html`<i class="photo-label">${label}</i>`) : tile;
}

/** The same tile with a cross that runs the page's `onDel`. */
export const removableTile = (medium: DisplayMedia, label?: string): JQuery =>
  mediaTile(medium, label).append(html`<i class="photo-del" tap="onDel" role="button" aria-label="删除"></i>`);

/** Puts a tile before the tile for adding, which is hidden when `limit` tiles are there. */
export function addTile(place: JQuery, tile: JQuery, limit: number): void {
  tile.insertBefore(place.children('.photo-add'));
  recount(place, limit);
}

export const recount = (place: JQuery, limit: number): void =>
  void place.children('.photo-add').toggleClass('dn', place.children('.photo').length >= limit);

let uploads = 0;
/**
 * Whether the window may close. While files are uploading the user is asked, for a video may take longer than the window
 * waits.
 */
export const mayLeaveUploads = async (): Promise<boolean> =>
  !uploads || Boolean(await VekApiUI.confirmPop('图片或视频还没有上传完，确定要返回吗？'));

/** Uploads a file, and answers its address on the server; undefined after a failure. */
async function uploadFile(path: string): Promise<string | undefined> {
  uploads++;
  const tell = (isStored: boolean, reason: string) => void (isStored || VekApiUI.showToast(reason));
  // If the user left during the upload, the file would stay on the server without belonging to anything.
  const [sent] = await keepOpen(() => VekUploader.upload(path, '14', tell)).finally(() => uploads--);
  return sent?.fileUrl;
}

/** Asks whether to go on although a photo or video could not be uploaded. */
export const goesOn = async (): Promise<boolean> =>
  (await VekApiUI.confirmPop({ msg: '有图片或视频上传失败，是否继续保存？', showHead: true, sureText: '继续保存' })) === true;

/** Uploads a file, again and again until the server has it or the user gives up: the phone may not keep the file for later. */
export async function uploadMedium(path: string): Promise<string | undefined> {
  let url = await uploadFile(path);
  while (!url && (await goesOn())) url = await uploadFile(path);
  return url;
}
