import $ from 'jquery';
import { format } from '../../runtime/dates';
import { VekApi } from '../../runtime/VekApi';

const layerLook = { position: 'fixed', inset: 0, overflow: 'hidden', pointerEvents: 'none', zIndex: 9999 };
const tileLook = {
  float: 'left',
  color: '#000',
  opacity: 0.08,
  whiteSpace: 'pre',
  textAlign: 'center',
  transform: 'rotate(-45deg)',
};

/** The user and the date, so that a photo of the page shows who took it. */
function label(): string {
  const { USERNAME, USERCODE } = VekApi.getLoginUser();
  return `${USERNAME}[${USERCODE}]\n${format(new Date(), 'yyyyMMdd')}`;
}

/** Covers the page with the user's name, or with another text. `element` is the element that gets the marks. */
export function getWaterMark(element?: string | Element | JQuery | null, waterMask?: string): void {
  const found = $((element ?? []) as string);
  const box = found.length ? found.first() : $(document.body);
  box.children('.water-masks').remove();
  const layer = $('<div class="water-masks" aria-hidden="true">').css(layerLook).appendTo(box);
  const tile = $('<div class="water-mask">')
    .css(tileLook)
    .text(waterMask || label())
    .appendTo(layer);

  const width = Math.ceil(tile[0].offsetWidth) + 1;
  const height = width * Math.SQRT1_2;
  const columns = Math.min(3, Math.ceil(innerWidth / width));
  const rows = Math.ceil(innerHeight / height);
  tile.css({ marginLeft: (innerWidth - width * columns) / columns, marginTop: height / 2 });
  layer.empty().append(Array.from({ length: columns * rows }, () => tile.clone()));
}
