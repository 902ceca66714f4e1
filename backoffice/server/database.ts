import { claim } from './claims';
import { day } from './days';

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

/** A set whose tables are made when they are first read: nobody pays for those that he doesn't use. */
function createSet(lastId: number, make: (table: keyof Database, db: Database) => unknown): Database {
  const db = { newId: () => String(++lastId) } as Database;
  for (const name of fills.keys()) {
    const keep = (value: unknown) => Object.defineProperty(db, name, { value, writable: true, enumerable: true });
    Object.defineProperty(db, name, {
      configurable: true,
      enumerable: true,
      set: keep,
      get() {
        const rows = make(name as keyof Database, db);
        keep(rows);
        return rows;
      },
    });
  }
  return db;
}

/** Records made anew, always the same but for the days, which stand relative to today. */
export const fillDatabase = (): Database => createSet(950000, (name, db) => fills.get(name)!(db));

/** What a file holds is only ever replaced, and stays shared. */
const isRecord = (value: object) => Object.getPrototypeOf(value) === Object.prototype;

function copyOf<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copyOf) as T;
  if (value instanceof Map) return new Map([...value].map(([key, one]) => [key, copyOf(one)])) as T;
  if (!isRecord(value)) return value;
  // Spreading a record and then replacing what is no plain value copies it several times faster than taking it apart.
  const copy = { ...value } as Record<string, unknown>;
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyOf(copy[key]);
  return copy as T;
}

let untouched: { madeOn: string; db: Database } | undefined;

/**
 * A fresh set of records. Computing them takes longest, so it is done once a day, and each set gets copies. No table
 * depends on what was changed in another before it was first read.
 */
export function createDatabase(): Database {
  if (untouched?.madeOn !== day()) untouched = { madeOn: day(), db: fillDatabase() };
  const source = untouched.db;
  return createSet(900000, (name, db) => {
    const table = copyOf(source[name]);
    // Making a table may have stored files for its records.
    if (name !== 'files') for (const [path, file] of source.files) if (!db.files.has(path)) db.files.set(path, file);
    return table;
  });
}
