import $ from 'jquery';
import { nodepoticon, nopicture, nostyleimg, nouserpic, startSteps } from '../../runtime/start';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { getFileServerURL } from '../settings/parameters';

type Resolve = (path: string, kind?: string) => string;

/**
 * The function that finds the address for a size: "0" small, "1" for lists, "2" large. Any other value means the file
 * as it was uploaded.
 */
const sizes: Record<string, Resolve> = { 0: VekApi.getSmallImageUrl, 1: VekApi.getImageUrl, 2: VekApi.getBiggerImageUrl };

const kindOf = (element: Element) => element.getAttribute('img_type') ?? element.getAttribute('data-img_type') ?? '';
/** Whether a path can be used as it is. This includes files on this phone, as a picture that was taken a moment ago. */
const isFull = (path: string) => /^(https?|blob|data|file|fs|cache|widget):|^\./.test(path);

function fill(element: HTMLElement, path: string): void {
  const address = globalThis.device?.files.address(path) ?? path;
  element.setAttribute('isload', '1');
  element.setAttribute('val', address);
  element.removeAttribute('err_src');
  element.classList.remove('loaderr');
  if (!(element instanceof HTMLImageElement)) {
    element.style.backgroundImage = address && `url(${JSON.stringify(address)})`;
    return;
  }
  element.loading = 'lazy';
  element.style.display = '';
  element.src = address;
}

/**
 * Shows the pictures that have no address yet, within an element or in the whole page:
 *
 *     <img isload="0" loadsrc="${vip_photo}" img_type="vip" type="0" sex="${vip_sex}">
 *
 * `img_type` is the kind: style, user, clerk, vip, depot, brand, attachment or depotdisplay.
 */
export function loadImageUrl(
  el?: string | Element | Element[] | JQuery | ((picture: HTMLElement) => void) | null,
  imgcall?: (picture: HTMLElement) => void,
): void {
  if (typeof el === 'function') return loadImageUrl(null, el);
  const given = $((el ?? []) as Element[]);
  const place = given.length ? given : $(document.documentElement);
  const waiting = place.find('[isload="0"]').addBack('[isload="0"]');
  const elsewhere = new Map<HTMLElement, () => void>();
  for (const element of (waiting.length ? waiting : place.find('[loadsrc]')).toArray()) {
    imgcall?.(element);
    if ((element.getAttribute('isload') ?? '0') !== '0') continue;
    const path = element.getAttribute('loadsrc') ?? '';
    const kind = kindOf(element);
    const size = element.getAttribute('type') ?? (kind === 'style' ? '1' : '');
    if (!path || isFull(path)) fill(element, path);
    else elsewhere.set(element, () => fill(element, (sizes[size] ?? VekApi.getImage)(path, kind)));
  }
  if (!elsewhere.size) return;
  void getFileServerURL(false, [...elsewhere.values()], true).then((server) => {
    // The pictures show their placeholders, and can be loaded by a later call.
    if (!server)
      for (const element of elsewhere.keys()) if (element instanceof HTMLImageElement && !element.src) onImgError(element);
  });
}

let goodsPicture = '';

/** The picture for goods that have none. An edition may have its own. */
function noGoodsPicture(): string {
  const file = 'no_style3.png';
  goodsPicture ||= nostyleimg.replace(file, VekApiUI.getChannelFile(`widget://css/images/${file}`).split('/').pop()!);
  return goodsPicture;
}

const sexes: Record<string, string> = { 1: '1', 男: '1', 2: '2', 女: '2' };

function placeholder(element: Element): string {
  const person = () => nouserpic.replace(/\d(?=\.png)/, (digit) => sexes[element.getAttribute('sex') ?? ''] ?? digit);
  const pictures: Record<string, () => string> = {
    style: noGoodsPicture,
    user: person,
    clerk: person,
    vip: person,
    depot: () => nodepoticon,
    brand: () => nopicture,
    map: () => nopicture,
  };
  return pictures[kindOf(element)]?.() ?? '';
}

/**
 * Replaces a picture that can't be shown by the placeholder of its kind; if that fails too, the picture is hidden. A
 * page that sets the source of a picture anew must also set its `err_count` to 0.
 */
export function onImgError(el: HTMLImageElement): void {
  const source = el.getAttribute('src') ?? '';
  const isRepeated = source !== '' && source === el.getAttribute('err_src') && el.getAttribute('err_count') !== '0';
  const address = isRepeated ? '' : placeholder(el);
  el.setAttribute('err_src', source);
  el.setAttribute('err_count', isRepeated ? '2' : '1');
  el.classList.add('loaderr');
  el.style.display = address ? '' : 'none';
  if (address) el.src = address;
}

// The error event of a picture doesn't bubble, so the listener needs the capture phase.
document.addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLImageElement && kindOf(target)) onImgError(target);
  },
  true,
);

// A picture without any address sends no error event, so it gets its placeholder here.
startSteps.push(() => $<HTMLImageElement>('img[img_type]:not([src], [error="0"])').each((_, picture) => onImgError(picture)));
