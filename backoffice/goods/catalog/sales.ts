import type { Database } from '../../server/database';
import type { Store } from '../../stores/tables/places';
import { billsOf, soldBy } from '../queries/book';

/** Pieces that these stores have sold at the times that `counts` takes, by the id of their style or style colour. */
export function piecesSold(
  db: Database,
  stores: Store[],
  by: 'styleId' | 'styleColorId',
  counts: (time: string) => boolean,
): (id: string) => number {
  const sold = soldBy(db, billsOf(db, stores, counts), by);
  return (id) => sold(id).pieces;
}
