// Photos and videos of stores and reviewers. Pages import `_media.css`.
import { $, html, type ServerRecord, VekApiUI, VekUploader } from 'core';
import { keepOpen, mediaGrid, text } from 'kit';

/** One of a store, a sample or a reviewer: `type` "0" or nothing is a photo. */
export type DisplayMedia = ServerRecord;

export const isPhoto = (medium: DisplayMedia): boolean => ['', '0'].includes(text(medium, 'type'));
export const isVideo = (medium: DisplayMedia): boolean => text(medium, 'type') === '1';

/** A tile that opens on a tap. Its picture waits for `loadImageUrl`. A function that stands in it gets the record. */
export function mediaTile(medium: DisplayMedia, label = ''): JQuery {
  const media = [{ path: text(medium, 'url', 'imgUrl'), isVideo: !isPhoto(medium) }];
  const tile = $('<div>')
    .html(mediaGrid(media, { kind: 'attachment' }))
    .find('.photo')
    .data('record', medium);
  return label ? tile.append(html`<i class="photo-label">${label}</i>`) : tile;
}

/** The same with a cross that runs the page's `onDel`. */
export const removableTile = (medium: DisplayMedia, label?: string): JQuery =>
  mediaTile(medium, label).append(html`<i class="photo-del" tap="onDel" role="button" aria-label="删除"></i>`);

/** Puts a tile before the one for adding, which goes away when the place is full. */
export function addTile(place: JQuery, tile: JQuery, limit: number): void {
  tile.insertBefore(place.children('.photo-add'));
  recount(place, limit);
}

export const recount = (place: JQuery, limit: number): void =>
  void place.children('.photo-add').toggleClass('dn', place.children('.photo').length >= limit);

let uploads = 0;
/** The answer to the back key: a video may take longer than the window waits for it. */
export const mayLeaveUploads = async (): Promise<boolean> =>
  !uploads || Boolean(await VekApiUI.confirmPop('图片或视频还没有上传完，确定要返回吗？'));

/** Answers where the server keeps the file, if it has got it. */
async function uploadFile(path: string): Promise<string | undefined> {
  uploads++;
  const tell = (isStored: boolean, reason: string) => void (isStored || VekApiUI.showToast(reason));
  // Who left now would leave a file behind that belongs to nothing.
  const [sent] = await keepOpen(() => VekUploader.upload(path, '14', tell)).finally(() => uploads--);
  return sent?.fileUrl;
}

/** Asked when something got lost. */
export const goesOn = async (): Promise<boolean> =>
  (await VekApiUI.confirmPop({ msg: '有图片或视频上传失败，是否继续保存？', showHead: true, sureText: '继续保存' })) === true;

/** Uploads what was taken, and again until the server has it or the person gives it up: the phone may not have kept the file. */
export async function uploadMedium(path: string): Promise<string | undefined> {
  let url = await uploadFile(path);
  while (!url && (await goesOn())) url = await uploadFile(path);
  return url;
}
