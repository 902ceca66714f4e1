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
 * The phone as tests and tools control it: the global `phone` of the top page. With `?page=html/clerk/list&params={…}`
 * in the address only that page opens, in a window named "test", on a phone that grants every permission.
 */
export interface Phone {
  /** Settles when the first page is being loaded. From then on everything below can be used. */
  readonly ready: Promise<void>;
  open(request: WindowRequest): void;
  readonly windows: Pick<Windows, 'close' | 'closeAbove' | 'names'>;
  readonly store: Store;
  readonly secrets: Secrets;
  readonly events: Pick<Events, 'send'> & {
    on(name: string, listener: (extra: any) => void): () => void;
    /** Sends an event of the device to all pages, as `resume` or `appintent`. */
    raise(name: DeviceEvent, extra?: Json): void;
  };
  /** Presses the back key. */
  back(): void;
  /** Leave the app for the home screen, and return to it. */
  pause(): void;
  resume(): void;
  /** Sets what a real phone would find out, or its user would choose. */
  readonly simulated: {
    permissions(names: Permission[], granted: boolean): void;
    /** Null: the phone can't find its position. */
    position(at: Position | null): void;
    /** The parts of the screen that its shape covers; null for the real ones of this screen. */
    safeArea(insets: ReturnType<DeviceFacts['safeArea']> | null): void;
    /** Holds a code in front of the open scanner, or of the next one. */
    code(text: string): void;
    message(message: { title: string; text: string; extra?: Json }): void;
  };
  /** Called by the bridge of a page, which gets the page's `device` here. */
  connect(page: Window & typeof globalThis): Device | undefined;
}

declare global {
  interface Window {
    phone?: Phone;
  }
}
