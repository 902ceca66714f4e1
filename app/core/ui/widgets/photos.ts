import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { html, type Markup } from '../html';

/** The path of a photo, or a record that has the path in its field `IMG`. */
type Photo = string | Record<string, any>;

interface PhotoOptions {
  photoes?: Photo[];
  getPhotoes?: () => Photo[];
  /** The number of visible photos, 9 by default and at least 3. The others show only as a number, as "+3". */
  limit?: number | string;
  /** 4 for rows of four photos. */
  col?: number | string;
  /** False shows all photos. */
  hidelimit?: boolean;
  /** Makes the markup of the photos in place of the usual one. */
  getPhotoHtml?: (photoes: any[]) => Markup;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Shows the photos of one record in elements of the class `photoes`. Call `loadImageUrl` afterwards to load the pictures. */
    photoBrowser(options: PhotoOptions): this;
  }
}

const photo = (one: Photo) => {
  const path = typeof one === 'string' ? one : Vek.getVal(one, 'IMG', '1');
  return html`<div class="photo"><img img_type="style" type="1" isload="0" loadsrc="${path}" alt=""></div>`;
};

function columns(count: number, wide: boolean): number {
  if (count === 1 || count === 2) return count;
  if (count === 4) return wide ? 4 : 2;
  return wide && ![0, 3, 6, 9].includes(count) ? 4 : 3;
}

$.fn.photoBrowser = function (this: JQuery, options: PhotoOptions) {
  const { limit, col, hidelimit, getPhotoHtml } = options;
  const photoes = Array.isArray(options.photoes) ? options.photoes : options.getPhotoes?.();
  if (!Array.isArray(photoes)) return this;
  const count = Vek.getFloatValue(limit) >= 3 ? Math.trunc(Vek.getFloatValue(limit)) : 9;
  const draw = (some: Photo[]) =>
    $('<div>')
      .html(String(html`${getPhotoHtml?.(some)}`) || some.map(photo).join(''))
      .children();

  this.filter('.photoes').each((_, grid) => {
    const rest = draw(photoes.slice(count));
    $(grid)
      .empty()
      .append(draw(photoes.slice(0, count)), rest);
    if (hidelimit !== false) {
      rest.addClass('dn');
      if (photoes.length > count)
        $('<div class="more-hint">')
          .text(`+${photoes.length - count}`)
          .appendTo(grid);
    }
    $(grid)
      .addClass(`col${columns(photoes.length, Vek.getFloatValue(col, 0) === 4)}`)
      .removeClass('dn')
      .show();
  });
  return this;
};
