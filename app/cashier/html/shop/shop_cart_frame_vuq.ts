import { changePage } from 'core';
import type { stock } from '../../cart/_stock';

changePage<typeof stock>((base) => ({
  /** A bill may be sold by another store, and is served from there then. */
  stockStore: (seller) => (Number(seller) ? seller : base.stockStore(seller)),
}));
