import $ from 'jquery';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * The width of the first element with its border, even while the element is hidden. With a value, sets the width of
     * all elements.
     */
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

/** Measures an element. A hidden one is shown as a block for that moment. */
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

/** Opens or closes an element by an animation of the browser, which runs more smoothly than the library's own. */
function slide(element: HTMLElement, isOpening: boolean, duration: number, callback: unknown): void {
  const running = slides.get(element);
  if (running?.isOpening === isOpening) return;
  // A movement in the other direction must end first. If the new call were ignored, the panel would stay open while its
  // button shows it as closed.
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
  // Puts the movement into the library's queue, so that the library's `promise` waits for its end.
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

// If the phone is set to reduce motion, the style sheets leave out movements, and so must the scripts.
$.fx.off = matchMedia('(prefers-reduced-motion: reduce)').matches;
