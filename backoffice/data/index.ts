import { applications, type Applications } from './applications';
import { care, type Care } from './care';
import { files, type Files } from './files';
import { goods, type Goods } from './goods';
import { groupMessages, type GroupMessages } from './groupMessages';
import { inspections, type Inspections } from './inspections';
import { logs, type Logs } from './logs';
import { members, type Members } from './members';
import { menus, type Menus } from './menus';
import { people, type People } from './people';
import { places, type Places } from './places';
import { rewards, type Rewards } from './rewards';
import { selling, type Selling } from './selling';
import { settings, type Settings } from './settings';
import { talk, type Talk } from './talk';
import { targets, type Targets } from './targets';
import { templates, type Templates } from './templates';
import { wishes, type Wishes } from './wishes';

/**
 * All records, a table a name. Services read and change the tables as plain arrays. A new topic is a file beside this
 * one, named here and in the list below.
 */
export interface Database extends
  Places, People, Goods, Members, Selling, Settings, Menus, Targets,
  Logs, Files, Applications, Care, Talk, Rewards, Wishes, Inspections, GroupMessages, Templates {
  /** An id that no record has. */
  newId(): string;
}

const tables: Fill<Omit<Database, 'newId'>> = {
  ...places, ...people, ...goods, ...members, ...selling, ...settings, ...menus, ...targets, ...logs, ...files, ...applications,
  ...care, ...talk, ...rewards, ...wishes, ...inspections, ...groupMessages, ...templates,
};

/** How the tables of a topic are filled: a function a table, run when the table is first read. */
export type Fill<Topic> = { [Table in keyof Topic]: (db: Database) => Topic[Table] };

/** A fresh set of records, always the same but for the days, which stand relative to today. */
export function createDatabase(): Database {
  let lastId = 900000;
  const db = { newId: () => String(++lastId) } as Database;
  // A table is filled when it is first read, so that nobody pays for tables that he doesn't use.
  for (const [name, fill] of Object.entries(tables)) {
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
