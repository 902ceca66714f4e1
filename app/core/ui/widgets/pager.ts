import $ from 'jquery';
import { Vek } from '../../runtime/Vek';

/** "left" leads to later items, "right" to earlier ones: it is the way that the strip goes. */
type Side = 'left' | 'right';

interface PagerOptions {
  /** Items in view; as many as fit unless told otherwise. */
  showNum?: number | string;
  /** After the last item or page comes the first. */
  loop?: boolean;
  /** False: the buttons, and an item at the edge, move on by one item instead of a page. */
  isPageChange?: boolean;
  /** Milliseconds of a slide. */
  duration?: number;
  btnGo?: Partial<Record<Side, string | Element | JQuery>>;
  /** The event that those buttons answer. */
  eventGo?: string;
  onNoItem?: (this: VekPage) => void;
  /** Told the chosen item, the first one at the start. */
  onItemClick?: (this: VekPage, item: HTMLElement, index: number) => void;
  onPageChange?: (this: VekPage, page: number) => void;
  onInit?: (this: VekPage, strip: HTMLElement) => void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Makes the element a `VekPage`. Its data attributes go before the options. */
    vekPage(options?: PagerOptions): VekPage;
  }
}

/**
 * Shows whole items of a strip, which slides by item or by page. The element is the window onto its first child, the
 * strip, whose children are the items, all of one width.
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
  /** The chosen item. */
  current = 0;
  /** The items in view, and the page that they are; -1 without items. */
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

  /** Begins anew, as after the items have changed. */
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

  /** Slides just so far that this item is in view. */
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
    // The width that an earlier call gave it would keep a strip that has grown as narrow as it was.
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
    // At the edge its neighbours come into view, so that one can go on choosing.
    const step = Number(index === end) - Number(index === start);
    if (!this.options.isPageChange) this.changeItem(index + step);
    else if (!isInView) this.changePage(Math.floor(index / this.showNum));
    else if (step > 0) this.nextPage();
    else if (step < 0) this.prePage();
  }

  /** A last page that isn't full shows the items before it too. */
  private place(first: number): void {
    const inView = () => this.items.slice(Math.max(0, this.showItems.start), this.showItems.end + 1);
    const start = Math.max(0, Math.min(first, this.count - this.showNum));
    // The keyboard reaches only what can be seen.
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
