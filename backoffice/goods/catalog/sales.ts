import type { Database } from '../../server/database';
import type { Store } from '../../stores/tables/places';
import { billsOf, soldBy } from '../queries/book';

/** How many pieces these stores have sold at the times for which `counts` is true, by the id of the style or style colour. */
export function piecesSold(
  db: Database,
  stores: Store[],
  by: 'styleId' | 'styleColorId',
  counts: (time: string) => boolean,
): (id: string) => number {
  const sold = soldBy(db, billsOf(db, stores, counts), by);
  return (id) => sold(id).pieces;
}
