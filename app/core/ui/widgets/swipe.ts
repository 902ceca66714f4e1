import $ from 'jquery';
import { onPress, slip } from './press';

type Direction = 'LEFT' | 'RIGHT' | 'UP' | 'DOWN';
type Callback = (event: PointerEvent) => void;

export interface SwipeOptions {
  onStart?: Callback;
  onMove?: (event: PointerEvent, way: { offX: number; offY: number; direction?: Direction }) => void;
  /** Called before the direction, and also when the page scrolled instead. */
  onEnd?: Callback;
  onLeft?: Callback;
  onRight?: Callback;
  onUp?: Callback;
  onDown?: Callback;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Tells swipes over the elements. The page still scrolls up and down, unless those directions are asked for. */
    myGesture(options: SwipeOptions): this;
  }
}

function directionOf(x: number, y: number): Direction | undefined {
  if (Math.max(Math.abs(x), Math.abs(y)) < slip) return undefined;
  if (Math.abs(y) >= Math.abs(x)) return y < 0 ? 'UP' : 'DOWN';
  return x < 0 ? 'LEFT' : 'RIGHT';
}

const followed = new WeakSet<Element>();

$.fn.myGesture = function (this: JQuery, options: SwipeOptions) {
  const { onLeft: LEFT, onRight: RIGHT, onUp: UP, onDown: DOWN } = options;
  return this.each((_, element) => {
    if (followed.has(element)) return;
    followed.add(element);
    element.style.touchAction = UP || DOWN ? 'none' : 'pan-y';
    onPress(element, (start) => {
      const way = (event: PointerEvent) => [event.clientX - start.clientX, event.clientY - start.clientY] as const;
      options.onStart?.(start);
      return {
        move(event) {
          const [x, y] = way(event);
          options.onMove?.(event, { offX: Math.abs(x), offY: Math.abs(y), direction: directionOf(x, y) });
        },
        end(event) {
          options.onEnd?.(event);
          const direction = event.type === 'pointerup' && directionOf(...way(event));
          if (direction) ({ LEFT, RIGHT, UP, DOWN })[direction]?.(event);
        },
      };
    });
  });
};
