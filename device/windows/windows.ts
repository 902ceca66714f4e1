import type { WindowRequest, Windows } from '../contract';
import type { Client } from './client';
import { $, h, later, move } from '../screen/dom';
import { raise } from './events';
import { framesFor, type Frame } from './frames';
import type { FrameGroup } from './groups';
import { Loads } from './loads';
import { View } from './view';

const entrances: Record<string, Keyframe[]> = {
  push: [{ transform: 'translateX(100%)' }, { transform: 'none' }],
  rise: [{ transform: 'translateY(100%)' }, { transform: 'none' }],
  fade: [{ opacity: 0 }, { opacity: 1 }],
};

export class PhoneWindow {
  readonly element = h('section', { className: 'window' });
  readonly page = new View(this);
  readonly frames: Frame[] = [];
  readonly groups: FrameGroup[] = [];
  readonly loads = new Loads();
  readonly name: string;
  swipeBack: boolean;
  private readonly entrance: Keyframe[] | undefined;

  constructor(request: WindowRequest) {
    this.name = request.name;
    this.swipeBack = request.swipeBack ?? true;
    this.entrance = entrances[request.transition ?? 'push'];
    this.element.append(this.page.element);
    this.element.dataset.window = request.name;
  }

  /** All views of the window: its own page, the pages of the groups, and the other frames in the order of opening. */
  views(): View[] {
    return [this.page, ...this.groups.flatMap((group) => group.views()), ...this.frames.map((frame) => frame.view)];
  }

  /** Shows the window at once, while its page is still loading, so that the user sees a reaction to the tap. */
  async enter(request: WindowRequest): Promise<void> {
    $('#windows').append(this.element);
    this.page.show(request);
    if (!this.entrance) return;
    if (request.delay) {
      this.element.classList.add('waiting');
      await new Promise<void>((resolve) => {
        this.loads.on('', ({ kind }) => kind === 'end' && resolve());
        setTimeout(resolve, request.delay);
      });
      this.element.classList.remove('waiting');
    }
    await move(this.element, this.entrance);
  }

  /**
   * Removes the window from the screen. Its elements are removed a moment later, because the page that closes the
   * window may still be running.
   */
  async exit(moving: boolean): Promise<void> {
    this.element.inert = true;
    for (const view of this.views()) view.end();
    if (moving && this.entrance) await move(this.element, [...this.entrance].reverse(), { duration: 220, fill: 'forwards' });
    later(() => {
      this.element.remove();
      // A browser keeps the last page under the pointer in memory. Through its window that page would keep all other pages.
      for (const view of this.views()) view.close();
      this.frames.length = this.groups.length = 0;
    });
  }

  /** Closes a page that could not be loaded. If its window shows nothing else, the window closes too. */
  leave(view: View): void {
    const frame = this.frames.find((one) => one.view === view);
    if (frame) this.closeFrame(frame);
    if (!frame || (!this.frames.length && !this.groups.length && stack[0] !== this)) closeWindow(this.name);
  }

  closeFrame(frame: Frame): void {
    this.frames.splice(this.frames.indexOf(frame), 1);
    frame.view.end();
    const hadFocus = frame.element.contains(document.activeElement);
    frame.element.hidden = true;
    // The focus goes back to the page from which the frame was opened.
    if (hadFocus) (this.frames.at(-1)?.element ?? this.page.element).querySelector('iframe')?.contentWindow?.focus();
    later(() => {
      frame.element.remove();
      frame.view.close();
    });
  }
}

/** The open windows, the lowest first. */
const stack: PhoneWindow[] = [];

let emptied: () => void = () => undefined;

/** Sets the function that is called when the last window has closed. */
export const onEmpty = (act: () => void): void => void (emptied = act);

export const topWindow = (): PhoneWindow | undefined => stack.at(-1);
export const openWindows = (): readonly PhoneWindow[] => stack;

/** Changes the list of windows, and tells the pages whose window is now on top, or no longer. */
function change(act: () => void): void {
  const before = topWindow();
  act();
  stack.forEach((window, index) => (window.element.style.zIndex = String(index + 1)));
  const now = topWindow();
  if (before === now) return;
  if (before && stack.includes(before)) raise('viewdisappear', before.views());
  if (now) raise('viewappear', now.views());
}

export function openWindow(asked: WindowRequest): void {
  // The request is copied, because the page may change its own record.
  const request = { ...asked };
  const old = stack.find((window) => window.name === request.name);
  const window = new PhoneWindow(request);
  const behind = old === topWindow();
  change(() => {
    if (old) stack.splice(stack.indexOf(old), 1);
    stack.push(window);
    // The old page stays visible until the new one covers it.
    void window.enter(request).then(() => (behind ? old?.exit(false) : undefined));
  });
  if (!behind) void old?.exit(false);
}

export function closeWindow(name: string): void {
  const window = stack.find((one) => one.name === name);
  if (!window) return;
  const moving = window === topWindow();
  change(() => stack.splice(stack.indexOf(window), 1));
  void window.exit(moving);
  if (!stack.length) emptied();
}

/** Closes a window after a swipe, if the window allows it. The lowest window always stays. */
export function swipeBack(window: PhoneWindow): void {
  if (window.swipeBack && stack.indexOf(window) > 0) closeWindow(window.name);
}

export function closeAbove(name: string): void {
  const index = stack.findIndex((window) => window.name === name);
  if (index < 0 || index === stack.length - 1) return;
  let closing: PhoneWindow[] = [];
  change(() => (closing = stack.splice(index + 1)));
  for (const window of closing) void window.exit(window === closing.at(-1));
}

/** Closes everything, as when the app ends. */
export function closeAll(): void {
  for (const window of stack.splice(0)) void window.exit(false);
}

export function windowsFor(client: Client): Windows {
  const own = client.view.window;
  return {
    open: (request) => openWindow({ ...request, onClosed: request.onClosed && (() => client.call(request.onClosed)) }),
    close: (name) => closeWindow(name ?? own.name),
    closeAbove,
    names: () => stack.map((window) => window.name),
    setSwipeBack: (on) => void (own.swipeBack = on),
    ...framesFor(client),
  };
}
