import { claim } from './claims';

/**
 * All records, a table a name. Services read and change the tables as plain arrays. Each feature adds its own, in a file
 * of its folder `tables`: their types by `declare module`, their demo records by `tables`.
 */
export interface Database {
  /** An id that no record has. */
  newId(): string;
}

type Fills = { [Table in keyof Database]?: (db: Database) => Database[Table] };

const fills = new Map<string, (db: Database) => unknown>();

/** Declares how tables are filled: a function a table, run when the table is first read. */
export function tables(added: Fills): void {
  for (const [name, fill] of Object.entries(added)) {
    claim(`table "${name}"`);
    fills.set(name, fill);
  }
}

/** A fresh set of records, always the same but for the days, which stand relative to today. */
export function createDatabase(): Database {
  let lastId = 900000;
  const db = { newId: () => String(++lastId) } as Database;
  // A table is filled when it is first read, so that nobody pays for tables that he doesn't use.
  for (const [name, fill] of fills) {
    const keep = (value: unknown) => Object.defineProperty(db, name, { value, writable: true, enumerable: true });
    Object.defineProperty(db, name, {
      configurable: true,
      enumerable: true,
      set: keep,
      get() {
        const rows = fill(db);
        keep(rows);
        return rows;
      },
    });
  }
  return db;
}
