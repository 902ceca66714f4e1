import { $, doPhotoBrowser, doPlayVideo, html, type Markup, VekApi } from 'core';
import { posterOf } from './poster';

/** A photo or a video, by its path on the file server. */
export interface Media {
  path: string;
  isVideo?: boolean;
  /** The path on the server, empty while the server doesn't have the file; the same as `path` if left out. */
  stored?: string;
}

/** A list of photos, then videos, from the two texts in which many records keep their paths, joined by ",". */
export const mediaOf = (photos: string, videos = ''): Media[] =>
  [photos, videos].flatMap((list, isVideo) =>
    list.split(',').flatMap((path) => (path ? { path, isVideo: Boolean(isVideo) } : [])),
  );

const isLocal = (path: string) => /^(file|fs|cache|widget):/.test(path);

/** `kind` is the `img_type` of the photos. A video that is still on the phone has no preview picture yet. */
export function tile({ path, isVideo }: Media, kind: string, state = ''): Markup {
  const poster = isLocal(path) ? '' : html`<img src="${posterOf(path)}" loading="lazy" alt="">`;
  return isVideo
    ? html`<div class="photo video ${state}" tap="openMedia" path="${path}" aria-label="视频">${poster}</div>`
    : html`<div class="photo ${state}" tap="openMedia" path="${path}" aria-label="图片"><img isload="0" loadsrc="${path}" img_type="${kind}" type="1" alt=""></div>`;
}

function fullSize(photo: HTMLElement): string {
  const path = photo.getAttribute('path')!;
  if (isLocal(path)) return device.files.address(path);
  return /^https?:/.test(path) ? path : VekApi.getImage(path, $(photo).find('img').attr('img_type'));
}

/** Plays a video, or enlarges a photo in a viewer with the other photos of its grid. */
export function openMedia(_record: unknown, tapped: HTMLElement): void {
  if (tapped.matches('.video')) return void doPlayVideo(tapped.getAttribute('path')!);
  const photos = $(tapped).parent().children('.photo:not(.video)').toArray();
  doPhotoBrowser({ images: photos.map(fullSize), activeIndex: photos.indexOf(tapped), showList: false });
}
