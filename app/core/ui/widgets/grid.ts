import $ from 'jquery';
import type { ServerRecord } from '../../runtime/types';
import { Vek } from '../../runtime/Vek';
import { getTemplateHtml } from '../rows';
import { escapeHtml, html, Markup } from '../html';

interface GridText {
  text?: string;
  title?: string;
  attr?: Record<string, unknown>;
}

/** The data of a tile, as of a menu. */
export interface GridItem {
  itemText?: string | GridText[];
  /** Shown in place of `itemText`. */
  itemAliaText?: string;
  iconImage?: string;
  iconClass?: string;
  iconColor?: string;
  iconBgColor?: string;
  iconBgClass?: string;
  groupId?: string;
  enabled?: string;
  /** Attributes of the tile: `tap` names the page's function. */
  attr?: Record<string, unknown>;
  [field: string]: any;
}

interface GridOptions {
  /** The tiles; undefined entries are left out. */
  items: (GridItem | undefined)[];
  /** The number of columns, from 2 to 5; 3 by default. */
  col?: number | string;
  /** A template in place of the usual tile. Its "cb:" fields are read from the item. */
  tmpl?: string;
  /** Returns the values of the template's "cb:" fields in place of the item's own. */
  itemCall?: (item: GridItem, name: string, index: number, count: number) => unknown;
  /** The page's function for tiles that don't name their own. */
  tap?: string;
  /** Shows pictures in place of icons. */
  showIconImage?: boolean;
}

const tile = `<div class="vek-grid-item \${cb:isLastRow}" \${cb:attrs} groupId="\${groupId}" enabled="\${enabled}">
  <div class="vek-grid-item-main">
    <div class="vek-grid-item-ico \${iconBgClass}" style="\${cb:iconBgColor}" showImage="\${cb:showImage}">\${cb:iconHtml}</div>
    \${cb:itemText}
  </div>
  <i class="menu-point"></i><i class="menu-num"></i>
</div>`;

const attributes = (attr: Record<string, unknown> = {}) =>
  new Markup(
    Object.entries(attr)
      .filter(([name, value]) => /^[\w:.-]+$/.test(name) && !Vek.isNullOrEmpty(value))
      .map(([name, value]) => `${name}="${escapeHtml(value)}"`)
      .join(' '),
  );

const color = (property: string, value: unknown) => (value ? `${property}: ${value}` : '');

const textBlock = (text: unknown, attr?: Record<string, unknown>) =>
  html`<div class="vek-grid-item-text${String(text).length === 6 && ' six'}" ${attributes(attr)}>${text}</div>`;

function columnsOf(col: GridOptions['col']): number {
  const wanted = Math.trunc(Vek.getFloatValue(col));
  return wanted >= 2 && wanted <= 5 ? wanted : 3;
}

/** The markup for a grid of tiles, in an element of the class `vek-grid`. Empty tiles complete the last row. */
export function getVekGrideHtml({ items, col, tmpl = tile, itemCall, tap, showIconImage = false }: GridOptions): Markup {
  if (!Array.isArray(items) || !items.length) return html``;
  const columns = columnsOf(col);
  const tiles = items.filter(Boolean) as GridItem[];
  while (tiles.length % columns) tiles.push({ enabled: 'false' });

  /** The fields whose values have to be converted before they are shown. */
  const shapes: Record<string, (value: any, item: GridItem, index: number) => unknown> = {
    isLastRow: (value, _, index) => (index >= tiles.length - columns ? 'lastrow' : value),
    attrs: (_, { attr }) => attr && attributes({ tap, ...attr }),
    showImage: () => (showIconImage ? '1' : '0'),
    iconHtml: (_, { iconImage, iconClass, iconColor }) =>
      showIconImage && iconImage
        ? html`<img src="${iconImage}" alt="">`
        : html`<i class="icon-vek-grid-item ${iconClass}" style="${color('color', iconColor)}"></i>`,
    iconBgColor: (value) => color('background-color', value),
    iconColor: (value) => color('color', value),
    itemText: (value, { itemAliaText }) =>
      Array.isArray(value)
        ? html`${value.map(({ text, title, attr }: GridText) => textBlock(text ?? title, attr))}`
        : textBlock(itemAliaText || value),
  };
  const callback = (item: ServerRecord, [, name]: [string, string], index: number) => {
    const value = itemCall ? itemCall(item, name, index, tiles.length) : Vek.getVal(item, name, '1');
    return Object.hasOwn(shapes, name) ? shapes[name]!(value, item, index) : value;
  };
  return html`${getTemplateHtml(tmpl, tiles, callback)}<div class="cl"></div>`;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Fills the elements with a grid of tiles. */
    createVekGride(options: GridOptions): this;
  }
}

$.fn.createVekGride = function (this: JQuery, options: GridOptions) {
  return this.addClass(`vek-grid col${columnsOf(options.col)}`).html(getVekGrideHtml(options));
};
