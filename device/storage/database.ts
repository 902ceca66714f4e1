/** Data that must survive a restart and is too large or too secret for the store. The service worker reads the files too. */
export type Shelf = 'files' | 'secrets' | 'keys';
/**
 * These become the object stores. They are created without a key path, so each write must pass its
 * key separately.
 */
const shelves: Shelf[] = ['files', 'secrets', 'keys'];

/**
 * Turns a request into a promise. The handlers are set in the same turn as the request is made,
 * before it can finish.
 */
const done = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

export class Database {
  /**
   * Shared by all calls on this object, so that simultaneous first uses open the database once.
   */
  private opened?: Promise<IDBDatabase>;

  constructor(private readonly edition: string) {}

  private open(): Promise<IDBDatabase> {
    this.opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(`phone-${this.edition}`, 1);
      // Runs only when the database is new or its version rises. Another shelf therefore needs a
      // higher version, and the existing stores must then be skipped, because creating one twice
      // throws.
      request.onupgradeneeded = () => shelves.forEach((shelf) => request.result.createObjectStore(shelf));
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
      request.onblocked = () => reject(new Error('blocked'));
    });
    return this.opened;
  }

  async get<T>(shelf: Shelf, key: string): Promise<T | undefined> {
    const store = (await this.open()).transaction(shelf).objectStore(shelf);
    return done(store.get(key));
  }

  async entries<T>(shelf: Shelf): Promise<[string, T][]> {
    const store = (await this.open()).transaction(shelf).objectStore(shelf);
    // Both requests start in one transaction without a wait between them, and both return records
    // in key order, so equal positions belong together.
    const [keys, values] = await Promise.all([done(store.getAllKeys()), done(store.getAll())]);
    return keys.map((key, index) => [String(key), values[index]]);
  }

  /** Writes all entries or none. An undefined value removes its key. */
  async put(shelf: Shelf, entries: [string, unknown][]): Promise<void> {
    const transaction = (await this.open()).transaction(shelf, 'readwrite');
    const store = transaction.objectStore(shelf);
    for (const [key, value] of entries) {
      if (value === undefined) store.delete(key);
      else store.put(value, key);
    }
    // Waits for the whole transaction, since a single request can succeed before the data is
    // committed.
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
      transaction.onerror = () => reject(transaction.error);
    });
  }
}
