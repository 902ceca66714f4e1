import { $, doPhotoBrowser, html, htmlDecode, type Markup, VekApiUI } from 'core';
import { posterOf } from '../media/poster';
import { cleanMarkup } from './clean';

/** A stray "%" must not cost the whole text. */
const percentDecoded = (text: string) =>
  text.replace(/(%[\da-f]{2})+/gi, (run) => {
    try {
      return decodeURIComponent(run);
    } catch {
      return run;
    }
  });

const decoders = { uri: percentDecoded, entities: htmlDecode };

function adjust(element: HTMLElement): void {
  if (element.nodeName === 'IMG') element.setAttribute('loading', 'lazy');
  if (element.nodeName !== 'VIDEO') return;
  const source = element.getAttribute('src') ?? element.querySelector('source')?.getAttribute('src') ?? '';
  const path = element.getAttribute('video-url') || source.split('UploadFiles/Attachment/')[1];
  if (path) element.setAttribute('poster', posterOf(path));
  element.setAttribute('controls', '');
  element.setAttribute('preload', 'none');
}

function enlarge(picture: HTMLImageElement): void {
  const pictures = [...picture.closest('.rich')!.querySelectorAll('img')];
  const images = pictures.map(({ src }) => src.replace(/48x60|120x160|450x600/, 'Original'));
  doPhotoBrowser({ images, activeIndex: pictures.indexOf(picture), showList: false });
}

/** No link takes the page itself elsewhere: the web opens in a window of its own. */
function follow(event: JQuery.ClickEvent): void {
  const address = event.currentTarget.getAttribute('href');
  if (/^(tel|mailto):/i.test(address)) return;
  event.preventDefault();
  if (/^https?:\/\//i.test(address))
    VekApiUI.openWindow('base', `${device.page.window}_${Date.now()}`, { title: '返回', content: address });
}

/**
 * The server's HTML, as an article's body, fit to be shown: in a template's field or by `.html(…)`. Pictures open the
 * viewer, links a window, and videos have posters. `encoding` says how the server has wrapped it.
 */
export function richText(source: unknown, encoding?: keyof typeof decoders): Markup {
  const text = typeof source === 'string' ? source : '';
  $(document)
    .off('.rich')
    .on('click.rich', '.rich a[href]', follow)
    .on('click.rich', '.rich img:not(a[href] img)', ({ currentTarget }) => enlarge(currentTarget));
  return html`<div class="rich">${cleanMarkup(encoding ? decoders[encoding](text) : text, adjust)}</div>`;
}
