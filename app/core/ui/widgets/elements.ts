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

/** What is hidden is measured as the block that it would be. */
function measure(element: HTMLElement, side: 'offsetWidth' | 'offsetHeight'): number {
  if (element[side]) return element[side];
  const { display } = element.style;
  element.style.display = 'block';
  const size = element[side];
  element.style.display = display;
  return size;
}

$.fn._width = function (this: JQuery, value?: number | string | null): any {
  return value === undefined || value === null ? this[0] && measure(this[0], 'offsetWidth') : this.css('width', value);
};

$.fn._height = function (this: JQuery, value?: number | string | null): any {
  return value === undefined || value === null ? this[0] && measure(this[0], 'offsetHeight') : this.css('height', value);
};

const shut = { height: '0', paddingTop: '0', paddingBottom: '0', overflow: 'hidden' };

const slides = new WeakMap<Element, { isOpening: boolean; end(): void }>();

/** The browser moves the height, where the library would step it from a timer. */
function slide(element: HTMLElement, isOpening: boolean, duration: number, callback: unknown): void {
  const running = slides.get(element);
  if (running?.isOpening === isOpening) return;
  // To ignore the other way as well would leave a panel open whose button says that it is shut.
  running?.end();
  const whole = { height: `${measure(element, 'offsetHeight')}px`, overflow: 'hidden' };
  if (isOpening) element.style.display = 'block';
  const movement = element.animate(isOpening ? [shut, whole] : [whole, shut], { duration, easing: 'ease', fill: 'forwards' });
  const ended = $.Deferred();
  const end = () => {
    if (!isOpening) element.style.display = 'none';
    movement.onfinish = null;
    movement.cancel();
    slides.delete(element);
    $.data(element, 'state', '0');
    ended.resolve();
    if (typeof callback === 'function') callback.call(element);
  };
  movement.onfinish = end;
  slides.set(element, { isOpening, end });
  // In the library's queue `promise` waits for it.
  $(element)
    .data('state', '1')
    .queue((next) => void ended.done(next));
}

for (const name of ['slideDown', 'slideUp'] as const) {
  $.fn[name] = function (this: JQuery, duration?: unknown, callback?: unknown) {
    return this.each((_, element) => slide(element, name === 'slideDown', $.fx.off ? 0 : Number(duration) || 400, callback));
  };
}

$.fn.autoHeight = function (this: JQuery) {
  this.css('height', 'auto').scrollTop(0);
  const heights = this.toArray().map((area) => area.scrollHeight + area.offsetHeight - area.clientHeight);
  return this.each((index, area) => void (area.style.height = `${heights[index]}px`));
};

$.fn.isOrParentIs = function (this: JQuery, selector: string) {
  return this.closest(selector).length > 0;
};

$.fn.animateScrollTop = function (this: JQuery, { scrollTop = 0, duration = 0, callback } = {}) {
  return this.animate({ scrollTop }, duration > 0 ? duration : 500, callback);
};

// The style sheet does without movement where the phone is set so; what a script moves has to follow.
$.fx.off = matchMedia('(prefers-reduced-motion: reduce)').matches;
