import $ from 'jquery';
import { Vek } from '../../runtime/Vek';

/** The direction in which the strip moves: "left" shows later items, "right" earlier ones. */
type Side = 'left' | 'right';

interface PagerOptions {
  /** The number of visible items; by default as many as fit. */
  showNum?: number | string;
  /** Whether the first item or page follows the last one. */
  loop?: boolean;
  /** False: the buttons, and a tap on an item at the edge, move the strip by one item instead of a page. */
  isPageChange?: boolean;
  /** Milliseconds that a movement takes. */
  duration?: number;
  btnGo?: Partial<Record<Side, string | Element | JQuery>>;
  /** The event of those buttons that moves the strip. */
  eventGo?: string;
  onNoItem?: (this: VekPage) => void;
  /** Called with the chosen item; at the start with the first one. */
  onItemClick?: (this: VekPage, item: HTMLElement, index: number) => void;
  onPageChange?: (this: VekPage, page: number) => void;
  onInit?: (this: VekPage, strip: HTMLElement) => void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Turns the element into a `VekPage`. Its data attributes take precedence over the options. */
    vekPage(options?: PagerOptions): VekPage;
  }
}

/**
 * A strip of items that moves by item or by page, and always shows whole items. The element's first child is the strip,
 * and the strip's children are the items, which all have the same width.
 */
export class VekPage {
  static readonly defaultOptions: PagerOptions = { eventGo: 'click', loop: false, isPageChange: true, duration: 200 };

  readonly $el: JQuery;
  readonly options: PagerOptions;
  scroller = $();
  items = $();
  count = 0;
  itemW = 0;
  showNum = 1;
  /** The index of the chosen item. */
  current = 0;
  /** The first and the last visible item, and the page to which they belong; -1 without items. */
  showItems = { start: -1, end: -1 };
  pages = { current: -1, count: 0 };
  private slide?: Animation;

  constructor(el: string | HTMLElement | JQuery, options: PagerOptions = {}) {
    this.$el = $(el as HTMLElement);
    this.options = { ...VekPage.defaultOptions, ...options };
    this.init();
  }

  get isMove(): boolean {
    return this.slide?.playState === 'running';
  }

  /** Starts from the beginning. Call this after the items have changed. */
  init(): void {
    this.measure();
    this.listen();
    this.current = 0;
    this.pages = { current: -1, count: Math.ceil(this.count / this.showNum) };
    this.items.attr({ tap: '', tabindex: -1 }).removeClass('current').first().addClass('current');
    this.slide?.cancel();
    this.showItems = { start: -1, end: -1 };
    if (this.count) {
      this.place(0);
      this.options.onItemClick?.call(this, this.items[0], 0);
    } else {
      this.options.onNoItem?.call(this);
    }
    this.options.onInit?.call(this, this.scroller[0]);
  }

  /** Moves the strip just far enough to show this item. */
  changeItem(index: number): void {
    const { start, end } = this.showItems;
    if (index > end) this.slideTo(index - this.showNum + 1);
    else if (index < start) this.slideTo(index);
  }

  changePage(page: number): void {
    if (page >= 0 && page < this.pages.count)
      this.slideTo(page * this.showNum, () => this.options.onPageChange?.call(this, page));
  }

  preItem = (): void => this.choose(this.around(this.current - 1, this.count));
  nextItem = (): void => this.choose(this.around(this.current + 1, this.count));
  prePage = (): void => this.changePage(this.around(this.pages.current - 1, this.pages.count));
  nextPage = (): void => this.changePage(this.around(this.pages.current + 1, this.pages.count));

  private around(index: number, count: number): number {
    return this.options.loop && count ? (index + count) % count : index;
  }

  private measure(): void {
    const { $el, options } = this;
    // An earlier call has set the element's width. The original width is restored first, as a strip with more items may
    // need more room.
    $el.data('ownWidth', $el.data('ownWidth') ?? $el[0]?.style.width ?? '');
    $el.css({ width: $el.data('ownWidth'), minWidth: 0, flexShrink: 1, overflow: 'clip' });
    this.scroller = $el.children().first().css({ display: 'flex', width: 'max-content' });
    this.items = this.scroller.children();
    this.count = this.items.length;
    this.itemW = this.items.first().outerWidth(true) ?? 0;
    const fitting = this.itemW ? $el.width()! / this.itemW : 1;
    const wanted = Vek.isNumber(options.showNum) ? Number(options.showNum) : fitting;
    this.showNum = Math.max(1, Math.min(Math.trunc(wanted), this.count));
    $el.width(this.itemW * this.showNum).css('flexShrink', 0);
  }

  private listen(): void {
    const { btnGo, eventGo } = this.options;
    this.scroller.off('click.pager').on('click.pager', '> *', ({ currentTarget }) => {
      this.choose(this.items.index(currentTarget));
      return false;
    });
    for (const side of ['left', 'right'] as const) {
      $(btnGo?.[side] as string)
        .toggle(this.count > 1)
        .off('.pager')
        .on(`${eventGo}.pager`, () => {
          if (!this.isMove) this.go(side);
          return false;
        });
    }
    this.$el.data('myGesture')?.destroy();
    this.$el.myGesture({ onLeft: () => this.go('left'), onRight: () => this.go('right') });
  }

  private go(side: Side): void {
    const [next, previous] = this.options.isPageChange ? [this.nextPage, this.prePage] : [this.nextItem, this.preItem];
    (side === 'left' ? next : previous)();
  }

  private choose(index: number): void {
    if (index === this.current || index < 0 || index >= this.count) return;
    this.options.onItemClick?.call(this, this.items[index], index);
    this.items.eq(this.current).removeClass('current');
    this.items.eq(index).addClass('current');
    this.current = index;
    const { start, end } = this.showItems;
    const isInView = index >= start && index <= end;
    // An item at the edge moves the strip, so that the user sees its neighbours and can go on choosing.
    const step = Number(index === end) - Number(index === start);
    if (!this.options.isPageChange) this.changeItem(index + step);
    else if (!isInView) this.changePage(Math.floor(index / this.showNum));
    else if (step > 0) this.nextPage();
    else if (step < 0) this.prePage();
  }

  /** Moves the strip to an item. If the last page isn't full, the items before it are shown too. */
  private place(first: number): void {
    const inView = () => this.items.slice(Math.max(0, this.showItems.start), this.showItems.end + 1);
    const start = Math.max(0, Math.min(first, this.count - this.showNum));
    // The Tab key must reach only the visible items.
    inView().attr('tabindex', -1);
    this.showItems = { start, end: start + this.showNum - 1 };
    inView().attr('tabindex', 0);
    this.pages.current = Math.floor(this.showItems.end / this.showNum);
    this.scroller.css('transform', `translateX(${-start * this.itemW}px)`);
  }

  private slideTo(first: number, done?: () => void): void {
    if (!this.count) return;
    const [strip] = this.scroller;
    const from = getComputedStyle(strip).transform;
    this.place(first);
    const duration = $.fx.off ? 0 : this.options.duration;
    this.slide = strip.animate([{ transform: from }, { transform: strip.style.transform }], { duration, easing: 'ease-out' });
    this.slide.onfinish = () => done?.();
  }
}

$.fn.vekPage = function (this: JQuery, options?: PagerOptions) {
  return new VekPage(this, { ...options, ...this.data() });
};
