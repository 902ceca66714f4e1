import { definePage, html, type Markup } from 'core';
import { type Media, openMedia, tile } from './tiles';

/**
 * Photos and videos to look at, three in a row, for a field of a template:
 * `{ media: mediaGrid(mediaOf(imgs, videos)) }`. Files beyond `limit` show only as a number, and can be seen in the
 * viewer. `kind` is the `img_type` of the photos.
 */
export function mediaGrid(media: Media[], { limit = 9, kind = 'style' } = {}): Markup {
  if (!media.length) return html``;
  definePage({ openMedia });
  const more = media.length - limit;
  const tiles = media.map((one, at) => tile(one, kind, at < limit ? '' : 'dn'));
  return html`<div class="photoes col3">${tiles}${more > 0 && html`<div class="more-hint">+${more}</div>`}</div>`;
}
