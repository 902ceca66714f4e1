import type { Stop } from '../contract';
import type { View } from './view';

export type PageWindow = Window & typeof globalThis;

const never = new Promise<never>(() => undefined);

/** A running page of the app. Data for the page is made of the page's own arrays and objects. */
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

  /** Reads data that another page has sent as text, as a copy that belongs to this page. */
  parse(text: string | undefined): any {
    return text === undefined ? undefined : this.window.JSON.parse(text);
  }

  /** Copies an answer of the phone, so that it belongs to this page. Functions in it are passed on unchanged. */
  adopt = <T>(value: T): T => {
    if (value === null || typeof value !== 'object') return value;
    if (Array.isArray(value)) return this.window.Array.from(value, this.adopt) as T;
    const record = new this.window.Object() as Record<string, unknown>;
    for (const [name, item] of Object.entries(value)) record[name] = this.adopt(item);
    return record as T;
  };

  /**
   * Passes an answer to the page. A page that has been closed exists for another moment, but gets no more answers.
   * Otherwise it could go on working and open windows over the next page.
   */
  answer<T>(waited: Promise<T>): Promise<T> {
    return waited.then((value) => (this.alive ? this.adopt(value) : never));
  }

  /** Calls a function of the page, unless the page has closed. An error in the function is reported as the page's own. */
  call<A extends unknown[]>(listener: ((...values: A) => unknown) | undefined, ...values: A): void {
    if (!this.alive || !listener) return;
    try {
      listener(...values);
    } catch (error) {
      this.window.reportError(error);
    }
  }

  /** Calls `act` when the page closes, or earlier when the returned function is called. */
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
