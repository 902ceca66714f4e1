import type { FrameGroupRequest, Rectangle, Windows } from '../contract';
import type { Client } from './client';
import { h, later, lay, move, toFront } from '../screen/dom';
import { View } from './view';
import type { PhoneWindow } from './windows';

type Shown = { index: number; name: string };

/** Several frames of the same size, of which one is visible. The others load when they are needed. */
export class FrameGroup {
  readonly element = h('div', { className: 'group' });
  readonly name: string;
  /** Whether the user can change the frame by swiping sideways. */
  readonly swipe: boolean;
  private readonly slots: { view: View; loaded: boolean }[];
  private rect: Rectangle;
  private index = -1;

  constructor(
    private readonly window: PhoneWindow,
    private readonly request: FrameGroupRequest,
    private readonly tell: (shown: Shown) => void,
  ) {
    this.name = request.name;
    this.swipe = request.swipe ?? false;
    this.rect = request.rect ?? {};
    this.slots = request.frames.map((frame) => ({ view: new View(window, frame.name, request.name), loaded: false }));
    for (const { view } of this.slots) {
      view.element.classList.add('frame', 'hidden');
      this.element.append(view.element);
    }
    lay(this.element, this.rect);
    window.groups.push(this);
    window.element.append(this.element);
    toFront(this.element);

    const first = request.index ?? 0;
    // The visible frame loads first, so that the others don't slow it down.
    const stop = window.loads.on(request.frames[first]?.name ?? '', ({ kind }) => {
      if (kind !== 'end') return;
      stop();
      this.preload();
    });
    this.show(first);
  }

  views(): View[] {
    return this.slots.map((slot) => slot.view);
  }

  set({ rect, hidden, index, reload }: { rect?: Rectangle; hidden?: boolean; index?: number; reload?: boolean }): void {
    if (rect) lay(this.element, (this.rect = { ...this.rect, ...rect }));
    if (hidden !== undefined) this.element.classList.toggle('hidden', hidden);
    if (index !== undefined) this.show(index, reload);
    else if (reload) this.load(this.index, true);
  }

  /** Shows the next frame to the right (1) or left (-1); false if there is none. */
  step(by: 1 | -1): boolean {
    const next = this.slots[this.index + by];
    if (!next) return false;
    this.show(this.index + by);
    void move(next.view.element, [{ transform: `translateX(${by * 100}%)` }, { transform: 'none' }]);
    return true;
  }

  private show(index: number, reload = false): void {
    if (!this.slots[index]) return;
    this.load(index, reload);
    if (index === this.index) return;
    this.index = index;
    this.slots.forEach((slot, position) => slot.view.element.classList.toggle('hidden', position !== index));
    const shown = { index, name: this.slots[index].view.name };
    later(() => this.tell(shown));
  }

  private load(index: number, again = false): void {
    const slot = this.slots[index];
    if (!slot || (slot.loaded && !again)) return;
    slot.loaded = true;
    const frame = this.request.frames[index];
    slot.view.show({ ...this.request, url: frame.url, params: frame.params ?? this.request.params });
  }

  /** Loads the frames that are nearest to the visible one. */
  private preload(): void {
    const near = this.slots.map((_, index) => index).filter((index) => index !== this.index);
    near.sort((one, other) => Math.abs(one - this.index) - Math.abs(other - this.index));
    for (const index of near.slice(0, this.request.preload ?? 1)) this.load(index);
  }

  close(): void {
    this.window.groups.splice(this.window.groups.indexOf(this), 1);
    for (const view of this.views()) view.client?.end();
    this.element.hidden = true;
    later(() => this.element.remove());
  }
}

export function groupsFor(client: Client): Pick<Windows, 'openGroup' | 'setGroup' | 'closeGroup'> {
  const window = client.view.window;
  const find = (name: string) => window.groups.find((group) => group.name === name);
  return {
    openGroup(request, onChange) {
      find(request.name)?.close();
      // The request is copied, because the phone keeps it and the page may change its own record.
      const kept = JSON.parse(JSON.stringify(request)) as FrameGroupRequest;
      new FrameGroup(window, kept, (shown) => client.call(onChange, client.adopt(shown)));
    },
    setGroup: (name, change) => find(name)?.set(change),
    closeGroup: (name) => find(name)?.close(),
  };
}
