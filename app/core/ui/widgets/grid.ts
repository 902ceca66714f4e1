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

/** A menu, or anything else that a tile stands for. */
export interface GridItem {
  itemText?: string | GridText[];
  /** Takes the place of `itemText`. */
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
  /** Empty slots are left out. */
  items: (GridItem | undefined)[];
  /** 2 to 5 columns, 3 unless given. */
  col?: number | string;
  /** A template in place of the tile's own; its "cb:" fields are those of the item. */
  tmpl?: string;
  /** Answers the template's "cb:" fields in place of the item. */
  itemCall?: (item: GridItem, name: string, index: number, count: number) => unknown;
  /** The page's function for tiles that name none themselves. */
  tap?: string;
  /** Pictures in place of the icon font. */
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

/** The markup of a grid of tiles, for an element of the class `vek-grid`. The last row is filled up with empty tiles. */
export function getVekGrideHtml({ items, col, tmpl = tile, itemCall, tap, showIconImage = false }: GridOptions): Markup {
  if (!Array.isArray(items) || !items.length) return html``;
  const columns = columnsOf(col);
  const tiles = items.filter(Boolean) as GridItem[];
  while (tiles.length % columns) tiles.push({ enabled: 'false' });

  /** Fields that aren't shown as they are. */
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
    /** Fills the elements with tiles that open something or do something. */
    createVekGride(options: GridOptions): this;
  }
}

$.fn.createVekGride = function (this: JQuery, options: GridOptions) {
  return this.addClass(`vek-grid col${columnsOf(options.col)}`).html(getVekGrideHtml(options));
};
