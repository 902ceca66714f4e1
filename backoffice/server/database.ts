import { claim } from './claims';
import { day } from './days';

/**
 * All records, in one table for each name. Services read and change the tables as plain arrays. Each feature adds its own tables,
 * in files of its folder `tables`: their types by `declare module`, their demo records by `tables`.
 */
export interface Database {
  /** Returns an id that no record has yet. */
  newId(): string;
}

type Fills = { [Table in keyof Database]?: (db: Database) => Database[Table] };

const fills = new Map<string, (db: Database) => unknown>();

/** Declares the demo records of tables: for each table a function, which runs when the table is first read. */
export function tables(added: Fills): void {
  for (const [name, fill] of Object.entries(added)) {
    claim(`table "${name}"`);
    fills.set(name, fill);
  }
}

/** A set of tables, each of which is made when it is first read. So a test doesn't wait for tables that it doesn't use. */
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

/** Makes all demo records. They are always the same, except that their days are relative to today. */
export const fillDatabase = (): Database => createSet(950000, (name, db) => fills.get(name)!(db));

/** True for plain records. Other objects, such as the content of a file, are never changed in place, so copies can share them. */
const isRecord = (value: object) => Object.getPrototypeOf(value) === Object.prototype;

function copyOf<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copyOf) as T;
  if (value instanceof Map) return new Map([...value].map(([key, one]) => [key, copyOf(one)])) as T;
  if (!isRecord(value)) return value;
  // Spreading a record and then copying only its nested values is several times faster than copying every value.
  const copy = { ...value } as Record<string, unknown>;
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyOf(copy[key]);
  return copy as T;
}

let untouched: { madeOn: string; db: Database } | undefined;

/**
 * A new set of demo records. Making the records takes long, so they are made once a day, and each set gets copies. So a table
 * never depends on changes that were made in another table before it was first read.
 */
export function createDatabase(): Database {
  if (untouched?.madeOn !== day()) untouched = { madeOn: day(), db: fillDatabase() };
  const source = untouched.db;
  return createSet(900000, (name, db) => {
    const table = copyOf(source[name]);
    // Making a table may have stored files for its records, and this set needs them too.
    if (name !== 'files') for (const [path, file] of source.files) if (!db.files.has(path)) db.files.set(path, file);
    return table;
  });
}
