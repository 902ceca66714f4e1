import type { Stop } from '../contract';
import type { View } from './view';

export type PageWindow = Window & typeof globalThis;

const never = new Promise<never>(() => undefined);

/** A document of the app that runs now. What reaches it is made of its own lists and records. */
export class Client {
  readonly document: Document;
  alive = true;
  private readonly ends = new Set<() => void>();

  constructor(
    readonly window: PageWindow,
    readonly view: View,
  ) {
    this.document = window.document;
  }

  /** The page's own copy of what another page sent as text. */
  parse(text: string | undefined): any {
    return text === undefined ? undefined : this.window.JSON.parse(text);
  }

  /** The page's own copy of an answer that the phone made. Functions in it are handed over as they are. */
  adopt = <T>(value: T): T => {
    if (value === null || typeof value !== 'object') return value;
    if (Array.isArray(value)) return this.window.Array.from(value, this.adopt) as T;
    const record = new this.window.Object() as Record<string, unknown>;
    for (const [name, item] of Object.entries(value)) record[name] = this.adopt(item);
    return record as T;
  };

  /**
   * Hands over what the page waits for. A closed page is still there for a moment; it gets no more answers, or it would go
   * on with its work and open windows over what came after it.
   */
  answer<T>(waited: Promise<T>): Promise<T> {
    return waited.then((value) => (this.alive ? this.adopt(value) : never));
  }

  /** Calls a function of the page, unless the page has gone. What goes wrong in it is the page's own error. */
  call<A extends unknown[]>(listener: ((...values: A) => unknown) | undefined, ...values: A): void {
    if (!this.alive || !listener) return;
    try {
      listener(...values);
    } catch (error) {
      this.window.reportError(error);
    }
  }

  /** Ends with the page, or earlier when the answer is called. */
  onEnd(act: () => void): Stop {
    this.ends.add(act);
    return () => void (this.ends.delete(act) && act());
  }

  end(): void {
    if (!this.alive) return;
    this.alive = false;
    for (const act of this.ends) act();
    this.ends.clear();
  }
}
