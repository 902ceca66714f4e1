import type { Ask } from './service';

/** The page that a call asks for. Only its rows are spelt as the server does, which counts where there are thousands. */
export function pageOf<T, Row>(ask: Ask, found: T[], rowOf: (one: T) => Row, first?: 0 | 1) {
  const { data, total } = ask.page(found, first);
  return { data: data.map(rowOf), total };
}
