import type { Rectangle } from '../contract';

type Child = Node | string | null | undefined | false;

/**
 * Makes an element. The properties are set on the element, so texts are never read as markup. Names with a "-" become
 * attributes.
 */
export function h<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  properties: Partial<Omit<HTMLElementTagNameMap[K], 'style'>> & Record<string, unknown> = {},
  ...children: Child[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(properties)) {
    if (name.includes('-') || name === 'role') element.setAttribute(name, String(value));
    else Object.assign(element, { [name]: value });
  }
  element.append(...children.filter((child): child is Node | string => !!child || child === ''));
  return element;
}

export const $ = (selector: string) => document.querySelector<HTMLElement>(selector)!;

/** Places an element within its window. */
export function lay(element: HTMLElement, { x = 0, y = 0, w = 'auto', h: height = 'auto' }: Rectangle): void {
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: w === 'auto' ? `calc(100% - ${x}px)` : `${w}px`,
    height: height === 'auto' ? `calc(100% - ${y}px)` : `${height}px`,
  });
}

/**
 * Brings a frame or group to the front of its window by its `z-index`. If the element were moved within the document
 * instead, its page would load anew.
 */
export function toFront(element: HTMLElement): void {
  const others = [...(element.parentElement?.children ?? [])] as HTMLElement[];
  element.style.zIndex = String(Math.max(0, ...others.map((other) => Number(other.style.zIndex))) + 1);
}

const stillness = matchMedia('(prefers-reduced-motion: reduce)');

/** Plays an animation and waits for its end. If the user wants less motion, there is no animation. */
export async function move(element: Element, frames: Keyframe[], timing: KeyframeAnimationOptions = {}): Promise<void> {
  if (stillness.matches) return;
  const animation = element.animate(frames, { duration: 260, easing: 'cubic-bezier(.2, .8, .2, 1)', ...timing });
  await animation.finished.catch(() => undefined);
}

const waiting: (() => void)[] = [];
const channel = new MessageChannel();
channel.port1.onmessage = () => waiting.shift()?.();

/** Calls a function later, after the code that runs now. Several functions are called in their order. */
export function later(act: () => void): void {
  waiting.push(act);
  channel.port2.postMessage(null);
}

/** Whether the phone is drawn on a large screen. On a real phone the app fills the screen. */
export const drawn = matchMedia('(min-width: 600px) and (min-height: 480px)');
