import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { VekApi } from '../../runtime/VekApi';
import { state } from '../state';
import { onPress } from './press';

type Target = string | Element | JQuery;
type Callback = () => void;

interface ScrollHandlers {
  onScroll?: (position: number) => void;
  /** Called when the user has scrolled up to the top, or almost. */
  onTop?: Callback;
  /** Called when the user has scrolled down to the end, or almost. */
  onBottom?: Callback;
}

/** Lets callers leave out the setting and pass only the callback. */
const callOf = (setting: unknown, callback?: Callback) => callback ?? (setting as Callback);

/**
 * Calls the callback when the user pulls the page down at its top. The pull-down header closes when the page's requests
 * have ended. `settings` can change the header's texts: `pull`, `release` and `loading`.
 */
export function onHeaderRefresh(settings: unknown, callback?: Callback): void {
  const texts = { pull: '下拉刷新...', release: '松开刷新...', ...(Vek.isObject(settings) && settings) };
  globalThis.device?.events.onPullToRefresh(() => {
    callOf(settings, callback)();
    // If the callback has sent no request, nothing else closes the pull-down header.
    setTimeout(() => VekApi.isDoneAllTask() && device.events.refreshed(), 1000);
  }, texts);
}

/** Calls the callback each time the user scrolls to the page's end, or to `distance` pixels before it. */
export function onScrollBottom(distance: number | string | Callback, callback?: Callback): void {
  globalThis.device?.events.on('scrolltobottom', callOf(distance, callback), { distance: Vek.getFloatValue(distance) });
}

/** The element that scrolls; by default the page. */
function scroller(target?: Target): HTMLElement {
  return $(target as string)[0] ?? (document.scrollingElement as HTMLElement);
}

/** Watches the scrolling of an element or of the page. A second call for the same element replaces the first. */
export function onWindowScroll({ onScroll, onTop, onBottom }: ScrollHandlers, target?: Target): void {
  const view = scroller(target);
  // The position is kept for each watched element, as a page may have several.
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

/** Scrolls an element or the page to its end. If the first argument is a number, it is the position to scroll to. */
export function scrollToBottom(position?: number | string | Element | JQuery, target?: Target): void {
  const isPosition = Vek.isNumber(position);
  if (isPosition && !target) return;
  const view = scroller(target ?? (position as Target));
  view.scrollTop = isPosition ? Vek.getFloatValue(position) : view.scrollHeight;
}

const movable = new WeakSet<Element>();

/** Lets the user move a floating element within the window. Near the left or upper edge the element snaps to it. */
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

/**
 * Finds the tapped element, or the nearest one around it, that matches the selector. Calls the callback with it and
 * returns the callback's result.
 */
export function doMyClick<T>(target: Element | JQuery, selector: string, callback: (this: HTMLElement) => T): T | undefined {
  const [found] = $(target as Element)
    .closest(selector)
    .toArray();
  return found && callback.call(found as HTMLElement);
}

export const invokeClick = (target?: Element | JQuery): void => $(target as HTMLElement)[0]?.click();

export const isMobile = (): boolean =>
  /ipad|iphone os|midp|rv:1\.2\.3\.4|ucweb|android|windows (ce|mobile)/i.test(navigator.userAgent);
