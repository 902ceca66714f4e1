import type { Stop } from '../contract';
import type { Client } from './client';
import { h } from '../screen/dom';

/** Calls `reached` each time the user scrolls to the page's end, and again if the page has grown since. */
export function watchEnd(client: Client, distance: number, reached: () => void): Stop {
  const { window, document } = client;
  let told = -1;
  const look = () => {
    const { scrollTop, scrollHeight, clientHeight } = document.scrollingElement ?? document.documentElement;
    // On some screens scroll positions have decimals.
    const atEnd = scrollTop + clientHeight >= scrollHeight - distance - 1;
    if (atEnd && told !== scrollHeight) reached();
    told = atEnd ? scrollHeight : -1;
  };
  window.addEventListener('scroll', look, { passive: true });
  return () => window.removeEventListener('scroll', look);
}

interface Drag {
  /** Whether the page must not scroll while the movement is taken. */
  still?: boolean;
  /** Called with the distance that the finger has moved and the place where it began. Returns whether the movement is used. */
  move(x: number, y: number, start: { x: number; target: Element }): boolean;
  end(x: number, y: number): void;
}

/** Ignores the click that the browser sends after the mouse has been moved. */
function skipClick(window: Window): void {
  const skip = (event: Event) => event.stopImmediatePropagation();
  window.addEventListener('click', skip, { capture: true });
  window.setTimeout(() => window.removeEventListener('click', skip, { capture: true }));
}

/** Follows a finger, or on a computer the mouse, over the page. */
function follow({ window }: Client, drag: Drag): Stop {
  let start: { x: number; y: number; edge: number; target: Element; taken: boolean } | null = null;
  const at = (event: TouchEvent | MouseEvent) => ('touches' in event ? (event.touches[0] ?? event.changedTouches[0]) : event);
  const down = (event: TouchEvent | MouseEvent) => {
    const { screenX: x, screenY: y, clientX: edge } = at(event);
    start = { x, y, edge, target: event.target as Element, taken: false };
  };
  const moved = (event: TouchEvent | MouseEvent) => {
    if (!start) return;
    const { screenX, screenY } = at(event);
    start.taken = drag.move(screenX - start.x, screenY - start.y, { x: start.edge, target: start.target });
    if (start.taken && drag.still && event.cancelable) event.preventDefault();
  };
  const up = (event: TouchEvent | MouseEvent) => {
    if (!start) return;
    const { screenX, screenY } = at(event);
    if (start.taken) {
      skipClick(window);
      drag.end(screenX - start.x, screenY - start.y);
    }
    start = null;
  };
  // The browser cancels a touch that it uses for a gesture of its own.
  const leave = () => void (start = null);
  // Keeps the mouse from dragging pictures out of the page.
  const keep = (event: Event) => event.preventDefault();
  const roads = [
    ['touchstart', down],
    ['touchmove', moved],
    ['touchend', up],
    ['touchcancel', leave],
    ['mousedown', down],
    ['mousemove', moved],
    ['mouseup', up],
    ['dragstart', keep],
  ] as const;
  for (const [name, act] of roads)
    window.addEventListener(name, act, { passive: !(drag.still && name === 'touchmove') && name !== 'dragstart' });
  return () => roads.forEach(([name, act]) => window.removeEventListener(name, act));
}

/** Reports a sideways swipe: 1 for the next frame to the right, -1 to the left. */
export function onSidewaysSwipe(client: Client, swiped: (by: 1 | -1) => void): Stop {
  return follow(client, {
    move: (x, y) => Math.abs(x) > 24 && Math.abs(x) > 2 * Math.abs(y),
    end: (x) => void (Math.abs(x) > client.window.innerWidth / 4 && swiped(x < 0 ? 1 : -1)),
  });
}

/** Reports a swipe from the left edge. */
export function onEdgeSwipe(client: Client, swiped: () => void): Stop {
  return follow(client, {
    move: (x, y, start) => start.x < 24 && x > 2 * Math.abs(y),
    end: (x) => void (x > client.window.innerWidth / 4 && swiped()),
  });
}

/** The height of the pull-down header while the page is refreshed. */
const headerPixels = 56;

const scrolled = (element: Element | null): boolean => !!element && (element.scrollTop > 0 || scrolled(element.parentElement));

export function pullToRefresh(
  client: Client,
  texts: { pull?: string; release?: string; loading?: string },
  pulled: () => void,
): { rest: () => void; stop: Stop } {
  const label = h('span');
  const header = h('div', { className: 'pull', 'aria-live': 'polite' }, h('i', { className: 'spinner' }), label);
  client.view.element.append(header);
  const page = client.window.frameElement as HTMLElement;
  let loading = false;

  const show = (height: number, text: string) => {
    header.classList.toggle('shown', height > 0);
    header.classList.toggle('loading', loading);
    label.textContent = text;
    page.style.transform = height > 0 ? `translateY(${height}px)` : '';
  };
  const rest = () => {
    loading = false;
    show(0, '');
  };
  const unfollow = follow(client, {
    still: true,
    move(x, y, { target }) {
      if (loading || y < 8 || Math.abs(x) > y || scrolled(target)) return false;
      const height = Math.min(y * 0.45, headerPixels * 1.6);
      show(height, height < headerPixels ? (texts.pull ?? '下拉刷新') : (texts.release ?? '松开刷新'));
      return true;
    },
    end(_, y) {
      loading = y * 0.45 >= headerPixels;
      show(loading ? headerPixels : 0, texts.loading ?? '正在刷新');
      if (loading) pulled();
    },
  });
  return {
    rest,
    stop() {
      unfollow();
      header.remove();
    },
  };
}
