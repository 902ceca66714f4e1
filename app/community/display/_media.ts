// Photos and videos of stores and reviewers. Pages import `_media.css`.
import { $, html, type ServerRecord } from 'core';
import { mediaGrid, text } from 'kit';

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
