import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Store } from '../stores/tables/places';

/** A clerk may be sent to any store of the company in the same city. */
export function workplacesOf(db: Database, user: User): Store[] {
  const home = byId(db.stores, user.storeId);
  return db.stores.filter(
    (store) => store.kind === 'store' && store.companyId === home?.companyId && store.cityCode === home.cityCode,
  );
}
