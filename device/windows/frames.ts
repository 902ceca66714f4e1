import type { FrameRequest, Rectangle, Windows } from '../contract';
import type { Client } from './client';
import { lay, toFront } from '../screen/dom';
import { groupsFor } from './groups';
import { View } from './view';
import type { PhoneWindow } from './windows';

/** A frame, which covers a part of its window. */
export class Frame {
  readonly view: View;
  private rect: Rectangle;

  constructor(window: PhoneWindow, request: FrameRequest) {
    this.view = new View(window, request.name);
    this.rect = request.rect ?? {};
    this.element.classList.add('frame');
    lay(this.element, this.rect);
    window.frames.push(this);
    window.element.append(this.element);
    this.view.show(request);
  }

  get element(): HTMLElement {
    return this.view.element;
  }

  set({ rect, hidden }: { rect?: Rectangle; hidden?: boolean }): void {
    if (rect) lay(this.element, (this.rect = { ...this.rect, ...rect }));
    if (hidden !== undefined) this.element.classList.toggle('hidden', hidden);
  }
}

const height = (element: HTMLElement) => Number(element.style.zIndex);

type FrameWindows = Omit<Windows, 'open' | 'close' | 'closeAbove' | 'names' | 'setSwipeBack'>;

export function framesFor(client: Client): FrameWindows {
  const window = client.view.window;
  const find = (name: string) => window.frames.find((frame) => frame.view.name === name);
  return {
    openFrame(asked) {
      const request = { ...asked, onClosed: asked.onClosed && (() => client.call(asked.onClosed)) };
      const open = find(request.name);
      const frame = open ?? new Frame(window, request);
      if (open && request.reload) {
        open.view.show(request);
        open.set({ rect: request.rect, hidden: false });
      }
      toFront(frame.element);
    },
    closeFrame(name) {
      // A page that has already been replaced in its frame must not close the new page.
      const frame = name || client.alive ? find(name ?? client.view.name) : undefined;
      if (frame) window.closeFrame(frame);
    },
    frameNames: () =>
      [...window.frames].sort((one, other) => height(one.element) - height(other.element)).map((frame) => frame.view.name),
    setFrame: (name, change) => find(name)?.set(change),
    bringFrameToFront(name) {
      const element = find(name)?.element ?? window.groups.find((group) => group.name === name)?.element;
      if (element) toFront(element);
    },
    async frameBack(name) {
      const view = find(name)?.view;
      if (!view || view.steps < 2) return false;
      // A page of another site hides its own history, so the step back is made in the history that all frames share.
      // The former page then counts as a new step when it loads.
      view.steps -= 2;
      history.back();
      return true;
    },
    onFrameLoad(name, listener) {
      return client.onEnd(window.loads.on(name, (report) => client.call(listener, client.adopt(report))));
    },
    ...groupsFor(client),
  };
}
