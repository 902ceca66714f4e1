import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { getVekGrideHtml, type GridOptions } from '../../services/grid';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Fills the elements with tiles that open something or do something. */
    createVekGride(options: GridOptions): this;
  }
}

$.fn.createVekGride = function (this: JQuery, options: GridOptions) {
  const wanted = Math.trunc(Vek.getFloatValue(options.col));
  const col = wanted >= 2 && wanted <= 5 ? wanted : 3;
  return this.addClass(`vek-grid col${col}`).html(getVekGrideHtml({ ...options, col }));
};
