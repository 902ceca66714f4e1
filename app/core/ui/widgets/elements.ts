import $ from 'jquery';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** The first element's width with its border, also while it is hidden; or sets the width of all. */
    _width(): number | undefined;
    _width(value: number | string): this;
    _height(): number | undefined;
    _height(value: number | string): this;
    /** Makes text areas as high as their text. */
    autoHeight(): this;
    isOrParentIs(selector: string): boolean;
    animateScrollTop(options?: { scrollTop?: number; duration?: number; callback?: () => void }): this;
  }
}

$.fn._width = function (this: JQuery, value?: number | string): any {
  return value === undefined ? this.outerWidth() : this.css('width', value);
};

$.fn._height = function (this: JQuery, value?: number | string): any {
  return value === undefined ? this.outerHeight() : this.css('height', value);
};

$.fn.autoHeight = function (this: JQuery) {
  this.css('height', 'auto');
  const heights = this.toArray().map((area) => area.scrollHeight);
  return this.each((index, area) => void (area.style.height = `${heights[index]}px`));
};

$.fn.isOrParentIs = function (this: JQuery, selector: string) {
  return this.closest(selector).length > 0;
};

$.fn.animateScrollTop = function (this: JQuery, { scrollTop = 0, duration, callback } = {}) {
  return this.animate({ scrollTop }, duration || 500, callback);
};

// The style sheet does without movement where the phone is set so; what a script moves has to follow.
$.fx.off = matchMedia('(prefers-reduced-motion: reduce)').matches;
