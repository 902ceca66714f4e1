import $ from 'jquery';
import { onPress, slipPixels } from './press';

type Direction = 'LEFT' | 'RIGHT' | 'UP' | 'DOWN';
type Callback = (this: MyGesture, event: Event) => void;

interface SwipeOptions {
  onStart?: Callback;
  /** Return false to keep the page from scrolling during this movement. */
  onMove?: (this: MyGesture, event: PointerEvent, way: { offX: number; offY: number; direction?: Direction }) => unknown;
  /** Called before the callback for the direction, and also if the page has scrolled instead. */
  onEnd?: Callback;
  onLeft?: Callback;
  onRight?: Callback;
  onUp?: Callback;
  onDown?: Callback;
  onDestroy?: (this: MyGesture) => void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Gives each element a `MyGesture`, kept as its data "myGesture". An element that already has one keeps it. */
    myGesture(options: SwipeOptions): this;
  }
}

const callbacks = { LEFT: 'onLeft', RIGHT: 'onRight', UP: 'onUp', DOWN: 'onDown' } as const;

/** The right arrow shows what is on the right, as a swipe to the left does; the other arrows work the same way. */
const arrows: Record<string, Direction> = { ArrowRight: 'LEFT', ArrowLeft: 'RIGHT', ArrowDown: 'UP', ArrowUp: 'DOWN' };

const pointOf = ({ pageX: x, pageY: y }: PointerEvent) => ({ x, y });

/**
 * Notices swipes over an element, by default over the whole page. The arrow keys have the same effect. The page still
 * scrolls up and down, unless there are callbacks for these directions.
 */
export class MyGesture {
  readonly el: HTMLElement;
  /** The position where the finger touched the screen, and where it is now. */
  staPos = { x: 0, y: 0 };
  curPos = this.staPos;
  private holdsPage = false;
  private readonly life = new AbortController();

  constructor(
    el: HTMLElement | string,
    readonly options: SwipeOptions = {},
  ) {
    this.el = (typeof el === 'string' ? document.getElementById(el) : el) ?? document.documentElement;
    const { signal } = this.life;
    this.el.style.touchAction = options.onUp || options.onDown ? 'none' : 'pan-y';
    if (!this.el.hasAttribute('tabindex')) this.el.tabIndex = 0;
    onPress(this.el, (event) => this.start(event), signal);
    this.el.addEventListener('keydown', (event) => this.press(event), { signal });
    // With this listener the browser must wait before it scrolls, so it is added only when needed.
    if (options.onMove) this.el.addEventListener('touchmove', (event) => this.hold(event), { signal, passive: false });
  }

  /** The direction of the swipe; undefined if the finger has hardly moved. */
  direction(): Direction | undefined {
    const [x, y] = [this.curPos.x - this.staPos.x, this.curPos.y - this.staPos.y];
    if (Math.max(Math.abs(x), Math.abs(y)) < slipPixels) return undefined;
    if (Math.abs(y) >= Math.abs(x)) return y < 0 ? 'UP' : 'DOWN';
    return x < 0 ? 'LEFT' : 'RIGHT';
  }

  destroy(): void {
    this.life.abort();
    this.el.style.touchAction = '';
    $.removeData(this.el, 'myGesture');
    this.options.onDestroy?.call(this);
  }

  private start(event: PointerEvent) {
    this.staPos = this.curPos = pointOf(event);
    this.options.onStart?.call(this, event);
    return { move: this.move.bind(this), end: this.end.bind(this) };
  }

  private move(event: PointerEvent): void {
    const { x, y } = (this.curPos = pointOf(event));
    const way = { offX: Math.abs(x - this.staPos.x), offY: Math.abs(y - this.staPos.y), direction: this.direction() };
    this.holdsPage = this.options.onMove?.call(this, event, way) === false;
  }

  private hold(event: TouchEvent): void {
    if (this.holdsPage && event.cancelable) event.preventDefault();
  }

  private end(event: PointerEvent): void {
    this.holdsPage = false;
    this.options.onEnd?.call(this, event);
    const direction = event.type === 'pointerup' && this.direction();
    if (direction) this.options[callbacks[direction]]?.call(this, event);
  }

  private press(event: KeyboardEvent): void {
    const callback = this.options[callbacks[arrows[event.key]]];
    if (!callback || event.defaultPrevented || (event.target as Element).matches('input, textarea, select')) return;
    event.preventDefault();
    callback.call(this, event);
  }
}

$.fn.myGesture = function (this: JQuery, options: SwipeOptions) {
  return this.each((_, element) => {
    if (!$.data(element, 'myGesture')) $.data(element, 'myGesture', new MyGesture(element, options));
  });
};
