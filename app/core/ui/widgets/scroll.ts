import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { VekApi } from '../../runtime/VekApi';
import { state } from '../state';
import { onPress } from './press';

type Target = string | Element | JQuery;
type Callback = () => void;

interface ScrollHandlers {
  onScroll?: (position: number) => void;
  /** Scrolled up to the top, or almost. */
  onTop?: Callback;
  /** Scrolled down to the end, or almost. */
  onBottom?: Callback;
}

/** The callback may stand alone or behind a setting. */
const callOf = (setting: unknown, callback?: Callback) => callback ?? (setting as Callback);

/**
 * Calls back when the page is pulled down at its top. The header rests again when the page's requests have ended.
 * `settings` may word it otherwise: `pull`, `release` and `loading`.
 */
export function onHeaderRefresh(settings: unknown, callback?: Callback): void {
  const texts = { pull: '下拉刷新...', release: '松开刷新...', ...(Vek.isObject(settings) && settings) };
  globalThis.device?.events.onPullToRefresh(() => {
    callOf(settings, callback)();
    // A page that asks nobody would wait for good.
    setTimeout(() => VekApi.isDoneAllTask() && device.events.refreshed(), 1000);
  }, texts);
}

/** Calls back each time the page is scrolled to its end, or to so many pixels before it. */
export function onScrollBottom(distance: number | string | Callback, callback?: Callback): void {
  globalThis.device?.events.on('scrolltobottom', callOf(distance, callback), { distance: Vek.getFloatValue(distance) });
}

/** The element that scrolls, or the page. */
function scroller(target?: Target): HTMLElement {
  return $(target as string)[0] ?? (document.scrollingElement as HTMLElement);
}

/** Watches an element's scrolling, or the page's. A later watch of the same takes its place. */
export function onWindowScroll({ onScroll, onTop, onBottom }: ScrollHandlers, target?: Target): void {
  const view = scroller(target);
  // Each watch has its own: two areas of one page would take each other's moves for theirs.
  let position = view.scrollTop;
  state.scrollTop = 0;
  $(view === document.scrollingElement ? window : view)
    .off('scroll.watch')
    .on('scroll.watch', () => {
      const { scrollTop, scrollHeight, clientHeight } = view;
      const before = position;
      state.scrollTop = position = scrollTop;
      onScroll?.(scrollTop);
      if (scrollTop < before && scrollTop <= 20) onTop?.();
      if (scrollTop > before && scrollTop >= 0.95 * (scrollHeight - clientHeight)) onBottom?.();
    });
}

/** Scrolls an element, or the page, to its end; a number in the first place is the position to scroll to. */
export function scrollToBottom(position?: number | string | Element | JQuery, target?: Target): void {
  const isPosition = Vek.isNumber(position);
  if (isPosition && !target) return;
  const view = scroller(target ?? (position as Target));
  view.scrollTop = isPosition ? Vek.getFloatValue(position) : view.scrollHeight;
}

const movable = new WeakSet<Element>();

/** Lets a floating element be moved about the window. Near the left or upper edge it snaps to it. */
export function setTouchMove(target: Target): void {
  for (const element of $(target as string).toArray()) {
    if (movable.has(element)) continue;
    movable.add(element);
    const moved = { x: 0, y: 0 };
    element.style.touchAction = 'none';
    onPress(element, (start) => {
      const home = { ...moved };
      const box = element.getBoundingClientRect();
      const place = (at: number, size: number, room: number) => (at < size ? 0 : Math.min(at, room - size));
      return {
        move(event) {
          const left = place(box.left + event.clientX - start.clientX, box.width, innerWidth);
          const top = place(box.top + event.clientY - start.clientY, box.height, innerHeight);
          Object.assign(moved, { x: home.x + left - box.left, y: home.y + top - box.top });
          element.style.translate = `${moved.x}px ${moved.y}px`;
        },
      };
    });
  }
}

/** Calls back with the tapped element, or what lies around it, that matches the selector; answers what that answers. */
export function doMyClick<T>(target: Element | JQuery, selector: string, callback: (this: HTMLElement) => T): T | undefined {
  const [found] = $(target as Element)
    .closest(selector)
    .toArray();
  return found && callback.call(found as HTMLElement);
}

export const invokeClick = (target?: Element | JQuery): void => $(target as HTMLElement)[0]?.click();

export const isMobile = (): boolean =>
  /ipad|iphone os|midp|rv:1\.2\.3\.4|ucweb|android|windows (ce|mobile)/i.test(navigator.userAgent);
