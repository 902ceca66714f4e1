import type { Stocktake } from '../../../backoffice/stock/stocktake/tables/stocktakes';
import type { Records } from '../../../tools/tour';

/** A stock-take of the clerk's store in this state: the first one, or a later one. */
export const stocktakeIn = (db: Records, state: Stocktake['state'], at = 0): Stocktake =>
  db.stocktakes.filter((one) => one.storeId === '101' && one.state === state)[at]!;

export const allRights = Object.fromEntries(
  ['B559', 'B584', 'B585', 'B610', 'B611', 'B624', 'B626', 'B6YH'].map((code) => [code, true]),
);
