import { $, doPhotoBrowser, html, htmlDecode, type Markup, VekApi, VekApiUI } from 'core';
import { posterOf } from '../media/poster';
import { cleanMarkup } from './clean';

/** Decodes only valid sequences, so that a stray "%" doesn't make the whole text fail. */
const percentDecoded = (text: string) =>
  text.replace(/(%[\da-f]{2})+/gi, (run) => {
    try {
      return decodeURIComponent(run);
    } catch {
      return run;
    }
  });

const decoders = { uri: percentDecoded, entities: htmlDecode };

/**
 * The server's editor writes the paths of uploaded files without the server's address. In the app such a path would
 * lead into the app's package.
 */
function onFileServer(path: string): string {
  if (/^[a-z][\w+.-]*:/i.test(path)) return path;
  const root = `${VekApi.storage('FileServerURL') ?? ''}/`.replace(/\/+$/, '/');
  try {
    return new URL(path, root).href;
  } catch {
    return path;
  }
}

function adjust(element: HTMLElement): void {
  const path = element.getAttribute('src');
  if (path) element.setAttribute('src', onFileServer(path));
  if (element.nodeName === 'AUDIO') element.setAttribute('controls', '');
  if (element.nodeName === 'IMG') element.setAttribute('loading', 'lazy');
  if (element.nodeName !== 'VIDEO') return;
  const source = path ?? element.querySelector('source')?.getAttribute('src') ?? '';
  // The server finds its own videos by their path below the attachments, and videos of others by their address.
  const own = element.getAttribute('video-url') || source.split('UploadFiles/Attachment/')[1];
  const key = own || (source && onFileServer(source));
  if (key) element.setAttribute('poster', posterOf(key));
  element.setAttribute('controls', '');
  element.setAttribute('preload', 'none');
}

function hideBroken({ target }: Event): void {
  if (target instanceof HTMLImageElement && target.closest('.rich')) target.remove();
}

function enlarge(picture: HTMLImageElement): void {
  const pictures = [...picture.closest('.rich')!.querySelectorAll('img')];
  const images = pictures.map(({ src }) => src.replace(/48x60|120x160|450x600/, 'Original'));
  doPhotoBrowser({ images, activeIndex: pictures.indexOf(picture), showList: false });
}

/** A link must not replace the page itself, so web pages open in a window of their own. */
function follow(event: JQuery.ClickEvent): void {
  const address = event.currentTarget.getAttribute('href');
  if (/^(tel|mailto):/i.test(address)) return;
  event.preventDefault();
  if (/^https?:\/\//i.test(address))
    VekApiUI.openWindow('base', `${device.page.window}_${Date.now()}`, { title: '返回', content: address });
}

/**
 * Makes the server's HTML, as an article's text, safe and ready to show, in a template's field or by `.html(…)`. A tap
 * on a picture opens the viewer, a tap on a link a window, and videos have preview pictures. `encoding` names the way
 * in which the server has encoded the text.
 */
export function richText(source: unknown, encoding?: keyof typeof decoders): Markup {
  const text = typeof source === 'string' ? source : '';
  // The error event of a picture doesn't bubble, so the listener needs the capture phase.
  document.addEventListener('error', hideBroken, true);
  $(document)
    .off('.rich')
    .on('click.rich', '.rich a[href]', follow)
    .on('click.rich', '.rich img:not(a[href] img)', ({ currentTarget }) => enlarge(currentTarget));
  return html`<div class="rich">${cleanMarkup(encoding ? decoders[encoding](text) : text, adjust)}</div>`;
}
