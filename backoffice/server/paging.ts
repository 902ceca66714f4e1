import type { Ask } from './service';

/** The page that a call asks for. Only its rows are put into the server's spelling, which saves time with thousands of rows. */
export function pageOf<T, Row>(ask: Ask, found: T[], rowOf: (one: T) => Row, first?: 0 | 1) {
  const { data, total } = ask.page(found, first);
  return { data: data.map(rowOf), total };
}
