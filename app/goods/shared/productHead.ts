// The head of a page about one style colour. The page holds `<div class="card product-head"></div>`, and its style sheet
// imports `productHead.css`.
import {
  $,
  createRows,
  definePage,
  doPhotoBrowser,
  loadImageUrl,
  onSlideIcoClick,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, failureBlock, figure, latest, number, recordOf, request, rowsOf, startCarousel, text } from 'kit';
import { showDescription } from './description';
import markup from './productHead.html';

type Params = Record<string, unknown>;

interface ProductHeadOptions {
  /** Keys that the page sends beside `stycolver_id`. */
  query?: Params;
  /** `style_id` and `stylever_id` for the list of colours, if they differ from those of the record. */
  colorQuery?: Params;
  /** Shows the record's `FAB_DATA` below the colours. */
  hasDescription?: boolean;
  /** Called when the user has tapped a colour and the head shows it. If its record can't be loaded, the former colour stays. */
  switched?: (goods: ServerRecord) => void;
  /** Called when the first record has come, at once or after a retry. */
  started?: (goods: ServerRecord) => void;
  /** Called when the first record can't be loaded, in place of a message with a retry. */
  failed?: (reason: string) => void;
  /** Called for a tap on the picture, in place of enlarging it. */
  showPicture?: (goods: ServerRecord) => unknown;
}

export interface ProductHead {
  /** The record that is shown; undefined until the first has come. */
  current(): ServerRecord | undefined;
  /** The `stycolver_id` of the shown record; until there is one, that with which the page has started. */
  id(): string;
  /** Reads the shown record anew, and the other colours when they are shown again. If that fails, the head stays as it is. */
  refresh(): Promise<void>;
}

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API/';
const colorsInView = 3;

const template = (name: string) => $('<div>').html(markup).children(`.${name}`).html();

/** Draws only picture, codes, name, colour and price. A tap on the picture runs the page's `showHeadPicture`. */
export function drawHead(at: string | JQuery, goods: ServerRecord): void {
  const rows = createRows(template('head'), [goods], () => ({ price: figure(number(goods, 'STYCOLVER_JPRICE')) }));
  $(at as string)
    .empty()
    .append(rows);
  loadImageUrl(rows);
}

export function enlargePicture(goods: unknown): void {
  const path = text(goods, 'STYCOLVER_IMG');
  if (path) doPhotoBrowser({ images: [VekApi.getImage(path)], showList: false, tapClose: true });
}

/** Loads and shows the style colour, and lets the user switch to the style's other colours. */
export function productHead(startId: string, options: ProductHeadOptions = {}): ProductHead {
  const { query, colorQuery, hasDescription, switched, started, failed, showPicture = enlargePicture } = options;
  const box = $('.product-head').append(createRows(template('sections'), [{}]));
  const [place, section] = [box.find('.head-goods'), box.find('.slide_par')];
  const records = new Map<string, ServerRecord>();
  let current: ServerRecord | undefined;
  let hasColors = false;

  /** The record, or why there is none. */
  async function load(stycolver_id: string): Promise<ServerRecord | string> {
    const known = records.get(stycolver_id);
    if (known) return known;
    // Only this request keeps the overlay up, and not what the page asks for next.
    const { success, data, msg } = await covered(
      request(`${procedures}Mobile_Output_StyleColorListDetail`, { stycolver_id, ...query }),
    );
    if (!success) return msg || '获取商品详细信息失败';
    const goods = recordOf(data);
    if (!goods || !text(goods, 'STYCOLVER_ID') || !text(goods, 'STYLE_ID')) return '获取商品信息失败';
    records.set(stycolver_id, goods);
    return goods;
  }
  const loadLatest = latest(load);

  function markColor(): void {
    for (const color of section.find('.color'))
      color.classList.toggle('checked', color.getAttribute('stycolver_id') === text(current, 'STYCOLVER_ID'));
  }

  function show(goods: ServerRecord): void {
    current = goods;
    drawHead(place, goods);
    section.removeClass('dn');
    markColor();
    if (hasDescription) showDescription(box.find('.head-description'), text(goods, 'FAB_DATA'));
  }

  async function start(): Promise<void> {
    place.empty();
    const goods = await load(startId);
    if (typeof goods !== 'string') {
      show(goods);
      started?.(goods);
    } else if (failed) failed(goods);
    else failureBlock('nodata failed', { msg: goods }, start).appendTo(place);
  }

  async function refresh(): Promise<void> {
    if (!current) return start();
    records.clear();
    const goods = await loadLatest(text(current, 'STYCOLVER_ID'));
    if (!goods) return;
    if (typeof goods === 'string') void VekApiUI.showToast(goods);
    else show(goods);
  }

  async function loadColors(): Promise<void> {
    const params = colorQuery ?? { style_id: text(current, 'STYLE_ID'), stylever_id: text(current, 'STYLEVER_ID') };
    if (!colorQuery && !params.stylever_id) return;
    const track = section.find('.slides-track').html('<div class="load-more loading">正在加载</div>');
    const service = `${procedures}Mobile_Output_ColorListByStyle`;
    const { success, data, msg } = await request((sent) => VekApi.invoke(service, sent, null, false), params);
    if (hasColors) return;
    track.empty();
    if (!success) return void failureBlock('nodata failed', { msg: msg || '获取商品颜色列表失败' }, loadColors).appendTo(track);
    const colors = createRows(template('color'), rowsOf(data));
    hasColors = colors.length > 0;
    if (!hasColors) return void track.append('<div class="nodata">暂无数据</div>');
    const slides: HTMLElement[] = [];
    while (colors.length) slides.push($('<div class="slide">').append(colors.splice(0, colorsInView))[0]);
    startCarousel('.product-head .colors', slides);
    loadImageUrl(slides);
    markColor();
  }

  definePage({
    showHeadPicture: () => showPicture(current!),

    async toggleColors() {
      const isOpening = !section.find('.slide-ico').hasClass('dw');
      await Promise.all([onSlideIcoClick(section), isOpening && !hasColors && loadColors()]);
    },

    async onColorClick(color: ServerRecord) {
      if (section.find('.slide-ico').hasClass('dw')) void onSlideIcoClick(section);
      const goods = await loadLatest(text(color, 'STYCOLVER_ID'));
      if (!goods) return;
      if (typeof goods === 'string') return void VekApiUI.showToast(goods);
      show(goods);
      switched?.(goods);
    },
  });

  void start();
  return { current: () => current, id: () => text(current, 'STYCOLVER_ID') || startId, refresh };
}
