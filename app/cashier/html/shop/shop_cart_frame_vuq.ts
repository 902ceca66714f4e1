import { basePage, changePage } from 'core';
import type { stock } from '../../cart/_stock';

const base = basePage<typeof stock>();

changePage<typeof base>({
  /** A bill may be sold by another store, and is served from there then. */
  stockStore: (seller) => (Number(seller) ? seller : base.stockStore(seller)),
});
