import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Store } from '../stores/tables/places';

/** A clerk's own store, followed by the stores in which she helps out. */
export const workplacesOf = (db: Database, { storeId, helpsInStoreIds }: User): Store[] =>
  [...new Set([storeId, ...helpsInStoreIds])].flatMap((id) => byId(db.stores, id) ?? []);
