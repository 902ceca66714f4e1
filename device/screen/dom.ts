import type { Rectangle } from '../contract';

type Child = Node | string | null | undefined | false;

/** Makes an element. Properties are set as properties, so texts stay texts; names with a "-" become attributes. */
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

/** Lays an element out in its window. */
export function lay(element: HTMLElement, { x = 0, y = 0, w = 'auto', h: height = 'auto' }: Rectangle): void {
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: w === 'auto' ? `calc(100% - ${x}px)` : `${w}px`,
    height: height === 'auto' ? `calc(100% - ${y}px)` : `${height}px`,
  });
}

/** Frames and groups share one order in their window; an element that moved in the document would load anew. */
export function toFront(element: HTMLElement): void {
  const others = [...(element.parentElement?.children ?? [])] as HTMLElement[];
  element.style.zIndex = String(Math.max(0, ...others.map((other) => Number(other.style.zIndex))) + 1);
}

const stillness = matchMedia('(prefers-reduced-motion: reduce)');

/** Plays a movement and answers when it is over: at once for people who want none. */
export async function move(element: Element, frames: Keyframe[], timing: KeyframeAnimationOptions = {}): Promise<void> {
  if (stillness.matches) return;
  const animation = element.animate(frames, { duration: 260, easing: 'cubic-bezier(.2, .8, .2, 1)', ...timing });
  await animation.finished.catch(() => undefined);
}

const waiting: (() => void)[] = [];
const channel = new MessageChannel();
channel.port1.onmessage = () => waiting.shift()?.();

/** Runs something in a turn of its own, after all that runs now, in the order asked. */
export function later(act: () => void): void {
  waiting.push(act);
  channel.port2.postMessage(null);
}

/** A real phone's browser shows the app full-screen; on a desk the phone is drawn. */
export const drawn = matchMedia('(min-width: 600px) and (min-height: 480px)');
