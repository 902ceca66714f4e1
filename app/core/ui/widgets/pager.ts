import $ from 'jquery';

export interface PagerOptions {
  /** Items in view; as many as fit unless told otherwise. */
  showNum?: number | string;
  /** After the last item or page comes the first. */
  loop?: boolean;
  /** False: the buttons, and an item at the edge, move on by one item instead of a page. */
  isPageChange?: boolean;
  /** Milliseconds of a slide. */
  duration?: number;
  /** "left" shows later items, "right" earlier ones. */
  btnGo?: Partial<Record<'left' | 'right', string | Element | JQuery>>;
  onNoItem?: () => void;
  /** Told the chosen item, the first one at the start. */
  onItemClick?: (item: HTMLElement, index: number) => void;
  onPageChange?: (page: number) => void;
  onInit?: (strip: HTMLElement) => void;
}

export interface Pager {
  preItem(): void;
  nextItem(): void;
  prePage(): void;
  nextPage(): void;
  changePage(page: number): void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Shows whole items of a strip, which slides by item or by page. The element is the window onto its first child, the
     * strip, whose children are the items, all of one width. Its data attributes go before the options.
     */
    vekPage(options?: PagerOptions): Pager;
  }
}

$.fn.vekPage = function (this: JQuery, given: PagerOptions = {}): Pager {
  const options: PagerOptions = { isPageChange: true, duration: 200, ...given, ...this.data() };
  const strip = this.children().first();
  const items = strip.children();
  const width = items.first().outerWidth(true) ?? 0;
  const fitting = width ? Math.floor(this.width()! / width) : 1;
  const inView = Math.max(1, Math.min(Math.trunc(Number(options.showNum ?? fitting)), items.length));
  /** The first item in view, the chosen one, and the page in view. */
  let [first, current, page] = [0, 0, 0];
  let slide: Animation | undefined;

  const pages = Math.ceil(items.length / inView);

  strip.css({ display: 'flex', width: 'max-content' });
  this.css({ width: width * inView, overflow: 'hidden' });

  function slideTo(item: number, done?: () => void): void {
    first = Math.max(0, Math.min(item, items.length - inView));
    const from = getComputedStyle(strip[0]).transform;
    const transform = `translateX(${-first * width}px)`;
    strip.css({ transform });
    slide = strip[0].animate([{ transform: from }, { transform }], { duration: $.fx.off ? 0 : options.duration, easing: 'ease-out' });
    slide.onfinish = () => done?.();
  }

  function changePage(wanted: number): void {
    if (wanted < 0 || wanted >= pages) return;
    page = wanted;
    slideTo(page * inView, () => options.onPageChange?.(page));
  }

  function choose(index: number): void {
    if (index === current || index < 0 || index >= items.length) return;
    options.onItemClick?.(items[index], index);
    current = index;
    items.removeClass('current').eq(index).addClass('current');
    const isInView = index >= first && index < first + inView;
    // At the edge its neighbours come into view, so that one can go on choosing.
    const step = Number(index === first + inView - 1) - Number(index === first);
    if (isInView && !step) return;
    if (options.isPageChange) changePage(isInView ? page + step : Math.floor(index / inView));
    else slideTo(isInView ? first + step : index);
  }

  const around = (index: number, count: number) => (options.loop ? (index + count) % count : index);
  const pager: Pager = {
    preItem: () => choose(around(current - 1, items.length)),
    nextItem: () => choose(around(current + 1, items.length)),
    prePage: () => changePage(around(page - 1, pages)),
    nextPage: () => changePage(around(page + 1, pages)),
    changePage,
  };

  items.attr('tap', (_, tap) => tap ?? '').off('click.pager').on('click.pager', function () {
    choose(items.index(this));
    return false;
  });
  const buttons = {
    left: options.isPageChange ? pager.nextPage : pager.nextItem,
    right: options.isPageChange ? pager.prePage : pager.preItem,
  };
  for (const side of ['left', 'right'] as const) {
    $(options.btnGo?.[side] as string).toggle(items.length > 1).off('click.pager').on('click.pager', () => {
      if (slide?.playState !== 'running') buttons[side]();
      return false;
    });
  }
  items.removeClass('current').first().addClass('current');
  if (items.length) options.onItemClick?.(items[0], 0);
  else options.onNoItem?.();
  options.onInit?.(strip[0]);

  return pager;
};
