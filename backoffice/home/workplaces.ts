import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import type { Store } from '../stores/tables/places';

/** A clerk's own store, and those to which she is sent to help out. */
export const workplacesOf = (db: Database, { storeId, helpsInStoreIds }: User): Store[] =>
  db.stores.filter(({ id }) => id === storeId || helpsInStoreIds.includes(id));
