import type {
  Device,
  DeviceEvent,
  DeviceFacts,
  Events,
  Json,
  Permission,
  Position,
  Secrets,
  Store,
  WindowRequest,
  Windows,
} from './contract';

/**
 * The phone as tests and tools reach it: `phone` on its top page. `?page=html/clerk/list&params={…}` in the address
 * opens that page alone, in a window named "test", on a phone that grants every permission.
 */
export interface Phone {
  /** The first page has been asked for; everything below may be used. */
  readonly ready: Promise<void>;
  open(request: WindowRequest): void;
  readonly windows: Pick<Windows, 'close' | 'closeAbove' | 'names'>;
  readonly store: Store;
  readonly secrets: Secrets;
  readonly events: Pick<Events, 'send'> & {
    on(name: string, listener: (extra: any) => void): () => void;
    /** Tells all pages an event of the device, as `resume` or `appintent`. */
    raise(name: DeviceEvent, extra?: Json): void;
  };
  /** Presses the back key. */
  back(): void;
  /** Leaves the app for the home screen, and comes back to it. */
  pause(): void;
  resume(): void;
  /** Settles what the person would choose in the phone's simulated screens. */
  readonly simulated: {
    permissions(names: Permission[], granted: boolean): void;
    /** Null: the phone can't tell where it is. */
    position(at: Position | null): void;
    /** What the screen's shape covers; null for what this screen covers by itself. */
    safeArea(insets: ReturnType<DeviceFacts['safeArea']> | null): void;
    /** Holds a code before the scanner that is open, or before the next one. */
    code(text: string): void;
    message(message: { title: string; text: string; extra?: Json }): void;
  };
  /** The bridge of a page asks for the page's device here. */
  connect(page: Window & typeof globalThis): Device | undefined;
}

declare global {
  interface Window {
    phone?: Phone;
  }
}
