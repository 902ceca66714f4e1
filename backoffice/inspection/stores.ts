import { distanceTo } from '../attendance/rows';
import type { Database } from '../server/database';
import type { Ask } from '../server/service';
import type { Store } from '../stores/tables/places';

/** The caller's stores that fit the search, the nearest first. Stores without a position come last. */
export function nearestStores(ask: Ask, stores: Store[]) {
  return stores
    .filter(({ code, name }) => ask.matches(code, name))
    .map((store) => ({ store, distance: distanceTo(ask, store) }))
    .sort((a, b) => (a.distance === '' ? Infinity : a.distance) - (b.distance === '' ? Infinity : b.distance) || 0);
}

export const distanceText = (metres: number | '') =>
  metres === '' ? '' : metres < 1000 ? `${Math.round(metres)}米` : `${Math.round(metres / 100) / 10}公里`;

/** The name of the supervisor who looks after a store; not every store has one. */
export const boundUserOf = (db: Database, { companyId }: Store): string | undefined =>
  db.users.find(({ type, companyIds }) => type === '1' && companyIds.includes(companyId))?.name;
